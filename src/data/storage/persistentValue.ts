/*
 * Lets a single value in memory outlast the app by passing loading, writing and removal to a
 * `StoredDocument`.
 */
import { LocalDatabase } from './localDatabase.ts';
import { StoredDocument } from './storedDocument.ts';
import { VolatileValue } from './volatileValue.ts';

/** One value that is also kept in the signed-in account's database. */
export class PersistentValue<T> extends VolatileValue<T> {
  readonly #document: StoredDocument<T | undefined>;

  constructor(key: string, secure = true) {
    super(key);
    // Only null and undefined are refused as content, so a stored `false`, 0 or empty text is
    // still a value.
    this.#document = new StoredDocument(key, secure, (content) => content !== undefined && content !== null);
    // Makes each later `LocalDatabase.open` load this value.
    LocalDatabase.consider(this);
  }

  get secure(): boolean {
    return this.#document.secure;
  }

  get fromDb(): boolean {
    return this.#document.fromDb;
  }

  load(): Promise<void> {
    return this.#document.load();
  }

  override set(value?: T): Promise<boolean> {
    return this.#document.write(value);
  }

  /** Forgets the working copy; the document stays. */
  unload(): void {
    this.#document.unload();
  }

  override clear(): Promise<void> {
    return this.#document.remove();
  }
}
