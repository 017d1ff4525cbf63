import { type ComponentType, useSyncExternalStore } from 'react';
import { getStore, type NamedStores, type StoreName } from '../../data/stores/storeRegistry.ts';
import { templateViewHolder } from '../templateViewHolder.ts';

/** Draws again when the selected part has become another one. */
export function useStore<N extends StoreName, T>(name: N, select: (state: NamedStores[N]['state']) => T): T {
  const store = getStore(name);
  return useSyncExternalStore(
    (follow) => store.subscribe(follow),
    () => select(store.state),
  );
}

/**
 * Draws a page of a wizard again when devices, rooms or plug-ins have changed, with its answers up to date. So the page
 * keeps nothing that it reads from the home: it reads while it draws.
 */
export function useHome(): void {
  useStore('devices', ({ devices }) => devices);
  useStore('devices', ({ plugins }) => plugins);
  useStore('locations', ({ locations }) => locations);
  templateViewHolder.followHome();
}

export const followingHome = <P extends object>(Page: ComponentType<P>): ComponentType<P> =>
  function FollowingPage(props) {
    useHome();
    return <Page {...props} />;
  };
