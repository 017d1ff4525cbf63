import { type ComponentType, useEffect, useState } from 'react';
import { delay } from '../../data/transport/promiseUtils.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { findNewRelease, loadRelease, ReplacedError } from './newRelease.ts';
import type { ScreenProps } from './routeTable.ts';

interface Attempt {
  Loaded?: ComponentType<any>;
  failure?: { error: unknown };
}

/** Milliseconds before each further try to fetch a file. */
const waits = [500, 2000];

/**
 * A screen that is loaded when it is first shown. React's own `lazy` leaves the page empty for a third of a second
 * then, however fast the file comes, and never tries again after a failure. When a new release has taken the file away,
 * the page is loaded anew at the same place, or `isHalfMade` tells that the user would lose something and is to be asked.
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
      const begin = async (tries = 0): Promise<void> => {
        try {
          setAttempt(await fetch());
        } catch (error) {
          const release = await findNewRelease();
          if (!isShown) return;
          if (release && isHalfMade()) return setAttempt({ failure: { error: new ReplacedError() } });
          if (release && loadRelease(release)) return;
          if (tries === waits.length) return setAttempt({ failure: { error } });
          await delay(waits[tries]!).promise;
          if (isShown) return begin(tries + 1);
        }
      };
      void begin();
      return () => {
        isShown = false;
      };
    }, []);
    if (failure) throw failure.error;
    return Loaded ? <Loaded {...props} /> : <Waiting />;
  }
  return Object.assign(LateScreen, { fetch });
}
