import { log } from '../../log/log.ts';
import { GlobalValue } from '../../phone/globalValue.ts';
import { growingWait } from '../transport/promiseUtils.ts';
import { memoryKeyStore } from './memoryKeyStore.ts';
import { secureKeyStore } from './secureKeyStore.ts';
import { VolatileValue } from './volatileValue.ts';

export interface Transform<T> {
  to(value: T): string;
  from(stored: string): T;
}

/** One value that is also kept in the phone's secure key store. */
export class CryptoValue<T> extends VolatileValue<T> {
  readonly transform: Transform<T>;
  #changes = 0;
  #storing: Promise<void> | undefined;
  /** Set from `clear` until the key store has removed the value. If the app ends before, the next start removes it. */
  readonly #cleared: GlobalValue<boolean>;

  constructor(key: string, transform: Transform<T>) {
    super(key);
    this.transform = transform;
    this.#cleared = new GlobalValue(`brivola.cleared.${key}`);
  }

  /** An unreadable text counts as no value. A value set or cleared meanwhile stays. */
  async load(): Promise<void> {
    if (this.#cleared.get()) return this.clear();
    const changes = this.#changes;
    const stored = await secureKeyStore.get(this.key);
    if (changes !== this.#changes) return;
    let value: T | undefined;
    try {
      if (stored !== undefined) value = this.transform.from(stored);
    } catch {
      // Not the error itself: it quotes the text, which is a secret.
      log.warn(`The secure value ${this.key} cannot be read`);
    }
    memoryKeyStore.set(this.key, value);
  }

  override get(): T | undefined {
    return memoryKeyStore.get(this.key);
  }

  override set(value: T): void {
    this.#changes++;
    super.set(value);
    const text = this.transform.to(value);
    this.#store(() => secureKeyStore.set(this.key, text));
  }

  /** Reads the value once. */
  pop(): T | undefined {
    const value = this.get();
    this.clear();
    return value;
  }

  override clear(): void {
    this.#changes++;
    super.clear();
    this.#cleared.set(true);
    this.#store(() => secureKeyStore.remove(this.key));
  }

  /**
   * One change after the other: a slow one would bring back what was replaced or removed since. The newest is repeated until
   * it succeeds: a phone that is being locked refuses it, and a renewed token has used up the stored one.
   */
  #store(change: () => Promise<void>, failures = 0): void {
    const changes = this.#changes;
    const isNewest = () => changes === this.#changes;
    const storing = (this.#storing?.then(change) ?? change())
      .then(() => {
        if (isNewest()) this.#cleared.set();
      })
      .catch((error: unknown) => {
        log.error(`The secure value ${this.key} cannot be stored`, error);
        const repeat = () => isNewest() && this.#store(change, failures + 1);
        setTimeout(repeat, growingWait(failures));
      })
      .then(() => {
        if (this.#storing === storing) this.#storing = undefined;
      });
    this.#storing = storing;
  }
}
