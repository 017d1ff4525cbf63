/*
 * Tests the decisions around a start: which plug-ins to fetch, whether the unit or the app is too
 * old, what is remembered of the unit, and what clearing or signing out leaves behind. The entity
 * cache with its account slots and the current unit are real, while the database, the transport
 * and the sign-in pages are mocked. Nothing resets the current unit between tests, so each test
 * that depends on it sets it first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { currentSlot } from '../data/domain/accountSlot.ts';
import { getShcType, getShcVersion, setCurrentShc } from '../data/domain/currentShc.ts';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { deleteScenarios } from '../data/domain/scenarioQueries.ts';
import { clearAppData, clearUserStorage } from '../data/domain/storageReset.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { deleteUserStorage, getUserStorageData } from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import type { PluginMetadata } from '../records/records.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import {
  filterInvalidPluginMetadata,
  getPluginsByProduct,
  isUpdateRequired,
  noteUnit,
  recallUnit,
} from './startupChecks.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/dataOperations.ts');
vi.mock('../data/transport/accountOperations.ts');
vi.mock('../data/events/eventSequencer.ts');
vi.mock('../data/domain/scenarioQueries.ts');
vi.mock('../signIn/environmentChecks.ts');
vi.mock('../history/navigationHistoryCache.ts', () => ({
  NavigationHistoryCache: { clear: vi.fn() },
}));
vi.mock('../signIn/accountRedirects.ts');
vi.mock('../signIn/authentication.ts');

const { SHC_TYPE, SHC_VERSIONS, PRODUCT_TYPE } = staticConfig.generalStatic;

const takeOver = vi.fn();
const deinitialize = vi.fn();
// Registered once for all tests: the reset in `beforeEach` clears the calls of these mocks, but
// they go on listening.
listenTo({ onNewTakeOver: takeOver, onDeinitialize: deinitialize }, actions);
const appInitialization = { reset: vi.fn() };
registerStore('appInitialization', appInitialization as any);

beforeEach(() => {
  vi.resetAllMocks();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  Credentials.setCredentials({ accountName: 'anna', permissions: '' } as any);
  // 'anna' is signed in; 'ben' is there to show that a change to the current slot leaves other
  // accounts alone.
  entityCache.slots.set({
    anna: { config: -1, serial: '', seen: '' },
    ben: { config: 1, serial: '', seen: '' },
  });
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  void entityCache.rawPlugins.set([]);
});

test('while the unit cannot be asked, it is taken for what it was', () => {
  const gateway = {
    connected: true,
    configVersion: 7,
    appVersion: '3.0.1.7',
    controllerType: SHC_TYPE.CLASSIC,
  };
  noteUnit({ gateway });
  expect(currentSlot()).toMatchObject({ config: 7, shcFullVersion: '3.0.1.7' });
  expect(entityCache.slots.get()!.ben!.config).toBe(1);
  setCurrentShc('', '');
  recallUnit();
  expect([getShcType(), getShcVersion()]).toEqual([SHC_TYPE.CLASSIC, '3.0']);
});

const index: PluginMetadata = Object.fromEntries(
  Object.entries({
    Category: ['category'],
    Service: ['service', {}, 'Owned.ORX'],
    Lamp: ['device', { [`${PRODUCT_TYPE.WENRA_DEVICES}.HLL.1.0`]: '' }],
    Foreign: ['device', { 'Other.ORX.X.1.0': '' }, 'Other.ORX'],
    'ORX.VRCC': ['device'],
    NotificationSender: ['service'],
  } as Record<string, [string, object?, string?]>).map(([id, [type, device, product]]) => [
    id,
    { type, versions: { '2': { dependencies: { device, product: product ? { [product]: '' } : {} } } } },
  ]) as [string, PluginMetadata[string]][],
);

// The classic unit owns no product, yet gets 'Lamp', because `getPluginsByProduct` adds the
// WENRA_DEVICES product itself for such units. The other unit gets 'Service' through 'Owned.ORX'
// and no 'Lamp'. The last two ids are needed by their names alone, and 'Foreign' fits neither
// unit.
test.each([
  [SHC_TYPE.CLASSIC, [], ['Category@2', 'Lamp@2', 'ORX.VRCC@2', 'NotificationSender@2']],
  [SHC_TYPE.QUOREL, ['Owned.ORX'], ['Category@2', 'Service@2', 'ORX.VRCC@2', 'NotificationSender@2']],
])('a %s unit with the products %s needs %s at once', (type, products, expected) => {
  setCurrentShc('', type);
  const owned = products.map((product) => ({ type: product, version: '1' }));
  expect(getPluginsByProduct(owned, index)).toEqual(expected);
});

// The first key under `versions` is the current one: 'banned' has its ban there, 'onceBanned' only
// in the second and therefore stays.
test('plug-ins whose current version the kind of unit must not run are left out', () => {
  const virtual = { banned_shc: [SHC_TYPE.VIRTUAL] };
  const metadata = {
    banned: { type: 'shc', versions: { b: virtual, a: {} } },
    onceBanned: { type: 'shc', versions: { b: {}, a: virtual } },
    free: { type: 'tips', versions: { a: {} } },
  };
  const kept = filterInvalidPluginMetadata(metadata, SHC_TYPE.VIRTUAL);
  expect(Object.keys(kept)).toEqual(['onceBanned', 'free']);
});

/**
 * Taken from the required version, so that the rows follow the configuration. They hold while its
 * minor part lies between 1 and 9.
 */
