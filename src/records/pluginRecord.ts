import type { ComponentType } from 'react';
import type { RawPlugin } from './records.ts';
import type { ActionMappingDeclaration, InteractionCapabilityDeclaration } from './ruleDeclarations.ts';
import type { Wording } from './wording.ts';

export interface PluginRoute {
  url: string;
  component: ComponentType<any>;
  menu?: boolean;
}

export interface SupportedDevice {
  DeviceUid: string;
  InteractionCapabilities?: InteractionCapabilityDeclaration[];
  ActionMapping?: ActionMappingDeclaration[];
  [member: string]: any;
}

/** A plug-in after its script ran: the raw record, overlaid by what the script exports. */
export interface PluginRecord extends RawPlugin {
  localization?: Wording;
  ProductType?: string;
  SupportedDevices?: SupportedDevice[];
  Routes?: PluginRoute[];
  Messages?: Record<string, any>;
  [member: string]: any;
}

/** The plug-in that serves a device, and the entry of its `SupportedDevices` that does. Both absent: none serves it. */
export interface DevicePluginEntry {
  plugin?: PluginRecord;
  supportedDevice?: SupportedDevice;
}

/** A category of the home screen in its place. */
export interface SortedCategory {
  id: string;
  category: PluginRecord;
  visible: boolean;
}
