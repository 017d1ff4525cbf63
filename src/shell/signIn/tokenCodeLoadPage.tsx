import { entityCache } from '../../data/storage/entityCache.ts';
import { MainContentPendingAnimation } from '../../ui/progress.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { ScreenProps } from '../routes/routeTable.ts';
import { login, redirectAfterLogin } from './authentication.ts';
import { useWhenReady } from './useWhenReady.ts';

async function exchange(code: string): Promise<void> {
  try {
    await login({ code });
  } catch (error) {
    log.error('failLogin', error);
    entityCache.credentials.clear();
    return;
  }
  redirectAfterLogin();
}

/** Exchanges a sign-in code for tokens, if this app has asked for it. */
export function TokenCodeLoadPage({ params: { tokenCode, state } }: ScreenProps) {
  useWhenReady(() => {
    // Each stored state serves once.
    if (tokenCode && state && state === entityCache.antiForgeryToken.pop()) void exchange(tokenCode);
    else NavigationHistoryCache.goInto('/landingScreenWizard');
  });
  return <MainContentPendingAnimation />;
}
