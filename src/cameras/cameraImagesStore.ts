import { without } from 'es-toolkit';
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
}

interface CameraImages {
  capturedImages: ImageEntry[];
  /** Cameras whose last try brought no picture. */
  failed: string[];
}

/** The latest picture of each camera, taken anew when somebody looks, but not at every look. */
export class CameraImagesStore extends Store<CameraImages> {
  readonly #rules: Rules;
  readonly #lastCaptures = new Map<string, number>();

  constructor(rules: Rules) {
    super(() => ({ capturedImages: [], failed: [] }), actions);
    this.#rules = rules;
  }

  override reset(): void {
    this.#lastCaptures.clear();
    super.reset();
  }

  protected capture(capabilityId: string): void {
    const last = this.#lastCaptures.get(capabilityId);
    // The phone's clock may have been put back.
    if (last !== undefined && Math.abs(Date.now() - last) <= this.#rules.interval) return;
    this.#lastCaptures.set(capabilityId, Date.now());
    this.#markFailed(capabilityId, false);
    const isCurrent = this.untilReset();
    this.#renew(capabilityId).catch((error: unknown) => {
      log.info(`There is no new picture of the camera ${capabilityId}`, error);
      if (!isCurrent()) return;
      // The next look at the camera tries again, without waiting for the interval to end.
      this.#lastCaptures.delete(capabilityId);
      this.#markFailed(capabilityId, true);
    });
  }

  #markFailed(capabilityId: string, hasFailed: boolean): void {
    const { failed } = this.state;
    if (failed.includes(capabilityId) === hasFailed) return;
    this.setState({ failed: hasFailed ? [...failed, capabilityId] : without(failed, capabilityId) });
  }

  async #renew(capabilityId: string): Promise<void> {
    const isCurrent = this.untilReset();
    const image = await captureImage(capabilityId);
    if (!isCurrent()) return;
    const entry = await downloadThumbnail(image, this.#rules.size);
    if (isCurrent()) this.setState({ capturedImages: createNewList(this.state.capturedImages, entry) });
  }

  /** The next look at the camera takes a new picture, without waiting for the interval to end. */
  onDeleteImage(_index: number, imageId: string | number): void {
    const deleted = this.state.capturedImages.find((entry) => entry.imageId === imageId);
    if (!deleted) return;
    this.#lastCaptures.delete(deleted.capabilityId);
    this.setState({ capturedImages: this.state.capturedImages.filter((entry) => entry !== deleted) });
  }
}
