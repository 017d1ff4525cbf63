import {
  currentShcTime,
  getBackendTimeFromShcTime,
  getDayOfWeek,
  getShcTimeFromBackendTime,
  getShcTimeFromUtcTime,
  getUtcTimeFromShcTime,
  toShcTime,
} from '../data/domain/shcTimeHelpers.ts';
import { type ActionSpec, createActionDTO } from '../rules/actionDtoBuilders.ts';
import {
  createConstraintConditionDTO,
  createWhileInBetweenConstraint,
} from '../rules/constraintDtoBuilders.ts';
import {
  createCustomTriggerDTO,
  createTriggerConditionDTO,
  createTriggerWithNoConditionsDTO,
  type CustomTriggerSpec,
} from '../rules/triggerDtoBuilders.ts';

/** Its id, or a record that has it. */
type CapabilityReference = string | { capabilityId: string };

const idOf = (capability: CapabilityReference): string =>
  typeof capability === 'string' ? capability : capability.capabilityId;

/** What plug-ins make their parts of rules with. Names and arguments are a contract with them. */
export const sharedScenarios = {
  createActionDTO: (spec: ActionSpec, capability: CapabilityReference) =>
    createActionDTO(spec, idOf(capability)),
  createCustomTriggerDTO: (spec: CustomTriggerSpec, capability: CapabilityReference) =>
    createCustomTriggerDTO(spec, idOf(capability)),
  createTriggerWithNoConditionsDTO: (capability: CapabilityReference, eventType?: string) =>
    createTriggerWithNoConditionsDTO(idOf(capability), eventType),
  createTriggerConditionDTO,
  createConstraintConditionDTO: (
    stateName: string,
    value: unknown,
    capability?: CapabilityReference,
    operator?: string,
  ) =>
    createConstraintConditionDTO({
      stateName,
      value,
      operator,
      capabilityId: capability && idOf(capability),
    }),
  createWhileInBetweenConstraint: (
    stateName: string,
    min: unknown,
    max: unknown,
    capability: CapabilityReference,
  ) => createWhileInBetweenConstraint({ stateName, min, max, capabilityId: idOf(capability) }),
  getUtcTimeFromShcTime,
  getShcTimeFromUtcTime,
  getBackendTimeFromShcTime,
  getShcTimeFromBackendTime,
  toShcTime,
  currentShcTime,
  getDayOfWeek,
};
