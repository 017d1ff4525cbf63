import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import { createMessageDictionaries } from '../messages/messageProcessing.ts';
import { checkSignatures } from '../pluginApi/pluginEvaluator.ts';
import {
  fetchBundles,
  installPlugins,
  isAppOutdated,
  loadOutdatedPlugins,
} from '../pluginApi/pluginInstaller.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import { tellPluginsInstalled } from '../plugins/installedPlugins.ts';
import { isSet } from '../plugins/productHelpers.ts';
import type { ErrorRecord } from '../records/records.ts';
import { loadPart } from './homeParts.ts';
import type { LoadGate } from './loadGate.ts';
import { getPluginsByProduct, removeObsoletePlugins } from './startupChecks.ts';

const { pluginMetadata, products, rawPlugins } = entityCache;

/** Evaluates what the phone has, and files it. */
export async function installStoredPlugins(): Promise<void> {
  await checkSignatures(rawPlugins.all());
  installPlugins();
  tellPluginsInstalled();
  createMessageDictionaries();
}

/** Fetches the plug-ins that the home needs, then all others. */
export class PluginLoad {
  readonly #gate: LoadGate;
  /** Under way while the home is already being drawn. */
  #renewal: Promise<boolean> | undefined;

  constructor(gate: LoadGate) {
    this.#gate = gate;
  }

  /** With plug-ins stored, all that are outdated; at a first load only those that the home needs at once. */
  async loadNeeded(): Promise<void> {
    const lists = Promise.all([loadPart('products', this.#gate), loadPart('pluginIndex', this.#gate)]);
    lists.catch(() => {});
    await entityCache.opened();
    const known = pluginMetadata.get();
    await lists;
    const isFirst = rawPlugins.length() === 0;
    if (isFirst) await this.#fetchProvisioned();
    if (isFirst || pluginMetadata.get() !== known) {
      // At a first load the others travel while the first ones are being evaluated.
      this.#renewal = this.#renew();
      this.#renewal.catch(() => {});
      if (!isFirst) await inTime(this.#renewal, 'plug-ins').catch(goOnWithStored);
    }
    this.#gate.check('installPlugins');
    await installStoredPlugins();
  }

  async #fetchProvisioned(): Promise<void> {
    const provisioned = products.filter((product) => isSet(product.provisioned));
    const needed = getPluginsByProduct(provisioned, pluginMetadata.get() ?? {});
    void rawPlugins.set(await this.#gate.fetch('getPlugins', () => fetchBundles(needed)));
  }

  /** Tells whether there were new ones. */
  async loadOthers(): Promise<boolean> {
    const renewal = this.#renewal ?? this.#renew();
    this.#renewal = undefined;
    const hasNew = await renewal;
    this.#gate.check('installPlugins');
    if (hasNew) {
      await installStoredPlugins();
      // Devices that had to wait for their plug-in find it now.
      createDevicePluginDictionary();
      systemActions.pluginsInstalled();
    }
    systemActions.refreshProducts();
    return hasNew;
  }

  /** What cannot be fetched now is missing until the next load. */
  async #renew(): Promise<boolean> {
    const index = pluginMetadata.get();
    if (!index) return false;
    removeObsoletePlugins(index);
    try {
      const fetched = await this.#gate.fetch('loadOutdatedPlugins', () =>
        this.#gate.askOnce(() => loadOutdatedPlugins(index)),
      );
      if (fetched.length === 0) return false;
      // One write for all: every write stores the whole list.
      const bundles = new Map([...rawPlugins.all(), ...fetched].map((bundle) => [bundle.id, bundle]));
      void rawPlugins.set([...bundles.values()]);
      return true;
    } catch (error) {
      this.#gate.check('loadOutdatedPlugins', error);
      goOnWithStored(error);
      return false;
    }
  }
}

function goOnWithStored(error: unknown): void {
  if (isAppOutdated(error as ErrorRecord)) throw error;
  log.warn('New plug-ins could not be fetched', error);
}
