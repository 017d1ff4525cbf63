import { getCapabilitiesByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import type { CapabilityConfig } from '../../records/records.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { isToldApart } from '../offer/scenarioCapability.ts';
import { createOperatorParameter } from './ruleParameterBuilders.ts';

const isOff = ({ operator, value }: BehaviourModel): boolean =>
  createOperatorParameter(operator) === 'Equal' && (value === false || value === 0);

/**
 * Those of a device's like capabilities that a part of a rule is about: the first, unless there is nothing to choose. Then
 * "off" means all outlets of a strip, as the switch on its tile does, and "gets wet" any probe of a sensor. Of conditions,
 * "the fan is off" alone means its extraction, too: else a rule lights the stove while that runs. A plug-in that writes the
 * part itself knows which it means: another valve would open, and for ever.
 */
export function capabilitiesMeant(
  { ruleId, id: interactionId, behaviour, scenarioCapabilityType }: ScenarioInteraction,
  { id, deviceUid }: ScenarioDeviceModel,
  type: string,
): CapabilityConfig[] {
  const { item, behaviourType } = behaviour!;
  const declared = getBehaviourModel(deviceUid, item?.id, behaviourType) ?? item;
  const alike = getCapabilitiesByDeviceIdAndCapabilityType(id, type);
  const [first] = alike;
  const meansAll =
    first &&
    declared?.noUiValue &&
    (behaviourType !== 'Conditions' || isOff(declared)) &&
    isToldApart(first, scenarioCapabilityType) &&
    !InteractionValueStore.hasParts(ruleId, interactionId, id);
  return meansAll ? alike : alike.slice(0, 1);
}
