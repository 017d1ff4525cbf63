import { newId } from '../../data/domain/uniqueId.ts';
import type { EquationPart, RuleDto } from '../../records/ruleRecords.ts';
import { createActionDTO } from '../../rules/actionDtoBuilders.ts';
import { createConstantParameter } from '../../rules/ruleParameterBuilders.ts';
import { createTriggerWithNoConditionsDTO } from '../../rules/triggerDtoBuilders.ts';
import {
  type AirSensors,
  getWaterContent,
  isWetterBy,
  overIce,
  overWater,
  overWaterInFull,
  temperatureOf,
  type VapourTerms,
} from './waterContent.ts';

type Comparison = 'Greater' | 'SmallerOrEqual';

const compareWithFreezing = (type: Comparison, air: AirSensors): EquationPart => ({
  type,
  params: { leftOp: temperatureOf(air), rightOp: createConstantParameter(0) },
});

/** True when fresh air would dry the room. */
function isDrierOutside(inside: AirSensors, outside: AirSensors): EquationPart {
  const when = (
    insideIs: Comparison,
    outsideIs: Comparison,
    insideTerms: VapourTerms,
    outsideTerms: VapourTerms,
  ): EquationPart => ({
    type: 'And',
    params: {
      operand_1: compareWithFreezing(insideIs, inside),
      operand_2: compareWithFreezing(outsideIs, outside),
      operand_3: isWetterBy(
        0.3,
        getWaterContent(inside, insideTerms),
        getWaterContent(outside, outsideTerms),
      ),
    },
  });
  return {
    type: 'Or',
    params: {
      operand_1: when('Greater', 'Greater', overWater, overWater),
      operand_2: when('SmallerOrEqual', 'SmallerOrEqual', overIce, overIce),
      operand_3: when('SmallerOrEqual', 'Greater', overIce, overWaterInFull),
      operand_4: when('Greater', 'SmallerOrEqual', overWater, overIce),
    },
  };
}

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
