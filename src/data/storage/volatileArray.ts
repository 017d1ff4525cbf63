import { memoryKeyStore } from './memoryKeyStore.ts';

export type Predicate<T> = (record: T) => unknown;

/** An ordered list of records in memory. Readers hand out the stored records themselves, not copies. */
export class VolatileArray<T> {
  readonly key: string;
  /** 0: no limit. */
  readonly maxLength: number;
  #change: ((list: T[]) => T[]) | undefined;

  constructor(key: string, maxLength = 0) {
    this.key = key;
    this.maxLength = maxLength;
    memoryKeyStore.set(key, []);
  }

  /** Rises with every write. */
  get revision(): number {
    return memoryKeyStore.revision(this.key);
  }

  length(): number {
    return this.all().length;
  }

  all(): T[] {
    const change = this.#change;
    if (change) {
      this.#change = undefined;
      this.set(change(this.all()));
    }
    return memoryKeyStore.get(this.key) ?? [];
  }

  at(position: number): T | undefined {
    return this.all()[position];
  }

  first(predicate: Predicate<T>): T | undefined {
    return this.all().find(predicate);
  }

  last(predicate: Predicate<T>): T | undefined {
    return this.all().findLast(predicate);
  }

  filter(predicate: Predicate<T>): T[] {
    return this.all().filter(predicate);
  }

  map<R>(convert: (record: T, position: number) => R): R[] {
    return this.all().map((record, position) => convert(record, position));
  }

  each(visit: (record: T, position: number) => unknown): void {
    this.all().forEach((record, position) => visit(record, position));
  }

  /** Every other writer ends here. */
  set(list?: T[] | null): void {
    this.#change = undefined;
    memoryKeyStore.set(this.key, list ?? []);
  }

  /** For a change that takes long: it is made when the list is next read. */
  changeLater(change: (list: T[]) => T[]): void {
    this.#change = change;
  }

  push(record: T): void {
    const list = this.prepareForInsert(1);
    list.push(record);
    this.set(list);
  }

  insert(position: number, record: T): void {
    const list = this.prepareForInsert(1);
    list.splice(position, 0, record);
    this.set(list);
  }

  /** Keeps all the new records, even when they alone exceed the limit. */
  pushAll(records: readonly T[]): void {
    const list = this.prepareForInsert(records.length);
    for (const record of records) list.push(record);
    this.set(list);
  }

  /** Replaces the last record that matches. */
  replaceOrPush(record: T, predicate: Predicate<T>): void {
    const list = this.all();
    const position = list.findLastIndex(predicate);
    if (position >= 0) list[position] = record;
    else {
      list.push(record);
      if (this.maxLength && list.length > this.maxLength) list.shift();
    }
    this.set(list);
  }

  removeAll(predicate: Predicate<T>): void {
    this.set(this.all().filter((record) => !predicate(record)));
  }

  clear(): void {
    this.#change = undefined;
    memoryKeyStore.remove(this.key);
  }

  /** The list to append `count` records to, without the oldest ones that the limit leaves no room for. */
  prepareForInsert(count: number): T[] {
    const list = this.all();
    if (!this.maxLength || list.length + count <= this.maxLength) return list;
    const kept = Math.max(this.maxLength - count, 0);
    return list.slice(list.length - Math.min(kept, list.length));
  }
}
