/*
 * Tests the app's event connection without a page, against a demo home that runs for the whole
 * file. Numbers go from announce through the stream to the registered handler, which collects them
 * in `delivered`. The tests share one home, one connection and the two spies, so they depend on
 * what beforeAll set up and clear the counts they need. The storage import stands first so that it
 * runs before the app's modules load.
 */
import '../tools/freshLocalStorage.ts';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type DemoHome, startDemoHome } from '../demo/demoHome.ts';
import { Tokens } from '../demo/server/tokens.ts';
import { staticConfig } from '../src/config/staticConfig.ts';
import { eventHandlerRegistry } from '../src/data/events/eventHandlerRegistry.ts';
import { closeConnection, openConnection } from '../src/data/events/webSocketConnection.ts';
import { listenTo } from '../src/data/stores/actionSet.ts';
import { socketActions } from '../src/data/stores/actionSets.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import { TokenClaims } from '../src/data/transport/tokenClaims.ts';
import { log } from '../src/log/log.ts';

let home: DemoHome;
const heard = { onConnected: vi.fn(), onEventsMissed: vi.fn() };
/**
 * Emptied through its length and never replaced, since the handler keeps adding to this same
 * array.
 */
const delivered: number[] = [];
const source = '/device/x';
const announce = (number: number) => home.announce({ type: 'StateChanged', source, properties: { number } });

beforeAll(async () => {
  log.setLevel('silent', false);
  home = await startDemoHome({ drift: false });
  // The address is known once the home has started, and it has to be set before the connection
  // opens.
  staticConfig.paths.apiServerIp = home.origin;
  const token = new Tokens().issue('anna.berg', {});
  Credentials.setCredentials(
    new TokenClaims({ access: token.access_token, refresh: token.refresh_token, expires: token.expires_in }),
  );
  eventHandlerRegistry.registerHandler('statechanged', (event) => {
    if (event.source === source) delivered.push(event.properties!.number);
  });
  listenTo(heard, socketActions);
  openConnection();
  // The first connection reports missed events too. That call is awaited and then cleared, so that
  // the drop test counts its own.
  await vi.waitFor(() => expect(heard.onEventsMissed).toHaveBeenCalledOnce(), 50_000);
  heard.onEventsMissed.mockClear();
});

beforeEach(() => {
  delivered.length = 0;
});

afterAll(async () => {
  closeConnection('End of the test');
  await home.stop();
});

test('events that arrive in the wrong order are delivered in the right one', async () => {
  announce(0);
  home.numbers({ reorder: 3 });
  for (const number of [1, 2, 3]) announce(number);
  await expect.poll(() => delivered).toEqual([0, 1, 2, 3]);
});

test('a dropped stream comes back, and it is told at once that events were missed', async () => {
  heard.onConnected.mockClear();
  home.stream({ drop: true });
  // The first OPEN came from beforeAll, the second is the return of the stream. Numbers are
  // skipped after that, on the new stream.
  await expect.poll(() => home.requests().filter(({ method }) => method === 'OPEN')).toHaveLength(2);
  home.numbers({ skip: 2 });
  await expect.poll(() => heard.onConnected).toHaveBeenCalled();
  await expect.poll(() => heard.onEventsMissed).toHaveBeenCalledOnce();
  announce(5);
  await expect.poll(() => delivered).toEqual([5]);
});

test('a stream that is wanted again while it still closes comes back', async () => {
  heard.onConnected.mockClear();
  home.stream({ slowClose: 300 });
  // Nothing is awaited between the two calls, so the stream is wanted again during the 300 that
  // closing takes.
  closeConnection('Put away');
  openConnection();
  await expect.poll(() => heard.onConnected).toHaveBeenCalledOnce();
  announce(7);
  await expect.poll(() => delivered).toEqual([7]);
});
