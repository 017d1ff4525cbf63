/*
 * Keeps a map in memory and its document in step by handing loading, writing and removal to one
 * `StoredDocument`.
 */
import { isPlainObject } from 'es-toolkit';
import { LocalDatabase } from './localDatabase.ts';
import { StoredDocument } from './storedDocument.ts';
import { type Block, VolatileBlock } from './volatileBlock.ts';

/** A map that is also kept in the signed-in account's database. */
export class PersistentBlock<T> extends VolatileBlock<T> {
  readonly #document: StoredDocument<Block<T>>;

  constructor(key: string, secure = true) {
    super(key);
    this.#document = new StoredDocument(key, secure, isPlainObject);
    // From now on `LocalDatabase.open` loads this block, and the registry holds on to it until
    // `ignore`.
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

  override set(map?: Block<T> | null): Promise<boolean> {
    // Null or undefined is written as an empty map; removing the document is left to `clear`.
    return this.#document.write(map ?? {});
  }

  override undefine(id: string): Promise<void> {
    return super.undefine(id) as Promise<void>;
  }

  /** Forgets the working copy; the document stays. */
  unload(): void {
    this.#document.unload();
  }

  override clear(): Promise<void> {
    return this.#document.remove();
  }
}
