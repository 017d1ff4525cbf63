import { staticConfig } from '../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { convertDateToShcDayText } from '../data/domain/timeFormatting.ts';
import { actions } from '../data/stores/actionSets.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getAllImageMetaData, getThumbnails } from '../data/transport/dataOperations.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { SectionHeaderMain } from '../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import type { Thumbnail } from './cameraImageHelpers.ts';
import { type DayGroup, ImageGalleryGrid } from './imageGalleryGrid.tsx';

export interface ImageArchiveProps {
  /** A camera device; without it, or with the id for all cameras, the pictures of all. */
  cameraId?: string;
}

interface State {
  pending: boolean;
  /** The next one. */
  page: number;
  totalImageList: string[];
  totalImageCount?: number;
  /** As the back end orders them. */
  thumbnails: Thumbnail[];
  hasFailed: boolean;
}

const { AllCamerasId, thumbnail } = staticConfig.generalStatic;
const pageSize = 15;
const start: State = { pending: true, page: 1, totalImageList: [], thumbnails: [], hasFailed: false };

/** The archive last left, for the way back from the viewer. */
let saved: { scope: string | undefined; state: State } | undefined;
onDeInitialize(() => (saved = undefined));

/** After going back, the history still ends with the page just left. */
function comesFromViewer(): boolean {
  const { items } = NavigationHistoryCache;
  return items.length > 1 && items.at(-1) === '/imageViewer';
}

/** A new group whenever the day changes. */
function groupByDay(thumbnails: readonly Thumbnail[]): DayGroup[] {
  const groups: DayGroup[] = [];
  for (const image of thumbnails) {
    const header = convertDateToShcDayText(image.timestamp);
    const last = groups.at(-1);
    if (last?.header === header) last.images.push(image);
    else groups.push({ header, images: [image] });
  }
  return groups;
}

/** All pictures that the back end keeps of one camera or of all, page by page. */
export class ImageArchive extends PromiseTrackingPage<ImageArchiveProps, State> {
  override state: State = start;
  #isLoading = false;
  /** Nothing was asked for yet, or the last load has failed. */
  #mustBegin = true;

  /** The camera's capability; nothing for all cameras. */
  get #scope(): string | undefined {
    const { cameraId = AllCamerasId } = this.props;
    if (cameraId === AllCamerasId) return undefined;
    // A camera that cannot take pictures has none, rather than everybody's.
    return getCapabilityByDeviceIdAndCapabilityType(cameraId, 'CameraActuator')?.capabilityId ?? cameraId;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.#mustBegin) {
      if (this.hasRested && !this.#isLoading) void this.#loadNewest();
      return;
    }
    const { isImageDeleted } = getStore('imageViewer').state;
    if (saved && saved.scope === this.#scope && comesFromViewer() && !isImageDeleted) {
      this.#mustBegin = false;
      this.setState(saved.state);
      void this.#loadNewest();
    } else {
      this.#begin();
      actions.resetImageDeletedStatus();
    }
  }

  override componentWillUnmount(): void {
    saved = { scope: this.#scope, state: this.state };
    super.componentWillUnmount();
  }

  #begin = () => {
    this.#mustBegin = false;
    this.setState(({ thumbnails }) => ({ hasFailed: false, pending: thumbnails.length === 0 }));
    void this.#loadMetadata();
  };

  async #loadMetadata(): Promise<void> {
    try {
      const all: { id: string }[] = await this.whileHere(getAllImageMetaData(this.#scope));
      this.setState({ totalImageList: all.map(({ id }) => id), totalImageCount: all.length });
      await this.#loadPage();
    } catch (error) {
      this.#fail('The pictures could not be counted', error);
    }
  }

  #fail(what: string, error: unknown): void {
    log.warn(what, error);
    this.#isLoading = false;
    this.#mustBegin = true;
    this.setState({ hasFailed: true, pending: false });
  }

  #loadPage = async (): Promise<void> => {
    if (this.#isLoading) return;
    this.#isLoading = true;
    try {
      const { page } = this.state;
      const next: Thumbnail[] = await this.whileHere(
        getThumbnails(this.#scope, page, pageSize, thumbnail.size),
      );
      this.setState(({ thumbnails, totalImageCount }) => {
        // Not earlier: until it is drawn, the state names the page that has just come.
        this.#isLoading = false;
        // A picture taken meanwhile moves the pages on by one.
        const known = new Set(thumbnails.map(({ id }) => id));
        const all = [...thumbnails, ...next.filter(({ id }) => !known.has(id))];
        const isLast = next.length < pageSize;
        return {
          thumbnails: all,
          page: page + 1,
          pending: false,
          totalImageCount: isLast ? all.length : totalImageCount,
        };
      });
    } catch (error: any) {
      this.#fail('The next pictures could not be loaded', error);
    }
  };

  /** What was photographed during a rest, or a look at a picture, comes in front. */
  async #loadNewest(): Promise<void> {
    try {
      const newest: Thumbnail[] = await this.whileHere(
        getThumbnails(this.#scope, 1, pageSize, thumbnail.size),
      );
      const known = new Set(this.state.thumbnails.map(({ id }) => id));
      const added = newest.filter(({ id }) => !known.has(id));
      if (added.length === newest.length && known.size + added.length > 0) {
        // More than a page is new, or all that were known are gone.
        this.setState({ ...start }, this.#begin);
        return;
      }
      this.setState(({ thumbnails, totalImageList, totalImageCount = 0 }) => ({
        thumbnails: [...added, ...thumbnails],
        totalImageList: [...added.map(({ id }) => id), ...totalImageList],
        totalImageCount: totalImageCount + added.length,
      }));
    } catch (error) {
      log.info('There may be newer pictures', error);
    }
  }

  override render() {
    const { pending, thumbnails, totalImageCount, totalImageList, hasFailed } = this.state;
    return (
      <div>
        <SectionHeaderMain>{coreLocalise('ImageArchiveTag')}</SectionHeaderMain>
        {thumbnails.length > 0 || pending ? (
          <ImageGalleryGrid
            onLoad={this.#loadPage}
            imageData={groupByDay(thumbnails)}
            pending={pending}
            // After a failure only the button asks for more.
            totalImageCount={hasFailed ? thumbnails.length : totalImageCount}
            totalImageList={totalImageList}
            selectedCameraId={this.props.cameraId ?? AllCamerasId}
          />
        ) : (
          !hasFailed && <ListItemMain className="device_report" title={coreLocalise('NoDataTag')} />
        )}
        {hasFailed && (
          <div className="gallery_failure">
            <ErrorBanner text={coreLocalise('PicturesFailedTag')} />
            <Button look="plain" onClick={this.#begin}>
              {coreLocalise('RetryingText')}
            </Button>
          </div>
        )}
      </div>
    );
  }
}
