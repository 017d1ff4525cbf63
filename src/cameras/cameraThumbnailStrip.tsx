/*
 * Loads the newest thumbnails of one camera when it is mounted and shows them side by side with
 * hour and date. The state starts as pending, and the single request ends it with pictures or with
 * a failure. Without a camera capability no request is made and the strip says at once that there
 * is no data.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { currentFormats, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { getThumbnails } from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { Base64Image } from './base64Image.tsx';
import type { Thumbnail } from './cameraImageHelpers.ts';
import './cameraThumbnailStrip.css';

/**
 * The device is read for loading only on mounting, so a changed deviceId alone brings no new
 * pictures.
 */
export interface CameraThumbnailStripProps {
  deviceId: string;
  inReportsPage?: boolean;
}

/**
 * Used as the page size of the request, so page 1 is all that is needed.
 */
const shown = 3;

/** The last pictures of one camera. */
export class CameraThumbnailStrip extends PromiseTrackingPage<
  CameraThumbnailStripProps,
  { pending: boolean; hasFailed: boolean; thumbnails: Thumbnail[] }
> {
  get #capabilityId(): string | undefined {
    return getCapabilityByDeviceIdAndCapabilityType(this.props.deviceId, 'CameraActuator')?.capabilityId;
  }

  /**
   * Pending must be false without a capability: nothing would be loaded, and the waiting animation
   * would never end.
   */
  override state = { pending: Boolean(this.#capabilityId), hasFailed: false, thumbnails: [] as Thumbnail[] };

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#capabilityId) void this.#load(this.#capabilityId);
  }

  async #load(capabilityId: string): Promise<void> {
    try {
      const { size } = staticConfig.generalStatic.thumbnail;
      const thumbnails = await this.whileHere(getThumbnails(capabilityId, 1, shown, size));
      this.setState({ thumbnails, pending: false, hasFailed: false });
    } catch (error) {
      log.warn(`Unable to Get Thumbnails for capability ${capabilityId}. Error: `, error);
      // The thumbnails stay empty here, which leads render to the failure text.
      this.setState({ pending: false, hasFailed: true });
    }
  }

  override render() {
    const { pending, hasFailed, thumbnails } = this.state;
    if (pending) {
      return (
        <div className="list_item pending">
          <span className="only_heard">{coreLocalise('Accessibility_Pending_Animation')}</span>
          <InlinePendingAnimation />
        </div>
      );
    }
    // An empty answer and a failed request both end here; hasFailed chooses the words. The reports
    // page gets bare text instead of a list row.
    if (thumbnails.length === 0) {
      const text = coreLocalise(hasFailed ? 'PicturesFailedTag' : 'NoDataTag');
      return this.props.inReportsPage ? text : <ListItemMain title={text} />;
    }
    const { hour, date } = currentFormats();
    return (
      <div className="thumbnail_strip">
        {thumbnails.map((thumbnail) => (
          <figure key={thumbnail.id}>
            <Base64Image image={thumbnail[staticConfig.generalStatic.thumbnail.title]} />
            <figcaption>
              <span>{toShcTime(thumbnail.timestamp).format(hour)}</span>
              <span>{toShcTime(thumbnail.timestamp).format(date)}</span>
            </figcaption>
          </figure>
        ))}
      </div>
    );
  }
}
