import { staticConfig } from '../../config/staticConfig.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

/** Asks for the users once, and again as long as the user's own record is missing. */
export function refreshUsersFor(page: PromiseTrackingPage<any, any>): void {
  systemActions.updateUserInfos();
  page.repeat(() => {
    if (!getStore('user').state.user) systemActions.updateUserInfos();
  }, staticConfig.generalStatic.SHORT_TIMEOUT);
}
