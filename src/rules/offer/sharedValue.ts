import { isEmptyObject, isEqual, mapKeys, memoize, pick } from 'es-toolkit';
import { getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { BehaviourItem, DeviceValues } from '../model/behaviourItem.ts';
import { isPerChild } from '../model/chosenValues.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { getStateName } from './interactionPluginData.ts';

export const renameValue = (
  values: DeviceValues,
  from: string | undefined,
  to: string | undefined,
): DeviceValues => mapKeys(values, (_value, name) => (name === from && to) || name);

/** The editors of advanced settings begin anew. One that adds a condition to a trigger only knows what stands here. */
export const withoutSettings = (
  { advancedSettings }: BehaviourItem,
  values: DeviceValues,
  stateName = '',
): DeviceValues =>
  advancedSettings.some(({ jsControl, isCondition }) => jsControl && !isCondition)
    ? pick(values, [stateName])
    : values;

/**
 * The value that the interaction's devices share, for a further one: each kind may have its own name for it. Where none of
 * them has a value yet, that of the devices from before. Nothing where they differ.
 */
export function getSharedValue(
  interaction: ScenarioInteraction,
  before: BehaviourItem,
): ((deviceUid: string) => DeviceValues) | undefined {
  const { dataValue } = before;
  const present = pick(
    dataValue,
    interaction.devices.map(({ id }) => id),
  );
  const counting = isEmptyObject(present) ? dataValue : present;
  const stateNameOf = memoize((deviceUid: string) => getStateName(interaction, deviceUid));
  const [first, ...others] = Object.entries(counting).map(([deviceId, values]) => {
    const device = entityCache.devices.get(deviceId);
    return { values, stateName: device && stateNameOf(getDeviceUid(device)) };
  });
  if (!first || 'buttonValues' in dataValue || Object.values(first.values).some(isPerChild)) return undefined;
  const isShared = others.every(({ values, stateName }) =>
    isEqual(renameValue(values, stateName, first.stateName), first.values),
  );
  if (!isShared) return undefined;
  const kept = withoutSettings(before, first.values, first.stateName);
  return (deviceUid) => renameValue(kept, first.stateName, stateNameOf(deviceUid));
}
