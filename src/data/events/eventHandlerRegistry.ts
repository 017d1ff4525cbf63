import type { WebSocketEvent } from './webSocketEvent.ts';

export type EventHandler = (event: WebSocketEvent) => unknown;

const handlers = new Map<string, readonly EventHandler[]>();

/** The handlers by lower-case event type. A list is never changed in place, so a delivery under way skips nobody. */
export const eventHandlerRegistry = {
  registerHandler(type: string, handler: EventHandler): void {
    handlers.set(type, [...(handlers.get(type) ?? []), handler]);
  },

  removeHandler(type: string, handler: EventHandler): void {
    handlers.set(
      type,
      (handlers.get(type) ?? []).filter((other) => other !== handler),
    );
  },

  getHandlers(): ReadonlyMap<string, readonly EventHandler[]> {
    return handlers;
  },
};
