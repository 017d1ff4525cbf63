// The gate for all that plug-ins order: by what the app hands to their parts on a tile or the page of a device
// (`requestStateChange`), by the shared function to change a state (`requestByPlugin`), and by actions of their own
// (`postByPlugin`). Behind it `data/homeStores/sendOrder.ts` sends the order, and sends it again while it holds.
import { mapValues } from 'es-toolkit';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { isAlreadySo } from '../data/homeStores/capabilityState.ts';
import { getOrderedDeviceId, isQuestion } from '../data/homeStores/orders.ts';
import { postPluginAction } from '../data/homeStores/sendOrder.ts';
import { isTapped } from '../data/homeStores/taps.ts';
import { actions } from '../data/stores/actionSets.ts';
import {
  getHearers,
  hearAnswer,
  type Hearer,
  isButtonCalling,
  noteVainTry,
  requestForButton,
} from '../messages/buttonOrders.ts';
import type { StateChange } from '../records/componentProps.ts';
import type { CapabilityState } from '../records/records.ts';
import type { ActionDto } from '../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { isEcho } from '../ui/fields/echo.ts';
import { noteAction } from '../ui/pages/pageUse.ts';
import { isQuietMoment } from '../ui/pages/quietMoment.tsx';
import { getKnownState } from './deviceStateFollower.ts';

/**
 * Whether nobody gives this order: plug-ins make orders of all that their fields report, also by themselves.
 * - A part that begins reports old states. A lamp that somebody has switched on meanwhile would go off again.
 * - A field reports what it is given to show. Where somebody turns a dial by hand, or types on another phone, each step would
 *   go back to the device, without end.
 */
const isGivenByNobody = (capabilityId = '', states: Record<string, unknown>): boolean =>
  (isQuietMoment() && !isButtonCalling()) || (isEcho() && isAlreadySo(capabilityId, states));

/** The buttons of messages that an order may come from. What a field reports by itself comes from none. */
const hearersOf = (capabilityId = ''): Hearer[] =>
  isEcho() ? [] : getHearers(getOrderedDeviceId(capabilityId));

export function requestStateChange(deviceId: string, change: StateChange): void {
  const { name, value, capabilityType, capabilityId } = change;
  const state = getKnownState(deviceId, name, capabilityType, capabilityId);
  if (!state || isGivenByNobody(state.capabilityId, { [name]: value })) return;
  actions.capabilityStateChangeRequested(state, value);
}

export function requestByPlugin(
  state: CapabilityState | undefined,
  value: unknown,
  isPostedByPlugin?: boolean,
): void {
  const name = getPropertyStateName(state?.stateEntity) ?? '';
  const hearers = hearersOf(state?.capabilityId);
  if (isGivenByNobody(state?.capabilityId, { [name]: value })) return noteVainTry(hearers);
  if (hearers.length && !isPostedByPlugin) return requestForButton(hearers, state, value);
  actions.capabilityStateChangeRequested(state, value, isPostedByPlugin);
}

/** A page that comes back may begin with a question, or with the picture of a camera: only what sets a state is held back. */
export function postByPlugin(action: ActionDto): ReturnType<typeof postPluginAction> {
  const { type, target, params = {} } = action;
  const capabilityId = getIdFromLinkPath(target);
  const hearers = hearersOf(capabilityId);
  const states = mapValues(params, ({ value }) => value);
  if (type === 'SetState' && isGivenByNobody(capabilityId, states)) {
    noteVainTry(hearers);
    return Promise.reject({ canceled: true });
  }
  if (type !== 'SetState' && !isQuestion(type) && isTapped()) noteAction();
  const answer = postPluginAction(action, hearers[0]?.end);
  // The page of a doorbell may renew its picture while a plug-in still opens the door for a button.
  if (!isQuestion(type) || isButtonCalling()) hearAnswer(hearers, answer);
  return answer;
}
