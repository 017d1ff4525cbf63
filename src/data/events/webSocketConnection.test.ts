/*
 * Runs the real event stream against a fake WebSocket and a fake clock, to check when streams
 * open, come back, are replaced or stay closed. `network` decides what becomes of each new socket;
 * the sockets land in `sockets`, where the tests read the number, address and moment of the
 * attempts, while `heard` counts the notices to the app. The connection module is shared by the
 * tests and keeps its state, so the setup closes what the test before left open and lets its late
 * notices pass before the counters are cleared.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { triggerScenario } from '../domain/scenarioQueries.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { socketActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { postTriggerRule } from '../transport/homeOperations.ts';
import { processMessage } from './eventSequencer.ts';
import { HeartbeatStore } from './heartbeatStore.ts';
import {
  closeConnection,
  openConnection,
  openWithoutWait,
  replaceConnection,
  watchStream,
} from './webSocketConnection.ts';

// Vitest moves these calls above the imports, so the modules are already replaced when the
// connection loads them.
vi.mock('./eventSequencer.ts');
vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts');

/** A network that opens, refuses or swallows connections. */
let network: 'up' | 'down' | 'silent';
let sockets: FakeSocket[];

/**
 * Follows the `readyState` numbers of a browser socket: 0 connecting, 1 open, 2 closing, 3 closed.
 * In a silent network it stays at 0 until somebody closes it.
 */
class FakeSocket {
  static readonly OPEN = 1;
  readonly url: string;
  readonly since = Date.now();
  readyState = 0;
  sent: string[] = [];
  closes: unknown[][] = [];
  onopen?: () => void;
  onclose?: () => void;
  onerror?: () => void;
  onmessage?: (event: { data: string }) => void;

  constructor(url: string) {
    this.url = url;
    sockets.push(this);
    if (network === 'up') {
      // The outcome comes from a timer because the handlers are assigned only after the
      // constructor has returned.
      setTimeout(() => {
        this.readyState = 1;
        this.onopen!();
      });
    } else if (network === 'down') setTimeout(() => this.fail());
  }
  send(text: string) {
    this.sent.push(text);
  }
  close(...reason: unknown[]) {
    this.closes.push(reason);
    // The end follows 10 ms later, which leaves a gap in which tests let errors and pings arrive.
    // A second close is recorded but starts no other timer.
    if (this.readyState < 2) setTimeout(() => this.end(), 10);
    this.readyState = 2;
  }
  fail() {
    this.onerror!();
    this.end();
  }
  end() {
    // A socket may be ended by a test and by its own close timer; `onclose` must still come once.
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose!();
  }
}

const heard = { onConnected: vi.fn(), onDisconnected: vi.fn(), onOverdue: vi.fn() };
listenTo(heard, socketActions);
// The connection only passes on pings and resets as actions; the tests on silence need this
// listener to act on them.
new HeartbeatStore();
const advance = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
let token: string;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.spyOn(log, 'info').mockImplementation(() => {});
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // With 0 the waits have their full length, so that tests can name exact times.
  vi.spyOn(Math, 'random').mockReturnValue(0);
  token = 'one';
  vi.spyOn(Credentials, 'accessToken', 'get').mockImplementation(() => token);
  network = 'up';
  sockets = [];
  closeConnection('End of the test before');
  // The close takes 10 ms and its notice 500 more. Both must be over before the mocks are reset,
  // or they would count for the next test.
  await advance(1000);
  heard.onConnected.mockReset();
  heard.onDisconnected.mockReset();
  heard.onOverdue.mockReset();
});
afterAll(() => void vi.useRealTimers());

// First: a heartbeat that was heard once counts until the app ends.
test('a stream without heartbeats is left alone where none ever came', async () => {
  openConnection();
  await advance(1_000_000);
  expect(sockets).toHaveLength(1);
});

test('opens once, with the token, sends heartbeats and never logs the address', async () => {
  vi.spyOn(staticConfig.paths, 'apiServerIp', 'get' as never).mockReturnValue(
    'https://home.example/http' as never,
  );
  openConnection();
  await advance(1);
  // The stream is open, so this only stores the address again and makes no second socket.
  openConnection();
  await advance(60_000);
  // Only the first `http` is exchanged: `https` turns into `wss`, while the `/http` in the path
  // stays.
  expect(sockets.map(({ url }) => url)).toEqual(['wss://home.example/http/api/v1/events?token=one']);
  expect(sockets[0]!.sent).toEqual(['{"hbeat":"ping"}']);
  expect(heard.onConnected).toHaveBeenCalledOnce();
  expect(JSON.stringify([vi.mocked(log.info).mock.calls, vi.mocked(log.warn).mock.calls])).not.toContain(
    'one"',
  );
});

