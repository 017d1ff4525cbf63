/*
 * Files the rule fragments that plug-ins make in InteractionValueStore, and reads them back under
 * the id of the plug-in that serves the device. That id is looked up in entityCache on every save
 * and read, so callers pass only the device id. The text for a behaviour's value is made from the
 * same fragments, by the plug-in if it has a function for it.
 */
import { callPlugin } from '../../data/domain/pluginCalls.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getSupportedDeviceForPlugin } from '../../plugins/supportedDeviceHelpers.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { Wording } from '../../records/wording.ts';
import type { DeviceValues } from './behaviourItem.ts';
import { type Fragment, type InteractionKey, InteractionValueStore } from './interactionValueStore.ts';

// Plug-ins are handed this module whole: its functions, their names and arguments are a contract with them.

const plugInNameOf = (deviceId: string): string | undefined =>
  entityCache.devicePluginByDeviceId.get(deviceId)?.plugin?.id;

type SetData = typeof InteractionValueStore.setActionData;

/**
 * The setter is taken from the store once, when the module loads, and called without its object,
 * so it must not rely on "this". The plug-in id is undefined for a device that has no entry in the
 * cache.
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

/**
 * Counts every fragment, so a condition that getCondition holds back as "in between" still makes
 * this true.
 */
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
 * Ignores case and is true for an empty list. One id without "inbetween" makes it false for the
 * whole list, so the two getters below never split a list: one returns all of it, the other
 * nothing.
 */
const areInBetween = (conditions: readonly Fragment[]): boolean =>
  conditions.every(({ id }) => id.toLowerCase().includes('inbetween'));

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

/**
 * A single key besides "value" wins: { value: true, level: 40 } gives "40". With none or several,
 * "value" itself counts: { value: 0 } gives "0", and { min: 1, max: 5 } gives an empty text.
 */
function plainText(values: DeviceValues): string {
  const others = Object.keys(values).filter((name) => name !== 'value');
  // "Is off" has said it already; 0 is a value.
  const value = others.length === 1 ? values[others[0]!] : values.value === false ? '' : values.value;
  return String(value ?? '');
}

/** How the editor shows the value of a behaviour. Most plug-ins say it themselves. */
export function generateValueFunction(
  deviceUid: string,
  capabilityClass: string | undefined,
  behaviourType: BehaviourType,
  behaviourId: string | undefined,
  wording: Wording | undefined,
  dataValue: DeviceValues,
  context: InteractionKey & { deviceId: string },
): string {
  const { deviceId, ruleId, interactionId } = context;
  // Two ids are at work: deviceUid finds the declaration, the context's deviceId finds the
  // fragments.
  const supportedDevice = getSupportedDeviceForPlugin(deviceUid);
  if (!supportedDevice?.ScenarioJsValueFunction) return plainText(dataValue);
  const fragments = getBehaviourValue(deviceId, ruleId, interactionId, behaviourType);
  const text = callPlugin(() =>
    supportedDevice.ScenarioJsValueFunction?.(
      capabilityClass,
      behaviourType,
      behaviourId,
      wording,
      dataValue,
      context,
      fragments,
    ),
  );
  // When the plug-in's function yields nothing, the text stays empty; plainText serves only
  // plug-ins without such a function.
  return text ?? '';
}
