import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { PendingVeil } from '../ui/pages/pendingVeil.tsx';
import { PageArea } from './frame/pageArea.tsx';
import { pageName } from './frame/pageName.ts';
import { ScreenBoundary } from './frame/screenBoundary.tsx';
import { UserOfflineModal } from './frame/userOfflineModal.tsx';
import { lateScreen } from './routes/lateScreen.tsx';
import { routePattern } from './routes/routePattern.ts';
import { LandingScreenWizard } from './signIn/landingScreenWizardPage.tsx';
import { SplashPicture } from './signIn/splashPicture.tsx';
import { useWhenReady } from './signIn/useWhenReady.ts';

const loadInside = () => import('./inside.ts');
const Inside = lateScreen<{}>(async () => (await loadInside()).AppRouter, SplashPicture);

// Somebody was signed in on this phone, and probably still is. What fails here is fetched again when it is shown.
if (entityCache.slots.get()) loadInside().catch(() => {});

const history = NavigationHistoryCache.getHistoryObj();
const landing = routePattern('/landingScreenWizard(/:openLandingOnWeb)');

function watchNetwork(tell: () => void): () => void {
  for (const event of ['online', 'offline']) window.addEventListener(event, tell);
  return () => {
    for (const event of ['online', 'offline']) window.removeEventListener(event, tell);
  };
}

/** The overlay shows while the sign-in page opens. From then on the app is fetched, up to the home screen. */
function usePendingSignIn(): boolean {
  const [isPending, setPending] = useState(false);
  useEffect(() => {
    const onChangePendingState = (pending: boolean) => {
      setPending(pending);
      if (pending)
        loadInside().then(
          ({ fetchHomeScreen }) => fetchHomeScreen(),
          () => {},
        );
    };
    return listenTo({ onChangePendingState }, actions);
  }, []);
  return isPending;
}

function Splash({ onEnter }: { onEnter: () => void }) {
  useWhenReady(() => {
    if (entityCache.credentials.get()) onEnter();
    else NavigationHistoryCache.goInto('/landingScreenWizard');
  });
  return <SplashPicture />;
}

function Doorstep({ onEnter }: { onEnter: () => void }) {
  const location = useSyncExternalStore(
    (redraw) => history.listen(redraw),
    () => history.location,
  );
  const isOnline = useSyncExternalStore(watchNetwork, () => navigator.onLine);
  const isPending = usePendingSignIn();
  const { pathname } = location;
  const params = landing.match(pathname);
  const isElsewhere = pathname !== '/' && !params;
  useLayoutEffect(() => {
    if (isElsewhere) onEnter();
  }, [isElsewhere, onEnter]);

  if (!params) return isElsewhere ? <SplashPicture /> : <Splash onEnter={onEnter} />;
  return (
    <div className={`main-container ${pageName(pathname)}`}>
      <PageArea path={pathname}>
        {isOnline ? <LandingScreenWizard location={location} params={params} /> : <UserOfflineModal />}
      </PageArea>
      {isPending && <PendingVeil overlay />}
    </div>
  );
}

/**
 * All that a newcomer needs: the splash and the landing screen, without any store. The first step beyond opens the app
 * itself, which then stays and has routes to both of them, too.
 */
export function Entrance() {
  const [hasEntered, setEntered] = useState(false);
  if (!hasEntered) return <Doorstep onEnter={() => setEntered(true)} />;
  // Its files may not come.
  return (
    <ScreenBoundary path="/">
      <Inside />
    </ScreenBoundary>
  );
}
