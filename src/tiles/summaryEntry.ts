import type { ComponentType } from 'react';
import { getDeviceSummaryInfo } from '../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Device } from '../records/records.ts';
import { isServedBy } from '../rules/offer/scenarioCapability.ts';
import { ScenarioCapabilityList } from '../rules/offer/scenarioCapabilityList.ts';

/** One thing that a plug-in lets the tile of its device show or do. Texts are tags of the plug-in's wording. */
export interface SummaryEntry {
  DisplayType: string;
  CapabilityType?: string;
  /** The state that it is about. A lock has none. */
  Property?: string;
  /** "True": on the device page only; "False": in lists only. */
  ExtendedView?: string;
  /** Tags that the device must have. */
  ShowWhen?: { ConfigName: string; Value: unknown }[];
  DisplayValues?: Record<string, string>;
  PropertyType?: string;
  Max?: number | string;
  Min?: number | string;
  ShowValue?: boolean;
  NumberOfDecimals?: number;
  DisplayText?: string;
  Unit?: string;
  JsFunction?: (capabilityId: string | undefined, direction: 1 | 0 | -1) => unknown;
  CustomControlJsPage?: ComponentType<any>;
  CustomTextJsPage?: ComponentType<any>;
}

/** What the device can really show. An entry for a capability counts only if rules may ask about that capability. */
export function getAvailableDeviceSummaryInfo(device: Device): SummaryEntry[] {
  // The device itself may have been updated beyond its plug-in.
  const { supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
  const plugin = ScenarioCapabilityList.plugins.find(
    ({ deviceUid }) => deviceUid === supportedDevice?.DeviceUid,
  );
  if (!plugin) return [];
  const entries: SummaryEntry[] = getDeviceSummaryInfo(device.id) ?? [];
  const types = new Set(
    plugin.conditionCapabilities
      .filter((capability) => isServedBy(capability, device))
      .map(({ capabilityType }) => capabilityType),
  );
  return entries.filter(({ CapabilityType }) => !CapabilityType || types.has(CapabilityType));
}

export const isShownIn = (
  { ExtendedView, ShowWhen }: SummaryEntry,
  device: Device,
  extendedViewTag: string | undefined,
): boolean =>
  (!ExtendedView || ExtendedView === extendedViewTag) &&
  (!ShowWhen || ShowWhen.every(({ ConfigName, Value }) => device.tags && device.tags[ConfigName] === Value));
