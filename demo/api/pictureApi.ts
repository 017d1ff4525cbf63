/*
 * Serves the pictures of a home's cameras as thumbnails, as metadata or at full width. The stored
 * records hold no image that is read here: draw makes one from the camera, the time and whether a
 * lamp indoors was lit then, and returns it as base64. Lists are filtered by camera first, while
 * single pictures are looked up by id and refused if unknown.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { linkOfRoom } from '../data/household.ts';
import { drawPicture } from '../home/drawing.ts';
import { type Home, idOfLink } from '../home/home.ts';
import { deletePictures, type Picture, picturesOf, thumbnailField } from '../home/pictures.ts';
import { day } from '../home/timeSpans.ts';
import { managing, type UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { cutPage } from './paging.ts';

const api = endpoints.serviceApiEndPoint;

/**
 * Widths in pixels by the size that a request names. The type spells out medium because it is the
 * fallback and must exist.
 */
const widths: Record<string, number> & { medium: number } = { small: 160, medium: 320, large: 640 };

/** Whether a lamp in the house was on then. */
const isLit = (home: Home, time: number): boolean =>
  [...home.devices.values()]
    .filter(({ tags, location }) => tags?.typeCategory === 'TCLightId' && location !== linkOfRoom('garden'))
    .flatMap(({ capabilities = [] }) => capabilities.map(idOfLink))
    .some((id) =>
      Object.entries(home.capabilityStates.get(id) ?? {}).some(([name, { value, lastChanged = '' }]) =>
        // Some lamps keep no history.
        Date.parse(lastChanged) <= time ? value : home.history(id, name, time - day, time).at(-1)?.value,
      ),
    );

function draw(home: Home, { cameraId, time }: Picture, width: number): string {
  // The link has the device's id as its third part: "/device/abc" splits into "", "device" and
  // "abc".
  const link = home.capabilities.get(cameraId)?.device ?? '';
  // A camera shows the house unless its device's name contains "Garden" or "Garten"; a camera
  // whose device or name is not found counts as showing the house, too.
  const isHouse = !home.devices.get(link.split('/')[2] ?? '')?.config.name?.match(/Gar[dt]en/);
  // German format gives "05.03., 14:07" in Berlin time, whatever the server's own zone; the comma
  // is taken out below.
  const caption = new Date(time).toLocaleString('de-DE', {
    timeZone: 'Europe/Berlin',
    day: '2-digit',
    month: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });
  return drawPicture({
    camera: cameraId,
    isHouse,
    isLit: isLit(home, time),
    time,
    caption: caption.replace(',', ''),
    width,
  }).toString('base64');
}

const found = ({ home, query }: UserRequest) => {
  const camera = query.get('cameraid');
  // Without a camera id, or with an empty one, the pictures of all cameras are returned.
  return picturesOf(home).filter(({ cameraId }) => !camera || cameraId === camera);
};

function pictureNamed({ home, params }: UserRequest): Picture {
  const picture = picturesOf(home).find(({ id }) => id === params.id);
  if (!picture) throw new Refusal('entityNotFound', `There is no picture ${params.id}`);
  return picture;
}

function thumbnail(request: UserRequest, picture: Picture) {
  // A missing size means medium. A size that the tables do not know falls back to medium for both
  // the field's name and the width.
  const size = request.query.get('size') ?? 'medium';
  const { id, time, cameraId } = picture;
  return {
    id,
    timestamp: new Date(time).toISOString(),
    metadata: { cameraId },
    [thumbnailField[size] ?? thumbnailField.medium]: draw(
      request.home,
      picture,
      widths[size] ?? widths.medium,
    ),
  };
}

/** Camera pictures, drawn when somebody looks at them. */
export const pictureApi: Record<string, Handler<UserRequest>> = {
  // The page is cut before anything is drawn, so only the pictures on it cost the work.
  [`GET ${api.IMAGE_THUMBNAIL_PATH}`]: (request) =>
    cutPage(found(request), request.query).map((picture) => thumbnail(request, picture)),
  [`GET ${api.IMAGE_METADATA_PATH}`]: (request) =>
    found(request).map(({ id, time, cameraId, description }) => ({
      id,
      timestamp: new Date(time).toISOString(),
      metadata: { cameraId, description },
    })),
  [`GET ${api.IMAGE_PATH}/:id/${api.THUMBNAIL_PATH}`]: (request) => thumbnail(request, pictureNamed(request)),
  // Drawn anew at 960 pixels, wider than the largest thumbnail with its 640.
  [`GET ${api.IMAGE_PATH}/:id/${api.RAW_PATH}`]: (request) => {
    const picture = pictureNamed(request);
    const { time, cameraId, description } = picture;
    return {
      raw: draw(request.home, picture, 960),
      timestamp: new Date(time).toISOString(),
      metadata: { cameraId, description },
    };
  },
  [`DELETE ${api.IMAGE_PATH}/:id?`]: managing((request) => {
    // Called only for its refusal: an unknown id is answered with an error before anything is
    // deleted. Without an id there is nothing to look up.
    if (request.params.id) pictureNamed(request);
    deletePictures(request.home, request.params.id);
  }),
};
