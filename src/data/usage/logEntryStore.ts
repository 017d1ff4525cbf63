import type { LogEntry } from '../../log/logUpload.ts';
import { entityCache } from '../storage/entityCache.ts';
import { actions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

/** Keeps log entries for upload, in bursts. */
export class LogEntryStore extends Store<{ pending: boolean }> {
  #queue: LogEntry[] = [];

  constructor() {
    super(() => ({ pending: false }), actions);
  }

  onLogFlush(entry: LogEntry): void {
    this.#queue.push(entry);
    if (!this.state.pending) this.#startBatch(1000);
  }

  #startBatch(delay: number): void {
    this.setState({ pending: true });
    setTimeout(() => this.#keep(), delay);
  }

  #keep(): void {
    const taken = this.#queue;
    this.#queue = [];
    if (taken.length > 0) entityCache.logs.pushAll(taken);
    // What the keeping itself logged must not keep the store busy.
    if (this.#queue.length > 0) this.#startBatch(5000);
    else this.setState({ pending: false });
  }
}
