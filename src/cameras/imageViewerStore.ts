/*
 * Keeps the ids that the full-screen viewer goes through, the result of its last refresh and a
 * mark for deletions. Opening a picture stores the list and navigates; the viewer follows this
 * state and sends its refresh, delete and leave requests back as actions. A changed list comes as
 * a new fullScreenImagesInfos object, by which the viewer notices it.
 */
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { type CapturedImage, captureImage } from './cameraImageHelpers.ts';

type ImageId = string | number;

export interface FullScreenImages {
  selectedImageId?: ImageId;
  imageIdList: ImageId[];
  isDeleteButtonHide: boolean;
  isRefreshButtonHide: boolean;
  /** Stored with the rest; changes nothing. */
  showModal?: boolean;
}

interface ImageViewerState {
  fullScreenImagesInfos?: FullScreenImages;
  /** The picture that a refresh has brought; none after a refresh that failed. */
  capturedImage?: CapturedImage;
  /** A picture was deleted here, so lists that were left for the viewer are out of date. */
  isImageDeleted: boolean;
}

/** The pictures that the full-screen viewer goes through. */
export class ImageViewerStore extends Store<ImageViewerState> {
  constructor() {
    super(
      () => ({ fullScreenImagesInfos: undefined, capturedImage: undefined, isImageDeleted: false }),
      actions,
    );
  }

  onRedirectImageToFullScreenMode(
    selectedImageId: ImageId,
    imageIdList: ImageId[],
    isDeleteButtonHide: boolean,
    isRefreshButtonHide: boolean,
    showModal?: boolean,
  ): void {
    // Also clears the captured picture and the deletion mark of an earlier visit.
    this.setState({
      fullScreenImagesInfos: {
        selectedImageId,
        imageIdList,
        isDeleteButtonHide,
        isRefreshButtonHide,
        showModal,
      },
      capturedImage: undefined,
      isImageDeleted: false,
    });
    // Comes after the state is set, since the viewer goes back at once when it mounts without a
    // list.
    NavigationHistoryCache.goTo('/imageViewer');
  }

  onCaptureViewerImage(capabilityId: string): void {
    // Taken before the request, so that an answer arriving after a reset is dropped.
    const isCurrent = this.untilReset();
    captureImage(capabilityId).then(
      (capturedImage) => {
        if (!isCurrent()) return;
        this.setState({ capturedImage });
        // Whoever leaves the viewer comes back to one of them.
        for (const name of ['homeScreenImages', 'deviceControlImages'] as const)
          getStore(name).replaceBy(capturedImage);
      },
      (error: any) => {
        log.warn('Unable to Capture Snapshot From Camera. Error: ', error?.properties ?? error);
        // The missing picture tells the viewer that its refresh has failed.
        if (isCurrent()) this.setState({ capturedImage: undefined });
      },
    );
  }

  onDeleteImage(index: number): void {
    const { fullScreenImagesInfos } = this.state;
    if (!fullScreenImagesInfos) return;
    const { imageIdList } = fullScreenImagesInfos;
    // With the last picture gone there is nothing to show, so the list stays as it is and the
    // viewer is left.
    if (imageIdList.length === 1) {
      this.setState({ isImageDeleted: true });
      NavigationHistoryCache.goBack();
      return;
    }
    // The next picture is selected, or the previous one at the end: deleting index 1 of a, b, c
    // selects c, deleting index 2 selects b. toSpliced copies, so the array handed in by the
    // opener stays whole.
    this.setState({
      fullScreenImagesInfos: {
        ...fullScreenImagesInfos,
        selectedImageId: imageIdList[index + 1] ?? imageIdList[index - 1],
        imageIdList: imageIdList.toSpliced(index, 1),
      },
      isImageDeleted: true,
    });
  }

  /**
   * Leaves isImageDeleted alone, because the archive reads it on return to decide whether its
   * saved pages still hold.
   */
  onDeleteImageViewStoreData(): void {
    this.setState({ fullScreenImagesInfos: undefined, capturedImage: undefined });
  }

  onResetImageDeletedStatus(): void {
    this.setState({ isImageDeleted: false });
  }
}
