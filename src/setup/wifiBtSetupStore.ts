/*
 * Starts with an empty state, is bound to the Bluetooth actions, and gives the store name
 * wifiBtSetup its type.
 */
import { btActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The Wi-Fi set-up over Bluetooth. */
export class WifiBtSetupStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), btActions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    wifiBtSetup: WifiBtSetupStore;
  }
}
