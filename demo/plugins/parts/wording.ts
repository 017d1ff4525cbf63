/** Tag → English and German text. */
export type Words = Record<string, readonly [english: string, german: string]>;

/** What many plug-ins say alike. */
const common: Words = {
  On: ['On', 'An'],
  Off: ['Off', 'Aus'],
  Open: ['Open', 'Offen'],
  Closed: ['Closed', 'Geschlossen'],
  Percent: ['%', '%'],
  Degrees: ['°C', '°C'],
  Manufacturer: ['Wenra', 'Wenra'],
  Model: ['Model', 'Modell'],
  CategoryLight: ['Light and plugs', 'Licht und Steckdosen'],
  CategoryHeating: ['Heating', 'Heizung'],
  CategoryOpenings: ['Doors and windows', 'Türen und Fenster'],
  CategorySecurity: ['Security', 'Sicherheit'],
  CategoryEnergy: ['Energy', 'Energie'],
  CategoryOther: ['Other devices', 'Weitere Geräte'],

  TCLightId: ['Light', 'Licht'],
  TLampId: ['Lamp', 'Lampe'],
  TCMusicId: ['Music', 'Musik'],
  TSpeakerId: ['Speaker', 'Lautsprecher'],
  TCOtherId: ['Other', 'Sonstiges'],
  TOtherId: ['Other device', 'Anderes Gerät'],
  TSunId: ['Sun times', 'Sonnenzeiten'],
  TCClimateId: ['Climate', 'Klima'],
  TFanId: ['Fan', 'Lüfter'],
  TCHeatingId: ['Heating', 'Heizung'],
  TRadiatorId: ['Radiator', 'Heizkörper'],
  TWallThermostatId: ['Wall thermostat', 'Wandthermostat'],
  TRoomClimateId: ['Room climate', 'Raumklima'],
  THeatingSystemId: ['Heating system', 'Heizungsanlage'],
  TCWindowId: ['Window', 'Fenster'],
  TWindowId: ['Window', 'Fenster'],
  TCDoorId: ['Door', 'Tür'],
  TDoorId: ['Door', 'Tür'],
  TLockId: ['Door lock', 'Türschloss'],
  TCMotionId: ['Motion', 'Bewegung'],
  TMotionId: ['Motion detector', 'Bewegungsmelder'],
  TCShutterId: ['Shutter', 'Rollladen'],
  TShutterId: ['Roller shutter', 'Rollladen'],
  TCCameraId: ['Camera', 'Kamera'],
  TCameraId: ['Camera', 'Kamera'],
  TCWeatherId: ['Weather', 'Wetter'],
  TOutdoorId: ['Outdoor sensor', 'Außensensor'],
  TIndoorId: ['Air quality', 'Luftqualität'],
  TCHouseholdId: ['Household', 'Haushalt'],
  TWashingMachineId: ['Washing machine', 'Waschmaschine'],
  TCEnergyId: ['Energy', 'Energie'],
  TMeterId: ['Meter', 'Zähler'],
  TCSecurityId: ['Security', 'Sicherheit'],
  TSmokeDetectorId: ['Smoke detector', 'Rauchmelder'],
  TCStatesId: ['States', 'Zustände'],
  TStateId: ['State', 'Zustand'],
};

/** The form that the app reads: one table of texts per language. */
export function wording(...tables: Words[]): Record<string, Record<string, string>> {
  const all = Object.entries(Object.assign({}, common, ...tables) as Words);
  return {
    en: Object.fromEntries(all.map(([tag, [english]]) => [tag, english])),
    de: Object.fromEntries(all.map(([tag, [, german]]) => [tag, german])),
  };
}
