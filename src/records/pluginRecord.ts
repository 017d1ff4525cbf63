import type { ComponentType } from 'react';
import type {
  DeviceSettingsProps,
  NamedValue,
  PageControlProps,
  TileControlProps,
} from './componentProps.ts';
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
 * `Exported<PluginRecord>`, with a `SupportedDevice` for each kind of device; of the others it is one of a
 * `CategoryRecord`, `InsightRecord`, `TipRecord` or `ScenarioTemplate`. Whatever is left out, the app does without.
 * `demo/plugins/` has some of each.
 */
export type Exported<Plugin extends RawPlugin> = Omit<Plugin, keyof RawPlugin>;

/** A plug-in of any type after its script ran: the raw record, overlaid by what the script exports. */
export interface InstalledPlugin extends RawPlugin {
  /** The texts for every `Tag`. */
  localization?: Wording;
  /** Pages with addresses of their own. */
  Routes?: PluginRoute[];
}

export interface PluginRoute {
  /** What follows the "#". */
  url: string;
  component: ComponentType<any>;
  /** The page has the app's menu. */
  menu?: boolean;
}

/** A plug-in of the type "device", "service" or "shc", the central unit. */
export interface PluginRecord extends InstalledPlugin, Introduction {
  // What it is

  SupportedDevices?: SupportedDevice[];
  /**
   * Without one the catalogue doesn't list its devices. Both kinds of "AddIn" need a driver on the central unit. "Virtual"
   * devices have no facts to show.
   */
  Type?: 'Device' | 'AddIn' | 'Virtual' | 'VirtualAddIn';
  /** The driver or service that it belongs to, such as "WenraDevices.ORX". A service without one lives in the app alone. */
  ProductType?: string;
  /** What that driver or service is called. */
  AppName?: Tag;
  DeviceManufacturer?: Tag;
  /** Of the manufacturer. */
  Logo?: FileName;
  /** The central units that it works with. Without this list these are all but the virtual one. */
  SHCSupported?: ('Classic' | 'Quorel' | 'Virtual')[];
  /**
   * How the messages of its product read, by their type. One whose type no plug-in knows isn't shown, not even an alarm: the
   * plug-in has to be out before the driver that sends it.
   */
  Messages?: Record<string, MessageTemplate>;

  // How its devices are added

  /** Keeps them out of the catalogue until the product that `PreDetection` names is installed. */
  HideWhenNoDriver?: boolean;
  Layer?: Layer;
  /** The central unit has refused a device. Answers true if the plug-in itself tells the user why. */
  HandleInclusionFailure?: (error: ErrorRecord) => boolean;

  // Pages

  /** About the driver or service. */
  Info?: PluginInfo;
  /** Of a service: the first of them is shown after its installation, if it is one of the `JsPages`. */
  PostInclude?: { Content?: DeclaredPage[] };
  /** A page that presents the service, in a frame. */
  PresentationAsset?: FileName;
  /** In place of "Serial number". */
  CustomSerialNumberLabel?: Tag;
  /** Asked before the settings of a camera are saved. A value that doesn't hold keeps them from it. */
  ValidateSettings?: (ip: any, password: any, username: any) => Promise<NamedValue[]>;
}

/** A kind of device. */
export interface SupportedDevice extends Introduction {
  // What it is

  /**
   * Product, type and version, such as "WenraDevices.ORX.HLL.1.0". It serves no other version: each needs an entry, or its
   * devices have a name and nothing else. Only one that is updated while the app runs keeps its controls, until the next
   * start.
   */
  DeviceUid: string;
  /** While it is added. Later it has that of its use. */
  Icon?: IconName;
  /** What it can be used as. Until the user has chosen, that is the first use of the last category. */
  TypeCategories?: DeviceTypeCategory[];
  IsCamera?: boolean;
  /** In place of the name that the user has given it. */
  GetDeviceName?: (device: Device) => string | undefined;
  HideOnDevicesPage?: boolean;
  /** Go before the `Messages` of the plug-in. */
  CustomMessages?: PluginRecord['Messages'];

  // How it is added

  PluginInfo?: PluginInfo;
  PreInclude?: {
    /** Shown when it was found. With one of the app's pages among them they are all; without, these follow. */
    Content?: DeclaredPage[];
    /** Runs before the central unit is sent the device, and may still change it. */
    Prepare?: () => void;
    /** What the user reads until the central unit has it. */
    PostDevicePendingTextTag?: Tag;
  };
  PostInclude?: { Content?: DeclaredPage[] };

  // Its tile

  DeviceSummary?: SummaryEntry[];
  /** For a "Value" of the `DeviceSummary`. Without an answer it stays as it is. */
  FormatValue?: (property: string, value: number) => string | number | undefined;
  /** In place of icon, name and room. A tap beside them opens the one of the `JsPages` that `LinkTo` names. */
  CustomDeviceSummaryUi?: { Js?: ComponentType<{ deviceId: string }>; LinkTo?: string };
  /** For a "Lock" of the `DeviceSummary`. */
  Locking?: Locking;

  // Its pages

  /** A large control, and what the device's page leaves out. */
  PropertiesUi?: {
    Js?: ComponentType<PageControlProps>;
    ScenarioSummaryHide?: boolean;
    DeviceInfoHide?: boolean;
  };
  Reports?: DeviceReports;
  /** A part of the device's settings, and what these leave out. */
  ConfigureUi?: {
    Js?: ComponentType<DeviceSettingsProps>;
    /** Saves what `Js` has told by `onCustomDataChangeEvent`. The app saves all other changes. */
    JsSaveFunction?: (edits: { device: Device; changes: any }) => Promise<unknown>;
    NameHide?: boolean;
    LocationHide?: boolean;
    ActivityLogHide?: boolean;
  };
  /** The page with the facts about it. */
  DeviceInfo?: DeviceInfoDeclaration;
  /** The same, if there is no `DeviceInfo`. */
  Info?: DeviceInfoDeclaration;

