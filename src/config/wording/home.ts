import type { Texts } from './texts.ts';

/** The home screen and its devices. */
export const homeTexts = {
  TipsTag: ['Tips', 'Tipps'],
  SvgAlt_HomeScreen_Add: ['Add to your home', 'Zuhause erweitern'],
  SvgAlt_HomeScreen_EditCat: ['Choose what is shown', 'Anzeige wählen'],
  ArrangeCategoriesTag: ['Arrange categories', 'Kategorien ordnen'],
  AddNewDeviceTag: ['Add a device', 'Gerät hinzufügen'],
  AddFirstDeviceTag: ['Add a first device', 'Erstes Gerät hinzufügen'],
  AddNewScenarioTag: ['Create a rule', 'Regel erstellen'],
  AddNewServiceTag: ['Add a service', 'Dienst hinzufügen'],
  StatesCreateAState: ['Add a state', 'Zustand hinzufügen'],
  DevicesHiddenDescriptionTag: ['All devices are hidden.', 'Alle Geräte sind ausgeblendet.'],
  WorldOfScenariosTag: ['Rules that work for you', 'Regeln, die Ihnen Arbeit abnehmen'],
  ScenariosHiddenTag: [
    'All rules for “{category}” are hidden.',
    'Alle Regeln zu „{category}“ sind ausgeblendet.',
  ],
  ScenariosPredefinedDescriptionTag: [
    'There are ready-made rules for “{category}”. Choose one, and it runs in a minute.',
    'Für „{category}“ gibt es fertige Regeln. Wählen Sie eine aus, in einer Minute läuft sie.',
  ],
  ScenariosDescriptionTag: [
    'Let your home do things by itself: with a rule for “{category}”.',
    'Lassen Sie Ihr Zuhause selbst etwas tun: mit einer Regel zu „{category}“.',
  ],
  AdditionalScenariosTag: ['Find a rule', 'Regel finden'],
  CustomScenario_AddHeaderTag: ['Create a rule', 'Regel erstellen'],

  ZelvioManufacturer: ['Zelvio', 'Zelvio'],

  // What is wrong with a device: the name of the state, and "Error"
  IsReachableError: ['The device does not answer', 'Das Gerät antwortet nicht'],
  BatteryLevelError: ['The battery is almost empty', 'Die Batterie ist fast leer'],
  IsBatteryLowError: ['The battery is almost empty', 'Die Batterie ist fast leer'],
  DeviceInclusionStateError: ['Not quite added yet', 'Noch nicht ganz hinzugefügt'],
  DeviceConfigurationStateError: ['Waiting for its settings', 'Wartet auf seine Einstellungen'],

  // What a category says of itself. The status stands in the middle of a sentence.
  SingleDeviceActiveTag: ['{deviceName} ({locationName}) {status}', '{deviceName} ({locationName}) {status}'],
  AllDevicesActiveTag: ['All {deviceTag} {status}', 'Alle {deviceTag} {status}'],
  MultipleDevicesActiveTag: ['{activeCount} {deviceTag} {status}', '{activeCount} {deviceTag} {status}'],
  NoDevicesActiveTag: ['All {deviceTag} {status}', 'Alle {deviceTag} {status}'],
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

  LightingIdDeviceText: ['{deviceName} ({locationName}) {status}', '{deviceName} ({locationName}) {status}'],
  DoorsIdDeviceText: ['{deviceName} ({locationName}) {status}', '{deviceName} ({locationName}) {status}'],
  EntertainmentIdDeviceText: [
    '{deviceName} ({locationName}) {status}',
    '{deviceName} ({locationName}) {status}',
  ],
  HouseholdIdDeviceText: [
    '{deviceName} ({locationName}): {status}',
    '{deviceName} ({locationName}): {status}',
  ],
  ClimateIdDeviceText: ['{locationName}: {status} °C', '{locationName}: {status} °C'],
  ApplianceRemainingTimeTag: ['{deviceName}: {status} left', '{deviceName}: noch {status}'],
  SingleStateTag: ['{deviceName} {status}', '{deviceName} {status}'],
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
