import type { ErrorStore } from '../data/homeStores/errorStore.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';

export const brokenDevice = 'broken-device';

/** The store that device-bound controls follow, with one device in error. */
export function registerExampleStores(): ErrorStore {
  const store = new Store(() => ({ data: { [brokenDevice]: true, 'healthy-device': false } })) as ErrorStore;
  registerStore('error', store);
  return store;
}
