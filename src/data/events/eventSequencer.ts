import { isPlainObject, sortBy } from 'es-toolkit';
import { log } from '../../log/log.ts';
import { currentSlot } from '../domain/accountSlot.ts';
import { getStore, hasStore } from '../stores/storeRegistry.ts';
import { eventHandlerRegistry } from './eventHandlerRegistry.ts';
import { updateDevicesStatesAndConfigFromBE } from './stateReload.ts';
import { getEventType, type WebSocketEvent } from './webSocketEvent.ts';

const GAP_TIMEOUT = 3000;
const stateTypes = new Set(['statechanged', 'eventstatechanged']);
const reloadingTypes = new Set([...stateTypes, 'configurationchanged']);

const numberOf = (event: WebSocketEvent): number => event.sequenceNumber ?? 0;

/** Delivers events in the order of their numbers. One that comes early waits a while for those before it. */
export class EventSequencer {
  #expected: number | undefined;
  #queue: WebSocketEvent[] = [];
  /** Something may have happened between the last load of the states and the opening of the stream. */
  #isBlind = false;

  handle(event: WebSocketEvent): void {
    if (event.hbeat) return;
    const number = numberOf(event);
    if (number > 0) {
      // With no number known from before, nothing tells whether there is a gap.
      if (this.#expected === undefined && this.#isBlind) {
        void updateDevicesStatesAndConfigFromBE(currentSlot().config);
      }
      this.#isBlind = false;
      this.#expected ??= number;
    }
    if (number > 0 && number !== this.#expected) this.#waitForGap(event);
    else this.#deliverInOrder(event);
  }

  streamOpened(): void {
    this.#isBlind = hasStore('application') && getStore('application').state.statesLoaded;
  }

  /** For a new session or load: numbers and waiting events of the old one mean nothing to it. */
  restart(): void {
    this.#resetQueue();
    this.#isBlind = false;
  }

  #resetQueue(): void {
    this.#queue = [];
    this.#expected = undefined;
  }

  #deliverInOrder(event: WebSocketEvent): void {
    const number = numberOf(event);
    if (number <= 0) {
      consumeHandler(event);
      if (event.type === 'ControllerConnectivityChanged') this.#resetQueue();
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
      if (!this.#queue.includes(event)) return;
      if (reloadingTypes.has(getEventType(event.type))) {
        const { config } = currentSlot();
        this.#giveUpGap();
        void updateDevicesStatesAndConfigFromBE(config);
      } else {
        consumeHandler(event);
        this.#drop(numberOf(event));
      }
    }, GAP_TIMEOUT);
  }

  /** States are loaded again; everything else that waits would be lost for good. */
  #giveUpGap(): void {
    const waiting = sortBy(this.#queue, [numberOf]);
    this.#resetQueue();
    for (const event of waiting) {
      if (!stateTypes.has(getEventType(event.type))) consumeHandler(event);
    }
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

export const resetQueue = (): void => eventSequencer.restart();
export const streamOpened = (): void => eventSequencer.streamOpened();

/** Anything but a record is dropped. */
export function processMessage(frame: unknown): void {
  if (isPlainObject(frame)) eventSequencer.handle(frame as WebSocketEvent);
}

export function processMessages(frames: readonly unknown[]): void {
  const now = Date.now();
  const timeOf = (event: WebSocketEvent) => Date.parse(event.timestamp ?? '') || now;
  sortBy(frames.filter(isPlainObject) as WebSocketEvent[], [timeOf]).forEach(processMessage);
}
