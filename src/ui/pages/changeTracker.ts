import { cloneDeep, isEqual, pickBy } from 'es-toolkit';
import { onDeInitialize } from '../../data/stores/cleanUps.ts';

type Fields = Record<string, any>;

const trackers = new Set<WeakRef<ChangeTracker>>();

/** A form's saved and edited values. It outlives its page, so that edits survive a side step. */
export class ChangeTracker<F extends Fields = Fields> {
  /** The record given at creation itself. */
  defaultValue: F;
  currentValue: F;
  readonly #first: F;
  #claimedBy: unknown;
  /** Another one each time the form begins anew. */
  #round = {};

  constructor(values: F) {
    this.#first = cloneDeep(values);
    this.defaultValue = values;
    this.currentValue = { ...values };
    trackers.add(new WeakRef<ChangeTracker>(this as unknown as ChangeTracker));
  }

  get hasChanges(): boolean {
    return Object.keys(this.currentValue).some((field) => this.isChanged(field));
  }

  /** The values as they are stored. Those that are edited here stay edited. */
  setStored(values: Partial<F>): void {
    for (const field of Object.keys(values) as (keyof F)[]) {
      if (!this.isChanged(field)) this.currentValue[field] = values[field]!;
      this.defaultValue[field] = values[field]!;
    }
  }

  getDefault<K extends keyof F>(field: K): F[K] {
    return this.defaultValue[field];
  }

  getCurrent<K extends keyof F>(field: K): F[K] {
    return this.currentValue[field];
  }

  isChanged(field: keyof F): boolean {
    return !isEqual(this.currentValue[field], this.defaultValue[field]);
  }

  toggle(field: keyof F): void {
    this.setChange(field, !this.currentValue[field] as F[keyof F]);
  }

  setChange<K extends keyof F>(field: K, value: F[K]): void {
    this.currentValue[field] = value;
  }

  appendChange(field: keyof F, member: string, value: unknown): void {
    this.setChange(field, { ...this.currentValue[field], [member]: value } as F[keyof F]);
  }

  /** Returns the value that was current before. */
  reset<K extends keyof F>(field: K): F[K] {
    const edited = this.currentValue[field];
    this.currentValue[field] = this.defaultValue[field];
    return edited;
  }

  resetAll(): void {
    this.#round = {};
    for (const field of Object.keys(this.currentValue)) this.reset(field);
  }

  /**
   * Hands out only what was changed. Once it is written, these values count as stored, unless something newer was read
   * meanwhile, or the form has begun anew. Who writes in several steps tells after each which fields are `stored`: they
   * are also when a later step fails.
   */
  async send(write: (edits: Partial<F>, stored: (...fields: (keyof F)[]) => void) => unknown): Promise<void> {
    const edits = pickBy(this.currentValue, (_, field) => this.isChanged(field));
    const former = { ...this.defaultValue };
    const round = this.#round;
    const stored = (...fields: (keyof F)[]) => {
      if (round !== this.#round) return;
      for (const field of fields) {
        const isNews = field in edits && isEqual(this.defaultValue[field], former[field]);
        if (isNews) this.defaultValue[field] = edits[field]!;
      }
    };
    await write(edits, stored);
    stored(...Object.keys(edits));
  }

  /** Back to the values of its creation, in place. */
  restart(): void {
    this.#round = {};
    for (const values of [this.defaultValue, this.currentValue]) {
      for (const field of Object.keys(values)) delete values[field];
      Object.assign(values, cloneDeep(this.#first));
    }
  }

  /**
   * For the page of one record among many: called first thing, it forgets the edits of another record.
   * Returns whether it did.
   */
  claim(id: unknown): boolean {
    if (this.#claimedBy === id) return false;
    this.#claimedBy = id;
    this.restart();
    return true;
  }

  /** Whether the edits are still those of this record. */
  isClaimedBy(id: unknown): boolean {
    return this.#claimedBy === id;
  }
}

/** Some form holds what is not saved yet. */
export const hasEdits = (): boolean => [...trackers].some((reference) => reference.deref()?.hasChanges);

/** At sign-out: no edit may reach the next account. */
export function restartTrackers(): void {
  for (const reference of trackers) {
    const tracker = reference.deref();
    if (tracker) tracker.restart();
    else trackers.delete(reference);
  }
}

onDeInitialize(restartTrackers);
