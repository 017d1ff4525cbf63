/*
 * Finds the capabilities for the "then" side of rules, as models. What is on offer comes from
 * ScenarioCapabilityList, whereas the way back from a stored action to its capability goes through
 * the plug-in data and ScenarioPlugin.
 */
import { getScenarioPlugInsData } from '../../plugins/pluginLookup.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioModelFactory } from '../model/scenarioModelFactory.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import { ScenarioCapabilityList } from './scenarioCapabilityList.ts';
import { ScenarioPlugin } from './scenarioPlugin.ts';

/** What rules can do in this home. */
export const getSupportedDevicesScenarioThenCapabilities = (): CapabilityModel[] =>
  ScenarioCapabilityList.group(ScenarioCapabilityList.availableActions).map(
    ({ capabilityModel }) => capabilityModel!,
  );

/** @public */
export function getScenarioThenCapabilityByIdAndDeviceId(
  capabilityClass: string | undefined,
  deviceUid: string,
): CapabilityModel | undefined {
  const { ACTION } = ScenarioCapabilityType;
  const found = ScenarioCapabilityList.getAllAvailableByCapabilityClass(ACTION, capabilityClass, deviceUid);
  // The first match counts; an empty list gives undefined.
  return found[0]?.scenarioModel;
}

/** The capability that an action belongs to. */
export function getThenCapabilityByBehaviourMappingIdAndDeviceUid(
  mappingId: string,
  deviceUid: string,
): CapabilityModel | undefined {
  // Takes all capabilities, hidden ones too, so that an action of a hidden capability still finds
  // its owner.
  const capabilities = getScenarioPlugInsData({ deviceUids: [deviceUid] }).flatMap(
    (data) => new ScenarioPlugin(data).allActionCapabilities,
  );
  for (const { data, toCapabilityByMapping } of capabilities) {
    const action = data.Actions?.find(({ Id }) => Id === mappingId);
    if (action) {
      // The state name of the action replaces that of the mapping, as actions of one capability
      // may differ in it. The spread leaves the mapping itself unchanged.
      return ScenarioModelFactory.fromCapability({ ...toCapabilityByMapping, stateName: action.StateName });
    }
  }
  return undefined;
}
