import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { getScenarioActionsByDeviceUidAndMappingId } from './scenarioActionHelpers.ts';
import { getScenarioBehavioursByDeviceUidAndMappingId } from './scenarioBehaviourHelpers.ts';

/** A behaviour as this kind of device declares it. */
export function getBehaviourModel(
  deviceUid: string | undefined,
  mappingId: string | undefined,
  behaviourType: BehaviourType,
): BehaviourModel | undefined {
  if (!deviceUid || !mappingId) return undefined;
  return behaviourType === 'Actions'
    ? getScenarioActionsByDeviceUidAndMappingId(deviceUid, mappingId).actions[0]
    : getScenarioBehavioursByDeviceUidAndMappingId(deviceUid, mappingId, behaviourType);
}
