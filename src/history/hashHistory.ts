export interface HistoryLocation {
  pathname: string;
  search: string;
  action: 'PUSH' | 'REPLACE' | 'POP';
  /** Of a "POP": how many entries the browser went, back if negative. Old web views don't tell. */
  steps?: number;
  /** The app has led here after a tap: no link from outside, no step back, no new start. */
  isAskedFor?: boolean;
}

export type HistoryListener = (location: HistoryLocation) => void;

type Change = (browser: History) => void;

/** Marks an entry that the app has made: one that a link from outside has opened has no state. */
const OWN = 'own';
/** Marks a second entry for the app's first place, see `#settle`. */
const SPARE = 'spare';

/** In milliseconds. On its way to another entry the browser needs a moment. */
const longestWay = 5000;

let isUnfinished = false;

/**
 * Missing on iPhones before iOS 26.2: they keep their way back, and cannot tell a step back from one forward. Some later
 * ones have it, but it stands still while the page moves on, which counts as missing.
 */
const navigationOfBrowser = (): Navigation | undefined =>
  isUnfinished ? undefined : globalThis.window?.navigation;

/** To be called after each change of the address. */
function checkNavigation(): void {
  const navigation = navigationOfBrowser();
  if (navigation && navigation.currentEntry?.url !== globalThis.window.location.href) isUnfinished = true;
}

