/*
 * Sorts the devices of a category into those that it shows itself, those behind the room climate
 * and its cameras, and finds the categories and uses that devices belong to. Categories and
 * plug-ins are read from entityCache at each call, so an answer holds only for what is cached by
 * then. Cameras are set apart only where the category is a camera module.
 */
import {
  getDeviceCategoryList,
  getTypeCategoriesForDevice,
  isCameraDevice,
} from '../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { getCategoryName } from './categoryHelpers.ts';

export const getCategoryById = (categoryId: string): CategoryRecord | undefined =>
  entityCache.categories.first(({ CategoryId }) => CategoryId === categoryId);

export interface CategoryDevices {
  categoryItems: Device[];
  /** The devices behind the room climate. */
  subCategoryItems: Device[];
  cameraItems: Device[];
}

export function getCategoryItems(
  { CategoryId, IsCameraModule }: CategoryRecord,
  devices: readonly (Device | undefined)[],
): CategoryDevices {
  const groups: CategoryDevices = { categoryItems: [], subCategoryItems: [], cameraItems: [] };
  for (const device of devices) {
    if (!device) continue;
    // The climate is asked first, so a camera in it is never set apart. Here a device without a
    // plug-in is left out with a warning, while other categories keep it.
    if (CategoryId === 'ClimateId') {
      const plugin = entityCache.devicePluginByDeviceId.get(device.id)?.plugin;
      if (!plugin) log.warn('Error getting plugin of (climate) device: ', device.id);
      else if (plugin.type === 'device' && plugin.Type === 'Virtual') groups.categoryItems.push(device);
      else groups.subCategoryItems.push(device);
    } else if (IsCameraModule && isCameraDevice(device.id)) groups.cameraItems.push(device);
    else groups.categoryItems.push(device);
  }
  return groups;
}

export const getAllCameraItemsForCategory = (
  category: CategoryRecord,
  devices: readonly Device[],
): Device[] => (category.IsCameraModule ? getCategoryItems(category, devices).cameraItems : []);

export function getCategoryIconsAndCategoryNames(
  device: Device | undefined,
): { name: string; icon: string | undefined }[] {
  if (!device) {
    log.error('Error getting Device CategoryIcons because the Device was not found.');
    return [];
  }
  // An id whose category isn't cached gives undefined and is dropped, so the result may be shorter
  // than the device's own list.
  return getDeviceCategoryList(device)
    .map(getCategoryById)
    .filter((category) => category !== undefined)
    .map((category) => ({ name: getCategoryName(category), icon: category.Icon }));
}

export interface TypeCategoryGroup {
  id: string;
  name: string;
  devices: Device[];
  Types: string[];
}

/** Empty groups, one for each use that a device of the home can have. */
export function getAllTypeCategories(): TypeCategoryGroup[] {
  // The first device with a use names its group, from the texts of its plug-in; later ones with
  // the same id are skipped. The Map keeps the order in which the uses were met.
  const groups = new Map<string, TypeCategoryGroup>();
  for (const device of entityCache.devices.getAll()) {
    for (const { typeCategoryId: id } of getTypeCategoriesForDevice(device.id)) {
      if (groups.has(id)) continue;
      const wording = entityCache.devicePluginByDeviceId.get(device.id)?.plugin?.localization;
      groups.set(id, { id, name: metadataLocalise(wording, id), devices: [], Types: [] });
    }
  }
  return [...groups.values()];
}
