/*
 * Sets up the shared picture store with large pictures and an interval of 300,000, and hands
 * capture requests on to it.
 */
import { CameraImagesStore } from './cameraImagesStore.ts';

/** Camera pictures on a device page. */
export class DeviceControlImagesStore extends CameraImagesStore {
  constructor() {
    super({ interval: 300_000, size: 'large' });
  }

  onCaptureDeviceControlImage(capabilityId: string): void {
    this.capture(capabilityId);
  }
}
