import { onDeInitialize } from '../../data/deInitialisation.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';

let kept: { path: string | undefined; entries: unknown } | undefined;

const currentPath = (): string | undefined =>
  NavigationHistoryCache.items[NavigationHistoryCache.currentIndex];

/**
 * A pause of the phone takes the page away and makes it anew. The new page finds here what was entered on the old one.
 * Whoever leaves the page by navigation gives it up. For one page at a time, as a field of it.
 */
export class EntriesOverPause<E> {
  readonly #path = currentPath();
  readonly before: E | undefined;

  constructor() {
    if (kept?.path === this.#path) this.before = kept?.entries as E | undefined;
    kept = undefined;
  }

  /** To be called when the page goes. */
  keep(entries: E): void {
    kept = currentPath() === this.#path ? { path: this.#path, entries } : undefined;
  }
}

onDeInitialize(() => (kept = undefined));
