import { expect, test } from 'vitest';
import { readPluginRecord } from './readPluginRecord.ts';

test.each<[what: string, exported: object, known: object]>([
  ['no lists', { SupportedDevices: null, Slides: 'none', Routes: {} }, {}],
  [
    'gaps in a list',
    { Slides: [null, { Title: 'A' }], Routes: [null, {}, { url: '/a' }] },
    { Slides: [{ Title: 'A' }], Routes: [{ url: '/a' }] },
  ],
  [
    'no texts',
    { localization: { en: null, de: { A: null, B: 'b', C: {} } } },
    { localization: { de: { B: 'b' } } },
  ],
  [
    'no messages',
    { Messages: { A: null, B: { Title: 'B', Actions: [null] } } },
    { Messages: { A: {}, B: { Title: 'B', Actions: [] } } },
  ],
  [
    'an unreadable device',
    { SupportedDevices: [null, { CustomMessages: null, ActionMapping: [null, { Actions: null }] }] },
    { SupportedDevices: [{ DeviceUid: '', ActionMapping: [{}] }] },
  ],
  [
    'a gap in a requirement',
    { RequiredPlugins: [null, [null, { Plugin: 'HLL' }]] },
    { RequiredPlugins: [[{ Plugin: 'HLL' }]] },
  ],
])('%s: only that is left out', (_what, exported, known) => {
  expect(readPluginRecord(exported)).toEqual(known);
});

test('functions, components and what only the plug-in knows stay themselves', () => {
  const own = { half: null };
  const device = { DeviceUid: 'd', Js: () => {}, JsPages: { page: { $$typeof: 1 } }, own };
  const exported = Object.freeze({ SupportedDevices: [device], Value: null });
  expect(readPluginRecord(exported)).toBe(exported);
  expect(exported.SupportedDevices).toEqual([{ ...device, own: { half: null } }]);
});
