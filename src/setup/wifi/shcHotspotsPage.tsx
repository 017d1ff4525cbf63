/*
 * Lists the units found over Bluetooth, with their serial numbers, and lets people pick the one to
 * set up. Scanning runs as long as the page is mounted, and the list grows with the wifiBtSetup
 * store. A choice hands the unit to the client and opens the Wi-Fi list, while an error in the
 * store leads to the timeout page.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemClickable, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { ShcRescanComponent } from './shcRescanComponent.ts';
import type { Hotspot } from './wifiBtSetupStore.ts';

/** For a house with several units that want to be set up. */
export class ShcHotspots extends ShcRescanComponent<{}, { detectedShcDevices: Hotspot[] }> {
  constructor(props: {}) {
    super(props);
    // Copies the list into the page's state, so a newly found unit is drawn without further steps.
    this.connect('wifiBtSetup', ({ detectedShcDevices }) => ({ detectedShcDevices }));
    // The error is not kept in the state, as nothing is drawn from it; it only makes the page
    // leave.
    this.observe('wifiBtSetup', ({ hasError }) => hasError && this.goInto('/firstTimeUse/shcScanTimeout'));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Nobody waits for the scan: its finds and its errors are taken from the store.
    void BluetoothHotspotClient.startScanning(true);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Runs however the page is left, after a choice as well as on the way back, so that no scan
    // goes on without a page to show it.
    void BluetoothHotspotClient.stopBtScanning();
  }

  #choose(hotspot: Hotspot): void {
    // The unit is handed over before the page changes. The call is not waited for, so the next
    // page may open before the connection stands.
    BluetoothHotspotClient.selectShcHotspot(hotspot);
    this.goTo('/firstTimeUse/wlanConnection');
  }

  override render() {
    return (
      <NetworkSettingsPage title={coreLocalise('FTU.ShcHotspots.Title')}>
        <SetupText tag="FTU.ShcHotspots.SelectShc" />
        <SetupText tag="FTU.ShcHotspots.SelectShc.Link" />
        <div role="status">
          <RowList>
            {this.state.detectedShcDevices.map((hotspot) => (
              <ListItemClickable key={hotspot.address} onClick={() => this.#choose(hotspot)}>
                <MainContentWithSides action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}>
                  <RowTitle>{coreLocalise('CentralUnit20')}</RowTitle>
                  <p>
                    {coreLocalise('SerialNumberShort')} {hotspot.serialNumber}
                  </p>
                </MainContentWithSides>
              </ListItemClickable>
            ))}
          </RowList>
        </div>
        <ListItemPendingAnimation />
      </NetworkSettingsPage>
    );
  }
}
