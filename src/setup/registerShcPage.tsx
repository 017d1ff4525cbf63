/*
 * Lets the user type a serial number and a pin, and passes both on to the validation page. Typed
 * text lives in a tracker outside the component, so it survives when the page is left and mounted
 * again. The 'ftu' store feeds back known numbers and the errors to show. Submitting writes the
 * unit type and the numbers to the stores first and then navigates, since the next page gets
 * nothing through its path.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { NumberField } from './numberField.tsx';
import { FTUPage } from './pageShells.tsx';
import { SetupText } from './setupText.tsx';

interface State {
  invalidPin: boolean;
  invalidSerialNumber: boolean;
  errorMessage?: string;
}

const { register, SHC_TYPE } = staticConfig.generalStatic;
/**
 * NumberField refuses longer input, so with the check for too short input on the button exactly 20
 * digits can be sent, shown as five blocks of four.
 */
const serialLength = 20;
const pinLength = 8;

/** The user reads the numbers from the unit, perhaps with a look into another app. */
const tracker = new ChangeTracker({ serialNumber: '', pin: '' });

/** What the store has learned replaces what was typed, what it doesn't know leaves it alone. */
function takeOver(field: 'serialNumber' | 'pin', known = ''): void {
  // Compares with what the store said last, not with what was typed. While the store knows
  // nothing, '' equals the initial '' and the typing stays; once it delivers a number, that
  // becomes the stored value and the typed one is dropped.
  if (tracker.getDefault(field) === known) return;
  tracker.setStored({ [field]: known });
  tracker.reset(field);
}

/** A central unit of the second generation, registered by the numbers on its sticker. */
export class RegisterShc extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.connect('ftu', (ftu) => {
      takeOver('serialNumber', ftu.registrationSerialNumber);
      takeOver('pin', ftu.registrationPin);
      const { invalidPin, invalidSerialNumber, errorMessage } = ftu;
      return { invalidPin, invalidSerialNumber, errorMessage };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Whoever types the numbers no longer needs the search for a pressed button.
    actions.endShcPolling();
  }

  #note = (field: 'serialNumber' | 'pin') => (value: string) => {
    tracker.setChange(field, value);
    // The tracker is no React state, so a change in it doesn't draw the page by itself.
    this.forceUpdate();
  };

  #register = () => {
    const { pin, serialNumber } = tracker.currentValue;
    // The user may have looked at the road to a classic unit before.
    actions.selectShc(SHC_TYPE.QUOREL);
    // The pin comes first here. Both are strings, so a swap would be easy to miss.
    actions.setRegistrationData(pin, serialNumber);
    this.goTo('/firstTimeUse/validateConfiguration');
  };

  override render() {
    // A general message marks both fields as wrong but appears only in the banner; a field has its
    // own text only if its own flag is set.
    const { invalidPin, invalidSerialNumber, errorMessage } = this.state;
    const { pin, serialNumber } = tracker.currentValue;
    return (
      <FTUPage
        fullBleed
        title={coreLocalise('FTU.RegisterShc.Title')}
        iframeSrc={register}
        continueButtonText={coreLocalise('RegisterNow')}
        nextButtonDisabled={serialNumber.length < serialLength || pin.length < pinLength}
        handleNext={this.#register}
      >
        <SetupText tag="FTU.RegisterShc.Line1" />
        <NumberField
          label={coreLocalise('SerialNumber')}
          value={serialNumber}
          length={serialLength}
          block={4}
          hasError={invalidSerialNumber || Boolean(errorMessage)}
          errorMessage={invalidSerialNumber ? coreLocalise('SerialNotCorrectErrorText') : undefined}
          onChange={this.#note('serialNumber')}
        />
        <NumberField
          label={coreLocalise('Pin')}
          value={pin}
          length={pinLength}
          anyCharacter
          hasError={invalidPin || Boolean(errorMessage)}
          errorMessage={invalidPin ? coreLocalise('PinNotCorrectErrorText') : undefined}
          onChange={this.#note('pin')}
        />
        {errorMessage && <ErrorBanner text={errorMessage} />}
      </FTUPage>
    );
  }
}
