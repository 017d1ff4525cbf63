/*
 * Reads the device record and the states of the central unit into one flat record whose field
 * names are the same for all kinds. Tables of short source strings say where a kind keeps each
 * field; the kind of the current unit selects the table, and a reader resolves its strings one by
 * one. The tables build on each other by spreading, so an entry in the common one reaches all
 * kinds. A field that the selected table lacks is absent from the result, while a listed one
 * without a value is present as undefined.
 */
import { mapValues } from 'es-toolkit';
import { isShcClassic21, isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Device, StateMap } from '../../records/records.ts';

/** Where each field comes from, per kind of unit: "config x", "state x" or "device x". */
const common = {
  activityLogEnabled: 'config activityLogEnabled',
  configVersion: 'state configVersion',
  firmware: 'config firmwareVersion',
  hardware: 'config hardwareVersion',
  id: 'device id',
  lastReboot: 'state lastReboot',
  manufacturer: 'device manufacturer',
  name: 'config name',
  product: 'device product',
  protocolId: 'config protocolId',
  serialNumber: 'device serialNumber',
  software: 'config softwareVersion',
  timeZone: 'config timeZone',
  type: 'device type',
  updateAvailable: 'state updateAvailable',
  version: 'device version',
};

/**
 * A base for the two tables below and not selected by itself: it has no `ipAddress` and no
 * `utcOffset`, because the two versions keep them in different places.
 */
const classic = {
  ...common,
  backendMonitored: 'config backendConnectionMonitored',
  configState: 'config configurationState',
  cpu: 'state CPULoad',
  hostname: 'config hostName',
  macAddress: 'config MACAddress',
  mbusAvailable: 'state MBusDongleAttached',
  memory: 'state memoryLoad',
  osState: 'state OSState',
  registered: 'config registrationTime',
  rfcFailure: 'config RFCommFailureNotification',
  shcType: 'config shcType',
  tarnwaveAvailable: 'state TWDongleAttached',
};

const classic21 = {
  ...classic,
  city: 'config city',
  country: 'config country',
  geolocation: 'config geoLocation',
  householdType: 'config householdType',
  houseNumber: 'config houseNumber',
  ipAddress: 'config IPAddress',
  livingArea: 'config livingArea',
  numberOfFloors: 'config numberOfFloors',
  numberOfPersons: 'config numberOfPersons',
  postCode: 'config postCode',
  street: 'config street',
  utcOffset: 'config currentUTCOffset',
};

/**
 * Also the fallback: it serves any unit that is neither of the second generation, nor virtual, nor
 * a classic 2.1.
 */
const classic30 = {
  ...classic,
  discoveryActive: 'state discoveryActive',
  ipAddress: 'state IPAddress',
  utcOffset: 'state currentUTCOffset',
};

/**
 * Case matters in these keys. It is `hostname` and `currentUtcOffset` here, but `hostName` and
 * `currentUTCOffset` in the classic tables, and a slip yields undefined without an error.
 */
const secondGeneration = {
  ...common,
  configState: 'state deviceConfigurationState',
  cpu: 'state cpuUsage',
  deviceInclusionState: 'state deviceInclusionState',
  discoveryActive: 'state discoveryActive',
  diskUsage: 'state diskUsage',
  hostname: 'config hostname',
  inUseAdapter: 'state inUseAdapter',
  ipAddress: 'state ethIpAddress',
  isReachable: 'state isReachable',
  macAddress: 'state ethMacAddress',
  mbusAvailable: 'state wMBusDongleAttached',
  memory: 'state memoryUsage',
  osState: 'state operationStatus',
  tarnwaveAvailable: 'state twDongleAttached',
  timeOfAcceptance: 'config timeOfAcceptance',
  timeOfDiscovery: 'config timeOfDiscovery',
  utcOffset: 'state currentUtcOffset',
  wifiActiveSsid: 'config wifiActiveSsid',
  wifiIpAddress: 'state wifiIpAddress',
  wifiMacAddress: 'state wifiMacAddress',
  wifiSignalStrength: 'state wifiSignalStrength',
  zelvioLayerAttached: 'state zelvioLayerAttached',
};

/**
 * The keys are taken table by table, since `keyof` of a union of the tables would leave just the
 * shared ones. `classic` needs no mention, as both of its versions contain it.
 */
type Field = keyof typeof classic21 | keyof typeof classic30 | keyof typeof secondGeneration;

/** One flat record of the central unit's settings and system state, whatever its kind. */
export type ShcSettings = { [F in Field]?: any };

export function getSettings(device: Device | undefined, states: StateMap = {}): ShcSettings {
  if (!device) return {};
  // The kind comes from the global current unit and not from `device.type`, so it has to be set
  // before the settings are read.
  const sources = isShcQuorelOrVirtual() ? secondGeneration : isShcClassic21() ? classic21 : classic30;
  const read = (source: string): unknown => {
    // 'state CPULoad' splits into 'state' and 'CPULoad' and reads `states.CPULoad?.value`. A state
    // nobody has told gives undefined.
    const [from, key] = source.split(' ') as [string, string];
    if (from === 'config') return device.config?.[key];
    return from === 'state' ? states[key]?.value : device[key as keyof Device];
  };
  const settings: ShcSettings = mapValues(sources, read);
  // The number 7 becomes '7'. A missing version stays as it is, since String(undefined) would make
  // it the text 'undefined'.
  if (settings.configVersion) settings.configVersion = String(settings.configVersion);
  // The source is a registration time, of which only its presence counts. Checking for the key
  // first keeps units of the second generation from gaining a `registered: false`.
  if ('registered' in settings) settings.registered = Boolean(settings.registered);
  return settings;
}

/** @public */
export function getShcSettings(): ShcSettings {
  const device = getShc();
  // Without a unit there is no id to look up, and the result is an empty record.
  return getSettings(device, device && entityCache.deviceConfigs.get(device.id));
}
