import { ScenarioCapabilityList } from '../../rules/scenarioCapabilityList.ts';
import { changeSlot } from '../domain/accountSlot.ts';
import { entityCache } from '../storage/entityCache.ts';
import { KeyPartitionTable } from '../storage/keyPartitionTable.ts';
import { Credentials } from '../transport/credentials.ts';
import { deleteUserStorage, getUserStorageData } from '../transport/dataOperations.ts';

/** Empties the caches of the signed-in account. Without their hashes products and plug-ins are fetched again too. */
export function clearStorage(resetHashes = false): Promise<void> {
  if (resetHashes) changeSlot({ productHash: '0', pluginMetadataHash: '0' });
  ScenarioCapabilityList.clearPlugins();
  return entityCache.clear();
}

async function deleteEntries(): Promise<unknown[]> {
  const entries = (await getUserStorageData()) ?? [];
  return Promise.all(entries.map(({ partition, key }) => deleteUserStorage(partition, key)));
}

/** Deletes the user's settings at the back end: as a whole, or entry by entry. */
export async function clearUserStorage(all = false): Promise<unknown[]> {
  const account = Credentials.accountName;
  const answers = all ? [await deleteUserStorage()] : await deleteEntries();
  if (Credentials.accountName !== account) return answers;
  if (all) changeSlot({ userDataVersion: 0 });
  // The next upload would bring them back.
  KeyPartitionTable.clearAll();
  void entityCache.userStorage.clear();
  return answers;
}
