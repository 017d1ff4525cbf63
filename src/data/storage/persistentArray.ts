import { LocalDatabase } from './localDatabase.ts';
import { StoredDocument } from './storedDocument.ts';
import { VolatileArray } from './volatileArray.ts';

/** A list that is also kept in the signed-in account's database, or in that of the partition `name`. */
export class PersistentArray<T> extends VolatileArray<T> {
  readonly #document: StoredDocument<T[]>;

  constructor(key: string, secure = true, name?: string) {
    super(key);
    this.#document = new StoredDocument(key, secure, Array.isArray, name);
    LocalDatabase.consider(this);
  }

  get secure(): boolean {
    return this.#document.secure;
  }

  get name(): string | undefined {
    return this.#document.partition;
  }

  get fromDb(): boolean {
    return this.#document.fromDb;
  }

  load(): Promise<void> {
    return this.#document.load();
  }

  override set(list?: T[] | null): Promise<boolean> {
    return this.#document.write(list ?? []);
  }

  /** Forgets the working copy; the document stays. */
  unload(): void {
    this.#document.unload();
  }

  override clear(): Promise<void> {
    return this.#document.remove();
  }
}
