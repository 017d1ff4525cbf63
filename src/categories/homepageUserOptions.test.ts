/*
 * Checks how stored home screen choices and their defaults follow devices and rules that come,
 * change or go. The tests work on the real entityCache with the local database mocked, and read
 * the result in two ways: through the getters that merge choices and defaults, and through the
 * entries that KeyPartitionTable hands over when it saves. The second shows whether something was
 * stored at all. Choices made as preparation therefore have to be saved before the step under
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Shown } from '../data/storage/homepage.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { removeDeviceFromCacheAndCategoryOptions } from '../devices/deviceRemoval.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { getSortedCategories } from './categoryHelpers.ts';
import {
  getDefaultReportDeviceByCategoryId,
  followRules,
  getShowDevicesByCategoryId,
  getShowScenariosByCategoryId,
  refreshCategoryOptions,
} from './categoryOptionDefaults.ts';
import { CategoryPluginStore } from './categoryPluginStore.ts';
import {
  setUserOptions,
  storeCategoryOrder,
  updateUserStorageCategoryOptionsForDevice,
} from './homepageUserOptions.ts';

// Vitest moves this call above the imports, so the stores already load with the mock.
vi.mock('../data/storage/localDatabase.ts');
// Constructed for its effect alone: no test uses the instance.
new CategoryPluginStore();

const plugin = { id: 'p' } as CategoryRecord;
const Reports = {
  DefaultPropertyType: 'Meter',
  data: [{ PropertyType: 'Meter', DataSource: { Data: 'power' } }],
};
/** A camera measures, too. */
const device = (type: string, Categories: string[]): Device => {
  // The uid joins the product, type and version returned below: a lamp gets Demo.ORX.Lamp.1.0.
  const supportedDevice = {
    DeviceUid: `Demo.ORX.${type}.1.0`,
    ...(type === 'Camera' && { IsCamera: true, Reports }),
    TypeCategories: [{ Id: 'category', Types: [{ Id: 'type', Categories }] }],
  };
  const entry = { plugin, supportedDevice };
  entityCache.devicePluginByUid.set({ [supportedDevice.DeviceUid]: entry });
  // The id is the same for each device made here, so a second call with other categories stands
  // for the same device after a change. Without this entry,
  // updateUserStorageCategoryOptionsForDevice would return at once.
  entityCache.devicePluginByDeviceId.set({ new: entry });
  return { id: 'new', product: 'Demo.ORX', type, version: '1.0', config: {} };
};
/**
 * Saving also empties what is pending, so a call reports only the changes since the last save.
 * Sorting makes the order of the writes irrelevant.
 */
const written = () =>
  KeyPartitionTable.save()
    .map(({ partition, key }) => `${partition} ${key}`)
    .toSorted();

// The tests share one cache, so what one of them leaves behind would change the outcome of the
// next.
beforeEach(() => {
  KeyPartitionTable.clearAll();
  entityCache.homepage.clearDefault();
  entityCache.plugins.set([plugin]);
  entityCache.categories.set([]);
  void entityCache.devices.clear();
  void entityCache.scenarios.clear();
});

/** Stored by now, and known to the back end. */
function choose(categoryId: string, Show: string[], Hide?: string[]): void {
  entityCache.homepage.deviceVisibility = { [categoryId]: { Show, Hide } };
  // Without this, written() would report the preparation too, and the tests that expect an empty
  // list would fail.
  KeyPartitionTable.save();
}

