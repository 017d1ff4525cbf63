import { entityCache, type UsageCounters } from '../storage/entityCache.ts';
import { usageMetricsActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { checkAppRating } from './appRating.ts';

interface UsageMetricsState {
  /** The minute timer, while counting. */
  interval: ReturnType<typeof setInterval> | undefined;
  usage: UsageCounters;
}

const minute = 60_000;

/** Counts minutes of use and the trouble met in them. Not registered by name: it outlives a sign-out. */
export class UsageMetricsStore extends Store<UsageMetricsState> {
  constructor() {
    const stored = () => entityCache.usage.get() ?? { time: 0, errors: 0, warnings: 0, exceptions: 0 };
    super(() => ({ interval: undefined, usage: { ...stored() } }), usageMetricsActions);
  }

  onEnable(): void {
    if (this.state.interval) return;
    // Nobody is asked for a rating yet. Whoever builds the question shows it here, and raises `later` for "not now".
    if (checkAppRating(entityCache.appRating.get(), this.state.usage)) {
      entityCache.appRating.set({ lastShown: new Date().toISOString() });
    }
    this.setState({ interval: setInterval(() => this.#countMinute(), minute) });
  }

  onDisable(): void {
    clearInterval(this.state.interval);
    this.setState({ interval: undefined });
  }

  onLater(): void {
    entityCache.appRating.set({});
  }

  onRecordError(): void {
    this.#record('errors');
  }

  onRecordWarning(): void {
    this.#record('warnings');
  }

  onRecordException(): void {
    this.#record('exceptions');
  }

  /** Stored and published with the next minute. */
  #record(kind: keyof UsageCounters): void {
    if (this.state.interval) this.state.usage[kind]++;
  }

  #countMinute(): void {
    this.#record('time');
    const usage = { ...this.state.usage };
    entityCache.usage.set(usage);
    this.setState({ usage });
  }
}

export const usageMetricsStore = new UsageMetricsStore();
