import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { resetCurrentShc } from './domain/currentShc.ts';
import { entityCache } from './storage/entityCache.ts';
import { resetStores } from './stores/storeRegistry.ts';

const cleanUps: (() => void)[] = [];

/** For modules that keep something of the signed-in user, such as unsaved edits: each registers its own clean-up. */
export function onDeInitialize(cleanUp: () => void): void {
  cleanUps.push(cleanUp);
}

/** Back to the signed-out app: nothing of the account may reach the next one. */
export function deInitialize(): void {
  NavigationHistoryCache.clear();
  resetStores();
  for (const cleanUp of cleanUps) {
    try {
      cleanUp();
    } catch (error) {
      log.error('Something of the former account could not be cleared', error);
    }
  }
  entityCache.close();
  resetCurrentShc();
}
