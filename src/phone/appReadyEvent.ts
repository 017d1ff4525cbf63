import { log } from '../log/log.ts';

/** Releases all that waits for the phone's set-up. */
export function appReady(): void {
  const event = new Event('app-ready', { bubbles: true });
  log.info(`Dispatching ${event.type} ...`);
  document.dispatchEvent(event);
}
