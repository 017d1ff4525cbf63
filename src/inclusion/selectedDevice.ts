import {
  getLocalizedTypeCategoriesAndTypesForDevice,
  getLocalizedTypeForDevice,
  type LocalizedTypeCategory,
} from '../data/domain/deviceCategoryHelpers.ts';
import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { getFirstIdFromLocationPathArray, getLocationById } from '../data/domain/locationHelpers.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import type { Device, Location } from '../records/records.ts';

/** The device that is being added. */
export const getSelectedDevice = (): Device | undefined =>
  getStore('detectedDevices').getSelectedDeviceData();

/** The room that was chosen for it. */
export function getDeviceLocation(device = getSelectedDevice()): Location | undefined {
  if (device) return getLocationById(getFirstIdFromLocationPathArray(device.location));
  log.error('Error: Detected Device event not found!');
  return undefined;
}

/** True when there was nothing to choose and the only use is taken; else what there is to choose from. */
export function inferTypeAndTypeCategory(): true | LocalizedTypeCategory[] | undefined {
  const categories = getLocalizedTypeCategoriesAndTypesForDevice(getSelectedDevice());
  const [category] = categories ?? [];
  if (categories?.length !== 1 || category?.types.length !== 1) return categories;
  deviceDetectionActions.typeAndTypeCategorySelected(category.types[0]!.value, category.value);
  return true;
}

/** What it is used as. */
export function getDefaultDeviceName(): string {
  const device = getSelectedDevice();
  const type = device?.tags?.type;
  return (type && getLocalizedTypeForDevice(getDeviceUid(device), type)) || '';
}
