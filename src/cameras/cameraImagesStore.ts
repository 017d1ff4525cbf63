import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../log/log.ts';
import {
  captureImage,
  createNewList,
  downloadThumbnail,
  type ImageEntry,
  type ThumbnailSize,
} from './cameraImageHelpers.ts';

interface Rules {
  /** Between two pictures of one camera, in milliseconds. */
  interval: number;
  size: ThumbnailSize;
  /** Cameras. */
  maximum?: number;
}

/** The latest picture of each camera, taken anew when somebody looks, but not at every look. */
export class CameraImagesStore extends Store<{ capturedImages: ImageEntry[] }> {
  readonly #rules: Rules;
  /** They outlive a reset: the cameras don't care who is signed in. */
  readonly #lastCaptures = new Map<string, number>();

  constructor(rules: Rules) {
    super(() => ({ capturedImages: [] }), actions);
    this.#rules = rules;
  }

  protected capture(capabilityId: string): void {
    const last = this.#lastCaptures.get(capabilityId);
    if (last !== undefined && Date.now() - last <= this.#rules.interval) return;
    this.#lastCaptures.set(capabilityId, Date.now());
    this.#renew(capabilityId).catch((error: unknown) => {
      log.info(`There is no new picture of the camera ${capabilityId}`, error);
      // Whoever looks next may try again at once.
      this.#lastCaptures.delete(capabilityId);
    });
  }

  async #renew(capabilityId: string): Promise<void> {
    const { size, maximum } = this.#rules;
    const isCurrent = this.untilReset();
    const image = await captureImage(capabilityId);
    if (!isCurrent()) return;
    const entry = await downloadThumbnail(image, size);
    if (isCurrent())
      this.setState({ capturedImages: createNewList(this.state.capturedImages, entry, maximum) });
  }

  /** Whoever looks next may take another one at once. */
  onDeleteImage(_index: number, imageId: string | number): void {
    const deleted = this.state.capturedImages.find((entry) => entry.imageId === imageId);
    if (!deleted) return;
    this.#lastCaptures.delete(deleted.capabilityId);
    this.setState({ capturedImages: this.state.capturedImages.filter((entry) => entry !== deleted) });
  }
}
