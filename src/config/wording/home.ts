import type { Texts } from './texts.ts';

/** The home screen and its devices. */
export const homeTexts = {
  NoDevicesTag: ['No devices yet', 'Noch keine Geräte'],
  NoDevicesBody: ['What your central unit knows shows up here.', 'Hier erscheint, was Ihre Zentrale kennt.'],
  StateOnTag: ['On', 'An'],
  StateOffTag: ['Off', 'Aus'],
  StateOpenTag: ['Open', 'Offen'],
  StateClosedTag: ['Closed', 'Geschlossen'],
  HumidityTag: ['Humidity', 'Luftfeuchte'],
  BrightnessTag: ['Brightness', 'Helligkeit'],
  StateAlarmTag: ['Alarm', 'Alarm'],
  StateQuietTag: ['All quiet', 'Alles ruhig'],
  ZelvioManufacturer: ['Zelvio', 'Zelvio'],

  // What is wrong with a device: the name of the state, and "Error"
  IsReachableError: ['The device does not answer', 'Das Gerät antwortet nicht'],
  BatteryLevelError: ['The battery is almost empty', 'Die Batterie ist fast leer'],
  IsBatteryLowError: ['The battery is almost empty', 'Die Batterie ist fast leer'],
  DeviceInclusionStateError: ['Not quite added yet', 'Noch nicht ganz hinzugefügt'],
  DeviceConfigurationStateError: ['Waiting for its settings', 'Wartet auf seine Einstellungen'],

  // What a category says of itself. The status stands in the middle of a sentence.
  SingleDeviceActiveTag: [
    '{deviceName} ({locationName}) is {status}',
    '{deviceName} ({locationName}) ist {status}',
  ],
  AllDevicesActiveTag: ['All {deviceTag} are {status}', 'Alle {deviceTag} sind {status}'],
  MultipleDevicesActiveTag: [
    '{activeCount} {deviceTag} are {status}',
    '{activeCount} {deviceTag} sind {status}',
  ],
  NoDevicesActiveTag: ['All {deviceTag} are {status}', 'Alle {deviceTag} sind {status}'],
  SingleDeviceAvailableTag: ['1 device', '1 Gerät'],
  MultipleDevicesAvailableTag: ['{deviceCount} devices', '{deviceCount} Geräte'],
  LightingIdDevicesTag: ['lights', 'Lichter'],
  ClimateIdDevicesTag: ['devices', 'Geräte'],
  DoorsIdDevicesTag: ['doors and windows', 'Türen und Fenster'],
  OutsideIdDevicesTag: ['shutters', 'Rollläden'],
  SecurityIdDevicesTag: ['detectors', 'Melder'],
  HouseholdIdDevicesTag: ['devices', 'Geräte'],
  EntertainmentIdDevicesTag: ['devices', 'Geräte'],
  EnergyIdDevicesTag: ['meters', 'Zähler'],
  StatesIdDevicesTag: ['states', 'Zustände'],
  WindowsDevicesTag: ['windows', 'Fenster'],
  DoorsDevicesTag: ['doors', 'Türen'],

  LightingIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName}) {status}',
    '{time}: {deviceName} ({locationName}) {status}',
  ],
  ClimateIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName})',
    '{time}: {deviceName} ({locationName})',
  ],
  DoorsIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName}) {status}',
    '{time}: {deviceName} ({locationName}) {status}',
  ],
  OutsideIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName}) {status}',
    '{time}: {deviceName} ({locationName}) {status}',
  ],
  SecurityIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName})',
    '{time}: {deviceName} ({locationName})',
  ],
  HouseholdIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName}) {status}',
    '{time}: {deviceName} ({locationName}) {status}',
  ],
  EntertainmentIdLastActivitySummaryTag: [
    '{time}: {deviceName} ({locationName}) {status}',
    '{time}: {deviceName} ({locationName}) {status}',
  ],
  EnergyIdLastActivitySummaryTag: ['{time}: {deviceName}', '{time}: {deviceName}'],
  StatesIdLastActivitySummaryTag: ['{time}: {deviceName} {status}', '{time}: {deviceName} {status}'],
  NoLastActivitySummaryTag: ['Nothing has happened yet', 'Noch ist nichts passiert'],

  LightingIdDeviceText: [
    '{deviceName} ({locationName}) is {status}',
    '{deviceName} ({locationName}) ist {status}',
  ],
  DoorsIdDeviceText: [
    '{deviceName} ({locationName}) is {status}',
    '{deviceName} ({locationName}) ist {status}',
  ],
  EntertainmentIdDeviceText: [
    '{deviceName} ({locationName}) is {status}',
    '{deviceName} ({locationName}) ist {status}',
  ],
  HouseholdIdDeviceText: [
    '{deviceName} ({locationName}): {status}',
    '{deviceName} ({locationName}): {status}',
  ],
  ClimateIdDeviceText: ['{locationName}: {status} °C', '{locationName}: {status} °C'],
  ApplianceRemainingTimeTag: ['{deviceName}: {status} left', '{deviceName}: noch {status}'],
  SingleStateTag: ['{deviceName} is {status}', '{deviceName} ist {status}'],
  AtPercent: ['{value} %', '{value} %'],

  WarningTag: ['{warningType}: {locationName}', '{warningType}: {locationName}'],
  FrostWarning: ['Frost', 'Frost'],
  MoldWarning: ['Risk of mold', 'Schimmelgefahr'],
  CO2Warning: ['Stale air', 'Verbrauchte Luft'],
  NoiseWarning: ['Noise', 'Lärm'],
  AllIsGoodTag: ['All is well', 'Alles in Ordnung'],
  UnknownState: ['No news from some devices', 'Einige Geräte melden sich nicht'],
  UnknownTag: ['unknown', 'unbekannt'],
  categoryStatusStillLoadingTag: ['Loading', 'Wird geladen'],

  SunriseSunsetTag: ['{event}: {time}', '{event}: {time}'],
  Sunrise: ['Sunrise', 'Sonnenaufgang'],
  Sunset: ['Sunset', 'Sonnenuntergang'],
  EnergyAggregateTag: ['{value} W right now', 'Gerade {value} W'],
  OutdoorTemperatureTag: ['{value} °C outside', 'Draußen {value} °C'],
  HomeStateTag: ['Somebody is at home', 'Jemand ist zu Hause'],
  AwayStateTag: ['Nobody is at home', 'Niemand ist zu Hause'],
  VacationTag: ['On vacation', 'Im Urlaub'],
  NotOnVacationTag: ['Not on vacation', 'Nicht im Urlaub'],
  On: ['On', 'An'],
  Open: ['Open', 'Offen'],
  Closed: ['Closed', 'Geschlossen'],
  locked: ['locked', 'verriegelt'],
  unlocked: ['unlocked', 'entriegelt'],
} satisfies Texts;
