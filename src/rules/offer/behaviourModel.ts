import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { getScenarioActionByDeviceUidAndMappingId } from './scenarioActionHelpers.ts';
import { getScenarioBehavioursByDeviceUidAndMappingId } from './scenarioBehaviourHelpers.ts';

/** A behaviour as this kind of device declares it. */
export function getBehaviourModel(
  deviceUid: string | undefined,
  mappingId: string | undefined,
  behaviourType: BehaviourType,
): BehaviourModel | undefined {
  if (!deviceUid || !mappingId) return undefined;
  return behaviourType === 'Actions'
    ? getScenarioActionByDeviceUidAndMappingId(deviceUid, mappingId)
    : getScenarioBehavioursByDeviceUidAndMappingId(deviceUid, mappingId, behaviourType);
}

/**
 * What is compared or sent though nobody has chosen it. `chosen` is the behaviour as the first of several kinds of devices
 * declares it: the event of another maker's leak sensor may need no value, and would never come with that one.
 */
export const getFixedValue = (own: BehaviourModel | undefined, chosen: BehaviourModel | undefined): unknown =>
  own?.noUiValue ? own.value : (own?.value ?? chosen?.value);
