/*
 * Lets the user type an address in four number parts and tells the owner of each change. State
 * holds the parts and their joined text, which are set together, whether by typing or by a new
 * ipString. The owner is told only once the new state is in place, so an address that comes
 * straight back from it is recognised and not read again.
 */
import { Component } from 'react';
import { newElementId } from '../elementId.ts';
import { isIpComplete, isValidIp, normalizeIp } from './addressFieldHelpers.ts';
import { AddressFields, type AddressProps } from './addressFields.tsx';

export interface IPAddressProps extends AddressProps {
  /** Parts joined by "."; an invalid one is ignored. */
  ipString?: string;
  onChange?: (change: { name: 'value'; value: string; isValid: boolean; isComplete: boolean }) => void;
}

interface State {
  value: string[];
  ip: string;
  hasError: boolean;
}

const attributes = { type: 'number', min: 0, max: 255, step: 1, maxLength: 3, inputMode: 'numeric' } as const;

/** The whole number that the text starts with, if any. */
function wholeNumber(text: string): string {
  // Drops leading zeros and whatever follows the digits: "007" becomes "7" and "12a" becomes "12".
  // Text that starts with no number becomes "", not "NaN".
  const number = Number.parseInt(text, 10);
  return Number.isNaN(number) ? '' : String(number);
}

export class IPAddress extends Component<IPAddressProps, State> {
  readonly #id = newElementId();

  constructor(props: IPAddressProps) {
    super(props);
    this.state = {
      value: ['', '', '', ''],
      ip: '0.0.0.0',
      hasError: Boolean(props.hasError),
      ...this.#read(props.ipString),
    };
  }

  override UNSAFE_componentWillReceiveProps({ ipString, hasError }: IPAddressProps): void {
    if (hasError !== this.props.hasError) this.setState({ hasError: Boolean(hasError) });
    // An owner that keeps valid addresses only still has the old one while a part is typed anew.
    if (ipString !== this.props.ipString && ipString !== this.state.ip) this.setState(this.#read(ipString));
  }

  /**
   * Null for an empty or invalid address changes nothing: spread in the constructor it adds no
   * fields, and setState ignores it.
   */
  #read(ipString: string | undefined): Pick<State, 'value' | 'ip'> | null {
    return ipString && isValidIp(ipString) ? { value: ipString.split('.'), ip: ipString } : null;
  }

  #onType = (position: number, text: string) => {
    // A copy, since the array in state must not be changed in place. Empty parts stay empty, so
    // "10" alone joins to "10...".
    const value = this.state.value.with(position, normalizeIp(text)).map(wholeNumber);
    const ip = value.join('.');
    const isComplete = isIpComplete(value);
    this.setState({ value, ip }, () =>
      this.props.onChange?.({ name: 'value', value: ip, isValid: isComplete && isValidIp(ip), isComplete }),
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
