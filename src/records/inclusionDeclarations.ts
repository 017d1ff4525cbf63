import type { ComponentType } from 'react';
import type { FileName, Tag } from './names.ts';
import type { Device, Product } from './records.ts';

/** How a plug-in has its devices added, and what it says about their driver or its service. */

/** What a plug-in says of all its devices, and each entry of its `SupportedDevices` of one kind. */
export interface Introduction {
  /** "Window sensor"; of a service: what it does. */
  Description?: Tag;
  /** "Window sensors": leads from a device to the facts about it. */
  PluralDescription?: Tag;

  /** Where the catalogue of devices to add lists it. Kinds are listed one by one if one of them has a `PreDetection`. */
  DeviceCategories?: Tag[];
  /** The page that presents it there. Without a text it is left out. */
  Intro?: { HtmlTag?: Tag };
  Image?: FileName;
  PreDetection?: PreDetection;

  /** By the names that other members call them by. Most are given `InclusionPageProps`, some `SettingsPageProps`. */
  JsPages?: Record<string, ComponentType<any>>;
}

/** The radio that the central unit needs. */
export type Layer = 'Zelvio';

/** The search for a new device, and what comes before it. */
export interface PreDetection {
  /** Resolves when the driver is there, and need not be installed. */
  Check?: () => Promise<unknown>;
  Layer?: Layer;
  Content?: DeclaredPage[];
  /** With both of them the central unit looks for devices of this product alone. */
  DetectionProductName?: string;
  DetectionProductVersion?: string;
  /** A setting. A found device that has -1 there isn't listed: a page of the plug-in chooses it. */
  SkipListOfDevicesIfConfigNameEmpty?: string;
  /** What the user reads when nothing was found … */
  TimeOutPredetectHtmlTag?: Tag;
  /** … or one of the `JsPages`. */
  TimeOutJsPageName?: string;
}

/** A page on the way of a new device. The first of its members counts. Its title can be a text `CustomPrepareTag`. */
export interface DeclaredPage {
  HtmlTag?: Tag;
  /** One of the `JsPages`. */
  JsPageName?: string;
  /** One of the app's: for the room, the use or the name. */
  FrameworkPage?: 'AddLocation' | 'AssignUse' | 'NameDevice';
}

/** About a driver or a service. */
export interface PluginInfo {
  /** What its page shows. That of a driver tells by `onChangeCallback` that there is something to save. */
  CustomUiJsPage?: ComponentType<any>;
  /** Is given that component as it stands on the driver's page. */
  JsSaveFunction?: (page: any) => Promise<unknown>;
  NoSaveButton?: boolean;
  SettingsCustomUiJsPage?: ComponentType<any>;
  /** What the page that presents a service shows in place of its name and `GetServiceDescription`. */
  ServiceDetailsCustomUiJsPage?: ComponentType<any>;
  /** In place of `Description`. */
  GetServiceDescription?: (product: Product | undefined) => string;
  /** Without it a service is active when it is installed. */
  JsIsActiveFunction?: (product: Product | undefined) => 'Active' | 'Inactive' | 'Error' | boolean;
  /** What tells a device from others of its kind, such as its address. */
  GetFriendlyName?: (config: Device['config']) => string | undefined;
  ShcRebootAfterDriverInstall?: boolean;
  /** Addresses, in which "{helpUrl}" and its like are filled in. */
  SpecificationOfServicesUrl?: string;
  ReleaseNotesUrl?: string;
}
