import { memoryKeyStore } from '../storage/memoryKeyStore.ts';

interface CachedList<T> {
  readonly key: string;
  all(): readonly T[];
}
interface CachedMap<T> {
  readonly key: string;
  getAll(): readonly T[];
}

interface Found<T> {
  key: string;
  records: readonly T[];
}

const none: readonly never[] = [];

/**
 * Finds the records of a cached collection by another key than its own, in the collection's order, without
 * walking it each time: the index is made anew on the first look-up after a write. What `keysOf` reads must
 * not be changed in a stored record without writing the collection.
 */
export function indexBy<T>(
  collection: CachedList<T> | CachedMap<T>,
  keysOf: (record: T) => string | readonly string[] | undefined,
): (key: string) => readonly T[] {
  const build = () => {
    const index = new Map<string, T[]>();
    for (const record of 'all' in collection ? collection.all() : collection.getAll()) {
      const keys = keysOf(record) ?? none;
      for (const key of typeof keys === 'string' ? [keys] : keys) {
        const records = index.get(key);
        if (records) records.push(record);
        else index.set(key, [record]);
      }
    }
    return index;
  };
  /** By the collection's working copy: when a sign-out drops that, its index goes, too. */
  const made = new WeakMap<object, { revision: number; index: Map<string, T[]>; last?: Found<T> }>();

  return (key) => {
    const copy = memoryKeyStore.get(collection.key);
    if (!copy) return none;
    const revision = memoryKeyStore.revision(collection.key);
    let found = made.get(copy);
    if (found?.revision !== revision) {
      found = { revision, index: build() };
      made.set(copy, found);
    }
    // All listeners of one event ask for the same key.
    if (found.last?.key !== key) found.last = { key, records: found.index.get(key) ?? none };
    return found.last.records;
  };
}
