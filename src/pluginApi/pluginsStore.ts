/*
 * Takes in plug-in records, checks and evaluates them, and passes the result on to the store for
 * its type. The raw records live in the entity cache; the state here is a copy of that list,
 * renewed at the end of each successful addition.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import type { Action } from '../data/stores/actionSet.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { AnyPlugin } from '../records/readPluginRecord.ts';
import type { RawPlugin } from '../records/records.ts';
import { checkSignatures, evaluate } from './pluginEvaluator.ts';

/** Announces an evaluated plug-in to the store that files its type. */
const fileByType: Partial<Record<string, Action<[plugin: AnyPlugin]>>> = {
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
    // A new array, so that a later change to the cached list doesn't alter a state already handed
    // out.
    this.setState({ plugins: [...entityCache.rawPlugins.all()] });
  }

  /** A first start shows the home before most of them are there. */
  onPluginsInstalled(): void {
    this.onInitialized();
  }

  async onAddPlugin(raw: RawPlugin): Promise<void> {
    // Taken before the wait: if a reset comes during the check, the record is dropped.
    const current = this.untilReset();
    await checkSignatures([raw]);
    if (!current()) return;
    const plugin = evaluate(raw);
    // Nothing is stored yet, so the earlier record with this id stays.
    if (!plugin) return;
    entityCache.rawPlugins.replaceOrPush(raw, ({ id }) => id === raw.id);
    // A type without an entry is stored, but announced to nobody.
    fileByType[plugin.type]?.(plugin);
    this.onInitialized();
  }
}
