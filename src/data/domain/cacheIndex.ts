import { memoryKeyStore } from '../storage/memoryKeyStore.ts';

interface CachedList<T> {
  readonly key: string;
  all(): readonly T[];
}
interface CachedMap<T> {
  readonly key: string;
  getAll(): readonly T[];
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
  let revision: number | undefined;
  let index = new Map<string, T[]>();

  const rebuild = () => {
    index = new Map();
    for (const record of 'all' in collection ? collection.all() : collection.getAll()) {
      const keys = keysOf(record) ?? none;
      for (const key of typeof keys === 'string' ? [keys] : keys) {
        const records = index.get(key);
        if (records) records.push(record);
        else index.set(key, [record]);
      }
    }
  };

  return (key) => {
    const current = memoryKeyStore.revision(collection.key);
    if (revision !== current) {
      rebuild();
      revision = current;
    }
    return index.get(key) ?? none;
  };
}
