/*
 * Exercises the request functions against a stubbed fetch, a fixed clock and captured log lines:
 * what is sent, how answers and failures are read, and when a failed call may be repeated. Most
 * failing calls go through a helper that turns the rejection into a value, whose errorcode and
 * retry are then examined. Credentials and the handler registry are shared module state, so they
 * are put back around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { Credentials } from './credentials.ts';
import { errorHandlerRegistry } from './errorHandlerRegistry.ts';
import { delay } from './promiseUtils.ts';
import {
  type Method,
  requestLocalShc,
  requestServerApi,
  requestServerAuth,
  requestServerResources,
} from './requestLayer.ts';
import { TokenClaims } from './tokenClaims.ts';

const { errorCodes, endpoints } = staticConfig;
const { brokenPipe, controllerOffline, entityNotFound, serviceTimeout, tokenLifeTimeExpired } = errorCodes;

const fetchStub = vi.fn<typeof fetch>();
const lines: unknown[] = [];

/**
 * The expiry claim counts in seconds, hence the division; a negative secondsLeft gives a token
 * that has already expired. The word SECRET in both tokens is what the logging test at the end
 * searches for.
 */
function signIn(accountName: string, secondsLeft = 3600): void {
  const claims = { sub: accountName, exp: Date.now() / 1000 + secondsLeft };
  const access = `SECRET.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.x`;
  Credentials.setCredentials(new TokenClaims({ access, refresh: 'SECRET', expires: 3600 }));
}

const failing = (error: unknown, status = 500) => Response.json(error, { status });
/**
 * Hands over the rejection as a plain value. A call that succeeds fails the test instead of
 * passing as a missing error.
 */
const failureOf = (call: Promise<unknown>): Promise<ErrorRecord> =>
  call.then(
    () => Promise.reject(new Error('The call succeeded')),
    (error) => error,
  );

// The clock stands still unless a test moves it, which makes ages and logged durations exact, such
// as "took: 0ms".
beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  vi.stubGlobal('fetch', fetchStub.mockReset());
  lines.length = 0;
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(log, level).mockImplementation((...line) => void lines.push(line));
  }
  Credentials.setCredentials();
});

// A handler left in the registry would also get the failures of the tests that follow.
afterEach(() => {
  errorHandlerRegistry.withoutHandler(controllerOffline);
  vi.useRealTimers();
});

