import { staticConfig } from '../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { toShcTimeString } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { MainContentPendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import type { ImageEntry } from './cameraImageHelpers.ts';
import './cameraPicture.css';

interface State {
  capturedImage?: ImageEntry;
  /** The camera has had its time. */
  isLate: boolean;
}

/** What the camera sees now. Whoever opens its page gets a new picture, but not at every visit. */
export class DevicePicture extends StoreConnectedPage<{ deviceId: string }, State> {
  readonly #capabilityId = getCapabilityByDeviceIdAndCapabilityType(this.props.deviceId, 'CameraActuator')
    ?.capabilityId;

  constructor(props: { deviceId: string }) {
    super(props);
    this.state = { isLate: false };
    this.connect('deviceControlImages', ({ capturedImages }) => ({
      capturedImage: capturedImages.find(({ capabilityId }) => capabilityId === this.#capabilityId),
    }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.#capabilityId) return;
    actions.captureDeviceControlImage(this.#capabilityId);
    this.defer(() => this.setState({ isLate: true }), staticConfig.generalStatic.LONG_TIMEOUT);
  }

  override render() {
    const { capturedImage, isLate } = this.state;
    if (!capturedImage?.imageId) {
      const isAwaited = !capturedImage && this.#capabilityId && !isLate;
      if (isAwaited) return <MainContentPendingAnimation />;
      return <p className="list_item">{coreLocalise('ErrorImageTag')}</p>;
    }
    const { imageId, thumbnail, data } = capturedImage;
    const open = () => actions.redirectImageToFullScreenMode(imageId, [imageId], true, false, true);
    return (
      <button type="button" className="camera_picture" onClick={open}>
        <img src={thumbnail} alt={data.cameraName} />
        <span className="camera_time">{data.time && toShcTimeString(data.time)}</span>
      </button>
    );
  }
}
