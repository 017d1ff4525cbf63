import { cloneDeep } from 'es-toolkit';
import { memoryKeyStore } from './memoryKeyStore.ts';
import type { Predicate } from './volatileArray.ts';

export type Block<T> = Record<string, T>;

/** A map from id to record in memory. Readers hand out the stored records themselves; only `withOut` copies. */
export class VolatileBlock<T> {
  readonly key: string;

  constructor(key: string) {
    this.key = key;
    memoryKeyStore.set(key, {});
  }

  /** Rises with every write. */
  get revision(): number {
    return memoryKeyStore.revision(this.key);
  }

  value(): Block<T> {
    return memoryKeyStore.get(this.key) ?? {};
  }

  keys(): string[] {
    return Object.keys(this.value());
  }

  getAll(): T[] {
    return Object.values(this.value());
  }

  get(id: string): T | undefined {
    const map = this.value();
    return Object.hasOwn(map, id) ? map[id] : undefined;
  }

  has(id: string): boolean {
    return this.get(id) !== undefined;
  }

  first(predicate: Predicate<T>): T | undefined {
    return this.getAll().find(predicate);
  }

  last(predicate: Predicate<T>): T | undefined {
    return this.getAll().findLast(predicate);
  }

  filter(predicate: Predicate<T>): T[] {
    return this.getAll().filter(predicate);
  }

  /** A copy without the matching records; the container stays as it is. */
  withOut(predicate: Predicate<T>): Block<T> {
    return cloneDeep(without(this.value(), predicate));
  }

  /** Every other writer ends here. */
  set(map?: Block<T> | null): void {
    memoryKeyStore.set(this.key, map ?? {});
  }

  /** Of records with the same id the last one stays. */
  setWith(list: readonly T[] | null | undefined, keyOf: (record: T) => string): void {
    const records = Array.isArray(list) ? (list as readonly T[]) : [];
    this.set(Object.fromEntries(records.map((record) => [keyOf(record), record])));
  }

  define(id: string, record: T): void {
    const map = this.value();
    map[id] = record;
    this.set(map);
  }

  undefine(id: string): void | Promise<void> {
    const map = this.value();
    delete map[id];
    return this.set(map);
  }

  removeAll(predicate: Predicate<T>): void {
    this.set(without(this.value(), predicate));
  }

  clear(): void {
    memoryKeyStore.remove(this.key);
  }
}

function without<T>(map: Block<T>, predicate: Predicate<T>): Block<T> {
  return Object.fromEntries(Object.entries(map).filter(([, record]) => !predicate(record)));
}
