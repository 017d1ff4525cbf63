/*
 * Looks for units over Bluetooth, connects to the first one in the store's list and goes on to the
 * Wi-Fi list. Mounting clears the last try, starts the client and sets a time limit; from then on
 * #follow reacts to each change of the wifiBtSetup store until #leave picks the next page. Where
 * the phone cannot set up Wi-Fi this way, nothing is followed and a message leads back instead.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { actions, btActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { canSetUpWifi } from './bluetoothRoad.ts';

const { MEDIUM_TIMEOUT, System } = staticConfig.generalStatic;

const UNSUPPORTED = 'DeviceNotSupported';

/** Connects to the first unit that it finds. */
export class ConnectingToCentralUnitPage extends StoreConnectedPage {
  /**
   * Set once a unit is chosen: it prevents a second choice, and tells componentWillUnmount to
   * leave the client alone.
   */
  #isConnecting = false;
  #hasLeft = false;

  constructor(props: {}) {
    super(props);
    if (canSetUpWifi()) this.observe('wifiBtSetup', this.#follow);
  }

  override componentDidMount(): void {
    // The failure of the last try would end this one.
    btActions.reset();
    // The same instance may be mounted again, and has to be able to choose a unit anew.
    this.#isConnecting = false;
    super.componentDidMount();
    void BluetoothHotspotClient.initialize();
    if (canSetUpWifi()) this.defer(() => this.#leave('shcScanTimeout'), MEDIUM_TIMEOUT);
    else this.#tellUnsupported();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The phone's back key leaves it unanswered.
    actions.deleteTakeOver(UNSUPPORTED);
    if (!this.#isConnecting) void BluetoothHotspotClient.stopBtScanning();
  }

  #follow = () => {
    const { hasError, connectToShcSucceed, detectedShcDevices } = getStore('wifiBtSetup').state;
    // The error is looked at first, so it wins even if a connection is reported at the same time.
    if (hasError) this.#leave('shcScanTimeout');
    else if (connectToShcSucceed) this.#leave('wlanConnection');
    else if (detectedShcDevices[0] && !this.#isConnecting) {
      // Set before the call, since selecting may change the store and bring #follow back here.
      this.#isConnecting = true;
      BluetoothHotspotClient.selectShcHotspot(detectedShcDevices[0]);
    }
  };

  #leave(page: string): void {
    // Time limit, error and success can come close together; the first one decides the page.
    if (this.#hasLeft) return;
    this.#hasLeft = true;
    this.goInto(`/firstTimeUse/${page}`);
  }

  #tellUnsupported(): void {
    // A phone that already knows a unit's serial number goes back to the network settings, any
    // other to the first steps of the setup.
    const way = Credentials.serialNumber ? '/manageNetworkSettings' : '/firstTimeUse/networkConnection';
    actions.newTakeOver({
      id: UNSUPPORTED,
      type: 'GenericOverlay',
      iconName: System.Error,
      title: coreLocalise('FTU.DeviceNotSupported.title'),
      message: coreLocalise('FTU.DeviceNotSupported.message'),
      buttonTitle: coreLocalise('FTU.DeviceNotSupported.button'),
      confirmAction: () => this.goBackTo(way),
    });
  }

  override render() {
    return <PendingOverlay showOverlay pendingText="FTU.BluetoothConnectionEstablish" />;
  }
}
