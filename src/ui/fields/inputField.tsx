import { type ChangeEvent, Component, type FocusEventHandler, type ReactNode } from 'react';
import { log } from '../../log/log.ts';
import { getLocalizedValue } from '../../text/localizedNumbers.ts';
import { classes } from '../classes.ts';
import { newElementId } from '../elementId.ts';
import { Markup } from '../markup.tsx';
import { SvgButton } from '../svgButton.tsx';
import { echo } from './echo.ts';
import { Field, messageId } from './field.tsx';
import { LocalizedInputField } from './localizedInputField.tsx';

export interface InputFieldProps {
  inputValue?: string;
  onChange?: (change: { name: 'value'; value: string; isValid: boolean }) => void;
  onFocus?: FocusEventHandler<HTMLInputElement>;
  onBlur?: FocusEventHandler<HTMLInputElement>;
  /** Values that the owner sets are not reported back. */
  doNotPropagateChange?: boolean;
  required?: boolean;
  validationRegExp?: string | RegExp;
  /** A typed text that doesn't match is refused. */
  inputControlRegExp?: string | RegExp;
  hasError?: boolean;
  errorMessage?: string;
  isPasswordInput?: boolean;
  /** Stands for a password that is set but not known here. */
  showFakePasswordPattern?: boolean;
  inputType?: string;
  placeholderText?: string;
  maximumLength?: number;
  /** The content is no number. */
  ignoreLocalization?: boolean;
  /** The name of a user or a network: the phone's keyboard neither capitalizes nor corrects it. */
  isExact?: boolean;
  /** What of the user's own data the phone may fill in. */
  autoComplete?: string;
  /** Markup. */
  labelHtml?: string;
  smallTextOnRight?: ReactNode;
  /** Markup. */
  smallTextOnRightHTML?: string;
}

interface InputFieldState {
  showPassword: boolean;
  hasError: boolean;
  inputValue: string;
  showFake: boolean;
}

const fakePassword = '12345678';

/** A fresh pattern each time: one with the global flag remembers where it stopped. */
const matches = (pattern: string | RegExp | undefined, text: string): boolean =>
  !pattern || new RegExp(pattern).test(text);

/** An owner that keeps a number gives "1" back for "1.", which may become "1.5", and perhaps "0" for "-". */
const isSame = (typed: string, given: string): boolean =>
  typed === given || (/^-?(0?|\d*\.\d*)$/.test(typed) && (Number(typed) || 0) === Number(given));

/** A text field with its label, its checks and, for passwords, a button that shows what was typed. */
export class InputField extends Component<InputFieldProps, InputFieldState> {
  readonly #id = newElementId();
  /** What the owner gives now is its answer to a report. */
  #isReporting = false;
  /** Typed, and not given back yet: an owner may answer late, when somebody has typed on. */
  #unanswered: string[] = [];

  constructor(props: InputFieldProps) {
    super(props);
    this.state = {
      showPassword: false,
      hasError: Boolean(props.hasError),
      inputValue: String(props.inputValue ?? ''),
      showFake: true,
    };
  }

  override componentDidMount(): void {
    const { inputValue, isPasswordInput } = this.props;
    if (typeof inputValue !== 'string') {
      const shown = isPasswordInput ? '' : inputValue;
      log.warn(`inputValue is ${shown} in inputField - it should be a string`);
    }
    this.#reportOwnersValue();
  }

