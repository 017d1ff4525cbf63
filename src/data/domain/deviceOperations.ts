import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Capability, Device } from '../../records/records.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { replaceLostEvent } from '../events/eventSequencer.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import {
  fetchCapability,
  fetchDevice,
  postDevice,
  postDeviceDiscoveryAction,
  putDevice,
} from '../transport/homeOperations.ts';
import {
  createActivateDeviceDiscoveryRequest,
  createDeactivateDeviceDiscoveryRequest,
} from './actionRecords.ts';
import { assure } from './assure.ts';
import { indexBy } from './cacheIndex.ts';
import { isSame } from './changeRecord.ts';
import { isShcClassic } from './currentShc.ts';
import { getLocalizedTypeCategoriesAndTypesForDevice } from './deviceCategoryHelpers.ts';
import { byCategories, byLocations, byTypes } from './deviceFilters.ts';
import { waitForDeviceUpdated } from './eventWaiters.ts';
import { tellIfRefused } from './tellIfRefused.ts';
import { getUtilityId } from './utilityId.ts';

const { PRODUCT_TYPE } = staticConfig.generalStatic;
const { devices } = entityCache;

// Look-ups

const devicesByUtility = indexBy(devices, getUtilityId);

export const getDevice = (deviceId: string): Device | undefined => devices.get(deviceId);
export const getDeviceByUtilityId = (utilityId: string): Device | undefined => devicesByUtility(utilityId)[0];

export const getDevicesByTypes = (types: readonly string[]): Device[] => devices.filter(byTypes(types));
export const getDevicesByCategories = (typeCategories: readonly string[]): Device[] =>
  devices.filter(byCategories(typeCategories));
export const getDevicesByLocations = (locations: readonly string[]): Device[] =>
  devices.filter(byLocations(locations));
export const getDevicesByCategoriesAndLocations = (
  typeCategories: readonly string[],
  locations: readonly string[],
): Device[] => getDevicesByCategories(typeCategories).filter(byLocations(locations));

/** Devices whose user has not chosen yet what they are used as. */
export function getDevicesWithoutType(list: readonly Device[]): Device[] {
  return list.filter((device) => {
    const { typeCategory, type } = device.tags ?? {};
    const isOpen =
      typeCategory === '' ||
      (!typeCategory && !type) ||
      (typeCategory === 'TCOtherId' && type === 'TOtherId');
    return isOpen && getLocalizedTypeCategoriesAndTypesForDevice(device).length > 0;
  });
}

export function isHalvexDevice(device: Device | undefined): boolean {
  if (!device) log.warn('isHalvexDevice: The device is not defined.');
  return device?.product === PRODUCT_TYPE.HALVEX_BLE;
}

// Saving and arrival

/** By device. A save that a newer one has overtaken ends after it. */
const lastSaves = new Map<string, object>();

/** A plug-in may hand in the device as it was found, when the home had not given it any yet. */
const withItsCapabilities = (device: Device): Device => {
  const known = devices.get(device.id);
  return known ? { ...device, capabilities: known.capabilities } : device;
};

/**
 * For plug-ins, which hand in a whole record. Completes in any case, so that only the app can tell of a failed save, which
 * leaves its own record as it was.
 */
export async function saveDevice(device: Device): Promise<void> {
  const save = {};
  lastSaves.set(device.id, save);
  const isOvertaken = () => lastSaves.get(device.id) !== save;
  // What is sent once, such as a camera's password, must not be stored.
  const { volatile: _sentOnce, ...stored } = withItsCapabilities(device);
  const saving = assure({
    send: () => putDevice(withItsCapabilities(device)),
    read: () => fetchDevice(device.id, true),
    isIn: (now) => isOvertaken() || (now && isSame({ ...now, ...stored }, now)),
  });
  if (!(await tellIfRefused(saving, 'SaveConfigError'))) return;
  if (isOvertaken()) return;
  systemActions.addOrUpdateDevice(withItsCapabilities(stored));
}

/** Those that cannot be read come when the home is loaded next. */
async function fetchCapabilitiesOf({ capabilities = [] }: Device): Promise<Capability[]> {
  const answers = await Promise.allSettled(
    capabilities.map((link) => fetchCapability(getIdFromLinkPath(link), true)),
  );
  return answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
}

/** Completes once the home has the new device. */
export async function addDevice(device: Device): Promise<void> {
  const stored = await assure({
    send: () => postDevice(device),
    told: waitForDeviceUpdated(device.id),
    read: () => fetchDevice(device.id, true),
    isIn: Boolean,
  });
  if (stored) replaceLostEvent({ devices: [stored], capabilities: await fetchCapabilitiesOf(stored) });
}

// Discovery

export const activateDeviceDiscovery = async (productType?: string) =>
  postDeviceDiscoveryAction(createActivateDeviceDiscoveryRequest(productType));

export const deactivateDeviceDiscovery = async () =>
  postDeviceDiscoveryAction(createDeactivateDeviceDiscoveryRequest());

/** On a classic unit all devices belong to the unit's own product. */
export const getProductType = (productType: string): string =>
  isShcClassic() ? PRODUCT_TYPE.CORE : productType;
