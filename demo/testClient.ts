/*
 * Talks to the demo back end over HTTP and a WebSocket. Requests pass through send, which uses the
 * current token unless another authorization is given, as requestToken does. Signing in comes
 * before get and listen, since both use the token it stores.
 */
import { endpoints } from '../src/config/endpoints.ts';
import { encodedClient } from './api/settings.ts';

const { API_URL, EVENTS_PATH } = endpoints.serviceApiEndPoint;

export interface Reply {
  status: number;
  body: any;
}

/** A session of the app as the back end sees it: requests with a token, and the event stream. */
export class TestClient {
  readonly events: any[] = [];
  readonly #origin: string;
  token = '';
  refreshToken = '';
  #socket: WebSocket | undefined;

  constructor(origin: string) {
    this.#origin = origin;
  }

  async requestToken(body: object): Promise<Reply> {
    const reply = await this.send('POST', '/auth/token', body, `Basic ${encodedClient}`);
    // A reply without tokens leaves the former ones in place.
    this.token = reply.body.access_token ?? this.token;
    this.refreshToken = reply.body.refresh_token ?? this.refreshToken;
    return reply;
  }

  async signIn(UserName: string, Password = 'demo'): Promise<this> {
    await this.requestToken({ UserName, Password, Grant_Type: 'password' });
    return this;
  }

  /** Paths without a leading "/" belong to the API server. */
  async send(
    method: string,
    path: string,
    body?: unknown,
    authorization = `Bearer ${this.token}`,
  ): Promise<Reply> {
    const response = await fetch(this.#origin + (path.startsWith('/') ? path : API_URL + path), {
      method,
      headers: { Authorization: authorization, 'Content-Type': 'application/json' },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    });
    // Read as text first, because a body that is not JSON would make the parser throw.
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.includes('json');
    return { status: response.status, body: isJson ? JSON.parse(text) : text };
  }

  async get(path: string): Promise<any> {
    return (await this.send('GET', path)).body;
  }

  async listen(): Promise<this> {
    // Replacing "http" also turns "https" into "wss". The token is in the query because a
    // WebSocket takes no headers here.
    const address = `${this.#origin.replace('http', 'ws')}${API_URL}${EVENTS_PATH}?token=${this.token}`;
    const socket = new WebSocket(address);
    // Added before the wait for "open", so that no early message is missed.
    socket.addEventListener('message', ({ data }) => this.events.push(JSON.parse(data)));
    await new Promise((resolve, reject) => {
      socket.addEventListener('open', resolve);
      socket.addEventListener('error', reject);
    });
    this.#socket = socket;
    return this;
  }

  close(): void {
    // Does nothing if listen was not called before.
    this.#socket?.close();
  }
}
