/*
 * Shows a slide for each camera of a category, with its latest picture, a waiting animation or an
 * error text. Opening the category orders new snapshots through an action; the pictures and
 * failures come back through the homeScreenImages store, whose state is copied into this
 * component. Orders and slides use the same sequence of cameras, and a click on a picture opens
 * the viewer with the stored ones.
 */
import { getDefaultCameraByCategoryId } from '../categories/categoryOptionDefaults.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { toShcTimeString } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Carousel } from '../ui/lists/carousel.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { getCameraName, type ImageEntry } from './cameraImageHelpers.ts';
import './cameraPicture.css';

export interface CategoryCameraCarouselProps {
  cameraDeviceList: Device[];
  category: CategoryRecord;
  /** The category is the open one. */
  isActive: boolean;
}

/**
 * The first two fields mirror the store; only currentSlide belongs to the carousel itself.
 */
interface State {
  capturedImages: ImageEntry[];
  failed: string[];
  currentSlide: number;
}

/**
 * Undefined for a device without a camera capability. Such a device keeps its slide, but nothing
 * is ordered for it.
 */
const cameraOf = ({ id }: Device): string | undefined =>
  getCapabilityByDeviceIdAndCapabilityType(id, 'CameraActuator')?.capabilityId;

/** The cameras' capabilities, that of the category's own camera first. */
function capabilityIdsOf({
  cameraDeviceList,
  category,
}: CategoryCameraCarouselProps): (string | undefined)[] {
  const chosen = getDefaultCameraByCategoryId(category.CategoryId);
  // Empty when no camera is chosen or the chosen one is not in the list; the given order then
  // stays. With door and garden listed and garden chosen, the result is garden, door.
  const first = cameraDeviceList.filter(({ id }) => id === chosen);
  return [...first, ...cameraDeviceList.filter(({ id }) => id !== chosen)].map(cameraOf);
}

/** The latest picture of each camera of a home category. Whoever opens the category gets new ones. */
export class CategoryCameraCarousel extends StoreConnectedPage<CategoryCameraCarouselProps, State> {
  constructor(props: CategoryCameraCarouselProps) {
    super(props);
    this.state = { capturedImages: [], failed: [], currentSlide: 0 };
    this.connect('homeScreenImages', ({ capturedImages, failed }) => ({ capturedImages, failed }));
    // After a pause, in which any state may have changed, an open category is looked at anew.
    this.observe('capabilityState', ({ capabilityId }) => {
      // A change that names a capability concerns that one alone and is passed over.
      if (!capabilityId && this.props.isActive) this.#onCategoryOpened();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // componentDidUpdate does not run for the first drawing, so a category that starts open is
    // handled here.
    if (this.props.isActive) this.#onCategoryOpened();
  }

  override componentDidUpdate(before: CategoryCameraCarouselProps): void {
    // Only the step from closed to open counts. Without the comparison every redraw, also one
    // caused by an arriving picture, would order snapshots again.
    if (this.props.isActive && !before.isActive) this.#onCategoryOpened();
  }

  #onCategoryOpened(): void {
    for (const id of capabilityIdsOf(this.props)) if (id) actions.captureHomescreenImage(id);
  }

  #slide(capabilityId: string | undefined, index: number) {
    const { capturedImages, failed } = this.state;
    const image = capturedImages.find((entry) => entry.capabilityId === capabilityId);
    // A report without an image id is stored with 0. It counts as no picture, but no longer as
    // awaited, so the error text appears instead of an endless animation.
    if (!image?.imageId) {
      const isAwaited = !image && capabilityId && !failed.includes(capabilityId);
      return (
        <div key={index} className="camera_frame">
          {isAwaited ? <InlinePendingAnimation /> : coreLocalise('ErrorImageTag')}
        </div>
      );
    }
    const { imageId, thumbnail, data } = image;
    const open = () => {
      // Taken at the click, in the order of the stored list and not of the slides. Cameras without
      // an entry are left out.
      const ids = capturedImages.map((entry) => entry.imageId);
      actions.redirectImageToFullScreenMode(imageId, ids, true, false, true);
    };
    return (
      <button key={index} type="button" className="camera_picture" onClick={open}>
        <img src={thumbnail} alt="" />
        <span className="camera_name">{getCameraName(capabilityId)}</span>
        <span className="camera_time">{data.time && toShcTimeString(data.time)}</span>
      </button>
    );
  }

  override render() {
    return (
      <div className="camera_carousel">
        <Carousel
          label={coreLocalise('CameraTag')}
          slideIndex={this.state.currentSlide}
          onSlideChange={(reached) => this.setState({ currentSlide: reached })}
        >
          {capabilityIdsOf(this.props).map((id, index) => this.#slide(id, index))}
        </Carousel>
        <ListItemLink title={coreLocalise('ArchiveTag')} link="/imageArchive" />
      </div>
    );
  }
}
