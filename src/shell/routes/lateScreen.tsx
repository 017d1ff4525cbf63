import { type ComponentType, useEffect, useState } from 'react';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { findNewRelease, loadRelease, ReplacedError } from './newRelease.ts';
import type { ScreenProps } from './routeTable.ts';

interface Attempt {
  Loaded?: ComponentType<any>;
  failure?: { error: unknown };
}

/**
 * A screen that is loaded when it is first shown. React's own `lazy` leaves the page empty for a third of a second
 * then, however fast the file comes, and never tries again after a failure. When a new release has taken the file away, the
 * page is loaded anew at the same place, or `isHalfMade` tells that the user would lose something and is to be asked.
 */
export function lateScreen<P extends object = ScreenProps>(
  load: () => Promise<ComponentType<any>>,
  Waiting: ComponentType = MainContentPendingAnimation,
  isHalfMade = () => false,
): ComponentType<P> & { fetch(): Promise<Attempt> } {
  let last: Attempt = {};
  const fetch = async () => (last = { Loaded: await load() });
  function LateScreen(props: P) {
    const [{ Loaded, failure }, setAttempt] = useState<Attempt>(last);
    useEffect(() => {
      if (last.Loaded) return undefined;
      let isShown = true;
      fetch().then(setAttempt, async (error: unknown) => {
        const release = await findNewRelease();
        if (!isShown) return;
        if (release && isHalfMade()) setAttempt({ failure: { error: new ReplacedError() } });
        else if (!release || !loadRelease(release)) setAttempt({ failure: { error } });
      });
      return () => {
        isShown = false;
      };
    }, []);
    if (failure) throw failure.error;
    return Loaded ? <Loaded {...props} /> : <Waiting />;
  }
  return Object.assign(LateScreen, { fetch });
}
