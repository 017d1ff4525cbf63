import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import { flagSensor, level } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { RegionPage, regionWords } from '../parts/inclusionPages.tsx';
import { curve, wordList } from '../parts/reports.ts';
import { onlyUse } from '../parts/uses.ts';

const product = 'DemoWeather.ORX';

const air = (type: string, state: string, klass: string, name: readonly [string, string], unit: string) =>
  level({ type, state, klass, name, unit });

const outdoorSensor = {
  icon: 'weather',
  uses: onlyUse('TCWeatherId', 'TOutdoorId'),
  capabilities: [
    level({
      type: 'TemperatureSensor',
      state: 'temperature',
      klass: 'ActualTemperatureOutside',
      name: ['Outside temperature', 'Außentemperatur'],
      unit: 'Degrees',
      decimals: 1,
    }),
    air('HumiditySensor', 'humidity', 'Humidity', ['Humidity', 'Luftfeuchtigkeit'], 'Percent'),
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
          air('CarbonDioxideSensor', 'carbonDioxideLevel', 'CarbonDioxide', ['CO₂', 'CO₂'], 'Ppm'),
          air('NoiseSensor', 'noiseLevel', 'Noise', ['Noise', 'Lautstärke'], 'Decibel'),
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
          air('TemperatureSensor', 'temperature', 'ForecastTemperature', ['Tomorrow', 'Morgen'], 'Degrees'),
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
          flagSensor(
            {
              type: 'SunriseSunsetSensor',
              state: 'isDay',
              klass: homeVocabulary.SPECIAL_DEVICES_IDS.SUNRISE_SUNSET_ID,
              values: { true: 'Day', false: 'Night' },
              turnsTrue: ['WhenSunrise', ['rises', 'aufgeht']],
              turnsFalse: ['WhenSunset', ['sets', 'untergeht']],
              isTrue: ['WhileDay', ['is up', 'scheint']],
              isFalse: ['WhileNight', ['is down', 'untergegangen ist']],
            },
            ['Sun', 'Sonne'],
          ),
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
