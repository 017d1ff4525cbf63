import { randomUUID } from 'node:crypto';
import { mapValues } from 'es-toolkit';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Capability, Device } from '../../src/records/records.ts';
import { Refusal } from '../server/answers.ts';
import { updateClimateControl } from './climateControl.ts';
import { kindOf } from './deviceKinds.ts';
import { findIn, type Home, idOfLink, uidOf } from './home.ts';
import { makeDevice, makeDeviceStates } from './newDevice.ts';

const { ADD_VARIABLE_ACTUATOR_DEVICE_UID, DeviceReadyStates, PRODUCT_TYPE, SHC_CLASSIC } = generalStatic;
const { VARIABLE_ACTUATOR } = PRODUCT_TYPE;

/** The unit takes the write, then reports that it cannot use it. */
export function refuseWrite(home: Home, entityType: string, id: string): boolean {
  const refusal = home.refusal;
  const isRule = entityType === 'Interaction';
  if (!refusal || isRule !== (refusal.entityType === 'Interaction')) return false;
  home.refusal = undefined;
  const properties = { errorEntry: JSON.stringify({ errorParameters: [], ...refusal, id }) };
  home.configure({}, properties);
  if (home.unit.type === SHC_CLASSIC) home.send({ type: 'SaveConfigError', properties });
  return true;
}

/** Whether the device goes along with what was entered for it. */
function acceptsPin(device: Device, volatile: Device['volatile']): boolean {
  const pin = kindOf(uidOf(device))?.pin;
  return pin === undefined || pin === volatile?.pin;
}

/** Somebody adds a device: its record, its inclusion and its first values follow each other as events. */
export function includeDevice(home: Home, { volatile, ...device }: Device): void {
  if (refuseWrite(home, 'LogicalDevice', device.id)) return;
  device.config = { ...device.config, timeOfDiscovery: new Date().toISOString() };
  const found = home.undiscovered.findIndex(({ id }) => id === device.id);
  if (found >= 0) home.undiscovered.splice(found, 1);

  const capabilities = home.install(device);
  const installed = home.devices.get(device.id)!;
  const states = makeDeviceStates(installed);
  const { name } = DeviceReadyStates.InclusionState;
  home.deviceStates.set(device.id, { ...states, [name]: { value: 'InclusionPending' } });
  // All of them: a room's climate waits for a thermostat that says it can be reached.
  const told = mapValues(states, ({ value }) => value);
  if (!acceptsPin(device, volatile)) told[name] = 'InclusionFailed';

  const climate = updateClimateControl(home, installed);
  home.configure({
    devices: [installed, ...climate.devices],
    capabilities: [...capabilities, ...climate.capabilities],
  });
  home.schedule.after(600, () => {
    if (!home.devices.has(device.id)) return;
    home.report(`/device/${device.id}`, told);
    for (const capability of [...capabilities, ...climate.capabilities]) reportAll(home, capability.id);
  });
}

export function removeDevice(home: Home, id: string): void {
  const device = findIn(home.devices, id, 'device');
  if (device === home.unitDevice) throw new Refusal('shcInvalidOperation', 'A unit cannot remove itself');
  home.remove('devices', id);
  const climate = updateClimateControl(home, device);
  if (climate.devices.length > 0) home.configure({ ...climate });
}

/** Somebody has another try with the PIN of a device. */
export function checkPinAgain(home: Home, device: Device, volatile: Device['volatile']): void {
  if (volatile?.pin === undefined) return;
  const { name, value } = DeviceReadyStates.InclusionState;
  const outcome = acceptsPin(device, volatile) ? value : 'InclusionFailed';
  home.schedule.after(600, () => {
    if (home.devices.has(device.id)) home.report(`/device/${device.id}`, { [name]: outcome });
  });
}

/** A thermostat that moves to another room changes the climate control of both. */
export function changeDevice(home: Home, before: Device, changed: Device): void {
  home.devices.set(changed.id, changed);
  const known = new Set(home.devices.keys());
  const rooms = changed.location === before.location ? [] : [before.location, changed.location];
  const climates = rooms.map((room) => updateClimateControl(home, changed, room));
  const capabilities = climates.flatMap((climate) => climate.capabilities);
  home.configure({
    devices: [changed, ...climates.flatMap(({ devices }) => devices)],
    ...(rooms.length > 0 && { capabilities }),
  });
  const isNew = ({ device = '' }: Capability) => !known.has(idOfLink(device));
  /** A thermostat is set, and measures, as others there do. */
  const isMoved = ({ device, type }: Capability) =>
    rooms.length > 0 &&
    ['ThermostatActuator', 'TemperatureSensor'].includes(type) &&
    device === `/device/${changed.id}`;
  const reset = [...home.capabilities.values()].filter((each) => isNew(each) || isMoved(each));
  home.schedule.after(600, () => {
    for (const { id } of reset) reportAll(home, id);
  });
}

function reportAll(home: Home, id: string): void {
  const states = Object.entries(home.capabilityStates.get(idOfLink(id)) ?? {});
  if (states.length === 0) return;
  home.report(`/capability/${id}`, Object.fromEntries(states.map(([name, { value }]) => [name, value])));
}

/** A filter is a product, a product with a version, or a UID. */
const fits = (device: Device, filter: string) => !filter || filter.startsWith(device.product);

/** Without the driver of its product the unit doesn't understand what the device says. */
const isUnderstood = (home: Home, { product }: Device) => home.products.get(product)?.provisioned !== false;

/** A classic unit always has a state to offer; on the others the app makes them up. */
function offerState(home: Home, filter: string): void {
  const isOffered = home.undiscovered.some(({ product }) => product === VARIABLE_ACTUATOR);
  if (home.unit.type !== SHC_CLASSIC || !filter.startsWith(VARIABLE_ACTUATOR) || isOffered) return;
  const entry = { uid: ADD_VARIABLE_ACTUATOR_DEVICE_UID, name: '' };
  home.undiscovered.push(makeDevice(entry, `state ${randomUUID()}`));
}

/** What the running discovery of a home has not told yet; calling it keeps it from being told. */
const searches = new WeakMap<Home, (() => void)[]>();

function stopSearch(home: Home): void {
  for (const cancel of searches.get(home) ?? []) cancel();
}

export function startDiscovery(home: Home, filter: string): void {
  const unit = `/device/${home.unitDevice.id}`;
  stopSearch(home);
  home.send({ type: 'DeviceDiscoveryStatusChanged', source: unit, properties: { active: true } });
  if (home.discoveryFailure) {
    const properties = { failureCode: home.discoveryFailure, type: 'HLL', manufacturer: 'ORX' };
    home.discoveryFailure = undefined;
    const tell = () => home.send({ type: 'DeviceDiscoveryFailure', source: unit, properties });
    searches.set(home, [home.schedule.after(900, tell)]);
    return;
  }
  offerState(home, filter);
  const found = home.undiscovered
    .filter((waiting) => fits(waiting, filter) && isUnderstood(home, waiting))
    .map((data, index) =>
      home.schedule.after(900 * (index + 1), () => home.send({ type: 'DeviceFound', source: unit, data })),
    );
  searches.set(home, found);
}

export function endDiscovery(home: Home): void {
  stopSearch(home);
  const source = `/device/${home.unitDevice.id}`;
  home.send({ type: 'DeviceDiscoveryStatusChanged', source, properties: { active: false } });
}
