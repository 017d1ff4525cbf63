/** Tag → English and German text. */
export type Words = Record<string, readonly [english: string, german: string]>;

/** What many plug-ins say alike. */
const common: Words = {
  On: ['On', 'An'],
  Off: ['Off', 'Aus'],
  Open: ['Open', 'Offen'],
  Closed: ['Closed', 'Geschlossen'],
  Percent: ['%', '%'],
  // A switch puts it right behind its value.
  PercentOn: ['\u00a0%', '\u00a0%'],
  Degrees: ['°C', '°C'],
  Manufacturer: ['Wenra', 'Wenra'],
  Model: ['Model', 'Modell'],
  Introduction: [
    '<p>Give the device power and hold its button for three seconds, until its light blinks.</p><p>Then the central unit finds it, and all that is left are a room and a name.</p>',
    '<p>Versorgen Sie das Gerät mit Strom und halten Sie seine Taste drei Sekunden lang, bis das Licht blinkt.</p><p>Dann findet die Zentrale es, und es fehlen nur noch ein Raum und ein Name.</p>',
  ],
  NothingFound: [
    '<p>The device has not answered. These things help:</p><ul><li>Bring it closer to the central unit.</li><li>Hold its button until the light blinks again.</li><li>Put in fresh batteries.</li></ul>',
    '<p>Das Gerät hat sich nicht gemeldet. Das hilft oft:</p><ul><li>Bringen Sie es näher an die Zentrale.</li><li>Halten Sie seine Taste, bis das Licht wieder blinkt.</li><li>Legen Sie frische Batterien ein.</li></ul>',
  ],
  CategoryLight: ['Light and plugs', 'Licht und Stecker'],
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
  TCButtonsId: ['Buttons', 'Taster'],
  TButtonsId: ['Wall buttons', 'Wandtaster'],
  TCHouseholdId: ['Household', 'Haushalt'],
  TWashingMachineId: ['Washing machine', 'Waschmaschine'],
  TCEnergyId: ['Energy', 'Energie'],
  TMeterId: ['Meter', 'Zähler'],
  TSolarId: ['Solar panels', 'Solaranlage'],
  TStorageId: ['Battery storage', 'Batteriespeicher'],
  TWaterMeterId: ['Water meter', 'Wasserzähler'],
  TCSecurityId: ['Security', 'Sicherheit'],
  TSmokeDetectorId: ['Smoke detector', 'Rauchmelder'],
  TWaterSensorId: ['Water sensor', 'Wassermelder'],
  TCStatesId: ['States', 'Zustände'],
  TStateId: ['State', 'Zustand'],
};

/** The form that the app reads: one table of texts per language. */
export function wording(...tables: Words[]): Record<string, Record<string, string>> {
  // Later tables win over earlier ones, and all of them over common. A plug-in that passes {
  // Model: ['Type', 'Typ'] } replaces that entry alone and keeps the rest. The pair is replaced as
  // a whole, so an override has to bring both languages. Merging starts from an empty object
  // because Object.assign writes into its first argument: with common in that place, the words of
  // one call would turn up in the next. Called without tables, it gives the common words.
  const all = Object.entries(Object.assign({}, common, ...tables) as Words);
  // Turns the table on its side: { On: ['On', 'An'] } becomes en { On: 'On' } and de { On: 'An' }.
  // Both languages are read from the same merged list, so they have the same tags. The place in
  // the pair decides the language, and swapped texts would pass the type check. A further language
  // needs a third text in Words and a line here, and the plug-in tests ask for a table for each
  // language that the app's configuration lists.
  return {
    en: Object.fromEntries(all.map(([tag, [english]]) => [tag, english])),
    de: Object.fromEntries(all.map(([tag, [, german]]) => [tag, german])),
  };
}
