/*
 * Tests how the homepage store gathers devices, scenarios and categories, and how the tips store
 * goes from one tip to the next. Both are made once for all tests, and only the categories are set
 * anew before each. A change merely schedules the recomputation: with faked timers, runAllTimers
 * brings it about, and heard counts how often subscribers were told.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadData } from '../categories/homeCategoryData.ts';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { LocationsStore } from '../data/homeStores/locationsStore.ts';
import { ScenarioPluginStore } from '../data/homeStores/scenariosStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import { TipsStore } from '../plugins/tipsStore.ts';
import { HomepageStore } from './homepageStore.ts';

vi.mock('../data/storage/localDatabase.ts');
// With spy the module keeps its real code, yet one test can make loadData fail once.
vi.mock('../categories/homeCategoryData.ts', { spy: true });

const cloudStorage = new Store(() => ({}));
// Registered before HomepageStore is made, so that the stores it may look up by name are there.
registerStore('categories', new Store(() => ({})) as never);
registerStore('cloudStorage', cloudStorage as never);
registerStore('products', new Store(() => ({})) as never);
registerStore('locations', new LocationsStore());
registerStore('devices', new DevicePluginStore());
registerStore('scenarios', new ScenarioPluginStore());
const homepage = new HomepageStore();
const tips = new TipsStore();
const heard = vi.fn();
homepage.subscribe(heard);

const plugin = (id: string) => ({ id, version: '1', type: 'category', content: '', CategoryId: id });
const device = (id: string) => ({ id, product: 'P', type: 'Lamp', version: '1', config: {} });

beforeEach(() => {
  vi.useFakeTimers();
  entityCache.categories.set(['LightId', 'ClimateId'].map(plugin));
  // Makes the store recompute with the fresh categories. The spy is reset only after that, so the
  // tests count from zero.
  cloudStorage.setState({});
  vi.runAllTimers();
  heard.mockReset();
});
afterEach(() => void vi.useRealTimers());

test('any number of changes in one turn cost one recomputation, which sees them all', () => {
  for (const id of ['a', 'b', 'c']) systemActions.addOrUpdateDevice(device(id));
  systemActions.addInteraction({ id: 'rule', name: 'Rule', rules: [] });
  expect(heard).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(heard).toHaveBeenCalledOnce();
  expect(homepage.state.devices.map(({ id }) => id)).toEqual(['a', 'b', 'c']);
  expect(homepage.state).toMatchObject({ scenarios: [{ id: 'rule' }], categoryCount: 2 });
});

test('the state of a device costs none', () => {
  systemActions.updateDeviceState('a', { isReachable: { value: true } });
  vi.runAllTimers();
  expect(heard).not.toHaveBeenCalled();
});

test('a category comes when its service runs, and goes with it', () => {
  let isRunning = false;
  const shown = () => homepage.state.categories.map(({ id }) => id);
  entityCache.categories.set([plugin('LightId'), { ...plugin('MusicId'), ShouldBeHidden: () => !isRunning }]);
  cloudStorage.setState({});
  vi.runAllTimers();
  expect(shown()).toEqual(['LightId']);
  for (const [isNow, ids] of [
    [true, ['LightId', 'MusicId']],
    [false, ['LightId']],
  ] as const) {
    isRunning = isNow;
    // isRunning alone tells nobody; it takes an event to have ShouldBeHidden asked again.
    actions.capabilityStateChanged('service', {});
    vi.runAllTimers();
    expect(shown()).toEqual(ids);
  }
});

test('a recomputation that fails does not prevent the next', () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  // Fails for "d" only. The recomputation for "e" goes through, so subscribers hear once, not
  // twice.
  vi.mocked(loadData).mockImplementationOnce(() => {
    throw new Error('broken plug-in');
  });
  for (const id of ['d', 'e']) {
    systemActions.addOrUpdateDevice(device(id));
    vi.runAllTimers();
  }
  expect(heard).toHaveBeenCalledOnce();
});

test('the order of the categories is stored, and shown at once', () => {
  // Turns the two categories round: the former last gets index 0 and is visible, the other gets
  // index 1 and is not.
  const sorted = homepage.state.categories
    .toReversed()
    .map((entry, index) => ({ ...entry, visible: index === 0 }));
  actions.sortCategories(sorted);
  expect(homepage.state.categories).toBe(sorted);
  expect(entityCache.homepage.categoryOrderAndVisibility).toEqual({
    [sorted[0]!.id]: { Visibility: true, Index: 0 },
    [sorted[1]!.id]: { Visibility: false, Index: 1 },
  });
  // This recomputation may build a new array from the stored order, so equal content is enough
  // here, while above it had to be the same array.
  cloudStorage.setState({});
  vi.runAllTimers();
  expect(homepage.state.categories).toEqual(sorted);
});

test('tips come one after the other, and end', () => {
  for (const id of ['first', 'second']) systemActions.addTipsPlugin({ ...plugin(id), type: 'tips' });
  const shown = [tips.state.current?.id];
  // Two tips and two marks: the third entry is undefined, as none is left.
  for (let count = 0; count < 2; count++) {
    actions.markTipRead();
    shown.push(tips.state.current?.id);
  }
  expect(shown).toEqual(['first', 'second', undefined]);
});

test('a tip read on two phones counts once, and leaves the next one unread', () => {
  for (const id of ['first', 'second']) systemActions.addTipsPlugin({ ...plugin(id), type: 'tips' });
  // Counted from 0, 1 is "second", as if another phone had read the first. The mark that follows
  // must not go on to 2, or "second" would be skipped.
  entityCache.homepage.categoryTips = { CurrentTip: 1, DisplayCounter: 0 };
  actions.markTipRead();
  expect(tips.state.current?.id).toBe('second');
});
