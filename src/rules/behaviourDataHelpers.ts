/*
 * Saves and reads the stored fragments of an interaction for one device. Both directions first
 * turn the device id into the id of its plug-in through the cache, then call
 * InteractionValueStore. The savers come from one factory, and the readers all go through
 * getBehaviourValue; the two condition readers share one list and differ only in when they return
 * it.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import type { BehaviourType } from './behaviourItem.ts';
import { type Fragment, type InteractionKey, InteractionValueStore } from './interactionValueStore.ts';

// Plug-ins are handed this module whole: its functions, their names and arguments are a contract with them.

const plugInNameOf = (deviceId: string): string | undefined =>
  entityCache.devicePluginByDeviceId.get(deviceId)?.plugin?.id;

type SetData = typeof InteractionValueStore.setActionData;

/**
 * The setter is called without its object, so the store's setters must work without `this`. The
 * plug-in is looked up at each save, not when the saver is made; for a device missing from the
 * cache, undefined is passed on.
 */
const saveWith =
  (setData: SetData) =>
  (deviceId: string, fragmentId: string, value: any, key: InteractionKey): void =>
    setData(deviceId, fragmentId, value, plugInNameOf(deviceId), key);

export const saveActionData = saveWith(InteractionValueStore.setActionData);
export const saveTriggerData = saveWith(InteractionValueStore.setTriggerData);
export const saveCustomTriggerData = saveWith(InteractionValueStore.setCustomTriggerData);
export const saveConditionData = saveWith(InteractionValueStore.setConditionData);

export const getBehaviourValue = (
  deviceId: string,
  ruleId: string,
  interactionId: string,
  behaviourType: BehaviourType,
): Fragment[] =>
  InteractionValueStore.getItemByRuleInteractionAndPlugInName(
    ruleId,
    interactionId,
    plugInNameOf(deviceId),
    deviceId,
    behaviourType,
  );

export const hasAdvancedSetting = (
  deviceId: string,
  ruleId: string,
  interactionId: string,
  behaviourType: BehaviourType,
): boolean => getBehaviourValue(deviceId, ruleId, interactionId, behaviourType).length > 0;

export const getAction = (deviceId: string, ruleId: string, interactionId: string): Fragment[] =>
  getBehaviourValue(deviceId, ruleId, interactionId, 'Actions');

export const getTrigger = (deviceId: string, ruleId: string, interactionId: string): Fragment[] =>
  getBehaviourValue(deviceId, ruleId, interactionId, 'Triggers');

/**
 * True for an empty list as well, which does no harm: both readers below then return an empty
 * list.
 */
const areInBetween = (conditions: readonly Fragment[]): boolean =>
  conditions.every(({ id }) => id.toLowerCase().includes('inbetween'));

/**
 * The list is never split. With the ids 'InBetween' and 'Above' not all match, so both come back
 * here and getWhileInBetweenCondition returns nothing; with 'InBetween' alone it is the other way
 * round.
 */
export function getCondition(deviceId: string, ruleId: string, interactionId: string): Fragment[] {
  const conditions = getBehaviourValue(deviceId, ruleId, interactionId, 'Conditions');
  return areInBetween(conditions) ? [] : conditions;
}

export function getWhileInBetweenCondition(
  deviceId: string,
  ruleId: string,
  interactionId: string,
): Fragment[] {
  const conditions = getBehaviourValue(deviceId, ruleId, interactionId, 'Conditions');
  return areInBetween(conditions) ? conditions : [];
}
