/*
 * Compares the state from the route with the stored anti-forgery value and, if they match, trades
 * the code for a sign-in. While this runs the page shows an animation; then it leaves through
 * `redirectAfterLogin`, goes back to the landing screen on a missing or different state, or shows
 * a notice with a button when the exchange fails.
 */
import { useState } from 'react';
import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { login, redirectAfterLogin } from '../../signIn/authentication.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import type { ScreenProps } from '../routes/routeTable.ts';
import { useWhenReady } from './useWhenReady.ts';

const backToLanding = () => NavigationHistoryCache.goInto('/landingScreenWizard');

/** Exchanges a sign-in code for tokens, if this app has asked for it. */
export function TokenCodeLoadPage({ params: { tokenCode, state } }: ScreenProps) {
  const [failed, setFailed] = useState(false);

  const exchange = async (code: string) => {
    try {
      await login({ code });
    } catch (error) {
      log.error('failLogin', error);
      entityCache.credentials.clear();
      setFailed(true);
      return;
    }
    // Stands outside the `try`: an error while leaving must not clear the credentials of a sign-in
    // that has succeeded.
    redirectAfterLogin();
  };
  useWhenReady(() => {
    // Each state value is good for one sign-in.
    if (tokenCode && state && state === entityCache.antiForgeryToken.pop()) void exchange(tokenCode);
    else backToLanding();
  });

  if (!failed) return <MainContentPendingAnimation />;
  return (
    <NoticePage warning title={coreLocalise('SignInFailedTitle')} text={coreLocalise('SignInFailedBody')}>
      <Button onClick={backToLanding}>{coreLocalise('SignInAgainButtonTag')}</Button>
    </NoticePage>
  );
}
