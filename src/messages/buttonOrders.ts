// What the buttons of messages order. A message comes back if the home has not taken it: nobody must believe that a siren is
// silenced, or the water closed, when it isn't. Plug-ins don't tell: most return nothing, and no request for a state is
// answered. So what they order for a button is heard on its way (`tiles/pluginOrders.ts`).
import { pull } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { assure } from '../data/domain/assure.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { callPluginForPromise, isFailedOrder } from '../data/domain/pluginCalls.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import {
  getCapabilityStatesArrayWithIdByName,
  getStatesForDevice,
  setPendingCapabilityState,
  updateCapabilityStatesForDevice,
} from '../data/homeStores/capabilityState.ts';
import { longestOpening } from '../data/homeStores/orders.ts';
import { changeCapabilityState } from '../data/homeStores/sendOrder.ts';
import { getInput } from '../data/homeStores/taps.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getCapabilityState } from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { log } from '../log/log.ts';
import type { CapabilityState } from '../records/records.ts';

const { SHORT_TIMEOUT } = staticConfig.generalStatic;

/** Completes once the home has taken the command, which it has to do before `end`. */
async function changeState(state: CapabilityState, value: unknown, end: number): Promise<void> {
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

/** Right after a start they may still be on their way. Waits no longer than a door may. */
async function readStates(deviceIds: string[]): Promise<void> {
  const read = (id: string) => updateCapabilityStatesForDevice(entityCache.devices.get(id));
  try {
    await Promise.race([askOnce(() => Promise.all(deviceIds.map(read))), delay(longestOpening).promise]);
  } catch (error) {
    log.warn('The states that a button may need could not be read', error);
  }
}

/** For a button that names the state itself. It is that of a `meant` capability, if one has it. */
export async function switchDevice(
  deviceId: string,
  name: string,
  value: unknown,
  meant: string[],
): Promise<void> {
  // It may be the door at which somebody has rung.
  const end = Date.now() + longestOpening;
  const find = () => {
    const states = getCapabilityStatesArrayWithIdByName(deviceId, name);
    return states.find(({ capabilityId }) => meant.includes(capabilityId!)) ?? states[0];
  };
  if (!find()) await readStates([deviceId]);
  const state = find();
  if (!state) throw new Error(`The device has no ${name}`);
  if (Date.now() >= end) throw new Error('The order has come too late');
  await changeState(state, value, end);
}

/** Hears what a plug-in orders for a button. */
export interface Hearer {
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

export const isButtonCalling = (): boolean => caller !== undefined;

/** Of the plug-ins that go on after that. */
const busy: Hearer[] = [];

/** A later order is for the message about its device. That for another device may be, too, unless it comes from another tap. */
export function getHearers(deviceId: string): Hearer[] {
  if (caller) return [caller];
  const concerned = busy.filter(({ deviceIds }) => deviceIds.includes(deviceId));
  const now = getInput();
  return concerned.length ? concerned : busy.filter(({ input }) => !now || now === input);
}

function hear(hearers: Hearer[], order: Promise<unknown>): void {
  for (const hearer of hearers) {
    hearer.orders.push(order);
    hearer.hasOrdered = true;
    // It may fail while the plug-in still goes on.
    order.catch(() => {});
  }
}

export function noteVainTry(hearers: Hearer[]): void {
  for (const hearer of hearers) hearer.hasTriedInVain = true;
}

/** Changes a state as a tile does, but so that the buttons learn what becomes of it. */
export function requestForButton(
  hearers: Hearer[],
  state: CapabilityState | undefined,
  value: unknown,
): void {
  if (state?.capabilityId) return hear(hearers, changeState(state, value, hearers[0]!.end));
  // The device has none like this.
  if (state || areStatesHere()) return noteVainTry(hearers);
  // It may be for the valve, after one for the siren was taken.
  return hear(hearers, Promise.reject(new Error('The state to change is not known yet')));
}

/** To an action of the plug-in's own. */
export function hearAnswer(hearers: Hearer[], answer: Promise<unknown>): void {
  hear(hearers, answer);
  for (const { orders } of hearers) {
    // Whoever waits for the answer sees to it.
    const drop = () => pull(orders, [answer]);
    answer.then(drop, drop);
  }
}

/** For what plug-ins look up about the states of a device: many change nothing if there are none. */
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
  // A door has no time to wait for those of the whole home.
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
