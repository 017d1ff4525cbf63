// What the home has missed is sent again, for up to a minute. By then somebody may have ordered something else, or has left the
// gate at which they stood. So each order is noted here, and is repeated only while it holds:
// - A later tap takes its place (`replaces`). What one tap orders belongs together.
// - It runs out soon if it may open a door (`longestOpening`).
import { pull } from 'es-toolkit';
import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { postStateRequest } from '../domain/actionRecords.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { getDeviceByCapabilityId } from '../domain/deviceHelpers.ts';
import { systemActions } from '../stores/actionSets.ts';
import { failureOf } from '../transport/failureOf.ts';
import { postAction, postCapabilityState } from '../transport/homeOperations.ts';

interface Order {
  /** The same for all that one tap orders. */
  tap: object;
  deviceId: string;
  capabilityId: string;
  /** Missing for an action: it may change any state of the capability. */
  property?: string;
  /** It ends what the device does by any of its capabilities: a blind that was stopped must not go on tilting. */
  isForDevice?: boolean;
  /** When it runs out. */
  end: number;
}

/** Whoever has tapped "Unlock" or "Open" is through soon, and shuts the door behind them: it must not open once more. */
export const longestOpening = 5000;

function replaces(newer: Order, older: Order): boolean {
  if (newer.deviceId !== older.deviceId) return false;
  if (newer.capabilityId !== older.capabilityId && !newer.isForDevice) return false;
  return newer.property && older.property ? newer.property === older.property : newer.tap !== older.tap;
}

/** The orders that none has replaced. */
let standing: Order[] = [];

function note<O extends Order>(order: O): O {
  standing = [...standing.filter((older) => !replaces(order, older)), order];
  return order;
}

const isReplaced = (order: Order): boolean => !standing.includes(order);
const isOutdated = (order: Order): boolean => isReplaced(order) || Date.now() >= order.end;

/** Milliseconds. Nobody taps again so soon. */
const longestTap = 100;

let lastTap = { at: 0 };

function getCurrentTap(): object {
  // The phone's clock may have been put back.
  if (Math.abs(Date.now() - lastTap.at) >= longestTap) lastTap = { at: Date.now() };
  return lastTap;
}

const isQuestion = (type: string): boolean => type.startsWith('Get');
const isStop = (type: string): boolean => type.startsWith('Stop');
/** Never too late. */
const isSafe = (type: string): boolean => type === 'Lock' || isStop(type);

// Doors

/** A plug-in may be handed the contact of a door, and look up the bolt itself: both are of one device. */
const getDeviceId = (capabilityId: string): string =>
  getDeviceByCapabilityId(capabilityId)?.id ?? capabilityId;

interface DoorOrder extends Order {
  isToUnlock: boolean;
  /** The plug-in has posted nothing yet but questions. */
  isYetToUnlock: boolean;
}

/** What plug-ins carry out right now. */
let doorOrders: DoorOrder[] = [];

/** Has a plug-in turn a door. It may post when and as often as it likes, but what is outdated is not repeated. */
export function orderByPlugin(
  turn: 'lock' | 'unlock',
  capabilityId: string,
  carryOut: () => Promise<unknown>,
): { outcome: Promise<unknown>; isFollowed: () => boolean } {
  const isToUnlock = turn === 'unlock';
  const order = note({
    tap: {},
    deviceId: getDeviceId(capabilityId),
    capabilityId,
    isForDevice: true,
    end: isToUnlock ? Date.now() + longestOpening : Infinity,
    isToUnlock,
    isYetToUnlock: isToUnlock,
  });
  const others = doorOrders;
  // What the plug-in posts at once is surely for this order. Later, nobody can tell.
  doorOrders = [order];
  const outcome = carryOut().finally(() => pull(doorOrders, [order]));
  doorOrders = [...others, order];
  return { outcome, isFollowed: () => isReplaced(order) };
}

