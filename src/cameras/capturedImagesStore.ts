import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

interface CapturedImage {
  imageId: string | number;
  capabilityId: string;
  data: { properties: Record<string, any>; time: string };
  isNetworkCallSent: boolean;
  thumbnail?: string;
}

/** Snapshots that were ordered and have not been reported yet, by camera, first come first served. */
export class CapturedImagesStore extends Store<object> {
  #waiting = new Map<string, ((image: CapturedImage) => void)[]>();

  constructor() {
    super(() => ({}), actions);
  }

  override reset(): void {
    this.#waiting.clear();
    super.reset();
  }

  onAddCapturedImagesToQueue(capabilityId: string, deliver: (image: CapturedImage) => void): void {
    this.#waiting.set(capabilityId, [...(this.#waiting.get(capabilityId) ?? []), deliver]);
  }

  onNewImageCaptured({ capabilityId, data: event }: { capabilityId: string; data: any }): void {
    const deliver = this.#waiting.get(capabilityId)?.shift();
    const { properties = {}, timestamp } = event;
    deliver?.({
      imageId: properties.imageId ?? 0,
      capabilityId,
      data: { properties, time: timestamp },
      isNetworkCallSent: false,
    });
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    capturedImages: CapturedImagesStore;
  }
}
