import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The answers given on the welcome screens. */
export class WelcomeScreenStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    welcomeScreen: WelcomeScreenStore;
  }
}
