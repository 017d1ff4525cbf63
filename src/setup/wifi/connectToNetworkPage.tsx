/*
 * Asks for the password of the chosen network and has the unit join it over Bluetooth. Connecting
 * clears the old status, starts a time limit and sends name and password through the client; the
 * outcome comes back through the wifiBtSetup store as loading and connectedStatus. Success ends
 * the setup, a failure shows a banner above the same form, and silence leads to the timeout page.
 * The typed password lives in a tracker outside the component, so it outlasts this instance.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { escapeMarkup } from '../../text/escapeMarkup.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { whenGone } from '../../ui/pages/restingPage.tsx';
import { FTUPage } from '../pageShells.tsx';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { ShcRescanComponent } from './shcRescanComponent.ts';
import { endWifiSetup } from './wifiSetupEnd.ts';

interface State {
  /** A try is under way. */
  loading: boolean;
  /**
   * The unit's last word: #connect sets it to 0 before each try, and SUCCESS or FAILED decides
   * one.
   */
  connectedStatus?: number;
  /**
   * Without it, a page that has just opened would show a failure before anybody pressed the
   * button.
   */
  hasTried: boolean;
}

const { BLUETOOTH, LONG_TIMEOUT } = staticConfig.generalStatic;
const { SUCCESS, FAILED } = BLUETOOTH.SUBSCRIBE_STATUS;

/** People fetch their password from another app. */
const tracker = new ChangeTracker({ password: '' });

/** Asks for the password of a network that the unit sees, and sends the unit there. */
export class ConnectToNetwork extends ShcRescanComponent<{}, State> {
  /** The store forgets it before this page has gone. */
  readonly #network = getStore('wifiBtSetup').state.selectedWifiNetwork;
  /**
   * The running time limit of the current try, if there is one.
   */
  #limit: { cancel(): void } | undefined;
  #hasLeft = false;

  constructor(props: {}) {
    super(props);
    tracker.claim(this.#network?.ssid);
    this.state = { loading: false, hasTried: false };
    this.connect('wifiBtSetup', ({ loading, connectedStatus }) => ({ loading, connectedStatus }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Without a chosen network there is nothing to connect to, so the list comes first. The rest
    // of the class may rely on a network because of this.
    if (!this.#network) return this.goInto('/firstTimeUse/wlanConnection');
    void BluetoothHotspotClient.subscribe();
    // Mounted again in the middle of a try, the page waits on with a full new time limit. In any
    // other case a pending state left in the store would cover the form with the overlay.
    if (this.state.hasTried && this.state.loading) this.#limitTime();
    else btActions.changeBtPendingState(false);
  }

  override componentDidUpdate(): void {
    // The try is over, well or badly, so its time limit must not lead to the timeout page any
    // more.
    if (!this.state.loading) this.#limit?.cancel();
    if (this.state.connectedStatus !== SUCCESS || this.#hasLeft) return;
    // Set before leaving, because further updates may still arrive with the same SUCCESS.
    this.#hasLeft = true;
    tracker.restart();
    this.goTo(endWifiSetup());
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The unit may get into its network during a pause, and tells it once.
    whenGone(this, () => void BluetoothHotspotClient.unsubscribe());
  }

  #limitTime(): void {
    // At most one limit runs at a time; an older one would cut the new try short.
    this.#limit?.cancel();
    this.#limit = this.defer(() => {
      // The pending state is in the store and would outlive the page, so it is taken back before
      // leaving.
      btActions.changeBtPendingState(false);
      this.goTo('/firstTimeUse/shcScanTimeout');
    }, LONG_TIMEOUT);
  }

  #connect = () => {
    // The answer to the last try says nothing of this one.
    btActions.connectedStatus(0);
    this.setState({ hasTried: true });
    this.#limitTime();
    void BluetoothHotspotClient.connectToWifiNetwork(this.#network!.ssid!, tracker.getCurrent('password'));
  };

  #note = ({ value }: { value: string }) => {
    // The tracker is not part of the React state, so the field and the disabled button change only
    // through the forced update below.
    tracker.setChange('password', value);
    this.forceUpdate();
  };

  #failureTag(): TextTag | undefined {
    const { loading, connectedStatus, hasTried } = this.state;
    // Nothing is shown before the first try, during one, or after success.
    if (!hasTried || loading || connectedStatus === SUCCESS) return undefined;
    // Only FAILED blames the password. A try that ends with the status still at 0 counts as not
    // written.
    return connectedStatus === FAILED ? 'BT.WrongPasswordTag' : 'BT.NotWrittenTag';
  }

  override render() {
    // The page is drawn once even without a network, before componentDidMount sends it away.
    const { ssid = '' } = this.#network ?? {};
    const failure = this.#failureTag();
    const password = tracker.getCurrent('password');
    const description = coreLocalise('FTU.ConnectToNetwork.Description');
    return (
      <InputForm noButton className="setup_form" disabled={!password} onSave={this.#connect}>
        <FTUPage fullBleed title={ssid} nextButtonDisabled={!password} handleNext={this.#connect}>
          <ListItemInfo className="setup_text">
            {/* Anybody can name a network. */}
            <Markup text={description.replace('{connectionName}', () => escapeMarkup(ssid))} />
          </ListItemInfo>
          <InputField
            isPasswordInput
            ignoreLocalization
            labelHtml={coreLocalise('HotspotConnectToNetworkPassword')}
            inputValue={password}
            onChange={this.#note}
          />
          {failure && <ErrorBanner text={coreLocalise(failure)} />}
          <PendingOverlay showOverlay={this.state.loading} pendingText="FTU.ConnectingToCentralUnit" />
        </FTUPage>
      </InputForm>
    );
  }
}