// The camera joins EnergyId, which has neither a camera nor a report device yet, so it fills both
// places. The actuator becomes the status of StatesId, which has none. The partitions stand in
// alphabetical order because written() sorts.
test.each([
  ['Camera', 'EnergyId', ['DefaultCamera', 'DefaultCategoryReport', 'HomepageDeviceVisibility']],
  ['VariableActuator', 'StatesId', ['CategoryStatus', 'HomepageDeviceVisibility']],
])('a %s that comes and goes changes the entries of its own category alone', (type, category, partitions) => {
  const own = partitions.map((partition) => `${partition} ${category}`);
  choose(category, ['other']);
  updateUserStorageCategoryOptionsForDevice(device(type, [category]));
  expect(written()).toEqual(own);
  // The check above has already saved the arrival, so the same keys can come up again only through
  // the removal.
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

  // Set before choose(), whose save takes this entry out of the pending ones as well.
  homepage.categoryOrderAndVisibility = { LightingId: { Visibility: false, Index: 0 } };
  choose('LightingId', ['other']);
  // The defaults know the lamp since the first call, so joinAndLeave passes over it. With nothing
  // joined, neither the list nor the order is touched.
  updateUserStorageCategoryOptionsForDevice(lamp);
  expect([shownIn('LightingId'), written()]).toEqual([['other'], []]);
});

test('a device that comes is written into the list that older apps read', () => {
  choose('LightingId', ['other'], ['hidden']);
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['LightingId']));
  // The newcomer goes to the end of Show, and Hide keeps its other entries.
  expect(entityCache.homepage.deviceVisibility.LightingId).toEqual({
    Show: ['other', 'new'],
    Hide: ['hidden'],
  });
  // A lamp changes no camera, status or report entry.
  expect(written()).toHaveLength(1);
});

const category = (CategoryId: string, more = {}) => ({ CategoryId, ...more }) as unknown as CategoryRecord;

test('a device that changes its category moves, and shows the category that it joins', () => {
  const { homepage } = entityCache;
  entityCache.categories.set([category('LightingId'), category('HouseholdId')]);
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['LightingId']));
  choose('LightingId', ['other', 'new']);
  choose('HouseholdId', ['fan']);
  homepage.categoryOrderAndVisibility = { HouseholdId: { Visibility: false, Index: 1 } };
  // The defaults of LightingId still list the device, which now belongs to HouseholdId alone: it
  // is removed from the one and added to the other.
  updateUserStorageCategoryOptionsForDevice(device('Lamp', ['HouseholdId']));
  expect([shownIn('LightingId'), shownIn('HouseholdId')]).toEqual([['other'], ['fan', 'new']]);
  // Only HouseholdId had a place before. Showing it stores the whole order, which gives LightingId
  // its index 0.
  expect(homepage.categoryOrderAndVisibility).toEqual({
    LightingId: { Visibility: true, Index: 0 },
    HouseholdId: { Visibility: true, Index: 1 },
  });
});

test('a category that is hidden at first comes with its first device, also to whoever had arranged all before', () => {
  const { categories, devices, homepage } = entityCache;
  categories.set([category('LightingId'), category('EntertainmentId', { Hidden: true })]);
  const order = () => getSortedCategories(categories.all(), homepage.categoryOrderAndVisibility);
  const visible = () => order().map((entry) => entry.visible);
  // EntertainmentId is hidden but still waits for a device, so it is stored as { Index: 1 }
  // without a Visibility. A stored false would count as the user's own choice.
  storeCategoryOrder(order());
  expect(visible()).toEqual([true, false]);
  void devices.set({ new: device('Speaker', ['EntertainmentId']) });
  refreshCategoryOptions();
  expect(visible()).toEqual([true, true]);
});

test('choices of a device that somebody has removed while the app was closed give way', () => {
  const { devices, homepage } = entityCache;
  entityCache.categories.set([category('EnergyId', { StatusOptions: { Default: 'LastActivity' } })]);
  const gone = { StatusOption: 'Device', DeviceId: 'washer' };
  setUserOptions(undefined, undefined, [{ categoryID: 'EnergyId', statusOption: gone }], 'washer');
  // No device is loaded yet, so that the washer is missing proves nothing. The first check below
  // covers this call and the next.
  systemActions.initialized();
  void devices.set({ new: device('Lamp', ['LightingId']) });
  // Now there is a device, but the list is marked as not fully read, and the washer could be in
  // the unread part.
  noteUnread('devices', true);
  systemActions.initialized();
  expect(homepage.categoryStatus.EnergyId).toEqual(gone);
  noteUnread('devices', false);
  systemActions.initialized();
  // With all devices read, the status falls back to the default that the category names in its
  // StatusOptions.
  expect(homepage.categoryStatus.EnergyId).toEqual({ StatusOption: 'LastActivity' });
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('');
});

