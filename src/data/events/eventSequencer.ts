import { isPlainObject, sortBy } from 'es-toolkit';
import { log } from '../../log/log.ts';
import { onDeInitialize } from '../deInitialisation.ts';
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

  handle(event: WebSocketEvent): void {
    if (event.hbeat) return;
    const number = numberOf(event);
    if (number > 0) this.#expected ??= number;
    if (number > 0 && number !== this.#expected) this.#waitForGap(event);
    else this.#deliverInOrder(event);
  }

  /** Whatever happened since the states were loaded may have been missed. In a quiet home no event would tell. */
  streamOpened(): void {
    if (hasStore('application') && getStore('application').state.statesLoaded) this.#reload();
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
      if (!this.#queue.includes(event)) return;
      if (reloadingTypes.has(getEventType(event.type))) {
        this.#reload();
      } else {
        consumeHandler(event);
        this.#drop(numberOf(event));
      }
    }, GAP_TIMEOUT);
  }

  /** Gives up what is missing. States are loaded again; everything else that waits would be lost for good. */
  #reload(): void {
    // A waiting change of the configuration may note its newer version.
    const { config } = currentSlot();
    const waiting = sortBy(this.#queue, [numberOf]);
    this.resetQueue();
    for (const event of waiting) {
      if (!stateTypes.has(getEventType(event.type))) consumeHandler(event);
    }
    void updateDevicesStatesAndConfigFromBE(config);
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
export const streamOpened = (): void => eventSequencer.streamOpened();
onDeInitialize(resetQueue);

/** Anything but a record is dropped. */
export function processMessage(frame: unknown): void {
  if (isPlainObject(frame)) eventSequencer.handle(frame as WebSocketEvent);
}

export function processMessages(frames: readonly unknown[]): void {
  const now = Date.now();
  const timeOf = (event: WebSocketEvent) => Date.parse(event.timestamp ?? '') || now;
  sortBy(frames.filter(isPlainObject) as WebSocketEvent[], [timeOf]).forEach(processMessage);
}
