/*
 * Checks the texts that getMessageText makes once the entity cache holds two plug-ins, a device, a
 * location and a scenario. recordOf builds a record around a template, the table runs one template
 * per row, and the last two tests cover product names within sentences and time labels. The cache
 * and the language are shared by the tests, so beforeEach sets both again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import type { Message } from '../records/records.ts';
import { languageService } from '../text/languageService.ts';
import { getTimeLabel } from './messageHelpers.ts';
import { getMessageText } from './messageText.ts';

// Vitest hoists this call above the imports, so the modules they load get the mocked database.
vi.mock('../data/storage/localDatabase.ts');

/**
 * AppName is a tag that is looked up in the localization: "Name" reads "Weather". The type
 * "service" is what gives bodies their prefix.
 */
const weather = {
  id: 'Weather',
  type: 'service',
  ProductType: 'Weather.ORX',
  AppName: 'Name',
  localization: { en: { Name: 'Weather' } },
};
const lamps = {
  id: 'Lamps',
  type: 'device',
  ProductType: 'Lamps.ORX',
  localization: { en: { Lamp: 'Lamp' } },
  SupportedDevices: [],
};
/**
 * The apostrophe and the angle brackets show that values are escaped. There is no serial number,
 * so {SerialNumber} falls back to its default.
 */
const device = {
  id: 'd1',
  type: 'HLL',
  config: { name: "Mia's <lamp>", meterId: 'm7' },
  location: '/location/hall',
};

beforeEach(() => {
  // The last test switches to German, which would otherwise stay for whatever runs after it.
  languageService.setLanguage('en');
  entityCache.plugins.set([weather, lamps] as never);
  void entityCache.devices.set({ d1: device } as never);
  void entityCache.locations.set({ hall: { id: 'hall', config: { name: 'Hall' } } } as never);
  entityCache.devicePluginByDeviceId.set({
    d1: { plugin: lamps, supportedDevice: { DeviceUid: '', Description: 'Lamp' } },
  } as never);
  void entityCache.scenarios.set({ i1: { id: 'i1', name: 'Evening', rules: [{ id: 'r1' }] } } as never);
});

/** A text is kept by its message. */
let made = 0;

/**
 * Title and Body share one template, so a difference between the two texts comes from the key
 * alone.
 */
const recordOf = (
  template: string,
  message: Partial<Message> = {},
  devices: string[] = [],
): MessageRecord => ({
  metaData: { Title: 'Title', Body: 'Body' },
  localisation: {
    en: {
      Title: template,
      Body: template,
      Rain: 'heavy rain',
      LowWaterTitle: 'Too little water',
      RequestBodyPrefix: 'Sent:',
    },
  },
  devices,
  capabilities: [],
  message: { id: `m${made++}`, type: 'T', read: false, timestamp: '2026-10-05T08:00:00.000Z', ...message },
});

// A count of 0 is printed because values become strings before empty ones are skipped, and "0" is
// not empty. wind_speed is filed under WindSpeed, so {wind_speed} stays as written. An object such
// as the reason {} is dropped, and {Reason} stays since it has no default.
test.each<[template: string, text: string, properties?: Message['properties'], devices?: string[]]>([
  ['{DeviceName}, {LocationName}', 'Mia&#39;s &lt;lamp&gt;, Hall', undefined, ['d1']],
  ['{DeviceGroup} {SerialNumber}', 'Lamp Unknown Serial Number', {}, ['d1']],
  ['{MeterId}', 'm7', {}, ['d1']],
  ['{DeviceName} {ScenarioName} {Unheard}', 'Removed device Deleted rule {Unheard}'],
  ['{ScenarioName}', 'Evening', { ruleId: 'r1' }],
  ['{ScenarioName}', 'Evening', { ruleId: 'gone', interactionId: 'i1' }],
  ['{Reason} {wind_speed} {WindSpeed}', 'heavy rain {wind_speed} 9', { reason: 'Rain', wind_speed: 9 }],
  ['{Count}', '0', { count: 0 }],
  ['Smoke: {DeviceName}!', 'Smoke: Attic!', { device_name: '\u202EAttic' }],
  ['{SituationCodeTitle} {Reason}', 'Unknown Situation Code {Reason}', { situationCode: 7, reason: {} }],
  ['{AppName}', 'Unknown App Name', { product: {} }],
  ['{AppVersion}', '1.2', { productVersion: '1.2' }],
  ['{SituationCodeTitle}', 'Too little water', { situationCode: 'LOW_WATER' }],
  ['{SituationCodeTitle}', 'Unknown Situation Code', { situationCode: 'NO_WATER' }],
  ['[{HttpRequestBody}]', '[]', { requestBody: '' }],
  ['{HttpRequestBody}', 'Sent: {"a":1}'.replaceAll('"', '&quot;'), { requestBody: '{"a":1}' }],
  ['{AppName}', 'Nobody.ORX', { product: 'Nobody.ORX' }],
])('"%s" reads "%s"', (template, text, properties, devices) => {
  expect(getMessageText(recordOf(template, { properties }, devices), 'Title')).toBe(text);
});

test('a service is called one within a sentence, which does not change its name in the title', () => {
  const properties = { appId: 'weather.orx' };
  const record = recordOf('{AppName} expects rain.', { properties });
  expect(getMessageText(record, 'Body')).toBe('The service Weather expects rain.');
  expect(getMessageText(record, 'Title')).toBe('Weather expects rain.');
  // Making the values readable has to build a new object and leave the message's own properties
  // alone.
  expect(properties).toEqual({ appId: 'weather.orx' });
  const later = recordOf('It rains, says {AppName}.', { namespace: 'Weather.ORX', properties: {} });
  expect(getMessageText(later, 'Body')).toBe('It rains, says the service Weather.');
  const bare = recordOf('{AppName} has news.', { namespace: 'Weather.ORX' });
  expect(getMessageText(bare, 'Title')).toBe('Weather has news.');
});

test('a time is written as the language does, in one of its formats for messages', () => {
  const time = '2026-10-05T08:00:00.000Z';
  expect(getTimeLabel(time, 'MMM D, YYYY')).toBe('Oct 5, 2026');
  languageService.setLanguage('de');
  expect(getTimeLabel(time, 'DD.MM.YYYY')).toBe('05.10.2026');
  // The label shows the UTC hour of the time stamp, so this line depends on the zone in which
  // labels are made.
  expect(getTimeLabel(time, 'DD.MM.YYYY HH:mm')).toBe('05.10.2026 08:00');
  expect(getTimeLabel(time, 'YYYY')).toBeUndefined();
});
