import { LocalDatabase } from './localDatabase.ts';
import { memoryKeyStore } from './memoryKeyStore.ts';

/** The document behind a persistent container: the working copy changes at once, the document right behind it. */
export class StoredDocument<T> {
  readonly key: string;
  readonly secure: boolean;
  readonly partition: string | undefined;
  /** The last `load` found a stored content. */
  fromDb = false;
  readonly #accepts: (content: unknown) => boolean;
  #changes = 0;

  constructor(key: string, secure: boolean, accepts: (content: unknown) => boolean, partition?: string) {
    this.key = key;
    this.secure = secure;
    this.#accepts = accepts;
    this.partition = partition;
  }

  /** What was read is dropped when the working copy was changed or forgotten meanwhile: that is newer. */
  async load(): Promise<void> {
    const changes = this.#changes;
    const isCurrent = () => changes === this.#changes;
    const read = () => LocalDatabase.get(this.key, this.partition, isCurrent);
    let content = await read();
    if (!this.#accepts(content) && isCurrent()) content = await read();
    if (!isCurrent()) return;
    this.fromDb = this.#accepts(content);
    if (this.fromDb) memoryKeyStore.set(this.key, content);
  }

  /** Whether the document was written. */
  write(content: T): Promise<boolean> {
    this.#changes++;
    memoryKeyStore.set(this.key, content);
    return LocalDatabase.set(this.key, content, !this.secure, this.partition);
  }

  unload(): void {
    this.#changes++;
    this.fromDb = false;
    memoryKeyStore.remove(this.key);
  }

  /** Forgets the working copy at once, so that whatever is stored next is not taken for the old content. */
  remove(): Promise<void> {
    this.unload();
    return LocalDatabase.remove(this.key, this.partition);
  }
}
