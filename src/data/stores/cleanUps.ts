import { log } from '../../log/log.ts';

const cleanUps: (() => void)[] = [];

/** For modules that keep something of the signed-in user, such as unsaved edits: each registers its own clean-up. */
export function onDeInitialize(cleanUp: () => void): void {
  cleanUps.push(cleanUp);
}

export function cleanUpAll(): void {
  for (const cleanUp of cleanUps) {
    try {
      cleanUp();
    } catch (error) {
      log.error('Something of the former account could not be cleared', error);
    }
  }
}
