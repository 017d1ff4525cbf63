import { onDeInitialize } from '../stores/cleanUps.ts';

/** What the home consists of. `load/homeParts.ts` says how each part is read. */
export type PartName =
  | 'devices'
  | 'capabilityConfigs'
  | 'locations'
  | 'scenarios'
  | 'products'
  | 'pluginIndex'
  | 'bundles'
  | 'homeSetup'
  | 'relationship'
  | 'deviceStates'
  | 'capabilityStates'
  | 'messages'
  | 'household'
  | 'members'
  | 'homeState';

/**
 * What the home was opened without. The phone may know an older state of it. If it knows none, the part is unknown: that
 * isn't "none", "off" or "new".
 */
const unread = new Set<PartName>();
onDeInitialize(() => unread.clear());

const followers = new Set<() => void>();

/** Returns the function that ends it. */
export function followUnread(follower: () => void): () => void {
  followers.add(follower);
  return () => void followers.delete(follower);
}

export const isUnread = (part: PartName): boolean => unread.has(part);
export const getUnreadParts = (): PartName[] => [...unread];

export function noteUnread(part: PartName, isMissing: boolean): void {
  if (isMissing) unread.add(part);
  else unread.delete(part);
  for (const follow of followers) follow();
}
