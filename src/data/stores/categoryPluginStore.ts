/*
 * Keeps the published list of category plug-ins in step with the cached entities: each addition
 * goes to the cache first and is then published from there as a new array.
 */
import { refreshCategoryOptions } from '../../home/categoryOptionDefaults.ts';
import type { PluginRecord } from '../../plugins/pluginRecord.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from './actionSets.ts';
import { Store } from './store.ts';

/** The plug-ins behind the categories of the home screen. */
export class CategoryPluginStore extends Store<{ plugins: PluginRecord[] }> {
  constructor() {
    super(() => ({ plugins: [] }), systemActions);
  }

  override reset(): void {
    entityCache.categories.clear();
    super.reset();
  }

  #publish(): void {
    this.setState({ plugins: [...entityCache.categories.all()] });
  }

  onInitialized(): void {
    refreshCategoryOptions();
    this.#publish();
  }

  onAddCategoryPlugin(plugin: PluginRecord): void {
    // Matched by id, so a plug-in announced twice takes the place of its former record.
    entityCache.categories.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.#publish();
  }
}

declare module './storeRegistry.ts' {
  interface NamedStores {
    categories: CategoryPluginStore;
  }
}
