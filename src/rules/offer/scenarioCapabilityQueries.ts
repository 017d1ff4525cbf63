/*
 * Answers which capabilities a rule can use, which devices fit a chosen one, and which triggers,
 * conditions or actions go with a capability and a set of devices. The helper modules do the
 * looking up; the functions here reduce devices to their deviceUid values and narrow the results
 * by class or id.
 */
import { log } from '../../log/log.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getScenarioActionsByCapabilityAndDevices } from './scenarioActionHelpers.ts';
import { getScenarioBehavioursByWhenCapabilityAndDevices } from './scenarioBehaviourHelpers.ts';
import { getScenarioDevicesByScenarioCapability } from './scenarioDeviceHelpers.ts';
import { getSupportedDevicesScenarioThenCapabilities } from './thenCapabilityHelpers.ts';
import { getSupportedDevicesScenarioWhenCapabilities } from './whenCapabilityHelpers.ts';

// What the wizards ask. An empty list of classes or ids means all.

type Devices = readonly Pick<ScenarioDeviceModel, 'deviceUid'>[];

const uidsOf = (devices: Devices): string[] => devices.map(({ deviceUid }) => deviceUid);

/**
 * An undefined value passes only when nothing particular is wanted.
 */
const isAmong = (wanted: readonly string[], value: string | undefined): boolean =>
  wanted.length === 0 || (value !== undefined && wanted.includes(value));

/**
 * Takes a function and not a finished list, so that an error thrown while reading is caught here
 * too. The caller then gets an empty list, the same as when nothing matches; only the log tells
 * the two apart.
 */
function ofClasses(
  name: string,
  read: () => CapabilityModel[],
  capabilityClasses: readonly string[],
): CapabilityModel[] {
  try {
    return read().filter(({ nameId }) => isAmong(capabilityClasses, nameId));
  } catch (error) {
    log.error(`${name} error`, error);
    return [];
  }
}

export const getWhenCapabilities = (
  capabilityClasses: readonly string[],
  includeHidden = false,
): CapabilityModel[] =>
  ofClasses(
    'getWhenCapabilities',
    () => getSupportedDevicesScenarioWhenCapabilities(includeHidden),
    capabilityClasses,
  );

export const getThenCapabilities = (capabilityClasses: readonly string[]): CapabilityModel[] =>
  ofClasses('getThenCapabilities', getSupportedDevicesScenarioThenCapabilities, capabilityClasses);

export const getDevices = (capability: CapabilityModel | undefined): ScenarioDeviceModel[] =>
  capability ? getScenarioDevicesByScenarioCapability(capability) : [];

/**
 * Fixes the kind of behaviour first and returns the query itself, so triggers and conditions share
 * one filter. Errors from the helper pass through to the caller, unlike in the capability queries.
 */
const behavioursOf =
  (behaviourType: 'Triggers' | 'Conditions') =>
  (capability: CapabilityModel | undefined, devices: Devices, ids: readonly string[]): BehaviourModel[] =>
    getScenarioBehavioursByWhenCapabilityAndDevices(capability, uidsOf(devices), behaviourType).filter(
      ({ id }) => isAmong(ids, id),
    );

export const getTriggers = behavioursOf('Triggers');
export const getConditions = behavioursOf('Conditions');

/** Those that the rule editor hides, too. */
export const getActions = (
  capability: CapabilityModel | undefined,
  devices: Devices,
  ids: readonly string[],
): BehaviourModel[] =>
  getScenarioActionsByCapabilityAndDevices(capability, uidsOf(devices), true).actions.filter(({ id }) =>
    isAmong(ids, id),
  );
