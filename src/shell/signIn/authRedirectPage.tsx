import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { checkUrlForTokenCode, getLoadUrl } from '../../signIn/redirectUrlChecks.ts';
import { enterWithStoredSignIn } from '../../signIn/storedSignIn.ts';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { useWhenReady } from './useWhenReady.ts';

/** Takes the answer of the sign-in pages, and everybody who opened a page without being signed in. */
export function AuthRedirectPage() {
  useWhenReady(() => {
    // The server adds code and state to the page's own address, in front of the "#".
    const address = globalThis.location.href;
    if (checkUrlForTokenCode(address)) NavigationHistoryCache.goInto(getLoadUrl(address));
    else enterWithStoredSignIn(() => entityCache.pageLeftMemory.pop() ?? '');
  });
  return <PendingAnimation show overlay />;
}
