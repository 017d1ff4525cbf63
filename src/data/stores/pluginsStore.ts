/*
 * Evaluates each plug-in that is added, caches its raw form and announces the evaluated record to
 * the store for its type. The published list is always copied from the cache, so the cache has to
 * change first.
 */
import { evaluate } from '../../plugins/pluginEvaluator.ts';
import type { PluginRecord } from '../../plugins/pluginRecord.ts';
import type { RawPlugin } from '../domain/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import type { Action } from './actionSet.ts';
import { systemActions } from './actionSets.ts';
import { Store } from './store.ts';

/** Announces an evaluated plug-in to the store that files its type. */
const fileByType: Partial<Record<string, Action<[plugin: PluginRecord]>>> = {
  category: systemActions.addCategoryPlugin,
  insight: systemActions.addInsightPlugin,
  scenario: systemActions.addScenarioPlugin,
  device: systemActions.addDevicePlugin,
  service: systemActions.addServicePlugin,
  shc: systemActions.addShcPlugin,
  tips: systemActions.addTipsPlugin,
};

/** The plug-ins as downloaded. */
export class PluginsStore extends Store<{ plugins: RawPlugin[] }> {
  constructor() {
    super(() => ({ plugins: [] }), systemActions);
  }

  override reset(): void {
    entityCache.rawPlugins.unload();
    super.reset();
  }

  onInitialized(): void {
    this.setState({ plugins: [...entityCache.rawPlugins.all()] });
  }

  onAddPlugin(raw: RawPlugin): void {
    const plugin = evaluate(raw);
    // A plug-in that yields no record leaves the cache, the other stores and the list as they
    // were.
    if (!plugin) return;
    entityCache.rawPlugins.replaceOrPush(raw, ({ id }) => id === raw.id);
    // A type without an entry is announced to nobody, but its raw form is still cached and listed.
    fileByType[plugin.type]?.(plugin);
    this.onInitialized();
  }
}

declare module './storeRegistry.ts' {
  interface NamedStores {
    plugins: PluginsStore;
  }
}
