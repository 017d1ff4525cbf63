import type { Send } from '../data/domain/askAgain.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { createMessageDictionaries, getMessages } from '../messages/messageProcessing.ts';
import { checkSignatures } from '../pluginApi/pluginEvaluator.ts';
import { installPlugins, loadOutdatedPlugins } from '../pluginApi/pluginInstaller.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import { tellPluginsInstalled } from '../plugins/installedPlugins.ts';
import type { RawPlugin } from '../records/records.ts';
import { removeObsoletePlugins } from './startupChecks.ts';

const { pluginMetadata, rawPlugins } = entityCache;

/** Fetches what is missing or outdated. */
export async function askBundles(send: Send): Promise<RawPlugin[]> {
  const index = pluginMetadata.get();
  if (!index) return [];
  removeObsoletePlugins(index);
  return loadOutdatedPlugins(index, send);
}

export function storeBundles(fetched: readonly RawPlugin[]): void {
  if (fetched.length === 0) return;
  // One write for all: every write stores the whole list.
  const bundles = new Map([...rawPlugins.all(), ...fetched].map((bundle) => [bundle.id, bundle]));
  void rawPlugins.set([...bundles.values()]);
}

/** Evaluates what the phone has, and files it. */
export async function installStoredPlugins(): Promise<void> {
  await checkSignatures(rawPlugins.all());
  installPlugins();
  tellPluginsInstalled();
  createMessageDictionaries();
}

/** For a home that is there already. */
export async function installLatePlugins(): Promise<void> {
  await installStoredPlugins();
  // Devices that had to wait for their plug-in find it now.
  createDevicePluginDictionary();
  systemActions.pluginsInstalled();
  systemActions.refreshProducts();
}

/** Beside the open home. */
export async function takeBundles(fetched: readonly RawPlugin[]): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  storeBundles(fetched);
  await installLatePlugins();
  // They have the texts of some messages.
  if (isSameUser()) await getMessages();
}
