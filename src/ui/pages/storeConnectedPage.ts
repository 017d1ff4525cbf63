import type { Store } from '../../data/stores/store.ts';
import { getStore, type NamedStores, type StoreName } from '../../data/stores/storeRegistry.ts';
import { PromiseTrackingPage } from './promiseTrackingPage.ts';

type StateOf<N extends StoreName> = NamedStores[N]['state'];
type NewsOf<N extends StoreName> = Parameters<Parameters<NamedStores[N]['subscribe']>[0]>[0];

/** The change test for stores that tell of much else, such as every state of every device. */
export const ifChanged = <T extends object>(next: T, current: T): boolean =>
  Object.entries(next).some(([field, value]) => value !== current[field as keyof T]);

/** Base of screens and components that follow named stores. `connect` and `observe` belong into the constructor. */
export class StoreConnectedPage<P = {}, S = {}> extends PromiseTrackingPage<P, S> {
  /** What begins at mounting: a page that is made but never shown must not leave a listener behind. */
  readonly #subscriptions: (() => () => void)[] = [];
  #endings: (() => void)[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    this.#endings = this.#subscriptions.map((begin) => begin());
  }

  override componentWillUnmount(): void {
    for (const end of this.#endings) end();
    this.#endings = [];
    super.componentWillUnmount();
  }

  /**
   * Lays what the selector takes from the store over the page's state, now and at every change of the store that
   * passes the change test. A selector that returns nothing leaves the state alone.
   */
  connect<N extends StoreName>(
    name: N,
    select: (state: StateOf<N>) => Partial<S> | void,
    hasChanged: (next: any, current: any) => boolean = () => true,
  ): void {
    const store = getStore(name);
    let inForce: Partial<S> = select(store.state) ?? {};
    // Into the record itself: before mounting, a state change would be lost.
    Object.assign(this.state as object, inForce);

    const update = () => {
      const next = select(store.state);
      if (!next || !hasChanged(next, inForce)) return;
      inForce = next;
      this.setState(next as Pick<S, keyof S>);
    };
    this.#listen(store, update);
  }

  /** Calls back with what the store announces, which is the changed part of its state. */
  observe<N extends StoreName>(name: N, callback: (change: NewsOf<N>) => void): void {
    this.#listen(getStore(name), callback);
  }

  #listen<T extends object>(store: Store<T>, listener: (change: Partial<T>) => void): void {
    let seen = store.state;
    this.#subscriptions.push(() => {
      const end = store.subscribe(listener);
      if (store.state !== seen) listener(store.state);
      return () => {
        seen = store.state;
        end();
      };
    });
  }
}
