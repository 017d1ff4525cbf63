// A plug-in turns a door in as many steps as it likes: it may ask for something first, wake the lock, and open it seconds later,
// by actions whose names nobody knows. So what it posts for that door meanwhile is a step of the order, and holds as long.
import { pull } from 'es-toolkit';
import { callPluginForPromise, isFailedOrder } from '../domain/pluginCalls.ts';
import { isUnread } from '../domain/unreadParts.ts';
import { entityCache } from '../storage/entityCache.ts';
import {
  getOrderedDeviceId,
  isEnding,
  isOutdated,
  isReplaced,
  isStop,
  longestOpening,
  noteOrder,
  type Order,
} from './orders.ts';
import { getInput } from './taps.ts';

interface DoorOrder extends Order {
  isToUnlock: boolean;
  /** The tap that it came from. */
  input?: Event;
  /** The plug-in has posted nothing yet but questions. */
  isYetToUnlock: boolean;
  /** To what the plug-in has posted, but for questions. */
  answers: Promise<unknown>[];
}

/** What plug-ins carry out right now. */
let doorOrders: DoorOrder[] = [];

/** The last one for each door. */
const newestOrders = new Map<string, DoorOrder>();

/** Has a plug-in turn a door. The outcome rejects if the door has not obeyed. */
export function callToTurn(
  turn: 'lock' | 'unlock',
  capabilityId: string,
  call: () => unknown,
): { outcome: Promise<unknown>; isFollowed: () => boolean } {
  const isToUnlock = turn === 'unlock';
  const order = noteOrder<DoorOrder>({
    tap: {},
    deviceId: getOrderedDeviceId(capabilityId),
    capabilityId,
    isForDevice: true,
    end: isToUnlock ? Date.now() + longestOpening : Infinity,
    isToUnlock,
    input: getInput(),
    isYetToUnlock: isToUnlock,
    answers: [],
  });
  const carryOut = async () => {
    const answer = await callPluginForPromise(call);
    // Many plug-ins look first whether the state is there, and else do nothing.
    const isInVain = answer === undefined && !order.answers.length && isUnread('capabilityStates');
    if (isInVain) throw new Error('The state to change is missing');
    // Few hand on the promise of what they post.
    const failed = [answer ?? (await Promise.all(order.answers))].flat().find(isFailedOrder);
    if (failed) throw failed;
  };
  newestOrders.set(order.deviceId, order);
  const others = doorOrders;
  // What the plug-in posts at once is surely for this order. Later, nobody can tell.
  doorOrders = [order];
  const outcome = carryOut().finally(() => pull(doorOrders, [order]));
  doorOrders = [...others, order];
  return { outcome, isFollowed: () => newestOrders.get(order.deviceId) !== order };
}

const productOf = (deviceId: string): string | undefined => entityCache.devices.get(deviceId)?.product;

/** The device that an action is about. A bridge is told to turn the doors that it serves, which are of its own product. */
export function getActedDeviceId(capabilityId: string): string {
  const deviceId = getOrderedDeviceId(capabilityId);
  const product = productOf(deviceId);
  if (!product || doorOrders.some((door) => door.deviceId === deviceId)) return deviceId;
  const input = getInput();
  const isServed = (door: DoorOrder) =>
    productOf(door.deviceId) === product && (!input || input === door.input);
  return doorOrders.findLast(isServed)?.deviceId ?? deviceId;
}

/** To be called when something is posted that may be a step of an order to turn a door. */
export function noteAnswer({ tap }: Order, answer: Promise<unknown>): void {
  doorOrders.find((door) => door.tap === tap)?.answers.push(answer);
}

/** The order to turn a door that an action of this type is a step of, if any. */
export function getDoorOrder(deviceId: string, type: string): DoorOrder | undefined {
  const newest = doorOrders.findLast((each) => each.deviceId === deviceId);
  const input = getInput();
  const isTappedSince = input && input !== newest?.input;
  // It comes from a button of the plug-in's own, such as "Lock again" in an alarm. A stop holds without an end.
  const isApart = isTappedSince || isStop(type) || (type === 'Lock' && newest?.isToUnlock);
  return isApart ? undefined : newest;
}

/**
 * Throws when an action may open a door too late: the plug-in may have waited for something else first, such as the door's
 * state.
 */
export function checkTime(deviceId: string, type: string): void {
  const orders = doorOrders.filter((each) => each.deviceId === deviceId);
  const newest = orders.at(-1);
  if (!newest || isEnding(type)) return;
  const unlocking = orders.findLast(({ isToUnlock }) => isToUnlock);
  // What follows an order that was posted in time. Refused, it would make an open door count as a failure.
  const isNextStep =
    !type.includes('Unlock') && !isReplaced(newest) && !orders.some(({ isYetToUnlock }) => isYetToUnlock);
  if (unlocking && isOutdated(unlocking) && !isNextStep) throw new Error('The order has come too late');
  // Of several orders, any may have posted it.
  if (orders.length === 1) newest.isYetToUnlock = false;
}
