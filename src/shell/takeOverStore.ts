import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { TakeOver } from '../records/takeOver.ts';
import { getModal } from './frame/takeoverCatalogue.ts';

/**
 * The queue of blocking overlays; the first one shows. A change is published after the current call stack, so that no
 * overlay moves under a handler that runs. Of several changes in one call stack only the last one counts; a timer in
 * place of the microtask would lose those of other call stacks, too.
 */
export class TakeOverStore extends Store<{ takeovers: TakeOver[] }> {
  #changes = 0;

  constructor() {
    super(() => ({ takeovers: [] }), actions);
  }

  override reset(): void {
    this.#changes += 1;
    super.reset();
  }

  #publish(takeovers: TakeOver[]): void {
    const change = ++this.#changes;
    queueMicrotask(() => {
      if (change === this.#changes) this.setState({ takeovers });
    });
  }

  #without(id: string): TakeOver[] {
    return this.state.takeovers.filter((takeOver) => takeOver.id !== id);
  }

  /** Takes an id of the catalogue or a record. */
  onNewTakeOver(given: string | TakeOver): void {
    const takeOver = typeof given === 'string' ? getModal(given) : given;
    this.#publish([...this.#without(takeOver.id), takeOver]);
  }

  onDeleteTakeOver(id: string): void {
    this.#publish(this.#without(id));
  }

  onClearTakeOvers(messagesToo?: 'messages too'): void {
    this.#publish(messagesToo ? [] : this.state.takeovers.filter(({ type }) => type === 'Message'));
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    takeOver: TakeOverStore;
  }
}
