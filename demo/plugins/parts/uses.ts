interface Use {
  Id: string;
  Icon: string;
  Categories: string[];
  UseCaseType?: string[];
}

const use = (Id: string, icon: string, category: string | string[], UseCaseType?: string[]): Use => ({
  Id,
  Icon: `GR_Icons_Device_${icon}`,
  Categories: [category].flat(),
  ...(UseCaseType && { UseCaseType }),
});

/** What a device can be used as: gives its icon and its places on the home screen. */
const uses = {
  TCLightId: [use('TLampId', 'lamp', 'LightingId')],
  TCClimateId: [use('TFanId', 'fan', 'ClimateId', ['fan'])],
  TCMusicId: [use('TSpeakerId', 'speaker', 'EntertainmentId')],
  TCOtherId: [use('TOtherId', 'plug', 'HouseholdId')],
  TCHeatingId: [
    use('TRoomClimateId', 'heating', 'ClimateId'),
    use('TRadiatorId', 'thermostat', 'ClimateId'),
    use('TWallThermostatId', 'thermostat', 'ClimateId'),
    use('THeatingSystemId', 'heating', 'ClimateId'),
  ],
  TCWindowId: [use('TWindowId', 'window', 'DoorsId')],
  TCDoorId: [use('TDoorId', 'door', 'DoorsId'), use('TLockId', 'lock', 'DoorsId')],
  TCMotionId: [use('TMotionId', 'motion', 'SecurityId')],
  TCShutterId: [use('TShutterId', 'shutter', 'OutsideId')],
  TCCameraId: [use('TCameraId', 'camera', 'SecurityId')],
  TCWeatherId: [
    use('TOutdoorId', 'weather', ['ClimateId', 'OutsideId']),
    use('TIndoorId', 'sensor', 'ClimateId'),
    use('TSunId', 'weather', 'OutsideId'),
  ],
  TCHouseholdId: [use('TWashingMachineId', 'washing_machine', 'HouseholdId')],
  TCEnergyId: [use('TMeterId', 'meter', 'EnergyId')],
  TCSecurityId: [
    use('TSmokeDetectorId', 'smoke', 'SecurityId'),
    use('TWaterSensorId', 'water', 'SecurityId'),
  ],
  TCStatesId: [use('TStateId', 'state', 'StatesId')],
};

/** The last one is the default; `only` keeps one use of a category. */
export const typeCategories = (...ids: (keyof typeof uses)[]) => ids.map((Id) => ({ Id, Types: uses[Id] }));

export const onlyUse = (Id: keyof typeof uses, type: string) => [
  { Id, Types: uses[Id].filter((each) => each.Id === type) },
];
