export interface HistoryLocation {
  pathname: string;
  search: string;
  action: 'PUSH' | 'REPLACE' | 'POP';
}

export type HistoryListener = (location: HistoryLocation) => void;

/** The path as the browser writes it behind the "#", so that both sides of a comparison look alike. */
export function normalisePath(path: string): string {
  const address = new URL('app:/');
  address.hash = path;
  const written = address.hash.slice(1);
  return written.startsWith('/') ? written : `/${written}`;
}

/**
 * The app's places, kept behind the "#" of the page's address. Listeners are called inside `push` and `replace`, in
 * the order in which they were added, before any screen is redrawn.
 */
export class HashHistory {
  location: HistoryLocation;
  readonly #listeners = new Set<HistoryListener>();
  /** What to change once the browser is back at the app's first entry. Only on the way there. */
  #waiting: ((browser: History) => void)[] | undefined;

  constructor() {
    this.location = this.#read('POP');
    // Also fires when the address is changed from outside, such as by a plain link to "#/…".
    globalThis.window?.addEventListener('popstate', () => {
      if (this.#waiting) this.#endReturn();
      else this.#moveTo(this.#read('POP'));
    });
  }

  push(path: string): void {
    const target = normalisePath(path);
    // A second entry for the place shown would make the next back press seem dead.
    if (target !== this.#shownPath()) this.#change((browser) => browser.pushState(null, '', `#${target}`));
    this.#moveTo(this.#parse(target, 'PUSH'));
  }

  replace(path: string): void {
    const target = normalisePath(path);
    this.#change((browser) => browser.replaceState(null, '', `#${target}`));
    this.#moveTo(this.#parse(target, 'REPLACE'));
  }

  /** The browser moves in a later turn and reports a "POP" then. */
  go(delta: number): void {
    this.#change((browser) => browser.go(delta));
  }

  /** The places from the app's first one to the one shown. The browser knows them after a reload, too. */
  wayHere(): string[] {
    const browser = globalThis.window?.navigation;
    const shown = browser?.currentEntry?.index ?? -1;
    return (browser?.entries() ?? [])
      .filter(({ index, sameDocument }) => sameDocument && index <= shown)
      .map(({ url }) => normalisePath(new URL(url!).hash.slice(1)));
  }

  /** Leaves nothing behind the place shown: a back press there leaves the app. */
  forgetEarlier(): void {
    // Old web views lack it, and keep their way back.
    const browser = globalThis.window?.navigation;
    if (!browser || this.#waiting) return;
    const first = browser.entries().find(({ sameDocument }) => sameDocument);
    if (!first || first.key === browser.currentEntry?.key) return;
    const shown = `#${this.#shownPath()}`;
    this.#waiting = [(history) => history.replaceState(null, '', shown)];
    browser.traverseTo(first.key).committed?.catch(() => this.#endReturn());
  }

  #endReturn(): void {
    const changes = this.#waiting ?? [];
    this.#waiting = undefined;
    changes.forEach((change) => this.#change(change));
  }

  #change(change: (browser: History) => void): void {
    if (this.#waiting) this.#waiting.push(change);
    else if (globalThis.window) change(window.history);
  }

  /** Returns the function that removes the listener. */
  listen(listener: HistoryListener): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  #shownPath(): string {
    return this.location.pathname + this.location.search;
  }

  #read(action: HistoryLocation['action']): HistoryLocation {
    return this.#parse(normalisePath(globalThis.window?.location.hash.slice(1) ?? ''), action);
  }

  #parse(path: string, action: HistoryLocation['action']): HistoryLocation {
    const query = path.indexOf('?');
    return query < 0
      ? { pathname: path, search: '', action }
      : { pathname: path.slice(0, query), search: path.slice(query), action };
  }

  #moveTo(location: HistoryLocation): void {
    this.location = location;
    for (const listener of [...this.#listeners]) {
      if (this.#listeners.has(listener)) listener(location);
    }
  }
}
