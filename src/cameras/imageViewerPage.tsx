/*
 * Shows a list of pictures full screen and lets the user refresh, save or delete the current one.
 * The imageViewer store supplies the ids, and #follow turns them into slides in the page's state.
 * Each update then runs #loadCurrent, which fetches the current picture unless it is there or
 * already asked for. Refresh and delete go out as actions whose results return through #follow.
 * Slides are changed by image id, because their order may shift while a request is under way.
 */
import { Fragment, type ReactNode } from 'react';
import { removeRecord } from '../data/domain/assure.ts';
import { actions } from '../data/stores/actionSets.ts';
import { deleteImageById, getRawImageById, getThumbnailById } from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Carousel } from '../ui/lists/carousel.tsx';
import { oneAtATime } from '../ui/oneAtATime.ts';
import { PageHeader } from '../ui/pages/pageElements.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { convertToDataImage } from './cameraImageHelpers.ts';
import { DeletePictureModal } from './deletePictureModal.tsx';
import {
  changeSlide,
  emptySlides,
  fileNameOf,
  type ImageSlide,
  withoutFarPictures,
  withPicture,
} from './imageSlides.ts';
import type { FullScreenImages, ImageViewerStore } from './imageViewerStore.ts';
import { TextInfoModal } from './textInfoModal.tsx';
import './imageViewerPage.css';

interface State {
  /**
   * Undefined until the store has supplied a list.
   */
  imageList?: ImageSlide[];
  currentSlide: number;
  isRefreshButtonHide: boolean;
  isDeleteButtonHide: boolean;
  /**
   * The id from before the refresh; the slide keeps it until the answer brings a new one.
   */
  refreshingImageId?: ImageSlide['imageId'];
  showDeleteConfirm?: boolean;
  hasDeletionFailed?: boolean;
  /** What has become of a saved or a new picture. */
  notice?: string;
}

/** One picture at a time, full screen. */
export class ImageViewerPage extends StoreConnectedPage<object, State> {
  /** The list of pictures that the present slides were made from. */
  #infos?: FullScreenImages;

  constructor(props: object) {
    super(props);
    // Comes before connect, because #follow reads this.state.
    this.state = { currentSlide: 0, isRefreshButtonHide: true, isDeleteButtonHide: true };
    this.connect('imageViewer', (state) => this.#follow(state));
    this.observe('application', () => this.forceUpdate());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The app was closed here, and the list of pictures with it.
    if (!this.state.imageList) this.goBack();
    // Without a list there is no current slide, and this does nothing.
    this.#loadCurrent(true);
  }

  override componentDidUpdate(_: object, { currentSlide }: State): void {
    // Loading changes the state and so leads back here. Only a change of slide counts as a new
    // look, which keeps a failed picture from being asked for in an endless loop.
    this.#loadCurrent(currentSlide !== this.state.currentSlide);
  }

  /**
   * Returns the state to merge, or undefined to leave it alone. A pending refresh is settled
   * first; otherwise only a new list matters.
   */
  #follow({ fullScreenImagesInfos: infos, capturedImage }: ImageViewerStore['state']): Partial<State> | void {
    const { imageList, refreshingImageId } = this.state;
    if (imageList && refreshingImageId !== undefined) {
      // Found through imageInfo, which #refresh leaves on the slide for this purpose when it
      // removes imageData.
      const camera = imageList.find(({ imageId }) => imageId === refreshingImageId)?.imageInfo?.capabilityId;
      // The answer to an earlier refresh, perhaps of another picture.
      const isOther = capturedImage?.capabilityId !== camera || capturedImage?.imageId === refreshingImageId;
      if (capturedImage && isOther) return undefined;
      // Without an answer the slide loads its former picture again.
      const change = capturedImage && { imageInfo: undefined, ...capturedImage };
      // Clearing refreshingImageId lifts the block in #loadCurrent, so the slide can be loaded
      // under the id it now has: the new one after a capture, the former one after a failure.
      return {
        imageList: change ? changeSlide(imageList, refreshingImageId, change) : imageList,
        refreshingImageId: undefined,
        // Without infos somebody is just leaving.
        notice: infos && !change ? coreLocalise('NoNewPictureTag') : undefined,
      };
    }
    // Compared by identity: the store makes a new object on opening and after a deletion, but
    // keeps it when only capturedImage changes, so loaded slides survive that.
    if (!infos || infos === this.#infos) return undefined;
    this.#infos = infos;
    // After b is deleted from a, b, c, the store selects c in the list a, c, and currentSlide
    // becomes 1. A selected id that is not in the list gives -1, raised to 0.
    return {
      imageList: emptySlides(infos),
      currentSlide: Math.max(0, infos.imageIdList.indexOf(infos.selectedImageId!)),
      isRefreshButtonHide: infos.isRefreshButtonHide,
      isDeleteButtonHide: infos.isDeleteButtonHide,
    };
  }

  get #current(): ImageSlide | undefined {
    return this.state.imageList?.[this.state.currentSlide];
  }

