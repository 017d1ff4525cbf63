import { staticConfig } from '../config/staticConfig.ts';
import { HashHistory, type HistoryListener, type HistoryLocation, normalisePath } from './hashHistory.ts';

const home = '/home';

/** Browsers keep no more, and ignore a step to an entry that is gone. */
const mostEntries = 50;

const startsWithSegments = (path: string, prefix: string): boolean => {
  const start = `/${prefix.toLowerCase()}`;
  const rest = path.toLowerCase();
  return rest.startsWith(start) && (rest.length === start.length || rest[start.length] === '/');
};

/**
 * The app's own navigation stack, kept in step with the hash history. A "silent" move changes the stack alone: the
 * history has moved already.
 */
export class NavigationHistory {
  items: string[] = [];
  currentIndex = 0;
  /** The last navigation made or followed here; a change of the history to this path is our own. */
  navigatingTo = '';
  readonly #history: HashHistory;

  constructor(history = new HashHistory()) {
    this.#history = history;
    // After a reload there is a way back, and a link may open its page before any screen has moved.
    this.items = history.wayHere();
    this.currentIndex = Math.max(0, this.items.length - 1);
    this.registerListener((location) => this.onRouteChange(location));
  }

  getHistoryObj(): HashHistory {
    return this.#history;
  }

  /** Else a page may not do anything as soon as it shows, such as saving: any web page can hold a link to it. */
  isAskedFor(): boolean {
    return this.#history.location.isAskedFor === true;
  }

  /** Returns the function that removes the listener. */
  registerListener(listener: HistoryListener): () => void {
    return this.#history.listen(listener);
  }

  onRouteChange(location: Partial<HistoryLocation> & { pathname: string }): void {
    const { pathname, search = '', action, steps = -1 } = location;
    const path = pathname + search;
    if (path === this.navigatingTo) return;
    if (action === 'PUSH') this.goTo(path, true);
    else if (action === 'REPLACE') this.goInto(path, true);
    else {
      // A page may have been visited twice.
      const reached = this.currentIndex + steps;
      const position = this.items[reached] === path ? reached : this.items.lastIndexOf(path);
      if (position < 0) this.goTo(path, true);
      else this.go(position - this.currentIndex, true);
    }
  }

  goTo(path: string, silent = false): void {
    const target = normalisePath(path);
    if (target !== this.items[this.currentIndex]) {
      this.navigatingTo = target;
      this.items = [...this.items.slice(0, this.currentIndex + 1), target].slice(-mostEntries);
      this.currentIndex = this.items.length - 1;
    }
    if (!silent) this.#history.push(target);
  }

  goThrough(paths: string[], silent = false): void {
    for (const path of paths) this.goTo(path, silent);
  }

  goInto(path: string, silent = false): void {
    const target = normalisePath(path);
    this.navigatingTo = target;
    this.items[this.currentIndex] = target;
    if (!silent) this.#history.replace(target);
  }

  goBack(silent = false): void {
    this.go(-1, silent);
  }

  goForward(silent = false): void {
    this.go(1, silent);
  }

  go(delta: number, silent = false): void {
    const target = this.items[this.currentIndex + delta];
    if (target === undefined) return;
    this.currentIndex += delta;
    this.navigatingTo = target;
    if (!silent) this.#history.go(delta);
  }

  goBackTo(path: string, silent = false): void {
    const position = this.#earlier().lastIndexOf(normalisePath(path));
    if (position < 0) this.goTo(path, silent);
    else this.go(position - this.currentIndex, silent);
  }

  getBackUrl(): string {
    return this.items[this.currentIndex - 1] || home;
  }

  /**
   * Leaves a page that shall not be found again by a step back. An earlier entry of the target is taken if there is one:
   * twice in a row in the history, it would make the back key seem dead.
   */
  giveWayTo(path: string): void {
    if (this.#earlier().includes(normalisePath(path))) this.goBackTo(path);
    else this.goInto(path);
  }

  /** The lists hold path prefixes without the leading "/". Only the allow list ends at whole segments. */
  getFilteredBackUrl(allowed: string[], denied?: string[] | null, fallback?: string): string {
    const earlier = this.#earlier();
    const wanted = earlier.findLast((path) => allowed.some((prefix) => startsWithSegments(path, prefix)));
    if (wanted !== undefined) return wanted;
    if (!denied?.length) return fallback ?? this.getBackUrl();
    const isDenied = (path: string) =>
      denied.some((prefix) => path.toLowerCase().startsWith(`/${prefix.toLowerCase()}`));
    return earlier.findLast((path) => !isDenied(path)) ?? fallback ?? home;
  }

  getBackUrlFrom(path: string, fallback?: string): string {
    const segment = normalisePath(path).split('/')[1]!.toLowerCase();
    const { backOnlyAllowedUrls, backBlackListedUrls } = staticConfig.navigationConfig;
    return this.getFilteredBackUrl(
      backOnlyAllowedUrls[segment] ?? [],
      backBlackListedUrls[segment] ?? [],
      fallback,
    );
  }

  /** Starts at the last entry of the list, which after a step back is not the current one. */
  wasNavigatedRecently(
    test: (path: string, stepsBack: number) => boolean,
    minimumLength?: number,
    stepLimit = this.items.length,
  ): string | undefined {
    if (minimumLength !== undefined && this.items.length <= minimumLength) return undefined;
    return this.items.toReversed().slice(0, stepLimit).find(test);
  }

  isLastPage(text: string): boolean {
    return this.items.at(-1)?.includes(text) ?? false;
  }

  /** The next page is the first one: from there a back press leaves the app. Open it by `goInto`. */
  clear(): void {
    this.items = [];
    this.currentIndex = 0;
    this.navigatingTo = '';
    this.#history.forgetEarlier();
  }

  #earlier(): string[] {
    return this.items.slice(0, this.currentIndex);
  }
}

/** The one that every screen moves through. */
export const NavigationHistoryCache = new NavigationHistory();
