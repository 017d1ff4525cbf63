import type { UserStorageEntry } from '../../records/records.ts';

export type TableEntry = Pick<UserStorageEntry, 'partition' | 'key' | 'value'>;
interface Row extends TableEntry {
  /** Changed here and not yet handed out for upload. */
  changed: boolean;
}

let rows = new Map<string, Row>();
/** Handed out for upload and not yet confirmed. */
let sent: TableEntry[] = [];

const rowId = ({ key, partition }: Pick<Row, 'key' | 'partition'>) => JSON.stringify([partition, key]);
const entryOf = ({ key, partition, value }: TableEntry): TableEntry => ({ key, partition, value });

/** The user storage of the signed-in account as the app reads and writes it. */
export const KeyPartitionTable = {
  get(key: string, partition: string): string | undefined {
    return rows.get(rowId({ key, partition }))?.value;
  },

  getAny(partition: string): Record<string, string> {
    const found = [...rows.values()].filter((row) => row.partition === partition);
    return Object.fromEntries(found.map(({ key, value }) => [key, value]));
  },

  /** An equal value changes nothing, the mark neither. */
  set(key: string, partition: string, value: string, changed = true): void {
    const id = rowId({ key, partition });
    const row = rows.get(id);
    if (!row) rows.set(id, { key, partition, value, changed });
    else if (row.value !== value) Object.assign(row, { value, changed });
  },

  /** Takes the given entries; what was changed here and isn't confirmed by the back end stays on top of them. */
  load(entries: readonly UserStorageEntry[]): void {
    const marked = [...rows.values()].filter((row) => row.changed);
    const row = (entry: TableEntry, changed: boolean): [string, Row] => [
      rowId(entry),
      { ...entryOf(entry), changed },
    ];
    rows = new Map([
      ...entries.map((entry) => row(entry, entry.changed === true)),
      ...sent.map((entry) => row(entry, false)),
      ...marked.map((entry) => row(entry, true)),
    ]);
  },

  /** What the back end doesn't have yet, as far as is known. */
  unconfirmed(): TableEntry[] {
    const underWay = new Set(sent.map(rowId));
    return [...rows.values()].filter((row) => row.changed || underWay.has(rowId(row))).map(entryOf);
  },

  /** Hands out the changed entries, once. They count as under way until `confirm` or `giveBack`. */
  save(): TableEntry[] {
    const changed = [...rows.values()].filter((row) => row.changed);
    for (const row of changed) row.changed = false;
    const entries = changed.map(entryOf);
    sent = [...sent, ...entries];
    return entries;
  },

  confirm(entries: readonly TableEntry[]): void {
    sent = sent.filter((entry) => !entries.includes(entry));
  },

  /** Marks entries whose upload failed again, unless they were changed since. */
  giveBack(entries: readonly TableEntry[]): void {
    KeyPartitionTable.confirm(entries);
    for (const entry of entries) {
      const row = rows.get(rowId(entry));
      if (row?.value === entry.value) row.changed = true;
    }
  },

  all(): TableEntry[] {
    return [...rows.values()].map(entryOf);
  },

  clearAll(): void {
    rows = new Map();
    sent = [];
  },
};