  /**
   * The check for undefined matters: with no slide and no refresh, both ids would be undefined and
   * compare as equal.
   */
  #isRefreshing(slide: ImageSlide | undefined): boolean {
    return slide !== undefined && slide.imageId === this.state.refreshingImageId;
  }

  /**
   * Works on the latest list, so several changes in a row build on each other.
   */
  #change(imageId: ImageSlide['imageId'], change: Partial<ImageSlide>): void {
    this.setState(({ imageList = [] }) => ({ imageList: changeSlide(imageList, imageId, change) }));
  }

  /** A picture that could not be loaded is asked for again only when the user comes back to it. */
  #loadCurrent(isNewLook = false): void {
    const slide = this.#current;
    // During a refresh the former picture must not be fetched again, though its data is gone.
    if (!slide?.imageId || slide.imageData || this.#isRefreshing(slide)) return;
    if (slide.isNetworkCallSent && !(isNewLook && slide.hasFailed)) return;
    const { imageId } = slide;
    // Marked before the request goes out, since the update that this causes runs #loadCurrent
    // again and would otherwise send a second one.
    this.#change(imageId, { isNetworkCallSent: true, hasFailed: false });
    // The answer is filed under the id it was asked for, even if the user has moved on. Loaded
    // pictures more than five places away are dropped then: at slide 10, those from 5 to 15 stay.
    this.whileHere(getRawImageById(String(imageId))).then(
      (image) =>
        this.setState(({ imageList = [], currentSlide }) => ({
          imageList: withoutFarPictures(withPicture(imageList, imageId, image), currentSlide),
        })),
      (error) => {
        log.warn('A picture could not be loaded', error);
        this.#change(imageId, { hasFailed: true });
      },
    );
  }

  /**
   * Relies on the button being disabled while the picture or its info is missing.
   */
  #refresh = () => {
    const { imageId, imageInfo } = this.#current!;
    // Belongs together with the next change: without this id, the slide that has lost its data
    // would be loaded again at once.
    this.setState({ refreshingImageId: imageId });
    this.#change(imageId, { imageData: undefined, isNetworkCallSent: false });
    actions.captureViewerImage(imageInfo!.capabilityId);
  };

  #saveImageToLocalStorage = async () => {
    // Read before the wait, so a swipe in the meantime does not change what is saved or its file
    // name.
    const { imageData, imageInfo } = this.#current!;
    try {
      const picture = convertToDataImage(imageData!);
      const { path } = await this.whileHere(
        platformAdapter.downloadBase64EncodedFile(picture, fileNameOf(imageInfo!.imageDate)),
      );
      this.setState({ notice: `${coreLocalise('DownloadSuccessful')}: ${path}` });
    } catch (error) {
      log.warn('A picture could not be saved', error);
      this.setState({ notice: coreLocalise('DownloadFail') });
    }
  };

  #delete = oneAtATime(async () => {
    const slide = this.#current;
    if (!slide) return;
    const { imageId } = slide;
    try {
      const id = String(imageId);
      await this.whileHere(
        removeRecord(
          () => deleteImageById(id),
          () => getThumbnailById(id, 'small'),
        ),
      );
      // Looked up after the wait, when the slides may have changed. Slides keep the order of the
      // store's id list, so the index fits there too.
      const index = this.state.imageList!.findIndex((each) => each.imageId === imageId);
      // The dialog closes first, because deleting the last picture makes the store go back.
      this.setState({ showDeleteConfirm: false });
      actions.deleteImage(index, imageId);
    } catch (error) {
      log.warn('A picture could not be deleted', error);
      // The dialog stays open with the error text, and confirming again makes another attempt.
      this.setState({ hasDeletionFailed: true });
    }
  });

  /**
   * Emptying the store first ends a pending refresh without a notice. The slides stay as they are,
   * since #follow ignores missing infos.
   */
  #leave = () => {
    actions.deleteImageViewStoreData();
    this.goBack();
  };

  #header(title?: string): ReactNode {
    return (
      <PageHeader title={title}>
        <SvgButton icon="cancel" alt="SvgAlt_ButtonCancel" onClick={this.#leave} />
      </PageHeader>
    );
  }

  #slide(slide: ImageSlide, index: number): ReactNode {
    // At slide 4, slides 3 and 5 show the animation, and those beyond are empty fragments that
    // only keep the positions in the carousel.
    const distance = Math.abs(index - this.state.currentSlide);
    // An archive may hold hundreds.
    if (distance > 1) return <Fragment key={index} />;
    // Only the current slide shows its picture or the error text, and during a refresh it too
    // shows the animation.
    const isShown = distance === 0 && !this.#isRefreshing(slide);
    if (isShown && (!slide.imageId || slide.hasFailed)) {
      return (
        <p key={index} className="viewer_message">
          {coreLocalise('ErrorImageTag')}
        </p>
      );
    }
    if (isShown && slide.imageData) {
      const source = convertToDataImage(slide.imageData);
      return <img key={index} src={source} alt={coreLocalise('image is corrupt or unavailable')} />;
    }
    return (
      <div key={index} className="viewer_message">
        <InlinePendingAnimation />
      </div>
    );
  }

  override render() {
    const { imageList, currentSlide, isRefreshButtonHide, isDeleteButtonHide, ...state } = this.state;
    if (!imageList) return this.#header();
    const current = this.#current;
    const info = current?.imageInfo;
    // True while there is nothing to act on. The disabled buttons are what allows #refresh and
    // saving to assume a slide with data and info.
    const isIdle = !current?.imageData || !info || this.#isRefreshing(current);
    // Stands in for a hidden button: a device page gets refresh and share, the archive share and
    // delete.
    const share = (
      <SvgButton icon="share" disabled={isIdle} onClick={() => void this.#saveImageToLocalStorage()} />
    );
    return (
      <div className="image_viewer">
        {this.#header(info?.title)}
        <div className="viewer_slides">
          <Carousel
            hideDots
            onlyNear
            label={coreLocalise('ImageArchiveTag')}
            slideIndex={currentSlide}
            onSlideChange={(reached) => this.setState({ currentSlide: reached })}
          >
            {imageList.map((slide, index) => this.#slide(slide, index))}
          </Carousel>
        </div>
        <div className={classes('viewer_line', isIdle && 'inactive')}>
          {isRefreshButtonHide && !isIdle && (
            <>
              <span>{info.subTitle}</span> <span>{info.scenarioName}</span>
            </>
          )}
        </div>
        <div className={classes('viewer_buttons', isIdle && 'inactive')}>
          {isRefreshButtonHide ? (
            share
          ) : (
            <SvgButton icon="refresh" disabled={isIdle} onClick={this.#refresh} />
          )}
          {isDeleteButtonHide ? (
            share
          ) : (
            <SvgButton
              icon="delete"
              disabled={isIdle}
              onClick={() => this.setState({ showDeleteConfirm: true, hasDeletionFailed: false })}
            />
          )}
        </div>
        <DeletePictureModal
          show={state.showDeleteConfirm}
          hasFailed={state.hasDeletionFailed}
          onCancel={() => this.setState({ showDeleteConfirm: false })}
          onDelete={() => void this.#delete()}
        />
        <TextInfoModal
          show={state.notice !== undefined}
          text={state.notice}
          onClose={() => this.setState({ notice: undefined })}
        />
      </div>
    );
  }
}
