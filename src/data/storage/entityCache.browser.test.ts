/*
 * Plays accounts anna and ben against the shared `entityCache`, to show that data in memory and in
 * `LocalDatabase` stays with its account. `fill` puts entries into containers, `held` reads the
 * same ones back, and `nothing` is what `held` gives once they are forgotten. The last test leaves
 * the accounts aside and checks that `unlock` completes even without a working key store.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';
import { Credentials } from '../transport/credentials.ts';
import { entityCache } from './entityCache.ts';
import { LocalDatabase } from './localDatabase.ts';

const lamp: Device = { id: 'lamp', product: 'P', type: 'T', version: '1', config: {} };
/**
 * Outlives the single test: `beforeEach` makes a new store object around the same map.
 */
const keys = new Map<string, string>();

beforeEach(async () => {
  const secureStore = {
    get: async (key: string) => keys.get(key),
    set: async (key: string, value: string) => void keys.set(key, value),
    remove: async (key: string) => void keys.delete(key),
  };
  globalThis.nativePhone = { device: {} as any, secureStore };
  // The cache is one object for the whole module, so what the previous test left in memory has to
  // go as well as what is stored.
  entityCache.close();
  await LocalDatabase.clear('anna');
  await LocalDatabase.clear('ben');
});

/**
 * Only `devices` is persistent, so it alone turns up in `LocalDatabase.ids`; the rest lives in
 * memory.
 */
function fill() {
  void entityCache.devices.set({ lamp });
  entityCache.deviceStates.push({ id: 'lamp', capabilityId: 'on', state: [] });
  entityCache.scenarioData.addOrUpdateObject('draft', {});
  entityCache.extended.define('lamp', {});
  entityCache.homepage.setDefault({ ClimateId: { ShowDevices: ['lamp'] } });
}
const held = () => [
  entityCache.devices.keys(),
  entityCache.deviceStates.length(),
  entityCache.scenarioData.getObject('draft'),
  entityCache.extended.keys(),
  entityCache.homepage.deviceVisibility.ClimateId?.Show,
];
/**
 * In the order of `held`. The last list is empty rather than undefined because `clearDefault`
 * gives `ClimateId` an empty default instead of dropping it.
 */
const nothing = [[], 0, undefined, [], []];

test('no account sees another one, also when answers arrive after the sign-out', async () => {
  await entityCache.open('anna');
  fill();
  entityCache.close();
  expect(held()).toEqual(nothing);
  // Plays the late answers: the containers fill again while no account is open, and `open` has to
  // forget them before it loads ben.
  fill();
  await entityCache.open('ben');
  expect(held()).toEqual(nothing);
  expect(await LocalDatabase.ids('ben')).toEqual([]);

  // Closing only unloaded the containers, so anna's lamp comes back from her database.
  await entityCache.open('anna');
  expect(entityCache.devices.value()).toEqual({ lamp });
  expect(entityCache.devices.fromDb).toBe(true);
});

test('clear empties the signed-in account before its database is open, and keeps the sign-in', async () => {
  await entityCache.open('anna');
  fill();
  entityCache.credentials.set({ access: 'a', refresh: 'r', expires: 1 });
  entityCache.slots.set({ anna: { config: 1, serial: '1', seen: '' } });
  await LocalDatabase.set('devices', { lamp }, false, 'ben');
  // `clear` takes the name from the credentials, while the open database is still anna's.
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('ben');
  await entityCache.clear();
  expect(held()).toEqual(nothing);
  // Anna's containers are emptied in memory, too, but her stored devices stay.
  expect([await LocalDatabase.ids('ben'), await LocalDatabase.ids('anna')]).toEqual([[], ['devices']]);
  expect([entityCache.credentials.get()?.refresh, entityCache.slots.get()?.anna?.config]).toEqual(['r', 1]);
  await entityCache.open('ben');
  expect(entityCache.devices.fromDb).toBe(false);
});

test('destroying another account leaves this one alone', async () => {
  await LocalDatabase.set('devices', { lamp }, false, 'ben');
  await entityCache.open('anna');
  fill();
  // Unlike `clear`, `destroy` doesn't touch the containers in memory.
  await entityCache.destroy('ben');
  expect(entityCache.devices.keys()).toEqual(['lamp']);
  expect([await LocalDatabase.ids('ben'), await LocalDatabase.ids('anna')]).toEqual([[], ['devices']]);
});

test('a key store that hangs or refuses delays the start, but never stops it', async () => {
  vi.useFakeTimers();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // This `get` never settles, so only a time limit can let `unlock` go on.
  const secureStore = { ...globalThis.nativePhone!.secureStore!, get: () => new Promise<never>(() => {}) };
  globalThis.nativePhone = { device: {} as any, secureStore };
  const unlocked = vi.fn();
  void entityCache.unlock().then(unlocked);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(unlocked).toHaveBeenCalledOnce();
  vi.useRealTimers();
  // Now there is no key store at all; a rejection would fail the test through the `await`.
  globalThis.nativePhone = undefined;
  await entityCache.unlock();
});
