/*
 * Lets people type in a network's name, password and encryption, and has the unit join it over
 * Bluetooth. The form's values live in a tracker outside the component, while the outcome comes
 * through the connectToWifi store, which the writer's subscription and write errors fill. A try
 * begins in #connect and ends in componentDidUpdate with success, a refusal or a write error, or
 * through the time limit. The subscription and the store's content are kept while the page only
 * rests, and given up when it has gone for good.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { RadioButtons } from '../../ui/choices/radioButtons.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { whenGone } from '../../ui/pages/restingPage.tsx';
import { FTUPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { BluetoothWifiWriter } from './bluetoothWifiWriter.ts';
import { ShcRescanComponent } from './shcRescanComponent.ts';
import { connectToWifiActions } from './wifiActions.ts';
import { endWifiSetup } from './wifiSetupEnd.ts';

interface State {
  connectedStatus?: number;
  /**
   * Name and password did not reach the unit, so no status will follow for this try.
   */
  btHasWriteError?: boolean;
  /**
   * Kept by the page itself: true from #connect until a failure is seen.
   */
  isConnecting: boolean;
  /**
   * Set by a try without a name, cleared by the next change to the form.
   */
  isNameMissing: boolean;
}

const { BLUETOOTH, LONG_TIMEOUT } = staticConfig.generalStatic;
const { SUCCESS, FAILED } = BLUETOOTH.SUBSCRIBE_STATUS;

/**
 * Stands for an open network within this page only; it is not sent to the unit.
 */
const none = 'none';
/**
 * A function, so that the text is looked up at each drawing and not once when the module loads.
 */
const methods = () => [
  { label: 'WEP', value: 'wep' },
  { label: 'WPA', value: 'wpa' },
  { label: 'WPA2', value: 'wpa2' },
  { label: coreLocalise('NoEncryptionTag'), value: none },
];

/** People fetch their password from another app. */
const tracker = new ChangeTracker({ name: '', password: '', method: 'wpa2' });

/** A network that does not show its name, or needs no password. */
export class SetupWlan extends ShcRescanComponent<{}, State> {
  #limit: { cancel(): void } | undefined;
  #hasLeft = false;

  constructor(props: {}) {
    super(props);
    // The store outlives the page. An old SUCCESS in it would end the setup at once, and an old
    // failure would show its banner.
    connectToWifiActions.resetStore();
    this.state = { isConnecting: false, isNameMissing: false };
    this.connect('connectToWifi', ({ connectedStatus, btHasWriteError }) => ({
      connectedStatus,
      btHasWriteError,
    }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Mounted again in the middle of a try, the page gives the unit a full new time limit.
    if (this.state.isConnecting) this.#limitTime();
    // A page that comes back from a rest still has its subscription, as only whenGone ends it.
    if (!this.hasRested) void BluetoothWifiWriter.subscribe();
  }

  override componentDidUpdate(): void {
    const { connectedStatus, btHasWriteError, isConnecting } = this.state;
    // Either sign ends the try: the unit refused the network, or never got the data. The setState
    // below brings this method back once more, but isConnecting is false by then, so it does not
    // go round in circles.
    if (isConnecting && (connectedStatus === FAILED || btHasWriteError)) {
      this.#limit?.cancel();
      this.setState({ isConnecting: false });
    }
    // isConnecting is not asked for here, so a success also counts when it arrives after a try was
    // marked as failed.
    if (connectedStatus !== SUCCESS || this.#hasLeft) return;
    this.#hasLeft = true;
    tracker.restart();
    this.goTo(endWifiSetup());
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The unit may get into its network during a pause, and tells it once.
    whenGone(this, () => {
      void BluetoothWifiWriter.unsubscribe();
      connectToWifiActions.resetStore();
    });
  }

  #limitTime(): void {
    // At most one limit runs at a time; an older one would cut the new try short.
    this.#limit?.cancel();
    this.#limit = this.defer(() => this.goTo('/firstTimeUse/shcScanTimeout'), LONG_TIMEOUT);
  }

  #connect = () => {
    const { password, method } = tracker.currentValue;
    // Spaces around the name are cut off: " Home " is sent as "Home", and a name of spaces alone
    // counts as missing. In that case nothing is reset or sent.
    const name = tracker.getCurrent('name').trim();
    if (!name) return this.setState({ isNameMissing: true });
    // The answer to the last try says nothing of this one.
    connectToWifiActions.resetStore();
    this.#limitTime();
    this.setState({ isConnecting: true });
    // The tracker may still hold a password typed before "none" was chosen. It is left out here,
    // together with the method.
    void (method === none
      ? BluetoothWifiWriter.connectToWifiNetwork(name)
      : BluetoothWifiWriter.connectToWifiNetwork(name, password, method));
  };

  /**
   * Gives each field its own handler. The setState takes back the mark on the name, and also
   * redraws the form, which would not notice a change in the tracker by itself.
   */
  #note =
    (field: 'name' | 'password' | 'method') =>
    ({ value }: { value: string }) => {
      tracker.setChange(field, value);
      this.setState({ isNameMissing: false });
    };

  override render() {
    const { connectedStatus, btHasWriteError, isConnecting, isNameMissing } = this.state;
    // Read anew at each drawing, since the tracker and not the state holds what was typed.
    const { name, password, method } = tracker.currentValue;
    return (
      <InputForm noButton className="setup_form" onSave={this.#connect}>
        <FTUPage
          fullBleed
          title={coreLocalise('FTU.WLANConnection.AddNetwork')}
          continueButtonText={coreLocalise('ConnectButtonCaption')}
          handleNext={this.#connect}
        >
          <SetupText tag="FTU.SetupWlan.Line1" />
          <InputField
            ignoreLocalization
            isExact
            labelHtml={coreLocalise('NetworkNameTag')}
            inputValue={name}
            hasError={isNameMissing}
            errorMessage={coreLocalise('NetworkNameMissingTag')}
            onChange={this.#note('name')}
          />
          {method !== none && (
            <InputField
              isPasswordInput
              ignoreLocalization
              labelHtml={coreLocalise('PasswordTag')}
              inputValue={password}
              onChange={this.#note('password')}
            />
          )}
          {connectedStatus === FAILED && <ErrorBanner text={coreLocalise('BT.WrongPasswordTag')} />}
          {btHasWriteError && <ErrorBanner text={coreLocalise('BT.NotWrittenTag')} />}
          <SetupText tag="FTU.SetupWlan.SelectEncryptionMethod" />
          <RadioButtons
            headerHidden
            title={coreLocalise('FTU.SetupWlan.SelectEncryptionMethod')}
            dataObject={[{ name: 'method', value: method }]}
            propertyName="method"
            items={methods()}
            onChange={this.#note('method')}
          />
          <PendingOverlay showOverlay={isConnecting} pendingText="FTU.ConnectingToCentralUnit" />
        </FTUPage>
      </InputForm>
    );
  }
}
