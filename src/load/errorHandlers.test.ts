/*
 * Drives the real request layer, error handlers and offline queue against a stubbed fetch, under
 * fake timers. A test sets answer, which decides by path and token what a request gets; the stub
 * notes each request in sent, and the listeners note the app's actions in raised. Assertions then
 * compare order, times and actions with what the handlers should have done. The handlers keep
 * token sets, busy calls and a running refresh in module variables that outlive a test, so every
 * sign-in makes a new token and pending work is ended.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { assure } from '../data/domain/assure.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import * as account from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import * as data from '../data/transport/dataOperations.ts';
import * as home from '../data/transport/homeOperations.ts';
import { cancelQueue, withoutQueue, withQueue } from '../data/transport/offlineQueue.ts';
import { askOnce, requestServerApi, requestServerAuth } from '../data/transport/requestLayer.ts';
import { TokenClaims } from '../data/transport/tokenClaims.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { ErrorRecord } from '../records/records.ts';
import type { ActionDto } from '../records/ruleRecords.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { acceptTerms, checkTerms, readRightsAnew } from '../signIn/userHelpers.ts';
import { errorHandlerRegistration } from './errorHandlerRegistration.ts';
import { handleVersionMismatchError } from './errorHandlers.ts';

// Vitest hoists these mocks above the imports, so the handlers already get the fakes when they
// load. The token refresh is the one thing replaced in the adapter; each test gives it its result
// through expireToken.
vi.mock('../signIn/platformAdapter.ts', () => ({ platformAdapter: { refreshToken: vi.fn() } }));
vi.mock('../signIn/userHelpers.ts', () => ({
  acceptTerms: vi.fn(),
  checkTerms: vi.fn(),
  readRightsAnew: vi.fn(),
}));
vi.mock('../data/domain/users.ts', () => ({ isShcOwner: vi.fn() }));
// No event stream is open for the tests; whether a refresh opens one is read from the calls of
// openConnection.
vi.mock('../data/events/webSocketConnection.ts', () => ({
  openConnection: vi.fn(),
  isConnectionOpen: () => false,
}));

const { errorCodes: codes, generalStatic } = staticConfig;
/**
 * Gets the last part of the address and the whole Authorization header, such as "Bearer 5.abc.x".
 */
type Answer = (path: string, token: string) => Response | Promise<Response>;

/** "path after milliseconds" of every request. */
let sent: [path: string, time: number][];
/**
 * One entry for each action: its name, then its arguments, as in ['newTakeOver', 'HeavyLoad'].
 */
let raised: unknown[][];
/**
 * Looked up at each request, so a test can replace it while a call is still waiting for its retry.
 */
let answer: Answer;
let started: number;
/**
 * Counts on through all tests and is not reset: the handlers remember refused tokens in sets of
 * their own, and a token used twice would be taken for one refused in an earlier test.
 */
let tokens = 0;

/**
 * Reads the variable raised only when the action comes, so the listeners, attached once, go on
 * working after a test has put a new array there.
 */
const raise =
  (name: string) =>
  (...values: unknown[]) =>
    void raised.push([name, ...values]);
listenTo(
  {
    onNewTakeOver: raise('newTakeOver'),
    onDeleteTakeOver: raise('deleteTakeOver'),
    onLogout: raise('logout'),
    onShcDisconnected: raise('shcDisconnected'),
    onStartMigration: raise('startMigration'),
  },
  systemActions,
  actions,
);
errorHandlerRegistration();
/**
 * The store keeps this very object as its state. Tests must change its fields, as beforeEach does
 * with Object.assign; another object would go unnoticed.
 */
const application = { inBackground: false, initialized: false };
registerStore('application', { state: application } as any);

/**
 * Builds a token of three parts whose middle one carries the user and the expiry in seconds. With
 * -1 for secondsLeft it has run out already. Signing in the same user again gives a different
 * token, which is how a renewal is played.
 */
function signIn(sub: string, secondsLeft = 3600): void {
  const exp = Date.now() / 1000 + secondsLeft;
  const claims = Buffer.from(JSON.stringify({ sub, exp })).toString('base64url');
  const access = `${++tokens}.${claims}.x`;
  Credentials.setCredentials(new TokenClaims({ access, refresh: 'r', expires: 3600 }));
}

/**
 * The HTTP status is 500 for every refusal, so only the errorcode in the body can choose the
 * handler.
 */
const refuse = (errorcode: number, more: object = {}, headers: Record<string, string> = {}) =>
  Response.json({ errorcode, ...more }, { status: 500, headers });
const get = (path: string) => requestServerApi('GET', path);
/**
 * Turns a rejection into a value at once. A call may fail while the timers are being advanced,
 * before the test awaits it, and would otherwise count as an unhandled rejection.
 */
