/*
 * Turns the capabilities that the home reports into flat configs, and finds cached configs by
 * device, by capability and by type. The look-ups read two indexes over the same cached
 * collection, which follow its writes, so they answer without a request. Loading all capabilities
 * only returns them, and storing is left to the caller; a single one that is fetched goes on to
 * the stores as a system action.
 */
import type { Capability, CapabilityConfig, Device } from '../../records/records.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { getAllCapabilities, fetchCapability } from '../transport/homeOperations.ts';
import { indexBy } from './cacheIndex.ts';
import { getUnderlyingDeviceIds } from './deviceHelpers.ts';

/**
 * In a config `id` is the device's, so one key can hold several records, in the order of the
 * cache.
 */
const configsByDevice = indexBy(entityCache.capabilityConfigs, ({ id }) => id);
const configsByCapability = indexBy(entityCache.capabilityConfigs, ({ capabilityId }) => capabilityId);

/** Nothing for a capability without a device. */
export function transformCapability({ id, device, type, config }: Capability): CapabilityConfig | undefined {
  // A capability `9` with the device link `/device/d` becomes `id` `d` and `capabilityId` `9`.
  return device ? { id: getIdFromLinkPath(device), capabilityId: id, device, type, config } : undefined;
}

export async function loadCapabilitiesConfig(): Promise<CapabilityConfig[]> {
  const capabilities: Capability[] = await getAllCapabilities();
  return capabilities.map(transformCapability).filter((config) => config !== undefined);
}

/** Fetches one capability and files it. */
export async function updateCapabilityConfigOnClientSide(
  capabilityId: string,
): Promise<CapabilityConfig | undefined> {
  // When the request fails, the error goes to the caller and nothing is filed.
  const config = transformCapability(await fetchCapability(capabilityId));
  updateCapabilityConfig(capabilityId, config);
  return config;
}

export function updateCapabilityConfig(capabilityId: string, config: CapabilityConfig | undefined): void {
  // Drops a config that is missing, as for a capability without a device, or that belongs to
  // another capability.
  if (config?.capabilityId === capabilityId) systemActions.changeCapability(config);
}

/**
 * A copy, because the index hands the same list to everyone until the next write: sorting or
 * extending it would spoil later look-ups.
 */
export const getDeviceCapabilityArray = (deviceId: string): CapabilityConfig[] => [
  ...configsByDevice(deviceId),
];

/**
 * An unknown id gives an empty list, and so undefined.
 */
export const getCapability = (capabilityId: string): CapabilityConfig | undefined =>
  configsByCapability(capabilityId)[0];

export const getCapabilityByDeviceIdAndCapabilityType = (
  deviceId: string,
  type: string,
): CapabilityConfig | undefined => configsByDevice(deviceId).find((config) => config.type === type);

export const getCapabilitiesByDeviceIdAndCapabilityType = (
  deviceId: string,
  type: string,
): CapabilityConfig[] => getCapabilitiesByDeviceIdAndCapabilityTypes(deviceId, [type]);

/**
 * The result keeps the order of the cache, not that of `types`.
 */
export const getCapabilitiesByDeviceIdAndCapabilityTypes = (
  deviceId: string,
  types: readonly string[],
): CapabilityConfig[] => configsByDevice(deviceId).filter(({ type }) => types.includes(type));

/** Of each device the first capability of the type. */
export const getCapabilitiesByDeviceIdsAndCapabilityType = (
  devices: readonly Pick<Device, 'id'>[],
  type: string,
): CapabilityConfig[] =>
  devices
    .map(({ id }) => getCapabilityByDeviceIdAndCapabilityType(id, type))
    .filter((config) => config !== undefined);

/**
 * Unlike `getCapability`, this finds nothing when the capability belongs to another device.
 */
export const getCapabilityForCapabilityId = (
  deviceId: string,
  capabilityId: string,
): CapabilityConfig | undefined =>
  configsByDevice(deviceId).find((config) => config.capabilityId === capabilityId);

/** Compound devices have compound capabilities; all others have plain ones. */
export function filterCapabilityByDeviceUnderlyingIds(
  configs: readonly (CapabilityConfig | undefined)[],
  device: Device,
): CapabilityConfig[] {
  const isCompound = getUnderlyingDeviceIds(device).length > 0;
  // Missing entries are dropped, and an empty `underlyingCapabilityIds` counts as plain.
  return configs.filter(
    (entry) => entry !== undefined && Boolean(entry.config?.underlyingCapabilityIds) === isCompound,
  ) as CapabilityConfig[];
}
