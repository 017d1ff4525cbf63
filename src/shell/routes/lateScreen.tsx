import { type ComponentType, useEffect, useState } from 'react';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import type { ScreenProps } from './routeTable.ts';

interface Attempt {
  Loaded?: ComponentType<any>;
  failure?: { error: unknown };
}

/**
 * A screen that is loaded when it is first shown. React's own `lazy` leaves the page empty for a third of a second
 * then, however fast the file comes, and never tries again after a failure.
 */
export function lateScreen<P extends object = ScreenProps>(
  load: () => Promise<ComponentType<any>>,
  Waiting: ComponentType = MainContentPendingAnimation,
): ComponentType<P> & { fetch(): Promise<Attempt> } {
  let last: Attempt = {};
  const fetch = async () => (last = { Loaded: await load() });
  function LateScreen(props: P) {
    const [{ Loaded, failure }, setAttempt] = useState<Attempt>(last);
    useEffect(() => {
      if (last.Loaded) return;
      fetch().then(setAttempt, (error: unknown) => setAttempt({ failure: { error } }));
    }, []);
    if (failure) throw failure.error;
    return Loaded ? <Loaded {...props} /> : <Waiting />;
  }
  return Object.assign(LateScreen, { fetch });
}
