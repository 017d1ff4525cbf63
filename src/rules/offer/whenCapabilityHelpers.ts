/*
 * Finds the capabilities for the "when" side of rules, as models, and tells whether a device has
 * buttons. Lists and lookups by capability class rely on ScenarioCapabilityList, which is asked
 * for what is available. The lookup by a behaviour's id and the question about buttons read the
 * plug-in data directly.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getScenarioPlugInsData } from '../../plugins/pluginLookup.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioModelFactory } from '../model/scenarioModelFactory.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import { isOfCapabilityType } from './scenarioBehaviourHelpers.ts';
import { ScenarioCapabilityList } from './scenarioCapabilityList.ts';
import { ScenarioPlugin } from './scenarioPlugin.ts';

/** What rules can ask in this home. */
export function getSupportedDevicesScenarioWhenCapabilities(includeHidden = false): CapabilityModel[] {
  // Either way only available conditions are listed; includeHidden merely adds the hidden ones
  // among them.
  const conditions = includeHidden
    ? ScenarioCapabilityList.allAvailableConditions
    : ScenarioCapabilityList.availableConditions;
  return ScenarioCapabilityList.group(conditions).map(({ capabilityModel }) => capabilityModel!);
}

/**
 * The lines of the value page depend on this, too: a stateSuffix in the model found here keeps a
 * kind of device from sharing a setting.
 */
export function getScenarioWhenCapabilityByIdAndDeviceId(
  capabilityClass: string | undefined,
  deviceUid: string,
): CapabilityModel | undefined {
  const { CONDITION } = ScenarioCapabilityType;
  const found = ScenarioCapabilityList.getAllAvailableByCapabilityClass(
    CONDITION,
    capabilityClass,
    deviceUid,
  );
  // Undefined if the device's kind has no available condition of this class.
  return found[0]?.scenarioModel;
}

/** The capability that a trigger or condition belongs to. */
export function getWhenCapabilityByBehaviourMappingIdAndDeviceUid(
  mappingId: string,
  deviceUid: string,
  behaviourType: 'Triggers' | 'Conditions',
): CapabilityModel | undefined {
  // Hidden capabilities are searched as well. An Id is compared only within the given
  // behaviourType, so a trigger is not mistaken for a condition with the same Id.
  const capability = getScenarioPlugInsData({ mappingId, deviceUids: [deviceUid] })
    .flatMap((data) => new ScenarioPlugin(data).allConditionCapabilities)
    .find(({ data }) => data[behaviourType]?.some(({ Id }) => Id === mappingId));
  return capability && ScenarioModelFactory.fromCapability(capability.toCapabilityByMapping);
}

/** Whether rules can be started by one of its buttons. */
export const hasButtons = (deviceUid: string, capabilityType: string): boolean =>
  getScenarioPlugInsData({ deviceUids: [deviceUid] })
    .flatMap(({ interactionCapabilities = [] }) => interactionCapabilities)
    .some(
      (each) =>
        each.EventType === staticConfig.generalStatic.EVENT_TYPE_BUTTON &&
        isOfCapabilityType(each, capabilityType),
    );
