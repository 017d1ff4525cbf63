/*
 * Lists the demo's plug-ins by id, each with its type, the module and function that make its
 * record, and, where it has one, the device or product it depends on. `allPlugins` in bundles.ts
 * turns the entries into scripts in the order given here, and `PluginShelf.index` looks them up
 * again by id to write their dependencies. The helpers `device` and `plain` cover the common forms
 * of an entry; those bound to a product are written out in full.
 */
import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../src/config/homeVocabulary.ts';

const { PRODUCT_TYPE, deviceUIds } = deviceVocabulary;
/**
 * Only the beginnings of device uids; each entry adds the rest after a dot, as in
 * `${wenra}.HLL.1.0`.
 */
const { WENRA_DEVICES: wenra, HALVEX_BLE: halvex } = PRODUCT_TYPE;

/**
 * `from` is resolved against the folder of the plug-ins and goes without a file extension. With
 * `['devices/lights', 'radioLights']` the module is bundled and a call of `radioLights()` is
 * appended to the script, so the function must be exported under that very name and work without
 * arguments. Entries may share a module: it is bundled once, and their scripts differ in the
 * appended call.
 */
export interface PluginEntry {
  /**
   * Goes into the record, the index and the signed data. The version is drawn from the script
   * alone, so a change of type leaves it as it is.
   */
  type: 'device' | 'service' | 'shc' | 'category' | 'insight' | 'scenario' | 'tips';
  /** Module, and name of the exported function that makes the plug-in's record. */
  from: [module: string, name: string];
  version?: string;
  /** The app loads it before the home screen when this device's product is installed … */
  device?: string;
  /** … or this product. */
  product?: string;
}

/**
 * Adds the folder itself: `device('lights', 'radioLights', uid)` leads to `devices/lights`. The
 * uid becomes the key of the dependency in the index, so it must be given whole, with its version
 * at the end.
 */
const device = (module: string, name: string, uid: string): PluginEntry => ({
  type: 'device',
  from: [`devices/${module}`, name],
  device: uid,
});
/**
 * For entries that hang on no device or product; their dependencies in the index are an empty
 * object. Unlike `device`, it takes the module path as it is, so the folder must be part of it, as
 * in `services/more`.
 */
const plain = (type: PluginEntry['type'], module: string, name: string): PluginEntry => ({
  type,
  from: [module, name],
});

