import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

/** The picture shown large. */
export class ImageViewerStore extends Store<Record<string, unknown>> {
  constructor() {
    super(() => ({}), actions);
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    imageViewer: ImageViewerStore;
  }
}
