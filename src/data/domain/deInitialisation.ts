import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { entityCache } from '../storage/entityCache.ts';
import { cleanUpAll } from '../stores/cleanUps.ts';
import { resetStores } from '../stores/storeRegistry.ts';
import { resetCurrentShc } from './currentShc.ts';

/** Back to the signed-out app: nothing of the account may reach the next one. */
export function deInitialize(): void {
  NavigationHistoryCache.clear();
  resetStores();
  cleanUpAll();
  entityCache.close();
  resetCurrentShc();
}
