/*
 * Draws a group of radio inputs for one property of a device record and reports what the user
 * picks. The record is read from the props into the state at construction and at each redraw by
 * the owner, and device errors come in from a store. A pick is not shown by itself: it goes to the
 * owner through onChange, and the checked row changes when a new value is drawn. Between the two,
 * the last reported choice is remembered so that a repeated tap is not reported twice.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getPropertyStateByName, type PropertyState } from '../../data/domain/propertyStates.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { classes } from '../classes.ts';
import { newElementId } from '../elementId.ts';
import { SectionHeaderSmall } from '../lists/sectionHeaders.tsx';
import { StoreConnectedPage } from '../pages/storeConnectedPage.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { SwitchRow } from './switch.tsx';
import './radioButtons.css';

export interface RadioItem {
  label: ReactNode;
  /**
   * Compared as text with the property's value, so the item for true needs 'true'. An item with an
   * empty value is not reported.
   */
  value: string;
  /** Reported in place of `value`. */
  selectableValue?: unknown;
  disabled?: boolean;
}

export interface RadioButtonsProps {
  dataObject?: Record<string, any>[];
  propertyName: string;
  capabilityId?: string;
  capabilityType?: string;
  deviceId?: string;
  items: RadioItem[];
  title?: ReactNode;
  headerHidden?: boolean;
  /** Opens the banner that explains the device. */
  tooltip?: unknown;
  disabled?: boolean;
  onChange?: (change: { name: string; value: any; capabilityId?: string; capabilityType?: string }) => void;
}

interface State {
  property: PropertyState;
  errors: Record<string, boolean>;
}

/**
 * Turns the texts 'true' and 'false' back into booleans. Anything else passes through: 7 is looked
 * up as '7', not found, and stays 7.
 */
const truthValues: Record<string, boolean> = { true: true, false: false };

/**
 * A property that is not found still gets a record with its name, so a choice can be reported
 * under that name.
 */
function propertyOf({
  dataObject,
  propertyName,
  capabilityType,
  capabilityId,
}: RadioButtonsProps): PropertyState {
  return (
    getPropertyStateByName(dataObject, propertyName, capabilityType, capabilityId) ?? { name: propertyName }
  );
}

/**
 * Text, to be comparable with the items: value true with a pending target false gives 'false'.
 */
const shownValue = ({ pending, targetValue, value }: PropertyState): string =>
  String(pending ? targetValue : value);

export class RadioButtons extends StoreConnectedPage<RadioButtonsProps, State> {
  /**
   * The inputs share this name, which makes them one group for the browser's arrow keys.
   */
  readonly #group = newElementId();
  /** Reported last: a further tap on it is none. Whoever draws another value hasn't taken it, or not kept it. */
  #chosen?: string;

  constructor(props: RadioButtonsProps) {
    super(props);
    this.state = { property: propertyOf(props), errors: {} };
    this.connect('error', ({ data }) => ({ errors: data }));
  }

  /**
   * Runs when the owner draws again, even with the same objects, so a record changed in place is
   * read anew. A change in the error store does not pass through here and leaves the last choice
   * remembered.
   */
  override UNSAFE_componentWillReceiveProps(next: RadioButtonsProps): void {
    const property = propertyOf(next);
    if (shownValue(property) !== this.#chosen) this.#chosen = undefined;
    this.setState({ property });
  }

  /**
   * Only an exact true in the error map counts, so a device without an entry stays usable.
   */
  #isDisabled(): boolean {
    return Boolean(this.props.disabled) || this.state.errors[this.props.deviceId!] === true;
  }

  /**
   * After No is reported, a second tap on No stops at the first line, while a tap on Seven goes
   * through. A tap on a disabled item reports nothing but forgets the last choice, so No can then
   * be reported again.
   */
  #choose({ value, selectableValue = value, disabled }: RadioItem): void {
    if (this.#isDisabled() || value === this.#chosen) return;
    // An item that cannot be had now may be had later.
    this.#chosen = disabled ? undefined : value;
    if (disabled || !value) return;
    const { capabilityId, capabilityType, onChange } = this.props;
    const reported = truthValues[String(selectableValue)] ?? selectableValue;
    onChange?.({ name: this.state.property.name, value: reported, capabilityId, capabilityType });
  }

  #header(): ReactNode {
    const { title, tooltip } = this.props;
    return (
      <div className="radio_header">
        <SectionHeaderSmall>{title}</SectionHeaderSmall>
        {Boolean(tooltip) && (
          <button
            type="button"
            className="button_icon"
            onClick={() => pluginActions.showDeviceTooltip(tooltip)}
          >
            <SvgIcon iconName={staticConfig.generalStatic.System.Tooltip} altText="SvgAlt_Tooltip" />
          </button>
        )}
      </div>
    );
  }

  override render() {
    const { items, title, headerHidden, capabilityId, propertyName } = this.props;
    const { pending } = this.state.property;
    const shown = shownValue(this.state.property);
    const disabled = this.#isDisabled();
    return (
      <div
        className={classes('radio_buttons', disabled && 'disabled')}
        role="radiogroup"
        aria-label={typeof title === 'string' ? title : undefined}
        aria-busy={pending || undefined}
      >
        {!headerHidden && this.#header()}
        {items.map((item, position) => {
          // An item's own disabled flag reaches its input only as aria-disabled, because a truly
          // disabled input would get no click and #choose could not forget the last choice.
          const selected = item.value === shown;
          return (
            <SwitchRow
              key={`${item.value}_${position}`}
              id={['rb', ...(capabilityId ? [capabilityId] : []), propertyName, item.value, position].join(
                '_',
              )}
              label={item.label}
              className={classes(
                selected && pending && 'state_pending',
                (disabled || item.disabled) && 'disabled',
              )}
            >
              <input
                type="radio"
                className="radio"
                name={this.#group}
                checked={selected && !pending}
                disabled={disabled}
                aria-disabled={item.disabled || undefined}
                // A tap on the item shown reports too, and is no change.
                onClick={() => this.#choose(item)}
                onChange={() => {}}
              />
            </SwitchRow>
          );
        })}
      </div>
    );
  }
}
