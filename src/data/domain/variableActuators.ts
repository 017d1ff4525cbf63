/*
 * Recognises, lists, creates and tags the devices whose type is 'VariableActuator'. Listing goes
 * through an index of the cached devices by type, while the narrower tests read a single tag to
 * tell the app's own states from the others. A new record is built from an id and a name alone and
 * has no tags until they are set in a separate call.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import { byName } from '../../text/nameOrder.ts';
import { newId } from '../../text/uniqueId.ts';
import { entityCache } from '../storage/entityCache.ts';
import { indexBy } from './cacheIndex.ts';
import { getPropertyStateName } from './capabilityStateHelpers.ts';

// The states that the home keeps, such as "guests"; the app has some of its own among them.

const { internalStateId, internalStates, PRODUCT_TYPE } = staticConfig.generalStatic;
const VARIABLE_ACTUATOR = 'VariableActuator';

const { devices } = entityCache;
const devicesByType = indexBy(devices, ({ type }) => type);

export const isVariableActuator = (device: Device | undefined): boolean => device?.type === VARIABLE_ACTUATOR;

/** One of the app's own states, such as "vacation". */
export const isInternalVariableActuator = (device: Device): boolean =>
  Boolean(device.tags?.[internalStateId]);

export const isVacationVariableActuator = (device: Device): boolean =>
  device.tags?.[internalStateId] === internalStates.vacation;

/**
 * The count includes the device itself when it is cached, so one match is normal and two mean a
 * duplicate. Actuators without the tag all match each other on undefined; only the check for an
 * internal state keeps them from counting as duplicates.
 */
export function isVADuplicate(device: Device): boolean {
  const state = device.tags?.[internalStateId];
  const same = getVariableActuatorDevices().filter(({ tags }) => tags?.[internalStateId] === state);
  return isInternalVariableActuator(device) && same.length > 1;
}

export function getVariableActuators(list: readonly Device[], sorted = false): Device[] {
  const actuators = list.filter(isVariableActuator);
  return sorted ? actuators.toSorted(byName(({ config }) => config?.name)) : actuators;
}

export const getVariableActuatorDevices = (sorted = false): Device[] =>
  getVariableActuators(devicesByType(VARIABLE_ACTUATOR), sorted);

export const getDefaultVariableActuator = (): Device | undefined =>
  getVariableActuatorDevices().find(isVacationVariableActuator);

/**
 * An id that isn't cached is unique, since the type test answers false for undefined.
 */
export const isVariableActuatorIdUnique = (id: string): boolean => !isVariableActuator(devices.get(id));

/** Draws ids until the test accepts one. */
export function generateValidDeviceId(isValid: (id: string) => boolean = () => true): string {
  // There is no limit on the draws: a test that accepts nothing would keep this loop running for
  // ever.
  let id = newId();
  while (!isValid(id)) id = newId();
  return id;
}

export const createVariableActuator = (id: string, name: string): Device => ({
  id,
  serialNumber: id,
  config: { name, protocolId: 'Virtual', timeOfDiscovery: undefined },
  product: PRODUCT_TYPE.VARIABLE_ACTUATOR,
  type: VARIABLE_ACTUATOR,
  manufacturer: 'ORX',
  version: '2.0',
});

/** Sets the first tag of the record; a device without tags gets some. */
export function addVariableActuatorTags(device: Device | undefined, tag: Record<string, unknown>): void {
  // Only this one entry is copied, into the record that was passed in; further entries of `tag`
  // are ignored.
  const name = getPropertyStateName(tag);
  if (!device || name === undefined) return;
  device.tags ??= {};
  device.tags[name] = tag[name];
}
