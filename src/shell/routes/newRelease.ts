import { staticConfig } from '../../config/staticConfig.ts';

/** A file of this release is gone: the server has a new one. */
export class ReplacedError extends Error {}

const startFile = /<script type="module"[^>]* src="([^"]+)"/;

/** The start file that the server's own page now names, if it is another than that of the page that is open. */
export async function findNewRelease(): Promise<string | undefined> {
  const running = document.querySelector('script[type="module"][src]')?.getAttribute('src');
  try {
    // Without a time limit a line that is stuck would keep the user waiting for a page that cannot come.
    const signal = AbortSignal.timeout(staticConfig.generalStatic.SHORT_TIMEOUT);
    const answer = await fetch(location.pathname, { cache: 'no-cache', signal });
    const offered = answer.ok ? startFile.exec(await answer.text())?.[1] : undefined;
    return offered === running ? undefined : offered;
  } catch {
    return undefined;
  }
}

const lastTried = 'brivola.newRelease';

/**
 * Loads the page anew at the same place. False if that was done for this release before and has brought the old one, such
 * as from a second server or a cache on the way: the page would be loaded again and again.
 */
export function loadRelease(release: string): boolean {
  if (sessionStorage.getItem(lastTried) === release) return false;
  sessionStorage.setItem(lastTried, release);
  location.reload();
  return true;
}
