import { staticConfig } from '../../config/staticConfig.ts';

/** A file of this release is gone: the server has a new one. */
export class ReplacedError extends Error {}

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

const lastReason = 'brivola.loadedAnew';

/**
 * Loads the page anew at the same place. False if that was done for this reason before and hasn't helped, such as for a
 * release of which a second server or a cache on the way knows nothing: the page would be loaded again and again.
 */
export function loadAnew(reason: string): boolean {
  if (sessionStorage.getItem(lastReason) === reason) return false;
  sessionStorage.setItem(lastReason, reason);
  location.reload();
  return true;
}
