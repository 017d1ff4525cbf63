import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { MessageRecord } from '../records/messageRecord.ts';

/** The messages that mark a device, by device id. A device without one has no entry. */
type Indicators = Record<string, MessageRecord[]>;

export class IndicatorStore extends Store<{ indicators: Indicators }> {
  constructor() {
    super(() => ({ indicators: {} }), actions);
  }

  /** A message that is known already takes the place of its former record: it may have been read since. */
  onNewIndicator(record: MessageRecord): void {
    this.#change(record, (others) => [...others, record]);
  }

  onDeleteIndicator(record: MessageRecord): void {
    this.#change(record, (others) => others);
  }

  #change(record: MessageRecord, edit: (others: MessageRecord[]) => MessageRecord[]): void {
    const indicators = { ...this.state.indicators };
    for (const deviceId of record.devices) {
      const known = indicators[deviceId] ?? [];
      const list = edit(known.filter(({ message }) => message.id !== record.message.id));
      if (list.length) indicators[deviceId] = list;
      else delete indicators[deviceId];
    }
    this.setState({ indicators });
  }
}
