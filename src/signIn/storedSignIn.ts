import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { toBase64 } from '../text/base64Text.ts';
import { authenticate, redirectAfterLogin } from './authentication.ts';

const landing = '/landingScreenWizard';

/**
 * Enters with the sign-in that the phone keeps, else leads to the landing screen. `takePage` tells the page to open
 * once the home is loaded, and is asked only when there is a sign-in.
 */
export function enterWithStoredSignIn(takePage: () => string = () => ''): void {
  const token = entityCache.credentials.get();
  if (!token) return NavigationHistoryCache.goInto(landing);
  actions.changePendingState(true);
  try {
    authenticate(token);
    redirectAfterLogin(toBase64(takePage()));
  } catch (error) {
    log.error('The stored sign-in cannot be used', error);
    entityCache.credentials.clear();
    actions.changePendingState(false);
    NavigationHistoryCache.goInto(landing);
  }
}
