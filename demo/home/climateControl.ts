import { isEmptyObject, mapValues, omit, pick, pickBy } from 'es-toolkit';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Capability, Device } from '../../src/records/records.ts';
import { sameStates } from './deviceKinds.ts';
import { type Home, idOfLink, uidOf } from './home.ts';
import { makeDevice, makeDeviceStates } from './newDevice.ts';
import { inTenths, warmthAfter } from './warmth.ts';

const { clasicDeviceUIds, deviceUIds } = generalStatic;
const thermostats = [
  ...[deviceUIds.DKN, deviceUIds.KLN, deviceUIds.KLN2, deviceUIds.BT_KLN],
  ...Object.values(omit(clasicDeviceUIds, ['VRCC'])),
];

/** Which capability of the members each of the room's own stands for. */
const underlyingTypes: Record<string, string> = {
  RoomSetpoint: 'ThermostatActuator',
  RoomTemperature: 'TemperatureSensor',
  RoomHumidity: 'HumiditySensor',
};

/** The room can do what its thermostats can. */
const range = ['minTemperature', 'maxTemperature', 'isOffSupported', 'isHiSupported'];

const isThermostat = ({ product, type }: Device) => thermostats.includes(`${product}.${type}`);

const isMember = (device: Device) =>
  isThermostat(device) || (device.capabilities?.length === 1 && device.type === generalStatic.deviceType.DZL);

interface Changed {
  devices: Device[];
  capabilities: Capability[];
}

/**
 * A room with a thermostat has one climate control over its thermostats and windows; without one it has none. Gives
 * the records that changed because this device came or went.
 */
export function updateClimateControl(home: Home, device: Device, location = device.location): Changed {
  const nothing = { devices: [], capabilities: [] };
  if (!location || !isMember(device)) return nothing;
  const inRoom = [...home.devices.values()].filter((other) => other.location === location);
  const members = inRoom.filter(isMember);
  const classic = home.unit.type === generalStatic.SHC_CLASSIC;
  const uid = `${classic ? clasicDeviceUIds.VRCC : deviceUIds.VRCC}.2.1`;
  const present = inRoom.find((other) => uidOf(other) === uid);
  if (!members.some(isThermostat)) {
    if (present) home.remove('devices', present.id);
    return nothing;
  }
  const control = present ?? installControl(home, uid, device, location);
  control.config.underlyingDeviceIds = members.map(({ id }) => `/device/${id}`).join(',');

  const memberLinks = new Set(members.map(({ id }) => `/device/${id}`));
  const capabilities = (control.capabilities ?? []).map((link) => home.capabilities.get(idOfLink(link))!);
  for (const capability of capabilities) {
    const underlying = [...home.capabilities.values()].filter(
      (other) => memberLinks.has(other.device ?? '') && other.type === underlyingTypes[capability.type],
    );
    capability.config.underlyingCapabilityIds = underlying.map(({ id }) => `/capability/${id}`).join(',');
    const [first] = underlying;
    // Each thermostat has a humidity of its own.
    if (!first || capability.type === 'RoomHumidity') continue;
    Object.assign(capability.config, pick(first.config, range));
    const joining = underlying.find((other) => other.device === `/device/${device.id}`);
    // A new control leaves the heaters as they are set, and a new heater is set, and measures, as the others do.
    if (!present) takeOverStates(home, first.id, capability.id);
    else if (joining) takeOverStates(home, capability.id, joining.id);
  }
  return { devices: [control], capabilities };
}

function installControl(home: Home, uid: string, { id, config }: Device, location: string): Device {
  const room = idOfLink(location);
  const name = home.locations.get(room)?.config.name ?? '';
  const entry = { uid, name, config: pick(config, ['timeOfDiscovery']) };
  // Not by the device alone: its former room may keep the control that came with it.
  const control = { ...makeDevice(entry, `climate ${room} ${id}`), location };
  home.install(control, Date.now(), id);
  home.deviceStates.set(control.id, makeDeviceStates(control));
  return home.devices.get(control.id)!;
}

function takeOverStates(home: Home, fromId: string, toId: string): void {
  const from = home.capabilityStates.get(fromId) ?? {};
  const own = home.capabilityStates.get(toId) ?? {};
  const states = mapValues(own, (state, name) => ({ ...(from[sameStates[name] ?? name] ?? state) }));
  home.capabilityStates.set(toId, states);
}

/** The capability that sets the temperature of the room in which this one heats; without a room the heater itself. */
export function setpointOf(home: Home, heaterId: string): string {
  const isFor = ({ type, config }: Capability) =>
    type === 'RoomSetpoint' && config.underlyingCapabilityIds?.includes(heaterId);
  return [...home.capabilities.values()].find(isFor)?.id ?? heaterId;
}

/** Whoever sets one heater of a room sets them all. */
export function followSetpoints(home: Home): void {
  home.onEvent(({ source, properties }) => {
    const set = pick(properties, ['pointTemperature', 'operationMode']);
    if (isEmptyObject(set)) return;
    const setpoint = setpointOf(home, idOfLink(source));
    const heaters = home.capabilities.get(setpoint)?.config.underlyingCapabilityIds?.split(',') ?? [];
    for (const link of [`/capability/${setpoint}`, ...heaters]) {
      // The event may come from a control that has just been removed.
      const states = home.capabilityStates.get(idOfLink(link)) ?? {};
      const news = pickBy(set, (value, name) => states[name] !== undefined && states[name].value !== value);
      if (!isEmptyObject(news)) home.report(link, news);
    }
  });
}

/** A room goes to what it is set to, and all its thermostats measure that. */
export function followHeating(home: Home): void {
  /** More exact than what is told. By room, or by thermostat where it stands in none. */
  let warmths = new Map<string, number>();
  home.onClock((from, to) => {
    const present: typeof warmths = new Map();
    for (const { id, location = id, capabilities = [] } of home.devices.values()) {
      // Thermostats and climate controls begin with these two.
      const [setpoint, thermometer] = capabilities.map((link) => home.capabilityStates.get(idOfLink(link)));
      if (!setpoint?.pointTemperature || !thermometer?.temperature) continue;
      const target = setpoint.pointTemperature.value;
      const told = thermometer.temperature.value;
      const warmth = present.get(location) ?? warmthAfter(warmths.get(location) ?? told, target, from, to);
      present.set(location, warmth);
      const temperature = inTenths(warmth);
      if (home.connected && temperature !== told) home.report(capabilities[1]!, { temperature });
    }
    warmths = present;
  });
}
