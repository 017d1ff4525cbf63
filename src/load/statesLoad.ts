import { staticConfig } from '../config/staticConfig.ts';
import { isUnread, noteUnread } from '../data/domain/unreadParts.ts';
import { inTime } from '../data/storage/inTime.ts';
import { actions } from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { type StateKind, stateKinds, statesQuestion } from './catchUp.ts';
import { isSpecialError } from './errorHandlers.ts';
import { type HomePart, homeParts } from './homeParts.ts';
import type { LoadGate } from './loadGate.ts';

const MAX_RETRIES = 3;

/** What the devices of the home report: the home is shown before, and also without. */
export class StatesLoad {
  /** Silent retries used so far; a load that succeeds doesn't reset them. */
  readonly retries = new Map<StateKind, number>();
  readonly #gate: LoadGate;

  constructor(gate: LoadGate) {
    this.#gate = gate;
  }

  /** The requests are sent at once, the answers are taken when the home is drawn. `catchUp` asks for what is missing. */
  async load(drawn?: Promise<void>, kinds: readonly StateKind[] = stateKinds): Promise<void> {
    const outcomes = await Promise.all(kinds.map((kind) => this.#read(kind, drawn)));
    actions.statesLoaded();
    actions.refreshCapabilityStates();
    if (outcomes.includes('failed')) this.#offerRetry();
  }

  async #read(kind: StateKind, drawn?: Promise<void>): Promise<'taken' | 'late' | 'failed'> {
    const { ask, take }: HomePart<any> = homeParts[kind];
    for (;;) {
      try {
        const answer = await inTime(this.#gate.fetch(kind, ask), kind);
        await drawn;
        this.#gate.check(kind);
        take(answer);
        noteUnread(kind, false);
        return 'taken';
      } catch (error) {
        this.#gate.check(kind, error);
        if (isSpecialError(error)) throw error;
        log.warn('Failed to fetch states.', error);
        noteUnread(kind, true);
        if (error instanceof Error) return 'late';
        const retries = this.retries.get(kind) ?? 0;
        if (retries >= MAX_RETRIES) return 'failed';
        this.retries.set(kind, retries + 1);
      }
    }
  }

  #offerRetry(): void {
    actions.newTakeOver({
      id: statesQuestion,
      type: 'GenericOverlay',
      iconName: staticConfig.generalStatic.System.OverlayError,
      buttonStyle: 'button_square positive',
      buttonTitle: coreLocalise('StatesRetryTag'),
      confirmAction: () => this.#loadAgain(),
      rejectButtonTitle: coreLocalise('StatesProceedTag'),
      rejectAction: () => {},
      title: coreLocalise('StatesFailedTitle'),
      message: coreLocalise('StatesFailedBody'),
    });
  }

  #loadAgain(): void {
    this.retries.clear();
    // A pause that cuts this off begins a new load.
    actions.statesLoaded(false);
    this.load(undefined, stateKinds.filter(isUnread)).catch((error: unknown) =>
      log.warn('The states could not be loaded', error),
    );
  }
}