test('phones that lost their streams together come back one by one', async () => {
  const waitWith = async (chance: number) => {
    vi.mocked(Math.random).mockReturnValue(chance);
    openConnection();
    await advance(1);
    const start = Date.now();
    sockets.at(-1)!.end();
    await advance(2001);
    return sockets.at(-1)!.since - start;
  };
  // A chance of 0.5 takes a quarter off the first wait: 2000 becomes 1500.
  expect([await waitWith(0), await waitWith(0.5)]).toEqual([2000, 1500]);
});

test('a lost stream comes back with growing waits; the app hears of it at the third attempt', async () => {
  openConnection();
  await advance(1);
  network = 'down';
  const start = Date.now();
  sockets[0]!.end();
  // The third attempt comes after 2000 + 3001 + 4501 = 9502 ms and the notice some 500 ms later:
  // 9999 ms is too early, 10,009 is enough.
  await advance(9500 + 499);
  expect(heard.onDisconnected).not.toHaveBeenCalled();
  await advance(10);
  expect(heard.onDisconnected).toHaveBeenCalledOnce();
  await advance(400_000);
  // The ten attempts after the loss; the first has no predecessor among them and is measured from
  // `start`. Each wait is one and a half times the one before.
  const waits = sockets.slice(1, 11).map(({ since }, index, all) => since - (all[index - 1]?.since ?? start));
  // Each refusal takes a millisecond.
  expect(waits.slice(0, 5)).toEqual([2000, 3001, 4501, 6751, 10126]);

  // After the tenth attempt a fresh cycle starts, with the token of then.
  token = 'two';
  const before = sockets.length;
  network = 'up';
  await advance(400_000);
  expect(sockets.length).toBe(before + 1);
  expect(heard.onConnected).toHaveBeenCalledTimes(2);
});

test('a token renewed between two attempts is used at the next one', async () => {
  openConnection();
  await advance(1);
  network = 'down';
  sockets[0]!.end();
  await advance(2500);
  token = 'two';
  // The loss is not reported before the third attempt, so `open` is still true and this only hands
  // over the new address. The attempt already made at 2000 ms had the old token, the next one has
  // the new.
  openConnection();
  network = 'up';
  await advance(3000);
  expect(sockets.map(({ url }) => url.at(-1))).toEqual(['e', 'e', 'o']);
});

test.each([
  ['has run out', true, 1],
  ['still holds', false, 0],
])('a stream that is refused while its token %s', async (_token, isExpired, questions) => {
  vi.spyOn(Credentials, 'isExpired', 'get').mockReturnValue(isExpired);
  openConnection();
  await advance(1);
  network = 'down';
  // At the break itself all phones would ask at once.
  sockets[0]!.fail();
  // The first retry comes at 2000 ms. Its failure asks, if the token has expired; later failures
  // ask no more.
  await advance(1999);
  expect(heard.onOverdue).not.toHaveBeenCalled();
  await advance(1000);
  expect(heard.onOverdue).toHaveBeenCalledTimes(questions);
  await advance(100_000);
  expect(heard.onOverdue).toHaveBeenCalledTimes(questions);
});

test('the back end is heard again: a stream that waits comes at once, one that was closed or is on its way is left alone', async () => {
  network = 'down';
  openConnection();
  await advance(60_000);
  network = 'up';
  const count = sockets.length;
  openWithoutWait();
  // The first call starts the waiting attempt; this one finds it on its way and only sets the
  // count back, hence one more socket and not two.
  openWithoutWait();
  await advance(1);
  expect(heard.onConnected).toHaveBeenCalledOnce();
  expect(sockets).toHaveLength(count + 1);
  network = 'down';
  sockets.at(-1)!.end();
  await advance(10_000);
  closeConnection('Put away');
  network = 'up';
  openWithoutWait();
  await advance(100_000);
  expect(heard.onConnected).toHaveBeenCalledOnce();
});

test('the back end is heard again while an attempt hangs: the next one follows soon', async () => {
  network = 'silent';
  openConnection();
  await advance(200_000);
  network = 'up';
  // A hanging attempt isn't waiting, so only the count returns to 0. That shortens the wait after
  // it, which many failures had made long.
  openWithoutWait();
  await advance(10_000);
  expect(heard.onConnected).toHaveBeenCalledOnce();
});

test('a connection that never opens is told of every 10 s, and given up after 30', async () => {
  network = 'silent';
  openConnection();
  await advance(29_999);
  // Told at 10 and 20 s; at 30 s the attempt is closed instead.
  expect(heard.onOverdue).toHaveBeenCalledTimes(2);
  expect(heard.onDisconnected).not.toHaveBeenCalled();
  await advance(1);
  expect(sockets[0]!.closes).toEqual([[1000, 'UI Triggered Socket Close: Socket open timeout']]);
  await advance(2011);
  expect(sockets).toHaveLength(2);
});

