import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { MessageRecord } from '../records/messageRecord.ts';

/** The messages that mark a device, by device id. A device without one has no entry. */
type Indicators = Record<string, MessageRecord[]>;

export class IndicatorStore extends Store<{ indicators: Indicators }> {
  constructor() {
    super(() => ({ indicators: {} }), actions);
  }

  onNewIndicator(record: MessageRecord): void {
    this.#change(record, (list) =>
      list.some(({ message }) => message.id === record.message.id) ? list : [...list, record],
    );
  }

  onDeleteIndicator(record: MessageRecord): void {
    this.#change(record, (list) => list.filter(({ message }) => message.id !== record.message.id));
  }

  #change(record: MessageRecord, edit: (list: MessageRecord[]) => MessageRecord[]): void {
    const indicators = { ...this.state.indicators };
    for (const deviceId of record.devices) {
      const list = edit(indicators[deviceId] ?? []);
      if (list.length) indicators[deviceId] = list;
      else delete indicators[deviceId];
    }
    this.setState({ indicators });
  }
}
