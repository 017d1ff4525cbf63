import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { redirectToLogin } from '../../signIn/accountRedirects.ts';
import { useWhenNobodyIsSignedIn } from './useWhenReady.ts';

const isShown = () => NavigationHistoryCache.getHistoryObj().location.pathname === '/authLogin';

/** Only opens the sign-in page. A user who closes that is led on to the landing screen. */
async function signIn(): Promise<void> {
  await redirectToLogin();
  if (isShown()) NavigationHistoryCache.goInto('/landingScreenWizard');
}

export function AuthLoginRedirect() {
  useWhenNobodyIsSignedIn(() => void signIn());
  return null;
}
