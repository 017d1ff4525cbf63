/*
 * Draws thumbnails grouped by day inside an infinite scroll. It keeps no state: the parent passes
 * the loaded groups, the total and the ids, and onLoad asks it for more while fewer pictures are
 * shown than the total. A tap sends the full id list to the viewer, so that one can go on to
 * pictures not loaded here.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { currentFormats, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { InfiniteScroll } from '../ui/lists/infiniteScroll.tsx';
import { ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { Base64Image } from './base64Image.tsx';
import { getCameraName, type Thumbnail } from './cameraImageHelpers.ts';
import './imageGalleryGrid.css';

export interface DayGroup {
  header: string;
  /**
   * Must not be empty, as the id of the first image becomes the key of the section.
   */
  images: Thumbnail[];
}

export interface ImageGalleryGridProps {
  /** Asks for the next page. */
  onLoad: () => unknown;
  imageData: DayGroup[];
  pending?: boolean;
  /**
   * Passing the number already shown stops further loading, which the archive does after a
   * failure.
   */
  totalImageCount?: number;
  /** The ids of all pictures, also of those that are not loaded yet. */
  totalImageList: string[];
  selectedCameraId?: string;
}

const { thumbnail: thumbnails, AllCamerasId } = staticConfig.generalStatic;

/** Small pictures by day. A tap opens one, from where all others can be reached. */
export function ImageGalleryGrid(props: ImageGalleryGridProps) {
  const { onLoad, imageData, pending, totalImageCount, totalImageList, selectedCameraId } = props;
  // Undefined means not counted yet, and hasMore could not be decided; a total of 0 passes.
  if (pending || totalImageCount === undefined) return <ListItemPendingAnimation />;

  // The configuration names the field that holds the image data. The flags of the tap offer delete
  // and hide refresh in the viewer.
  const picture = ({ id, timestamp, metadata, [thumbnails.title]: image }: Thumbnail) => (
    <button
      key={id}
      type="button"
      className="gallery_picture"
      onClick={() => actions.redirectImageToFullScreenMode(id, totalImageList, false, true, true)}
    >
      <Base64Image image={image} />
      <span>{toShcTime(timestamp).format(currentFormats().hour)}</span>
      {selectedCameraId === AllCamerasId && <span>{getCameraName(metadata?.cameraId)}</span>}
    </button>
  );
  // Groups of 10 and 5 pictures with a total of 40 give 15 < 40, so more is asked for.
  const shown = imageData.reduce((sum, { images }) => sum + images.length, 0);
  return (
    <InfiniteScroll hasMore={shown < totalImageCount} loadMore={onLoad} loader={<ListItemPendingAnimation />}>
      {imageData.map(({ header, images }) => (
        <section key={images[0]!.id}>
          <SectionHeaderSmall>{header}</SectionHeaderSmall>
          <div className="gallery_album">{images.map(picture)}</div>
        </section>
      ))}
    </InfiniteScroll>
  );
}
