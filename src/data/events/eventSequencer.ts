import { sortBy } from 'es-toolkit';
import { log } from '../../log/log.ts';
import { record, time } from '../../records/readRecords.ts';
import { socketActions } from '../stores/actionSets.ts';
import { onDeInitialize } from '../stores/cleanUps.ts';
import { eventHandlerRegistry } from './eventHandlerRegistry.ts';
import { getEventType, type WebSocketEvent } from './webSocketEvent.ts';

const GAP_TIMEOUT = 3000;
const stateTypes = new Set(['statechanged', 'eventstatechanged']);

const numberOf = (event: WebSocketEvent): number => event.sequenceNumber ?? 0;

/** Delivers events in the order of their numbers. One that comes early waits a while for those before it. */
export class EventSequencer {
  #expected: number | undefined;
  #queue: WebSocketEvent[] = [];

  handle(event: WebSocketEvent): void {
    if (event.hbeat) return;
    const number = numberOf(event);
    if (number > 0) this.#expected ??= number;
    if (number > 0 && number !== this.#expected) this.#waitForGap(event);
    else this.#deliverInOrder(event);
  }

  /** Gives up what is missing. Waiting states are older than what is read now; all else would be lost for good. */
  eventsMissed(): void {
    const waiting = sortBy(this.#queue, [numberOf]);
    this.resetQueue();
    // First: a waiting change of the configuration may note its newer version.
    socketActions.eventsMissed();
    for (const event of waiting) {
      if (!stateTypes.has(getEventType(event.type))) consumeHandler(event);
    }
  }

  /** Also for a new session or load: numbers and waiting events of the old one mean nothing to it. */
  resetQueue(): void {
    this.#queue = [];
    this.#expected = undefined;
  }

  #deliverInOrder(event: WebSocketEvent): void {
    const number = numberOf(event);
    if (number <= 0) {
      consumeHandler(event);
      if (event.type === 'ControllerConnectivityChanged') this.resetQueue();
      return;
    }
    let next: WebSocketEvent | undefined = event;
    while (next) {
      const current = numberOf(next);
      consumeHandler(next);
      this.#drop(current);
      // A handler may have reset the sequence.
      this.#expected = (this.#expected ?? current) + 1;
      next = this.#queue.find((waiting) => numberOf(waiting) === this.#expected);
    }
  }

  #waitForGap(event: WebSocketEvent): void {
    this.#queue.push(event);
    setTimeout(() => {
      if (this.#queue.includes(event)) this.eventsMissed();
    }, GAP_TIMEOUT);
  }

  #drop(number: number): void {
    this.#queue = this.#queue.filter((waiting) => numberOf(waiting) !== number);
  }
}

/** A handler that fails stops neither the others nor the sequence. */
function consumeHandler(event: WebSocketEvent): void {
  const type = getEventType(event.type);
  for (const handler of eventHandlerRegistry.getHandlers().get(type) ?? []) {
    try {
      handler(event);
    } catch (error) {
      log.error(`The handler of a ${type} event failed`, error);
    }
  }
}

const eventSequencer = new EventSequencer();

export const resetQueue = (): void => eventSequencer.resetQueue();
/** Whatever happened until now may have been missed. In a quiet home no event would tell. */
export const streamOpened = (): void => eventSequencer.eventsMissed();
onDeInitialize(resetQueue);

const readEvent = record<WebSocketEvent>({ timestamp: time });

/** What was read in place of a lost event goes the same way: the app does more with a device than to file it. */
export const replaceLostEvent = (data: object): void =>
  processMessage({ type: 'ConfigurationChanged', data });

/** Anything but a record is dropped. */
export function processMessages(frames: readonly unknown[]): void {
  const now = Date.now();
  const timeOf = (event: WebSocketEvent) => Date.parse(event.timestamp ?? '') || now;
  const events = frames.map(readEvent).filter((event) => event !== undefined);
  for (const event of sortBy(events, [timeOf])) eventSequencer.handle(event);
}

export const processMessage = (frame: unknown): void => processMessages([frame]);
