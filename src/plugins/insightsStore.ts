import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import {
  getInsightSubscriptions,
  getInsightsResults,
  type InsightSubscription,
} from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import type { InsightRecord } from '../records/insightRecord.ts';

interface InsightsState {
  plugins: InsightRecord[];
  subscriptions: InsightSubscription[];
  /** One for each subscription, in the same order; nothing for those that could not be read. */
  results: any[];
  /** All of it was read at least once. */
  available: boolean;
  loading: boolean;
}

/** What the back end has found out about the home, and the plug-ins that put it into words. */
export class InsightsStore extends Store<InsightsState> {
  constructor() {
    super(
      () => ({ plugins: [], subscriptions: [], results: [], available: false, loading: false }),
      systemActions,
    );
  }

  override reset(): void {
    entityCache.insights.clear();
    super.reset();
  }

  onInitialized(): void {
    this.setState({ plugins: [...entityCache.insights.all()] });
  }

  /** A first start shows the home before they are there. */
  onPluginsInstalled(): void {
    this.onInitialized();
  }

  onAddInsightPlugin(plugin: InsightRecord): void {
    entityCache.insights.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.onInitialized();
  }

  onUpdateInsightSubscriptions(): void {
    if (!this.state.loading) void this.#load();
  }

  /** What was read before stays until all of it is read anew. */
  async #load(): Promise<void> {
    const current = this.untilReset();
    const isFirst = !this.state.available;
    this.setState({ loading: true });
    try {
      const subscriptions = await getInsightSubscriptions();
      if (!current()) return;
      if (isFirst) this.setState({ subscriptions });
      const answers = await Promise.allSettled(
        subscriptions.map(({ insight }) => getInsightsResults(insight)),
      );
      if (!current()) return;
      const failed = answers.filter(({ status }) => status === 'rejected');
      if (failed.length > 0) log.warn('Insights could not be read', failed);
      const results = answers.map((answer) => (answer.status === 'fulfilled' ? answer.value : undefined));
      const available = failed.length === 0;
      if (available || isFirst) this.setState({ subscriptions, results, available });
    } catch (error) {
      log.warn('UpdateInsightSubscriptions error', error);
    }
    if (current()) this.setState({ loading: false });
  }
}
