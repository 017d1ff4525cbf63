const LONGEST_CLOSE = 2000;
const LONGEST_OPENING = 10_000;

const closeReason = (reason?: string) => `UI Triggered Socket Close${reason ? `: ${reason}` : ''}`;

/**
 * One WebSocket at a time, opened again with a growing wait when it closes without being asked to. The wait differs from
 * phone to phone: an outage sends them all back at once.
 */
export class ReconnectingSocket {
  reconnectInterval = 2000;
  maxReconnectInterval = 300_000;
  reconnectDecay = 1.5;
  timeoutInterval = 30_000;
  maxReconnectAttempts = 10;
  /** The attempt at which the owner learns that the connection is gone. */
  maxRetriesBeforeModal = 3;
  /** Since the last successful opening. */
  reconnectAttempts = 0;
  /** The next close was asked for. */
  forcedClose = false;
  url = '';
  ws: WebSocket | undefined;

  onopen?: () => void;
  onmessage?: (text: string) => void;
  onerror?: () => void;
  /** An attempt hangs: some networks swallow it without a word. */
  onoverdue?: () => void;
  /** Closed on request, or lost for a while: further attempts may follow. */
  onclose?: () => void;
  /** All attempts failed; nothing more happens until `connect`. */
  ondead?: () => void;

  #nextAttempt: ReturnType<typeof setTimeout> | undefined;
  /** For the socket to open, or to close once that was asked for. */
  #deadline: ReturnType<typeof setTimeout> | undefined;

  /** For the next attempt. */
  get isWaiting(): boolean {
    return this.#nextAttempt !== undefined;
  }

  /** Replaces a socket that is there: the new one follows its close. */
  connect(url: string): void {
    this.url = url;
    this.#cancelNextAttempt();
    if (this.ws) {
      this.forcedClose = false;
      this.#close(this.ws, 1000, 'Reconnecting');
    } else {
      this.reconnectAttempts = 0;
      this.#setup();
    }
  }

  disconnect(code = 1000, reason?: string): void {
    // It holds the access token.
    this.url = '';
    if (this.ws) {
      this.forcedClose = true;
      this.#close(this.ws, code, reason);
    } else if (this.#nextAttempt !== undefined) {
      this.#cancelNextAttempt();
      this.onclose?.();
    }
  }

  send(text: string): void {
    // A socket that isn't open throws or drops it.
    if (this.ws?.readyState === WebSocket.OPEN) this.ws.send(text);
  }

  #reconnect(): void {
    this.reconnectAttempts++;
    if (this.reconnectAttempts === this.maxRetriesBeforeModal) this.onclose?.();
    if (this.reconnectAttempts > this.maxReconnectAttempts) this.ondead?.();
    else this.#setup();
  }

  #setup(): void {
    const ws = new WebSocket(this.url);
    this.ws = ws;
    this.#waitForOpening(ws, this.timeoutInterval);
    ws.onopen = () => {
      clearTimeout(this.#deadline);
      this.reconnectAttempts = 0;
      this.onopen?.();
    };
    ws.onclose = () => this.#closed(ws);
    // One that was let go is heard no more.
    ws.onmessage = ({ data }) => this.ws === ws && this.onmessage?.(data);
    // A close follows each error: only that counts.
    ws.onerror = () => this.ws === ws && this.onerror?.();
  }

  #waitForOpening(ws: WebSocket, left: number): void {
    if (left <= 0) return this.#close(ws, 1000, 'Socket open timeout');
    this.#deadline = setTimeout(() => {
      this.onoverdue?.();
      this.#waitForOpening(ws, left - LONGEST_OPENING);
    }, LONGEST_OPENING);
  }

  /** On a dead line nobody answers the close, and the web view waits for that for a minute. */
  #close(ws: WebSocket, code: number, reason?: string): void {
    ws.close(code, closeReason(reason));
    clearTimeout(this.#deadline);
    this.#deadline = setTimeout(() => this.#closed(ws), LONGEST_CLOSE);
  }

  #closed(ws: WebSocket): void {
    if (this.ws !== ws) return;
    clearTimeout(this.#deadline);
    this.ws = undefined;
    if (this.forcedClose) {
      this.forcedClose = false;
      this.onclose?.();
      return;
    }
    const wait = this.reconnectInterval * this.reconnectDecay ** this.reconnectAttempts;
    this.#nextAttempt = setTimeout(
      () => {
        this.#nextAttempt = undefined;
        this.#reconnect();
      },
      Math.min(wait, this.maxReconnectInterval) * (1 - Math.random() / 2),
    );
  }

  #cancelNextAttempt(): void {
    clearTimeout(this.#nextAttempt);
    this.#nextAttempt = undefined;
  }
}
