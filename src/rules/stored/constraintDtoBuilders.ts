import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import type { ConstraintDto, EquationPart } from '../../records/ruleRecords.ts';
import { createDependentEquationPart, createEquationPart } from './equationPartBuilders.ts';
import { createConstantParameter, createOperatorParameter } from './ruleParameterBuilders.ts';

const { OPERATOR_EQUAL } = staticConfig.generalStatic;

/** What is compared: a state of a capability, without one a property of the event. */
export interface Operand {
  stateName: string;
  capabilityId?: string;
  onlyCheck?: boolean;
}

export interface ConditionSpec {
  stateName: string;
  capabilityId?: string;
  device?: string;
  operator?: string;
  value?: unknown;
  /** A state of the same device to compare with in place of the value. */
  dependentState?: string;
  dependentCapabilityType?: string;
  min?: unknown;
  max?: unknown;
  constraintMappingId?: string;
}

/** Functions that name their operands in their own way. */
const operandNames = new Map<string, [left: string, right: string]>([
  ['Subtract', ['minuend', 'subtrahend']],
  ['Divide', ['dividend', 'divisor']],
  ['Modulo', ['dividend', 'divisor']],
  ['Pow', ['base', 'exponent']],
]);

function withTwoParams(
  type: string,
  left: EquationPart,
  right: EquationPart,
  leftName = 'leftOp',
  rightName = 'rightOp',
): ConstraintDto {
  const [first, second] = operandNames.get(type) ?? [leftName, rightName];
  return { params: { [first]: left, [second]: right }, type };
}

const operandPart = ({ stateName, capabilityId, onlyCheck }: Operand): EquationPart =>
  capabilityId
    ? createDependentEquationPart(stateName, capabilityId)
    : createEquationPart(stateName, onlyCheck);

export const createConditionDTOWithTwoParams = (
  operator: string,
  operand: Operand,
  value: unknown,
  leftName?: string,
  rightName?: string,
): ConstraintDto =>
  withTwoParams(operator, operandPart(operand), createConstantParameter(value), leftName, rightName);

/** @public */
export const createFunctionWithTwoParams = (
  type: string,
  first: unknown,
  second: unknown,
  leftName?: string,
  rightName?: string,
): ConstraintDto =>
  withTwoParams(type, createConstantParameter(first), createConstantParameter(second), leftName, rightName);

/** The state of the same device that a value is compared with. */
export function createDependentStatePart({ device, dependentState, dependentCapabilityType }: ConditionSpec) {
  if (!device || !dependentState || !dependentCapabilityType) return undefined;
  const capability = getCapabilityByDeviceIdAndCapabilityType(device, dependentCapabilityType);
  return capability && createDependentEquationPart(dependentState, capability.capabilityId);
}

/** A condition on the present state of a capability. */
export const createConstraintConditionDTO = (spec: ConditionSpec): ConstraintDto =>
  withTwoParams(
    createOperatorParameter(spec.operator),
    operandPart(spec),
    createDependentStatePart(spec) ?? createConstantParameter(spec.value),
  );

/** The state lies between two bounds. */
export function createWhileInBetweenConstraint(spec: ConditionSpec): ConstraintDto {
  const isBetween = {
    type: 'InBetween',
    params: {
      operand: operandPart(spec),
      leftOp: createConstantParameter(spec.min),
      rightOp: createConstantParameter(spec.max),
    },
  };
  return withTwoParams(
    OPERATOR_EQUAL,
    isBetween,
    createDependentStatePart(spec) ?? createConstantParameter(true),
  );
}
