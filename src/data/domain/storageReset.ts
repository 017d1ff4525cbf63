import { entityCache } from '../storage/entityCache.ts';
import { KeyPartitionTable } from '../storage/keyPartitionTable.ts';
import { memoryKeyStore } from '../storage/memoryKeyStore.ts';
import { actions } from '../stores/actionSets.ts';
import { getStore } from '../stores/storeRegistry.ts';
import { Credentials } from '../transport/credentials.ts';
import { deleteUserStorage, getUserStorageData } from '../transport/dataOperations.ts';
import { changeSlot } from './accountSlot.ts';
import { deleteScenarios } from './scenarioQueries.ts';

const collections: (() => void)[] = [];

/** For modules that collect something from the caches once and keep it. */
export function onClearStorage(forget: () => void): void {
  collections.push(forget);
}

/** Empties the caches of the signed-in account. Without their hashes products and plug-ins are fetched again too. */
export function clearStorage(resetHashes = false): Promise<void> {
  if (resetHashes) changeSlot({ productHash: '0', pluginMetadataHash: '0' });
  for (const forget of collections) forget();
  return entityCache.clear();
}

async function deleteEntries(): Promise<unknown[]> {
  const entries = (await getUserStorageData()) ?? [];
  return Promise.all(entries.map(({ partition, key }) => deleteUserStorage(partition, key)));
}

/** Deletes the user's settings at the back end: as a whole, or entry by entry. */
export async function clearUserStorage(all = false): Promise<unknown[]> {
  const isSameUser = Credentials.untilSignOut();
  const answers = all ? [await deleteUserStorage()] : await deleteEntries();
  if (!isSameUser()) return answers;
  if (all) changeSlot({ userDataVersion: 0 });
  // The next upload would bring them back.
  KeyPartitionTable.clearAll();
  void entityCache.userStorage.clear();
  return answers;
}

/**
 * What belongs to a configuration of the central unit is fetched anew by each load, so the phone need not read its copy; that
 * of a former home is deleted. Until the answers are here the app goes on with what it knew: a home without devices would ask
 * for the first one.
 */
export function skipStoredHome(isFormer = false): void {
  const { capabilityConfigs, locations, scenarios, devices, homeSetup, home, homeMembers } = entityCache;
  for (const container of [capabilityConfigs, locations, scenarios, devices, homeSetup, home, homeMembers]) {
    const known = memoryKeyStore.get(container.key);
    if (isFormer) void container.clear();
    else container.unload();
    memoryKeyStore.set(container.key, known);
  }
}

interface ClearingOptions {
  clearAll?: boolean;
  clearAllAndHash?: boolean;
  clearUserStorage?: boolean;
  clearAllUserStorage?: boolean;
  deleteScenarios?: boolean;
  clearAppInitialization?: boolean;
}

export async function clearAppData(options: ClearingOptions): Promise<void> {
  const running: Promise<unknown>[] = [];
  if (options.clearAll || options.clearAllAndHash) running.push(clearStorage(options.clearAllAndHash));
  if (options.clearUserStorage || options.clearAllUserStorage) {
    running.push(clearUserStorage(options.clearAllUserStorage));
  }
  if (options.deleteScenarios) running.push(deleteScenarios());
  if (options.clearAppInitialization) {
    actions.deinitialize();
    getStore('appInitialization').reset();
  }
  await Promise.all(running);
}
