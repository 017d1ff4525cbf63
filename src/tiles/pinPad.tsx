/*
 * Gathers the digits of a PIN in the component's state and hands the finished PIN to the
 * `callback` of the owner. A press adds one digit, and the one that completes the length starts
 * the check. While that runs, `pending` shuts the keys. A refusal empties the value and keeps the
 * error for `#message` to put into words. An accepted PIN resets nothing here: `pending` stays set
 * until the pad is taken away.
 */
import { failureOf } from '../data/transport/failureOf.ts';
import type { Wording } from '../records/wording.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { fillByPosition } from '../text/placeholders.ts';
import { classes } from '../ui/classes.ts';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import './pinPad.css';

/** What a refused PIN rejects with. */
export interface PinError {
  type?: string;
  payload?: { NumberOfAvailableRetries?: number; BlockedUntil?: string };
}

export interface PinPadProps {
  /** Rejects when the PIN was not taken. */
  callback: (pin: string) => Promise<unknown>;
  /** The plug-in's texts. */
  l11n: Wording | undefined;
  doorName: string;
}

interface State {
  value: string;
  pending: boolean;
  error?: PinError;
}

const keys = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '0'];
const pinLength = 4;

/** Ten keys; the fourth digit sends the PIN. The keys stay while it is checked, and the focus with them. */
export class PinPad extends PromiseTrackingPage<PinPadProps, State> {
  override state: State = { value: '', pending: false };

  async #submit(pin: string): Promise<void> {
    // Taking the old error away removes its alert, so a second refusal adds a new one even if the
    // text is the same.
    this.setState({ pending: true, error: undefined });
    try {
      await this.whileHere(this.props.callback(pin));
    } catch (error: any) {
      // The digits must go too: with four left standing, the next press would make five, which
      // does not equal `pinLength`, and nothing would be sent.
      this.setState({ value: '', pending: false, error });
    }
  }

  #press(digit: string): void {
    // The keys are only marked as disabled and still take clicks, so a press during the check is
    // dropped here.
    if (this.state.pending) return;
    const value = this.state.value + digit;
    this.setState({ value });
    // `setState` may not have taken effect yet, so the full PIN is passed on instead of being read
    // from the state.
    if (value.length === pinLength) void this.#submit(value);
  }

  #message(error: PinError): string {
    if (error.type === 'InvalidPin') {
      return fillByPosition(
        metadataLocalise(this.props.l11n, 'InvalidPin'),
        error.payload?.NumberOfAvailableRetries,
      );
    }
    // Only a failure that `failureOf` tells as 'unheard' gets the text with the door's name;
    // others get the general one.
    if (failureOf(error) !== 'unheard') return coreLocalise('AccountErrorTag');
    return `${fillByPosition(coreLocalise('DoorSilentTag'), this.props.doorName)}. ${coreLocalise('DoorCheckTag')}`;
  }

  override render() {
    const { value, pending, error } = this.state;
    const { l11n } = this.props;
    const isInvalid = error?.type === 'InvalidPin';
    return (
      <div className="pin_pad" aria-busy={pending}>
        <div className={classes('pin_value', isInvalid && 'control error')}>
          <input
            type="password"
            className="input"
            readOnly
            value={value}
            autoComplete="off"
            aria-label={metadataLocalise(l11n, 'EnterPinModalTitle')}
          />
          {pending ? (
            <InlinePendingAnimation />
          ) : (
            value && (
              <SvgButton
                icon="cancelSmall"
                alt="DeleteDigitTag"
                onClick={() => this.setState({ value: value.slice(0, -1) })}
              />
            )
          )}
        </div>
        {error && (
          <p className="field_message" role="alert">
            {this.#message(error)}
          </p>
        )}
        <div className="pin_keys">
          {keys.map((digit) => (
            <button
              type="button"
              key={digit}
              className="button_on_off"
              aria-disabled={pending || undefined}
              onClick={() => this.#press(digit)}
            >
              {digit}
            </button>
          ))}
        </div>
      </div>
    );
  }
}