  // Rules

  /** What they can ask it. */
  InteractionCapabilities?: InteractionCapabilityDeclaration[];
  /** What they can tell it to do. */
  ActionMapping?: ActionMappingDeclaration[];
  ScenarioJsValueFunction?: ValueText;
  PredefinedScenarioJsValueFunction?: TemplateValueText;
  /** Capability class → UIDs of what a ready-made rule recommends to those who have no such device. */
  PredefinedRequiredDevices?: Record<string, string[]>;
  /** What is sent or compared where no capability says it. */
  Action?: string;
  StateName?: string;
  /** Rules join it to the heating circuits of its room. These two undo that when it leaves the home, or the room. */
  IsHeatingDevice?: boolean;
  DeleteHeatingCircuits?: (rules: { heatingControllerInteractions: InteractionDto[] }) => Promise<unknown>;
  RemapClimateHierarchy?: (change: RoomChange) => Promise<unknown>;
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
  /** The home categories that show it, by their `CategoryId`, such as "LightingId". */
  Categories?: string[];
  /** Not offered when a device is added. */
  DisableInclusion?: boolean;
  /** With "fan" it can protect a room from mould. */
  UseCaseType?: string[];
}

/** One thing that the tile shows or does. */
export interface SummaryEntry {
  DisplayType: 'Text' | 'Value' | 'Switch' | 'IconSwitch' | 'UpDownButtons' | 'Lock' | 'Custom';
  /** If none of the `InteractionCapabilities` has it, or only a hidden one, the entry is left out. */
  CapabilityType?: string;
  /** The state that it is about. A lock has none. */
  Property?: string;
  /** "True": on the device's page only; "False": in lists only. */
  ExtendedView?: 'True' | 'False';
  /** Tags that the device must have. */
  ShowWhen?: { ConfigName: string; Value: unknown }[];
  /** Before a text or value. */
  DisplayText?: Tag;
  /** State → text; of a switch "true" and "false". `AltText` of the first entry is read out for the device's icon. */
  DisplayValues?: Record<string, Tag>;

  /** Of a value. */
  Unit?: Tag;
  NumberOfDecimals?: number;

  /** Of a switch that turns a number from `Min` to `Max`. */
  PropertyType?: 'integer' | 'float';
  /** It shows that number in place of "On". */
  ShowValue?: boolean;
  /** Also where the buttons end. */
  Max?: number | string;
  Min?: number | string;
  /**
   * Of the buttons: 1 is up, -1 down, and 0 stops. What it orders at once for 0 is a stop, which never comes too late, unless the
   * same action has set the motor going. Elsewhere the app knows a stop by its `type`, which begins with "Stop".
   */
  JsFunction?: (capabilityId: string | undefined, direction: 1 | 0 | -1) => unknown;

  /** Of a custom entry, at the right … */
  CustomControlJsPage?: ComponentType<TileControlProps>;
  /** … and below the name. */
  CustomTextJsPage?: ComponentType<TileControlProps>;
}

/**
 * An answer with the `resultCode` "UnexpectedFailure" says that the door didn't obey. The texts of its dialogs have tags of
 * the app's choice: `demo/plugins/devices/openings.ts` has them all.
 */
interface Locking {
  Lock?: (capabilityId: string, pin?: string) => Promise<unknown>;
  /**
   * 5 s after the tap, when nobody may stand at the door any more, the app refuses to send the order: posting it fails. It
   * can do so only while this promise lasts, so let it end when the door has answered, not when the order is posted. And it
   * knows the order by its `type`, which begins with "Unlock", and questions by theirs, which begins with "Get".
   */
  Unlock?: (capabilityId: string, pin?: string) => Promise<unknown>;
  /** Asked after a wrong PIN. */
  GetPinLockState?: (capabilityId: string) => Promise<unknown>;
}

export interface DeviceInfoDeclaration {
  /** An address, in which "{helpUrl}" and its like are filled in. */
  HelpLink?: string;
  HideFirmware?: boolean;
  HideUpdateBtn?: boolean;
  HideSerial?: boolean;
  CustomJsPage?: ComponentType<{ deviceId: string }>;
  Properties?: InfoProperty[];
}

/** One fact. */
export interface InfoProperty {
  DisplayName: Tag;
  PropertySource:
    | 'CapabilityState'
    | 'CapabilityConfig'
    | 'DeviceState'
    | 'DeviceConfig'
    /** A member of the device's record. */
    | 'DeviceProperties'
    /** What `GetFriendlyName` answers. */
    | 'FriendlyName'
    | 'Link';
  /** What it is called there. */
  PropertyName?: string;
  CapabilityType?: string;
  /** The unit itself, not a tag. */
  Unit?: string;
  /** Answers what is shown, or a list of elements. */
  ProcessData?: (value: unknown, deviceId: string) => unknown;
  /** Of a link. "Empty": there is nothing to show. */
  Url?: string;
  Title?: Tag;
}

/** Comes twice: with the rule that joined the device to the circuits of the room, then with the device to leave out there. */
export interface RoomChange {
  /** The room that it has left. */
  locationId: string;
  interaction?: InteractionDto;
  deviceId?: string;
  excludedDeviceId?: string;
}

/** The plug-in that serves a device, and the entry of its `SupportedDevices` that does. Both absent: none serves it. */
export interface DevicePluginEntry {
  plugin?: PluginRecord;
  supportedDevice?: SupportedDevice;
}
