import type { ComponentType } from 'react';
import type { DeclaredPage, Introduction, Layer, PluginInfo } from './inclusionDeclarations.ts';
import type { MessageTemplate } from './messageRecord.ts';
import type { FileName, IconName, Tag } from './names.ts';
import type { Device, ErrorRecord, RawPlugin } from './records.ts';
import type { DeviceReports } from './reportRecords.ts';
import type {
  ActionMappingDeclaration,
  InteractionCapabilityDeclaration,
  TemplateValueText,
  ValueText,
} from './ruleDeclarations.ts';
import type { InteractionDto } from './ruleRecords.ts';
import type { Wording } from './wording.ts';

/**
 * What a plug-in can say of itself. Its script exports one record. Of the types "device", "service" and "shc" that is an
 * `Exported<PluginRecord>`, with a `SupportedDevice` for each kind of device; of the others it is one of `CategoryRecord`,
 * `InsightRecord`, `TipRecord` or `ScenarioTemplate`. The app does without whatever is left out.
 */
export type Exported<Plugin extends RawPlugin> = Omit<Plugin, keyof RawPlugin>;

/** A plug-in of any type after its script ran: the raw record, overlaid by what the script exports. */
export interface InstalledPlugin extends RawPlugin {
  localization?: Wording;
  /** Pages of its own, under addresses of their own. */
  Routes?: PluginRoute[];
}

export interface PluginRoute {
  url: string;
  component: ComponentType<any>;
  /** Whether the app's menu can be opened there. */
  menu?: boolean;
}

/** A plug-in of the type "device", "service" or "shc", the central unit. */
export interface PluginRecord extends InstalledPlugin, Introduction {
  // What it is

  SupportedDevices?: SupportedDevice[];
  /** Of device plug-ins. Both kinds of "AddIn" need a driver on the central unit; "Virtual" devices have no facts to show. */
  Type?: 'Device' | 'AddIn' | 'Virtual' | 'VirtualAddIn';
  /** The driver or service that it belongs to, such as "WenraDevices.ORX". A service without one lives in the app alone. */
  ProductType?: string;
  /** The name of that driver or service. */
  AppName?: Tag;
  DeviceManufacturer?: Tag;
  /** The manufacturer's. */
  Logo?: FileName;
  /** Without this list: all but the virtual one. */
  SHCSupported?: ('Classic' | 'Quorel' | 'Virtual')[];
  /** By their type. They come from the product `ProductType`. */
  Messages?: Record<string, MessageTemplate>;

  // How a device is added

  /** Keeps it out of the catalogue while the product that `PreDetection` names isn't installed. */
  HideWhenNoDriver?: boolean;
  /** The radio that the central unit needs. */
  Layer?: Layer;
  /** Answers true if the plug-in itself says what is wrong. */
  HandleInclusionFailure?: (error: ErrorRecord) => boolean;

  // Pages

  Info?: PluginInfo;
  /** Stands in a frame on the page that presents a service. */
  PresentationAsset?: FileName;
  /** In place of "Serial number". */
  CustomSerialNumberLabel?: Tag;
  /** Asked before the settings of a camera are saved: a value that doesn't hold keeps them from it. */
  ValidateSettings?: (ip: any, password: any, username: any) => Promise<ValidationResult[]>;
}

/** Goes back to the plug-in's part of the settings, which says what is wrong. */
export interface ValidationResult {
  name: string;
  value: unknown;
}

/** A kind of device. */
export interface SupportedDevice extends Introduction {
  // What it is

  /** Product, type and version, such as "WenraDevices.ORX.HLL.1.0". */
  DeviceUid: string;
  /** While it is added; then that of its use takes over. */
  Icon?: IconName;
  /** What it can be used as. Until the user has chosen, it is the first of the last category. */
  TypeCategories?: DeviceTypeCategory[];
  IsCamera?: boolean;
  /** In place of the name that the user gave it. */
  GetDeviceName?: (device: Device) => string | undefined;
  HideOnDevicesPage?: boolean;
  /** Go before the `Messages` of the plug-in. */
  CustomMessages?: PluginRecord['Messages'];

  // How it is added

  PluginInfo?: PluginInfo;
  /** Before it is sent to the central unit. */
  PreInclude?: {
    /** If one of the app's pages is among them, the device is sent after the last one, else after the app has asked for all. */
    Content?: DeclaredPage[];
    /** May still change the device. */
    Prepare?: () => void;
    /** What the user reads until the central unit has it. */
    PostDevicePendingTextTag?: Tag;
  };

  // Its tile

  DeviceSummary?: SummaryEntry[];
  /** Of a "Value" in the `DeviceSummary`. */
  FormatValue?: (property: string, value: number) => string | number | undefined;
  /** Stands for icon, name and room. A tap beside it opens the one of the `JsPages` that `LinkTo` names. */
  CustomDeviceSummaryUi?: { Js?: ComponentType<any>; LinkTo?: string };
  /** For a "Lock" in the `DeviceSummary`. */
  Locking?: Locking;

  // Its pages

