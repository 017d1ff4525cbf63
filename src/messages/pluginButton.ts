import { assure } from '../data/domain/assure.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { callPluginForPromise, isFailedOrder } from '../data/domain/pluginCalls.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import {
  setPendingCapabilityState,
  updateCapabilityStatesForDevice,
} from '../data/homeStores/capabilityState.ts';
import { longestOpening } from '../data/homeStores/orders.ts';
import { changeCapabilityState } from '../data/homeStores/stateRequests.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getCapabilityState } from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { CapabilityState } from '../records/records.ts';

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

/** Tells whether it has not failed. */
async function readStates(deviceIds: string[]): Promise<boolean> {
  const read = (id: string) => updateCapabilityStatesForDevice(entityCache.devices.get(id));
  try {
    const all = askOnce(() => Promise.all(deviceIds.map(read)));
    await Promise.race([all, delay(longestOpening).promise]);
    return true;
  } catch (error) {
    log.warn('The states that a button may need could not be read', error);
    return false;
  }
}

type Request = (state: CapabilityState | undefined, value: unknown) => void;

/** Of the button that a plug-in carries out right now. */
let takeRequest: Request | undefined;

/** Plug-ins get no answer to this. So a button of a message has to hear of it here. */
export function requestByPlugin(
  state: CapabilityState | undefined,
  value: unknown,
  isPostedByPlugin?: boolean,
): void {
  if (takeRequest && !isPostedByPlugin) takeRequest(state, value);
  else actions.capabilityStateChangeRequested(state, value, isPostedByPlugin);
}

/**
 * Has a plug-in do what its button in a message about these devices is for. Completes once the home has taken what it
 * orders: by the promise that it returns, or by states.
 */
export async function callForButton(deviceIds: string[], onAction: () => unknown): Promise<void> {
  // Right after a start they may still be on their way.
  const areStatesKnown = areStatesHere() || (await readStates(deviceIds));
  const orders: Promise<void>[] = [];
  let isStateMissing = false;
  const take: Request = (state, value) => {
    if (!state?.capabilityId) return void (isStateMissing = true);
    // It may be the door at which somebody has rung.
    const order = changeState(state, value, Date.now() + longestOpening);
    // It may fail while the plug-in still goes on.
    order.catch(() => {});
    orders.push(order);
  };
  const { items: way } = NavigationHistoryCache;
  takeRequest = take;
  const answer = await callPluginForPromise(onAction).finally(() => {
    if (takeRequest === take) takeRequest = undefined;
  });
  if (isFailedOrder(answer)) throw answer;
  // Many look first whether the state is there, and else do nothing.
  const hasDoneNothing = !areStatesKnown && answer === undefined && NavigationHistoryCache.items === way;
  if (!orders.length && (isStateMissing || hasDoneNothing)) throw new Error('The state to change is missing');
  await Promise.all(orders);
}
