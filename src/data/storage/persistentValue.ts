import { LocalDatabase } from './localDatabase.ts';
import { StoredDocument } from './storedDocument.ts';
import { VolatileValue } from './volatileValue.ts';

/** One value that is also kept in the signed-in account's database. */
export class PersistentValue<T> extends VolatileValue<T> {
  readonly #document: StoredDocument<T | undefined>;

  constructor(key: string, secure = true) {
    super(key);
    this.#document = new StoredDocument(key, secure, (content) => content !== undefined && content !== null);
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

  /** The stored value, or what `fetch` brings. */
  async loadDefault(fetch: () => Promise<T | null | undefined>): Promise<T | undefined> {
    if (this.fromDb) return this.get();
    const value = (await fetch()) ?? undefined;
    if (value !== undefined) void this.set(value);
    return value;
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
