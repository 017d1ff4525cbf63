import { askRelease, isReplacedBy, loadAnew, ReplacedError, SpentError } from './newRelease.ts';
import { delay, growingWait } from './promiseUtils.ts';

/** Each screen that is shown tells here whether the user would lose something if the page were loaded anew. */
export const losses = new Set<() => boolean>();

/** No form knows of a text that is still being typed. */
const isTyping = (): boolean => Boolean(document.activeElement?.matches(':read-write'));

const wouldLose = (): boolean => isTyping() || [...losses].some((isHalfMade) => isHalfMade());

interface LateFileOptions {
  /** Whether somebody still waits for it. */
  isWanted?: () => boolean;
  /** Asks until it comes. Else the line may be silent for some seconds only, then the user is to be told. */
  isPatient?: boolean;
}

/** Milliseconds before the line is tried again. */
const waits = [500, 2000];

/** In them a slow line brings a large file. One that is stuck would never end. */
const longestRead = 120_000;

async function read(address: string): Promise<void> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(longestRead) });
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`);
  // To its end: only then is it in the cache.
  await answer.arrayBuffer();
}

/**
 * Reads all files that the app has asked for. Those that it has come from the cache. `npm start` names none: there, what
 * cannot be imported is broken itself.
 */
async function areFilesThere(): Promise<boolean> {
  const kinds = ':is([rel="modulepreload"], [rel="stylesheet"])';
  const links = document.querySelectorAll<HTMLLinkElement>(`${kinds}[href*="assets/"]`);
  const outcomes = await Promise.allSettled([...links].map(({ href }) => read(href)));
  return outcomes.length > 0 && outcomes.every(({ status }) => status === 'fulfilled');
}

/** The page goes. */
const never = new Promise<never>(() => {});

/**
 * For each `import()` on which somebody waits: asks again if the line breaks. Many web views remember a failed one until
 * the page is loaded anew. So it is, at the same place, if the file can be read and yet cannot be imported, or if a new
 * release has taken it away; but never while the user would lose something.
 */
export async function lateFile<T>(
  load: () => Promise<T>,
  { isWanted = () => true, isPatient = false }: LateFileOptions = {},
): Promise<T> {
  /** It could be read after the last try. */
  let isThere = false;
  for (let failures = 0; ; failures++) {
    try {
      return await load();
    } catch (error) {
      const release = await askRelease();
      if (!isWanted()) throw error;
      const isReplaced = release !== undefined && isReplacedBy(release);
      // What can be read and yet not be imported has failed for good in this page.
      const reason = isReplaced ? release : isThere && String(error);
      if (reason && wouldLose()) throw isReplaced ? new ReplacedError() : new SpentError(reason);
      if (reason && loadAnew(reason)) return never;
      if (isThere) throw error;
      isThere = release !== undefined && !isReplaced && (await areFilesThere());
      if (!isThere) {
        if (failures === waits.length && !isPatient) throw error;
        await delay(waits[failures] ?? growingWait(failures)).promise;
      }
      if (!isWanted()) throw error;
    }
  }
}
