import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { socketActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { processMessage, processMessages, streamOpened } from './eventSequencer.ts';
import { ReconnectingSocket } from './reconnectingSocket.ts';

const HEARTBEAT_PERIOD = 60_000;
const DISCONNECTED_DELAY = 500;
const SUSPICIOUS_SILENCE = 10_000;

const socket = new ReconnectingSocket();
let open = false;
/** The app asked to close, and the close hasn't come yet. */
let closing = false;
let heartbeat: ReturnType<typeof setInterval> | undefined;
let disconnectedNotice: ReturnType<typeof setTimeout> | undefined;
/** When the stream last gave a sign of life. */
let heardAt = 0;

/** Holds the access token: never log it, nor the socket and its events. */
function address(): string {
  const { paths, endpoints } = staticConfig;
  const { API_URL, EVENTS_PATH } = endpoints.serviceApiEndPoint;
  const url = `${paths.apiServerIp}${API_URL}${EVENTS_PATH}?token=${Credentials.accessToken}`;
  return encodeURI(url).replace('http', 'ws');
}

export const isConnectionOpen = (): boolean => open && !closing;

/** Opens the event stream, unless it is open. One that is just coming back goes on with the token of now. */
export function openConnection(): void {
  if (open && !closing) {
    socket.url = address();
    return;
  }
  // An attempt that hangs would go on counting, and the app hear of nothing until the next cycle.
  socket.reconnectAttempts = 0;
  replaceConnection();
}

/** The next attempt is made now, or soon after one that hangs. What was closed on request stays closed. */
export function openWithoutWait(): void {
  if (socket.isWaiting) openConnection();
  else socket.reconnectAttempts = 0;
}

export function closeConnection(reason: string): void {
  closing = socket.ws !== undefined;
  socket.disconnect(1000, reason);
}

/** A new stream with the current token, in place of one that may still seem open. */
export function replaceConnection(): void {
  closing = false;
  clearTimeout(disconnectedNotice);
  heardAt = Date.now();
  socket.connect(address());
}

/**
 * For somebody who waits for an event: a stream that says nothing meanwhile may have died unnoticed, and is replaced once.
 * Returns the function that ends the watch.
 */
export function watchStream(): () => void {
  const begun = Date.now();
  const watch = setInterval(() => {
    if (!isConnectionOpen() || Date.now() - Math.max(begun, heardAt) < SUSPICIOUS_SILENCE) return;
    clearInterval(watch);
    log.warn('WS: An event is overdue, opening another connection');
    replaceConnection();
  }, 1000);
  return () => clearInterval(watch);
}

function stopHeartbeat(): void {
  if (heartbeat === undefined) return;
  log.info(`Cleared WS heartbeat timer with Id: ${heartbeat}`);
  clearInterval(heartbeat);
  heartbeat = undefined;
}

socket.onopen = () => {
  log.info('WS: Open');
  stopHeartbeat();
  clearTimeout(disconnectedNotice);
  open = true;
  heardAt = Date.now();
  streamOpened();
  socketActions.connected();
  socketActions.resetHeartbeat();
  heartbeat = setInterval(() => {
    // The ping may replace a silent stream; one that is closing on request must not come back.
    if (closing) return;
    socket.send('{"hbeat":"ping"}');
    socketActions.ping();
  }, HEARTBEAT_PERIOD);
  log.info(`Created WS heartbeat timer with Id: ${heartbeat}`);
};

socket.onmessage = (text) => {
  heardAt = Date.now();
  if (staticConfig.constants.debugModeEnabled) log.info('WS:', text);
  let frame: unknown;
  try {
    frame = JSON.parse(text);
  } catch {
    return;
  }
  if (Array.isArray(frame)) processMessages(frame);
  else processMessage(frame);
};

socket.onerror = () => {
  log.warn('WS: Error');
  // After a sign-out or pause the stream must not come back.
  if (!open || closing) return;
  // A question has the token renewed, and tells of an alarm. At the break itself all phones would ask in the same moment.
  if (socket.reconnectAttempts === 1 && Credentials.isExpired) socketActions.overdue();
  log.warn('WS: Closing connection due to error');
  closeConnection('Socket error');
  log.warn('WS: Opening new connection');
  replaceConnection();
};

socket.onoverdue = socketActions.overdue;

/** A fresh cycle of attempts, with the token of now. */
socket.ondead = () => {
  log.warn('WS: Timeout');
  stopHeartbeat();
  openConnection();
};

socket.onclose = () => {
  stopHeartbeat();
  if (open) log.info('WS: Closed');
  open = false;
  closing = false;
  clearTimeout(disconnectedNotice);
  disconnectedNotice = setTimeout(socketActions.disconnected, DISCONNECTED_DELAY);
};
