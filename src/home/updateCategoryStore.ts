import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The home category being edited. */
export class UpdateCategoryStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    updateCategory: UpdateCategoryStore;
  }
}
