import type {
  ActionDeclaration,
  AdvancedSettingDeclaration,
  BehaviourDeclaration,
} from '../../../src/records/ruleDeclarations.ts';
import { shared } from './host.ts';

export type Values = Record<string, any>;
type Save = (deviceId: string, fragmentId: string, record: object) => void;

/** What a part of a rule is made of: its type, and its parameters by name. */
interface Spec {
  /** Also the type of the trigger or action that is made. */
  type: string;
  namespace: string;
  valuesOf: (values: Values) => Values;
}

const named = (values: Values) =>
  Object.entries(values).map(([parameterName, value]) => ({ parameterName, value }));

type Make = (values: Values, capabilityId: string) => object | undefined;

/** A setting whose part of the rule the plug-in makes itself. It is found again by the id of the behaviour. */
export function selfMadeSetting(Id: string, capabilityType: string, make: Make): AdvancedSettingDeclaration {
  const generateFunction = (values: Values, deviceId: string, save: Save) => {
    const { getCapabilityByDeviceIdAndCapabilityType: find } = shared.sharedCapabilities();
    const capability = find(deviceId, capabilityType);
    const record = capability && make(values, capability.capabilityId);
    if (record) save(deviceId, Id, record);
  };
  return { Id, JsFunction: { generateFunction } };
}

export const selfMade = (Id: string, capabilityType: string, make: Make): BehaviourDeclaration => ({
  Id,
  SkipDefaultAction: true,
  AdvancedSettings: [selfMadeSetting(Id, capabilityType, make)],
});

/** A trigger of a type of its own, such as a time of day. */
export const selfMadeTrigger = (
  Id: string,
  capabilityType: string,
  { type, namespace, valuesOf }: Spec,
): BehaviourDeclaration => ({
  ...selfMade(Id, capabilityType, (values, capabilityId) =>
    shared
      .sharedScenarios()
      .createCustomTriggerDTO({ actionUrl: type, namespace, values: named(valuesOf(values)) }, capabilityId),
  ),
  IsCustom: true,
  DomainModelTriggerType: type,
});

export const selfMadeAction = (
  Id: string,
  capabilityType: string,
  { type, namespace, valuesOf }: Spec,
): ActionDeclaration => ({
  ...selfMade(Id, capabilityType, (values, capabilityId) =>
    shared
      .sharedScenarios()
      .createActionDTO({ actionUrl: type, namespace, value: named(valuesOf(values)) }, capabilityId),
  ),
  Name: Id,
  ActionUrl: type,
});
