import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** Central units found on the local network. */
export class DetectedShcDevicesStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    detectedShcDevices: DetectedShcDevicesStore;
  }
}
