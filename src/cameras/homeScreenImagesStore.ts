/*
 * Sets up the shared picture store with medium pictures and an interval of 30,000, and hands
 * capture requests on to it.
 */
import { CameraImagesStore } from './cameraImagesStore.ts';

/** Camera pictures on the home screen. */
export class HomeScreenImagesStore extends CameraImagesStore {
  constructor() {
    super({ interval: 30_000, size: 'medium' });
  }

  onCaptureHomescreenImage(capabilityId: string): void {
    this.capture(capabilityId);
  }
}
