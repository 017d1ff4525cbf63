import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import { endpoints } from '../../src/config/endpoints.ts';
import { addressOf } from './incomingRequest.ts';
import type { Schedule } from './schedule.ts';

const { API_URL, EVENTS_PATH } = endpoints.serviceApiEndPoint;

export interface Session {
  account: string;
  session: string;
}

interface Hooks {
  /** Throws for a token that is not valid. */
  authorise(token: string): Session;
  note(entry: { method: string; path: string; query: string; body?: unknown }): void;
}

/**
 * Milliseconds, as over a mobile line. Refused at once, a phone with a fast clock would try so often that its browser
 * holds back the next stream for seconds.
 */
const refusalTime = 100;

const heartbeat = { type: 'Heartbeat' };

/** The event stream: one socket per session of the app. */
export class EventStream {
  /** Faults, for tests. */
  refuse = false;
  stall = false;
  silent = false;
  /** Milliseconds until a close of the app is answered. */
  slowClose = 0;

  readonly #sockets = new Map<WebSocket, Session>();
  readonly #stalled: Duplex[] = [];
  readonly #server: WebSocketServer;
  readonly #hooks: Hooks;

  constructor(http: Server, schedule: Schedule, hooks: Hooks) {
    this.#hooks = hooks;
    const closingDelay = () => this.slowClose;
    class LateSocket extends WebSocket {
      override close(...reason: Parameters<WebSocket['close']>): void {
        setTimeout(() => super.close(...reason), closingDelay());
      }
    }
    this.#server = new WebSocketServer({ noServer: true, WebSocket: LateSocket });
    http.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      // Nobody else listens any more: a phone that breaks off would end the server.
      socket.on('error', () => socket.destroy());
      const url = addressOf(request);
      if (url.pathname === API_URL + EVENTS_PATH) this.#upgrade(url, request, socket, head);
      else if (!request.headers['sec-websocket-protocol']?.startsWith('vite-')) socket.destroy();
    });
    schedule.every(60_000, () => this.send(() => true, heartbeat));
  }

  #upgrade(url: URL, request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const query = url.search;
    this.#hooks.note({ method: 'OPEN', path: url.pathname, query });
    if (this.stall) {
      this.#stalled.push(socket);
      return;
    }
    let session: Session;
    try {
      if (this.refuse) throw new Error('The stream is switched off');
      session = this.#hooks.authorise(url.searchParams.get('token') ?? '');
    } catch {
      const refusal = 'HTTP/1.1 401 Unauthorized\r\nConnection: close\r\nContent-Length: 0\r\n\r\n';
      setTimeout(() => socket.end(refusal), refusalTime);
      return;
    }
    this.#server.handleUpgrade(request, socket, head, (client) => {
      this.#sockets.set(client, session);
      client.on('error', () => client.terminate());
      client.on('close', () => this.#sockets.delete(client));
      client.on('message', (data) => {
        this.#hooks.note({ method: 'FRAME', path: url.pathname, query: '', body: String(data) });
        // Also for a test that turns the phone's clock on: its minutes are shorter than the home's.
        this.#sendTo(client, heartbeat);
      });
    });
  }

  send(isFor: (session: Session) => boolean, frame: unknown): void {
    for (const [socket, session] of this.#sockets) if (isFor(session)) this.#sendTo(socket, frame);
  }

  #sendTo(socket: WebSocket, frame: unknown): void {
    if (!this.silent) socket.send(JSON.stringify(frame));
  }

  /** Drops the open sockets as a broken line would, or closes them in good order. */
  drop(code?: number): void {
    for (const socket of this.#stalled.splice(0)) socket.destroy();
    for (const socket of this.#sockets.keys()) {
      if (code === undefined) socket.terminate();
      else socket.close(code);
    }
  }
}
