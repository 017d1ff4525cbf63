/*
 * Loads the built plug-ins as the app does and checks what they promise to it: texts for their
 * tags, editors for open values, icons for devices and valid signatures. beforeAll runs every
 * bundle once and keeps its default export by id, and the tests read from that map. The last test
 * works on the raw bundles instead, and it changes the shelf and the app's configuration, so a
 * test placed after it would meet those changes.
 */
import { readFileSync } from 'node:fs';
import { mapValues } from 'es-toolkit';
import * as React from 'react';
import { renderToString } from 'react-dom/server';
import { beforeAll, expect, test } from 'vitest';
import { languages } from '../../src/config/languages.ts';
import { staticConfig } from '../../src/config/staticConfig.ts';
import { Store } from '../../src/data/stores/store.ts';
import { checkSignatures, isSignatureValid } from '../../src/plugins/pluginSignature.ts';
import type { RawPlugin } from '../../src/records/records.ts';
import type { ReportDefinition } from '../../src/records/reportRecords.ts';
import { SvgIcon } from '../../src/ui/svgIcon.tsx';
import { kindOf } from '../home/deviceKinds.ts';
import { uidOf } from '../home/home.ts';
import { makeHome } from '../home/seeds.ts';
import { Schedule } from '../server/schedule.ts';
import { PluginShelf } from './bundles.ts';
import { drawFile } from './drawnFiles.ts';

const shelf = new PluginShelf();
const plugins = new Map<string, any>();
/**
 * Kept beside the evaluated plug-ins because signatures are checked on the raw bundles.
 */
let bundles: RawPlugin[];

beforeAll(async () => {
  bundles = await shelf.all();
  const Header = ({ localisedTitle }: { localisedTitle: string }) => localisedTitle;
  // The plug-ins get the same React that renders them below; hooks fail when a component and its
  // renderer use two copies.
  const system = { uiFramework: React, storeFramework: { Store } };
  for (const { id, content } of bundles) {
    const module: any = {};
    // Looks the tag up when it is called, since module.exports is still undefined until the bundle
    // has run.
    const localize = (tag: string) => module.exports.default.localization.en[tag];
    // Ben is the only member, so any other account name has no display name to go with it.
    const members = [{ config: { accountName: 'ben.berg', name: 'Ben' } }];
    const stores = { memberStore: { state: { members } } };
    const api = { core: { components: { SvgIcon, Header }, localize, stores } };
    // oxlint-disable-next-line typescript/no-implied-eval, no-new-func -- how the app runs them
    new Function('__api__', '__sys__', 'module', 'exports', content)(api, system, module, {});
    // The bundle has to assign module.exports itself: the separate exports object passed to it is
    // thrown away.
    plugins.set(id, module.exports.default);
  }
});

/** Members whose text is a tag of the plug-in's own wording. */
const tagMembers =
  /^(Description|PluralDescription|Title|Body|AppName|DeviceManufacturer|Unit|DevicesTitle)$/;

/** Reports name their units themselves, unless the user chooses one. */
const reportTags = ({
  Name,
  Display,
  DisplayValues = {},
  CustomUnits = [],
  DataSource,
}: ReportDefinition) => [
  ...[Name, Display, ...Object.values(DisplayValues)],
  ...CustomUnits.map(({ Unit }) => Unit),
  ...(Array.isArray(DataSource?.Type) ? DataSource.Type.map(({ Name: series }) => series) : []),
];

/**
 * Walks through a plug-in and collects the texts of the members named above: { Title: 'On', Id:
 * 'x' } gives ['On']. Items of a list have their index as name, so plain texts in a list are
 * passed over.
 */
function tagsIn(value: any, member = ''): string[] {
  if (typeof value === 'string') return tagMembers.test(member) ? [value] : [];
  // Functions end here too. The wording is left out because its own keys can be called Title or
  // Unit, and their texts would be taken for tags.
  if (!value || typeof value !== 'object' || member === 'localization') return [];
  // In reports Name is a tag, elsewhere it may not be, so they are read by reportTags. Missing
  // members leave undefined, which the filter drops.
  if (member === 'Reports') return value.data.flatMap(reportTags).filter(Boolean);
  return Object.entries(value).flatMap(([name, inner]) => tagsIn(inner, name));
}

