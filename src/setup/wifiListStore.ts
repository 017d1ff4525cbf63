import { Store } from '../data/stores/store.ts';

/** Wi-Fi networks that the central unit sees. */
export class WifiListStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}));
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    wifiList: WifiListStore;
  }
}
