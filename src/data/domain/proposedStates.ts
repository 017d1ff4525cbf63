import { entityCache } from '../storage/entityCache.ts';
import { onDeInitialize } from '../stores/cleanUps.ts';

const claimed = new Set<string>();
onDeInitialize(() => claimed.clear());

/**
 * A classic unit proposes new states to everybody at once. Each goes to the first that claims it: the next one would
 * only give it another name.
 */
export function claimProposedState(deviceId: string): boolean {
  if (claimed.has(deviceId) || entityCache.devices.has(deviceId)) return false;
  claimed.add(deviceId);
  return true;
}

/** It could not be created. */
export const releaseProposedState = (deviceId: string): void => void claimed.delete(deviceId);
