// What the home has missed is sent again, for up to a minute. By then somebody may have ordered something else, or has left the
// gate at which they stood. So each order is noted here, and is repeated only while it holds:
// - A later tap takes its place (`replaces`). What one tap orders belongs together.
// - It runs out soon if it may open a door (`longestOpening`).
import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { getDeviceByCapabilityId } from '../domain/deviceHelpers.ts';
import { noteOrdering } from './taps.ts';

export interface Order {
  /** The same for all that one tap orders. */
  tap: object;
  deviceId: string;
  capabilityId: string;
  /** Missing for an action: it may change any state of the capability. */
  property?: string;
  /** Meant for all capabilities: a blind that was stopped must not go on tilting. */
  isForDevice?: boolean;
  /** When it runs out. */
  end: number;
  /** Nobody has tapped: a camera's page begins the live picture as it comes, and ends it as it goes. */
  isForPicture?: boolean;
}

/** Whoever has tapped "Unlock" or "Open" is through soon, and shuts the door behind them: it must not open once more. */
export const longestOpening = 5000;

export function replaces(newer: Order, older: Order): boolean {
  if (newer.deviceId !== older.deviceId || (newer.isForPicture && !older.isForPicture)) return false;
  if (newer.capabilityId !== older.capabilityId && !newer.isForDevice) return false;
  return newer.property && older.property ? newer.property === older.property : newer.tap !== older.tap;
}

/** The orders that nothing has replaced. */
let standing: Order[] = [];

export function noteOrder<O extends Order>(order: O): O {
  noteOrdering();
  standing = [...standing.filter((older) => !replaces(order, older)), order];
  return order;
}

/** To be called when a plug-in changes a state by itself: what was requested of this one before is not repeated. */
export function noteChangeByPlugin({ capabilityId, stateEntity }: CapabilityState): void {
  const property = getPropertyStateName(stateEntity);
  standing = standing.filter((older) => older.capabilityId !== capabilityId || older.property !== property);
}

export const isReplaced = (order: Order): boolean => !standing.includes(order);
export const isOutdated = (order: Order): boolean => isReplaced(order) || Date.now() >= order.end;

/** What a plug-in drives right now, while its function for that runs. */
let driven: { deviceId: string; isStopping: boolean } | undefined;

/**
 * Has a plug-in run or stop a motor. What it orders at once is for that device, also if it tells the bridge that serves it,
 * and a stop is one whatever it calls that.
 */
export function callToDrive<R>(deviceId: string, isStopping: boolean, call: () => R): R {
  driven = { deviceId, isStopping };
  try {
    return call();
  } finally {
    driven = undefined;
  }
}

/** The action that has set each motor going last, by its device. */
const startedBy = new Map<string, string>();

/**
 * To be called first for each action of a plug-in's own. Many a gate is stopped by the impulse that has set it going: sent
 * again, or late, that would set it going once more. So it doesn't count as a stop.
 */
export function noteImpulse({ type, target, params }: ActionDto): void {
  if (!driven) return;
  const action = JSON.stringify([type, target, params]);
  if (!driven.isStopping) startedBy.set(driven.deviceId, action);
  else if (startedBy.get(driven.deviceId) === action) driven.isStopping = false;
}

/** A plug-in may be handed the contact of a door, and look up the bolt itself: both are of one device. */
export const getOrderedDeviceId = (capabilityId: string): string =>
  driven?.deviceId ?? getDeviceByCapabilityId(capabilityId)?.id ?? capabilityId;

// Plug-ins name their actions themselves, but for these.

/** It changes nothing: "GetPinLockState". A live picture may be renewed each second, also while a door is opened. */
export const isQuestion = (type: string): boolean => type.startsWith('Get') || type === 'TakeSnapshot';
export const isStop = (type: string): boolean => driven?.isStopping || type.startsWith('Stop');
/** It ends what the device does, and never comes too late. */
export const isEnding = (type: string): boolean => type === 'Lock' || isStop(type);
