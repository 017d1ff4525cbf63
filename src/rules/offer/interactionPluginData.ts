/*
 * Collects what plug-in code has stored for the advanced settings of an interaction, in the shape
 * that the value page shows. For each device line with such settings it fetches the stored
 * fragments, picks the one that belongs to the setting, if need be by a suffix of the capability,
 * and reduces it to plain values by name. Actions keep their values as parameters, triggers and
 * conditions as properties, so the behaviour type decides how a fragment is read.
 */
import { mapValues, omit } from 'es-toolkit';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getBehaviourValue } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import type { Fragment } from '../model/interactionValueStore.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioGroupedDevicesBySettingTypeModel } from '../model/scenarioModelBuilders.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import { getBehaviourModel } from './behaviourModel.ts';
import { ScenarioCapabilityList } from './scenarioCapabilityList.ts';
import { getScenarioWhenCapabilityByIdAndDeviceId } from './whenCapabilityHelpers.ts';

type DeviceLine = Pick<
  ScenarioGroupedDevicesBySettingTypeModel,
  'deviceId' | 'deviceUId' | 'behaviourId' | 'stateName' | 'advancedSettings'
>;

/** Device id → behaviour id → id of the advanced setting → its values by name. */
export type PluginData = Record<string, Record<string, Record<string, Record<string, unknown>>>>;

export const BehaviourFactory = {
  /** Over the interaction's own item, not a copy. */
  fromInteraction: ({ behaviour }: ScenarioInteraction): BehaviourItem =>
    new BehaviourItem(behaviour?.item, behaviour?.behaviourType ?? BehaviourItem.TRIGGERS),
};

export function getCapabilityByInteractionConditionAndDeviceUid(
  { scenarioCapabilityType, capability }: ScenarioInteraction,
  deviceUid: string,
): CapabilityModel | undefined {
  const found = ScenarioCapabilityList.getAllAvailableByCapabilityClass(
    scenarioCapabilityType,
    capability?.nameId,
    deviceUid,
  );
  // If several capabilities of the class are available for this kind of device, the first one
  // counts.
  return found[0]?.scenarioModel;
}

/** What this kind of device calls the value of the interaction's behaviour. */
export function getStateName(
  { capability, behaviour }: ScenarioInteraction,
  deviceUid: string,
): string | undefined {
  // Each action can name its own state, so the behaviour id is needed there. For triggers and
  // conditions the name belongs to the capability.
  return behaviour?.behaviourType === 'Actions'
    ? getBehaviourModel(deviceUid, behaviour.item?.id, 'Actions')?.stateName
    : getScenarioWhenCapabilityByIdAndDeviceId(capability?.nameId, deviceUid)?.stateName;
}

/** A setting for one of a capability's suffixes has a part of its own. */
function partOf(
  fragments: readonly Fragment[],
  behaviourId: string,
  settingId: string,
  suffixes: readonly string[],
): Fragment | undefined {
  const find = (id: string) => fragments.find((fragment) => fragment.id === id);
  // Both must hold: the setting's id contains the suffix, and a part with that suffix is stored.
  // For behaviour `On` and setting `FadeTop` that is `OnTop`; if it is missing, the plain `On` is
  // read.
  const suffix = suffixes.find((each) => settingId.includes(each) && find(behaviourId + each));
  return find(behaviourId + (suffix ?? ''));
}

function valuesOf(
  part: Fragment | undefined,
  isAction: boolean,
  mainParameter = '',
): Record<string, unknown> {
  if (!part) return {};
  if (isAction) {
    const { params = {} }: ActionDto = part.value;
    // The main parameter is the behaviour's own value, not one of an advanced setting. With
    // `level` as the main one, constants for `level` 50 and `seconds` 0 become `{ seconds: 0 }`.
    return mapValues(omit(params, [mainParameter]), ({ value }) => value);
  }
  // Copied so that changes on the page do not reach the stored part. A part that is not custom
  // gives no values.
  return part.isCustom ? deepCopy(part.value.properties ?? {}) : {};
}

/** What plug-in code has stored for the advanced settings of an interaction, for the page that shows them. */
export function getPluginDataForInteractionDevices(
  interaction: ScenarioInteraction,
  devices: readonly DeviceLine[],
): PluginData {
  const { behaviourType } = BehaviourFactory.fromInteraction(interaction);
  const data: PluginData = {};
  for (const { deviceId, deviceUId, behaviourId, stateName, advancedSettings } of devices) {
    // Skipped before any level of the result is made, so a device without advanced settings has no
    // key in it.
    if (!advancedSettings.length) continue;
    const capability = getCapabilityByInteractionConditionAndDeviceUid(interaction, deviceUId);
    const fragments = getBehaviourValue(deviceId, interaction.ruleId, interaction.id, behaviourType);
    for (const { id } of advancedSettings) {
      const part = partOf(fragments, behaviourId, id, capability?.stateSuffix ?? []);
      const values = valuesOf(part, behaviourType === 'Actions', stateName ?? capability?.action);
      // Levels are created on demand, so several lines of one device come together under its id. A
      // setting without a stored part still gets an empty object.
      ((data[deviceId] ??= {})[behaviourId] ??= {})[id] = values;
    }
  }
  return data;
}
