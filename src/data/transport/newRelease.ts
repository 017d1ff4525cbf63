import { staticConfig } from '../../config/staticConfig.ts';

/** Only the page loaded anew would help, and the user would lose something with it. */
export class SpentError extends Error {}

/** So it is because a file of this release is gone: the server has a new one. */
export class ReplacedError extends SpentError {}

const startFile = /<script type="module"[^>]* src="([^"]+)"/;

/** The start file that the server's own page names now. Nothing if no page comes. */
export async function askRelease(): Promise<string | undefined> {
  try {
    // Without a time limit a line that is stuck would keep the user waiting for a page that cannot come.
    const signal = AbortSignal.timeout(staticConfig.generalStatic.SHORT_TIMEOUT);
    const answer = await fetch(location.pathname, { cache: 'no-cache', signal });
    return answer.ok ? startFile.exec(await answer.text())?.[1] : undefined;
  } catch {
    return undefined;
  }
}

/** Whether the page that is open names another start file. */
export const isReplacedBy = (release: string): boolean =>
  release !== document.querySelector('script[type="module"][src]')?.getAttribute('src');

/** An unsteady line may break the same file once more. */
const mostTimes = 3;
let isGoing = false;

/**
 * Loads the page anew at the same place. False if that hasn't helped against this reason before, such as a release of which
 * a second server or a cache on the way knows nothing: the page would be loaded again and again.
 */
export function loadAnew(reason: string): boolean {
  // Several wait for files, and the first one has begun it.
  if (isGoing) return true;
  const counter = `brivola.loadedAnew ${reason}`;
  const times = Number(sessionStorage.getItem(counter));
  if (times === mostTimes) return false;
  sessionStorage.setItem(counter, String(times + 1));
  isGoing = true;
  location.reload();
  return true;
}
