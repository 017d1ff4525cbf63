/*
 * Runs the registration of the stores once and then examines the recorded calls: which stores were
 * made and in what order, what plug-ins are offered, and which action sets each store listens to.
 * From the last it works out whether every handler method has an action that calls it. The
 * recorded calls are picked up while the module loads, and the tests share them.
 */
import { expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { handlerName, listenTo } from '../data/stores/actionSet.ts';
import * as actionSets from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import * as registry from '../data/stores/storeRegistry.ts';
import { usageMetricsStore } from '../data/usage/usageMetricsStore.ts';
import * as coreApi from '../pluginApi/pluginRegistry.ts';
import { pluginStore } from '../pluginApi/sharedObjects.ts';
import { currentScenarioActions } from '../rules/model/currentScenarioActions.ts';
import { connectToWifiActions, wifiListActions } from '../setup/wifi/wifiActions.ts';
import { storeRegistration } from './storeRegistration.ts';

vi.mock('../data/storage/localDatabase.ts');
// With `spy` the real code still runs and its calls are recorded; the database above is replaced
// instead.
vi.mock('../data/stores/actionSet.ts', { spy: true });
vi.mock('../data/stores/storeRegistry.ts', { spy: true });
vi.mock('../pluginApi/pluginRegistry.ts', { spy: true });

storeRegistration();
// Each test begins with mocks that know of no call.
const registered = vi.mocked(registry.registerStore).mock.calls;
const provided = vi.mocked(coreApi.provideStore).mock.calls;
const hearings = vi.mocked(listenTo).mock.calls;
const names = registered.map(([name]) => name);

test('all stores are made once, then seven are offered to plug-ins, and a sign-out resets every one', () => {
  expect(new Set(names).size).toBe(44);
  // Where several stores hear one action, the later ones rely on the earlier ones.
  const dependent = names.filter((name) =>
    ['application', 'devices', 'shc', 'restart', 'homepage'].includes(name),
  );
  expect(dependent).toEqual(['application', 'devices', 'shc', 'restart', 'homepage']);
  expect(provided).toEqual([
    ['capabilityStateStore', registry.getStore('capabilityState')],
    ['errorStore', registry.getStore('error')],
    ['genericStore', entityCache.scenarioData],
    ['pluginStore', pluginStore],
    ['homeStore', registry.getStore('home')],
    ['memberStore', registry.getStore('members')],
    ['deviceStore', registry.getStore('devices')],
  ]);
  const resets = registered.map(([, store]) => vi.spyOn(store, 'reset'));
  registry.resetStores();
  for (const reset of resets) expect(reset).toHaveBeenCalled();
});

/** All that stores hear. Of two actions with one name the later counts, as in `listenTo`. */
const heard = {
  ...actionSets.actions,
  ...actionSets.systemActions,
  ...actionSets.loadActions,
  ...actionSets.socketActions,
  ...actionSets.pluginActions,
  ...actionSets.errorActions,
  ...actionSets.deviceDetectionActions,
  ...actionSets.usageMetricsActions,
  ...actionSets.btActions,
  ...currentScenarioActions,
  ...wifiListActions,
  ...connectToWifiActions,
};
/** `onPause` for the action `pause`, with its arguments: the compiler compares them with those of each store's method. */
type Handlers = { [Name in keyof typeof heard as `on${Capitalize<Name>}`]?: (typeof heard)[Name] };

/**
 * Collects names from the object up through its classes and stops at `Store.prototype`, whose own
 * methods do not count. The object must descend from `Store`, or the walk would run into `null`
 * and throw.
 */
const methodsOf = (made: object): string[] =>
  made === Store.prototype
    ? []
    : [...Object.getOwnPropertyNames(made), ...methodsOf(Object.getPrototypeOf(made))];

test('each method "on…" of a store is called by an action, and takes what this one carries', () => {
  // The type matters as well: by it the compiler checks the arguments of each handler against
  // those of its action.
  const stores: (Store<any> & Handlers)[] = [usageMetricsStore, ...names.map(registry.getStore)];
  const unheard = stores.flatMap((store) => {
    // The first argument of `listenTo` is the listener, the rest are its action sets. A store that
    // never listened makes the test throw here.
    const [, ...sets] = hearings.find(([listener]) => listener === store)!;
    // Counts only actions from the sets this store listens to. An `onPause` is reported if `pause`
    // exists only in some other set.
    const called = Object.keys(heard)
      .filter((name) => sets.some((set) => name in set))
      .map(handlerName);
    return methodsOf(store).filter((name) => /^on[A-Z]/.test(name) && !called.includes(name));
  });
  expect(unheard).toEqual([]);
});

test('plug-ins share objects by name', () => {
  pluginStore.setStoredObject('', 1);
  pluginStore.setStoredObject('a', { b: 1 });
  pluginStore.setStoredObject('a', { b: 2 });
  // The plug-in store writes into `entityCache.shared`, where the later object named `a` counts.
  expect(entityCache.shared.value()).toEqual({ a: { b: 2 } });
  expect(pluginStore.getStoredObject('a')).toEqual({ b: 2 });
  expect(pluginStore.getStoredObject('c')).toBeUndefined();
});