test('a close that nobody answers holds up the next stream for two seconds; the old one is heard no more', async () => {
  openConnection();
  await advance(1);
  const old = sockets[0]!;
  old.close = () => {};
  replaceConnection();
  await advance(4001);
  expect(sockets).toHaveLength(2);
  // Late signs of the replaced socket must reach nobody, neither as a message nor as a loss that
  // would open a third stream.
  old.onmessage!({ data: '{"type":"StateChanged"}' });
  old.end();
  await advance(60_000);
  expect(processMessage).not.toHaveBeenCalled();
  expect([sockets.length, heard.onConnected.mock.calls.length]).toEqual([2, 2]);
});

test('whoever waits for an event has a silent stream replaced once, and a live one left alone', async () => {
  openConnection();
  await advance(1);
  const stopWatching = watchStream();
  await advance(9000);
  sockets[0]!.onmessage!({ data: '{}' });
  // The frame at 9 s moved the start of the silence, so at 18 s only 9 of the 10 suspicious
  // seconds have passed.
  await advance(9000);
  expect(sockets).toHaveLength(1);
  await advance(5000);
  expect(sockets).toHaveLength(2);
  // The second stream is silent too, but the watch ended itself with the first replacement.
  await advance(100_000);
  stopWatching();
  watchStream()();
  await advance(100_000);
  expect(sockets).toHaveLength(2);
});

test('a stream that tells nothing of a rule that was run is replaced, one that does stays in a quiet home', async () => {
  vi.mocked(postTriggerRule).mockResolvedValue({});
  const type = staticConfig.generalStatic.SHC_QUOREL;
  entityCache.devices.define('unit', { id: 'unit', product: 'core.ORX', type, version: '1', config: {} });
  const run = () =>
    triggerScenario({ id: 'rule', name: '', rules: [{ id: 'one', tags: { RunFromUi: 'True' } }] });
  openConnection();
  await advance(1);
  await run();
  await advance(200);
  sockets[0]!.onmessage!({ data: '{}' });
  // One frame after the run is enough; the quiet that follows is no longer held against the
  // stream.
  await advance(30_000);
  expect(sockets).toHaveLength(1);
  await run();
  await advance(15_000);
  expect(sockets).toHaveLength(2);
});

test('opening anew while an attempt hangs, the app hears again of its third failure', async () => {
  network = 'down';
  openConnection();
  await advance(10_500);
  expect(heard.onDisconnected).toHaveBeenCalledOnce();
  network = 'silent';
  // The next attempt is due about 6750 ms after the third failure, so it is hanging by now.
  await advance(7000);
  network = 'down';
  openConnection();
  await advance(15_000);
  expect(heard.onDisconnected).toHaveBeenCalledTimes(2);
});

test.each([
  ['while open', async () => {}],
  [
    'between two attempts',
    async () => {
      network = 'down';
      sockets[0]!.end();
      await advance(2500);
    },
  ],
  [
    'with an error on the way',
    async () => {
      // Falls into the 10 ms of the closing, when an error must not open a replacement.
      setTimeout(() => sockets[0]!.onerror!(), 5);
    },
  ],
  [
    'in its silence, with a ping on the way',
    async () => {
      socketActions.heartbeat();
      // The fourth ping, 240,000 ms after opening, comes about 5 ms after the close is asked for
      // and before it is complete.
      await advance(239_995);
    },
  ],
])('a stream closed %s stays closed', async (_when, before) => {
  openConnection();
  await advance(1);
  await before();
  const count = sockets.length;
  closeConnection('Logout');
  await advance(511);
  expect(heard.onDisconnected).toHaveBeenCalledOnce();
  network = 'up';
  await advance(1_000_000);
  expect(sockets).toHaveLength(count);
});

test('opening right after closing opens a new stream without a disconnected notice', async () => {
  openConnection();
  await advance(1);
  closeConnection('Mobile app put in background');
  expect(sockets[0]!.closes[0]).toEqual([1000, 'UI Triggered Socket Close: Mobile app put in background']);
  token = 'two';
  // The old stream is still closing, so it doesn't count as open: a new one is made instead of
  // only changing the address.
  openConnection();
  await advance(3000);
  expect(sockets.map(({ url }) => url.at(-1))).toEqual(['e', 'o']);
  expect(heard.onDisconnected).not.toHaveBeenCalled();
});

test('a stream that has fallen silent is replaced, and the next one, too, if it has no heartbeat at all', async () => {
  openConnection();
  await advance(1);
  socketActions.heartbeat();
  await advance(180_000);
  expect(sockets[0]!.closes).toEqual([]);
  await advance(65_000);
  expect(sockets).toHaveLength(2);
  // The second stream never had a heartbeat, but one heard earlier is enough to expect them here
  // as well.
  await advance(245_000);
  expect(sockets).toHaveLength(3);
});