const outcomeOf = (call: Promise<any>): Promise<any> => call.catch((error) => ({ failure: error }));
const times = () => sent.map(([, time]) => time);
const paths = () => sent.map(([path]) => path);

beforeEach(() => {
  // The clock must be faked before started is read and before signIn computes an expiry, as both
  // use Date.now.
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  started = Date.now();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  [sent, raised] = [[], []];
  vi.stubGlobal('fetch', async (url: string, { headers }: any) => {
    const path = url.split('/').at(-1)!;
    // Noted before the answer is asked for, so inside answer the current request is counted
    // already: the first one sees a length of 1, and "sent.length > 1" means a repetition.
    sent.push([path, Date.now() - started]);
    return answer(path, headers.Authorization);
  });
  // A serial number together with a home that is not initialized means that the home is loading.
  // That is the default for the tests, and the one state in which a busy service may be waited for
  // longer than a minute.
  Object.assign(application, { inBackground: false, initialized: false });
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('1');
  signIn('ann');
});

afterEach(() => {
  // Fails what is still parked and takes away an open terms prompt, so that neither reaches the
  // next test.
  cancelQueue();
  vi.useRealTimers();
});

// Each row has the pauses between requests, not times since the start: controllerOffline goes out
// at 0, 5000, 15,000 and 30,000 ms, four requests for three waits. The last two codes are not
// repeated at all.
test.each([
  ['unknownError', [2000], []],
  ['controllerOffline', [5000, 10_000, 15_000], ['shcDisconnected']],
  ['communicationFailed', [5000, 10_000, 15_000], ['shcDisconnected']],
  ['configurationLocked', [2000, 5000, 15_000, 30_000], []],
  ['serviceUnavailable', [5000, 20_000, 30_000], []],
  ['userAlreadyExist', [], []],
  ['brokenPipe', [], []],
] as const)('%s is repeated after %j ms, then fails with its record', async (name, waits, actionsRaised) => {
  // Numbering the answers shows which record the caller gets: that of the last refusal, so "no. 4"
  // after three waits.
  answer = () => refuse(codes[name], { description: `no. ${sent.length}` });
  const outcome = outcomeOf(get('device'));
  await vi.runAllTimersAsync();
  expect((await outcome).failure).toMatchObject({
    errorcode: codes[name],
    description: `no. ${waits.length + 1}`,
  });
  const gaps = times()
    .slice(1)
    .map((time, index) => time - times()[index]!);
  expect(gaps).toEqual(waits);
  expect(raised.map(([action]) => action)).toEqual(actionsRaised);
});

test('who asks again himself learns of each failure at once, offline too; only a token is renewed for him', async () => {
  const once = (timeout?: number) => outcomeOf(askOnce(() => get('device'), timeout));
  // No timer is advanced in this loop. A handler that waited, even for the one second of
  // Retry-After, would leave the test hanging.
  for (const code of [codes.serviceUnavailable, codes.controllerOffline, codes.serviceBusy]) {
    answer = () => refuse(code, {}, { 'Retry-After': '1' });
    expect((await once()).failure.errorcode).toBe(code);
  }
  // The fourth request. With the queue on, an ordinary call would be parked until withoutQueue;
  // this one has to fail while the queue is still on.
  withQueue();
  expect((await once()).failure.errorcode).toBe(codes.serviceBusy);
  withoutQueue();
  expect([sent.length, raised]).toEqual([4, []]);

  expireToken(async () => (signIn('ann'), true));
  expect(await once()).toBe(`Bearer ${Credentials.accessToken}`);
  answer = () => new Promise(() => {});
  // The answer never comes, so only the limit of 1000 ms given to askOnce can end the call.
  const hanging = once(1000);
  await vi.advanceTimersByTimeAsync(1000);
  expect((await hanging).failure.errorcode).toBe(codes.serviceTimeout);

  // What follows the first answer is asked for as always.
  answer = () => (sent.length > 1 ? Response.json('ok') : refuse(codes.unknownError));
  // The request starts a second after the callback has begun, when the mark for asking once no
  // longer applies. It is refused, waits the usual 2000 ms for unknownError and then succeeds.
  const later = askOnce(async () => {
    await afterASecond(() => {});
    sent = [];
    return get('device');
  });
  await vi.runAllTimersAsync();
  expect(await later).toBe('ok');
});