test('sends address, body and token, and reads the answer as its caller expects it', async () => {
  signIn('ann');
  // Builds a new Response for every call, since a body can be read only once; one shared object
  // would fail at the second request.
  fetchStub.mockImplementation(async () => new Response('{"a":1}'));
  // The leading slash makes no difference to the address, and the body given to a GET is dropped.
  // The last argument of the next call asks for the raw text instead of parsed JSON.
  expect(await requestServerApi('GET', '/device', 0, 'ignored')).toEqual({ a: 1 });
  expect(await requestServerApi('PUT', 'device', 0, '{}', true)).toBe('{"a":1}');
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${Credentials.accessToken}` };
  expect(fetchStub.mock.calls).toMatchObject([
    ['http://localhost/api/v1/device', { method: 'GET', body: undefined, headers }],
    ['http://localhost/api/v1/device', { method: 'PUT', body: '{}', headers }],
  ]);
  // An empty body is a valid raw answer but not valid JSON, so the same call without the flag
  // rejects with the parser's error.
  fetchStub.mockImplementation(async () => new Response(''));
  await expect(requestServerApi('PUT', 'device', 0, '{}', true)).resolves.toBe('');
  await expect(requestServerApi('PUT', 'device', 0, '{}')).rejects.toThrow(SyntaxError);
});

// Covers three cases in order: nobody signed in, a local device while somebody is, and the auth
// server, which gets the scheme and value passed by the caller rather than the stored token.
test('the token goes to the own servers only, and nowhere while signed out', async () => {
  fetchStub.mockImplementation(async () => Response.json({}));
  await requestServerResources('GET', '/hash');
  signIn('ann');
  await requestLocalShc('GET', '10.0.0.7/', 'status');
  await requestServerAuth('POST', 'token', 0, '{}', {}, 'Basic', 'abc');
  const sent = fetchStub.mock.calls.map(([url, init]) => [url, (init!.headers as any).Authorization]);
  expect(sent).toEqual([
    ['http://localhost/resources/hash', undefined],
    ['http://10.0.0.7/status', undefined],
    ['http://localhost/auth/token', 'Basic abc'],
  ]);
});

// URL parsing reads %2E as a dot and a backslash as a slash, drops tabs and trims trailing spaces.
// Each of these paths would therefore lose a segment or otherwise change on its way out.
test.each([
  'device/..',
  'device/%2E./user',
  String.raw`device/x\..\y`,
  '/./user',
  'device/.\t./user',
  'device/.. ',
])('an address that a browser would read as another one is not asked: %j', async (path) => {
  fetchStub.mockImplementation(async () => Response.json({}));
  expect(await failureOf(requestServerApi('DELETE', path))).toMatchObject({
    errorcode: errorCodes.invalidParameter,
  });
  expect(fetchStub).not.toHaveBeenCalled();
  // Dots that are only part of a name, and anything after the question mark, change no segment, so
  // this path must still go out.
  await requestServerApi('GET', String.raw`device/..a/b..?x=\/../`);
  expect(fetchStub).toHaveBeenCalledTimes(1);
});

/**
 * The parameters the request functions have in common, so that a row of the table can name another
 * function than the default.
 */
type Send = (method: 'GET', path: string, timeout: number) => Promise<unknown>;
test.each<[string, number, Error | undefined, number, Send?]>([
  ['a time-out', 3600, undefined, serviceTimeout],
  ['a time-out with an expired token', -1, undefined, tokenLifeTimeExpired],
  ['a network failure with an expired token', -1, new TypeError('Failed to fetch'), brokenPipe],
  // The server would say so of a refresh token.
  ['a time-out of a call that needs no token', -1, undefined, serviceTimeout, requestServerAuth],
])(
  '%s has its own code',
  async (_cause, secondsLeft, networkFailure, errorcode, send: Send = requestServerApi) => {
    signIn('ann', secondsLeft);
    // A promise that never settles plays the silent server, leaving the time-out as the only way
    // to end the call.
    fetchStub.mockImplementation(() =>
      networkFailure ? Promise.reject(networkFailure) : new Promise(() => {}),
    );
    const settled = vi.fn();
    const failure = failureOf(send('GET', 'device', 0)).finally(settled);
    // A timeout of 0 means the default of 30 seconds here: at 29,999 ms only the network failure
    // has settled, one millisecond later the others have too.
    await vi.advanceTimersByTimeAsync(29_999);
    expect(settled).toHaveBeenCalledTimes(networkFailure ? 1 : 0);
    await vi.advanceTimersByTimeAsync(1);
    expect(await failure).toMatchObject({ errorcode, retry: expect.any(Function) });
  },
);

test('an answer that came while the phone slept is taken, whatever the clock says', async () => {
  const answered = Promise.withResolvers<Response>();
  fetchStub.mockReturnValue(answered.promise);
  const answer = requestServerApi('GET', 'device', 0);
  // Moves the clock by ten minutes without running timers, as a sleeping phone does. When the
  // 30-second timer then fires, it is far too late by the clock, and the answer arriving just
  // after it must still count.
  vi.setSystemTime(Date.now() + 600_000);
  await vi.advanceTimersByTimeAsync(30_000);
  answered.resolve(Response.json([1]));
  expect(await answer).toEqual([1]);

  fetchStub.mockReturnValue(new Promise(() => {}));
  const failure = failureOf(requestServerApi('GET', 'device', 0));
  vi.setSystemTime(Date.now() + 600_000);
  // 30,000 ms of waiting plus the extra 1,000 ms granted after a sleep; with no answer in that
  // time either, the call fails.
  await vi.advanceTimersByTimeAsync(31_000);
  expect((await failure).errorcode).toBe(serviceTimeout);
});

test('a long answer may take its time, one that stops midway is a time-out and can be asked for again', async () => {
  // Three pieces at 900 ms each and the close after another 900 make 3,600 ms. That exceeds the
  // limit of 1,000 in total, but no single gap does, so the limit has to count from the latest
  // piece.
  const pieces = ['[', '"ä"', ']'].map((piece) => new TextEncoder().encode(piece));
  const piecemeal = (count: number) => {
    const left = pieces.slice(0, count);
    return new Response(
      new ReadableStream({
        async pull(stream) {
          await delay(900).promise;
          if (left.length) stream.enqueue(left.shift()!);
          else if (count === pieces.length) stream.close();
          else await new Promise(() => {});
        },
      }),
    );
  };
  fetchStub.mockImplementation(async () => piecemeal(3));
  const slow = requestServerApi('GET', 'device', 1000);
  await vi.advanceTimersByTimeAsync(4000);
  expect(await slow).toEqual(['ä']);

  // Applies to one call only: two pieces arrive, then the stream hangs. The retry further down
  // falls back to the complete answer set above.
  fetchStub.mockImplementationOnce(async () => piecemeal(2));
  const stopped = failureOf(requestServerApi('GET', 'device', 1000));
  await vi.advanceTimersByTimeAsync(4000);
  const failure = await stopped;
  expect(failure.errorcode).toBe(serviceTimeout);
  const again = failure.retry!(serviceTimeout);
  await vi.advanceTimersByTimeAsync(4000);
  expect(await again).toEqual(['ä']);
});

test('an answer that breaks off is a network failure, and can be asked for again', async () => {
  // The status and headers arrive normally here; the failure comes only while the body is being
  // read.
  const body = new ReadableStream({ pull: (stream) => stream.error(new TypeError('network error')) });
  fetchStub.mockResolvedValueOnce(new Response(body)).mockResolvedValueOnce(Response.json([1]));
  const failure = await failureOf(requestServerApi('GET', 'device'));
  expect(failure.errorcode).toBe(brokenPipe);
  expect(await failure.retry!(brokenPipe)).toEqual([1]);
});

// None of these bodies is an object that could serve as an error record, whatever the status or
// content type says. The text received is kept in the description.
test.each([
  ['text', new Response('Bad gateway', { status: 502 }), 'Bad gateway'],
  ['nothing', new Response(null, { status: 401 }), ''],
  [
    'broken JSON',
    new Response('{"errorcode":', { status: 500, headers: { 'Content-Type': 'application/json' } }),
    '{"errorcode":',
  ],
  ['null', failing(null), 'null'],
  ['a list', failing([1]), '[1]'],
])('an error answer of %s counts as a network failure', async (_kind, response, text) => {
  fetchStub.mockResolvedValue(response);
  expect(await failureOf(requestServerApi('GET', 'device'))).toMatchObject({
    errorcode: brokenPipe,
    description: `A network error occurred: ${text}`,
    retry: expect.any(Function),
  });
});

// The body decides, not the status: the same 404 is a network failure with only a message, but
// keeps its own code when it carries one. The answer with an error field passes through without a
// code.
test.each([
  [403, { message: 'Forbidden' }, brokenPipe],
  [404, { message: 'No such route' }, brokenPipe],
  [404, { errorcode: entityNotFound }, entityNotFound],
  [400, { error: 'invalid_grant' }, undefined],
])('%i with %o is told as code %s: a gateway refuses for nobody', async (status, body, code) => {
  fetchStub.mockResolvedValue(failing(body, status));
  expect((await failureOf(requestServerApi('GET', 'device'))).errorcode).toBe(code);
});

test('retries send the same record again and share the list of earlier failures', async () => {
  const seen: number[][] = [];
  errorHandlerRegistry.withHandler(controllerOffline, async (context, error) => {
    // Copies the list, because the retries share one that keeps growing; storing the reference
    // would show the final state three times.
    seen.push([...context.errors]);
    // Ends the loop: the handler sees no, one and then two earlier failures, so two retries follow
    // the first attempt and three requests are sent.
    if (context.errors.length === 2) throw error;
    return context.retry(controllerOffline);
  });
  fetchStub.mockImplementation(async () => failing({ errorcode: controllerOffline, data: ['x'], code: 5 }));
  expect(await failureOf(requestServerApi('POST', 'device', 0, '{"id":1}'))).toMatchObject({
    errorcode: controllerOffline,
    data: ['x'],
    code: 5,
  });
  expect(seen).toEqual([[], [controllerOffline], [controllerOffline, controllerOffline]]);
  expect(fetchStub.mock.calls.map(([, init]) => init!.body)).toEqual(Array(3).fill('{"id":1}'));
  // With stop set, the failure goes straight to the caller; the handler is not asked, and the
  // count stays at three.
  await failureOf(requestServerApi('POST', 'device', 0, '{}', false, { stop: true }));
  expect(seen).toHaveLength(3);
});

test('a command is not repeated a minute after the tap, anything else is', async () => {
  fetchStub.mockImplementation(async () => failing({ errorcode: controllerOffline }));
  const { ACTION_PATH, HOME_STATE_PATH } = endpoints.serviceApiEndPoint;
  const fail = (method: Method, path: string) => failureOf(requestServerApi(method, path, 0, '{}'));
  const commands = [await fail('POST', ACTION_PATH), await fail('PUT', HOME_STATE_PATH)];
  const other = await fail('PUT', 'device');
  // Counts how many of the retries really reach fetch. A refused retry rejects as well, so the
  // rejection alone would not tell them apart.
  const again = async (failures: ErrorRecord[]) => {
    fetchStub.mockClear();
    for (const failure of failures) await failureOf(failure.retry!(controllerOffline));
    return fetchStub.mock.calls.length;
  };
  await vi.advanceTimersByTimeAsync(59_999);
  expect(await again(commands)).toBe(2);
  // Completes the 60,000 ms. The age counts from the original call: the repeat sent a millisecond
  // earlier does not give these records a new minute.
  await vi.advanceTimersByTimeAsync(1);
  expect(await again(commands)).toBe(0);
  expect(await again([other])).toBe(1);
});

test('a call of a former account is neither repeated nor handled', async () => {
  const handler = vi.fn(async (_context, error) => Promise.reject(error));
  errorHandlerRegistry.withHandler(controllerOffline, handler);
  fetchStub.mockImplementation(async () => failing({ errorcode: controllerOffline }));
  const signedOut = await failureOf(requestServerApi('GET', 'device'));
  signIn('ann');
  const first = await failureOf(requestServerApi('GET', 'device'));
  // Bob signs in before this answer is dealt with, so it adds a third request but no third handler
  // call.
  const underWay = failureOf(requestServerApi('GET', 'device'));
  signIn('bob');
  await underWay;
  // The refused retry rejects with the very same record, not a copy or a new error.
  expect(await failureOf(first.retry!(controllerOffline))).toBe(first);
  Credentials.setCredentials();
  expect(await failureOf(first.retry!(controllerOffline))).toBe(first);
  // The same user's earlier sign-in has ended all the same.
  signIn('ann');
  expect(await failureOf(first.retry!(controllerOffline))).toBe(first);
  expect(fetchStub).toHaveBeenCalledTimes(3);
  expect(handler).toHaveBeenCalledTimes(2);
  // A call made while signed out belongs to no account, so it may be repeated after a sign-in: the
  // fourth request.
  signIn('bob');
  await failureOf(signedOut.retry!(controllerOffline));
  expect(fetchStub).toHaveBeenCalledTimes(4);
});

test('an answer that comes after somebody else has signed in does not reach its caller', async () => {
  fetchStub.mockImplementation(async () => Response.json({ accountName: 'ann' }));
  signIn('ann');
  const early = requestServerApi('GET', 'user');
  await expect(early).resolves.toEqual({ accountName: 'ann' });
  const late = requestServerApi('GET', 'user');
  // Runs before the pending answer can be processed, as nothing has been awaited since the call.
  // Ann's data must then end in a rejection instead of reaching code that now works for Bob.
  signIn('bob');
  await expect(late).rejects.toThrow('not signed in any more');
});

// Three failures are queued in the order they are used: a network error for the auth call, then an
// error record and a plain page for the two calls of the loop. Each carries the secret in another
// place.
test('no logged line holds a token, a body or the PIN in an address', async () => {
  signIn('ann');
  fetchStub.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const refusal = 'Nothing at /wifikey/SECRET';
  fetchStub.mockResolvedValueOnce(failing({ errorcode: 1, description: refusal, messages: [refusal] }));
  // A browser names the address with the answer.
  const page = Object.defineProperty(new Response(refusal, { status: 404 }), 'url', {
    value: '/wifikey/SECRET',
  });
  fetchStub.mockResolvedValueOnce(page);
  await failureOf(requestServerAuth('POST', 'token', 0, '{"Password":"SECRET"}', {}, 'Basic', 'SECRET'));
  for (let call = 0; call < 2; call++) {
    await failureOf(requestServerApi('GET', `${endpoints.serviceApiEndPoint.WIFI}/SECRET`));
  }
  // Finding these lines proves that logging took place; otherwise the search for the secret below
  // would also succeed on an empty list.
  expect(lines).toContainEqual(['[#2SEC Request Started][POST] /token]']);
  expect(lines).toContainEqual(['[#2SEC Error][POST] /token took: 0ms']);
  expect(lines).toContainEqual(['[#2SEC Response][GET] /wifikey/*** took: 0ms']);
  expect(JSON.stringify(lines)).not.toContain('SECRET');
});
