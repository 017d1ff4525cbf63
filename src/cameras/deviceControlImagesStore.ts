import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** Camera pictures on a device page. */
export class DeviceControlImagesStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    deviceControlImages: DeviceControlImagesStore;
  }
}