test('each code has a schedule of its own', async () => {
  // Odd requests get one code, even ones the other. The seventh is the fourth controllerOffline;
  // three earlier ones have used up its three waits, while the three communicationFailed between
  // them counted only for their own schedule.
  answer = () => refuse(sent.length % 2 ? codes.controllerOffline : codes.communicationFailed);
  const outcome = outcomeOf(get('device'));
  await vi.runAllTimersAsync();
  expect((await outcome).failure.errorcode).toBe(codes.controllerOffline);
  expect(sent).toHaveLength(7);
});

test('a repeated connection conflict and a refused token request fail with plain messages', async () => {
  answer = () => refuse(codes.connectionAlreadyExist);
  const conflict = await outcomeOf(get('device'));
  expect(conflict.failure).toEqual(
    new Error(`The error ${codes.connectionAlreadyExist} was already seen and cannot be ignored.`),
  );
  // The conflict is retried without any pause, and just once.
  expect(times()).toEqual([0, 0]);
  // The token has an hour left and is the current one, so there is no ground to renew it: the call
  // fails at once with the description as its message.
  answer = () => refuse(codes.invalidTokenRequest, { description: 'Wrong code' });
  expect((await outcomeOf(get('device'))).failure).toEqual(new Error('Wrong code'));
  expect(raised).toEqual([]);
});

test('a lost session is set up once by asking for the status, and no PIN in an address is logged', async () => {
  answer = (path) => {
    if (path === 'status') return Response.json({});
    // The third request is the repeated first one; by then the status has been asked for and the
    // session counts as known.
    return sent.length > 1 ? Response.json('ok') : refuse(codes.sessionNotFound);
  };
  expect(await get('wifikey/1234')).toBe('ok');
  expect(paths()).toEqual(['1234', 'status', '1234']);
  expect(String(vi.mocked(log.info).mock.calls)).not.toContain('1234');
  sent = [];
  // Now the status is refused, too. Its request starts with sessionNotFound already marked as
  // seen, so it doesn't ask for the status itself, and its failure ends the first call without a
  // repetition.
  answer = () => refuse(codes.sessionNotFound);
  expect((await outcomeOf(get('device'))).failure.errorcode).toBe(codes.sessionNotFound);
  expect(paths()).toEqual(['device', 'status']);
});

test('who is refused what the app has offered him may have other rights by now', async () => {
  answer = () => refuse(codes.accessNotAllowed);
  expect((await outcomeOf(get('device'))).failure.errorcode).toBe(codes.accessNotAllowed);
  // The call fails all the same: the rights are read for later, not for a retry.
  expect(readRightsAnew).toHaveBeenCalledOnce();
});

// The takeover depends on an entry in the data list with exactly the authentication message.
// Another value, or data that is no list, must neither show it nor make the handler throw
// something other than the record.
test.each([
  ['userHasNoShc', undefined, 'InvalidTokenRequest'],
  ['shcInvalidOperation', [{ value: generalStatic.authenticationErrorMessage }], 'SessionNotFound'],
  ['shcInvalidOperation', [{ value: 'else' }], undefined],
  ['shcInvalidOperation', 'no list', undefined],
] as const)('%s with %j shows the takeover %s', async (name, data, takeOver) => {
  answer = () => refuse(codes[name], { data });
  expect((await outcomeOf(get('device'))).failure.errorcode).toBe(codes[name]);
  expect(raised).toEqual(takeOver ? [['newTakeOver', takeOver]] : []);
});

test('a late answer about a unit that its owner has given up meanwhile is no news', async () => {
  answer = () => {
    // The token changes while the request is under way, so the refusal concerns a token that is no
    // longer in use.
    signIn('ann');
    return refuse(codes.userHasNoShc);
  };
  expect((await outcomeOf(get('device'))).failure.errorcode).toBe(codes.userHasNoShc);
  expect(raised).toEqual([]);
});

// Zero is raised to the least wait of one second, and text that is neither number nor date gives
// five. A date is measured against the Date header if there is one: in the last row both are far
// behind the phone, yet 7 seconds apart. By the phone's clock that wait would be negative and end
// up as one second.
test.each([
  ['3', 3000],
  ['0', 1000],
  ['soon', 5000],
  [new Date(1_800_000_007_000).toUTCString(), 7000],
  // The phone's clock is wrong.
  [new Date(1_700_000_007_000).toUTCString(), 7000, new Date(1_700_000_000_000).toUTCString()],
])('a busy back end is left alone for "Retry-After: %s"', async (retryAfter, wait, date = '') => {
  const headers = { 'Retry-After': retryAfter, Date: date };
  answer = () => (sent.length > 1 ? Response.json('ok') : refuse(codes.serviceBusy, {}, headers));
  const outcome = get('device');
  await vi.runAllTimersAsync();
  expect(await outcome).toBe('ok');
  expect(times()).toEqual([0, wait]);
});

