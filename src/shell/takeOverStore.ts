import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { isNotice, type TakeOver } from '../records/takeOver.ts';
import { getModal } from './frame/appTakeovers.ts';

/**
 * The queue of blocking overlays; the first one shows. A change is published after the current call stack, so that no
 * overlay moves under a handler that runs.
 */
export class TakeOverStore extends Store<{ takeovers: TakeOver[] }> {
  /** With the changes that are not published yet. */
  #queue = this.state.takeovers;

  constructor() {
    super(() => ({ takeovers: [] }), actions);
  }

  override reset(): void {
    super.reset();
    this.#queue = this.state.takeovers;
  }

  #publish(takeovers: TakeOver[]): void {
    this.#queue = takeovers;
    queueMicrotask(() => {
      if (takeovers === this.#queue) this.setState({ takeovers });
    });
  }

  #without(id: string): TakeOver[] {
    return this.#queue.filter((takeOver) => takeOver.id !== id);
  }

  /** Takes an id of the catalogue or a record. */
  onNewTakeOver(given: string | TakeOver): void {
    const takeOver = typeof given === 'string' ? getModal(given) : given;
    this.#publish([...this.#without(takeOver.id), takeOver]);
  }

  onDeleteTakeOver(id: string): void {
    this.#publish(this.#without(id));
  }

  /** What was not saved holds also when the home is loaded again: nobody may have read it yet. */
  onClearTakeOvers(messagesToo?: 'messages too'): void {
    const isKept = (takeOver: TakeOver) => takeOver.type === 'Message' || isNotice(takeOver);
    this.#publish(messagesToo ? [] : this.#queue.filter(isKept));
  }
}
