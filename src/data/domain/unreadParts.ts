import { onDeInitialize } from '../deInitialisation.ts';

/**
 * What the home was opened without, by the names of `load/homeParts.ts`. The phone may know an older state of it. If it
 * knows none, the part is unknown: that isn't "none", "off" or "new".
 */
const unread = new Set<string>();
onDeInitialize(() => unread.clear());

export const isUnread = (part: string): boolean => unread.has(part);
export const getUnreadParts = (): string[] => [...unread];

export function noteUnread(part: string, isMissing: boolean): void {
  if (isMissing) unread.add(part);
  else unread.delete(part);
}
