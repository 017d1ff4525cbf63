const values = new Map<string, any>();
const revisions = new Map<string, number>();

const written = (key: string) => void revisions.set(key, memoryKeyStore.revision(key) + 1);

/** The working copies of all containers and value holders, by their keys. */
export const memoryKeyStore = {
  get: (key: string): any => values.get(key),
  set(key: string, value: unknown): void {
    values.set(key, value);
    written(key);
  },
  remove(key: string): void {
    values.delete(key);
    written(key);
  },
  /** Rises with every write, so that an index over a working copy knows whether it is fresh. */
  revision: (key: string): number => revisions.get(key) ?? 0,
};
