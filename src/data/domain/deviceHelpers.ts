/*
 * Derives from the shared `entityCache` what is asked about devices: UIDs, names, plug-in entries,
 * thermostats, room climate controls and display order. Two indexes over the device cache serve
 * look-ups by full UID and by capability id. Checks for a kind of device compare the UID without
 * its version, after `getConvertedDeviceUid` has turned the standard UID into the one that a
 * classic unit uses. Their results therefore depend on the unit that is current at the time of the
 * call.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { DevicePluginEntry, PluginRecord } from '../../records/pluginRecord.ts';
import type { Device } from '../../records/records.ts';
import { getEntityIdFromDevice, getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { entityCache } from '../storage/entityCache.ts';
import { indexBy } from './cacheIndex.ts';
import { isShcClassic, isShcQuorelOrVirtual } from './currentShc.ts';
import { callPlugin } from './pluginCalls.ts';

const { deviceType, deviceUIds, clasicDeviceUIds } = staticConfig.generalStatic;

const { devices } = entityCache;
/**
 * The key includes the version, so devices of one kind but of different versions are filed apart.
 */
const devicesByUid = indexBy(devices, (device) => getDeviceUid(device));
/**
 * A device is filed under each of its capability ids, with a link such as '/capability/2' cut down
 * to '2'. Callers must therefore ask by plain id.
 */
const devicesByCapability = indexBy(devices, ({ capabilities }) => capabilities?.map(getIdFromLinkPath));

// UIDs and names

/** "WenraDevices.ORX.KLN.1.0" */
export function getDeviceUid(device: Device): string;
export function getDeviceUid(device: Device | undefined): string | undefined;
export function getDeviceUid(device: Device | undefined): string | undefined {
  return device && [device.product, device.type, device.version].join('.');
}

/** "WenraDevices.ORX.KLN" */
export function getDeviceUIdWithoutVersion(device: Device): string;
export function getDeviceUIdWithoutVersion(device: Device | undefined): string | undefined;
export function getDeviceUIdWithoutVersion(device: Device | undefined): string | undefined {
  return device && `${device.product}.${device.type}`;
}

/**
 * The product itself consists of two parts: 'WenraDevices.ORX.KLN.1.0' gives 'WenraDevices.ORX'.
 */
export const getProductFromUid = (uid: string): string => uid.split('.').slice(0, 2).join('.');

/** A classic unit names some kinds of devices otherwise. */
export function getConvertedDeviceUid(uid: string): string {
  if (!isShcClassic()) return uid;
  // Goes from the value back to its key, because the classic names are filed under the same kinds.
  // The whole UID is compared, so it must be given without a version.
  const kind = Object.entries(deviceUIds).find(([, value]) => value === uid)?.[0];
  return (kind && clasicDeviceUIds[kind]) || uid;
}

/**
 * The spread gives the caller an array of its own, so sorting or changing it leaves the index
 * alone.
 */
export const getDevicesByDeviceUid = (uid: string): Device[] => [...devicesByUid(uid)];

export function getDevicesByDeviceUidList(uids?: readonly string[]): Device[] {
  return uids ? devices.filter((device) => uids.includes(getDeviceUid(device))) : [];
}

/**
 * With `||` an empty name becomes 'not found' too, not just a missing one.
 */
export const getNameOf = (device: Device | undefined): string => device?.config?.name || 'not found';

/** The plug-in may name its devices itself. */
export function getCustomNameOf(device: Device): string {
  // If the plug-in's function is missing or yields null or undefined, the stored name is used. An
  // empty string from it would stand, because of `??`.
  const supportedDevice = entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice;
  return callPlugin<string>(() => supportedDevice?.GetDeviceName?.(device)) ?? getNameOf(device);
}

export const getDeviceName = (deviceId: string): string => getNameOf(devices.get(deviceId));
export const getDeviceType = (deviceId: string): string => devices.get(deviceId)?.type ?? '';
export const getDeviceConfig = (deviceId: string): Partial<Device['config']> =>
  devices.get(deviceId)?.config ?? {};
/** @public */
export const getDeviceEntityId = getEntityIdFromDevice;

export const getDeviceByCapabilityId = (capabilityId: string): Device | undefined =>
  devicesByCapability(capabilityId)[0];

export const getDevicePlugins = (): PluginRecord[] =>
  entityCache.plugins.filter(({ SupportedDevices }) => SupportedDevices);

/** A device that was updated beyond the plug-ins here is served by the entry that it had, one not added yet by its kind's. */
export function getPluginEntry(device: Device): DevicePluginEntry {
  const { devicePluginByDeviceId, devicePluginByUid } = entityCache;
  const own = devicePluginByDeviceId.get(device.id);
  // An own entry counts only with a `supportedDevice`; otherwise the one under the full UID is
  // taken. The empty object at the end lets callers read fields without a check.
  return (own?.supportedDevice ? own : devicePluginByUid.get(getDeviceUid(device))) ?? {};
}

export const getDevicePluginTempByDeviceUid = (uid: string): DevicePluginEntry | undefined =>
  entityCache.devicePluginByUid.get(uid);

