import { expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import * as registry from '../data/stores/storeRegistry.ts';
import * as coreApi from '../pluginApi/pluginRegistry.ts';
import { pluginStore } from '../pluginApi/sharedObjects.ts';
import { storeRegistration } from './storeRegistration.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/stores/storeRegistry.ts', { spy: true });
vi.mock('../pluginApi/pluginRegistry.ts', { spy: true });

test('all stores are made once, then seven are offered to plug-ins, and a sign-out resets every one', () => {
  storeRegistration();
  const registered = vi.mocked(registry.registerStore).mock.calls;
  const names = registered.map(([name]) => name);
  expect(new Set(names).size).toBe(44);
  // Where several stores hear one action, the later ones rely on the earlier ones.
  const dependent = names.filter((name) =>
    ['application', 'devices', 'shc', 'restart', 'homepage'].includes(name),
  );
  expect(dependent).toEqual(['application', 'devices', 'shc', 'restart', 'homepage']);
  expect(vi.mocked(coreApi.provideStore).mock.calls).toEqual([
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

test('plug-ins share objects by name', () => {
  pluginStore.setStoredObject('', 1);
  pluginStore.setStoredObject('a', { b: 1 });
  pluginStore.setStoredObject('a', { b: 2 });
  expect(entityCache.shared.value()).toEqual({ a: { b: 2 } });
  expect(pluginStore.getStoredObject('a')).toEqual({ b: 2 });
  expect(pluginStore.getStoredObject('c')).toBeUndefined();
});
