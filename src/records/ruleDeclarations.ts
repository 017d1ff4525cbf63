import type { ComponentType } from 'react';
import type { SettingEditorProps, ValueEditorProps } from './componentProps.ts';
import type { Tag } from './names.ts';
import type { Wording } from './wording.ts';

/** What a plug-in declares for one kind of device: what rules can ask it and tell it to do. */

/** Something that a device can do. The rule editor joins what devices of any kind declare for one class. */
export interface CapabilityDeclaration {
  /** Also the tag of its name. */
  CapabilityClass: string;
  /** Of the capability that does it. */
  CapabilityType: string;
  /** The line below the name. */
  Description?: Tag;
  /**
   * The setting that tells like capabilities of one device apart. Where there is nothing to choose, an action goes to all of
   * them, a trigger is about any, and a condition that one equals false or 0 about all; any other condition asks the first.
   * What the plug-in writes itself stays as it is.
   */
  DiscriminantName?: string;
  IsHidden?: boolean;
  /** The device then has one capability for each suffix. */
  StateSuffix?: string[];
  /** UIDs without version: only a room climate that joins such a device can do it. */
  VrccRequiredDevices?: string[];
}

/** An element of `InteractionCapabilities`. */
export interface InteractionCapabilityDeclaration extends CapabilityDeclaration {
  /** The state that is compared. */
  StateName?: string;
  /** What the capability raises, such as "StateChanged". A long press may have one of its own. */
  EventType?: string;
  Triggers?: BehaviourDeclaration[];
  Conditions?: BehaviourDeclaration[];
}

/** An element of `ActionMapping`. */
export interface ActionMappingDeclaration extends CapabilityDeclaration {
  /**
   * The parameter that carries the value, else "value". Of a stored action that lacks it, the editor is given back no value
   * at all.
   */
  Action?: string;
  Actions?: ActionDeclaration[];
}

export type BehaviourType = 'Triggers' | 'Conditions' | 'Actions';

interface Behaviour {
  /**
   * By this alone the editor finds it: each trigger of a device has its own, whichever value it is about, and so has each
   * condition and each action. Of a trigger or condition also the tag of its name.
   */
  Id: string;
  /** What is compared or sent, unless the user chooses. */
  Value?: any;
  /** There is nothing to choose. */
  NoUiValue?: boolean;
  /** The component with which the user chooses. */
  Js?: ComponentType<ValueEditorProps>;
  /** Kinds of devices are set together where these three are alike. */
  SettingType?: string;
  Min?: number;
  Max?: number;
  /** Also tells a ready-made rule whether the device reaches down to its `MinAvailable`. */
  Range?: { Min?: number; Max?: number };
  /** For the plug-in's own editors. */
  Type?: string;

  /** The plug-in itself makes this part of the rule, by the functions of these settings. */
  SkipDefaultAction?: boolean;
  AdvancedSettings?: AdvancedSettingDeclaration[];
  JsFunction?: RuleFunction;
}

/** A trigger or a condition. */
export interface BehaviourDeclaration extends Behaviour {
  /**
   * As the central unit calls it. Without it a value is compared by "Equal", and a trigger without a value starts the rule at
   * every event. With an operator but no value the rule isn't saved. Where the plug-in makes the trigger, this is the
   * `operation` there.
   */
  Operator?: 'Equal' | 'Greater' | 'Less' | 'Between' | (string & {});
  /** Compares with another state of the device in place of a value. */
  DependentState?: string;
  DependentCapabilityType?: string;
  /** A trigger that no event of the device raises, such as a time of day, and its type. */
  IsCustom?: boolean;
  DomainModelTriggerType?: string;
  VrccRequiredDevices?: string[];
}

export interface ActionDeclaration extends Behaviour {
  /** By which the user chooses it. */
  Name?: Tag;
  /** The type of the action that the central unit is sent. Without it "SetState". */
  ActionUrl?: string;
  /** Without it that of the device's product. */
  Namespace?: string;
  /** In place of the `Action` of the mapping. */
  Action?: string;
  StateName?: string;
  /** Kinds of devices whose actions have the same one are set together. */
  CompatibilityId?: string;
  /** A text names where it is hidden. */
  IsHidden?: boolean | string;
  /** Of several actions of one type: answers true if a stored one, by the parameter of that name, is this one. */
  JsMappingFunction?: { PropertyName?: string; EvaluateFunction?: (parameters: any) => unknown };
}

/** A further setting of a behaviour, or just the function that makes its part of the rule. */
export interface AdvancedSettingDeclaration {
  Id: string;
  JsControl?: ComponentType<SettingEditorProps>;
  JsFunction?: RuleFunction;
  ActionUrl?: string;
  /** Which of the behaviour's values it is given: one of that name, or with false none. */
  MainParamName?: string | false;
  /**
   * Of a trigger: what it makes is a condition. Spelled so by all plug-ins. The editor knows a stored one again when the
   * function makes it from a value that is called as the state. Else it stands beside the trigger, as an unknown part.
   */
  isCondition?: boolean;
}

type Values = Record<string, any>;

interface RuleFunction {
  /** Hands what it makes to `save`, under an id of its own. Parts that belong together share the last value. */
  generateFunction?: (values: Values, deviceId: string, save: SaveFragment, sharedId?: string) => void;
}

/** Files a part of a rule's record that a plug-in has made. */
export type SaveFragment = (deviceId: string, fragmentId: string, value: any) => void;

/** What the plug-in has filed of a behaviour. */
type Fragments = { id: string; value: any }[];

/**
 * Says the value of a behaviour, such as "21 °C", behind its name in the rule editor; "" for one without. `values` has what
 * its editor has told.
 */
export type ValueText = (
  capabilityClass: string | undefined,
  behaviourType: BehaviourType,
  behaviourId: string | undefined,
  wording: Wording | undefined,
  values: Values,
  context: { ruleId: string; interactionId: string; deviceId: string },
  stored: Fragments,
) => string;

/** The same for the sentences of ready-made rules. */
export type TemplateValueText = (
  values: { default?: Values },
  capabilityClass: string | undefined,
  behaviourType: BehaviourType,
  behaviourId: string | undefined,
  wording: Wording | undefined,
  stored: Fragments,
) => string | undefined;
