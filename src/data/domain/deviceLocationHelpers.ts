/*
 * Finds out which room devices are in, and adds and removes rooms. Devices and rooms are matched
 * by the id taken from the device's location. A change to the rooms goes to the home first,
 * through `assure` or `removeRecord`, and a system action announces it here only after that has
 * completed. A refused request therefore rejects and leaves the rooms here as they were.
 */
import { isEqual } from 'es-toolkit';
import { log } from '../../log/log.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device, Location } from '../../records/records.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { deleteLocation, fetchLocation, postLocation } from '../transport/homeOperations.ts';
import { createDeviceLocationDTO } from './actionRecords.ts';
import { assure, removeRecord } from './assure.ts';
import { isVrcc } from './deviceHelpers.ts';
import { getFirstIdFromLocationPathArray, getLocationNameOf } from './locationHelpers.ts';
import { isVariableActuator } from './variableActuators.ts';

const { devices } = entityCache;

const locationIdOf = (device: Device | undefined) => getFirstIdFromLocationPathArray(device?.location);

/**
 * Undefined for an unknown device as well as for one that is in no room.
 */
export const getLocationIdForDevice = (deviceId: string): string | undefined =>
  locationIdOf(devices.get(deviceId));

/** Without a location: the devices that are in none. */
export const filterDevicesForLocation = (
  list: readonly Device[],
  location: Pick<Location, 'id'> | undefined,
  withoutVrccs = false,
): Device[] =>
  list.filter((device) => locationIdOf(device) === location?.id && !(withoutVrccs && isVrcc(device)));

export const getDevicesForLocation = (
  location: Pick<Location, 'id'> | undefined,
  withoutVrccs = false,
): Device[] => filterDevicesForLocation(devices.getAll(), location, withoutVrccs);

export const isVrccForLocation = (locationId: string): boolean =>
  getDevicesForLocation({ id: locationId }).some(isVrcc);

/** Whoever tries again after a failure takes the same id: the room may come yet. */
export async function addLocation(values: { id: string; name: string; type: string }): Promise<void> {
  const location = createDeviceLocationDTO(values);
  // `isIn` compares the whole config in depth, so a stored room with this id but another name or
  // type does not count as the one sent.
  await assure({
    send: () => postLocation(location),
    read: () => fetchLocation(location.id, true),
    isIn: (stored) => stored && isEqual(stored.config, location.config),
  });
  // A rejection above skips this and reaches the caller, so no room is announced that the home has
  // refused.
  systemActions.addLocation(location);
}

export async function removeLocation({ id }: Pick<Location, 'id'>): Promise<void> {
  await removeRecord(
    () => deleteLocation(id),
    () => fetchLocation(id, true),
  );
  systemActions.removeLocation(id);
}

export function getLocationNameForDevice(deviceId: string): string | undefined {
  const device = devices.get(deviceId);
  const entry = entityCache.devicePluginByDeviceId.get(deviceId);
  // An entry without a plug-in is enough here, as only states need its wording. If the device or
  // its entry is missing, this is logged and the result is undefined.
  if (device && entry) return calculateLocationNameForDevice(device, entry.plugin);
  log.error(
    'This device did not get threw storage dictionaries related to device-plugin, the deviceId is: ',
    deviceId,
  );
  return undefined;
}

/** States are in no room; their plug-in has a word for that. */
export const calculateLocationNameForDevice = (device: Device, plugin?: PluginRecord): string | undefined =>
  plugin && isVariableActuator(device)
    ? metadataLocalise(plugin.localization, 'StateTag')
    : getLocationNameOf(device);
