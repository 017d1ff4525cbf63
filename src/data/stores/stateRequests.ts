import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { getIdFromLinkPath } from '../domain/linkHelpers.ts';
import { postStateRequest } from '../transport/actionRecords.ts';
import { postAction, postCapabilityState as postStateAction } from '../transport/homeOperations.ts';

/** How often a change of each property was requested. */
const requestCounts = new Map<string, number>();

/** To be called for every request. The test that it returns tells whether a newer one has followed. */
function countRequest({ capabilityId, stateEntity }: CapabilityState): () => boolean {
  const property = `${capabilityId}/${getPropertyStateName(stateEntity)}`;
  const count = (requestCounts.get(property) ?? 0) + 1;
  requestCounts.set(property, count);
  return () => requestCounts.get(property) !== count;
}

/**
 * Rejects, never throws: without a central unit there is nothing to send to. A request that the unit has missed is
 * not repeated after a newer one, or a lamp that was switched off would turn itself on again.
 */
export async function postCapabilityState(state: CapabilityState, value: unknown) {
  const isOutdated = countRequest(state);
  const name = getPropertyStateName(state.stateEntity)!;
  return postStateAction(postStateRequest(state.capabilityId!, name, value), { isOutdated });
}

/** Requests whose command a plug-in is about to post, by capability. */
const pluginRequests = new Map<string, () => boolean>();

/** To be called for a request that a plug-in carries out: the action that it posts next belongs to it. */
export function expectPluginAction(state: CapabilityState): void {
  const capabilityId = state.capabilityId!;
  const isOutdated = countRequest(state);
  pluginRequests.set(capabilityId, isOutdated);
  // A plug-in that has posted before must not have its next action taken for this one.
  setTimeout(() => {
    if (pluginRequests.get(capabilityId) === isOutdated) pluginRequests.delete(capabilityId);
  });
}

/** Posts an action of a plug-in's own. A missed start is not repeated either: a stopped shutter would move again. */
export function postPluginAction(action: ActionDto) {
  const capabilityId = getIdFromLinkPath(action.target);
  const isOutdated = pluginRequests.get(capabilityId);
  pluginRequests.delete(capabilityId);
  return postAction(action, { isOutdated });
}
