import type { Layer } from './inclusionDeclarations.ts';
import type { Tag } from './names.ts';
import type { InstalledPlugin } from './pluginRecord.ts';

/** Type category → its types; without `Types` all of them. */
export type TypeCategoryFilter = Record<string, { Types?: string[] }>;

/** The devices that a part of a template chooses from. */
export interface PlugInGroup {
  /** Device UIDs. */
  Filter: string[];
  Selection?: 'Single';
  /** What is chosen from the start; without it nothing is. */
  AutoSelect?: {
    /** "First": only the first device by its label. */
    Selection?: 'First';
    /** Device UIDs. */
    Types?: string[];
    TypeCategories?: TypeCategoryFilter;
    /** One of the app's own states. */
    InternalStateId?: string;
  };
  FilterTypeCategory?: TypeCategoryFilter;
  /** By name, for the tokens of the texts. */
  BehaviourFunctions?: Record<string, (...values: any[]) => any>;
}

type Values = Record<string, any>;
type AdvancedSettings = Record<string, Values>;

/** What a template lays down for one behaviour. */
export interface TemplateBehaviour {
  ReadOnly?: boolean;
  BubbleReadOnly?: boolean;
  /**
   * What is compared or sent, called as one of the group's kinds of devices does, or "value". Empty: the user has to choose.
   * Without it the values of a single advanced setting count.
   */
  Values?: Values;
  CustomValues?: { Filter: string[]; Values: Values }[];
  AdvancedSettings?: AdvancedSettings;
  CustomAdvancedSettings?: { Filter: string[]; AdvancedSettings: AdvancedSettings }[];
}

/** By behaviour id. The key "ReadOnly" is none. */
export type TemplateBehaviours = Record<string, TemplateBehaviour>;

/** A trigger, condition or action of a template. */
export interface TemplateEntry {
  Id: string;
  PlugInGroup?: { GroupId: string; ReadOnly?: boolean; SyncId?: string };
  Optional?: boolean;
  /** Of triggers and conditions … */
  Behaviours?: { Triggers?: TemplateBehaviours; Conditions?: TemplateBehaviours };
  /** … and of actions. */
  Actions?: TemplateBehaviours;
}

export interface TemplateStep {
  Id?: string;
  When?: TemplateEntry[];
  Then?: TemplateEntry[];
  /** `Time` in seconds. */
  Delay?: { Time?: number; ReadOnly?: boolean; Range?: any; DisplayTime?: any };
  /** Tags of the texts that say what the step does. */
  HyperLinkedWhen?: string;
  HyperLinkedThen?: string;
}

export interface TemplateRule {
  /** Also its id. */
  Description: Tag;
  Steps?: TemplateStep[];
}

/** One way to meet a requirement. */
export interface TemplateRequirement {
  CapabilityClass?: string;
  /** A device UID without its version. */
  Plugin?: string;
  TypeCategoryFilter?: TypeCategoryFilter;
  Number?: number;
  MinAvailable?: number;
  /** The behaviour that `MinAvailable` is about. */
  Id?: string;
}

/**
 * A plug-in with a ready-made set of rules or, if it is abstract, with a wizard of the app's own. Its sentences also need the
 * texts `MultipleValues` and `Recipients`.
 */
export interface ScenarioTemplate extends InstalledPlugin {
  /** Also the tag of its name. */
  ScenarioId: string;
  IsAbstract?: boolean;
  /** False: the rules that are made from it can't be switched off. */
  Deactivatable?: boolean;
  /** Ids of the home categories that offer it. */
  Categories?: string[];
  PositionInCategory?: number;
  /** An address; "{resourceUrl}" stands for the folder of the plug-in. */
  Image?: string;
  Description?: Tag;
  Layer?: Layer;
  /** Of each list one must be met. */
  RequiredPlugins?: TemplateRequirement[][];
  PlugInGroups?: Record<string, PlugInGroup>;
  Rules?: TemplateRule[];
}
