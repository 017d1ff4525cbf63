/*
 * Fills the entity cache for a load of the home and installs the plug-ins from it. The two hash
 * checks belong before loadInitialData, since their flags decide whether the products and the
 * plug-in index are fetched or taken from the cache; loadInitialData then runs the parts side by
 * side, with waits only where one part needs another. Requests sent early are asked for later
 * under the same name. A changed hash is held in memory and reaches the account's slot after its
 * data has been written.
 */
import { changeSlot } from '../data/domain/accountSlot.ts';
import { loadCapabilitiesConfig } from '../data/domain/capabilityHelpers.ts';
import { getShcType } from '../data/domain/currentShc.ts';
import { isShc } from '../data/domain/shcDeviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { loadActions } from '../data/stores/actionSets.ts';
import { getHomeSetup, getRelationship } from '../data/transport/accountOperations.ts';
import { getPluginHash, getPluginMetadata } from '../data/transport/dataOperations.ts';
import {
  getAllDevices,
  getAllLocations,
  getAllScenarios,
  getAvailableProducts,
  getProductHash,
} from '../data/transport/homeOperations.ts';
import { updateVrccUnderlyingDeviceIds } from '../devices/deviceArrival.ts';
import { log } from '../log/log.ts';
import { createMessageDictionaries } from '../messages/messageProcessing.ts';
import { checkSignatures, loadPluginEnvironment } from '../pluginApi/pluginEvaluator.ts';
import {
  fetchBundles,
  installPlugins,
  isAppOutdated,
  loadOutdatedPlugins,
} from '../pluginApi/pluginInstaller.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import { tellPluginsInstalled } from '../plugins/installedPlugins.ts';
import { isSet } from '../plugins/productHelpers.ts';
import { isWhole } from '../records/readRecords.ts';
import type { Device, ErrorRecord, PluginMetadata, RawPlugin } from '../records/records.ts';
import { LoadGate } from './loadGate.ts';
import {
  checkPluginMetadataHash,
  checkProductHash,
  filterInvalidPluginMetadata,
  getPluginsByProduct,
  isHexMismatch,
  removeObsoletePlugins,
} from './startupChecks.ts';

const idOf = ({ id }: { id: string }): string => id;

/**
 * Shared by the early request and loadPluginMetadata, so both ask for the same index. The unit's
 * type is read at the time of the request.
 */
const fetchMetadata = () => getPluginMetadata(getShcType());

type HashField = 'productHash' | 'pluginMetadataHash';

/** Loads what the app needs before it can be used; for each kind the stored copy, or the back end's. */
export class EntityLoads extends LoadGate {
  /** Starts on and stays on: what belongs to the unit's configuration is fetched in every load. */
  isConfigMismatch = true;
  /**
   * Both hash flags start as true: without a check, the products and the index are fetched rather
   * than taken from the cache.
   */
  isProductHashMismatch = true;
  isPluginHashMismatch = true;
  isDifferentUser = false;
  /**
   * What the last checks answered, kept until #recordWith may note it.
   */
  #hashes: Partial<Record<HashField, string>> = {};

  /**
   * For another user the index is fetched anew even if its hash is the same.
   */
  shouldResetPlugins(): boolean {
    return this.isPluginHashMismatch || this.isDifferentUser;
  }

  // Hashes

  protected fetchHashesEarly(): void {
    this.fetchEarly('getProductHash', getProductHash);
    this.fetchEarly('getPluginHash', getPluginHash);
  }

  async checkProductsHash(): Promise<void> {
    const { hash } = await this.fetch('getProductHash', getProductHash);
    this.isProductHashMismatch = checkProductHash(hash);
    this.#holdBack('productHash', hash, this.isProductHashMismatch);
  }

  async checkPluginHash(): Promise<void> {
    const { hash } = await this.fetch('getPluginHash', getPluginHash);
    this.isPluginHashMismatch = checkPluginMetadataHash(hash);
    this.#holdBack('pluginMetadataHash', hash, this.isPluginHashMismatch);
  }

