/*
 * Declares three plugins: two weather stations and a virtual device for sunrise and sunset. The
 * stations share one description of an outdoor sensor, to which each adds its own uid and name.
 * Numeric readings are declared as levels and drawn as curves, while the sun is a flag with two
 * named values and is reported as a list of words.
 */
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import { flagSensor, level } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import { RegionPage, regionWords } from '../parts/inclusionPages.tsx';
import { curve, wordList } from '../parts/reports.ts';
import { onlyUse } from '../parts/uses.ts';

const product = 'DemoWeather.ORX';

type Text = readonly [english: string, german: string];

/**
 * Shortens `level` for readings that need neither decimals nor a range. Type, state, class and
 * unit are all plain strings, so the compiler doesn't notice when two of them are swapped.
 */
const air = (type: string, state: string, klass: string, name: Text, about: Text, unit: string) =>
  level({ type, state, klass, name, about, unit });

/**
 * Has no uid and no name, which the entries supply. Both stations spread this one object and so
 * hold the same lists of capabilities and reports: changing a list in place would show in both.
 * The temperature calls `level` directly because it needs one decimal.
 */
const outdoorSensor: Kind = {
  icon: 'weather',
  uses: onlyUse('TCWeatherId', 'TOutdoorId'),
  capabilities: [
    level({
      type: 'TemperatureSensor',
      state: 'temperature',
      klass: 'ActualTemperatureOutside',
      name: ['Outside temperature', 'Außentemperatur'],
      about: ['How warm it is outside', 'Wie warm es draußen ist'],
      unit: 'Degrees',
      decimals: 1,
    }),
    air(
      'HumiditySensor',
      'humidity',
      'Humidity',
      ['Humidity', 'Luftfeuchtigkeit'],
      ['How damp the air is', 'Wie feucht die Luft ist'],
      'Percent',
    ),
  ],
  reports: [
    curve('TemperatureSensor', undefined, ['Outside temperature', 'Außentemperatur'], '°C'),
    curve('HumiditySensor', undefined, ['Humidity', 'Luftfeuchtigkeit'], '%'),
  ],
};

export const airenza = () =>
  devicePlugin({
    name: ['Airenza weather station', 'Airenza-Wetterstation'],
    product: 'WeatherStation.Airenza',
    type: 'AddIn',
    category: 'CategoryOther',
    devices: [
      {
        uid: 'WeatherStation.Airenza.OutdoorModule.2.0',
        name: ['Airenza outdoor sensor', 'Airenza-Außensensor'],
        ...outdoorSensor,
      },
    ],
  });

/**
 * The forecast reads the same type and state as the outdoor sensor, 'TemperatureSensor' and
 * 'temperature'. Only the class 'ForecastTemperature' keeps tomorrow's value apart from
 * 'ActualTemperatureOutside'. It has no reports. 'Region' names its page twice, in
 * `TimeOutJsPageName` and as a key of `JsPages`, and both have to match. `regionWords` comes last
 * in the wording, so its texts would win over 'Ppm' or 'Decibel' if the keys were the same.
 */
export const weatherStation = () =>
  devicePlugin({
    name: ['Weather station', 'Wetterstation'],
    product,
    type: 'AddIn',
    category: 'CategoryOther',
    devices: [
      {
        uid: `${product}.OutdoorModule.1.0`,
        name: ['Outdoor sensor', 'Außensensor'],
        ...outdoorSensor,
      },
      {
        uid: `${product}.IndoorModule.1.0`,
        name: ['Air sensor', 'Luftsensor'],
        icon: 'sensor',
        uses: onlyUse('TCWeatherId', 'TIndoorId'),
        capabilities: [
          air(
            'CarbonDioxideSensor',
            'carbonDioxideLevel',
            'CarbonDioxide',
            ['CO₂', 'CO₂'],
            ['How stale the air is', 'Wie verbraucht die Luft ist'],
            'Ppm',
          ),
          air(
            'NoiseSensor',
            'noiseLevel',
            'Noise',
            ['Noise', 'Lautstärke'],
            ['How loud it is', 'Wie laut es ist'],
            'Decibel',
          ),
        ],
        reports: [
          curve('CarbonDioxideSensor', undefined, ['CO₂', 'CO₂'], 'ppm'),
          curve('NoiseSensor', undefined, ['Noise', 'Lautstärke'], 'dB'),
        ],
      },
      {
        uid: `${product}.Forecast.1.0`,
        name: ['Weather report', 'Wetterbericht'],
        icon: 'weather',
        uses: onlyUse('TCWeatherId', 'TOutdoorId'),
        capabilities: [
          air(
            'TemperatureSensor',
            'temperature',
            'ForecastTemperature',
            ['Temperature tomorrow', 'Temperatur morgen'],
            ['How warm it will be', 'Wie warm es wird'],
            'Degrees',
          ),
        ],
        more: {
          DeviceCategories: ['CategoryOther'],
          PreDetection: { SkipListOfDevicesIfConfigNameEmpty: 'region', TimeOutJsPageName: 'Region' },
          JsPages: { Region: RegionPage },
        },
      },
    ],
    words: { Ppm: ['ppm', 'ppm'], Decibel: ['dB', 'dB'], ...regionWords },
  });

/**
 * The flag `isDay` turns true at sunrise and false at sunset, so 'WhenSunrise' belongs to
 * `turnsTrue` and 'WhileNight' to `isFalse`. 'Day' and 'Night' are keys, not texts: the capability
 * and the report both refer to them, and `words` gives each its two languages. The middle part of
 * the uid, 'SunriseSunsetSensor', is the name by which the category for shutters and garden picks
 * this device.
 */
export const sunTimes = () =>
  devicePlugin({
    name: ['Sunrise and sunset', 'Sonnenauf- und -untergang'],
    product: 'core.ORX',
    type: 'Virtual',
    devices: [
      {
        uid: 'core.ORX.SunriseSunsetSensor.1.0',
        name: ['Sunrise and sunset', 'Sonnenauf- und -untergang'],
        icon: 'weather',
        uses: onlyUse('TCWeatherId', 'TSunId'),
        more: { PropertiesUi: { DeviceInfoHide: true } },
        capabilities: [
          flagSensor({
            type: 'SunriseSunsetSensor',
            state: 'isDay',
            klass: homeVocabulary.SPECIAL_DEVICES_IDS.SUNRISE_SUNSET_ID,
            name: ['Sun', 'Sonne'],
            about: ['Sunrise and sunset', 'Sonnenauf- und -untergang'],
            values: { true: 'Day', false: 'Night' },
            turnsTrue: ['WhenSunrise', ['rises', 'aufgeht']],
            turnsFalse: ['WhenSunset', ['sets', 'untergeht']],
            changes: ['rises or sets', 'auf- oder untergeht'],
            isTrue: ['WhileDay', ['is up', 'aufgegangen ist']],
            isFalse: ['WhileNight', ['is down', 'untergegangen ist']],
          }),
        ],
        reports: [
          wordList('SunriseSunsetSensor', 'isDay', ['Daylight', 'Tageslicht'], {
            true: 'Day',
            false: 'Night',
          }),
        ],
      },
    ],
    words: { Day: ['Day', 'Tag'], Night: ['Night', 'Nacht'] },
  });