const [major, minor] = SHC_VERSIONS.QUOREL.split('.').map(Number) as [number, number];

test.each([
  ['the required version', SHC_TYPE.QUOREL, SHC_VERSIONS.QUOREL, undefined],
  ['an older version', SHC_TYPE.QUOREL, `${major}.${minor - 1}`, 'ShcOutdated'],
  ['a newer version with two digits', SHC_TYPE.QUOREL, `${major}.10`, 'ApplicationOutdated'],
  ['no readable version', SHC_TYPE.QUOREL, 'unknown', undefined],
  ['a newer version', SHC_TYPE.VIRTUAL, `${major + 1}.0`, 'ApplicationOutdated'],
  ['a classic unit', SHC_TYPE.CLASSIC, SHC_VERSIONS.CLASSIC21, undefined],
  ['an unknown classic unit', SHC_TYPE.CLASSIC, '1.0', undefined],
])('%s', (_, type, version, expected) => {
  // Only on a phone does a newer unit call for an update of the app; in a browser `findOutdated`
  // would return undefined for it.
  vi.mocked(isMobile).mockReturnValue(true);
  setCurrentShc(version, type);
  expect(isUpdateRequired()).toBe(expected !== undefined);
  // The list holds exactly one takeover because `beforeEach` stores a relationship. With none
  // stored, `showRequiredShcUpdate` would also ask for it and might show the same takeover again.
  expect(takeOver.mock.calls).toEqual(expected ? [[expected]] : []);
});

test('cleared settings do not come back with the next upload', async () => {
  vi.mocked(getUserStorageData).mockResolvedValue([
    { partition: 'Tips', key: 'Guidance', value: '' },
    { partition: 'Version', key: 'UserData', value: '4' },
  ]);
  // Leaves a local change waiting for upload. If clearing did not drop it as well, the next upload
  // would bring the setting back.
  KeyPartitionTable.set('Guidance', 'Tips', 'changed here');
  await clearUserStorage();
  expect(vi.mocked(deleteUserStorage).mock.calls).toEqual([
    ['Tips', 'Guidance'],
    ['Version', 'UserData'],
  ]);
  expect(entityCache.pullChanges()).toEqual([]);
  await clearUserStorage(true);
  // With `true` a single call without arguments stands for the whole storage, instead of one for
  // each partition and key.
  expect(vi.mocked(deleteUserStorage).mock.lastCall).toEqual([]);
  expect(currentSlot().userDataVersion).toBe(0);
});

test('only what was ticked is cleared, and a failure is reported', async () => {
  await clearAppData({ clearAppInitialization: true });
  expect(deinitialize).toHaveBeenCalledOnce();
  expect(appInitialization.reset).toHaveBeenCalledOnce();
  expect(
    [getUserStorageData, deleteUserStorage, deleteScenarios].map((each) => vi.mocked(each).mock.calls.length),
  ).toEqual([0, 0, 0]);
  const clear = vi.spyOn(entityCache, 'clear').mockResolvedValue();
  // The failure must reach the caller, and the cache must have been cleared and the hashes set to
  // '0' all the same.
  vi.mocked(deleteScenarios).mockRejectedValue({ errorcode: 1 });
  await expect(clearAppData({ clearAllAndHash: true, deleteScenarios: true })).rejects.toEqual({
    errorcode: 1,
  });
  expect(clear).toHaveBeenCalledOnce();
  expect(currentSlot()).toMatchObject({ productHash: '0', pluginMetadataHash: '0' });
});

test('after a sign-out nothing of the account is left, even when a clean-up fails', () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const forget = vi.fn();
  // Registered before `forget`, so that `forget` runs only if the clean-ups go on after one has
  // thrown.
  onDeInitialize(() => {
    throw new Error('broken');
  });
  onDeInitialize(forget);
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  void entityCache.devices.set({ plug: { id: 'plug' } as any });
  deInitialize();
  expect(forget).toHaveBeenCalledOnce();
  expect([getShcType(), entityCache.devices.keys()]).toEqual(['', []]);
});