// Thermostats and home categories

export function getThermostatDeviceTypeFilter(): string[] {
  const { DKN, KLN, KLN2, BT_KLN } = deviceUIds;
  const kinds = isShcQuorelOrVirtual() ? [DKN, KLN, KLN2, BT_KLN] : [DKN, KLN, KLN2];
  // Converted at each call, since the current unit can change.
  return kinds.map(getConvertedDeviceUid);
}

/**
 * False for an undefined device as well, so false alone does not prove a thermostat.
 */
export const isNoThermostat = (device: Device | undefined): boolean =>
  device !== undefined && !getThermostatDeviceTypeFilter().includes(getDeviceUIdWithoutVersion(device));

export function getCurrentDeviceListForCategory(
  list: readonly Device[],
  { ShowDevices }: { ShowDevices?: readonly string[] },
): Device[] {
  // Going through `ShowDevices` and not through the list keeps the chosen order. Ids that the list
  // lacks become undefined and are filtered out; an id chosen twice appears twice.
  const byId = new Map(list.map((device) => [device.id, device]));
  return (ShowDevices ?? [])
    .map((id) => byId.get(id))
    .filter((device) => device && isNoThermostat(device)) as Device[];
}

/** Without `Types` every type of the category counts. */
export function filterDevicesByTypesList(
  list: readonly Device[],
  typesByCategory: Record<string, { Types?: readonly string[] }>,
): Device[] {
  return list.filter(({ tags }) => {
    const category = tags?.typeCategory;
    // `hasOwn` keeps a category named like an inherited property, such as 'constructor', from
    // being found.
    if (category === undefined || !Object.hasOwn(typesByCategory, category)) return false;
    const { Types } = typesByCategory[category]!;
    // An empty `Types` is still a list and lets no device through, unlike a missing one.
    return !Types || Types.includes(tags?.type ?? '');
  });
}

// Integrated devices and room climate controls

/** Plain ids, whether the record holds ids or links. */
export function getUnderlyingDeviceIds(device: Device | undefined): string[] {
  const ids = device?.config?.underlyingDeviceIds;
  // The check matters for an empty string, which `split` would turn into one empty id.
  // '/device/knob,window' gives 'knob' and 'window'.
  return ids ? ids.split(',').map(getIdFromLinkPath) : [];
}

/**
 * Keeps the recorded order and drops ids that the cache does not hold, so the result may be
 * shorter than the id list.
 */
export const getIntegratedDevices = (device: Device | undefined): Device[] =>
  getUnderlyingDeviceIds(device)
    .map((id) => devices.get(id))
    .filter((integrated) => integrated !== undefined);

export const getIntegratedDeviceForDevice = (deviceId: string): Device[] =>
  getIntegratedDevices(devices.get(deviceId));

/** A device that two others integrate is listed twice. @public */
export const getAllIntegratedDevices = (): Device[] => devices.getAll().flatMap(getIntegratedDevices);

/** The type first: each event asks this of many devices, and their UIDs would have to be put together. */
export const isVrcc = (device: Device): boolean =>
  device.type === deviceType.VRCC &&
  getDeviceUIdWithoutVersion(device) === getConvertedDeviceUid(deviceUIds.VRCC);

/** With UIDs given, only those that integrate a device of one of these kinds. */
export function getAllVrccs(uidsWithoutVersion?: readonly string[]): Device[] {
  return devices.filter(
    (device) =>
      isVrcc(device) && (!uidsWithoutVersion || hasVRCCUnderlyingDeviceOfType(uidsWithoutVersion, device)),
  );
}

/**
 * Both sides are put in upper case, so callers may write the UIDs in any case. An empty list
 * matches nothing, whereas `getAllVrccs` without a list takes every climate control.
 */
export function hasVRCCUnderlyingDeviceOfType(uidsWithoutVersion: readonly string[], vrcc: Device): boolean {
  const wanted = new Set(uidsWithoutVersion.map((uid) => uid.toUpperCase()));
  return getIntegratedDevices(vrcc).some((device) =>
    wanted.has(getDeviceUIdWithoutVersion(device).toUpperCase()),
  );
}

// Display order

interface SortedDevice {
  device: Device;
  infoHidden: boolean;
}

/** Room climate controls first, then the other devices, then those of no particular type or name. */
export function getSortedDevicesList(list: readonly Device[]): SortedDevice[] {
  const groupOf = (device: Device): number => {
    const isOther = device.tags?.type === 'TOtherId';
    // Asked before the other groups, so that a climate control without a name goes to the end too.
    if (!device.config?.name) return 3;
    if (isOther) return 2;
    return isVrcc(device) ? 0 : 1;
  };
  const byDeviceName = byName<Device>(({ config }) => config?.name);
  // `toSorted` leaves the given list as it is. Names are compared only within a group, where the
  // difference is 0.
  return list
    .toSorted((one, other) => groupOf(one) - groupOf(other) || byDeviceName(one, other))
    .map((device) => ({ device, infoHidden: false }));
}
