import { log } from '../../log/log.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device, Location } from '../../records/records.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { createDeviceLocationDTO } from '../transport/actionRecords.ts';
import { deleteLocation as removeFromServer, postLocation } from '../transport/homeOperations.ts';
import { isVrcc } from './deviceHelpers.ts';
import {
  getFirstIdFromLocationPathArray,
  getLocationNameForDevice as nameByLink,
} from './locationHelpers.ts';
import { isVariableActuator } from './variableActuators.ts';

const { devices, locations } = entityCache;

const locationIdOf = (device: Device | undefined) => getFirstIdFromLocationPathArray(device?.location);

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

/**
 * Completes with the location's id, with nothing when it could not be saved. One that is there already gets the name and
 * the type, and keeps what else its record holds.
 */
export async function addLocation(values: {
  id?: string;
  name: string;
  type: string;
}): Promise<string | undefined> {
  const created = createDeviceLocationDTO(values);
  const known = locations.get(created.id);
  const location = known ? { ...known, config: { ...known.config, ...created.config } } : created;
  try {
    await postLocation(location);
  } catch (error) {
    log.error('Error when adding a location', error);
    return undefined;
  }
  locations.define(location.id, location);
  return location.id;
}

/** Completes with the id, with nothing when the location could not be deleted. */
export async function deleteLocation({ id }: Pick<Location, 'id'>): Promise<string | undefined> {
  try {
    await removeFromServer(id);
  } catch (error) {
    log.error('Error when deleting a location', error);
    return undefined;
  }
  void locations.undefine(id);
  return id;
}

export function getLocationNameForDevice(deviceId: string): string | undefined {
  const device = devices.get(deviceId);
  const entry = entityCache.devicePluginByDeviceId.get(deviceId);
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
    : nameByLink(device);
