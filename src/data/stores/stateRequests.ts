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
  /** That of the plug-in's function, such as "Unlock". */
  name: string;
  capabilityId: string;
  isFollowed: Test;
  isOutdated: Test;
  /** Anything but questions. */
  hasPosted: boolean;
}

/** What plug-ins carry out right now. */
const pluginOrders: PluginOrder[] = [];

/**
 * Has a plug-in carry out an order that is not to be repeated after a newer one, nor after `patience`. The plug-in may post
 * when and as often as it likes: until it is done, all that goes to the capability belongs to the order.
 */
export function orderByPlugin(
  name: string,
  capabilityId: string,
  carryOut: () => Promise<unknown>,
  patience = Infinity,
): { outcome: Promise<unknown>; isFollowed: Test } {
  const isFollowed = countRequest(capabilityId);
  const end = Date.now() + patience;
  const isOutdated = () => isFollowed() || Date.now() >= end;
  const order = { name, capabilityId, isFollowed, isOutdated, hasPosted: false };
  pluginOrders.push(order);
  return { outcome: carryOut().finally(() => pull(pluginOrders, [order])), isFollowed };
}

/**
 * A former order may still be under way beside the newest. Then the type of an action tells whose it is, or else that one of
 * them has posted nothing yet.
 */
function orderOf(capabilityId: string, type: string): PluginOrder | undefined {
  const orders = pluginOrders.filter((each) => each.capabilityId === capabilityId);
  const named = orders.findLast(({ name }) => type.includes(name));
  // The alarm of a jammed door offers to lock it again, and an order to unlock it may still wait for its answer.
  if (named || type === 'Lock') return named;
  return orders.findLast(({ hasPosted }) => !hasPosted) ?? orders.at(-1);
}

/**
 * The order that a request belongs to. Throws when it comes too late: the plug-in may have waited for something else first, such
 * as the door's state. What follows an order that was posted in time is no longer late, or an open door would count as a failure.
 */
function orderInTime(capabilityId: string, type: string): PluginOrder | undefined {
  const order = orderOf(capabilityId, type);
  // A question, such as "GetPinLockState", turns no door. Anything else may do so.
  if (!order || type.startsWith('Get')) return order;
  const isOrderItself = !order.hasPosted || type.includes(order.name);
  const isLate = isOrderItself ? order.isOutdated() : order.isFollowed();
  if (isLate) throw new Error('The order has come too late');
  order.hasPosted = true;
  return order;
}

/**
 * Rejects, never throws: without a central unit there is nothing to send to. A request that the unit has missed is
 * not repeated after a newer one, or a lamp that was switched off would turn itself on again.
 */
export async function postCapabilityState(state: CapabilityState, value: unknown) {
  const capabilityId = state.capabilityId!;
  const order = orderInTime(capabilityId, 'SetState');
  const isFollowed = countRequest(propertyOf(state));
  const isOutdated = () => isFollowed() || Boolean(order?.isOutdated());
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
export async function postPluginAction(action: ActionDto) {
  const capabilityId = getIdFromLinkPath(action.target);
  const isFollowed = pluginRequests.get(capabilityId);
  pluginRequests.delete(capabilityId);
  const order = orderInTime(capabilityId, action.type);
  return postAction(action, { isOutdated: () => Boolean(isFollowed?.() || order?.isOutdated()) });
}
