/*
 * Follows a downloaded plug-in through the store: evaluation, filing by type, and the list of raw
 * records in its state. Signature check and evaluation are mocked, so a test decides by a return
 * value whether a plug-in is usable. The stores and the cache are shared by both tests.
 */
import { expect, test, vi } from 'vitest';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import type { AnyPlugin } from '../records/readPluginRecord.ts';
import type { RawPlugin } from '../records/records.ts';
import { ShcStore } from '../settings/unit/shcStore.ts';
import { evaluate } from './pluginEvaluator.ts';
import { PluginsStore } from './pluginsStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('./pluginEvaluator.ts', () => ({ checkSignatures: async () => {}, evaluate: vi.fn() }));

const devices = new DevicePluginStore();
const plugins = new PluginsStore();
// It files the unit's own plug-in.
new ShcStore();
/**
 * A timer fires after the pending promise callbacks, so the asynchronous handler behind addPlugin
 * is through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

test('a plug-in is filed by its type; one that is refused changes nothing', async () => {
  const raw = { id: 'p', version: '1', type: 'device', content: '' };
  vi.mocked(evaluate).mockReturnValueOnce(undefined);
  systemActions.addPlugin(raw);
  await settle();
  expect(plugins.state.plugins).toEqual([]);
  // The third type has no entry in the store's table: its raw record is kept, which makes three,
  // but neither typed list grows.
  for (const type of ['device', 'shc', 'unheard']) {
    vi.mocked(evaluate).mockReturnValueOnce({ ...raw, id: type, type } as AnyPlugin);
    systemActions.addPlugin({ ...raw, id: type, type });
    await settle();
  }
  expect(plugins.state.plugins).toHaveLength(3);
  expect(devices.state.plugins.map(({ id }) => id)).toEqual(['device']);
  expect(entityCache.plugins.map(({ id }) => id)).toEqual(['device', 'shc']);
});

test('the list of the plug-ins has those that come after the home, too', () => {
  const raw = (id: string) => ({ id, type: 'device', version: '1' }) as RawPlugin;
  void entityCache.rawPlugins.set([raw('first')]);
  systemActions.initialized();
  // The store copies the list in its handlers, so it takes the next action to bring "later" into
  // its state.
  void entityCache.rawPlugins.set([raw('first'), raw('later')]);
  systemActions.pluginsInstalled();
  expect(plugins.state.plugins.map(({ id }) => id)).toEqual(['first', 'later']);
});
