/*
 * Pins down what becomes of a plug-in's exported record when it is read: a malformed part is
 * dropped or emptied, and the rest survives. The table compares broken records by value, and the
 * next test checks by identity that a sound one is handed back. The last test bundles a small
 * plug-in in memory and runs it, so that its texts have the shape a real build gives them.
 */
import { build, type Rolldown } from 'vite';
import { expect, test } from 'vitest';
import { readPluginRecord } from './readPluginRecord.ts';

const languages = { en: { A: 'a' } };
/**
 * Has the shape of a module namespace: `en` is behind a getter, and `default` holds all languages
 * again. Read as a language, `default` has one entry, `en`, whose value is an object and no text,
 * so `{}` is left of it.
 */
const moduleOfAll = {
  get en() {
    return languages.en;
  },
  default: languages,
};

const reporting = (report: object) => ({
  SupportedDevices: [{ DeviceUid: 'd', Reports: { data: [report] } }],
});

// A null in a list goes, and later entries move up; a null message keeps its key and becomes `{}`.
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
    'all languages a second time',
    { localization: moduleOfAll },
    { localization: { en: { A: 'a' }, default: {} } },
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
    'no order of values, no periods, and no settings of a kind',
    reporting({
      PropertyType: 'a',
      IndexOfValues: {},
      Type: [{ area: { Periods: 'week' }, event: null, list: true }],
    }),
    reporting({ PropertyType: 'a', Type: [{ area: {}, event: {}, list: true }] }),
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
  const Reports = { data: [{ PropertyType: 'a', IndexOfValues: [false, null, true] }] };
  const device = { DeviceUid: 'd', Js: () => {}, JsPages: { page: { $$typeof: 1 } }, Reports, own };
  // The freeze is shallow: writing to the nested device or its reports would still succeed, so
  // both are compared afterwards.
  const exported = Object.freeze({ SupportedDevices: [device], Value: null });
  expect(readPluginRecord(exported)).toBe(exported);
  // `own` is written out anew because `device` is the same object as the one read, and would match
  // itself even after a change.
  expect(exported.SupportedDevices).toEqual([{ ...device, own: { half: null } }]);
  expect(Reports.data[0]!.IndexOfValues).toEqual([false, null, true]);
});

const files: Record<string, string> = {
  '/en.json': '{ "LampTag": "Lamp", "Year": 2026 }',
  '/plugin.js': `import * as en from '/en.json'; export default { localization: { en } };`,
};

test('texts may come from a JSON file, of which a bundler makes a module', async () => {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    plugins: [{ name: 'files', enforce: 'pre', resolveId: (id) => id, load: (id) => files[id] }],
    build: { write: false, lib: { entry: '/plugin.js', name: 'plugin', formats: ['iife'] } },
  })) as [Rolldown.RolldownOutput];
  // oxlint-disable-next-line typescript/no-implied-eval, no-new-func -- how plug-ins run
  const exported = new Function(`${output[0].code}; return plugin;`)();
  // The number 2026 has become a string, and the JSON module's `default`, an object, is gone.
  expect(readPluginRecord(exported)?.localization).toEqual({ en: { LampTag: 'Lamp', Year: '2026' } });
});
