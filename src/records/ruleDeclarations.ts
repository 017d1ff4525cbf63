/** What a plug-in declares for one kind of device: what rules can ask it and tell it to do. */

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
