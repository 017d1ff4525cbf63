/*
 * Lets the user type a MAC address in six text parts and tells the owner after each change. The
 * parts and their joined text are kept in state side by side and replaced together, by typing or
 * by a new valid macString. What the owner hands back unchanged equals the joined text and is left
 * alone.
 */
import { Component } from 'react';
import { newElementId } from '../elementId.ts';
import { isMacComplete, isValidMac, normalizeMac } from './addressFieldHelpers.ts';
import { AddressFields, type AddressProps } from './addressFields.tsx';

export interface MacAddressProps extends AddressProps {
  /** Parts joined by ":"; an invalid one is ignored. */
  macString?: string;
  onChange?: (change: { macAddress: string; isComplete: boolean; isValid: boolean }) => void;
}

interface State {
  value: string[];
  /**
   * All zeros until an address is read or typed, although the six parts are empty then.
   */
  mac: string;
  hasError: boolean;
}

const attributes = {
  type: 'text',
  maxLength: 2,
  autoCapitalize: 'none',
  autoComplete: 'off',
  autoCorrect: 'off',
  spellCheck: false,
};

export class MacAddress extends Component<MacAddressProps, State> {
  readonly #id = newElementId();

  constructor(props: MacAddressProps) {
    super(props);
    this.state = {
      value: Array.from({ length: 6 }, () => ''),
      mac: '00:00:00:00:00:00',
      hasError: false,
      ...this.#read(props.macString),
    };
  }

  /**
   * Runs before the new props take effect: this.props still holds the former ones, so a prop
   * counts only when it has changed.
   */
  override UNSAFE_componentWillReceiveProps({ macString, hasError }: MacAddressProps): void {
    if (hasError !== this.props.hasError) this.setState({ hasError: Boolean(hasError) });
    // An owner that keeps valid addresses only still has the old one while a part is typed anew.
    if (macString !== this.props.macString && macString !== this.state.mac)
      this.setState(this.#read(macString));
  }

  /**
   * Null leaves the state as it was, both in the constructor's spread and in setState.
   */
  #read(macString: string | undefined): Pick<State, 'value' | 'mac'> | null {
    return macString && isValidMac(macString) ? { value: macString.split(':'), mac: macString } : null;
  }

  #onType = (position: number, text: string) => {
    // Only the typed part is normalised; the other five are copied as they stand. With "AB" alone
    // in the first part the joined text is "AB:::::".
    const value = this.state.value.with(position, normalizeMac(text));
    const mac = value.join(':');
    const isComplete = isMacComplete(value);
    this.setState({ value, mac }, () =>
      this.props.onChange?.({ macAddress: mac, isComplete, isValid: isComplete && isValidMac(mac) }),
    );
  };

  override render() {
    const { errorMessage, labelHtml } = this.props;
    return (
      <AddressFields
        id={this.#id}
        values={this.state.value}
        input={attributes}
        hasError={this.state.hasError}
        errorMessage={errorMessage}
        labelHtml={labelHtml}
        onType={this.#onType}
      />
    );
  }
}
