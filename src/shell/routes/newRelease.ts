/** A file of this release is gone: the server has a new one. */
export class ReplacedError extends Error {}

const startFile = /<script type="module"[^>]* src="([^"]+)"/;

/** Whether the server's own page now begins with another file than the page that is open. */
export async function isReplaced(): Promise<boolean> {
  const running = document.querySelector('script[type="module"][src]')?.getAttribute('src');
  try {
    const answer = await fetch(location.pathname, { cache: 'no-cache' });
    const offered = answer.ok ? startFile.exec(await answer.text())?.[1] : undefined;
    return offered !== undefined && offered !== running;
  } catch {
    return false;
  }
}
