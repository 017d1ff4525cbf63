/*
 * Keeps the pictures of a home's cameras, newest first, and takes or deletes them. The list is
 * made up at the first access and then belongs to the home object; a snapshot is put in front, a
 * deletion replaces the list. A fault set beforehand disturbs one snapshot only.
 */
import { randomUUID } from 'node:crypto';
import { generalStatic } from '../../src/config/generalStatic.ts';
import { chance, idOf } from './chance.ts';
import type { Home } from './home.ts';

export interface Picture {
  id: string;
  time: number;
  /** The camera's capability. */
  cameraId: string;
  /** Name of the rule that took it. */
  description: string;
}

const kept = new WeakMap<Home, Picture[]>();
const perCamera = 40;
const tenDays = 10 * 86_400_000;

const isCamera = ({ type }: { type: string }) => type === 'CameraActuator';

/** Newest first. The older ones come from the days before the server started. */
export function picturesOf(home: Home): Picture[] {
  const found = kept.get(home);
  if (found) return found;
  const now = Date.now();
  const rule = home.interactions.get(idOf('rule set Hall light'))?.name ?? '';
  const pictures = [...home.capabilities.values()].filter(isCamera).flatMap(({ id: cameraId }) =>
    Array.from({ length: perCamera }, (_, index): Picture => {
      // Each picture has its own fortieth of the ten days, which is six hours. With chance between
      // 0 and 1, index 0 is 1.2 to 5.4 hours old and index 1 is 7.2 to 11.4, so one camera's
      // pictures keep their order.
      const share = (index + 0.2 + 0.7 * chance(`${cameraId}${index}`)) / perCamera;
      const time = Math.round(now - share * tenDays);
      // Indexes 2, 7, 12 and so on name the rule, 8 of 40.
      const description = index % 5 === 2 ? rule : '';
      return { id: idOf(`picture ${cameraId} ${index}`), time, cameraId, description };
    }),
  );
  // Each camera's pictures are in order already; sorting mixes those of several cameras.
  const newestFirst = pictures.toSorted((a, b) => b.time - a.time);
  kept.set(home, newestFirst);
  return newestFirst;
}

/** What happens to the next snapshot: refused with this code, or taken without a word to the app. */
export interface SnapshotFault {
  errorCode?: string;
  unreported?: boolean;
}

const faults = new WeakMap<Home, SnapshotFault>();
/**
 * One fault waits at a time; another call replaces it.
 */
export const disturbNextSnapshot = (home: Home, fault: SnapshotFault): unknown => faults.set(home, fault);

/** Gives the properties of the answer. */
export function takePicture(home: Home, cameraId: string): { errorCode?: string } {
  const { errorCode, unreported } = faults.get(home) ?? {};
  // Forgotten before it takes effect, so the following snapshot succeeds.
  faults.delete(home);
  if (errorCode) return { errorCode };
  const picture = { id: randomUUID().replaceAll('-', ''), time: Date.now(), cameraId, description: '' };
  home.schedule.after(700, () => {
    // The list is fetched only now, as a deletion in the meantime would have replaced it. An
    // unreported picture is kept too; only the event is left out.
    picturesOf(home).unshift(picture);
    if (unreported) return;
    home.send({
      type: 'ImageCaptured',
      source: `/capability/${cameraId}`,
      properties: { imageId: picture.id },
    });
  });
  return {};
}

export function deletePictures(home: Home, id?: string): void {
  // An empty list still counts as found, so picturesOf doesn't make up new pictures after all were
  // deleted.
  kept.set(home, id ? picturesOf(home).filter((picture) => picture.id !== id) : []);
}

/**
 * The configured size comes last and wins if it equals one of the names above.
 */
export const thumbnailField: Record<string, string> & { medium: string } = {
  small: 'thumbnail',
  medium: 'mediumThumbnail',
  large: 'largeThumbnail',
  [generalStatic.thumbnail.size]: generalStatic.thumbnail.title,
};
