import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import { refreshCategoryOptions, removeFromHomepage } from './categoryOptionDefaults.ts';
import { followCategoriesOf } from './homepageUserOptions.ts';

/** The plug-ins behind the categories of the home screen. */
export class CategoryPluginStore extends Store<{ plugins: CategoryRecord[] }> {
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
    // What changed while the app was closed came without an event.
    followCategoriesOf(entityCache.scenarios.getAll());
    this.#publish();
  }

  /** Devices that had to wait for their plug-in belong to a category now. */
  onPluginsInstalled(): void {
    this.onInitialized();
  }

  onRemoveInteraction(id: string): void {
    removeFromHomepage(id);
  }

  onAddCategoryPlugin(plugin: CategoryRecord): void {
    entityCache.categories.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.#publish();
  }
}
