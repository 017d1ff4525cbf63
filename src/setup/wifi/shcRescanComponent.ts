import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { rescan } from './bluetoothWifiScanner.ts';

const shownPath = () => NavigationHistoryCache.getHistoryObj().location.pathname;

/** Base of the pages during which the unit goes on looking for Wi-Fi networks. */
export class ShcRescanComponent<P = {}, S = {}> extends StoreConnectedPage<P, S> {
  readonly #path = shownPath();

  override componentDidMount(): void {
    super.componentDidMount();
    void rescan();
    this.repeat(() => void rescan(), staticConfig.generalStatic.LONG_TIMEOUT);
  }

  /** Asked when the page goes: a pause or a lost network takes it away, too, and it is made anew at its address. */
  protected get isComingBack(): boolean {
    return shownPath() === this.#path;
  }
}