  /** A new hash counts only once its data is stored: else a failed load would leave the old data in use. */
  #holdBack(field: HashField, hash: string, isChanged: boolean): void {
    this.#hashes[field] = hash;
    // From 'a1' to 'b2' the slot goes through '0': it holds that until the data of 'b2' is
    // written, and keeps it if the load breaks off before.
    if (isChanged) changeSlot({ [field]: '0' });
  }

  /**
   * Notes the hash without making the load wait for the write. An answer that isn't whole, a
   * failed write or an account that has gone leaves the slot as #holdBack left it.
   */
  #recordWith(stored: Promise<boolean>, field: HashField, answer: object): void {
    if (!isWhole(answer)) return;
    // Read before the wait, so that a later check can't slip its hash in for this data.
    const hash = this.#hashes[field];
    void stored.then((isWritten) => {
      if (isWritten && !this.isAccountGone()) changeSlot({ [field]: hash });
    });
  }

  // Entities

  /** The parts of the home that are fetched in every load, whatever the hashes say. */
  protected fetchHomeEarly(): void {
    this.fetchEarly('getAllDevices', getAllDevices);
    this.fetchEarly('loadCapabilitiesConfig', loadCapabilitiesConfig);
    this.fetchEarly('getAllLocations', getAllLocations);
    this.fetchEarly('getAllScenarios', getAllScenarios);
    this.fetchEarly('getHomeSetup', getHomeSetup);
    this.fetchEarly('getRelationship', getRelationship);
  }

  /**
   * One part that fails makes the whole load fail at once, though the others aren't cut off by
   * that.
   */
  async loadInitialData(): Promise<void> {
    await Promise.all([
      this.#loadDevicesAndPlugins(),
      this.loadLocations(),
      this.loadScenarios(),
      this.loadHomeSetup(),
      this.loadRelationship(),
    ]);
  }

  async #loadDevicesAndPlugins(): Promise<void> {
    const devices = async () => {
      await this.loadDevices();
      await this.loadCapabilityConfig();
    };
    const bundles = async () => {
      // Sent before the products are awaited, so that the index travels alongside them.
      if (this.shouldResetPlugins()) this.fetchEarly('getPluginMetadata', fetchMetadata);
      // The products have to be there first: at a first load they decide which plug-ins are
      // needed.
      await this.loadProducts();
      await this.loadPlugins(await this.loadPluginMetadata());
    };
    const plugins = async () => {
      // Installing needs both the bundles and the environment, in whichever order they arrive.
      await Promise.all([bundles(), loadPluginEnvironment()]);
      await this.installPlugins();
    };
    await Promise.all([devices(), plugins()]);
    await this.checkBeforeCalling('createDictionaries', async () => {
      await createMessageDictionaries(this.shouldResetPlugins());
      createDevicePluginDictionary();
    });
  }

  async loadDevices(): Promise<void> {
    const { devices } = entityCache;
    // The unit itself may be among the devices, so a cache that holds nothing else counts as
    // empty.
    if (this.isConfigMismatch || !devices.first((device) => !isShc(device))) {
      await devices.loadDefault(() => this.loadAllUpdatedDevices(), idOf);
    }
    await this.#ready('devices');
  }

  async loadAllUpdatedDevices(): Promise<Device[]> {
    return (await this.fetch('getAllDevices', getAllDevices)).map(updateVrccUnderlyingDeviceIds);
  }

  async loadCapabilityConfig(): Promise<void> {
    const { capabilityConfigs } = entityCache;
    if (this.isConfigMismatch || !capabilityConfigs.length()) {
      await capabilityConfigs.loadDefault(() => this.fetch('loadCapabilitiesConfig', loadCapabilitiesConfig));
    }
    await this.#ready('capabilityConfigs');
  }

  async loadProducts(): Promise<void> {
    const { products } = entityCache;
    if (this.isProductHashMismatch || !products.length()) {
      const list = await this.fetch('getAvailableProducts', () => getAvailableProducts());
      this.#recordWith(products.set(list), 'productHash', list);
    }
    await this.#ready('products');
  }

  async loadLocations(): Promise<void> {
    const { locations } = entityCache;
    if (this.isConfigMismatch || !locations.keys().length) {
      await locations.loadDefault(() => this.fetch('getAllLocations', getAllLocations), idOf);
    }
    await this.#ready('locations');
  }

  async loadScenarios(): Promise<void> {
    const { scenarios } = entityCache;
    if (this.isConfigMismatch || !scenarios.keys().length) {
      await scenarios.loadDefault(() => this.fetch('getAllScenarios', getAllScenarios), idOf);
    }
    await this.#ready('scenarios');
  }

  async loadHomeSetup(): Promise<void> {
    const { homeSetup } = entityCache;
    if (this.isConfigMismatch || !homeSetup.get()) {
      const loaded = await homeSetup.loadDefault(() => this.fetch('getHomeSetup', getHomeSetup));
      // This unit has no set-up: the one in the cache belongs to another unit.
      if (!loaded) homeSetup.unload();
    }
    await this.#ready('home');
  }

  async loadRelationship(): Promise<void> {
    const { relationships } = entityCache;
    if (this.isConfigMismatch || isHexMismatch() || !relationships.length()) {
      // Waits for the answer but not for the write: a failed request fails the load, a slow
      // storage doesn't delay it.
      void relationships.set(await this.fetch('getRelationship', getRelationship));
    }
    await this.#ready('relationship');
  }

  /** Reports one finished task of the progress. */
  #ready(task: Exclude<keyof typeof loadActions, 'setProgressValue' | 'error'>): Promise<void> {
    // The task's name picks the action and also names the step to the gate.
    return this.checkBeforeCalling(task, loadActions[task]);
  }

  // Plug-ins

  async installPlugins(): Promise<void> {
    // Awaited before anything is installed. It covers all bundles in the cache, those stored
    // earlier as well as those just fetched.
    await checkSignatures(entityCache.rawPlugins.all());
    return this.checkBeforeCalling('installPlugins', () => {
      installPlugins();
      tellPluginsInstalled();
    });
  }

  /** The index of the plug-ins; nothing when the stored one still holds. */
  async loadPluginMetadata(): Promise<PluginMetadata | undefined> {
    // Without an index, loadPlugins has nothing to compare with and fetches nothing.
    if (!this.shouldResetPlugins()) return undefined;
    const index = await this.fetch('getPluginMetadata', fetchMetadata);
    const metadata = filterInvalidPluginMetadata(index);
    // Wholeness is asked of the answer itself, not of the filtered index that is stored.
    this.#recordWith(entityCache.pluginMetadata.set(metadata), 'pluginMetadataHash', index);
    return metadata;
  }

  /** With plug-ins stored, all that are outdated; at a first load only those that the home needs at once. */
  async loadPlugins(metadata: PluginMetadata | undefined): Promise<RawPlugin[] | false> {
    return entityCache.rawPlugins.length()
      ? this.reloadPlugins(metadata)
      : this.loadProvisionedPlugins(metadata);
  }

  /** The home does with the stored ones when this fails: the next start fetches what is missing. */
  async reloadPlugins(metadata: PluginMetadata | undefined): Promise<RawPlugin[] | false> {
    if (!metadata) return false;
    removeObsoletePlugins(metadata);
    let fetched: RawPlugin[];
    try {
      fetched = await this.fetch('loadOutdatedPlugins', () => loadOutdatedPlugins(metadata));
    } catch (error) {
      // The gate gets the error first. What it lets pass is sorted here: an outdated app ends the
      // load, other failures leave the stored plug-ins in use.
      this.checkGate('loadOutdatedPlugins', error);
      if (isAppOutdated(error as ErrorRecord)) throw error;
      log.warn('New plug-ins could not be fetched', error);
      return false;
    }
    if (fetched.length) {
      const { rawPlugins } = entityCache;
      // One write for all: every write stores the whole list.
      const bundles = new Map([...rawPlugins.all(), ...fetched].map((bundle) => [bundle.id, bundle]));
      // The fetched ones come later in the map, so they replace stored ones with the same id: a1
      // and b1 with b2 and c1 give a1, b2, c1.
      void rawPlugins.set([...bundles.values()]);
    }
    return fetched;
  }

  async loadProvisionedPlugins(metadata: PluginMetadata | undefined): Promise<RawPlugin[] | false> {
    if (!metadata) return false;
    const products = entityCache.products.filter(({ provisioned }) => isSet(provisioned));
    // Only the plug-ins of products with provisioned set are awaited here, which keeps the first
    // load short.
    const needed = getPluginsByProduct(products, metadata);
    // A stored empty list would count as loaded.
    entityCache.rawPlugins.unload();
    const bundles = await entityCache.rawPlugins.loadDefault(() =>
      this.fetch('getPlugins', () => fetchBundles(needed)),
    );
    // The other plug-ins travel while these are being evaluated.
    this.fetchEarly('loadOutdatedPlugins', () => loadOutdatedPlugins(metadata));
    // Doesn't wait for the rest: reloadPlugins asks for it under the same name.
    return bundles;
  }
}
