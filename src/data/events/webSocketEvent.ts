/** An event as the back end sends it. Any member may be missing. */
export interface WebSocketEvent {
  /** A name, or a path that ends with it. */
  type?: string;
  /** A link to the entity concerned. */
  source?: string;
  timestamp?: string;
  /** 0 or absent: outside the sequence. */
  sequenceNumber?: number;
  properties?: Record<string, any>;
  data?: Record<string, any>;
  /** Only on heartbeat frames. */
  hbeat?: string;
}

/** The name under which handlers are registered. */
export const getEventType = (type: string | undefined): string =>
  type ? type.slice(type.lastIndexOf('/') + 1).toLowerCase() : 'heartbeat';
