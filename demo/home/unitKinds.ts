/*
 * Describes the kinds of central unit that a demo home can have, and turns such a description into
 * the records of the home. The constants hold what stays the same for a kind; unitDevice makes the
 * device from its config, and unitStates wraps its states with times. Offsets from UTC are worked
 * out at the moment of the call, and which record carries them, under which spelling, depends on
 * the kind.
 */
import { memoize } from 'es-toolkit';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Device, StateMap } from '../../src/records/records.ts';

const { PRODUCT_TYPE, SHC_CLASSIC, SHC_QUOREL, SHC_VIRTUAL, SHC_TYPE } = generalStatic;

export interface UnitKind {
  type: string;
  controllerType: string;
  appVersion: string;
  config: Record<string, unknown>;
  states: Record<string, unknown>;
}

/**
 * Shared by householdConfig and the config of classic21, so both tell the same place and people.
 */
const place = {
  geoLocation: '52.5,13.4',
  postCode: '10115',
  country: 'de',
  householdType: 'House',
  numberOfPersons: 3,
  numberOfFloors: 2,
  livingArea: 132,
};

const modernConfig = {
  timeZone: 'Europe/Berlin',
  activityLogEnabled: true,
  protocolId: 'Virtual',
  firmwareVersion: '1.2',
  hardwareVersion: '2.0',
};

/**
 * Defaults for the modern kinds. A kind spreads them first and then overrides: quorel replaces
 * 'eth' with 'wifi' and fills the Wi-Fi addresses, while virtual keeps the empty ones.
 */
const modernStates = {
  operationStatus: 'active',
  deviceConfigurationState: 'Complete',
  deviceInclusionState: 'Included',
  discoveryActive: false,
  cpuUsage: 17,
  memoryUsage: 41,
  diskUsage: 23,
  isReachable: true,
  inUseAdapter: 'eth',
  ethIpAddress: '',
  ethMacAddress: '',
  wifiIpAddress: '',
  wifiMacAddress: '',
  wifiSignalStrength: 0,
  twDongleAttached: false,
  wMBusDongleAttached: false,
  zelvioLayerAttached: false,
};

const classicConfig = {
  timeZone: 'Europe/Berlin',
  activityLogEnabled: true,
  configurationState: 'Complete',
  MACAddress: '02:4f:52:58:10:21',
  protocolId: 'Virtual',
  hardwareVersion: '1.0',
};

const classicStates = { OSState: 'Normal', CPULoad: 31, memoryLoad: 62, TWDongleAttached: false };

/**
 * With satisfies, each entry is checked against UnitKind but keeps its own key and type. The
 * functions below compare entries by identity, so a copy of classic21 or classic30 would lose its
 * offset.
 */
export const unitKinds = {
  quorel: {
    type: SHC_QUOREL,
    controllerType: SHC_TYPE.QUOREL,
    appVersion: '1.2.9.0',
    config: { ...modernConfig, softwareVersion: '79', hostname: 'unit-berg', wifiActiveSsid: 'Berg' },
    states: {
      ...modernStates,
      updateAvailable: '1.2-80',
      inUseAdapter: 'wifi',
      ethMacAddress: '02:4f:52:58:20:11',
      wifiIpAddress: '192.168.1.20',
      wifiMacAddress: '02:4f:52:58:20:12',
      wifiSignalStrength: 78,
      wMBusDongleAttached: true,
      zelvioLayerAttached: true,
    },
  },
  virtual: {
    type: SHC_VIRTUAL,
    controllerType: SHC_TYPE.VIRTUAL,
    appVersion: '1.2.4.0',
    config: { ...modernConfig, softwareVersion: '24' },
    states: { ...modernStates, updateAvailable: '1.2-24' },
  },
  classic30: {
    type: SHC_CLASSIC,
    controllerType: SHC_TYPE.CLASSIC,
    appVersion: '3.0.1.212',
    config: {
      ...classicConfig,
      firmwareVersion: '3.0',
      softwareVersion: '212',
      shcType: 'SHC 2',
      hostName: 'SMARTHOME01',
    },
    states: {
      ...classicStates,
      updateAvailable: '3.0-212',
      MBusDongleAttached: true,
      IPAddress: '192.168.1.20',
      discoveryActive: false,
    },
  },
  classic21: {
    type: SHC_CLASSIC,
    controllerType: SHC_TYPE.CLASSIC,
    appVersion: '2.1.7.90',
    config: {
      ...classicConfig,
      ...place,
      firmwareVersion: '2.1',
      softwareVersion: '90',
      shcType: 'SHC 1',
      hostName: 'SMARTHOME01',
      IPAddress: '192.168.1.20',
    },
    states: { ...classicStates, updateAvailable: '2.1-90', MBusDongleAttached: false },
  },
} satisfies Record<string, UnitKind>;

export const householdConfig = { name: 'Berg', ...place };

/**
 * One formatter is kept for each time zone, as building one costs far more than using it.
 */
const offsetFormatOf = memoize(
  (timeZone: string) => new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' }),
);

/** Minutes east of Greenwich, now. */
export function utcOffset(timeZone: string, now = new Date()): number {
  // The formatted text ends in something like "GMT+01:00". At offset zero it is a bare "GMT",
  // which doesn't match; the empty array then leaves sign undefined and the result is 0.
  const [, sign, hours, minutes] =
    offsetFormatOf(timeZone)
      .format(now)
      .match(/GMT([+-])(\d\d):(\d\d)/) ?? [];
  // The sign applies to the hours and minutes together: "GMT-03:30" gives -1 * (3 * 60 + 30) =
  // -210.
  return sign ? Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes)) : 0;
}

/**
 * The config of the kind is spread after the common fields and would win over them. classic21 has
 * its offset here in the config, where the other kinds have it among their states.
 */
export function unitDevice(kind: UnitKind, id: string, serialNumber: string): Device {
  return {
    id,
    serialNumber,
    product: PRODUCT_TYPE.CORE,
    type: kind.type,
    version: '1.0',
    manufacturer: 'ORX',
    config: {
      name: 'SmartHome',
      timeOfAcceptance: '2024-10-05T09:12:00.000Z',
      registrationTime: '2024-10-05T09:12:00.000Z',
      ...kind.config,
      ...(kind === unitKinds.classic21 && { currentUTCOffset: utcOffset(String(kind.config.timeZone)) }),
    },
    capabilities: [],
  };
}

export function unitStates(kind: UnitKind, configVersion: number, now = Date.now()): StateMap {
  const offset = utcOffset(String(kind.config.timeZone));
  const classic = kind.type === SHC_CLASSIC;
  // The two spellings differ on purpose of the kinds: modern ones get currentUtcOffset, classic30
  // gets currentUTCOffset, and classic21 gets neither.
  const values: Record<string, unknown> = {
    ...kind.states,
    configVersion,
    lastReboot: new Date(now - 9 * 86_400_000).toISOString(),
    ...(!classic && { currentUtcOffset: offset }),
    ...(kind === unitKinds.classic30 && { currentUTCOffset: offset }),
  };
  // All states share one time of change, an hour before now, whatever their value.
  const lastChanged = new Date(now - 3_600_000).toISOString();
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value, lastChanged }]));
}