test('every plug-in has all its texts in every language', () => {
  for (const [id, plugin] of plugins) {
    for (const language of Object.keys(languages)) {
      // An empty text counts as missing too.
      const missing = tagsIn(plugin).filter((tag) => !plugin.localization[language][tag]);
      expect(missing, `${id}, ${language}`).toEqual([]);
    }
  }
});

test('what devices offer to rules has texts, and each behaviour leads back to its capability by its id', () => {
  for (const [id, { localization, SupportedDevices = [] }] of plugins) {
    for (const { DeviceUid, InteractionCapabilities = [], ActionMapping = [] } of SupportedDevices) {
      const asking = InteractionCapabilities as any[];
      // Two separate lists: a trigger and a condition may share an id, but within one list an id
      // stands for one behaviour.
      const lists = ['Triggers', 'Conditions'].map((type) => asking.flatMap((each) => each[type] ?? []));
      const actions = (ActionMapping as any[]).flatMap(({ Actions }) => Actions);
      for (const list of [...lists, actions]) {
        const ids = list.map(({ Id }) => Id);
        // A doubled id makes the set smaller than the list. The message names the device and all
        // its ids.
        expect(new Set(ids).size, `${DeviceUid}: ${ids}`).toBe(ids.length);
      }
      // These ids and names are shown by way of the wording, although tagsIn does not collect
      // them.
      const tags = [
        ...[...asking, ...ActionMapping].map(({ CapabilityClass }) => CapabilityClass),
        ...lists.flat().map(({ Id }) => Id),
        ...actions.map(({ Name }) => Name),
      ];
      expect(
        tags.filter((tag) => !localization.en[tag] || !localization.de[tag]),
        id,
      ).toEqual([]);
    }
  }
});

test('what happens reads differently from what is: both stand on one page', () => {
  for (const { localization, SupportedDevices = [] } of plugins.values()) {
    const capabilities: any[] = SupportedDevices.flatMap((entry: any) => entry.InteractionCapabilities ?? []);
    const textsOf = (list: any[]) => list.flatMap(({ Id }) => [localization.en[Id], localization.de[Id]]);
    for (const { Triggers, Conditions } of capabilities) {
      // Holds the texts of both languages together, so a condition may not read like a trigger in
      // the other language either. Only behaviours of the same capability are compared.
      const happens = new Set(textsOf(Triggers));
      expect(textsOf(Conditions).filter((text) => happens.has(text))).toEqual([]);
    }
  }
});

test('what a rule compares or sets has an editor, unless its value is fixed', () => {
  const behaviours = [...plugins.values()]
    .flatMap(({ SupportedDevices = [] }) => SupportedDevices)
    .flatMap(({ InteractionCapabilities = [], ActionMapping = [] }) => [
      ...InteractionCapabilities,
      ...ActionMapping,
    ])
    .filter(({ IsHidden }) => !IsHidden)
    .flatMap(({ Triggers = [], Conditions = [], Actions = [] }) => [...Triggers, ...Conditions, ...Actions]);
  // Left are the behaviours whose value the user has to choose.
  const open = behaviours.filter(({ NoUiValue }) => !NoUiValue);
  // Without this, an empty list would let the next check pass with nothing looked at.
  expect(open.length).toBeGreaterThan(50);
  // Compares ids and not a count, so a failure names the behaviours that lack an editor.
  expect(open.filter(({ Js }) => !Js).map(({ Id }) => Id)).toEqual([]);
});

test.each([
  ['MessageSender.ORX.Email.1.0', { text: 'Hello', address: 'ben@example.org' }, 'ben@example.org'],
  [
    'NotificationSender.ORX.NotificationSender.1.0',
    // Oskar has left the home.
    { notificationBody: 'Hello', recipientAccountNames: ['ben.berg', 'oskar.horn'] },
    'Ben, oskar.horn',
  ],
])('a rule shows what is sent by %s, and to whom', (uid, values, to) => {
  const supported = [...plugins.values()].flatMap(({ SupportedDevices = [] }) => SupportedDevices);
  const entry = supported.find(({ DeviceUid }) => DeviceUid === uid);
  const [{ CapabilityClass, Actions }] = entry.ActionMapping;
  // Each value is wrapped the way an action stores its parameters: the text 'Hello' becomes {
  // text: { value: 'Hello' } } under params.
  const stored = { value: { params: mapValues(values, (value) => ({ value })) } };
  // The values themselves are passed empty, so the text can only come from what is stored.
  const text = entry.ScenarioJsValueFunction(CapabilityClass, 'Actions', Actions[0].Id, {}, {}, {}, [stored]);
  expect(text).toBe(`Hello (${to})`);
});

