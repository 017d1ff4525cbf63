import { staticConfig } from '../config/staticConfig.ts';
import { assure } from '../data/domain/assure.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { callPluginForPromise, isFailedOrder } from '../data/domain/pluginCalls.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import {
  setPendingCapabilityState,
  updateCapabilityStatesForDevice,
} from '../data/homeStores/capabilityState.ts';
import { longestOpening } from '../data/homeStores/orders.ts';
import { changeCapabilityState, postPluginAction } from '../data/homeStores/stateRequests.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getCapabilityState } from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { CapabilityState } from '../records/records.ts';
import type { ActionDto } from '../records/ruleRecords.ts';
import { isQuietMoment } from '../ui/pages/quietMoment.tsx';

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
    const all = askOnce(() => Promise.all(deviceIds.map(read)));
    await Promise.race([all, delay(longestOpening).promise]);
  } catch (error) {
    log.warn('The states that a button may need could not be read', error);
  }
}

/** Of the button that a plug-in carries out right now. Most return nothing, and no request for a state is answered. */
let hearer:
  | {
      /** When its orders run out: it may open the door at which somebody has rung. */
      end: number;
      takeRequest: (state: CapabilityState | undefined, value: unknown) => void;
      hearPost: (answer: Promise<unknown>) => void;
    }
  | undefined;

/** While the function itself runs: what it orders is surely for the button. */
let isCalling = false;

const isUnasked = (): boolean => !isCalling && isQuietMoment();

/** For all requests of plug-ins. */
export function requestByPlugin(
  state: CapabilityState | undefined,
  value: unknown,
  isPostedByPlugin?: boolean,
): void {
  if (isUnasked()) return;
  if (hearer && !isPostedByPlugin) hearer.takeRequest(state, value);
  else actions.capabilityStateChangeRequested(state, value, isPostedByPlugin);
}

/** For all actions of their own. A page that comes back may begin with a question, or with the picture of a camera. */
export function postByPlugin(action: ActionDto): ReturnType<typeof postPluginAction> {
  if (action.type === 'SetState' && isUnasked()) return Promise.reject({ canceled: true });
  const answer = postPluginAction(action, hearer?.end);
  hearer?.hearPost(answer);
  return answer;
}

/**
 * Has a plug-in do what its button in a message about these devices is for. Completes once the home has taken what it
 * orders.
 */
export async function callForButton(deviceIds: string[], onAction: () => unknown): Promise<void> {
  const end = Date.now() + longestOpening;
  // Right after a start they may still be on their way. A door has no time to wait for those of the whole home.
  const areStatesKnown = areStatesHere();
  if (!areStatesKnown) await readStates(deviceIds);
  // The phone was put away meanwhile, perhaps for hours.
  if (Date.now() >= end + longestOpening) throw new Error('The order has come too late');
  const changes: Promise<void>[] = [];
  const posts: Promise<unknown>[] = [];
  let isStateMissing = false;
  const own: typeof hearer = {
    end,
    takeRequest(state, value) {
      if (!state?.capabilityId) return void (isStateMissing = true);
      const change = changeState(state, value, end);
      // It may fail while the plug-in still goes on.
      change.catch(() => {});
      changes.push(change);
    },
    hearPost: (answer) => posts.push(answer),
  };
  const call = () => {
    isCalling = true;
    try {
      // Whoever returns a promise sees to its posts.
      return onAction() ?? Promise.all(posts);
    } finally {
      isCalling = false;
    }
  };
  const endHearing = () => {
    if (hearer === own) hearer = undefined;
  };
  const { items: way } = NavigationHistoryCache;
  hearer = own;
  // What a plug-in orders later is hardly for the button, and some promises never settle.
  setTimeout(endHearing, SHORT_TIMEOUT);
  const answer = await callPluginForPromise(call).finally(endHearing);
  const answers = [answer].flat().filter((each) => each !== undefined);
  const failed = answers.find(isFailedOrder);
  if (failed) throw failed;
  // Many look first whether the state is there, and else do nothing. It may be that of another device: the alarm of a leak
  // sensor closes the valve.
  const isInVain = isStateMissing || (!areStatesKnown && NavigationHistoryCache.items === way);
  const hasOrdered = [answers, changes, posts].some(({ length }) => length > 0);
  if (isInVain && !hasOrdered) throw new Error('The state to change is missing');
  await Promise.all(changes);
}
