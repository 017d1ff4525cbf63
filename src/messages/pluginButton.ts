import { mapValues, pull } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { assure } from '../data/domain/assure.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { callPluginForPromise, isFailedOrder } from '../data/domain/pluginCalls.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import {
  getStatesForDevice,
  isAlreadySo,
  setPendingCapabilityState,
  updateCapabilityStatesForDevice,
} from '../data/homeStores/capabilityState.ts';
import { getInput, getOrderedDeviceId, longestOpening } from '../data/homeStores/orders.ts';
import { changeCapabilityState, postPluginAction } from '../data/homeStores/stateRequests.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getCapabilityState } from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { log } from '../log/log.ts';
import type { CapabilityState } from '../records/records.ts';
import type { ActionDto } from '../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { isEcho, isQuietMoment } from '../ui/pages/quietMoment.tsx';

const { SHORT_TIMEOUT } = staticConfig.generalStatic;

/** Completes once the home has taken the command, which it has to do before `end`. */
export async function changeState(state: CapabilityState, value: unknown, end: number): Promise<void> {
  const capabilityId = state.capabilityId!;
  const name = getPropertyStateName(state.stateEntity)!;
  setPendingCapabilityState(state, value);
  actions.refreshCapabilityStates(capabilityId);
  await assure({
    send: () => changeCapabilityState(state, value, end),
    read: () => getCapabilityState(capabilityId),
    isIn: (stored) => stored?.[name]?.value === value,
  });
}

const areStatesHere = (): boolean =>
  getStore('application').state.statesLoaded && !isUnread('capabilityStates');

/** Waits no longer than a door may. */
export async function readStates(deviceIds: string[]): Promise<void> {
  const read = (id: string) => updateCapabilityStatesForDevice(entityCache.devices.get(id));
  try {
    await Promise.race([askOnce(() => Promise.all(deviceIds.map(read))), delay(longestOpening).promise]);
  } catch (error) {
    log.warn('The states that a button may need could not be read', error);
  }
}

/** Hears what a plug-in orders for a button: most return nothing, and no request for a state is answered. */
interface Hearer {
  /** Of the message. */
  deviceIds: string[];
  /** The tap on the button. */
  input?: Event;
  /** When the orders run out: one may open the door at which somebody has rung. */
  end: number;
  /** What the home has to take. */
  orders: Promise<unknown>[];
  hasOrdered?: boolean;
  /** It may have wanted to change a state that it could not. */
  hasTriedInVain?: boolean;
}

/** While the function itself runs: what it orders is surely for the button. */
let caller: Hearer | undefined;

/** Of the plug-ins that go on after that. */
const busy: Hearer[] = [];

/** A later order is for the message about its device. That for another device may be, too, unless it comes from another tap. */
function getHearers(deviceId: string): Hearer[] {
  if (caller) return [caller];
  const concerned = busy.filter(({ deviceIds }) => deviceIds.includes(deviceId));
  const now = getInput();
  return concerned.length ? concerned : busy.filter(({ input }) => !now || now === input);
}

function hear(hearers: Hearer[], order: Promise<unknown>): void {
  for (const hearer of hearers) {
    hearer.orders.push(order);
    hearer.hasOrdered = true;
  }
  // It may fail while the plug-in still goes on.
  order.catch(() => {});
}

function noteVainTry(hearers: Hearer[]): void {
  for (const hearer of hearers) hearer.hasTriedInVain = true;
}

const isUnasked = (): boolean => !caller && isQuietMoment();

/**
 * Of what a field echoes plug-ins make orders, too. Where somebody turns a dial by hand, or types on another phone, each step
 * that was shown would go back to the device, without end.
 */
export const isEchoOfHome = (capabilityId = '', states: Record<string, unknown>): boolean =>
  isEcho() && isAlreadySo(capabilityId, states);

/** For all requests of plug-ins. */
export function requestByPlugin(
  state: CapabilityState | undefined,
  value: unknown,
  isPostedByPlugin?: boolean,
): void {
  const name = getPropertyStateName(state?.stateEntity) ?? '';
  if (isEchoOfHome(state?.capabilityId, { [name]: value })) return;
  const hearers = getHearers(getOrderedDeviceId(state?.capabilityId ?? ''));
  if (isUnasked()) return noteVainTry(hearers);
  if (!hearers.length || isPostedByPlugin) {
    return actions.capabilityStateChangeRequested(state, value, isPostedByPlugin);
  }
  if (state?.capabilityId) return hear(hearers, changeState(state, value, hearers[0]!.end));
  if (state || areStatesHere()) return noteVainTry(hearers);
  // It may be for the valve, after one for the siren was taken.
  return hear(hearers, Promise.reject(new Error('The state to change is not known yet')));
}

/** For all actions of their own. A page that comes back may begin with a question, or with the picture of a camera. */
export function postByPlugin(action: ActionDto): ReturnType<typeof postPluginAction> {
  const { type, target, params = {} } = action;
  const capabilityId = getIdFromLinkPath(target);
  const isSetting = type === 'SetState';
  const states = mapValues(params, ({ value }) => value);
  if (isSetting && isEchoOfHome(capabilityId, states)) return Promise.reject({ canceled: true });
  const hearers = getHearers(getOrderedDeviceId(capabilityId));
  if (isSetting && isUnasked()) {
    noteVainTry(hearers);
    return Promise.reject({ canceled: true });
  }
  const answer = postPluginAction(action, hearers[0]?.end);
  if (!hearers.length) return answer;
  hear(hearers, answer);
  // Whoever waits for the answer sees to it.
  const drop = () => hearers.forEach(({ orders }) => pull(orders, [answer]));
  answer.then(drop, drop);
  return answer;
}

/** For what they look up about the states of a device: many change nothing if there are none. */
export const lookUpByPlugin =
  <A extends unknown[], R>(lookUp: (deviceId: string, ...more: A) => R) =>
  (deviceId: string, ...more: A): R => {
    if (!areStatesHere() && !getStatesForDevice(deviceId).length) noteVainTry(getHearers(deviceId));
    return lookUp(deviceId, ...more);
  };

async function callAndHear(onAction: () => unknown, hearer: Hearer): Promise<unknown> {
  let answer: unknown;
  caller = hearer;
  try {
    answer = onAction();
  } finally {
    caller = undefined;
  }
  if (answer === undefined) return Promise.all(hearer.orders);
  busy.push(hearer);
  const endHearing = () => void pull(busy, [hearer]);
  // Some promises never settle.
  setTimeout(endHearing, SHORT_TIMEOUT);
  return Promise.resolve(answer).finally(endHearing);
}

/**
 * Has a plug-in do what its button in a message about these devices is for. Completes once the home has taken what it
 * orders.
 */
export async function callForButton(deviceIds: string[], onAction: () => unknown): Promise<void> {
  const end = Date.now() + longestOpening;
  const hearer: Hearer = { deviceIds, input: getInput(), end, orders: [] };
  // Right after a start they may still be on their way. A door has no time to wait for those of the whole home.
  if (!areStatesHere()) await readStates(deviceIds);
  // The phone was put away meanwhile, perhaps for hours.
  if (Date.now() >= end + longestOpening) throw new Error('The order has come too late');
  const answer = await callPluginForPromise(() => callAndHear(onAction, hearer));
  const answers = [answer, await Promise.all(hearer.orders)].flat();
  const failed = answers.find(isFailedOrder);
  if (failed) throw failed;
  const isIdle = !hearer.hasOrdered && answers.every((each) => each === undefined);
  if (hearer.hasTriedInVain && isIdle) throw new Error('There was no state to change');
}
