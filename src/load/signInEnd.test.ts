/*
 * Plays through what happens when the home no longer takes the access token and the sign-in server
 * refuses, fails or hangs. The stubbed `fetch` has two sides: addresses that end in '/token' get
 * whatever `answerOfSignIn` holds at that moment, all others reach a home that accepts only the
 * 'new' token. The listeners put the token of a login in force and note a logout, and the tests
 * read the result from these shared variables.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { requestServerApi } from '../data/transport/requestLayer.ts';
import { type LoginToken, TokenClaims } from '../data/transport/tokenClaims.ts';
import { log } from '../log/log.ts';
import { abandonTokenRefresh } from '../signIn/tokenRefresh.ts';
import { AppInit } from './appInit.ts';
import { errorHandlerRegistration } from './errorHandlerRegistration.ts';

const askHome = () => requestServerApi('GET', 'status');

vi.mock('../data/events/webSocketConnection.ts');
// The load is one question to the home.
vi.mock('./homeLoad.ts', () => ({
  HomeLoad: class {
    run = askHome;
    loadMessagesAlone = () => {};
  },
}));

const { errorCodes: codes } = staticConfig;
const hour = 3600;
const now = 1_800_000_000;

/** "exp" and "refresh" are all that the servers look at. */
const makeToken = (secondsLeft: number, refresh: string): LoginToken => {
  const claims = { sub: 'ann', device: '1', exp: Date.now() / 1000 + secondsLeft };
  // The third part, where a signature would stand, repeats the refresh token, so that the home
  // below can tell an 'old' access token from a 'new' one by its ending.
  return { access: `.${btoa(JSON.stringify(claims))}.${refresh}`, refresh, expires: hour };
};

let hasSignedOut: boolean;
listenTo(
  {
    onLogin: (token: LoginToken) => Credentials.setCredentials(new TokenClaims(token)),
    onLogout: () => (hasSignedOut = true),
  },
  systemActions,
  actions,
);
registerStore('application', { state: { initialized: false } } as never);
registerStore('capabilityState', { reset() {} } as never);
errorHandlerRegistration();

type Answer = () => Promise<Response>;
let answerOfSignIn: Answer;
let isHomeAsked: boolean;
const grant =
  (secondsLeft: number): Answer =>
  async () => {
    const { access, refresh, expires } = makeToken(secondsLeft, 'new');
    return Response.json({ access_token: access, refresh_token: refresh, expires_in: expires });
  };

beforeEach(() => {
  vi.useFakeTimers({ now: now * 1000 });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  hasSignedOut = false;
  vi.stubGlobal('fetch', async (address: string, { headers }: { headers: Record<string, string> }) => {
    if (address.endsWith('/token')) return answerOfSignIn();
    isHomeAsked = true;
    // The home goes by the ending alone and never by "exp". So a new token that has already run
    // out by the phone's clock still gets 'home', and an old one with an hour left gets a 401.
    const isValid = headers['Authorization']!.endsWith('.new');
    return isValid
      ? Response.json('home')
      : Response.json({ errorcode: codes.tokenLifeTimeExpired }, { status: 401 });
  });
});
afterEach(() => {
  abandonTokenRefresh();
  vi.useRealTimers();
});

/**
 * Builds the Response anew at each call, since a body can be read only once and a retry gets the
 * same answer again.
 */
const json =
  (status: number, body: object): Answer =>
  async () =>
    Response.json(body, { status });
const text =
  (status: number): Answer =>
  async () =>
    new Response('<html>', { status, headers: { 'Content-Type': 'text/html' } });

/**
 * What makes a refusal is a status from 400 to 404 together with a JSON body that has an
 * `errorcode` or an `error`. The same statuses with an HTML page or a mere `message` stand among
 * the outages below.
 */
const refusals: [string, Answer][] = [
  ['400 with a code', json(400, { errorcode: codes.invalidTokenRequest })],
  ['400 with a code that the app does not know', json(400, { errorcode: 9999 })],
  ['400 without a code', json(400, { error: 'invalid_grant' })],
  ['401 for a refresh token that has run out', json(401, { errorcode: codes.tokenLifeTimeExpired })],
  ['401 without a code', json(401, { error: 'invalid_token' })],
  ['403 with a code', json(403, { errorcode: codes.accessNotAllowed })],
  ['404 with a code', json(404, { errorcode: codes.entityNotFound })],
];

const outages: [string, Answer][] = [
  ...[400, 401, 403, 404, 429, 500, 502, 503, 504, 200].map((status): [string, Answer] => [
    `${status} with a page`,
    text(status),
  ]),
  ...[403, 404, 408, 429, 500, 502].map((status): [string, Answer] => [
    `${status} in a gateway’s own words`,
    json(status, { message: 'Forbidden' }),
  ]),
  ['500 with a code that the app does not know', json(500, { errorcode: 9999 })],
  ['503 with a code', json(503, { errorcode: codes.serviceUnavailable })],
  ['no answer', () => new Promise(() => {})],
  ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
];

const start = () => new AppInit().initializeAppData();

/** The seconds that the phone gives the former token and the new one. */
const occasions: [string, former: number, renewed: number, begin: () => Promise<unknown>][] = [
  ['a start', -1, hour, start],
  ['a start with the clock ahead', -hour, -1, start],
  ['a return after a pause', -1, hour, () => new AppInit().reinitializeAppData(true)],
  ['a call in the middle, with the clock behind', hour, 2 * hour, askHome],
];

test.each(occasions)(
  'at %s only a refusal leads to the sign-in page, and does so at once',
  async (_, former, renewed, begin) => {
    const outcomes: Record<string, unknown> = {};
    for (const [name, answer] of [...refusals, ...outages]) {
      Credentials.setCredentials(new TokenClaims(makeToken(former, 'old')));
      answerOfSignIn = answer;
      hasSignedOut = false;
      begin().catch(() => {});
      // Lets pending promises settle without moving the clock: a sign-out that waits for a timer
      // is not seen yet.
      await vi.advanceTimersByTimeAsync(0);
      const isAtOnce = hasSignedOut;
      await vi.runAllTimersAsync();
      answerOfSignIn = grant(renewed);
      // A sign-out that came late yields false and so matches neither outcome. Without a sign-out
      // the server now grants a token, and the next question must get through to the home.
      outcomes[name] = hasSignedOut ? isAtOnce && 'signed out' : await askHome();
    }
    const expected = (cases: typeof refusals, outcome: string) => cases.map(([name]) => [name, outcome]);
    expect(outcomes).toEqual(
      Object.fromEntries([...expected(refusals, 'signed out'), ...expected(outages, 'home')]),
    );
  },
);

test('a sign-in server that hangs does not keep the home closed that the phone knows', async () => {
  Credentials.setCredentials(new TokenClaims(makeToken(-1, 'old')));
  answerOfSignIn = () => new Promise(() => {});
  isHomeAsked = false;
  void start();
  // The sign-in server gets 10,000 ms: one millisecond earlier the home must not have been asked,
  // then it is asked although no new token came.
  await vi.advanceTimersByTimeAsync(9999);
  expect(isHomeAsked).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(isHomeAsked).toBe(true);
});