test('a shutter says whether it is open', () => {
  const [{ FormatValue, DeviceSummary }] = plugins.get('Shutters').SupportedDevices;
  // The property is taken from the plug-in's own summary, so the test follows if it is renamed.
  const { Property } = DeviceSummary.find(({ DisplayType }: any) => DisplayType === 'Value');
  // Both ends of the scale are said in words, what lies between as a percentage.
  const texts = [0, 40, 100].map((level) => FormatValue(Property, level));
  expect(texts).toEqual(['Closed', '40 %', 'Open']);
});

test.each([
  [0, false],
  [1, true],
])('after a last activity at %d the status of the music is known: %s', (lastActivity, isKnown) => {
  // The status is given in both cases, so only the time decides: 0 means that there was no
  // activity yet, and 'Off' must not be shown.
  const lastActivityData = { lastActivity, locationName: 'Hall', status: 'Off' };
  const { CustomSummary } = plugins.get('Entertainment');
  expect(renderToString(React.createElement(CustomSummary, { lastActivityData })).includes('Off')).toBe(
    isKnown,
  );
});

test('every device of the home has a plug-in that knows its use, its icon and what it reports', () => {
  const sprite = readFileSync('public/images/sprite.symbol.svg', 'utf8');
  const home = makeHome('lived', '1', new Schedule());
  const supported = [...plugins.values()].flatMap(({ SupportedDevices = [] }) => SupportedDevices);
  // Devices that are still waiting to be found are checked as well, since they need a plug-in once
  // they are added.
  for (const device of [...home.devices.values(), ...home.undiscovered]) {
    const entry = supported.find(({ DeviceUid }) => DeviceUid === uidOf(device));
    expect(entry, uidOf(device)).toBeDefined();
    const known = kindOf(uidOf(device))?.capabilities.map(({ type }) => type);
    const reported = (entry.Reports?.data ?? []).map(({ PropertyType }: ReportDefinition) => PropertyType);
    // One direction only: a device may have capabilities without a report, but a report needs a
    // capability that supplies it.
    expect(known, uidOf(device)).toEqual(expect.arrayContaining(reported));
    // Parts of the picture come from the app's own drawings.
    if (entry.Image) expect(String(drawFile(entry.Image)?.body), entry.Image).not.toContain('undefined');
    // Some devices have no use assigned, and for them the check ends here.
    if (!device.tags?.typeCategory) continue;
    const { typeCategory, type } = device.tags;
    const category = entry.TypeCategories.find(({ Id }: any) => Id === typeCategory);
    const use = category?.Types.find(({ Id }: any) => Id === type);
    // An unknown category or type leaves use undefined. The search is then for the id 'undefined',
    // so the test fails with the device's name and tags instead of a TypeError.
    const isDrawn = sprite.includes(`id="${use?.Icon}"`);
    expect(isDrawn, `${device.config.name}: ${typeCategory}, ${type}`).toBe(true);
  }
});

test("a plug-in extends the app's own component and store classes", () => {
  const [{ component }] = plugins.get('Holiday').Routes;
  const page = renderToString(React.createElement(component));
  expect(page).toContain('Days until you leave');
  // Asks for the icon as drawn by the app's SvgIcon, with the number of days after it.
  expect(page).toMatch(/<svg class="icon".*calendar.*<\/svg>.*14/);
});

test('the app trusts what the demo home signed, and only that', async () => {
  // Set before the check, because the demo home signs with a key pair of its own.
  staticConfig.constants.pluginPublicKey = shelf.publicKey;
  await checkSignatures(bundles);
  expect(bundles.every(isSignatureValid)).toBe(true);
  const { id, version } = bundles[0]!;
  // Both faults hit the first bundle only; the second one shows that the others stay valid.
  shelf.setFaults({ forge: [id], renew: [id] });
  const [forged, next] = (await shelf.all()) as [RawPlugin, RawPlugin];
  // The fresh bundles need a check of their own before isSignatureValid is asked about them.
  await checkSignatures([forged, next]);
  expect([forged, next].map(isSignatureValid)).toEqual([false, true]);
  // The renewed bundle comes with another version, so it is not the one that passed above.
  expect(forged.version).not.toBe(version);
});