/** Every plug-in by its id. */
export const catalogue: Record<string, PluginEntry> = {
  CentralUnit: { type: 'shc', from: ['unit', 'centralUnit'], product: PRODUCT_TYPE.CORE },
  RadioLights: device('lights', 'radioLights', `${wenra}.HLL.1.0`),
  BluetoothLights: device('lights', 'bluetoothLights', `${halvex}.BT-HLL.1.1`),
  LumoraLamps: device('lumora', 'lumora', 'Glow.Lumora.Luminaire.2.0'),
  WallButtons: device('buttons', 'wallButtons', `${wenra}.WSC4.1.0`),
  Thermostats: device('heating', 'thermostats', `${deviceUIds.KLN}.1.0`),
  BluetoothThermostats: device('heating', 'bluetoothThermostats', `${deviceUIds.BT_KLN}.1.0`),
  VRCC: device('heating', 'roomClimate', `${deviceUIds.VRCC}.2.1`),
  HeatingSystem: device('heating', 'heatingSystem', homeVocabulary.HEATINGDEVICEUID),
  Windows: device('openings', 'windows', `${wenra}.DZL.1.0`),
  BluetoothDoors: device('openings', 'bluetoothDoors', `${halvex}.BT-DZL.1.0`),
  Shutters: device('openings', 'shutters', `${wenra}.ULK2.1.0`),
  DoorLock: device('openings', 'doorLock', `${PRODUCT_TYPE.SMART_MULTLOCK}.ENTR.1.0`),
  MotionDetectors: device('security', 'motionDetectors', `${wenra}.DYZ.1.0`),
  SmokeDetector: device('security', 'smokeDetector', `${wenra}.SmokeDetector.1.0`),
  LeakSensors: device('security', 'leakSensors', `${wenra}.WLS.1.0`),
  Cameras: device('security', 'cameras', 'DemoCamera.ORX.Camera.1.0'),
  WeatherStation: device('environment', 'weatherStation', 'DemoWeather.ORX.OutdoorModule.1.0'),
  Airenza: device('environment', 'airenza', 'WeatherStation.Airenza.OutdoorModule.2.0'),
  SunTimes: device('environment', 'sunTimes', 'core.ORX.SunriseSunsetSensor.1.0'),
  Household: device('household', 'householdDevices', 'DemoHousehold.ORX.WashingMachine.1.0'),
  EnergyMeters: device('energy', 'energyMeters', 'EnergyMeter.ORX.Tessaril.1.0'),
  WifiPlugs: device('installable', 'wifiPlugs', 'WifiPlugs.ORX.WifiPlug.1.0'),
  States: device('virtual', 'states', homeVocabulary.ADD_VARIABLE_ACTUATOR_DEVICE_UID),
  NotificationSender: device(
    'virtual',
    'notificationSender',
    'NotificationSender.ORX.NotificationSender.1.0',
  ),
  MessageSenders: device('virtual', 'messageSenders', 'MessageSender.ORX.Sms.1.0'),
  Presence: device('virtual', 'presencePhones', 'Presence.ORX.PresenceDevice.1.0'),

  Holiday: { type: 'service', from: ['services/holiday', 'holidayService'], product: 'DemoHoliday.ORX' },
  WhoIsHome: {
    type: 'service',
    from: ['services/whoIsHome', 'whoIsHomeService'],
    product: 'DemoWhoIsHome.ORX',
  },
  AlarmCall: { type: 'service', from: ['services/more', 'alarmCallService'], product: 'DemoAlarmCall.ORX' },
  LongMemory: {
    type: 'service',
    from: ['services/more', 'longMemoryService'],
    product: PRODUCT_TYPE.DATA_STORAGE_EXTENSION,
  },
  Umbrella: plain('service', 'services/more', 'umbrellaService'),
  BuildingBlocks: plain('service', 'services/buildingBlocks', 'buildingBlocksService'),
  LampWatch: plain('service', 'services/lampWatch', 'lampWatchService'),
  Tariff: { type: 'service', from: ['services/tariff', 'tariffService'], product: 'DemoTariff.ORX' },

  // After the service: both are found by its product.
  TariffLight: device('installable', 'tariffLight', 'DemoTariff.ORX.TariffLight.1.0'),

  Lighting: plain('category', 'categories', 'lighting'),
  Climate: plain('category', 'categories', 'climate'),
  Doors: plain('category', 'categories', 'doors'),
  Outside: plain('category', 'categories', 'outside'),
  Security: plain('category', 'categories', 'security'),
  HouseholdCategory: plain('category', 'categories', 'household'),
  Entertainment: plain('category', 'categories', 'entertainment'),
  Energy: plain('category', 'categories', 'energy'),
  StatesCategory: plain('category', 'categories', 'states'),

  HeatingRoom: plain('scenario', 'wizards', 'heatingRoom'),
  WindowReduction: plain('scenario', 'wizards', 'windowReduction'),
  MouldProtection: plain('scenario', 'wizards', 'mouldProtection'),
  VirtualResident: plain('scenario', 'wizards', 'virtualResident'),
  EcoOverwrite: plain('scenario', 'wizards', 'ecoOverwrite'),
  LightOnMotion: plain('scenario', 'templates', 'lightOnMotion'),
  OpenWindows: plain('scenario', 'templates', 'openWindows'),
  LeakAlarm: plain('scenario', 'templates', 'leakAlarm'),
  GoodMorning: plain('scenario', 'templates', 'goodMorning'),
  LightsOff: plain('scenario', 'templates', 'lightsOff'),
  Standby: plain('insight', 'insights', 'standby'),
  SolarUse: plain('insight', 'insights', 'solarUse'),
  RoomsTip: plain('tips', 'tips', 'roomsTip'),
  RulesTip: plain('tips', 'tips', 'rulesTip'),
};
