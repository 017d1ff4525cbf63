import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import { removeDeviceFromCacheAndCategoryOptions } from '../devices/deviceRemoval.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import {
  getDefaultReportDeviceByCategoryId,
  getShowDevicesByCategoryId,
  refreshCategoryOptions,
} from './categoryOptionDefaults.ts';
import {
  addScenario,
  followCategoriesOf,
  setUserOptions,
  updateUserStorageCategoryOptionsForDevice,
} from './homepageUserOptions.ts';

vi.mock('../data/storage/localDatabase.ts');

const plugin = { id: 'p' } as PluginRecord;
const Reports = {
  DefaultPropertyType: 'Meter',
  data: [{ PropertyType: 'Meter', DataSource: { Data: 'power' } }],
};
/** A camera measures, too. */
const device = (type: string, Categories: string[]): Device => {
  const supportedDevice = {
    DeviceUid: `Demo.ORX.${type}.1.0`,
    ...(type === 'Camera' && { IsCamera: true, Reports }),
    TypeCategories: [{ Id: 'category', Types: [{ Id: 'type', Categories }] }],
  };
  const entry = { plugin, supportedDevice };
  entityCache.devicePluginByUid.set({ [supportedDevice.DeviceUid]: entry });
  entityCache.devicePluginByDeviceId.set({ new: entry });
  return { id: 'new', product: 'Demo.ORX', type, version: '1.0', config: {} };
};
const written = () =>
  KeyPartitionTable.save()
    .map(({ partition, key }) => `${partition} ${key}`)
    .toSorted();

beforeEach(() => {
  KeyPartitionTable.clearAll();
  entityCache.homepage.clearDefault();
  entityCache.plugins.set([plugin]);
  entityCache.categories.set([]);
});

/** Stored by now, and known to the back end. */
function choose(categoryId: string, Show: string[]): void {
  entityCache.homepage.deviceVisibility = { [categoryId]: { Show } };
  KeyPartitionTable.save();
}

test.each([
  ['Camera', 'EnergyId', ['DefaultCamera', 'DefaultCategoryReport', 'HomepageDeviceVisibility']],
  ['VariableActuator', 'StatesId', ['CategoryStatus', 'HomepageDeviceVisibility']],
])('a %s that comes and goes changes the entries of its own category alone', (type, category, partitions) => {
  const own = partitions.map((partition) => `${partition} ${category}`);
  choose(category, ['other']);
  updateUserStorageCategoryOptionsForDevice(device(type, [category]));
  expect(written()).toEqual(own);
  removeDeviceFromCacheAndCategoryOptions(['new']);
  expect(written()).toEqual(own);
});

const shownIn = (categoryId: string) => getShowDevicesByCategoryId(categoryId);

test('a device that the user has hidden stays hidden when it changes, and so does its category', () => {
  const { homepage } = entityCache;
  const lamp = device('Lamp', ['LightingId']);
  updateUserStorageCategoryOptionsForDevice(lamp);
  // Nobody has chosen anything yet: the defaults know it.
  expect([shownIn('LightingId'), written()]).toEqual([['new'], []]);

  homepage.categoryOrderAndVisibility = { LightingId: { Visibility: false, Index: 0 } };
  choose('LightingId', ['other']);
  updateUserStorageCategoryOptionsForDevice(lamp);
  expect([shownIn('LightingId'), written()]).toEqual([['other'], []]);
});

const category = (CategoryId: string, more = {}) => ({ CategoryId, ...more }) as unknown as PluginRecord;

test('a device that changes its category moves, and shows the category that it joins', () => {
  const { homepage } = entityCache;
  entityCache.categories.set([category('LightingId'), category('HouseholdId')]);
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['LightingId']));
  choose('LightingId', ['other', 'new']);
  choose('HouseholdId', ['fan']);
  homepage.categoryOrderAndVisibility = { HouseholdId: { Visibility: false, Index: 1 } };
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['HouseholdId']));
  expect([shownIn('LightingId'), shownIn('HouseholdId')]).toEqual([['other'], ['fan', 'new']]);
  expect(homepage.categoryOrderAndVisibility).toEqual({
    LightingId: { Visibility: true, Index: 0 },
    HouseholdId: { Visibility: true, Index: 1 },
  });
});

test('the first device of a category that is hidden at first shows it, in its place', () => {
  entityCache.categories.set([category('LightingId'), category('EntertainmentId', { Hidden: true })]);
  entityCache.homepage.setDefault({ EntertainmentId: {} });
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['LightingId']));
  expect(written()).toEqual([]);
  updateUserStorageCategoryOptionsForDevice(device('Speaker', ['EntertainmentId']));
  expect(entityCache.homepage.categoryOrderAndVisibility).toEqual({
    LightingId: { Visibility: true, Index: 0 },
    EntertainmentId: { Visibility: true, Index: 1 },
  });
});

test('choices of a device that somebody has removed while the app was closed give way', () => {
  const { homepage } = entityCache;
  entityCache.categories.set([category('EnergyId', { StatusOptions: { Default: 'LastActivity' } })]);
  const gone = { StatusOption: 'Device', DeviceId: 'washer' };
  setUserOptions(undefined, undefined, [{ categoryID: 'EnergyId', statusOption: gone }], 'washer');
  void entityCache.devices.clear();
  refreshCategoryOptions();
  expect(homepage.categoryStatus.EnergyId).toEqual(gone);
  void entityCache.devices.set({ new: device('Lamp', ['LightingId']) });
  refreshCategoryOptions();
  expect(homepage.categoryStatus.EnergyId).toEqual({ StatusOption: 'LastActivity' });
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('');
  void entityCache.devices.clear();
});

test('only a camera that joins a category that has none takes its first place', () => {
  const { homepage } = entityCache;
  const camera = device('Camera', ['SecurityId']);
  updateUserStorageCategoryOptionsForDevice(camera);
  homepage.defaultCamera = { SecurityId: { Id: 'cameraId' } };
  updateUserStorageCategoryOptionsForDevice(camera);
  expect(homepage.defaultCamera.SecurityId).toEqual({ Id: 'cameraId' });
});

test('no report device is a choice that lasts', () => {
  setUserOptions(undefined, undefined, undefined, 'meter');
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('meter');
  entityCache.homepage.setDefault({ EnergyId: { ReportDeviceId: 'meter' } });
  setUserOptions(undefined, undefined, undefined, '');
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('');
});

test('so does a rule', () => {
  addScenario('ClimateId', 'rule');
  expect(written()).toEqual(['HomepageScenarioVisibility ClimateId']);
});

test('a rule that somebody has given another category stays on the home screens that show it', () => {
  const rule = (id: string, category: string) => ({ id, name: id, rules: [], tags: { category } });
  const { homepage } = entityCache;
  homepage.scenarioVisibility = { LightingId: { Show: ['night', 'evening'] }, ClimateId: { Show: [] } };
  followCategoriesOf([
    rule('night', 'ClimateId'),
    rule('evening', 'LightingId'),
    rule('hidden', 'ClimateId'),
    rule('evening', 'GoneId'),
  ]);
  expect(homepage.scenarioVisibility).toMatchObject({
    LightingId: { Show: ['evening'] },
    ClimateId: { Show: ['night'] },
  });
});
