import { pull } from 'es-toolkit';
import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { postStateRequest } from '../domain/actionRecords.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { postAction, postCapabilityState } from '../transport/homeOperations.ts';

type Test = () => boolean;

/** How often each property was to change, or each door was to be turned. */
const requestCounts = new Map<string, number>();

/** The test tells whether another request has followed the newest so far. */
function followed(subject: string): Test {
  const count = requestCounts.get(subject);
  return () => requestCounts.get(subject) !== count;
}

/** To be called for every request. The test that it returns tells whether a newer one has followed. */
function countRequest(subject: string): Test {
  requestCounts.set(subject, (requestCounts.get(subject) ?? 0) + 1);
  return followed(subject);
}

const propertyOf = ({ capabilityId, stateEntity }: CapabilityState): string =>
  `${capabilityId}/${getPropertyStateName(stateEntity)}`;

/** Who has tapped "Unlock" is through the door soon, and locks it behind them: it must not open once more. */
const longestUnlocking = 5000;

interface PluginOrder {
  capabilityId: string;
  isToUnlock: boolean;
  /** The plug-in has posted nothing yet but questions. */
  isYetToUnlock: boolean;
  isFollowed: Test;
  isOutdated: Test;
}

/** What plug-ins carry out right now. */
let pluginOrders: PluginOrder[] = [];

/** Has a plug-in turn a door. It may post when and as often as it likes, but what is outdated is not repeated. */
export function orderByPlugin(
  turn: 'lock' | 'unlock',
  capabilityId: string,
  carryOut: () => Promise<unknown>,
): { outcome: Promise<unknown>; isFollowed: Test } {
  const isToUnlock = turn === 'unlock';
  const isFollowed = countRequest(capabilityId);
  const end = Date.now() + longestUnlocking;
  const isOutdated = () => isFollowed() || (isToUnlock && Date.now() >= end);
  const order = { capabilityId, isToUnlock, isYetToUnlock: isToUnlock, isFollowed, isOutdated };
  const others = pluginOrders;
  // What the plug-in posts at once is surely for this order. Later, nobody can tell.
  pluginOrders = [order];
  const outcome = carryOut().finally(() => pull(pluginOrders, [order]));
  pluginOrders = [...others, order];
  return { outcome, isFollowed };
}

/**
 * Throws when a request may open a door too late: the plug-in may have waited for something else first, such as the door's
 * state. The test that it returns tells whether the request is outdated.
 */
function checkTime(capabilityId: string, type: string): Test {
  const orders = pluginOrders.filter((each) => each.capabilityId === capabilityId);
  const newest = orders.at(-1);
  // No door is locked too late, nor by a button of the plug-in's own, such as "Lock again" in an alarm.
  if (!newest || type === 'Lock') return followed(capabilityId);
  // A question, such as "GetPinLockState", turns no door. Anything else may do so.
  if (type.startsWith('Get')) return newest.isOutdated;
  const unlocking = orders.findLast(({ isToUnlock }) => isToUnlock);
  // What follows an order that was posted in time. Refused, it would make an open door count as a failure.
  const isNextStep =
    !type.includes('Unlock') && !newest.isFollowed() && !orders.some(({ isYetToUnlock }) => isYetToUnlock);
  if (unlocking?.isOutdated() && !isNextStep) throw new Error('The order has come too late');
  // Of several orders, any may have posted it.
  if (orders.length === 1) newest.isYetToUnlock = false;
  return newest.isOutdated;
}

/**
 * Rejects, never throws: without a central unit there is nothing to send to. A request that the unit has missed is
 * not repeated after a newer one, or a lamp that was switched off would turn itself on again.
 */
export async function changeCapabilityState(state: CapabilityState, value: unknown) {
  const capabilityId = state.capabilityId!;
  const isLate = checkTime(capabilityId, 'SetState');
  const isFollowed = countRequest(propertyOf(state));
  const isOutdated = () => isFollowed() || isLate();
  const name = getPropertyStateName(state.stateEntity)!;
  return postCapabilityState(postStateRequest(capabilityId, name, value), { isOutdated });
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
  const isLate = checkTime(capabilityId, action.type);
  return postAction(action, { isOutdated: () => Boolean(isFollowed?.()) || isLate() });
}
