import { partition, pull } from 'es-toolkit';
import { Component } from 'react';
import { tellIfRefused } from '../../data/domain/tellIfRefused.ts';
import { unlessGone } from '../../data/transport/failureOf.ts';
import { cancelable, delay, interval, timeout, type Timer } from '../../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { TakeOverName } from '../../records/takeOver.ts';
import { isToRest } from './restingPage.tsx';

/** Navigation asked for during a render or in a constructor runs after it, also when the page is gone by then. */
const later = (operation: () => void): void => void setTimeout(operation, 0);

/**
 * Base of screens and components with asynchronous work: what was started through it ends with the page. While the page
 * only rests, its requests go on, and its timers end: it starts them again when it mounts.
 * A subclass that overrides a life-cycle hook calls the base's from its own.
 */
export class PromiseTrackingPage<P = {}, S = {}> extends Component<P, S> {
  promises: Timer<any>[] = [];
  mounted = false;
  /** This is not the first mounting: its requests still go on, and what the user has entered is there. */
  protected hasRested = false;
  #removed = false;
  /** Ends when the page comes back, or has gone for good. */
  #rest?: PromiseWithResolvers<void>;
  readonly #watches = new WeakSet<Timer<any>>();
  readonly #followed: (() => void)[] = [];

  constructor(props: P) {
    super(props);
    this.state = {} as Readonly<S>;
  }

  override UNSAFE_componentWillMount(): void {
    this.mounted = true;
  }

  override componentDidMount(): void {
    // React passes over the hook above in a class with `getDerivedStateFromProps`.
    this.mounted = true;
    this.#rest?.resolve();
    this.#look();
  }

  override componentDidUpdate(_props?: Readonly<P>, _state?: Readonly<S>): void {
    this.#look();
  }

  override componentWillUnmount(): void {
    const end = () => {
      this.mounted = false;
      this.#removed = true;
      this.#rest?.resolve();
      this.cancelAll();
    };
    this.hasRested = isToRest(this, end);
    if (!this.hasRested) return end();
    this.#rest = Promise.withResolvers();
    this.#endTimers();
  }

  #endTimers(): void {
    const isWatched = (handle: Timer<any>) => this.#watches.has(handle);
    const [requests, timers] = partition(this.promises, isWatched);
    for (const timer of timers) timer.cancel();
    this.promises = requests;
  }

  #look(): void {
    for (const look of this.#followed) look();
  }

  /**
   * For the constructor. Calls back when the page is first shown, and whenever the value differs from what was seen last,
   * also if it has changed during a rest: then only the mount hook runs.
   */
  follow<T>(read: () => T, onChange: (value: T, before: T | undefined) => void): void {
    let seen: { value: T } | undefined;
    this.#followed.push(() => {
      const before = seen;
      seen = { value: read() };
      if (!before || !Object.is(before.value, seen.value)) onChange(seen.value, before?.value);
    });
  }

  goBack(): void {
    later(() => NavigationHistoryCache.goBack());
  }

  goForward(): void {
    later(() => NavigationHistoryCache.goForward());
  }

  goInto(path: string): void {
    later(() => NavigationHistoryCache.goInto(path));
  }

  goTo(path: string): void {
    later(() => NavigationHistoryCache.goTo(path));
  }

  goThrough(paths: string[]): void {
    later(() => NavigationHistoryCache.goThrough(paths));
  }

  goBackTo(path: string): void {
    later(() => NavigationHistoryCache.goBackTo(path));
  }

  getBackUrl(path?: string): string {
    return path ? NavigationHistoryCache.getBackUrlFrom(path) : NavigationHistoryCache.getBackUrl();
  }

  getFilteredBackUrl(allowed: string[], barred?: string[]): string {
    return NavigationHistoryCache.getFilteredBackUrl(allowed, barred);
  }

  wasNavigatedRecently(
    test: (path: string, stepsBack: number) => boolean,
    minimumLength?: number,
    stepLimit?: number,
  ): string | undefined {
    return NavigationHistoryCache.wasNavigatedRecently(test, minimumLength, stepLimit);
  }

  include<H extends Timer<any>>(handle: H): H {
    this.promises.push(handle);
    return handle;
  }

  watch<T>(promise: Promise<T>): Promise<T> {
    const handle = this.include(cancelable(promise));
    this.#watches.add(handle);
    // A page may stay for days, and a handle holds its answer.
    const forget = () => void pull(this.promises, [handle]);
    handle.promise.then(forget, forget);
    return handle.promise;
  }

  /** As `watch`, but once the page has gone nothing comes back, not even a failure: what follows is about the page alone. */
  whileHere<T>(work: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      this.watch(work).then(resolve, (error) => {
        if (!error?.canceled) reject(error);
      });
    });
  }

  /** Whoever has left while it was under way believes that it is done: if it fails, a notice tells what the page can't. */
  protected tellIfLeft(work: Promise<unknown>, notice: TakeOverName = 'ChangeNotMade'): void {
    const unlessShown = async (error: unknown) => {
      // What comes with the failure, such as the notice of a unit that is offline, only then takes the page's place.
      await delay(0).promise;
      await this.#rest?.promise;
      if (this.#removed) throw error;
    };
    void tellIfRefused(work.catch(unlessShown), notice);
  }

  /** Shows that the work is under way, and when it has failed. Tells whether to lead on; if the page has gone, it never does. */
  protected async attempt(
    this: PromiseTrackingPage<any, { pending: boolean; hasFailed: boolean }>,
    work: () => Promise<unknown>,
    failure: string,
  ): Promise<boolean> {
    this.setState({ pending: true, hasFailed: false });
    try {
      const working = work();
      // What somebody has removed meanwhile needs no change.
      this.tellIfLeft(working.catch(unlessGone));
      await this.whileHere(working);
      return true;
    } catch (error) {
      log.warn(failure, error);
      this.setState({ pending: false, hasFailed: true });
      return false;
    }
  }

  /** A write and the events that confirm it: resolves with the events once all of it has happened. */
  watchWithHandlers<T>(request: Promise<unknown>, confirmation: Promise<T>): Promise<T>;
  watchWithHandlers<T>(request: Promise<unknown>, confirmations: Promise<T>[]): Promise<T[]>;
  watchWithHandlers(
    request: Promise<unknown>,
    armed: Promise<unknown> | Promise<unknown>[],
  ): Promise<unknown> {
    // When the request fails, the confirmations fail later, unheard.
    for (const wait of [armed].flat()) wait.catch(() => {});
    return this.watch(request.then(() => (Array.isArray(armed) ? Promise.all(armed) : armed)));
  }

  defer(callback: () => void, delay: number): Timer<any> {
    return this.include(timeout(callback, delay));
  }

  repeat(callback: () => void, period: number): Timer<any> {
    const handle = this.include(interval(callback, period));
    // Started by a late callback, it would never end.
    if (this.#removed) handle.cancel();
    return handle;
  }

  /** Resolves when all that is watched now has settled; never rejects. */
  async whenAll(): Promise<void> {
    await Promise.allSettled(
      this.promises.filter((handle) => this.#watches.has(handle)).map((handle) => handle.promise),
    );
  }

  setStateIfMounted(change: Partial<S>): void {
    if (this.mounted) this.setState(change as Pick<S, keyof S>);
  }

  cancelAll(): void {
    for (const handle of this.promises) handle.cancel();
    this.promises = [];
  }

  componentIsMounted(): boolean {
    return this.mounted;
  }
}
