import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { TipRecord } from '../records/tipRecord.ts';

interface TipsState {
  plugins: TipRecord[];
  /** The tip that is due; none when all are read. */
  current?: TipRecord;
}

/** Tips for the user, shown one after the other. */
export class TipsStore extends Store<TipsState> {
  constructor() {
    super(() => ({ plugins: [], current: undefined }), actions, systemActions);
  }

  override reset(): void {
    entityCache.tips.clear();
    super.reset();
  }

  onInitialized(): void {
    const plugins = [...entityCache.tips.all()];
    this.setState({ plugins, current: plugins[entityCache.homepage.categoryTips.CurrentTip] });
  }

  /** A first start shows the home before they are there. */
  onPluginsInstalled(): void {
    this.onInitialized();
  }

  onAddTipsPlugin(plugin: TipRecord): void {
    entityCache.tips.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.onInitialized();
  }

  onMarkTipRead(): void {
    const { plugins, current } = this.state;
    const { CurrentTip } = entityCache.homepage.categoryTips;
    // Another phone may have counted it already: then the next one is due, which nobody has seen.
    if (plugins[CurrentTip] === current)
      entityCache.homepage.categoryTips = { CurrentTip: CurrentTip + 1, DisplayCounter: 0 };
    this.onInitialized();
  }
}
