import { log } from '../../log/log.ts';
import type { Store } from './store.ts';

/** Filled in by the table in `shell/storeRegistration.ts`, which knows every store. */
export interface NamedStores {}

export type StoreName = keyof NamedStores & string;

const stores = new Map<string, Store<any>>();

export function registerStore<N extends StoreName>(name: N, store: NamedStores[N] & Store<any>): void {
  stores.set(name, store);
}

/** Nothing for a name that is not registered. */
export function getStore<N extends StoreName>(name: N): NamedStores[N] {
  const store = stores.get(name);
  if (!store) log.error(`There is no store named ${name}`);
  return store as NamedStores[N];
}

/** For code that may run before the stores are made. */
export function hasStore(name: string): boolean {
  return stores.has(name);
}

export function resetStores(): void {
  for (const [name, store] of stores) {
    try {
      store.reset();
    } catch (error) {
      log.error(`The store ${name} could not be reset`, error);
    }
  }
}
