import type { EquationPart } from '../../records/ruleRecords.ts';
import { createConstantParameter } from './ruleParameterBuilders.ts';

/** The present value of a capability's state. */
export const createDependentEquationPart = (stateName: string, capabilityId: string): EquationPart => ({
  type: 'GetEntityStateProperty',
  params: {
    entityId: createConstantParameter(`/capability/${capabilityId}`),
    targetPropertyName: createConstantParameter(stateName),
  },
});

/** A property of the event that started the rule, or only whether the event has it. */
export const createEquationPart = (stateName: string, onlyCheck = false): EquationPart => ({
  type: onlyCheck ? 'HasEventProperty' : 'GetEventProperty',
  params: { eventPropertyName: createConstantParameter(stateName) },
});
