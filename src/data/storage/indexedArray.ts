import { VolatileArray } from './volatileArray.ts';

/**
 * A list in memory whose records are also found by some of their fields without walking it. Appending and replacing
 * keep the index; after any other write it is made anew with the next look-up. The fields of a listed record stay.
 */
export class IndexedArray<T, F extends keyof T> extends VolatileArray<T> {
  readonly #fields: readonly F[];
  #positions = new Map<F, Map<unknown, number[]>>();
  #indexed = -1;

  constructor(key: string, fields: readonly F[]) {
    super(key);
    this.#fields = fields;
  }

  firstBy(field: F, value: T[F]): T | undefined {
    return this.at(this.#find(field, value)[0] ?? -1);
  }

  /** In the order of the list. */
  filterBy(field: F, value: T[F]): T[] {
    const list = this.all();
    return this.#find(field, value).map((position) => list[position]!);
  }

  /** Replaces the last record with the same value in the field. */
  replaceOrPushBy(field: F, record: T): void {
    const position = this.#find(field, record[field]).at(-1);
    if (position === undefined) return this.push(record);
    const list = this.all();
    const sameKeys = this.#fields.every((each) => list[position]![each] === record[each]);
    list[position] = record;
    this.set(list);
    if (sameKeys) this.#indexed = this.revision;
  }

  override push(record: T): void {
    const fresh = this.#indexed === this.revision;
    super.push(record);
    if (!fresh) return;
    this.#add(record, this.length() - 1);
    this.#indexed = this.revision;
  }

  #find(field: F, value: unknown): readonly number[] {
    if (this.#indexed !== this.revision) {
      this.#positions = new Map(this.#fields.map((each) => [each, new Map()]));
      this.each((record, position) => this.#add(record, position));
      this.#indexed = this.revision;
    }
    return this.#positions.get(field)!.get(value) ?? [];
  }

  #add(record: T, position: number): void {
    for (const [field, positions] of this.#positions) {
      const same = positions.get(record[field]);
      if (same) same.push(position);
      else positions.set(record[field], [position]);
    }
  }
}
