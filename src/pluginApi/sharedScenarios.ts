/*
 * Gives plug-ins what they need to build parts of rules, to read stored values back and to convert
 * between times. The wrapped builders accept a capability as an id or a record, reduce it to its
 * id with idOf and, for conditions, turn positional arguments into the one object that the inner
 * builder takes. Actions also receive the product of the central unit as their namespace. The
 * remaining members are passed on unchanged.
 */
import { getShc } from '../data/domain/shcDeviceHelpers.ts';
import {
  currentShcTime,
  getBackendTimeFromShcTime,
  getDayOfWeek,
  getShcTimeFromBackendTime,
  getShcTimeFromUtcTime,
  getUtcTimeFromShcTime,
  toShcTime,
} from '../data/domain/shcTimeHelpers.ts';
import { getAccountNameForLoggedInUser } from '../data/domain/users.ts';
import * as validationHelpers from '../data/domain/validationHelpers.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { type ActionSpec, createActionDTO } from '../rules/stored/actionDtoBuilders.ts';
import {
  createConstraintConditionDTO,
  createWhileInBetweenConstraint,
} from '../rules/stored/constraintDtoBuilders.ts';
import {
  createCustomTriggerDTO,
  createTriggerConditionDTO,
  createTriggerWithNoConditionsDTO,
  type CustomTriggerSpec,
} from '../rules/stored/triggerDtoBuilders.ts';
import { getNamedUser, getUserWithFriends } from './namedUsers.ts';
import { createRequiredPlugins } from './requiredPlugins.ts';
import {
  convertFromActionDTOtoState,
  convertFromCustomTriggerDTOtoState,
  convertFromTopBottomActionDTOtoState,
  getStateFromPropsForKeys,
} from './storedRuleValues.ts';

/** Its id, or a record that has it. */
type CapabilityReference = string | { capabilityId: string };

/**
 * Must not be given undefined, since reading capabilityId would throw; the members with an
 * optional capability check first.
 */
const idOf = (capability: CapabilityReference): string =>
  typeof capability === 'string' ? capability : capability.capabilityId;

/** While a new unit is being set up, only the store still knows the former one. */
const unitProduct = (): string | undefined => (getShc() ?? getStore('shc')?.state.device)?.product;

/** What plug-ins make their parts of rules with. Names and arguments are a contract with them. */
export const sharedScenarios = {
  // The namespace of the spec wins unless it is missing or empty, which is why this uses || and
  // not ??. The spec is copied, so the plug-in's own object stays unchanged.
  createActionDTO: (spec: ActionSpec, capability: CapabilityReference) =>
    createActionDTO({ ...spec, namespace: spec.namespace || unitProduct() }, idOf(capability)),
  createCustomTriggerDTO: (spec: CustomTriggerSpec, capability: CapabilityReference) =>
    createCustomTriggerDTO(spec, idOf(capability)),
  createTriggerWithNoConditionsDTO: (capability: CapabilityReference, eventType?: string) =>
    createTriggerWithNoConditionsDTO(idOf(capability), eventType),
  createTriggerConditionDTO,
  // _mappingId only keeps its place in the argument list and is not used. A call with ('level', 5,
  // undefined, 'Subtract') passes on the operator and an undefined capabilityId.
  createConstraintConditionDTO: (
    stateName: string,
    value: unknown,
    capability?: CapabilityReference,
    operator?: string,
    _mappingId?: string,
  ) =>
    createConstraintConditionDTO({
      stateName,
      value,
      operator,
      capabilityId: capability && idOf(capability),
    }),
  // _operator and _mappingId are accepted but have no effect, so a range with 'Greater' equals one
  // without it, apart from generated ids.
  createWhileInBetweenConstraint: (
    stateName: string,
    min: unknown,
    max: unknown,
    capability?: CapabilityReference,
    _operator?: string,
    _mappingId?: string,
  ) => createWhileInBetweenConstraint({ stateName, min, max, capabilityId: capability && idOf(capability) }),
  createRequiredPlugins,

  convertFromActionDTOtoState,
  convertFromTopBottomActionDTOtoState,
  convertFromCustomTriggerDTOtoState,
  getStateFromPropsForKeys,

  getAccountNameForLoggedInUser,
  getUserWithFriends,
  getUserByAccountName: getNamedUser,

  getUtcTimeFromShcTime,
  getShcTimeFromUtcTime,
  getBackendTimeFromShcTime,
  getShcTimeFromBackendTime,
  toShcTime,
  currentShcTime,
  getDayOfWeek,
  // Returns the whole validation module, so its export names are part of the contract too.
  regularExpressionsHelper: () => validationHelpers,
};
