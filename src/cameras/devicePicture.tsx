/*
 * Shows the latest picture of one camera device and asks for a new one on mount and when a
 * capability state event arrives without a capability id. The request goes out as an action, and
 * the answer comes back through the deviceControlImages store, where the entry and the failure
 * flag are picked out by the device's capability id. A tap hands the picture to the full-screen
 * viewer.
 */
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { toShcTimeString } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { MainContentPendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { getCameraName, type ImageEntry } from './cameraImageHelpers.ts';
import './cameraPicture.css';

interface State {
  capturedImage?: ImageEntry;
  hasFailed: boolean;
}

/** What the camera sees now. Whoever opens its page gets a new picture, but not at every visit. */
export class DevicePicture extends StoreConnectedPage<{ deviceId: string }, State> {
  /**
   * Looked up at each use and undefined for a device without this capability; then nothing is
   * captured and the error text is drawn.
   */
  get #capabilityId(): string | undefined {
    return getCapabilityByDeviceIdAndCapabilityType(this.props.deviceId, 'CameraActuator')?.capabilityId;
  }

  constructor(props: { deviceId: string }) {
    super(props);
    this.connect('deviceControlImages', ({ capturedImages, failed }) => ({
      hasFailed: failed.includes(this.#capabilityId ?? ''),
      capturedImage: capturedImages.find(({ capabilityId }) => capabilityId === this.#capabilityId),
    }));
    // After a pause, in which any state may have changed, the camera is looked at anew.
    this.observe('capabilityState', ({ capabilityId }) => {
      if (!capabilityId) this.#capture();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#capture();
  }

  #capture(): void {
    if (this.#capabilityId) actions.captureDeviceControlImage(this.#capabilityId);
  }

  override render() {
    const { capturedImage, hasFailed } = this.state;
    if (!capturedImage?.imageId) {
      // Waiting makes sense only while no entry, no failure and a capability to ask exist. An
      // entry without an imageId counts as an answer, so it gets the error text instead of an
      // endless animation.
      const isAwaited = !capturedImage && this.#capabilityId && !hasFailed;
      if (isAwaited) return <MainContentPendingAnimation />;
      return <p className="list_item">{coreLocalise('ErrorImageTag')}</p>;
    }
    const { imageId, thumbnail, data } = capturedImage;
    // The viewer gets a list of just this picture, with delete hidden and refresh offered.
    const open = () => actions.redirectImageToFullScreenMode(imageId, [imageId], true, false, true);
    return (
      <button type="button" className="camera_picture" onClick={open}>
        <img src={thumbnail} alt={getCameraName(this.#capabilityId)} />
        <span className="camera_time">{data.time && toShcTimeString(data.time)}</span>
      </button>
    );
  }
}
