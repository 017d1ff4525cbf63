import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { checkUrlForTokenCode, getLoadUrl } from '../../signIn/redirectUrlChecks.ts';
import { enterWithStoredSignIn } from '../../signIn/storedSignIn.ts';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { useWhenReady } from './useWhenReady.ts';

/** The sign-in pages lead here with their answer, and the guards do so with every user who isn't signed in. */
export function AuthRedirectPage() {
  useWhenReady(() => {
    // The server adds code and state to the page's own address, in front of the "#".
    const address = globalThis.location.href;
    if (checkUrlForTokenCode(address)) NavigationHistoryCache.goInto(getLoadUrl(address));
    else enterWithStoredSignIn(() => entityCache.pageLeftMemory.pop() ?? '');
  });
  return <PendingAnimation show overlay />;
}
