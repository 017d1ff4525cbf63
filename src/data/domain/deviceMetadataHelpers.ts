import type { Device } from '../../records/records.ts';
import type { Wording } from '../../records/wording.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getPluginEntry } from './deviceHelpers.ts';

/** What a device is used as; its plug-in declares the choice. */
export interface DeviceUseType {
  Id: string;
  Icon?: string;
  /** Ids of the home categories. */
  Categories?: string[];
  /** Not offered when a device is added. */
  DisableInclusion?: boolean;
  [member: string]: any;
}
export interface DeviceTypeCategory {
  Id: string;
  Types?: DeviceUseType[];
}

/** The entry of the device's plug-in that its tags name. */
export function getSupportedDeviceTypeCategory(device: Device): DeviceUseType | undefined {
  const { typeCategory, type } = device.tags ?? {};
  if (!typeCategory || !type) return undefined;
  const categories: DeviceTypeCategory[] | undefined = entityCache.devicePluginByDeviceId.get(device.id)
    ?.supportedDevice?.TypeCategories;
  return categories?.find(({ Id }) => Id === typeCategory)?.Types?.find(({ Id }) => Id === type);
}

export const getIconForDevice = (device: Device): string | undefined =>
  getSupportedDeviceTypeCategory(device)?.Icon;

export const getAltTextForDeviceIcon = (device: Device): string =>
  entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.DeviceSummary?.[0]?.DisplayValues
    ?.AltText ?? '';

export const getLocalisationByDeviceId = (deviceId: string): Wording | undefined =>
  entityCache.devicePluginByDeviceId.get(deviceId)?.plugin?.localization;
/** @public */
export const getLocalisationMetaDataByDeviceId = getLocalisationByDeviceId;

export const getLocalizationByDeviceUid = (uid: string): Wording | undefined =>
  entityCache.devicePluginByUid.get(uid)?.plugin?.localization;
export const getLocalisationMetaData = (device: Device): Wording | undefined =>
  getPluginEntry(device).plugin?.localization;
