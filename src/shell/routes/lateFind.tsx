import { type ComponentType, useEffect, useState, useSyncExternalStore } from 'react';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import type { RouteParams } from './routePattern.ts';
import type { ScreenProps } from './routeTable.ts';

const stores = ['application', 'products', 'restart'] as const;

function followLoad(redraw: () => void): () => void {
  const ends = stores.map((name) => getStore(name).subscribe(redraw));
  return () => ends.forEach((end) => end());
}

/** The home and the plug-ins, which are fetched last, are loaded. */
const isAllLoaded = (): boolean =>
  getStore('application').state.statesLoaded && !getStore('restart').state.checking;

interface LateFind<T> {
  found?: T;
  /** It isn't there yet. */
  isAwaited: boolean;
}

/**
 * Looks for the device, rule or other thing that an address names. Once found it is kept until the address changes: when
 * it is deleted, its own screen leads on.
 */
export function useLateFind<T>(address: unknown, find: () => T | undefined): LateFind<T> {
  const [last, keep] = useState<{ address: unknown; found: T }>();
  const kept = last && last.address === address ? last.found : undefined;
  // An older page of a plug-in hears of nothing any more.
  const found = useSyncExternalStore(followLoad, () => find() ?? kept);
  const isComplete = useSyncExternalStore(followLoad, isAllLoaded);
  if (found !== undefined && found !== kept) keep({ address, found });
  return { found, isAwaited: found === undefined && !isComplete };
}

/** The address of what is gone, or never was, leads to where its kind is found. */
export function onlyKnown(
  Screen: ComponentType<any>,
  isKnown: (params: RouteParams) => unknown,
  otherwise: string,
): ComponentType<ScreenProps> {
  return function KnownOnly(props) {
    const address = Object.values(props.params).join('/');
    const { found, isAwaited } = useLateFind(address, () => (isKnown(props.params) ? true : undefined));
    const isMissing = !found && !isAwaited;
    useEffect(() => {
      if (isMissing) NavigationHistoryCache.giveWayTo(otherwise);
    }, [isMissing]);
    if (found) return <Screen {...props} />;
    return isAwaited ? <MainContentPendingAnimation /> : null;
  };
}
