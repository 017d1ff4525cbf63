import { deleteDB, type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { inTime } from './inTime.ts';

interface StoredRecord {
  _id: string;
  _rev?: string;
  secure: boolean;
  content: unknown;
}

interface DeletionMarker {
  _id: string;
  _rev: string;
  _deleted: true;
}

interface Schema extends DBSchema {
  documents: {
    key: string;
    value: StoredRecord & { _rev: string; sequence: number };
    indexes: { changes: number };
  };
}

/** The document was changed since its revision was read. */
export class ConflictError extends Error {}

/** Documents with revisions and a change feed in one database of the web view. Keeps the newest revision only. */
export class DocumentStore {
  readonly name: string;
  #connection: Promise<IDBPDatabase<Schema>> | undefined;
  /** An operation has run out of time and may still end. */
  #isHanging = false;

  constructor(name: string) {
    this.name = name;
  }

  get(id: string): Promise<StoredRecord | undefined> {
    return this.#run(async () => (await this.#begin('readonly')).store.get(id));
  }

  async revision(id: string): Promise<string | undefined> {
    return (await this.get(id))?._rev;
  }

  ids(): Promise<string[]> {
    return this.#run(async () => (await this.#begin('readonly')).store.getAllKeys());
  }

  /** Newest first. Deleted documents leave no trace in it. */
  changes(): Promise<{ id: string; revision: string }[]> {
    return this.#run(() => this.#readChanges());
  }

  async #readChanges(): Promise<{ id: string; revision: string }[]> {
    const feed: { id: string; revision: string }[] = [];
    const { store } = await this.#begin('readonly');
    let cursor = await store.index('changes').openCursor(null, 'prev');
    while (cursor) {
      feed.push({ id: cursor.value._id, revision: cursor.value._rev });
      cursor = await cursor.continue();
    }
    return feed;
  }

  /** Writes a document whose `_rev` is the stored one, or none for a new document. */
  put(document: StoredRecord): Promise<void> {
    return this.#run(() => this.#write(document));
  }

  async #write(document: StoredRecord): Promise<void> {
    const transaction = await this.#begin('readwrite');
    const { store } = transaction;
    const [current, newest] = await Promise.all([
      store.get(document._id),
      store.index('changes').openKeyCursor(null, 'prev'),
    ]);
    if (current?._rev !== document._rev) throw new ConflictError(`Conflict in the document ${document._id}`);
    const revision = String(Number(document._rev ?? 0) + 1);
    // When the database is full both fail, and neither failure may stay unhandled.
    await Promise.all([
      store.put({ ...document, _rev: revision, sequence: (newest?.key ?? 0) + 1 }),
      transaction.done,
    ]);
  }

  /** One bulk write. Leaves out documents that were changed since. */
  remove(markers: readonly DeletionMarker[]): Promise<void> {
    return this.#run(() => this.#delete(markers));
  }

  async #delete(markers: readonly DeletionMarker[]): Promise<void> {
    const transaction = await this.#begin('readwrite');
    const removals = markers.map(async ({ _id, _rev }) => {
      if ((await transaction.store.get(_id))?._rev === _rev) await transaction.store.delete(_id);
    });
    await Promise.all([...removals, transaction.done]);
  }

  /** Deletes the database itself, whose name may tell something, too. The next operation makes a new one. */
  async destroy(): Promise<void> {
    await inTime(deleteDB(this.name), 'local database');
  }

  /** While one operation hangs the others fail at once: each waiting anew would add up to minutes. */
  async #run<T>(operation: () => Promise<T>): Promise<T> {
    if (this.#isHanging) throw new Error('The local database still hangs');
    let hasEnded = false;
    const answer = operation().finally(() => {
      hasEnded = true;
      this.#isHanging = false;
    });
    try {
      return await inTime(answer, 'local database');
    } finally {
      this.#isHanging = !hasEnded;
    }
  }

  /** When the database breaks off, the request tells the caller. The transaction's own failure is ignored. */
  async #begin<M extends IDBTransactionMode>(mode: M) {
    const transaction = (await this.#open()).transaction('documents', mode);
    transaction.done.catch(() => {});
    return transaction;
  }

  /** The web view may close a database at any time; the next operation opens it again. */
  #open(): Promise<IDBPDatabase<Schema>> {
    if (this.#connection) return this.#connection;
    const opening = this.#openSound();
    // While it hangs, all operations wait for the same promise: one waiting after the other would add up to minutes.
    this.#connection = inTime(opening, 'local database');
    opening.then(
      () => (this.#connection = opening),
      () => this.#forget(),
    );
    return this.#connection;
  }

  readonly #forget = () => void (this.#connection = undefined);

  /** A database of a later version of the app, or one that was made only in part, gives way to a new one. */
  async #openSound(): Promise<IDBPDatabase<Schema>> {
    const found = await this.#connect().catch((error: unknown) => {
      if ((error as DOMException).name !== 'VersionError') throw error;
    });
    if (found?.objectStoreNames.contains('documents')) return found;
    found?.close();
    await deleteDB(this.name);
    return this.#connect();
  }

  #connect(): Promise<IDBPDatabase<Schema>> {
    return openDB<Schema>(this.name, 1, {
      upgrade(database) {
        database.createObjectStore('documents', { keyPath: '_id' }).createIndex('changes', 'sequence');
      },
      terminated: this.#forget,
      blocking: (_current, _blocked, event) => {
        this.#forget();
        (event.target as IDBDatabase).close();
      },
    });
  }
}
