/*
 * Checks how tags and plug-in metadata decide the type, home categories, icon and localised
 * choices of a device, and covers the form of states for plug-ins, two text helpers and the
 * location filter. The devices are plain records made by `plug`, while their metadata comes from
 * the entity cache, filled before each test. The id of a device therefore matters as much as its
 * tags.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import { fillByPosition, getInfosFromTips } from '../../text/placeholders.ts';
import { entityCache } from '../storage/entityCache.ts';
import {
  convertDeviceStatesToPluginDataObject,
  getAllCategoryDevices,
  getDeviceCategoryList,
  getLocalizedTypeCategoriesAndTypesForDevice,
  getTypeCategoriesForDevice,
  withDefaultTags,
} from './deviceCategoryHelpers.ts';
import { byLocations } from './deviceFilters.ts';
import { getIconForDevice } from './deviceMetadataHelpers.ts';

vi.mock('../storage/localDatabase.ts');

/**
 * Each entry serves a case: "a" is there twice, Boiler is disabled, and the last category has two
 * types, of which the first becomes the default.
 */
const supportedDevice = {
  DeviceUid: 'Demo.ORX.Plug.1.0',
  TypeCategories: [
    { Id: 'TCLightId', Types: [{ Id: 'Lamp', Icon: 'lamp', Categories: ['a', 'b', 'a'] }] },
    { Id: 'TCHeatId', Types: [{ Id: 'Boiler', Categories: ['c'], DisableInclusion: true }] },
    {
      Id: 'TCOtherId',
      Types: [
        { Id: 'First', Categories: ['b'] },
        { Id: 'Second', Categories: [] },
      ],
    },
  ],
};
const plugin = {
  localization: { en: { TCLightId: 'Light', Lamp: 'A lamp' } },
} as Partial<PluginRecord> as PluginRecord;

const plug = (id: string, tags?: Device['tags']): Device => ({
  id,
  product: 'Demo.ORX',
  type: 'Plug',
  version: '1.0',
  config: {},
  tags,
});

beforeEach(() => {
  languageService.setLanguage('en');
  entityCache.devicePluginByUid.set({ 'Demo.ORX.Plug.1.0': { plugin, supportedDevice } });
  const entry = { plugin, supportedDevice };
  // The same entry is found by uid and by device id. The stranger has an entry without a plug-in.
  entityCache.devicePluginByDeviceId.set({ plug: entry, lamp: entry, stranger: {} });
});

test('a device without tags gets the last type category and its first type', () => {
  expect(withDefaultTags(plug('plug'))).toEqual(plug('plug', { typeCategory: 'TCOtherId', type: 'First' }));
});

test.each([
  ['only a category', { typeCategory: 'X' }],
  ['only a type', { type: 'X' }],
])('a device with %s keeps what it has and belongs nowhere', (_, tags) => {
  const device = plug('plug', tags);
  // One tag is enough to prevent the defaults, but doesn't lead to a type.
  expect(getDeviceCategoryList(device)).toEqual([]);
  // `toBe` asks for the very same object, not for an equal copy.
  expect(withDefaultTags(device)).toBe(device);
});

test('a device that no plug-in knows gets no defaults', () => {
  // The other type keeps the uid from leading to the plug-in, as the empty entry does for the id.
  const device = { ...plug('stranger'), type: 'Unknown' };
  expect([withDefaultTags(device), getDeviceCategoryList(device)]).toEqual([device, []]);
});

test('home categories and icon follow the chosen type', () => {
  const lamp = plug('lamp', { typeCategory: 'TCLightId', type: 'Lamp' });
  const boiler = plug('plug', { typeCategory: 'TCHeatId', type: 'Boiler' });
  expect([getDeviceCategoryList(lamp), getIconForDevice(lamp)]).toEqual([['a', 'b'], 'lamp']);
  // The disabled type hides its category "c" unless disabled types are asked for.
  expect([getDeviceCategoryList(boiler), getDeviceCategoryList(boiler, true)]).toEqual([[], ['c']]);
  // The boiler has the id "plug" too, but stands first in the list. The order of the result shows
  // that "plug" is the untagged device, which gets "b" from its default type First.
  expect(getAllCategoryDevices('b', [boiler, lamp, plug('plug')]).map(({ id }) => id)).toEqual([
    'lamp',
    'plug',
  ]);
});

test('the choice of types is localised; disabled types appear only when asked for', () => {
  const offered = getLocalizedTypeCategoriesAndTypesForDevice(plug('plug'));
  // TCHeatId stays in the choice with no types, since its only one is disabled.
  expect(offered.map(({ value, types }) => [value, types.length])).toEqual([
    ['TCLightId', 1],
    ['TCHeatId', 0],
    ['TCOtherId', 2],
  ]);
  expect(offered[0]).toMatchObject({
    label: 'Light',
    types: [{ value: 'Lamp', label: 'A lamp', icon: 'lamp' }],
  });
  expect(getLocalizedTypeCategoriesAndTypesForDevice(plug('plug'), true)[1]!.types).toHaveLength(1);
  expect(getTypeCategoriesForDevice('plug')[2]).toEqual({
    typeCategoryId: 'TCOtherId',
    typeCategoryIndex: 2,
  });
});

test('states for plug-ins are one flat record', () => {
  const state = (name: string, value: unknown) => ({ pending: false, stateEntity: { [name]: { value } } });
  const entries = [
    { id: 'd', capabilityId: '1', state: [state('on', true), state('level', 1)] },
    { id: 'd', capabilityId: '2', state: [state('level', 0)] },
  ];
  // Both entries have a `level`, and the later one wins: 0 replaces 1 and isn't taken for a
  // missing value.
  expect(convertDeviceStatesToPluginDataObject(entries)).toEqual({ on: true, level: 0 });
});

test('small texts', () => {
  // The number picks the value, not the order in the text, and a place without a value stays as it
  // is.
  expect(fillByPosition('{1} and {0} and {2}', 'x', 'y')).toBe('y and x and {2}');
  // The name of the icon stands between the texts around it.
  expect(getInfosFromTips("Press {icon='plus'} to add")).toEqual(['Press ', 'plus', ' to add']);
});

test('a location is matched as a link and as a list of entries', () => {
  const isInHall = byLocations(['hall']);
  // An absent location and an entry without a value match nothing, and neither may throw.
  const locations = ['/location/hall', '/location/attic', undefined, [{ value: '/location/hall' }], [{}]];
  const matches = locations.map((location) => isInHall({ ...plug('a'), location: location as string }));
  expect(matches).toEqual([true, false, false, true, false]);
});
