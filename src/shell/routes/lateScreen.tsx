import { type ComponentType, useEffect, useState } from 'react';
import { lateFile, losses } from '../../data/transport/lateFile.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import type { ScreenProps } from './routeTable.ts';

interface Attempt {
  Loaded?: ComponentType<any>;
  failure?: { error: unknown };
}

/**
 * A screen that is loaded when it is first shown. React's own `lazy` leaves the page empty for a third of a second
 * then, however fast the file comes, and never tries again after a failure. `isHalfMade` tells whether the user would lose
 * something with the page.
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
      let isShown = true;
      losses.add(isHalfMade);
      // Fetched ahead, it may have come since it was drawn.
      if (last.Loaded) setAttempt(last);
      else {
        lateFile(fetch, { isWanted: () => isShown }).then(setAttempt, (error: unknown) => {
          if (isShown) setAttempt({ failure: { error } });
        });
      }
      return () => {
        isShown = false;
        losses.delete(isHalfMade);
      };
    }, []);
    if (failure) throw failure.error;
    return Loaded ? <Loaded {...props} /> : <Waiting />;
  }
  return Object.assign(LateScreen, { fetch });
}
