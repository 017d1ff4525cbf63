import { without } from 'es-toolkit';
import { actions, socketActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../log/log.ts';
import {
  type CapturedImage,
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

/** A picture that has not come by then may have been told of while nobody listened. */
const patience = 10_000;

/** The latest picture of each camera, taken anew when somebody looks, but not at every look. */
export class CameraImagesStore extends Store<CameraImages> {
  readonly #rules: Rules;
  /** The last of each camera. */
  readonly #captures = new Map<string, { begun: number; isAwaited: boolean }>();

  constructor(rules: Rules) {
    super(() => ({ capturedImages: [], failed: [] }), actions, socketActions);
    this.#rules = rules;
  }

  override reset(): void {
    this.#captures.clear();
    super.reset();
  }

  protected capture(capabilityId: string): void {
    const last = this.#captures.get(capabilityId);
    const pause = last?.isAwaited ? Math.min(patience, this.#rules.interval) : this.#rules.interval;
    // The phone's clock may have been put back.
    if (last && Math.abs(Date.now() - last.begun) <= pause) return;
    const capture = { begun: Date.now(), isAwaited: true };
    this.#captures.set(capabilityId, capture);
    this.#markFailed(capabilityId, false);
    this.#renew(capabilityId).then(
      () => void (capture.isAwaited = false),
      (error: unknown) => {
        log.info(`There is no new picture of the camera ${capabilityId}`, error);
        if (this.#captures.get(capabilityId) !== capture) return;
        // The next look at the camera tries again, without waiting for the interval to end.
        this.#captures.delete(capabilityId);
        this.#markFailed(capabilityId, true);
      },
    );
  }

  /** Among them may be the word of a picture: the next look doesn't wait for it. */
  onEventsMissed(): void {
    for (const capture of this.#captures.values()) if (capture.isAwaited) capture.begun = 0;
  }

  #markFailed(capabilityId: string, hasFailed: boolean): void {
    const { failed } = this.state;
    if (failed.includes(capabilityId) === hasFailed) return;
    this.setState({ failed: hasFailed ? [...failed, capabilityId] : without(failed, capabilityId) });
  }

  async #renew(capabilityId: string): Promise<void> {
    const isCurrent = this.untilReset();
    const image = await captureImage(capabilityId);
    if (isCurrent()) await this.#show(image);
  }

  async #show(image: CapturedImage): Promise<void> {
    const isCurrent = this.untilReset();
    const entry = await downloadThumbnail(image, this.#rules.size);
    if (isCurrent()) this.setState({ capturedImages: createNewList(this.state.capturedImages, entry) });
  }

  /** For a picture that was taken elsewhere: it takes the place of an older one. */
  replaceBy(image: CapturedImage): void {
    if (!this.state.capturedImages.some(({ capabilityId }) => capabilityId === image.capabilityId)) return;
    this.#show(image).catch((error: unknown) => log.info('A new picture could not be loaded', error));
  }

  /** The next look at the camera takes a new picture, without waiting for the interval to end. */
  onDeleteImage(_index: number, imageId: string | number): void {
    const deleted = this.state.capturedImages.find((entry) => entry.imageId === imageId);
    if (!deleted) return;
    this.#captures.delete(deleted.capabilityId);
    this.setState({ capturedImages: this.state.capturedImages.filter((entry) => entry !== deleted) });
  }
}
