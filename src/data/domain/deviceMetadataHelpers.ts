/*
 * Reads use types, icons and wording for devices out of the plug-in entries in the entity cache,
 * which are found by device id or by UID. Where something is missing on the way, the result is
 * undefined, or an empty string for the alternative text.
 */
import type { DeviceUseType } from '../../records/pluginRecord.ts';
import type { Device } from '../../records/records.ts';
import type { Wording } from '../../records/wording.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getPluginEntry } from './deviceHelpers.ts';

/** The entry of the device's plug-in that its tags name. */
export function getSupportedDeviceTypeCategory(device: Device): DeviceUseType | undefined {
  const { typeCategory, type } = device.tags ?? {};
  if (!typeCategory || !type) return undefined;
  const categories = entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.TypeCategories;
  // The type is sought only within the tagged category, so a type id that exists just under
  // another category gives undefined.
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
/**
 * Unlike the look-up by id, this falls back to the entry under the device's UID.
 */
export const getLocalisationMetaData = (device: Device): Wording | undefined =>
  getPluginEntry(device).plugin?.localization;
