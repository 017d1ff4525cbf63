import { type ComponentType, useSyncExternalStore } from 'react';
import { isSilent } from '../data/domain/silentDevices.ts';
import { followUnread, isUnread, type PartName } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getStore, type NamedStores, type StoreName } from '../data/stores/storeRegistry.ts';

/** Draws again when the selected part has become another one. */
export function useStore<N extends StoreName, T>(name: N, select: (state: NamedStores[N]['state']) => T): T {
  const store = getStore(name);
  return useSyncExternalStore(
    (follow) => store.subscribe(follow),
    () => select(store.state),
  );
}

/** Draws again when devices, rooms, rules or plug-ins have changed: their names, and who is still there. */
export function useHome(): void {
  useStore('devices', ({ devices }) => devices);
  useStore('devices', ({ plugins }) => plugins);
  useStore('locations', ({ locations }) => locations);
  useStore('scenarios', ({ scenarios }) => scenarios);
}

/** Whether the home was opened without one of these parts, until all are read. */
export const useUnread = (...parts: PartName[]): boolean =>
  useSyncExternalStore(followUnread, () => parts.some(isUnread));

/** Whether a device is silent. Draws again when it falls silent or answers, and when the first states have come. */
export const useSilence = (deviceId: string): boolean =>
  useStore('devices', () => {
    const device = entityCache.devices.get(deviceId);
    return device !== undefined && isSilent(device);
  });

export const followingHome = <P extends object>(Page: ComponentType<P>): ComponentType<P> =>
  function FollowingPage(props) {
    useHome();
    return <Page {...props} />;
  };