const entries = (): NavigationHistoryEntry[] =>
  navigationOfBrowser()
    ?.entries()
    .filter(({ sameDocument }) => sameDocument) ?? [];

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
  /** Since the last link from outside. */
  hasUserTapped = false;
  readonly #listeners = new Set<HistoryListener>();
  /** Set while the browser moves to an entry, which takes a moment: the changes to make once it is there. */
  #way: { key: string; changes: Change[] } | undefined;
  /** What to do in place of a step back, such as to close a dialog. The last one is called. */
  readonly #holders: (() => void)[] = [];
  /** The entry of the place shown. */
  #entry = this.#browser?.currentEntry;
  /** The browser moves because the app has said so. */
  #isOwnMove = false;
  /** How the browser came to the entry shown. */
  #lastMove: string | undefined;

  constructor() {
    this.location = this.#read('POP');
    // Also fires when the address is changed from outside, such as by a plain link to "#/…".
    globalThis.window?.addEventListener('popstate', () => this.#onPop());
    this.#browser?.addEventListener('currententrychange', ({ navigationType }) => {
      this.#lastMove = navigationType ?? undefined;
    });
    const onTap = () => void (this.hasUserTapped = true);
    for (const tap of ['click', 'keydown']) globalThis.window?.addEventListener(tap, onTap, true);
    this.#settle();
  }

  get #browser(): Navigation | undefined {
    return navigationOfBrowser();
  }

  push(path: string): void {
    const target = normalisePath(path);
    // A second entry for the place shown would make the next back press seem dead.
    if (target !== this.#shownPath()) this.#change((browser) => browser.pushState(OWN, '', `#${target}`));
    this.#moveTo(this.#parse(target, 'PUSH'));
  }

  replace(path: string): void {
    const target = normalisePath(path);
    this.#change((browser) => browser.replaceState(OWN, '', `#${target}`));
    this.#moveTo(this.#parse(target, 'REPLACE'));
  }

  /** The browser moves in a later turn and reports a "POP" then. */
  go(delta: number): void {
    this.#change((browser) => {
      const target = (this.#browser?.currentEntry?.index ?? 0) + delta;
      this.#isOwnMove = this.#browser?.entries()[target] !== undefined;
      browser.go(delta);
    });
  }

  /** The places from the app's first one to the one shown. The browser knows them after a reload, too. */
  wayHere(): string[] {
    const shown = this.#browser?.currentEntry?.index ?? -1;
    return entries()
      .filter(({ index }) => index <= shown)
      .map(({ url }) => normalisePath(new URL(url!).hash.slice(1)))
      .filter((path, index, way) => path !== way[index - 1]);
  }

  /** Leaves nothing behind the place shown: a back press there leaves the app. */
  forgetEarlier(): void {
    if (this.#way) return void this.#way.changes.push(() => this.forgetEarlier());
    const [first] = entries();
    if (!first || first.key === this.#browser!.currentEntry?.key) return;
    const shown = `#${this.#shownPath()}`;
    this.#lead(first, (history) => history.replaceState(OWN, '', shown));
  }

  /**
   * Until the returned function is called, the phone's back key does this in place of leaving the page. What the app
   * does itself is not concerned.
   */
  holdBack(onBack: () => void): () => void {
    const holder = () => onBack();
    this.#holders.push(holder);
    const settleLater = () => queueMicrotask(() => this.#settle());
    settleLater();
    return () => {
      this.#holders.splice(this.#holders.indexOf(holder), 1);
      settleLater();
    };
  }

  #onPop(): void {
    const now = this.#browser?.currentEntry;
    if (this.#way) {
      if (now?.key !== this.#way.key) {
        // A link from outside in the meantime. The browser still goes to the entry: the link is followed from there.
        if (this.#lastMove !== 'push') return;
        this.hasUserTapped = false;
        this.push(normalisePath(globalThis.window.location.hash.slice(1)));
        return;
      }
      this.#endWay();
      this.#settle();
      return;
    }
    const isOwn = this.#isOwnMove;
    this.#isOwnMove = false;
    const holder = this.#holders.at(-1);
    if (holder && !isOwn && now && this.#entry && now.index < this.#entry.index) {
      this.#lead(this.#entry);
      holder();
      return;
    }
    const steps = now && this.#entry ? now.index - this.#entry.index : undefined;
    this.#entry = now;
    if (globalThis.window.history.state === null) this.hasUserTapped = false;
    // A link from outside opens a new entry, also for a place that has one: no step back.
    const place = this.#read(this.#lastMove === 'push' ? 'PUSH' : 'POP');
    this.#moveTo({ ...place, steps }, false);
    this.#settle();
  }

  /** From the app's first entry a step back leaves the app. While that is held back, a spare entry lies above it. */
  #settle(): void {
    const [first] = entries();
    if (!first || this.#way) return;
    const { state } = globalThis.window.history;
    const isFirst = first.key === this.#browser!.currentEntry?.key;
    if (this.#holders.length === 0) {
      if (state === SPARE && !isFirst) this.#lead(first);
    } else if (isFirst) {
      const shown = `#${this.#shownPath()}`;
      globalThis.window.history.pushState(SPARE, '', shown);
      if (this.#browser!.currentEntry?.key === first.key) {
        isUnfinished = true;
        // An entry like any other.
        globalThis.window.history.replaceState(OWN, '', shown);
      }
      this.#entry = this.#browser?.currentEntry;
    }
  }

  #lead({ key }: NavigationHistoryEntry, ...changes: Change[]): void {
    const way = { key, changes };
    this.#way = way;
    // The promise also fails if a change is made on arrival, when this way has ended already.
    const giveUp = () => this.#way === way && this.#endWay();
    this.#browser!.traverseTo(key).committed?.catch(giveUp);
    setTimeout(() => {
      if (this.#way !== way) return;
      isUnfinished = true;
      this.#endWay();
    }, longestWay);
  }

  #endWay(): void {
    const { changes = [] } = this.#way ?? {};
    this.#way = undefined;
    this.#entry = this.#browser?.currentEntry;
    changes.forEach((change) => this.#change(change));
  }

  #change(change: Change): void {
    const browser = globalThis.window?.history;
    const [first] = entries();
    if (browser?.state === SPARE && first && !this.#way) this.#lead(first);
    if (this.#way) return void this.#way.changes.push(change);
    if (!browser) return;
    change(browser);
    checkNavigation();
    this.#entry = this.#browser?.currentEntry;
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

  #moveTo(place: HistoryLocation, isAskedFor = this.hasUserTapped): void {
    const location = { ...place, isAskedFor };
    this.location = location;
    for (const listener of [...this.#listeners]) {
      if (this.#listeners.has(listener)) listener(location);
    }
  }
}
