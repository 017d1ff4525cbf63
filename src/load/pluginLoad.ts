import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { log } from '../log/log.ts';
import { fetchBundles, isAppOutdated } from '../pluginApi/pluginInstaller.ts';
import { isSet } from '../plugins/productHelpers.ts';
import type { ErrorRecord, RawPlugin } from '../records/records.ts';
import { loadPart, readPart } from './homeParts.ts';
import type { LoadGate } from './loadGate.ts';
import { askBundles, installLatePlugins, installStoredPlugins, storeBundles } from './pluginBundles.ts';
import { getPluginsByProduct } from './startupChecks.ts';

const { pluginMetadata, products, rawPlugins } = entityCache;

/** Fetches the plug-ins that the home needs, then all others. */
export class PluginLoad {
  readonly #gate: LoadGate;
  /** Under way while the home is already being drawn. */
  #renewal: Promise<RawPlugin[]> | undefined;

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
    try {
      const hasNew = (await renewal).length > 0;
      this.#gate.check('installPlugins');
      noteUnread('bundles', false);
      if (hasNew) await installLatePlugins();
      return hasNew;
    } catch (error) {
      if (!this.#gate.isClosed) this.#readLater();
      this.#gate.check('installPlugins', error);
      goOnWithStored(error);
      return false;
    }
  }

  /** `catchUp` reads them, also when a pause came between answer and installation. */
  #readLater(): void {
    noteUnread('bundles', true);
    if (this.#gate.isOver) void readPart('bundles');
  }

  async #renew(): Promise<RawPlugin[]> {
    const fetched = await this.#gate.fetch('getPlugins', () => askBundles(askOnce));
    storeBundles(fetched);
    return fetched;
  }
}

function goOnWithStored(error: unknown): void {
  if (isAppOutdated(error as ErrorRecord)) throw error;
  log.warn('New plug-ins could not be fetched', error);
}
