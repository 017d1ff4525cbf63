import { log } from '../../log/log.ts';
import { type ActionSet, listenTo } from './actionSet.ts';

type StoreListener<S> = (change: Partial<S>) => void;

/**
 * The shared state of one subject. Handles action x of its sets in the method "on" + X, and changes its state
 * only by `setState`. Handlers are methods, not fields: a subclass, a plug-in's too, can override them.
 */
export class Store<S extends object> {
  state: Readonly<S>;
  readonly #initial: () => S;
  readonly #listeners = new Set<StoreListener<S>>();
  #resets = 0;

  constructor(initial: () => S, ...sets: ActionSet[]) {
    this.#initial = initial;
    this.state = initial();
    listenTo(this, ...sets);
  }

  /** Notifies even when nothing changed, and hands over the changed part only. */
  setState(change: Partial<S>): void {
    this.state = { ...this.state, ...change };
    this.notify(change);
  }

  /** A few stores announce events instead of changes of their state. */
  protected notify(change: Partial<S>): void {
    for (const listener of [...this.#listeners]) {
      if (!this.#listeners.has(listener)) continue;
      try {
        listener(change);
      } catch (error) {
        log.error('A store listener failed', error);
      }
    }
  }

  /** Returns the function that ends the subscription. */
  subscribe(listener: StoreListener<S>): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  reset(): void {
    this.#resets += 1;
    this.setState(this.#initial());
  }

  /** For answers under way: the test fails once the store was reset, when another account may be signed in. */
  protected untilReset(): () => boolean {
    const resets = this.#resets;
    return () => resets === this.#resets;
  }
}