  override UNSAFE_componentWillReceiveProps({ hasError, inputValue }: InputFieldProps): void {
    // An ordinary redraw keeps the error that `isValid` has found.
    if (hasError !== this.props.hasError) this.setState({ hasError: Boolean(hasError) });
    if (inputValue == null || !this.#isMeant(String(inputValue))) return;
    this.setState({ inputValue: String(inputValue) }, () => this.#reportOwnersValue());
  }

  /** An owner may refuse what was typed. One that is drawn anew for other reasons may still have the former value. */
  #isMeant(given: string): boolean {
    const isFormer = given === String(this.props.inputValue);
    if (given === 'NaN' || (isFormer && !this.#isReporting)) return false;
    const typed = isFormer ? [this.state.inputValue] : this.#unanswered;
    const answered = typed.findIndex((text) => isSame(text, given));
    this.#unanswered = answered < 0 ? [] : typed.slice(answered + 1);
    return answered < 0 && given !== this.state.inputValue;
  }

  /** Tests the value and shows the result on the field. */
  isValid(): boolean {
    const isValid = this.#test(this.state.inputValue);
    this.setState({ hasError: !isValid });
    return isValid;
  }

  #test(value: string): boolean {
    const { required, validationRegExp, isPasswordInput, ignoreLocalization } = this.props;
    if (required && value === '') return false;
    return matches(
      validationRegExp,
      isPasswordInput || ignoreLocalization ? value : getLocalizedValue(value),
    );
  }

  #report(): void {
    const value = this.state.inputValue;
    this.#isReporting = true;
    setTimeout(() => {
      this.#isReporting = false;
    });
    this.props.onChange?.({ name: 'value', value, isValid: this.#test(value) });
  }

  #reportOwnersValue(): void {
    if (!this.props.doNotPropagateChange && this.state.inputValue !== '') echo(() => this.#report());
  }

  #onType = ({ target }: ChangeEvent<HTMLInputElement>) => {
    const typed = target.value;
    const isTaken = typed === '' || matches(this.props.inputControlRegExp, typed);
    this.setState(isTaken ? { inputValue: typed } : null, () => {
      this.#unanswered.push(this.state.inputValue);
      this.#report();
    });
  };

  #onFocus: FocusEventHandler<HTMLInputElement> = (event) => {
    this.setState({ showFake: false });
    this.props.onFocus?.(event);
  };

  #input(type: string, value: string): ReactNode {
    const { props } = this;
    const { hasError } = this.state;
    return (
      <LocalizedInputField
        id={this.#id}
        className={classes('input', hasError && 'error')}
        type={type}
        value={value}
        maxLength={props.maximumLength}
        placeholder={props.placeholderText}
        autoComplete={props.autoComplete}
        ignoreLocalization={props.isPasswordInput || props.ignoreLocalization}
        aria-invalid={hasError || undefined}
        aria-required={props.required || undefined}
        aria-describedby={hasError && props.errorMessage ? messageId(this.#id) : undefined}
        onFocus={this.#onFocus}
        onBlur={props.onBlur}
        onChange={this.#onType}
        // It would change a password that is shown, too.
        {...((props.isExact || props.isPasswordInput) && {
          autoCapitalize: 'none',
          autoCorrect: 'off',
          spellCheck: false,
        })}
      />
    );
  }

  #passwordInput(): ReactNode {
    const { showPassword, showFake, inputValue } = this.state;
    const isFake = this.props.showFakePasswordPattern && showFake && !showPassword && inputValue === '';
    return (
      <>
        {/* Browsers fill in a stored sign-in here, not in the field. */}
        <input type="text" hidden readOnly value="" />
        <input type="password" hidden readOnly value="" />
        {this.#input(showPassword ? 'text' : 'password', isFake ? fakePassword : inputValue)}
        <SvgButton
          anchor
          icon={showPassword ? 'textHide' : 'textShow'}
          pressed={showPassword}
          onClick={() => this.setState({ showPassword: !showPassword })}
        />
      </>
    );
  }

  override render() {
    const { labelHtml, errorMessage, isPasswordInput, inputType = 'text', ...props } = this.props;
    return (
      <Field id={this.#id} label={labelHtml} message={this.state.hasError ? errorMessage : undefined}>
        {isPasswordInput ? this.#passwordInput() : this.#input(inputType, this.state.inputValue)}
        {props.smallTextOnRight && <div className="field_side">{props.smallTextOnRight}</div>}
        {props.smallTextOnRightHTML && !isPasswordInput && (
          <Markup className="field_side" text={props.smallTextOnRightHTML} />
        )}
      </Field>
    );
  }
}
