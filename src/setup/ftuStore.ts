import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The first-time set-up under way. */
export class FtuStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    ftu: FtuStore;
  }
}