test('only a camera that joins a category that has none takes its first place', () => {
  const { homepage } = entityCache;
  const camera = device('Camera', ['SecurityId']);
  updateUserStorageCategoryOptionsForDevice(camera);
  // This is the value of noCamera, which lacksCamera takes for a free place. The camera still
  // stays out, because the second update finds it in the defaults and so joins nothing.
  homepage.defaultCamera = { SecurityId: { Id: 'cameraId' } };
  updateUserStorageCategoryOptionsForDevice(camera);
  expect(homepage.defaultCamera.SecurityId).toEqual({ Id: 'cameraId' });
});

test('no report device is a choice that lasts', () => {
  setUserOptions(undefined, undefined, undefined, 'meter');
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('meter');
  entityCache.homepage.setDefault({ EnergyId: { ReportDeviceId: 'meter' } });
  // setUserOptions skips only undefined, so this is stored and has to win over the default meter
  // set above.
  setUserOptions(undefined, undefined, undefined, '');
  expect(getDefaultReportDeviceByCategoryId('EnergyId')).toBe('');
});

const rule = (id: string, categoryId: string, tags = {}): InteractionDto => ({
  id,
  name: id,
  rules: [],
  tags: { category: categoryId, ...tags },
});

// Each row holds the stored choice, the rules shown after the new one has come, and the categories
// written. Without a choice the defaults carry the new rule and nothing is stored.
test.each<[string, Shown | undefined, string[], string[]]>([
  ['no choice', undefined, ['own', 'new'], []],
  ['a choice', { Show: ['own'], Hide: ['other'] }, ['own', 'new'], ['ClimateId']],
  ['a choice of an older app', { Show: ['own'] }, ['own', 'new'], ['ClimateId']],
])(
  'a rule that somebody puts on the home screen comes, and goes with its deletion: %s',
  (_, choice, shown, keys) => {
    const { homepage, scenarios } = entityCache;
    const onHomeScreen = { AddToHomeScreen: 'true' };
    homepage.setDefault({ ClimateId: { ShowScenarios: ['own'] } });
    scenarios.define('own', rule('own', 'ClimateId', onHomeScreen));
    if (choice) homepage.scenarioVisibility = { ClimateId: choice };
    KeyPartitionTable.save();
    const added = rule('new', 'ClimateId', onHomeScreen);
    scenarios.define('new', added);
    followRules([added]);
    expect(getShowScenariosByCategoryId('ClimateId')).toEqual(shown);
    // Older apps read nothing else.
    expect(written()).toEqual(keys.map((key) => `HomepageScenarioVisibility ${key}`));
    // The rule has to go from wherever it was added, be it the defaults or a stored list.
    systemActions.removeInteraction('new');
    expect(getShowScenariosByCategoryId('ClimateId')).toEqual(['own']);
  },
);

test('a rule that somebody has given another category stays on the home screens that show it', () => {
  const { homepage } = entityCache;
  homepage.scenarioVisibility = { LightingId: { Show: ['night', 'evening'] }, ClimateId: { Show: [] } };
  // Only night moves: LightingId shows it and ClimateId has a list to take it. Evening is already
  // in its place, hidden is shown nowhere, and GoneId has no list, so evening isn't taken away for
  // it.
  followRules([
    rule('night', 'ClimateId'),
    rule('evening', 'LightingId'),
    rule('hidden', 'ClimateId'),
    rule('evening', 'GoneId'),
  ]);
  // Arrays are still compared in full here, so hidden must not turn up in ClimateId.
  expect(homepage.scenarioVisibility).toMatchObject({
    LightingId: { Show: ['evening'] },
    ClimateId: { Show: ['night'] },
  });
});
