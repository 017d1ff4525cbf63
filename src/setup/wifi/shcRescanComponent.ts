import { staticConfig } from '../../config/staticConfig.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { rescan } from './bluetoothWifiScanner.ts';

/** Base of the pages during which the unit goes on looking for Wi-Fi networks. */
export class ShcRescanComponent<P = {}, S = {}> extends StoreConnectedPage<P, S> {
  override componentDidMount(): void {
    super.componentDidMount();
    void rescan();
    this.repeat(() => void rescan(), staticConfig.generalStatic.LONG_TIMEOUT);
  }
}
