/*
 * Sends one request for the users at once, then has the page repeat a check that asks again while
 * the user store has no user or marks it as incomplete.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

/** Asks for the users once, and again until they are known. */
export function refreshUsersFor(page: PromiseTrackingPage<any, any>): void {
  systemActions.updateUserInfos();
  page.repeat(() => {
    const { user, isIncomplete } = getStore('user').state;
    if (!user || isIncomplete) systemActions.updateUserInfos();
  }, staticConfig.generalStatic.SHORT_TIMEOUT);
}
