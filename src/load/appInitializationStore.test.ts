/*
 * Drives one shared store through `loadActions`, as a load would, and observes its state and the
 * actions it raises in answer. The first half follows the progress up to the eighth task, the
 * second the timers that start a load again after an error. Fake timers make the waits exact. The
 * store outlives a single test, so offset, finished tasks and pending retry have to be cleared
 * around each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, loadActions, systemActions } from '../data/stores/actionSets.ts';
import { AppInitializationStore } from './appInitializationStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/events/webSocketConnection.ts', () => ({ openConnection: vi.fn() }));
// A new object on each call, so the store finds that the tags of the lamp are still missing and
// writes the devices anew.
vi.mock('../data/domain/deviceCategoryHelpers.ts', () => ({
  withDefaultTags: (device: object) => ({ ...device, tags: { type: 'TLamp' } }),
}));

const { controllerOffline, unknownError } = staticConfig.errorCodes;
const store = new AppInitializationStore();
const raised = vi.fn();
const initialize = vi.fn();
listenTo(
  {
    onInitialize: initialize,
    // The cache is read at the moment of the action, which shows that the tags were written before
    // it.
    onInitialized: () => raised('initialized', entityCache.devices.get('lamp')?.tags),
    onCheckDefaultVariableActuators: () => raised('check'),
    onChangePendingState: (shown: boolean) => raised('pending', shown),
  },
  actions,
  systemActions,
);
const { devices, products, home, relationship, locations, scenarios, plugins, capabilityConfigs } =
  loadActions;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // The offset must be given as 0, since leaving it out would keep that of the test before.
  loadActions.setProgressValue(0, 0);
  loadActions.resetCompletedTasks();
});
afterEach(() => {
  store.reset();
  vi.useRealTimers();
});

test('each task counts once; the eighth declares the app initialised, with complete devices, and so does a repeat', () => {
  entityCache.devices.define('lamp', { id: 'lamp', product: 'P', type: 'L', version: '1', config: {} });
  // Seven different tasks of 12.5 each make 87.5; the second `devices` leaves the value at 25.
  const progress = [plugins, devices, devices, products, home, relationship, locations, scenarios].map(
    (report) => {
      report();
      return store.state.progressValue;
    },
  );
  expect(progress).toEqual([12.5, 25, 25, 37.5, 50, 62.5, 75, 87.5]);
  expect(raised).not.toHaveBeenCalled();
  capabilityConfigs();
  expect(store.state.progressValue).toBe(100);
  expect(raised.mock.calls).toEqual([['initialized', { type: 'TLamp' }], ['check'], ['pending', false]]);
  // The set still holds eight tasks, so the three actions are raised again: 3 + 3 = 6.
  devices();
  expect(raised).toHaveBeenCalledTimes(6);
});

test('progress counts from its offset in steps of the same size', () => {
  loadActions.setProgressValue(40, 20);
  expect(store.state.progressValue).toBe(60);
  devices();
  // 20 + 12.5: the offset stays, the 40 doesn't.
  expect(store.state.progressValue).toBe(32.5);
});

test('with the unit offline the load starts again after 15 s, once, and not after a sign-out or while it runs', () => {
  loadActions.error({ errorcode: controllerOffline });
  expect(openConnection).toHaveBeenCalledOnce();
  expect(store.state).toEqual({ error: true, offline: true, progressValue: 0 });
  vi.advanceTimersByTime(10_000);
  // Replaces the first timer, so the load starts 25 s after the first error, not 15.
  loadActions.error({ errorcode: controllerOffline });
  vi.advanceTimersByTime(14_999);
  expect(initialize).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(initialize).toHaveBeenCalledExactlyOnceWith(true);
  devices();
  expect(store.state).toEqual({ error: false, offline: false, progressValue: 12.5 });

  loadActions.error({ errorcode: controllerOffline });
  loadActions.error({ errorcode: controllerOffline });
  store.reset();
  vi.advanceTimersByTime(60_000);
  loadActions.error({ errorcode: controllerOffline });
  loadActions.resetCompletedTasks();
  vi.advanceTimersByTime(60_000);
  // The one call is that of the first part; both kinds of reset have cancelled their timer.
  expect(initialize).toHaveBeenCalledOnce();
});

test('after any other failure it starts again, too, with waits that grow until the home is there', () => {
  // Fixes the random share of the waits, so that they can be compared exactly.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  const waits = [1, 2, 3].map(() => {
    loadActions.error({ errorcode: unknownError });
    expect(store.state).toMatchObject({ error: true, offline: false });
    const before = Date.now();
    vi.advanceTimersToNextTimer();
    return Date.now() - before;
  });
  expect(waits).toEqual([2000, 4000, 8000]);
  expect(initialize).toHaveBeenCalledTimes(3);
});
