/*
 * Pages that lead the user up to the search for a unit, and pick them up when that search or the
 * connection has failed. Where to go next depends on the phone: bluetoothRoad answers for
 * Bluetooth, and the wifiBtSetup store holds what is known of location services and the right to
 * scan. The two waiting pages ask again and again and move on by themselves, guarded by a flag so
 * that this happens once. The time-out page puts the question about Bluetooth again for a new try,
 * or drops the connection on the way back.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { isAndroid, isIOS } from '../../signIn/environmentChecks.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { FTUPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import {
  bluetoothInstructions,
  followBluetooth,
  nextBluetoothPage,
  useBluetoothPage,
} from './bluetoothRoad.ts';

const { bluetooth, buttonPressOrange, couldNotConnect, geolocation } = staticConfig.generalStatic;
const connecting = '/firstTimeUse/connectingToCentralUnit';

export function WlanSetupInstructions() {
  // As long as the hook gives no page, the button stays disabled.
  const nextPage = useBluetoothPage('/firstTimeUse/connectLanCable');
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.WlanSetupInstructions.Title')}
      iframeSrc={buttonPressOrange}
      nextPageUrl={nextPage}
      nextButtonDisabled={!nextPage}
    >
      <SetupText tag="FTU.WlanSetupInstructions.Line1" />
      <SetupText tag="FTU.WlanSetupInstructions.Line2" />
      <SetupText tag="FTU.WlanSetupInstructions.Link" />
    </FTUPage>
  );
}

/** Waits until the user has switched Bluetooth on. */
export class BluetoothInstructions extends PromiseTrackingPage {
  /**
   * The subscription and the poll can both name the next page; the flag lets the first one through
   * and stops the other.
   */
  #hasLeft = false;

  override componentDidMount(): void {
    super.componentDidMount();
    void followBluetooth(this.#goOn);
    // Others don't always tell by themselves.
    if (!isIOS()) this.repeat(() => void nextBluetoothPage().then(this.#goOn, () => {}), 500);
  }

  /**
   * The own address as an answer means that Bluetooth is still off, so the page stays. A promise
   * cannot be called back, so an answer may also come after the page has gone, hence the look at
   * componentIsMounted. An arrow function keeps "this" when it is handed over as a callback.
   */
  #goOn = (page: string) => {
    if (page === bluetoothInstructions || this.#hasLeft || !this.componentIsMounted()) return;
    this.#hasLeft = true;
    this.goInto(page);
  };

  override render() {
    return (
      <FTUPage title={coreLocalise('FTU.BluetoothInstructions.Title')} iframeSrc={bluetooth}>
        <SetupText tag="FTU.BluetoothInstructions.Line1" />
        <SetupText tag="FTU.BluetoothInstructions.Link1" />
        <SetupText tag="FTU.BluetoothInstructions.Link2" />
      </FTUPage>
    );
  }
}

/** Waits until the phone may look around: for Android, a unit near by tells where the phone is. */
export class GeolocationServicesPermission extends StoreConnectedPage {
  #poll: { cancel(): void } | undefined;
  #hasLeft = false;

  constructor(props: {}) {
    super(props);
    // The private fields are set once super has returned, so #goOn exists by now.
    this.observe('wifiBtSetup', this.#goOn);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const ask = () => void BluetoothHotspotClient.checkLocationEnabled();
    // Kept before the first question is put, so that #goOn finds a poll to cancel however early
    // the answer comes.
    this.#poll = this.repeat(ask, 5000);
    ask();
  }

  /**
   * Runs at changes of the store. Android needs two things in turn: with location on and no right
   * to scan, the poll ends and the right is asked for; with both, the page moves on. Other phones
   * move on at the first change, whatever the values are.
   */
  #goOn = () => {
    const { locationServicesPermission, scanningPermission } = getStore('wifiBtSetup').state;
    if (this.#hasLeft || (isAndroid() && !locationServicesPermission)) return;
    this.#poll?.cancel();
    if (isAndroid() && !scanningPermission) {
      // The poll has ended by now, so it takes a further change of the store to get back into
      // #goOn.
      this.defer(() => void BluetoothHotspotClient.requestPermission(), 2000);
      return;
    }
    this.#hasLeft = true;
    this.goInto(connecting);
  };

  override render() {
    return (
      <FTUPage title={coreLocalise('FTU.GeolocationServicesPermission.Title')} iframeSrc={geolocation}>
        <SetupText tag="FTU.GeolocationServicesPermission.Line1" />
        <SetupText tag="FTU.GeolocationServicesPermission.Line2" />
        <SetupText tag="FTU.GeolocationServicesPermission.Line3" />
      </FTUPage>
    );
  }
}

/** No unit was found, or it does not answer any more. */
export function ShcScanTimeout() {
  const tryAgain = async () => {
    // The flag lives in the store and not in this page, so it would stay true after the page has
    // gone.
    btActions.shcScanningTimeout(false);
    // Bluetooth may be switched off meanwhile.
    NavigationHistoryCache.goInto(await nextBluetoothPage().catch(() => bluetoothInstructions));
  };
  const goBack = () => {
    // An iPhone would keep the connection, and no other phone find the unit.
    void BluetoothHotspotClient.disconnect();
    // Not held up by the disconnection, which is started above and not awaited.
    const start = Credentials.serialNumber ? '/preparation' : '/firstTimeUse/wlanSetupInstructions';
    NavigationHistoryCache.goBackTo(start);
  };
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.ShcScanTimeout.Title')}
      iframeSrc={couldNotConnect}
      goBack={goBack}
      continueButtonText={coreLocalise('FTU.ShcScanTimeout.Retry')}
      handleNext={() => void tryAgain()}
    >
      <SetupText tag="FTU.ShcScanTimeout.Line1" />
      <SetupText tag="FTU.ShcScanTimeout.Line2" />
      <SetupText tag="FTU.ShcScanTimeout.OnlineHelp" />
    </FTUPage>
  );
}