// 1800 seconds are beyond the limit of a minute, which holds in both rows: in the first the home
// is initialized, in the second there is no serial number, so no home is loading. The call fails
// before any takeover is shown.
test.each([
  ['a home that is there', true, '1'],
  ['a sign-in or a set-up', false, ''],
])('one service that is busy for long does not cover %s', async (_case, initialized, serialNumber) => {
  answer = () => refuse(codes.serviceBusy, {}, { 'Retry-After': '1800' });
  application.initialized = initialized;
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue(serialNumber);
  expect((await outcomeOf(get('insights'))).failure.errorcode).toBe(codes.serviceBusy);
  expect(raised).toEqual([]);
});

test('beside a home that is there, a busy service is waited for without a notice, and for a minute at most', async () => {
  application.initialized = true;
  answer = () => refuse(codes.serviceBusy, {}, { 'Retry-After': '25' });
  const reading = outcomeOf(get('insights'));
  const saving = outcomeOf(requestServerApi('PUT', 'device/1'));
  await vi.runAllTimersAsync();
  expect((await reading).failure.errorcode).toBe(codes.serviceBusy);
  expect((await saving).failure.errorcode).toBe(codes.serviceBusy);
  // The waits of one call are added up: 25 and 50 seconds are within the minute, 75 are not, so
  // the third refusal is final.
  expect(times()).toEqual([0, 0, 25_000, 25_000, 50_000, 50_000]);
  // Whoever saves waits, and sees why.
  expect(raised[0]).toEqual(['newTakeOver', 'HeavyLoad']);
  // One for each wait of the PUT, at 0 and at 25 seconds. The GET beside it adds none, and the
  // third refusal fails before the notice.
  expect(raised.filter(([action]) => action === 'newTakeOver')).toHaveLength(2);
  expect(raised.at(-1)).toEqual(['deleteTakeOver', 'HeavyLoad']);
});

// These calls have to be sent as silent ones. Without that mark the writing ones would raise the
// takeover, and during a load, the second case, they would wait beyond the minute.
test.each([true, false])(
  'what the home can do without covers nothing while its service is busy (home is there: %s)',
  async (initialized) => {
    application.initialized = initialized;
    answer = () => refuse(codes.serviceBusy, {}, { 'Retry-After': '40' });
    const filters = { type: '[]' };
    const outcomes = Promise.all(
      [
        home.putMessage('{"read":true}', 'm1'),
        home.takeSnapshotFromCamera({} as ActionDto),
        data.putUserStorageData([]),
        data.deleteUserStorage(),
        account.postSubscription('ann', 'GCM', 'phone', 'token', filters),
        account.putSubscription('ann', 'GCM', 'phone', 'token', 's1', filters),
        account.unsubscribeFromPushNotifications('s2'),
      ].map(outcomeOf),
    );
    await vi.runAllTimersAsync();
    for (const { failure } of await outcomes) expect(failure.errorcode).toBe(codes.serviceBusy);
    // One wait of 40 seconds is allowed; a second would make 80. So no request goes out later than
    // that, even while the home is loading.
    expect(Math.max(...times())).toBe(40_000);
    expect(raised).toEqual([]);
  },
);

test('the takeover of a busy back end stays until the last waiting call has settled', async () => {
  const waits: Record<string, string> = { a: '1', b: '4' };
  // The current request is the last entry of the paths, so it is cut off to find out whether the
  // path was asked for before. The first time it is busy, the second time it fails for good.
  answer = (path) =>
    waits[path] && !paths().slice(0, -1).includes(path)
      ? refuse(codes.serviceBusy, {}, { 'Retry-After': waits[path] })
      : refuse(codes.entityNotFound);
  const outcomes = Promise.all(['a', 'b'].map((path) => outcomeOf(get(path))));
  // Call a has settled after one second, but b waits until 4000 ms. One millisecond before that
  // the takeover must still be there.
  await vi.advanceTimersByTimeAsync(3999);
  expect(raised.some(([action]) => action === 'deleteTakeOver')).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(raised.at(-1)).toEqual(['deleteTakeOver', 'HeavyLoad']);
  expect((await outcomes).map(({ failure }) => failure.errorcode)).toEqual(
    Array(2).fill(codes.entityNotFound),
  );
  // Without a Retry-After header there is nothing to wait for: the call fails at once and no
  // takeover appears.
  answer = () => refuse(codes.serviceBusy);
  raised = [];
  expect((await outcomeOf(get('c'))).failure.errorcode).toBe(codes.serviceBusy);
  expect(raised).toEqual([]);
});

