import { staticConfig } from '../config/staticConfig.ts';
import { createSnapshotFromCameraRequest } from '../data/domain/actionRecords.ts';
import { getDeviceByCapabilityId, getNameOf } from '../data/domain/deviceHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getThumbnailById } from '../data/transport/dataOperations.ts';
import { takeSnapshotFromCamera } from '../data/transport/homeOperations.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';

/** A picture that a camera has just taken. */
export interface CapturedImage {
  /** 0: the camera has told of a picture, but not of which. */
  imageId: string | number;
  /** The camera's. */
  capabilityId: string;
  data: { properties: Record<string, any>; time?: Dayjs };
  isNetworkCallSent: boolean;
  thumbnail?: string;
}

/** A picture as lists show it. */
export interface ImageEntry extends Pick<CapturedImage, 'imageId' | 'capabilityId' | 'data'> {
  /** A data URL. */
  thumbnail: string;
}

/** The base64 picture stands in the field that the size asked for has. */
export interface Thumbnail {
  id: string;
  timestamp: string;
  metadata?: { cameraId?: string };
  [field: string]: any;
}

const thumbnailFields = {
  small: 'thumbnail',
  medium: 'mediumThumbnail',
  large: 'largeThumbnail',
} as const;
export type ThumbnailSize = keyof typeof thumbnailFields;

export const convertToDataImage = (base64: string): string => `data:image/jpeg;base64,${base64}`;

export function getCameraName(capabilityId: string | undefined): string {
  const camera = capabilityId ? getDeviceByCapabilityId(capabilityId) : undefined;
  return camera ? getNameOf(camera) : coreLocalise('CameraNameEmptyText');
}

export function createNewEntry(
  { imageId, capabilityId, data }: CapturedImage,
  answer: Record<string, any>,
  size: ThumbnailSize,
): ImageEntry {
  return {
    imageId,
    capabilityId,
    data,
    thumbnail: convertToDataImage(answer[thumbnailFields[size]]),
  };
}

/** The newest picture of each camera, the last one taken first. */
export const createNewList = (list: readonly ImageEntry[], entry: ImageEntry): ImageEntry[] => [
  entry,
  ...list.filter(({ capabilityId }) => capabilityId !== entry.capabilityId),
];

export async function downloadThumbnail(image: CapturedImage, size: ThumbnailSize): Promise<ImageEntry> {
  return createNewEntry(image, await getThumbnailById(String(image.imageId), size), size);
}

/** Takes a picture; resolves with it once the back end reports that it is there. */
export async function captureImage(capabilityId: string): Promise<CapturedImage> {
  const camera = getDeviceByCapabilityId(capabilityId);
  if (!camera) throw new Error(`No device has the camera ${capabilityId}`);

  let deliver = (_image: CapturedImage) => {};
  let tooLate: ReturnType<typeof setTimeout> | undefined;
  const picture = new Promise<CapturedImage>((resolve, reject) => {
    deliver = resolve;
    const error = new Error(`The camera ${capabilityId} has not told of a picture`);
    tooLate = setTimeout(() => reject(error), staticConfig.generalStatic.LONG_TIMEOUT);
  });
  // The report may come before the answer to the request.
  actions.addCapturedImagesToQueue(capabilityId, deliver);
  const request = takeSnapshotFromCamera(createSnapshotFromCameraRequest(capabilityId, camera.product));
  const confirmed = request.then((answer) => {
    if (answer?.properties?.errorCode) throw answer;
    return picture;
  });
  try {
    return await Promise.race([picture, confirmed]);
  } finally {
    clearTimeout(tooLate);
    // A request that is given up must not receive the picture that a later one has ordered.
    actions.removeCapturedImagesFromQueue(deliver);
  }
}
