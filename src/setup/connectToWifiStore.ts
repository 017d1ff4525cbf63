import { Store } from '../data/stores/store.ts';

/** The connection of the central unit to a network. */
export class ConnectToWifiStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}));
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    connectToWifi: ConnectToWifiStore;
  }
}
