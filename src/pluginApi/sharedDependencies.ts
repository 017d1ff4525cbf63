import {
  getCapabilitiesByDeviceIdAndCapabilityType,
  getCapability,
  getCapabilityByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
} from '../data/domain/capabilityHelpers.ts';
import { newId } from '../data/domain/uniqueId.ts';
import {
  deleteDevice,
  getAllScenarios,
  postAction,
  postScenario,
  putCapability,
  putScenario,
} from '../data/transport/homeOperations.ts';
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

const groups = {
  uuid: newId,
  sharedNetworkServices: () => networkServices,
  sharedCapabilities: () => capabilities,
  sharedScenarios: () => sharedScenarios,
  scenarioPluginApi: () => behaviourDataHelpers,
};

/** Services of the app, in groups, the same for all plug-ins. Names and arguments are a contract with them. */
export const sharedDependencies = { ...groups, default: groups };
