export interface HomeEvent {
  type: string;
  source?: string;
  timestamp?: string;
  sequenceNumber?: number;
  properties?: Record<string, unknown>;
  data?: unknown;
}

const numbered = new Set([
  'StateChanged',
  'ConfigurationChanged',
  'ImageCaptured',
  'MessageCreated',
  'MessageUpdated',
  'MessageDeleted',
]);

/** Milliseconds. Events in disorder come late, but they come. */
const longestHold = 100;

/** Gets what is sent, and the accounts that it is for if it isn't for all. */
type Listener = (frame: HomeEvent | HomeEvent[], accounts?: readonly string[]) => void;

/** Numbers the events of one home; the counter runs on while nobody listens. */
export class HomeEvents {
  #next = 1;
  #listener: Listener = () => {};
  #held: HomeEvent[] = [];
  #toHold = 0;
  #lateRelease: ReturnType<typeof setTimeout> | undefined;
  /** False: everything is answered and happens, but no event tells of it. */
  confirming = true;

  listen(listener: Listener): void {
    this.#listener = listener;
  }

  send(event: HomeEvent): void {
    const sequenceNumber = numbered.has(event.type) ? this.#next++ : 0;
    const full = { timestamp: new Date().toISOString(), sequenceNumber, ...event };
    if (!this.confirming) return;
    if (this.#toHold === 0) return this.#listener(full);
    this.#held.push(full);
    if (this.#held.length >= this.#toHold) this.#release();
    else if (this.#held.length === 1) this.#lateRelease = setTimeout(() => this.#release(), longestHold);
  }

  #release(): void {
    clearTimeout(this.#lateRelease);
    this.#listener(this.#held.toReversed());
    this.#held = [];
    this.#toHold = 0;
  }

  /** Has no number: the others would miss one. */
  sendTo(accounts: readonly string[], event: HomeEvent): void {
    if (!this.confirming) return;
    this.#listener({ timestamp: new Date().toISOString(), sequenceNumber: 0, ...event }, accounts);
  }

  /** Faults of the numbering, for tests. */
  disturb({ skip = 0, repeat = false, restart = false, reorder = 0 }: Disturbance): void {
    this.#next += skip;
    if (repeat) this.#next--;
    if (restart) this.#next = 1;
    this.#toHold = reorder;
  }
}

export interface Disturbance {
  skip?: number;
  /** The next event gets the number of the last one again. */
  repeat?: boolean;
  restart?: boolean;
  /** The next so many events come as one list, the last one first. */
  reorder?: number;
}
