import type { Wording } from './wording.ts';

/** What a plug-in declares for one kind of device: what rules can ask it and tell it to do. */

export type BehaviourType = 'Triggers' | 'Conditions' | 'Actions';

export interface AdvancedSettingDeclaration {
  Id: string;
  /** A component. */
  JsControl?: any;
  JsFunction?: { generateFunction?: (...values: any[]) => void; [member: string]: any };
  ActionUrl?: string;
  /** Which of the behaviour's values it is given: one of that name, or with false none. */
  MainParamName?: string | false;
  /** Of a trigger: what it makes is a condition. Spelled so by all plug-ins. */
  isCondition?: boolean;
}

interface Behaviour {
  /** The mapping id, by which the editor finds it again. */
  Id: string;
  Value?: any;
  NoUiValue?: boolean;
  SkipDefaultAction?: boolean;
  /** A component for the value. */
  Js?: any;
  AdvancedSettings?: AdvancedSettingDeclaration[];
  SettingType?: string;
  Type?: string;
  Min?: number;
  Max?: number;
  Range?: { Min?: number; Max?: number };
  JsFunction?: any;
}

/** A trigger or a condition. */
export interface BehaviourDeclaration extends Behaviour {
  IsCustom?: boolean;
  DomainModelTriggerType?: string;
  Operator?: string;
  DependentState?: string;
  DependentCapabilityType?: string;
  VrccRequiredDevices?: string[];
}

export interface ActionDeclaration extends Behaviour {
  Name?: string;
  Action?: string;
  ActionUrl?: string;
  Namespace?: string;
  StateName?: string;
  CompatibilityId?: string;
  /** A text names where it is hidden. */
  IsHidden?: boolean | string;
  JsMappingFunction?: { PropertyName?: string; EvaluateFunction?: (...values: any[]) => any };
}

export interface CapabilityDeclaration {
  CapabilityClass: string;
  CapabilityType: string;
  Description?: string;
  /** The setting that tells like capabilities of one device apart. */
  DiscriminantName?: string;
  IsHidden?: boolean | string;
  /** The device then has one capability for each suffix. */
  StateSuffix?: string[];
  VrccRequiredDevices?: string[];
}

/** An element of `InteractionCapabilities`. */
export interface InteractionCapabilityDeclaration extends CapabilityDeclaration {
  EventType?: string;
  StateName?: string;
  Triggers?: BehaviourDeclaration[];
  Conditions?: BehaviourDeclaration[];
}

/** An element of `ActionMapping`. */
export interface ActionMappingDeclaration extends CapabilityDeclaration {
  /** The parameter that carries the value. */
  Action?: string;
  Actions?: ActionDeclaration[];
}

type Values = Record<string, any>;
/** What the plug-in itself has made of the rule's record for the behaviour. */
type Stored = { id: string; value: any }[];

/** Says the value of a behaviour, such as "21 °C", behind its name in the rule editor. */
export type ValueText = (
  capabilityClass: string | undefined,
  behaviourType: BehaviourType,
  behaviourId: string | undefined,
  wording: Wording | undefined,
  values: Values,
  context: { ruleId: string; interactionId: string; deviceId: string },
  stored: Stored,
) => string;

/** The same for the sentences of ready-made rules. */
export type TemplateValueText = (
  values: { default?: Values },
  capabilityClass: string | undefined,
  behaviourType: BehaviourType,
  behaviourId: string | undefined,
  wording: Wording | undefined,
  stored: Stored,
) => string | undefined;
