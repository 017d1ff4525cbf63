import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The state device that the mould protection works with. */
export class MouldProtectionStore extends Store<{ id?: string }> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    mouldProtection: MouldProtectionStore;
  }
}