test('the takeover does not wait for the calls of a user who has signed out', async () => {
  const waits: Record<string, string> = { a: '600', b: '1' };
  // True when the first entry of this path is the newest one, that is, when it is asked for the
  // first time.
  answer = (path) =>
    paths().indexOf(path) === sent.length - 1
      ? refuse(codes.serviceBusy, {}, { 'Retry-After': waits[path]! })
      : Response.json('ok');
  void outcomeOf(get('a'));
  // Lets the refusal of a arrive, so that it waits as ann's call before bob signs in.
  await vi.advanceTimersByTimeAsync(0);
  signIn('bob');
  // Drops the notice raised for ann; what follows belongs to bob alone.
  raised = [];
  const outcome = get('b');
  await vi.advanceTimersByTimeAsync(1000);
  expect(await outcome).toBe('ok');
  expect(raised).toEqual([
    ['newTakeOver', 'HeavyLoad'],
    ['deleteTakeOver', 'HeavyLoad'],
  ]);
  // Lets the 600 seconds of a pass as well, so that it leaves the set of busy calls, which
  // outlives the test.
  await vi.runAllTimersAsync();
});

/** Refuses every token but the current one, once `refreshToken` has run. */
function expireToken(refresh: () => Promise<boolean>, code = codes.tokenLifeTimeExpired): void {
  // The token at the moment of this call is the one refused, so a sign-in that is to count as old
  // must come before it. Any other token is sent back as the result, which shows with which one a
  // request went out.
  const old = Credentials.accessToken;
  answer = (_path, token) =>
    token === `Bearer ${old}` ? refuse(code, { description: 'Old token' }) : Response.json(token);
  vi.mocked(platformAdapter.refreshToken).mockReset().mockImplementation(refresh);
}
const afterASecond = <T>(work: () => T | Promise<T>): Promise<T> =>
  new Promise((resolve) => setTimeout(() => resolve(work()), 1000));

test('calls that find the token expired share one refresh and go out again in their order', async () => {
  vi.mocked(openConnection).mockClear();
  expireToken(() => afterASecond(() => (signIn('ann'), true)));
  const outcomes = [get('a'), get('b')];
  await vi.advanceTimersByTimeAsync(500);
  // Sent halfway through the refresh, still with the old token. Its refusal must join the waiting
  // calls and not start a second refresh.
  outcomes.push(get('c'));
  await vi.runAllTimersAsync();
  expect(await Promise.all(outcomes)).toEqual(Array(3).fill(`Bearer ${Credentials.accessToken}`));
  expect(paths()).toEqual(['a', 'b', 'c', 'a', 'b', 'c']);
  expect(platformAdapter.refreshToken).toHaveBeenCalledOnce();
  expect(openConnection).toHaveBeenCalledOnce();
  expect(raised).toEqual([]);
});

test('a token renewed while the app is paused opens no event stream', async () => {
  vi.mocked(openConnection).mockClear();
  expireToken(() => afterASecond(() => (signIn('ann'), true)));
  const outcome = get('a');
  // Set after the request has gone out but before the refresh ends: what counts is the state of
  // the app when the new token arrives.
  application.inBackground = true;
  await vi.runAllTimersAsync();
  await outcome;
  expect(openConnection).not.toHaveBeenCalled();
});

test('a call whose refusal comes after the refresh goes out with the new token, without another refresh', async () => {
  expireToken(async () => (signIn('ann'), true));
  const refuseOld = answer;
  // The refusal of the second request is held back for a second. By then the refresh for a is
  // over, so the call only has to take over the newer token.
  answer = (path, token) =>
    sent.length === 2 ? afterASecond(() => refuseOld(path, token)) : refuseOld(path, token);
  const outcomes = [get('a'), get('slow')];
  await vi.runAllTimersAsync();
  expect(await Promise.all(outcomes)).toEqual(Array(2).fill(`Bearer ${Credentials.accessToken}`));
  expect(platformAdapter.refreshToken).toHaveBeenCalledOnce();
});

test('a call whose refusal comes when the next token has expired too waits for a fresh one', async () => {
  expireToken(async () => (signIn('ann'), true));
  // Judges by the clock, not by the token: whatever is sent is refused as long as the current
  // token has run out.
  answer = () => (Credentials.isExpired ? refuse(codes.tokenLifeTimeExpired) : Response.json('ok'));
  signIn('ann', -1);
  const outcome = outcomeOf(get('a'));
  // The request carries the token before this one, so there is a newer token when the refusal
  // comes. As that has run out as well, it must not be used for the retry.
  signIn('ann', -1);
  await vi.runAllTimersAsync();
  expect(await outcome).toBe('ok');
  expect(raised).toEqual([]);
});

