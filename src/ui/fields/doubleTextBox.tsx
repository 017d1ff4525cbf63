/*
 * Keeps two inputs' texts as typed and tells the owner numbers. A change first passes a lenient
 * test that decides whether the text may stand, and, once the state has settled, a strict one that
 * decides whether it counts. The state is filled from the props once, so an owner that wants other
 * values shown has to mount the component anew, for example with another key.
 */
import { type ChangeEvent, Component, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { isNumber, type NumberPatternOptions } from '../../data/domain/validationHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newElementId } from '../elementId.ts';
import { Field } from './field.tsx';
import { LocalizedInputField } from './localizedInputField.tsx';

export interface DoubleTextBoxProps {
  /** From and to at the start; later changes are not taken. */
  values: [from: number | string, to: number | string];
  /**
   * Replaces the default as a whole; nothing is merged.
   */
  validator?: NumberPatternOptions;
  range: { min: number; max: number };
  onChange?: (change: { name: 'min' | 'max'; value: number }) => void;
  onValidation?: (isValid: boolean) => void;
  displayUnit?: ReactNode;
  ignoreLocalization?: boolean;
}

type Side = 'min' | 'max';

const defaultValidator: NumberPatternOptions = { digits: { upper: 4 }, decimals: 2, allowNegative: true };

const labels: Record<Side, TextTag> = { min: 'DoubleTextBoxFromTag', max: 'DoubleTextBoxToTag' };

/** A range as two numbers. What can no longer become a number that is allowed cannot be typed. */
export class DoubleTextBox extends Component<DoubleTextBoxProps, Record<Side, string>> {
  readonly #id = newElementId();

  constructor(props: DoubleTextBoxProps) {
    super(props);
    this.state = { min: String(props.values[0]), max: String(props.values[1]) };
  }

  override componentDidMount(): void {
    this.#check('min');
    this.#check('max');
  }

  #validator(): NumberPatternOptions {
    return this.props.validator ?? defaultValidator;
  }

  /**
   * Zero is let into the bounds because digits come from the left: with -40 to -5, "-1" has to
   * pass on the way to "-15". "-" needs its own case, as Number("-") is NaN and fails both
   * comparisons.
   */
  #isAccepted(text: string): boolean {
    if (text === '' || (text === '-' && this.#validator().allowNegative)) return true;
    const { min, max } = this.props.range;
    // From 5 to 40, "1" is the beginning of "15".
    const isOnTheWay = Number(text) >= Math.min(min, 0) && Number(text) <= Math.max(max, 0);
    return isOnTheWay && isNumber(text, this.#validator());
  }

  /**
   * Number("") is 0, so in a range around 0 it is isNumber that has to turn the empty text away.
   */
  #isInRange(text: string): boolean {
    const { min, max } = this.props.range;
    return isNumber(text, this.#validator()) && Number(text) >= min && Number(text) <= max;
  }

  /**
   * A number in range is reported even while from is above to; that shows in the validity alone,
   * which looks at both sides.
   */
  #check(name: Side): void {
    const { min, max } = this.state;
    const text = this.state[name];
    if (this.#isInRange(text)) this.props.onChange?.({ name, value: Number(text) });
    this.props.onValidation?.(this.#isInRange(min) && this.#isInRange(max) && Number(min) <= Number(max));
  }

  #onType(name: Side, { target }: ChangeEvent<HTMLInputElement>): void {
    const text = target.value;
    // With null the text stays, yet React still runs the callback, so a refused keystroke reports
    // the old number again.
    this.setState(this.#isAccepted(text) ? ({ [name]: text } as Record<Side, string>) : null, () =>
      this.#check(name),
    );
  }

  #field(name: Side): ReactNode {
    const { displayUnit, ignoreLocalization } = this.props;
    const id = `${this.#id}_${name}`;
    return (
      <Field id={id} label={coreLocalise(labels[name])}>
        <LocalizedInputField
          id={id}
          className="input"
          type="text"
          // Some phones' number keys have no minus.
          inputMode={this.#validator().allowNegative ? undefined : 'decimal'}
          value={this.state[name]}
          ignoreLocalization={ignoreLocalization}
          onChange={(event) => this.#onType(name, event)}
        />
        {displayUnit && <div className="field_side">{displayUnit}</div>}
      </Field>
    );
  }

  override render() {
    return (
      <>
        {this.#field('min')}
        {this.#field('max')}
      </>
    );
  }
}
