import {
  getCapabilitiesByDeviceIdAndCapabilityType,
  getCapability,
  getCapabilityByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
} from '../data/domain/capabilityHelpers.ts';
import { newId } from '../data/domain/uniqueId.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import {
  deleteDevice,
  getAllScenarios,
  postAction,
  postScenario,
  putCapability,
  putScenario,
} from '../data/transport/homeOperations.ts';
import type { DetectedDevice } from '../inclusion/deviceDetectionStore.ts';
import type { Device } from '../records/records.ts';
import * as behaviourDataHelpers from '../rules/behaviourDataHelpers.ts';
import { sharedScenarios } from './sharedScenarios.ts';

const networkServices = {
  postAction,
  postScenario,
  putScenario,
  getAllScenarios,
  putCapability,
  deleteDevice,
};

const capabilities = {
  getCapability,
  getCapabilityByDeviceIdAndCapabilityType,
  getCapabilitiesByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
};

/** What a plug-in's pages do while its device is being added. */
const deviceOperations = {
  getSelectedDevice: () => getStore('detectedDevices').getSelectedDevice(),
  autoSelectDevice: (pluginId: string, entry?: DetectedDevice, isVirtual?: boolean) =>
    getStore('detectedDevices').autoSelectDevice(pluginId, entry, isVirtual),
  setDeviceConfiguration: (change: Partial<Pick<Device, 'config' | 'volatile' | 'tags'>>) =>
    getStore('detectedDevices').onDeviceConfigChangedByPlugin(change),
};

const groups = {
  uuid: newId,
  sharedNetworkServices: () => networkServices,
  sharedCapabilities: () => capabilities,
  sharedDeviceOperations: () => deviceOperations,
  sharedScenarios: () => sharedScenarios,
  scenarioPluginApi: () => behaviourDataHelpers,
};

/** Services of the app, in groups, the same for all plug-ins. Names and arguments are a contract with them. */
export const sharedDependencies = { ...groups, default: groups };