  /** A control for the device's page, and what that page leaves out. */
  PropertiesUi?: { Js?: ComponentType<any>; ScenarioSummaryHide?: boolean; DeviceInfoHide?: boolean };
  Reports?: DeviceReports;
  /** A part of the device's settings, and what these leave out. */
  ConfigureUi?: {
    Js?: ComponentType<any>;
    /** Is given what `Js` has told by `onCustomDataChangeEvent`. */
    JsSaveFunction?: (edits: { device: Device; changes: any }) => Promise<unknown>;
    NameHide?: boolean;
    LocationHide?: boolean;
    ActivityLogHide?: boolean;
  };
  DeviceInfo?: DeviceInfoDeclaration;
  /** The same, if there is no `DeviceInfo`. */
  Info?: DeviceInfoDeclaration;

  // Rules

  /** What they can ask it … */
  InteractionCapabilities?: InteractionCapabilityDeclaration[];
  /** … and tell it to do. */
  ActionMapping?: ActionMappingDeclaration[];
  ScenarioJsValueFunction?: ValueText;
  PredefinedScenarioJsValueFunction?: TemplateValueText;
  /** Capability class → the UIDs that a ready-made rule recommends in its place to those who have none. */
  PredefinedRequiredDevices?: Record<string, string[]>;
  /** The parameter and the state that a line of the editor stands for if no capability names its own. */
  Action?: string;
  StateName?: string;
  /** It joins rules that hold the circuits of a room. These two are called when it leaves the home, or the room. */
  IsHeatingDevice?: boolean;
  DeleteHeatingCircuits?: (rules: { heatingControllerInteractions: InteractionDto[] }) => Promise<unknown>;
  RemapClimateHierarchy?: (change: RoomChange) => Promise<unknown>;
}

/** Comes twice: first for the rule of the former room, then for the other devices there. */
export interface RoomChange {
  /** The room that it has left. */
  locationId: string;
  interaction?: InteractionDto;
  deviceId?: string;
  excludedDeviceId?: string;
}

export interface DeviceTypeCategory {
  /** Also a tag. */
  Id: string;
  Types?: DeviceUseType[];
}

/** What a device is used as. */
export interface DeviceUseType {
  /** Also a tag. */
  Id: string;
  Icon?: IconName;
  /** Ids of the home categories that show it. */
  Categories?: string[];
  /** Not offered when a device is added. */
  DisableInclusion?: boolean;
  /** "fan": it can protect a room from mould. */
  UseCaseType?: string[];
}

/** One thing that the tile of a device shows or does. */
export interface SummaryEntry {
  DisplayType: 'Text' | 'Value' | 'Switch' | 'IconSwitch' | 'UpDownButtons' | 'Lock' | 'Custom';
  /** Counts only if rules may ask about it. */
  CapabilityType?: string;
  /** The state that it is about. A lock has none. */
  Property?: string;
  /** "True": on the device's page only; "False": in lists only. */
  ExtendedView?: 'True' | 'False';
  /** Tags that the device must have. */
  ShowWhen?: { ConfigName: string; Value: unknown }[];
  /** Before a text or a value. */
  DisplayText?: Tag;
  /** For each value of a text; "true" and "false" of a switch. `AltText` of the first entry stands for the icon. */
  DisplayValues?: Record<string, Tag>;

  Unit?: Tag;
  NumberOfDecimals?: number;

  /** A switch between `Min` and `Max`. */
  PropertyType?: 'integer' | 'float';
  /** Of a switch: the value itself, when it is on. */
  ShowValue?: boolean;
  /** Also where the buttons end. */
  Max?: number | string;
  Min?: number | string;
  /** Of the buttons: sends the device up, down or stops it. */
  JsFunction?: (capabilityId: string | undefined, direction: 1 | 0 | -1) => unknown;

  /** A "Custom" entry has a control at the right, a text below the name, or both. */
  CustomControlJsPage?: ComponentType<any>;
  CustomTextJsPage?: ComponentType<any>;
}

/** An answer with the `resultCode` "UnexpectedFailure" says that the door didn't obey. */
interface Locking {
  Lock?: (capabilityId: string, pin?: string) => Promise<unknown>;
  Unlock?: (capabilityId: string, pin?: string) => Promise<unknown>;
  /** Asked after a wrong PIN. */
  GetPinLockState?: (capabilityId: string) => Promise<unknown>;
}

/** The page with the facts about a device. */
export interface DeviceInfoDeclaration {
  /** "{helpUrl}" and its like are filled in. */
  HelpLink?: string;
  HideFirmware?: boolean;
  HideUpdateBtn?: boolean;
  HideSerial?: boolean;
  CustomJsPage?: ComponentType<{ deviceId: string }>;
  Properties?: InfoProperty[];
}

export interface InfoProperty {
  DisplayName: Tag;
  PropertySource:
    | 'FriendlyName'
    | 'CapabilityState'
    | 'CapabilityConfig'
    | 'DeviceConfig'
    | 'DeviceState'
    | 'DeviceProperties'
    | 'Link';
  /** What it is called in its source. */
  PropertyName?: string;
  CapabilityType?: string;
  /** Itself, not a tag. */
  Unit?: string;
  /** Gives what is shown. A list may hold elements. */
  ProcessData?: (value: unknown, deviceId: string) => unknown;
  /** Of a link; "Empty": there is nothing to show. */
  Url?: string;
  /** Of a link. */
  Title?: Tag;
}

/** The plug-in that serves a device, and the entry of its `SupportedDevices` that does. Both absent: none serves it. */
export interface DevicePluginEntry {
  plugin?: PluginRecord;
  supportedDevice?: SupportedDevice;
}
