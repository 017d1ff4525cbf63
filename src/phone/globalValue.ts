import { log } from '../log/log.ts';

/** One value in the web view's local storage, shared by all accounts. */
export class GlobalValue<T> {
  readonly key: string;
  value: T | undefined;

  constructor(key: string) {
    this.key = key;
    try {
      this.value = JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined;
    } catch (error) {
      log.warn(`The stored value ${key} cannot be read`, error);
    }
  }

  get(): T | undefined {
    return this.value;
  }

  /** 0, false and "" are values; without one the item is removed. */
  set(value?: T | null): void {
    this.value = value ?? undefined;
    try {
      if (this.value === undefined) localStorage.removeItem(this.key);
      else localStorage.setItem(this.key, JSON.stringify(value));
    } catch (error) {
      log.warn(`The value ${this.key} cannot be stored`, error);
    }
  }

  setDefault(value: T): void {
    if (this.value === undefined) this.set(value);
  }
}
