import { staticConfig } from '../../config/staticConfig.ts';
import type { CapabilityState } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { postStateRequest } from '../domain/actionRecords.ts';
import { getCapability } from '../domain/capabilityHelpers.ts';
import { getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { systemActions } from '../stores/actionSets.ts';
import { failureOf } from '../transport/failureOf.ts';
import { postAction } from '../transport/homeOperations.ts';
import { delay } from '../transport/promiseUtils.ts';
import { checkTime, getActedDeviceId, getDoorOrder, noteAnswer } from './doorOrders.ts';
import {
  getOrderedDeviceId,
  isEnding,
  isOutdated,
  isQuestion,
  isReplaced,
  isStop,
  longestOpening,
  noteImpulse,
  noteOrder,
  type Order,
  replaces,
} from './orders.ts';
import { getCurrentTap, isTapped } from './taps.ts';

function orderOf({ type, target }: ActionDto, end: number, property?: string): Order {
  const capabilityId = getIdFromLinkPath(target);
  const deviceId = property ? getOrderedDeviceId(capabilityId) : getActedDeviceId(capabilityId);
  checkTime(deviceId, type);
  const door = getDoorOrder(deviceId, type);
  return noteOrder({
    tap: door?.tap ?? getCurrentTap(),
    deviceId,
    capabilityId,
    property,
    isForDevice: isEnding(type) || door?.isToUnlock === false,
    end: door?.end ?? end,
    isForPicture: !property && !door && !isTapped() && getCapability(capabilityId)?.type === 'CameraActuator',
  });
}

/** The phone may have lain in a pocket since, and somebody else may have come. */
const isLate = (sentAt: number): boolean => Date.now() - sentAt >= staticConfig.generalStatic.LONG_TIMEOUT;

/** On their way to the home. */
const unanswered = new Map<Order, Promise<unknown>>();

async function sendOnce(order: Order, action: ActionDto) {
  const answer = postAction(action, { isOutdated: () => isOutdated(order) });
  unanswered.set(order, answer);
  noteAnswer(order, answer);
  try {
    return await answer;
  } catch (error) {
    if (failureOf(error) !== 'unheard' && !isReplaced(order)) {
      systemActions.orderMissed(order.capabilityId, order.property);
    }
    throw error;
  } finally {
    unanswered.delete(order);
  }
}

/** A motor must not run on because an answer got lost. Each try is a stop of its own: the run may have begun since the last. */
async function sendStop(order: Order, action: ActionDto) {
  const sentAt = Date.now();
  const stop = () => sendOnce(order, { ...action, id: newId() });
  for (const wait of [0, 1000, 3000]) {
    try {
      return await stop();
    } catch (error) {
      if (failureOf(error) !== 'unheard') throw error;
      await delay(wait).promise;
      if (isLate(sentAt) || isOutdated(order)) throw error;
    }
  }
  return stop();
}

/**
 * Over a poor line, a run may reach the home after its stop, which has found nothing to end, "Unlock" after "Lock", and "on"
 * after "off": the last word is sent once more then. Not an action of a plug-in's own: it may do its work twice.
 */
async function send(order: Order, action: ActionDto) {
  const sentAt = Date.now();
  const isSafeTwice = order.isForDevice || order.property;
  const earlier = isSafeTwice ? [...unanswered].filter(([older]) => replaces(order, older)) : [];
  const sendAgain = async (answer: Promise<unknown>) => {
    const isMissed = await answer.then(
      () => false,
      (error) => failureOf(error) !== 'unheard',
    );
    if (!isMissed && !isLate(sentAt) && !isOutdated(order)) await sendOnce(order, { ...action, id: newId() });
  };
  try {
    return await (isStop(action.type) ? sendStop : sendOnce)(order, action);
  } finally {
    for (const [older, answer] of earlier) if (unanswered.has(older)) sendAgain(answer).catch(() => {});
  }
}

/** Rejects, never throws: without a central unit there is nothing to send to. */
export async function changeCapabilityState(state: CapabilityState, value: unknown, end = Infinity) {
  const name = getPropertyStateName(state.stateEntity)!;
  const action = postStateRequest(state.capabilityId!, name, value);
  return send(orderOf(action, end, name), action);
}

/** Posts an action of a plug-in's own. Nobody knows what it opens. */
export async function postPluginAction(action: ActionDto, end = Date.now() + longestOpening) {
  noteImpulse(action);
  const { type, target } = action;
  if (isQuestion(type)) {
    // Asked on the way to opening a door, it ends with that order: whoever stands there learns soon that the door stays shut.
    const door = getDoorOrder(getActedDeviceId(getIdFromLinkPath(target)), type);
    return postAction(action, { isOutdated: () => door !== undefined && isOutdated(door) });
  }
  return send(orderOf(action, isEnding(type) ? Infinity : end), action);
}
