import type { RuleDto } from '../../records/ruleRecords.ts';
import { createActionDTO } from '../../rules/stored/actionDtoBuilders.ts';
import { createTriggerWithNoConditionsDTO } from '../../rules/stored/triggerDtoBuilders.ts';
import { newId } from '../../text/uniqueId.ts';
import { type AirSensors, isDrierOutside } from './waterContent.ts';

export interface MouldRuleSpec {
  inside: Partial<AirSensors>;
  outside: Partial<AirSensors>;
  /** The switch of the fan, or the state that stands for it. */
  actuatorId: string | undefined;
  /** The actuator's state. */
  stateName: string;
}

const isComplete = (air: Partial<AirSensors>): air is AirSensors =>
  Boolean(air.temperatureId && air.humidityId);

/** Switches the actuator with every new reading. Without the action when a capability is missing. */
export function mouldProtectionRuleTemplate(spec: MouldRuleSpec): RuleDto {
  const { inside, outside, actuatorId, stateName } = spec;
  const sources = [inside.temperatureId, inside.humidityId, outside.temperatureId, outside.humidityId];
  const rule: RuleDto = {
    id: newId(),
    triggers: sources.filter((id) => id !== undefined).map((id) => createTriggerWithNoConditionsDTO(id)),
    constraints: [],
    conditionsEvaluationDelay: 0,
    actions: [],
  };
  if (actuatorId && isComplete(inside) && isComplete(outside)) {
    const action = createActionDTO({}, actuatorId);
    rule.actions = [{ ...action, params: { [stateName]: isDrierOutside(inside, outside) } }];
  }
  return rule;
}
