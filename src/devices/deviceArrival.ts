import { updateUserStorageCategoryOptionsForDevice } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { withDefaultTags } from '../data/domain/deviceCategoryHelpers.ts';
import { getUnderlyingDeviceIds } from '../data/domain/deviceHelpers.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { addDevicePluginInStorage, addItemInDeviceIDAndUID } from '../plugins/devicePluginDictionary.ts';
import type { Device } from '../records/records.ts';

const { deviceType } = staticConfig.generalStatic;

/** Takes an arrived or changed device into the app. The category options need its plug-in entry. */
export function addOrUpdateDevice(given: Device): void {
  const device = completeDevice(given);
  addDevicePluginInStorage(device);
  systemActions.addOrUpdateDevice(device);
  updateUserStorageCategoryOptionsForDevice(device);
}

/**
 * Notes the id of a device that an answer or an event has brought, and gives it as the app keeps it: with its default use,
 * and with plain ids where the back end names the devices of a room climate control by links.
 */
export function completeDevice(given: Device): Device {
  const device = withDefaultTags(given);
  addItemInDeviceIDAndUID(device);
  if (device.type !== deviceType.VRCC || !device.config?.underlyingDeviceIds) return device;
  const underlyingDeviceIds = getUnderlyingDeviceIds(device).join(',');
  return { ...device, config: { ...device.config, underlyingDeviceIds } };
}
