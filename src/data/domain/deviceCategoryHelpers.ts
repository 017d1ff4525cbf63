/*
 * Works out from a device's tags and its plug-in's metadata which home categories it belongs to
 * and which types the user can choose. `withDefaultTags` fills in tags where there are none, the
 * tagged type is looked up, and its categories decide in which lists the device appears. The
 * plug-in data comes from the entity cache, by device id or by uid, and default tags are worked
 * out at each call rather than written back. A separate helper flattens capability states for
 * plug-ins.
 */
import { log } from '../../log/log.ts';
import type { PluginRecord, SummaryEntry, SupportedDevice } from '../../records/pluginRecord.ts';
import type { CapabilityStateEntry, Device } from '../../records/records.ts';
import { localise } from '../../text/localisationHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import {
  getDeviceUIdWithoutVersion,
  getPluginEntry,
  getThermostatDeviceTypeFilter,
} from './deviceHelpers.ts';
import { getSupportedDeviceTypeCategory } from './deviceMetadataHelpers.ts';

export interface LocalizedType {
  value: string;
  label: string | undefined;
  icon?: string;
  disableInclusion?: boolean;
}
export interface LocalizedTypeCategory {
  value: string;
  label: string | undefined;
  types: LocalizedType[];
}

const supportedDeviceOf = (deviceId: string): SupportedDevice | undefined =>
  entityCache.devicePluginByDeviceId.get(deviceId)?.supportedDevice;

/** A device without tags is used as the last kind that its plug-in names. Gives the record itself back if there is nothing to add. */
export function withDefaultTags(device: Device): Device {
  // Either tag is enough: a half-filled choice is left alone, not mixed with defaults.
  if (device.tags?.type || device.tags?.typeCategory) return device;
  const category = getPluginEntry(device).supportedDevice?.TypeCategories?.at(-1);
  const type = category?.Types?.[0];
  // If the last category has no types, no earlier one is tried.
  if (!category || !type) return device;
  return { ...device, tags: { ...device.tags, typeCategory: category.Id, type: type.Id } };
}

/** The home categories of the device, each once. */
export function getDeviceCategoryList(device: Device, includeDisabledTypes = false): string[] {
  // The defaults serve this look-up only, and the caller's record stays without them.
  const type = getSupportedDeviceTypeCategory(withDefaultTags(device));
  if (!type?.Categories || (type.DisableInclusion && !includeDisabledTypes)) return [];
  // The set keeps the order of first appearance: a, b, a becomes a, b.
  return [...new Set(type.Categories)];
}

/** Thermostats belong to no category: their room climate control stands for them. */
export function getDevicesForCategory(
  devices: readonly Device[],
  categoryId: string,
  includeDisabledTypes = false,
): Device[] {
  const thermostats = getThermostatDeviceTypeFilter();
  return devices.filter(
    (device) =>
      !thermostats.includes(getDeviceUIdWithoutVersion(device)) &&
      getDeviceCategoryList(device, includeDisabledTypes).includes(categoryId),
  );
}

export const getAllCategoryDevices = (categoryId: string, devices: readonly Device[]): Device[] =>
  getDevicesForCategory(devices, categoryId);

/**
 * The uid includes the version, as in "Demo.ORX.Plug.1.0". An empty argument and an unknown
 * plug-in both give `undefined` and differ only in the log.
 */
export function getLocalizedTypeForDevice(uid: string, typeId: string): string | undefined {
  if (!uid || !typeId) {
    log.warn('Invalid input parameters');
    return undefined;
  }
  const plugin = getDevicePlugin(uid);
  if (!plugin) {
    log.info('There is no plugin in the cache');
    return undefined;
  }
  return localise(plugin.localization, typeId);
}

/**
 * The overloads spare callers who surely have a device the check for `undefined`, which is the
 * result only without one. An unknown plug-in gives an empty list.
 */
export function getLocalizedTypeCategoriesAndTypesForDevice(
  device: Device,
  includeDisabledTypes?: boolean,
): LocalizedTypeCategory[];
export function getLocalizedTypeCategoriesAndTypesForDevice(
  device: Device | undefined,
  includeDisabledTypes?: boolean,
): LocalizedTypeCategory[] | undefined;
export function getLocalizedTypeCategoriesAndTypesForDevice(
  device: Device | undefined,
  includeDisabledTypes = false,
): LocalizedTypeCategory[] | undefined {
  if (!device) return undefined;
  const { plugin, supportedDevice } = getPluginEntry(device);
  const categories = supportedDevice?.TypeCategories ?? [];
  // The id stays the value to be stored or compared, and only the label depends on the language.
  const labelled = (id: string) => ({ value: id, label: localise(plugin?.localization, id) });
  // A category whose types are all left out stays, without types.
  return categories.map(({ Id, Types = [] }) => ({
    ...labelled(Id),
    types: Types.filter(({ DisableInclusion }) => includeDisabledTypes || !DisableInclusion).map((type) => ({
      ...labelled(type.Id),
      icon: type.Icon,
      disableInclusion: type.DisableInclusion,
    })),
  }));
}

export function getTypeCategoriesForDevice(
  deviceId: string,
): { typeCategoryId: string; typeCategoryIndex: number }[] {
  const categories = supportedDeviceOf(deviceId)?.TypeCategories ?? [];
  // The index is the place in the plug-in's full list, so categories whose types are all disabled
  // count, too.
  return categories.map(({ Id }, position) => ({ typeCategoryId: Id, typeCategoryIndex: position }));
}

export const getDevicePlugin = (uid: string): PluginRecord | undefined =>
  entityCache.devicePluginByUid.get(uid)?.plugin;

export const getDeviceSummaryInfo = (deviceId: string): SummaryEntry[] | undefined =>
  supportedDeviceOf(deviceId)?.DeviceSummary;

/**
 * `undefined` when the device has no metadata, so "not a camera" and "not known" are both falsy.
 */
export const isCameraDevice = (deviceId: string): boolean | undefined =>
  supportedDeviceOf(deviceId)?.IsCamera;

/** The form in which plug-ins get the states: {property name: value}. */
export function convertDeviceStatesToPluginDataObject(
  entries: readonly CapabilityStateEntry[],
): Record<string, any> {
  // Names are shared by all capabilities, so the last value wins: `level` 1 followed by `level` 0
  // gives 0.
  const values: Record<string, any> = {};
  for (const { stateEntity } of entries.flatMap(({ state }) => state ?? [])) {
    for (const [name, property] of Object.entries(stateEntity)) {
      // A property without content is skipped, which leaves an earlier value in place. Only the
      // property is checked: a `value` of 0, false or null is copied.
      if (property !== undefined && property !== null) values[name] = property.value;
    }
  }
  return values;
}
