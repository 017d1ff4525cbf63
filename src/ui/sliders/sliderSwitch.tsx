/*
 * Shows one property of a device as a switch and changes it by a tap. The property is looked up in
 * `dataObject` when the component is built and again with new props, and is kept in the state
 * beside the errors of the store. A tap writes the opposite value into that property at once,
 * draws it and then tells the owner through `onChange`, so the switch does not wait for the
 * device.
 */
import type { ReactNode } from 'react';
import { getPropertyStateByName, type PropertyState } from '../../data/domain/propertyStates.ts';
import { Switch, SwitchRow } from '../choices/switch.tsx';
import { StoreConnectedPage } from '../pages/storeConnectedPage.ts';

export interface SliderSwitchProps {
  dataObject: Record<string, any>[];
  propertyName: string;
  deviceId?: string;
  label?: ReactNode;
  /** The property's two values, where they are not truth values. */
  true?: unknown;
  false?: unknown;
  onChange?: (change: { name: string; value: any }) => void;
}

interface State {
  property?: PropertyState;
  errors: Record<string, boolean>;
}

const propertyOf = (props: SliderSwitchProps) => getPropertyStateByName(props.dataObject, props.propertyName);

export class SliderSwitch extends StoreConnectedPage<SliderSwitchProps, State> {
  constructor(props: SliderSwitchProps) {
    super(props);
    this.state = { property: propertyOf(props), errors: {} };
    this.connect('error', ({ data }) => ({ errors: data }));
  }

  /**
   * The errors stay as they are, since `setState` merges.
   */
  override UNSAFE_componentWillReceiveProps(next: SliderSwitchProps): void {
    this.setState({ property: propertyOf(next) });
  }

  /**
   * While an order is pending, its target is shown instead of the last reported value. With own
   * values just the exact `true` value is on: with "On" and "Off", a missing value is off too.
   */
  #isOn(): boolean {
    const { value, targetValue, pending } = this.state.property ?? {};
    const shown = pending ? targetValue : value;
    return this.#hasOwnValues() ? shown === this.props.true : Boolean(shown);
  }

  /** 0 and false are values like any other. */
  #hasOwnValues(): boolean {
    return this.props.true !== undefined && this.props.false !== undefined;
  }

  /**
   * Without a property a tap does nothing. The present position is read before the value is
   * overwritten, since the new value is its opposite.
   */
  #toggle = () => {
    const { property } = this.state;
    if (!property) return;
    const isOn = this.#isOn();
    property.value = this.#hasOwnValues() ? this.props[isOn ? 'false' : 'true'] : !isOn;
    // Another tap on the way.
    if (property.pending) property.targetValue = property.value;
    this.setState({ property });
    this.props.onChange?.({ name: property.name, value: property.value });
  };

  override render() {
    const { dataObject, propertyName, deviceId, label } = this.props;
    // Without a `deviceId`, or with an empty `dataObject`, the switch stays usable.
    const disabled = dataObject?.length > 0 && this.state.errors[deviceId!] === true;
    return (
      <SwitchRow label={label} className={disabled ? 'disabled' : undefined}>
        <Switch
          id={`${propertyName}_switch`}
          checked={this.#isOn()}
          disabled={disabled}
          onToggle={this.#toggle}
        />
      </SwitchRow>
    );
  }
}