/** The order that a request is a step of, if any. */
function getDoorOrder(deviceId: string, type: string): DoorOrder | undefined {
  const newest = doorOrders.findLast((each) => each.deviceId === deviceId);
  // It comes from a button of the plug-in's own, such as "Lock again" in an alarm.
  const isApart = isStop(type) || (type === 'Lock' && newest?.isToUnlock);
  return isApart ? undefined : newest;
}

/**
 * Throws when a request may open a door too late: the plug-in may have waited for something else first, such as the door's
 * state.
 */
function checkTime(deviceId: string, type: string): void {
  if (isSafe(type)) return;
  const orders = doorOrders.filter((each) => each.deviceId === deviceId);
  const unlocking = orders.findLast(({ isToUnlock }) => isToUnlock);
  // What follows an order that was posted in time. Refused, it would make an open door count as a failure.
  const isNextStep =
    !type.includes('Unlock') &&
    !isReplaced(orders.at(-1)!) &&
    !orders.some(({ isYetToUnlock }) => isYetToUnlock);
  if (unlocking && isOutdated(unlocking) && !isNextStep) throw new Error('The order has come too late');
  // Of several orders, any may have posted it.
  if (orders.length === 1) orders[0]!.isYetToUnlock = false;
}

// Requests

/** On their way to the home. */
const unanswered = new Map<Order, Promise<unknown>>();

async function send(order: Order, action: ActionDto, post = postAction) {
  const answer = post(action, { isOutdated: () => isOutdated(order) });
  unanswered.set(order, answer);
  try {
    return await answer;
  } catch (error) {
    if (failureOf(error) !== 'unheard' && !isReplaced(order)) systemActions.orderMissed(order.deviceId);
    throw error;
  } finally {
    unanswered.delete(order);
  }
}

function noteAction({ type, target }: ActionDto, end: number, property?: string): Order {
  const capabilityId = getIdFromLinkPath(target);
  const deviceId = getDeviceId(capabilityId);
  checkTime(deviceId, type);
  const door = getDoorOrder(deviceId, type);
  return note({
    tap: door?.tap ?? getCurrentTap(),
    deviceId,
    capabilityId,
    property,
    isForDevice: isSafe(type),
    end: door?.end ?? end,
  });
}

/** Rejects, never throws: without a central unit there is nothing to send to. */
export async function changeCapabilityState(state: CapabilityState, value: unknown, end = Infinity) {
  const name = getPropertyStateName(state.stateEntity)!;
  const action = postStateRequest(state.capabilityId!, name, value);
  return send(noteAction(action, end, name), action, postCapabilityState);
}

/** To be called when a plug-in changes a state by itself: what was requested of this one before is not repeated. */
export function noteChangeByPlugin({ capabilityId, stateEntity }: CapabilityState): void {
  const property = getPropertyStateName(stateEntity);
  standing = standing.filter((older) => older.capabilityId !== capabilityId || older.property !== property);
}

/** Over a poor line, a run may reach the home after its stop, which has found nothing to end. */
async function stopAgain(stop: Order, action: ActionDto, run: Promise<unknown>): Promise<void> {
  try {
    await run;
  } catch (error) {
    if (failureOf(error) !== 'unheard') return;
  }
  if (!isOutdated(stop)) await send(stop, { ...action, id: newId() });
}

/** Posts an action of a plug-in's own. Nobody knows what it opens. */
export async function postPluginAction(action: ActionDto) {
  const { type, target } = action;
  if (isQuestion(type)) {
    const door = getDoorOrder(getDeviceId(getIdFromLinkPath(target)), type);
    return postAction(action, { isOutdated: () => door !== undefined && isOutdated(door) });
  }
  const order = noteAction(action, isSafe(type) ? Infinity : Date.now() + longestOpening);
  const earlier = isStop(type) ? [...unanswered].filter(([older]) => replaces(order, older)) : [];
  try {
    return await send(order, action);
  } finally {
    for (const [older, run] of earlier) {
      if (unanswered.has(older)) stopAgain(order, action, run).catch(() => {});
    }
  }
}