test('a call with other credentials keeps them after a refresh', async () => {
  expireToken(async () => true);
  answer = (_path, token) => (sent.length > 1 ? Response.json(token) : refuse(codes.tokenLifeTimeExpired));
  // The refresh only gives the sign to go on; the "Basic" value is not replaced by the access
  // token.
  expect(await requestServerAuth('POST', 'token', 0, '{}', {}, 'Basic', 'client')).toBe('Basic client');
});

// The sign-in ends only when the refresh itself is refused or impossible. A failure with an error
// record, as with a broken connection, says nothing about the refresh token, so the user stays
// signed in.
test.each([
  ['answers false', async () => false, [['logout']]],
  ['finds no refresh token', () => Promise.reject(new Error('No value')), [['logout']]],
  ['cannot reach the server', () => Promise.reject({ errorcode: codes.brokenPipe }), []],
])('a refresh that %s fails the waiting calls', async (_case, refresh, consequence) => {
  expireToken(refresh);
  const [first, second] = await Promise.all(['a', 'b'].map((path) => outcomeOf(get(path))));
  expect([first.failure.errorcode, second.failure.errorcode]).toEqual(
    Array(2).fill(codes.tokenLifeTimeExpired),
  );
  // Each call fails with its own refusal, not with one object shared by all that waited.
  expect(first.failure).not.toBe(second.failure);
  expect(raised).toEqual(consequence);
});

test('a service that calls every token expired fails alone, and gets another one only after a minute', async () => {
  expireToken(async () => (signIn('ann'), true));
  const isRight = answer;
  answer = (path, token) => (path === 'wrong' ? refuse(codes.tokenLifeTimeExpired) : isRight(path, token));
  const ask = async () => (await outcomeOf(get('wrong'))).failure.errorcode;
  const renewals = () => vi.mocked(platformAdapter.refreshToken).mock.calls.length;
  // The first question fetches a token, which is refused as well and then kept for a minute. At
  // 59,999 ms it is still kept, so the second question fails without a refresh; one millisecond
  // later the third may fetch another.
  for (const [wait, total] of [
    [0, 1],
    [59_999, 1],
    [1, 2],
  ] as const) {
    await vi.advanceTimersByTimeAsync(wait);
    expect([await ask(), renewals()]).toEqual([codes.tokenLifeTimeExpired, total]);
  }
  // The token refused by one service goes on working for the others.
  expect(await get('other')).toBe(`Bearer ${Credentials.accessToken}`);
  expect(raised).toEqual([]);
});

test('a token that nobody knows any more is renewed once it has run out, for all who wait', async () => {
  expireToken(() => afterASecond(() => (signIn('ann'), true)), codes.invalidTokenRequest);
  expect((await outcomeOf(get('a'))).failure).toEqual(new Error('Old token'));
  // Moves the clock past the hour that the token is valid, without running timers. The same
  // refusal now leads to a refresh, where it was final a line before.
  vi.setSystemTime(Date.now() + 3_600_001);
  const refuseOld = answer;
  // The refusal takes two seconds, the refresh one. So slow finds a valid new token when it is
  // refused, and must use it without fetching another.
  answer = (path, token) =>
    path === 'slow' ? afterASecond(() => afterASecond(() => refuseOld(path, token))) : refuseOld(path, token);
  const outcomes = ['a', 'b', 'slow'].map(get);
  await vi.runAllTimersAsync();
  expect(await Promise.all(outcomes)).toEqual(Array(3).fill(`Bearer ${Credentials.accessToken}`));
  expect(platformAdapter.refreshToken).toHaveBeenCalledOnce();
});

test('a call refused with a token that nobody knows, and that gets no new one, fails with an exception: nothing was done', async () => {
  signIn('ann', -1);
  expireToken(async () => false, codes.invalidTokenRequest);
  expect((await outcomeOf(get('a'))).failure).toBeInstanceOf(Error);
});

test('other credentials that nobody knows have no token renewed', async () => {
  signIn('ann', -1);
  expireToken(async () => true);
  // The user's own token has run out, which would allow a refresh for a Bearer call. The
  // credentials refused are others, so it must not count.
  answer = () => refuse(codes.invalidTokenRequest, { description: 'Wrong client' });
  const call = requestServerAuth('POST', 'token', 0, '{}', {}, 'Basic', 'client');
  expect((await outcomeOf(call)).failure).toEqual(new Error('Wrong client'));
  expect(platformAdapter.refreshToken).not.toHaveBeenCalled();
});

