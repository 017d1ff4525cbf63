/*
 * Gathers the functions and objects of the app that a plug-in can reach and hands them out as one
 * object for a run. Most members are functions without arguments that return a group, so a plug-in
 * first calls sharedLocations(), for instance, and then a method of the result. The main groups
 * are built once, when the module loads, and are shared by all runs; the event notifications are
 * made anew by createSharedDependencies, because they belong to one run. Many entries are the
 * app's own functions unchanged, while others are wrapped to accept what plug-ins pass.
 */
import * as arrayHelpers from '../data/domain/arrayHelpers.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import {
  getCapabilitiesByDeviceIdAndCapabilityType,
  getCapabilitiesByDeviceIdsAndCapabilityType,
  getCapability,
  getCapabilityByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
  updateCapabilityConfigOnClientSide,
} from '../data/domain/capabilityHelpers.ts';
import * as propertiesHelpers from '../data/domain/capabilityStateHelpers.ts';
import { updateCapabilityConfigsOnServer } from '../data/domain/capabilityUpdates.ts';
import { getDeviceSummaryInfo } from '../data/domain/deviceCategoryHelpers.ts';
import { getDevicesForLocation, isVrccForLocation } from '../data/domain/deviceLocationHelpers.ts';
import {
  getFirstIdFromLocationPathArray,
  getLocationById,
  getLocationName,
  getLocationNameOf,
} from '../data/domain/locationHelpers.ts';
import { dayjs } from '../data/domain/time.ts';
import {
  getStatesForDevice,
  renewCapabilityState,
  getCapabilityStatesArrayWithIdByName,
  getCapabilityStateWithIdByName,
} from '../data/homeStores/capabilityState.ts';
import { getAllScenarios } from '../data/transport/homeOperations.ts';
// oxlint-disable-next-line no-restricted-imports -- handed to plug-ins
import { deleteDevice, postScenario, putCapability, putScenario } from '../data/transport/homeOperations.ts';
import { DeviceSettings } from '../devices/deviceSettings.tsx';
import { lookUpByPlugin } from '../messages/buttonOrders.ts';
import type { Location } from '../records/records.ts';
import { getTZDifference } from '../reports/reportPeriods.ts';
import * as behaviourDataHelpers from '../rules/model/behaviourDataHelpers.ts';
import { coreLocalise, formatDecimal, localise, metadataLocalise } from '../text/localisationHelpers.ts';
import { newId } from '../text/uniqueId.ts';
import { postByPlugin, requestByPlugin } from '../tiles/pluginOrders.ts';
import { customContentStore } from './customContentStore.ts';
import { createEventNotifications } from './pluginEventNotifications.ts';
import type { PluginRun } from './pluginRun.ts';
import { sharedDeviceOperations } from './sharedDeviceOperations.ts';
import { sharedScenarios } from './sharedScenarios.ts';
import { sharedUtilities } from './sharedUtilities.ts';
import * as shcHelpers from './shcHelpers.ts';
import { statics } from './statics.ts';

/**
 * Only postAction goes through a function made for plug-ins. The others are the transport
 * functions themselves, so a change to their arguments reaches the plug-ins directly.
 */
const networkServices = {
  postAction: postByPlugin,
  postScenario,
  putScenario,
  getAllScenarios,
  putCapability,
  deleteDevice,
};

/**
 * The look-ups wrapped in lookUpByPlugin are wrapped once, at load, so each call of
 * sharedCapabilities() gives the same functions. Some names differ from the functions behind them:
 * getCapabilityState is renewCapabilityState.
 */
const capabilities = {
  getCapabilitiesByDeviceIdsAndCapabilityType,
  getCapabilityByDeviceIdAndCapabilityType,
  getCapabilitiesByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
  getDeviceCapabilityStateArray: lookUpByPlugin(getStatesForDevice),
  updateCapabilityConfigOnClientSide,
  getCapability,
  // Counts the list afresh at each call, so the number agrees with what getDeviceCapabilityArray
  // gives at that moment.
  getDeviceCapabilityCount: (deviceId: string): number => getDeviceCapabilityArray(deviceId).length,
  getCapabilityStateByDeviceId: lookUpByPlugin(getCapabilityStateWithIdByName),
  getCapabilityStatesArrayWithIdByName: lookUpByPlugin(getCapabilityStatesArrayWithIdByName),
  updateCapabilityConfigsOnServer,
  getCapabilityState: renewCapabilityState,
};

/** Plug-ins name a room by its id, or hand in its record. */
const roomOf = (room: string | Location): Location | undefined =>
  typeof room === 'string' ? getLocationById(room) : room;

const locations = {
  getLocationById,
  // The calls inside reach the imported function, not this method, since a method's name is no
  // variable in its own body.
  getDevicesForLocation(room: string | Location) {
    const location = roomOf(room);
    // Without a room the look-up would give the devices that are in none.
    return location ? getDevicesForLocation(location) : [];
  },
  isVrccForLocation,
  // Where the id matches no room, undefined is passed on, so getLocationName has to cope with it.
  getLocationName: (room: string | Location) => getLocationName(roomOf(room)),
  getFirstIdFromLocationPathArray,
  getLocationNameForDevice: getLocationNameOf,
};

const localisation = { coreLocalise, metadataLocalise, localise, formatDecimal };

/**
 * uuid and capabilityStateChangeRequested do their work at once when called; the other members
 * only return something to work with.
 */
const groups = {
  uuid: newId,
  sharedUtilities: () => sharedUtilities,
  sharedNetworkServices: () => networkServices,
  capabilityStateChangeRequested: requestByPlugin,
  sharedCapabilities: () => capabilities,
  sharedDeviceOperations: () => sharedDeviceOperations,
  sharedLocations: () => locations,
  sharedScenarios: () => sharedScenarios,
  localisation: () => localisation,
  statics: () => statics,
  // A call returns the import itself and renders nothing.
  DeviceSettings: () => DeviceSettings,
  dateLibrary: () => dayjs,
  // The whole module is handed out, as it is for arrayHelper, propertiesHelper and shcOperations.
  // Adding, renaming or removing an export there therefore changes what plug-ins see.
  scenarioPluginApi: () => behaviourDataHelpers,
  arrayHelper: () => arrayHelpers,
  propertiesHelper: () => propertiesHelpers,
  getCustomContentStore: () => customContentStore,
  // This and the next two build a new object at each call, so two results are never identical,
  // though the function inside is.
  capabilityConfigOperations: () => ({ getAllConfigs }),
  pluginDeviceSummary: () => ({ getDeviceSummaryInfo }),
  reportDeviceFunctions: () => ({ getTZDifference }),
  shcOperations: () => shcHelpers,
};

/** Services of the app, in groups. Names and arguments are a contract with the plug-ins. */
export function createSharedDependencies(run: PluginRun) {
  // Made here and not inside the getter, so that repeated calls of pluginEventHandler() within a
  // run return the same object.
  const notifications = createEventNotifications(run);
  const all = { ...groups, pluginEventHandler: () => notifications };
  // The same members can be read directly or through `default`, which suits plug-ins that import
  // this like a module. `all` has no `default` of its own, so the nesting ends after one level.
  return { ...all, default: all };
}
