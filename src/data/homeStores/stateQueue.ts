/*
 * Holds reported state changes until their capability has an entry, then publishes them through
 * `capabilityStateChanged`. Pushing only stores a change; retries every 500 ms need `startQueue`,
 * and the timer stops itself once nothing waits, so a later push needs a new start. What waits too
 * long is dropped.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { StateMap } from '../../records/records.ts';
import { actions } from '../stores/actionSets.ts';
import { getOrMakeEntry, warnOfUnknown } from './capabilityState.ts';

interface QueuedStateChange {
  capabilityId: string;
  properties: StateMap;
  startTime: number;
}

/** Reported changes of capabilities that no device lists yet, by capability. */
const stateChangeQueue = new Map<string, QueuedStateChange[]>();
let queueTimer: ReturnType<typeof setInterval> | undefined;

export function pushQueue(change: QueuedStateChange): void {
  const waiting = stateChangeQueue.get(change.capabilityId);
  if (waiting) waiting.push(change);
  else stateChangeQueue.set(change.capabilityId, [change]);
}

export function startQueue(): void {
  // A second start keeps the running timer instead of adding another that `clearQueue` could not
  // stop.
  queueTimer ??= setInterval(manageQueue, 500);
}

export function clearQueue(): void {
  stateChangeQueue.clear();
  clearInterval(queueTimer);
  queueTimer = undefined;
}

/** Publishes what waits for a capability, in order of arrival, once a device lists it. */
export function releaseQueued(capabilityId: string): void {
  const waiting = stateChangeQueue.get(capabilityId);
  if (!waiting || !getOrMakeEntry(capabilityId)) return;
  // Deleted before publishing, so a nested call for this capability would find nothing to publish
  // twice.
  stateChangeQueue.delete(capabilityId);
  for (const { properties } of waiting) actions.capabilityStateChanged(capabilityId, properties);
}

export function manageQueue(): void {
  const oldest = Date.now() - staticConfig.generalStatic.EXTRA_LONG_TIMEOUT;
  for (const capabilityId of [...stateChangeQueue.keys()]) {
    releaseQueued(capabilityId);
    // Undefined after a release. If all have expired, the empty array still causes a last warning
    // before the key goes.
    const waiting = stateChangeQueue.get(capabilityId)?.filter(({ startTime }) => startTime > oldest);
    if (waiting) warnOfUnknown(capabilityId);
    if (waiting?.length) stateChangeQueue.set(capabilityId, waiting);
    else stateChangeQueue.delete(capabilityId);
  }
  if (!stateChangeQueue.size) clearQueue();
}