// Two hours are 480 questions, 15 seconds apart. A token called expired is kept for a minute,
// which gives 120 renewals. One called unknown is kept for an hour, which gives 2, also when the
// phone's clock makes it look expired from the start.
test.each([
  ['tokenLifeTimeExpired', 'right', 3600, 120],
  ['tokenLifeTimeExpired', 'ahead', -1, 120],
  ['invalidTokenRequest', 'right', 3600, 2],
  ['invalidTokenRequest', 'ahead', -1, 2],
] as const)(
  'a service that answers each token with %s, asked for two hours by a phone whose clock is %s',
  async (name, _clock, secondsLeft, renewals) => {
    signIn('ann', -1);
    expireToken(async () => (signIn('ann', secondsLeft), true));
    answer = (path) => (path === 'late' ? afterASecond(() => refuse(codes[name])) : refuse(codes[name]));
    for (let question = 0; question < 480; question++) {
      // Every 75 seconds a refusal comes a second late, perhaps after a renewal. It must not add
      // one. It can't be awaited, as its second passes only when the timers are advanced below.
      if (question % 5 === 0) void outcomeOf(get('late'));
      await outcomeOf(get('message'));
      await vi.advanceTimersByTimeAsync(15_000);
    }
    expect(platformAdapter.refreshToken).toHaveBeenCalledTimes(renewals);
    expect(raised).toEqual([]);
  },
);

test('a token that ran out again during a long wait is renewed once more', async () => {
  expireToken(async () => true);
  // The second expiry follows a downtime with a wait of 5 seconds, not directly the first refresh.
  // So it counts as a new expiry and not as a refusal of the fresh token.
  const answers = [codes.tokenLifeTimeExpired, codes.serviceUnavailable, codes.tokenLifeTimeExpired];
  answer = () => (answers.length ? refuse(answers.shift()!) : Response.json('ok'));
  const outcome = get('a');
  await vi.runAllTimersAsync();
  expect(await outcome).toBe('ok');
  expect(raised).toEqual([]);
});

test('a time-out after the refresh ends no sign-in, even when the token ran out meanwhile', async () => {
  expireToken(async () => (signIn('ann', -1), true));
  // The repeated request gets no answer, so the request layer's own time limit has to end it. The
  // failure then bears the code of the first refusal, and nobody is signed out.
  answer = () => (sent.length > 1 ? new Promise(() => {}) : refuse(codes.tokenLifeTimeExpired));
  const outcome = outcomeOf(get('a'));
  await vi.runAllTimersAsync();
  expect((await outcome).failure.errorcode).toBe(codes.tokenLifeTimeExpired);
  expect(raised).toEqual([]);
});

test('a refresh that fails after somebody else has signed in leaves that user alone', async () => {
  // The answer false would normally end the sign-in. It comes at 1000 ms, when bob has been signed
  // in for half a second.
  expireToken(() => afterASecond(() => false));
  const outcome = outcomeOf(get('a'));
  await vi.advanceTimersByTimeAsync(500);
  signIn('bob');
  await vi.runAllTimersAsync();
  expect((await outcome).failure.errorcode).toBe(codes.tokenLifeTimeExpired);
  expect(sent).toHaveLength(1);
  expect(raised).toEqual([]);
});

test('what fails offline waits, and goes out again in its order with the usual handling', async () => {
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  withQueue();
  // The queue is switched on and off twice each, which must not send the parked calls twice.
  withQueue();
  const outcomes = ['a', 'b', 'c'].map((path) => outcomeOf(get(path)));
  // With the stop option the call is not parked: it fails while the queue is on, after its one
  // request.
  const stopped = outcomeOf(requestServerApi('GET', 'd', 0, '', false, { stop: true }));
  expect((await stopped).failure.errorcode).toBe(codes.brokenPipe);
  await vi.advanceTimersByTimeAsync(60_000);
  // A minute offline brings no repetition: the four are the first attempts of a, b, c and d.
  expect(sent).toHaveLength(4);
  answer = (path) => (path === 'b' ? refuse(codes.entityNotFound) : Response.json(path));
  withoutQueue();
  withoutQueue();
  const [a, b, c] = await Promise.all(outcomes);
  // The failure of b is its own; c still goes out after it.
  expect([a, b.failure.errorcode, c]).toEqual(['a', codes.entityNotFound, 'c']);
  expect(paths().slice(4)).toEqual(['a', 'b', 'c']);
});

test('a save that has waited for the network goes out alone', async () => {
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  withQueue();
  const saved = assure({ send: () => get('save'), read: () => get('stored'), isIn: () => true });
  await vi.advanceTimersByTimeAsync(1_800_000);
  sent = [];
  answer = () => Response.json('ok');
  withoutQueue();
  await saved;
  // After half an hour without a network the stored value is not read to find out whether the save
  // got through: the answer to the save itself settles it.
  expect(paths()).toEqual(['save']);
});

