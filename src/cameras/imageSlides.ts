import { currentFormats, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { type CapturedImage, getCameraName } from './cameraImageHelpers.ts';
import type { FullScreenImages } from './imageViewerStore.ts';

interface ImageInfo {
  title: string;
  subTitle: string;
  /** As the back end tells it. */
  imageDate: string;
  capabilityId: string;
  /** The rule that took the picture. */
  scenarioName: string;
}

export interface ImageSlide extends Partial<Omit<CapturedImage, 'imageId'>> {
  imageId: string | number;
  /** Base64, once it is loaded. */
  imageData?: string;
  imageInfo?: ImageInfo;
  /** Until somebody looks again. */
  hasFailed?: boolean;
}

export interface RawImage {
  raw: string;
  timestamp: string;
  metadata: { cameraId: string; description: string };
}

function infoOf({ timestamp, metadata: { cameraId, description } }: RawImage): ImageInfo {
  const time = toShcTime(timestamp);
  const { time: full, hour } = currentFormats();
  return {
    title: `${getCameraName(cameraId)} ${time.format(full)}`,
    subTitle: time.format(hour),
    imageDate: timestamp,
    capabilityId: cameraId,
    scenarioName: description,
  };
}

export const emptySlides = ({ imageIdList }: FullScreenImages): ImageSlide[] =>
  imageIdList.map((imageId) => ({ imageId, isNetworkCallSent: false }));

/** By its picture, not by its place: a deletion may have moved it meanwhile. */
export const changeSlide = (
  slides: readonly ImageSlide[],
  imageId: ImageSlide['imageId'],
  change: Partial<ImageSlide>,
): ImageSlide[] => slides.map((slide) => (slide.imageId === imageId ? { ...slide, ...change } : slide));

export const withPicture = (slides: readonly ImageSlide[], imageId: ImageSlide['imageId'], image: RawImage) =>
  changeSlide(slides, imageId, { imageData: image.raw, imageInfo: infoOf(image) });

/** An archive may hold hundreds, more than a phone has memory for: those farther off are asked for again. */
const keptAround = 5;

export const withoutFarPictures = (slides: readonly ImageSlide[], current: number): ImageSlide[] =>
  slides.map((slide, index) =>
    slide.imageData && Math.abs(index - current) > keptAround
      ? { ...slide, imageData: undefined, isNetworkCallSent: false }
      : slide,
  );

/** 2020-03-04T05:06:07.890Z gives 20200304T050607890Z.jpg. */
export const fileNameOf = (imageDate: string): string =>
  `${imageDate.replace('.', '').replaceAll(/[-:]/g, '').trim()}.jpg`;
