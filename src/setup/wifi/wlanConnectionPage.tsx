/*
 * Lists the Wi-Fi networks that the connected unit sees and lets the user choose one. After
 * mounting, the page asks whether the unit is still connected; if not, or if no answer comes in
 * time, it moves elsewhere. Otherwise it starts one scan after another, each under an id of its
 * own. The store files the unit's facts by that id, and the page shows those of the current scan.
 * A choice goes into the wifiBtSetup store, from where the next page can take it.
 */
import { sortBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { phone } from '../../phone/phone.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { Link } from '../../ui/link.tsx';
import {
  ListItemClickable,
  ListItemInfo,
  ListItemLink,
  ListItemPendingAnimation,
} from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { BluetoothWifiScanner } from './bluetoothWifiScanner.ts';
import { getSignalStrength } from './signalStrengthIcon.ts';
import './wlanConnectionPage.css';
import { wifiListActions } from './wifiActions.ts';
import type { WifiNetwork } from './wifiListStore.ts';

type Networks = Record<string, WifiNetwork>;

const { MEDIUM_TIMEOUT } = staticConfig.generalStatic;
/**
 * In milliseconds: every half minute the list is emptied and built up again.
 */
const scanPeriod = 30_000;

export function HotspotWifiListItem({ connection }: { connection: WifiNetwork }) {
  // The move carries no network with it, so the choice has to be in the store before the next page
  // opens.
  const choose = () => {
    btActions.selectWifiBtNetwork(connection);
    NavigationHistoryCache.goTo('/firstTimeUse/connectToNetwork');
  };
  return (
    <ListItemClickable onClick={choose}>
      <MainContentWithSides
        side={<SvgIcon iconName={getSignalStrength(connection.signalStrength)} />}
        action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}
      >
        <RowTitle>{connection.ssid}</RowTitle>
        <p className="wifi_security">{connection.security}</p>
      </MainContentWithSides>
    </ListItemClickable>
  );
}

/**
 * Facts come in one by one, so a slot may be incomplete. One with nothing but an ssid already ends
 * the waiting animation, yet gets no row until its security is known too; an empty security keeps
 * it out as well.
 */
export function HotspotWifiList({ wifiNetworks }: { wifiNetworks: Networks }) {
  // Slots are object keys and therefore strings, so they are sorted as text: "101" comes before
  // "102", whichever was reported first.
  const found = sortBy(Object.entries(wifiNetworks), [([slot]) => slot]);
  return (
    <>
      <ListItemInfo className="setup_text">
        {coreLocalise('FTU.HotspotWLANConnection.Line1')}
        {!Credentials.serialNumber && (
          <>
            {' '}
            ({coreLocalise('SerialNumberShort')}:{' '}
            <Link to="/firstTimeUse/shcHotspots">{BluetoothHotspotClient.getShcSerialNumber()}</Link>)
          </>
        )}
      </ListItemInfo>
      <SetupText tag="FTU.HotspotWLANConnection.Line2" />
      <div role="status">
        {found.length === 0 && <ListItemPendingAnimation />}
        <RowList>
          {found.map(
            ([slot, network]) =>
              network.ssid && network.security && <HotspotWifiListItem key={slot} connection={network} />,
          )}
        </RowList>
      </div>
      <ListItemLink link="/firstTimeUse/setupWlan" title={coreLocalise('FTU.WLANConnection.AddNetwork')} />
      <SetupText tag="FTU.HotspotWLANConnection.Link" />
    </>
  );
}

/** The Wi-Fi networks that the unit sees. */
export class WlanConnectionPage extends StoreConnectedPage<{}, { networks: Networks }> {
  #scanId = newId();

  constructor(props: {}) {
    super(props);
    // The id is read anew at each run of this selector, not once at the start. Before the first
    // scan nothing is filed under it, hence the empty object.
    this.connect('wifiList', ({ detectedWifiNetworks }) => ({
      networks: detectedWifiNetworks[this.#scanId] ?? {},
    }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (BluetoothHotspotClient.getConnectionAddress()) void this.#followUnit();
    else {
      // Without an address there is no unit to ask. A phone with Bluetooth goes to look for one,
      // anything else is sent to the local network.
      const way = phone().bluetooth ? 'connectingToCentralUnit' : 'localNetwork';
      this.goInto(`/firstTimeUse/${way}`);
    }
  }

  async #followUnit(): Promise<void> {
    const tooLate = this.defer(() => this.goInto('/firstTimeUse/shcScanTimeout'), MEDIUM_TIMEOUT);
    // Three results are possible: true starts the scans, false leads to the time-out page at once,
    // and a rejection becomes undefined, which does neither. A promise that stays open leaves the
    // move to the timer.
    const isConnected = await this.whileHere(BluetoothHotspotClient.isConnected()).catch(() => undefined);
    tooLate.cancel();
    if (isConnected === false) this.goInto('/firstTimeUse/shcScanTimeout');
    if (!isConnected) return;
    this.#scan();
    this.repeat(() => this.#scan(), scanPeriod);
  }

  #scan(): void {
    const former = this.#scanId;
    // Replaced before the removal changes the store, so the selector then looks under the new id
    // and gives an empty list. Facts that still arrive for the former scan are filed under its old
    // id and stay out of sight.
    this.#scanId = newId();
    wifiListActions.removeWifiNetworks(former);
    void BluetoothWifiScanner.getWifiNetworks(this.#scanId);
  }

  /**
   * The disconnection is started first, and the move back does not wait for it.
   */
  #goBack = () => {
    void BluetoothHotspotClient.disconnect();
    this.goBackTo(this.getFilteredBackUrl(['firstTimeUse/wlanSetupInstructions', 'preparation']));
  };

  override render() {
    return (
      <NetworkSettingsPage title={coreLocalise('FTU.HotspotWLANConnection.Title')} goBack={this.#goBack}>
        <HotspotWifiList wifiNetworks={this.state.networks} />
      </NetworkSettingsPage>
    );
  }
}
