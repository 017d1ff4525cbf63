/*
 * Finds the devices that an interaction can use, starting from a capability or from a template's
 * preselection. Devices are looked up by deviceUid or through the capability list, then narrowed
 * by required underlying devices, type and tags. What a capability offers is handed out as device
 * models, while the template path returns the device records themselves.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import {
  filterDevicesByTypesList,
  getDevicesByDeviceUidList,
  getDeviceUid,
  hasVRCCUnderlyingDeviceOfType,
} from '../../data/domain/deviceHelpers.ts';
import { hasTag } from '../../data/domain/deviceTagHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Device } from '../../records/records.ts';
import type { PlugInGroup } from '../../records/scenarioTemplate.ts';
import type { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../model/scenarioModels.ts';
import type { ScenarioCapability } from './scenarioCapability.ts';
import { ScenarioCapabilityList } from './scenarioCapabilityList.ts';

const { internalStateId } = staticConfig.generalStatic;

/**
 * The steps only ever narrow the list. A missing or empty vrccRequiredDevices, or no
 * filterTypeCategory, leaves it as it is.
 */
function devicesOf({ deviceUid, vrccRequiredDevices, filterTypeCategory }: CapabilityModel): Device[] {
  const devices = getDevicesByDeviceUidList(deviceUid);
  const able = vrccRequiredDevices?.length
    ? devices.filter((device) => hasVRCCUnderlyingDeviceOfType(vrccRequiredDevices, device))
    : devices;
  return filterTypeCategory ? filterDevicesByTypesList(able, filterTypeCategory) : able;
}

export const getScenarioDevicesByScenarioCapability = (capability: CapabilityModel): ScenarioDeviceModel[] =>
  createScenarioDeviceModel(devicesOf(capability));

export function filterInteractionDevicesByCapability<D extends { id: string }>(
  devices: readonly D[],
  capability: CapabilityModel,
): D[] {
  // Only ids are compared, so the caller's own objects come back, in their own order.
  const able = new Set(devicesOf(capability).map(({ id }) => id));
  return devices.filter(({ id }) => able.has(id));
}

export function getAllAvailableDevicesForInteraction(
  type: ScenarioCapabilityType,
  capability: CapabilityModel,
  restrict = false,
): ScenarioDeviceModel[] {
  // Asks for all capabilities of the class, not just the available ones: availableDevices leaves
  // out devices that cannot serve them, and a kind without devices adds nothing.
  const capabilities = ScenarioCapabilityList.getAllByCapabilityClass(type, capability.nameId);
  if (!restrict) return ScenarioDeviceList.fromCapabilities(capabilities);
  const covered = capabilities.filter(({ plugin }) => capability.deviceUid.includes(plugin.deviceUid));
  return filterInteractionDevicesByCapability(ScenarioDeviceList.fromCapabilities(covered), capability);
}

export function getScenarioDeviceByInteraction(
  { scenarioCapabilityType, capability }: ScenarioInteraction,
  restrict = false,
): ScenarioDeviceModel[] {
  if (!capability) return [];
  const models = getAllAvailableDevicesForInteraction(scenarioCapabilityType, capability, restrict);
  const { filterTypeCategory } = capability;
  if (!filterTypeCategory) return models;
  // The type filter works on device records, so these are fetched again by the ids of the models.
  const devices = models.map(({ id }) => entityCache.devices.get(id)!);
  return createScenarioDeviceModel(filterDevicesByTypesList(devices, filterTypeCategory));
}

/** What a template chooses from the start. */
export function getScenarioDevicesByPredefinedGroup(
  { Filter, AutoSelect }: PlugInGroup,
  capability?: CapabilityModel,
): Device[] {
  // No AutoSelect means that nothing is preselected; an empty object means no further condition,
  // so all devices of Filter are taken.
  if (!AutoSelect) return [];
  const { Types, TypeCategories, InternalStateId } = AutoSelect;
  let devices = getDevicesByDeviceUidList(Filter);
  // The capability is consulted only when it requires underlying devices. Its deviceUid list and
  // type filter then narrow the result as well.
  if (capability?.vrccRequiredDevices?.length) {
    devices = filterInteractionDevicesByCapability(devices, capability);
  }
  if (Types?.length) {
    const uids = Types.map((uid) => uid.toUpperCase());
    devices = devices.filter((device) => uids.includes(getDeviceUid(device).toUpperCase()));
  }
  if (TypeCategories) devices = filterDevicesByTypesList(devices, TypeCategories);
  if (InternalStateId) {
    devices = devices.filter((device) => hasTag(device, internalStateId, InternalStateId));
  }
  return devices;
}

/**
 * Functions above refer to this constant before its declaration, which works as long as they are
 * called only after the module has loaded.
 */
export const ScenarioDeviceList = {
  fromCapabilities: (capabilities: readonly ScenarioCapability[]): ScenarioDeviceModel[] =>
    createScenarioDeviceModel(capabilities.flatMap(({ availableDevices }) => availableDevices)),
  fromPredefinedGroup: getScenarioDevicesByPredefinedGroup,
};
