import { memoryKeyStore } from './memoryKeyStore.ts';

/** One value in memory. */
export class VolatileValue<T> {
  readonly key: string;
  defaultValue: T | undefined;

  constructor(key: string) {
    this.key = key;
    memoryKeyStore.remove(key);
  }

  /** 0, false and "" read as the default too. */
  get(): T | undefined {
    return memoryKeyStore.get(this.key) || this.defaultValue;
  }

  set(value?: T): void {
    memoryKeyStore.set(this.key, value);
  }

  setDefault(value?: T): void {
    this.defaultValue = value;
  }

  clear(): void {
    memoryKeyStore.remove(this.key);
  }
}
