import type { CapabilityConfig, CapabilityStateEntry, Device } from './records.ts';
import type { Wording } from './wording.ts';

/** What a plug-in's components are given. Each takes what it needs, and tells by the functions what the user does. */

export interface NamedValue {
  name: string;
  value: unknown;
}

interface DeviceProps {
  deviceId: string;
  /** The texts of the plug-in. */
  localisationMetadata?: Wording;
}

// What the device does

/** A state that it is to have. */
export interface StateChange extends NamedValue {
  capabilityType?: string;
  capabilityId?: string;
}

/**
 * Such a component begins anew whenever the user has put the phone away, if only for a second. It stays while a dialog of its
 * own is open: what is entered in several steps belongs there, or on a page of its own.
 */
interface ControlProps extends DeviceProps {
  /** Its states. */
  deviceInfo: CapabilityStateEntry[];
  deviceConfig: Device['config'];
  statesLoaded: boolean;
  /**
   * What the home misses is sent again for up to a minute. A motor or an oven that must not start so late is told by an action
   * of the plug-in's own, which holds for 5 s.
   */
  onStateChangeEvent: (change: StateChange) => void;
}

export interface TileControlProps extends ControlProps {
  /** It doesn't answer, for one. */
  hasError: boolean;
}

export interface PageControlProps extends ControlProps {
  deviceCapabilities: CapabilityConfig[];
}

// Its settings

/** A setting of all its capabilities that have one of that name, or of one type of them. */
export interface ConfigChange extends NamedValue {
  capabilityType?: string;
  /** Only a plain false refuses the value. */
  isValid?: boolean;
}

export interface DeviceSettingsProps extends DeviceProps {
  // These three hold what the user has changed and not yet saved
  deviceInfo: CapabilityConfig[];
  deviceConfig: Device['config'];
  deviceTags: Record<string, unknown>;
  /** What `ValidateSettings` has answered. */
  customData: NamedValue[];
  disableControls?: boolean;
  onStateChangeEvent: (change: ConfigChange) => void;
  onDeviceConfigChangeEvent: (change: NamedValue | NamedValue[]) => void;
  onTagChangeEvent: (change: NamedValue) => void;
  /** For `JsSaveFunction`. */
  onCustomDataChangeEvent: (change: NamedValue | NamedValue[]) => void;
  /** What is asked before it is removed. */
  setCustomDeleteDeviceDialogTexts: (texts: any) => void;
}

/** Of one of the `JsPages` that the component there opens, by the route `additionalSettings`. */
export interface SettingsPageProps {
  device: Device;
  location: unknown;
  localisationMetadata?: Wording;
  /** Goes back, with changes that are saved together with the others. */
  doneCallbackFunction: (changes?: {
    deviceConfig?: Record<string, unknown>;
    capabilityConfig?: Record<string, unknown>;
    custom?: Record<string, unknown>;
  }) => void;
}

// Its part in a rule

/** By the name of the state that is compared or set, or by one that the plug-in itself reads. */
export interface ValueChange extends NamedValue {
  /** "button": one of several on the device. */
  type?: string;
}

interface RuleProps extends DeviceProps {
  deviceConfig: Partial<Device['config']>;
  params: { ruleId: string; interactionId: string; scenarioId: string; fromJsPage?: string };
  onStateChangeEvent: (change: ValueChange) => void;
  /** With false the user can't go on. */
  pageIsValidEvent: (isValid: boolean) => void;
}

export interface ValueEditorProps extends RuleProps {
  deviceUId: string;
  plugInName?: string;
  behaviourId?: string;
  /** What it has told so far. It also has to tell the start values that it shows. */
  dataObject?: NamedValue[];
  /** The buttons chosen. */
  changedValues: Record<string, any>;
  /** Where one of the `JsPages` leads back to. */
  additionalJSPageRedirectLink: string;
}

/** Of the editor of an advanced setting. */
export interface SettingEditorProps extends RuleProps {
  dataObject: Record<string, any>;
  /** The values of the behaviour itself. */
  changedValues: NamedValue[];
  isFirstRender: boolean;
}

// Its way into the home

/** Of one of the `JsPages` that a `DeclaredPage` names. It has no button but its own. */
export interface InclusionPageProps {
  /** With true the way back doesn't lead here. */
  navigateToNextPage: (replace?: boolean) => void;
  pluginName: string;
  localisationData?: Wording;
  stage: string;
  pageNr?: string;
  deviceUid?: string;
  /** The one that was chosen. */
  device?: { data: Device };
  isInclusionPage: true;
  isPostingDevice: boolean;
  /** It could not be added. */
  hasError: boolean;
  updateTitleTag: (tag: string) => void;
  showPluginDescription: (isShown?: boolean) => void;
  updateNextButtonText: (text: string) => void;
}
