/*
 * Makes the pieces of which createRuleDTO puts a circuit's rule together: the action, the
 * triggers, the constraint and the operands of the maximum. They are plain builders without state,
 * on top of those for stored rules.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { ConstraintDto, EquationPart, RuleDto, TriggerDto } from '../../records/ruleRecords.ts';
import { createActionDTO } from '../../rules/stored/actionDtoBuilders.ts';
import { createConstraintConditionDTO } from '../../rules/stored/constraintDtoBuilders.ts';
import { createDependentEquationPart } from '../../rules/stored/equationPartBuilders.ts';
import {
  createTriggerConditionDTO,
  createTriggerWithNoConditionsDTO,
} from '../../rules/stored/triggerDtoBuilders.ts';
import { newId } from '../../text/uniqueId.ts';

const { OPERATOR_EQUAL } = staticConfig.generalStatic;

/**
 * createRule leaves triggers and constraints empty for the caller to fill. Its action starts
 * without parameters and then gets pointTemperature as a Max over the operands, so the temperature
 * is worked out by the rule and not fixed when it is saved.
 */
export const ecoOverwriteRuleParts = {
  /** Sets the circuit to the highest of the given temperatures. */
  createRule: (
    circuitCapabilityId: string,
    operands: Record<string, EquationPart>,
  ): Required<Pick<RuleDto, 'id' | 'triggers' | 'constraints' | 'actions'>> => ({
    id: newId(),
    triggers: [],
    constraints: [],
    actions: [
      {
        ...createActionDTO({}, circuitCapabilityId),
        params: { pointTemperature: { type: 'Max', params: operands } },
      },
    ],
  }),

  /** Fires when the capability reports the state, whatever its value. */
  createTrigger: (capabilityId: string, stateName: string): TriggerDto => ({
    ...createTriggerWithNoConditionsDTO(capabilityId),
    conditions: [createTriggerConditionDTO(stateName, true, OPERATOR_EQUAL, true)],
  }),

  /** The rule leaves the circuit alone while it is operated by hand. */
  createConstraint: (capabilityId: string): ConstraintDto =>
    createConstraintConditionDTO({ stateName: 'operationMode', capabilityId, value: 'Auto' }),

  // Takes the capability first, as createTrigger does, so that one pair of capability and state
  // can be spread into both. The builder below wants them the other way round.
  createOperand: (capabilityId: string, stateName: string): EquationPart =>
    createDependentEquationPart(stateName, capabilityId),
};
