import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** Camera pictures on the home screen. */
export class HomeScreenImagesStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    homeScreenImages: HomeScreenImagesStore;
  }
}
