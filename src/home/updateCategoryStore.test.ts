/*
 * Checks how the category editor lays the user's unsaved choices over a home that may change, and
 * what it writes on saving. Actions drive the store as the pages do, while the tests alter the
 * entity cache directly and then call setState on a bare homepage store to announce it. The cache
 * and the stores are shared by all tests, so each begins by setting them up again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setUserOptions } from '../categories/homepageUserOptions.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import type { Device } from '../records/records.ts';
import { UpdateCategoryStore } from './updateCategoryStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.useFakeTimers();

/**
 * Must be registered before the editor is made, whose constructor subscribes to it. An empty
 * setState is enough to make the editor load again.
 */
const home = new Store<object>(() => ({}));
registerStore('homepage', home as never);
const store = new UpdateCategoryStore();
const { homepage } = entityCache;
const Reports = {
  DefaultPropertyType: 'Meter',
  data: [{ PropertyType: 'Meter', DataSource: { Data: 'power' } }],
};
const supportedDevice = {
  DeviceUid: 'P.Meter.1',
  Reports,
  TypeCategories: [{ Id: 'TC', Types: [{ Id: 'T', Categories: ['EnergyId'] }] }],
};
const tags = { typeCategory: 'TC', type: 'T' };
const meter = (id: string): Device => ({ id, product: 'P', type: 'Meter', version: '1', config: {}, tags });
const meters = ['a', 'b', 'c'].map(meter);

/**
 * Sorted, so that the expectations do not depend on the order of writing.
 */
const written = () =>
  KeyPartitionTable.save()
    .map(({ partition, key }) => `${partition} ${key}`)
    .toSorted();

beforeEach(() => {
  KeyPartitionTable.clearAll();
  homepage.clearDefault();
  homepage.setDefault({ EnergyId: { ShowDevices: ['a', 'b'], ReportDeviceId: 'a' } });
  const category = { id: 'E', version: '1', type: 'category', content: '', CategoryId: 'EnergyId' };
  entityCache.categories.set([category]);
  const entry = { supportedDevice, plugin: { localization: {} } as never };
  entityCache.devicePluginByDeviceId.set(Object.fromEntries(meters.map(({ id }) => [id, entry])));
  void entityCache.devices.set(Object.fromEntries(meters.map((each) => [each.id, each])));
  // Without the reset, editing the same category again would return early and keep the choices of
  // the test before.
  store.reset();
  actions.editCategory('EnergyId');
});

test('only what the user has changed is written, or other phones would lose their changes', () => {
  expect(store.state).toMatchObject({ devices: meters, selectedDevices: [{ id: 'a' }, { id: 'b' }] });
  // Ticked off and on again.
  for (const chosen of [[meters[0]!], [meters[1]!, meters[0]!]]) actions.updateDevicesOfCategory(chosen);
  // The first round notes "b" as unticked, the second as ticked again. The choice equals the
  // stored one, since the order of ids does not count.
  actions.saveEditedCategory();
  expect(written()).toEqual([]);

  actions.updateDevicesOfCategory([meters[2]!]);
  actions.saveEditedCategory();
  expect(written()).toEqual(['HomepageDeviceVisibility EnergyId']);
  // "d" is added while this phone is off.
  homepage.setDefault({ EnergyId: { ShowDevices: ['a', 'b', 'c', 'd'] } });
  // Saving stored Show "c" and Hide "a" and "b", the defaults left out. "d" is in neither list, so
  // the new default decides and it appears.
  expect(homepage.categoryOptions.EnergyId!.ShowDevices).toEqual(['c', 'd']);
});

test('a report that the user takes away stays away', () => {
  expect(store.state.selectedReport).toBe('a');
  actions.updateReportOfCategory(undefined);
  actions.saveEditedCategory();
  expect(written()).toEqual(['DefaultCategoryReport EnergyId']);
  // The empty string is a stored choice of no report. Were nothing stored, the default "a" would
  // come back.
  expect(homepage.categoryOptions.EnergyId!.ReportDeviceId).toBe('');
  store.reset();
  actions.editCategory('EnergyId');
  expect(store.state.selectedReport).toBeUndefined();
});

test('the way back from a choice keeps it; a new visit begins with what is stored', () => {
  actions.updateDevicesOfCategory([]);
  actions.editCategory('EnergyId');
  expect(store.state.selectedDevices).toEqual([]);
  actions.resetEditedCategory();
  // The reset waits for a timer, so the category is still there until the timers run.
  vi.runAllTimers();
  expect(store.state.category).toBeUndefined();
  actions.editCategory('EnergyId');
  expect(store.state.selectedDevices).toHaveLength(2);
});

test('the home may change meanwhile: what the user has ticked stays, all else follows it', () => {
  // The user hides "a"; on another phone "b" is removed, and "c" is renamed and shown.
  actions.updateDevicesOfCategory([meters[1]!]);
  const renamed = { ...meters[2]!, config: { name: 'New' } };
  void entityCache.devices.set({ a: meters[0]!, c: renamed });
  homepage.setDefault({ EnergyId: { ShowDevices: ['a'] } });
  homepage.deviceVisibility = { EnergyId: { Show: ['a', 'c'] } };
  home.setState({});
  // The only tick noted is "a" off. The home now shows "a" and "c", which leaves "c", as the
  // renamed object; "b" is gone with its device.
  expect(store.state).toMatchObject({ devices: [meters[0], renamed], selectedDevices: [renamed] });
  actions.saveEditedCategory();
  expect(homepage.deviceVisibility.EnergyId).toEqual({ Show: ['c'], Hide: ['a'] });

  // The menu leaves the editor where it is. What is saved no longer holds against the home.
  homepage.deviceVisibility = { EnergyId: { Show: ['a'] } };
  home.setState({});
  expect(store.state.selectedDevices).toEqual([meters[0]]);
});

test('a report that the home has chosen by itself is no choice of the user', () => {
  // This bypasses the editor's own action, so the editor has noted no choice and follows the
  // stored report.
  setUserOptions(undefined, undefined, undefined, 'b');
  // Another phone.
  homepage.categoryReport = { EnergyId: { DeviceId: 'c' } };
  home.setState({});
  expect(store.state.selectedReport).toBe('c');
});

test('a choice outlives the moment in which the home is loaded anew', () => {
  actions.updateReportOfCategory('b');
  void entityCache.devices.clear();
  entityCache.categories.set([]);
  home.setState({});
  // The lookup finds no category now, so the editor holds on to the one it has. Report "b" is
  // passed over while its device is missing, but stays noted and counts again once the device is
  // back.
  expect(store.state.category).toBeDefined();
  void entityCache.devices.set(Object.fromEntries(meters.map((each) => [each.id, each])));
  home.setState({});
  expect(store.state.selectedReport).toBe('b');
});

test('that no camera comes first is a choice that lasts', () => {
  homepage.setDefault({ EnergyId: { DefaultCamera: 'a' } });
  store.reset();
  actions.editCategory('EnergyId');
  actions.updateDefaultCameraOfCategory(undefined);
  actions.saveEditedCategory();
  store.reset();
  actions.editCategory('EnergyId');
  // Undefined becomes this marker, which is stored like a camera id and so outweighs the default
  // "a" after the reset.
  expect(store.state.defaultCamera).toBe('cameraId');
});