test('a call parked with an expired token gets a new one before it goes out again', async () => {
  expireToken(async () => (signIn('ann'), true));
  withQueue();
  const outcome = get('a');
  await vi.advanceTimersByTimeAsync(0);
  // While the queue is on, even a refusal by the server is parked, so no refresh is tried without
  // a network.
  expect(platformAdapter.refreshToken).not.toHaveBeenCalled();
  withoutQueue();
  expect(await outcome).toBe(`Bearer ${Credentials.accessToken}`);
  expect(raised).toEqual([]);
});

test('a sign-out fails what is parked; what was left reaches no other account', async () => {
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  withQueue();
  const dropped = outcomeOf(get('a'));
  await vi.advanceTimersByTimeAsync(0);
  cancelQueue();
  expect((await dropped).failure.errorcode).toBe(codes.brokenPipe);
  withQueue();
  const left = outcomeOf(get('b'));
  await vi.advanceTimersByTimeAsync(0);
  // Call b was parked by ann. When the queue is switched off for bob, it must fail without being
  // sent, so the paths end with its first attempt.
  signIn('bob');
  withoutQueue();
  expect((await left).failure.errorcode).toBe(codes.brokenPipe);
  expect(paths()).toEqual(['a', 'b']);
});

/** One prompt for all; the test answers it. */
function openTermsPrompt() {
  // Set only when acceptTerms is called. The functions returned look it up when they are used, so
  // a test must let the first refusal arrive before it accepts or ignores.
  let settle!: { accept: () => void; ignore: () => void };
  vi.mocked(acceptTerms)
    .mockReset()
    .mockImplementation(
      () =>
        new Promise(
          (resolve, reject) => (settle = { accept: () => resolve(undefined), ignore: () => reject() }),
        ),
    );
  return { accept: () => settle.accept(), ignore: () => settle.ignore() };
}

test('new terms are shown once for all refused calls, which then go out again', async () => {
  const prompt = openTermsPrompt();
  answer = () => refuse(codes.termsAndConditions);
  const outcomes = ['a', 'b'].map((path) => outcomeOf(get(path)));
  await vi.advanceTimersByTimeAsync(0);
  expect(acceptTerms).toHaveBeenCalledOnce();
  // Accepting helps a only. Call b is refused for the terms again and fails with that, instead of
  // opening a second prompt.
  answer = (path) => (path === 'a' ? Response.json('ok') : refuse(codes.termsAndConditions));
  prompt.accept();
  const [a, b] = await Promise.all(outcomes);
  expect([a, b.failure.errorcode]).toEqual(['ok', codes.termsAndConditions]);
  expect(paths()).toEqual(['a', 'b', 'a', 'b']);
  expect(acceptTerms).toHaveBeenCalledOnce();
});

test.each(['ignored', 'taken away by a sign-out'])(
  'calls fail with their records when the terms are %s',
  async (how) => {
    const prompt = openTermsPrompt();
    answer = (path) => refuse(codes.termsAndConditions, { description: path });
    const outcomes = ['a', 'b'].map((path) => outcomeOf(get(path)));
    await vi.advanceTimersByTimeAsync(0);
    if (how === 'ignored') prompt.ignore();
    else cancelQueue();
    const records: ErrorRecord[] = (await Promise.all(outcomes)).map(({ failure }) => failure);
    expect(records.map(({ description }) => description)).toEqual(['a', 'b']);
    // A prompt that has ended must not block the next one. This call stays unanswered until
    // cancelQueue in afterEach ends it.
    void outcomeOf(get('c'));
    await vi.advanceTimersByTimeAsync(0);
    expect(acceptTerms).toHaveBeenCalledTimes(2);
  },
);

test('a unit of another version: its owner is asked for the terms once, however often the load meets it', async () => {
  answer = () => Response.json([{}]);
  vi.mocked(isShcOwner).mockReturnValue(true);
  const asked = Promise.withResolvers<void>();
  // The first check stays open until the test resolves it, so the third call meets a run under
  // way. The second check, for the last part of the test, is declined.
  vi.mocked(checkTerms).mockReset().mockReturnValueOnce(asked.promise).mockRejectedValueOnce(undefined);
  const handled = [handleVersionMismatchError(), handleVersionMismatchError()];
  await vi.waitFor(() => expect(checkTerms).toHaveBeenCalledOnce());
  handled.push(handleVersionMismatchError());
  asked.resolve();
  await Promise.all(handled);
  expect(checkTerms).toHaveBeenCalledOnce();
  // Their unit is left only when they say so there.
  expect(NavigationHistoryCache.items).toEqual(['/home', '/settings', '/migrate']);
  expect(raised).toEqual([]);

  // Declined: the user must be able to go on.
  await handleVersionMismatchError();
  expect(raised).toEqual([['newTakeOver', 'LoginError']]);
});
