import { dayjs } from '../data/domain/time.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { CapturedImage } from './cameraImageHelpers.ts';

type Deliver = (image: CapturedImage) => void;

/** Snapshots that were ordered and have not been reported yet: of each camera, first come first served. */
export class CapturedImagesStore extends Store<object> {
  queue: { callback: Deliver; capabilityId: string }[] = [];

  constructor() {
    super(() => ({}), actions);
  }

  override reset(): void {
    this.queue = [];
    super.reset();
  }

  onAddCapturedImagesToQueue(capabilityId: string, callback: Deliver): void {
    this.queue.push({ callback, capabilityId });
  }

  onRemoveCapturedImagesFromQueue(callback: Deliver): void {
    this.queue = this.queue.filter((waiter) => waiter.callback !== callback);
  }

  onNewImageCaptured({ capabilityId, data: event }: { capabilityId: string; data: any }): void {
    const position = this.queue.findIndex((waiter) => waiter.capabilityId === capabilityId);
    if (position < 0) return;
    const [waiter] = this.queue.splice(position, 1);
    const { properties = {}, timestamp } = event;
    waiter!.callback({
      imageId: properties.imageId ?? 0,
      capabilityId,
      // Without a time the date library would take the present one.
      data: { properties, time: timestamp ? dayjs(timestamp) : undefined },
      isNetworkCallSent: false,
    });
  }
}
