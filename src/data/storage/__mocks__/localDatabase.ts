/*
 * Replaces the database by one map with keys of the form partition/id, where a missing partition
 * means the open account. Opening an account reloads the containers registered before. Content is
 * cloned on the way in and out, so changing an object afterwards leaves the stored one as it was.
 */
import type { LocalDatabase as Real } from '../localDatabase.ts';

const documents = new Map<string, unknown>();
const containers = new Set<{ load(): Promise<void> }>();
let account = '';
const place = (id: string, partition = account) => `${partition}/${id}`;

/** The local documents in memory, for tests in Node, which has no IndexedDB: `vi.mock('…/localDatabase.ts')`. */
export const LocalDatabase: Partial<typeof Real> = {
  get account() {
    return account;
  },
  async open(name) {
    account = name;
    await Promise.all([...containers].map((container) => container.load()));
  },
  close: () => void (account = ''),
  consider: (container) => void containers.add(container),
  get: async (id, partition) => structuredClone(documents.get(place(id, partition))),
  set: async (id, content, _clear, partition) =>
    Boolean(documents.set(place(id, partition), structuredClone(content))),
  holdWrites: () => () => {},
  async clear(partition = account) {
    // The slash ends the prefix: clearing `ann` removes `ann/x` but leaves `anna/x`.
    for (const id of documents.keys()) if (id.startsWith(place('', partition))) documents.delete(id);
    return { ok: true };
  },
  async destroy(partition) {
    await LocalDatabase.clear!(partition);
  },
  remove: async (id, partition) => void documents.delete(place(id, partition)),
};
