import { pull } from 'es-toolkit';
import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { getIdFromLinkPath } from '../domain/linkHelpers.ts';
import { postStateRequest } from '../transport/actionRecords.ts';
import { postAction, postCapabilityState as postStateAction } from '../transport/homeOperations.ts';

type Test = () => boolean;

/** How often each property was to change, or each door was to be turned. */
const requestCounts = new Map<string, number>();

/** To be called for every request. The test that it returns tells whether a newer one has followed. */
function countRequest(subject: string): Test {
  const count = (requestCounts.get(subject) ?? 0) + 1;
  requestCounts.set(subject, count);
  return () => requestCounts.get(subject) !== count;
}

const propertyOf = ({ capabilityId, stateEntity }: CapabilityState): string =>
  `${capabilityId}/${getPropertyStateName(stateEntity)}`;

interface PluginOrder {
  capabilityId: string;
  isOutdated: Test;
}

/** What plug-ins carry out right now. */
const pluginOrders: PluginOrder[] = [];

/**
 * Has a plug-in carry out an order that is not to be repeated after a newer one, nor after `patience`. The plug-in may post
 * when and as often as it likes: until it is done, all that goes to the capability belongs to the order.
 */
export function orderByPlugin(
  capabilityId: string,
  carryOut: () => Promise<unknown>,
  patience = Infinity,
): { outcome: Promise<unknown>; isFollowed: Test } {
  const isFollowed = countRequest(capabilityId);
  const end = Date.now() + patience;
  const order = { capabilityId, isOutdated: () => isFollowed() || Date.now() >= end };
  pluginOrders.push(order);
  return { outcome: carryOut().finally(() => pull(pluginOrders, [order])), isFollowed };
}

/** The test for an action that is posted now. */
function outdatedWith(capabilityId: string, isOutdated?: Test): Test {
  const order = pluginOrders.findLast((each) => each.capabilityId === capabilityId);
  return () => Boolean(isOutdated?.() || order?.isOutdated());
}

/**
 * Rejects, never throws: without a central unit there is nothing to send to. A request that the unit has missed is
 * not repeated after a newer one, or a lamp that was switched off would turn itself on again.
 */
export async function postCapabilityState(state: CapabilityState, value: unknown) {
  const capabilityId = state.capabilityId!;
  const isOutdated = outdatedWith(capabilityId, countRequest(propertyOf(state)));
  const name = getPropertyStateName(state.stateEntity)!;
  return postStateAction(postStateRequest(capabilityId, name, value), { isOutdated });
}

/** Requests whose command a plug-in is about to post, by capability. */
const pluginRequests = new Map<string, Test>();

/** To be called for a request that a plug-in carries out: the action that it posts next belongs to it. */
export function expectPluginAction(state: CapabilityState): void {
  const capabilityId = state.capabilityId!;
  const isOutdated = countRequest(propertyOf(state));
  pluginRequests.set(capabilityId, isOutdated);
  // A plug-in that has posted before must not have its next action taken for this one.
  setTimeout(() => {
    if (pluginRequests.get(capabilityId) === isOutdated) pluginRequests.delete(capabilityId);
  });
}

/** Posts an action of a plug-in's own. A missed start is not repeated either: a stopped shutter would move again. */
export function postPluginAction(action: ActionDto) {
  const capabilityId = getIdFromLinkPath(action.target);
  const isOutdated = outdatedWith(capabilityId, pluginRequests.get(capabilityId));
  pluginRequests.delete(capabilityId);
  return postAction(action, { isOutdated });
}
