/*
 * Keeps a table of device uses by category and hands out the parts that a plug-in offers. Each
 * entry is built by purpose, and typeCategories and onlyUse look categories up by their id. The
 * results share their entries with the table, so changing one would change it for other callers
 * too.
 */
import type { DeviceTypeCategory, DeviceUseType } from '../../../src/records/pluginRecord.ts';

/**
 * One category may be given as plain text: flat makes 'LightingId' into a list of one and leaves a
 * list as it is. The icon name gets its prefix here, so 'lamp' becomes 'GR_Icons_Device_lamp', and
 * the plug-in tests look for that id in the sprite.
 */
const purpose = (
  Id: string,
  icon: string,
  category: string | string[],
  UseCaseType?: string[],
): DeviceUseType => ({
  Id,
  Icon: `GR_Icons_Device_${icon}`,
  Categories: [category].flat(),
  UseCaseType,
});

/** What a device can be used as: gives its icon and its places on the home screen. */
const uses = {
  TCLightId: [purpose('TLampId', 'lamp', 'LightingId')],
  TCClimateId: [purpose('TFanId', 'fan', 'ClimateId', ['fan'])],
  TCMusicId: [purpose('TSpeakerId', 'speaker', 'EntertainmentId')],
  TCOtherId: [purpose('TOtherId', 'plug', 'HouseholdId')],
  TCHeatingId: [
    purpose('TRoomClimateId', 'heating', 'ClimateId'),
    purpose('TRadiatorId', 'thermostat', 'ClimateId'),
    purpose('TWallThermostatId', 'thermostat', 'ClimateId'),
    purpose('THeatingSystemId', 'heating', 'ClimateId'),
  ],
  TCWindowId: [purpose('TWindowId', 'window', 'DoorsId')],
  TCDoorId: [purpose('TDoorId', 'door', 'DoorsId'), purpose('TLockId', 'lock', 'DoorsId')],
  TCMotionId: [purpose('TMotionId', 'motion', 'SecurityId')],
  TCShutterId: [purpose('TShutterId', 'shutter', 'OutsideId')],
  TCCameraId: [purpose('TCameraId', 'camera', 'SecurityId')],
  TCWeatherId: [
    purpose('TOutdoorId', 'weather', ['ClimateId', 'OutsideId']),
    purpose('TIndoorId', 'sensor', 'ClimateId'),
    purpose('TSunId', 'weather', 'OutsideId'),
  ],
  TCHouseholdId: [purpose('TWashingMachineId', 'washing_machine', 'HouseholdId')],
  TCButtonsId: [purpose('TButtonsId', 'buttons', 'HouseholdId')],
  TCEnergyId: [
    purpose('TMeterId', 'meter', 'EnergyId'),
    purpose('TSolarId', 'solar', 'EnergyId'),
    purpose('TStorageId', 'battery', 'EnergyId'),
    purpose('TWaterMeterId', 'water', 'EnergyId'),
  ],
  TCSecurityId: [
    purpose('TSmokeDetectorId', 'smoke', 'SecurityId'),
    purpose('TWaterSensorId', 'water', 'SecurityId'),
  ],
  TCStatesId: [purpose('TStateId', 'state', 'StatesId')],
};

/** The last one is the default; `only` keeps one use of a category. */
export const typeCategories = (...ids: (keyof typeof uses)[]): DeviceTypeCategory[] =>
  ids.map((Id) => ({ Id, Types: uses[Id] }));

/**
 * Gives a list of one category, in the same form as typeCategories. With 'TCDoorId' and 'TLockId'
 * only the lock is left. The type is a plain string, so one that the category lacks passes the
 * type check and leaves Types empty.
 */
export const onlyUse = (Id: keyof typeof uses, type: string): DeviceTypeCategory[] => [
  { Id, Types: uses[Id].filter((each) => each.Id === type) },
];
