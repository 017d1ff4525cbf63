/*
 * Drives `refreshSignIn` against a stubbed `fetch` and a faked clock, from the request to the
 * credentials that are in use afterwards. The tests separate three outcomes: true when a usable
 * token is installed, false when the sign-in is over, and a rejection with an error record when
 * the server is out of reach. They also cover a sign-out or another sign-in while the answer is
 * still on its way. Each test starts signed in with the refresh token "first" and queues its
 * answers before it asks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { type LoginToken, TokenClaims } from '../data/transport/tokenClaims.ts';
import { log } from '../log/log.ts';
import { abandonTokenRefresh, refreshSignIn } from './tokenRefresh.ts';

/**
 * The claims sit as base64 JSON between the two dots. The refresh text is repeated as the last
 * part, so tokens with different refresh texts differ in their access part, too.
 */
const token = (refresh: string, sub = 'ann@x.de'): LoginToken => ({
  access: `.${btoa(JSON.stringify({ sub, exp: 0 }))}.${refresh}`,
  refresh,
  expires: 60,
});
/**
 * Called without a token, it signs out.
 */
const signIn = (next?: LoginToken) => Credentials.setCredentials(next && new TokenClaims(next));
// In the place of the application store.
listenTo({ onLogin: signIn }, systemActions);

/**
 * Each request takes the next answer from the front. One request more than planned finds the queue
 * empty and throws.
 */
const answers: (() => Promise<Response>)[] = [];
const fetched = vi.fn((_url: string, _init: RequestInit) => answers.shift()!());
/**
 * An empty refresh text becomes undefined, which JSON leaves out: so a test gets an answer without
 * that field.
 */
const granted =
  ({ access, refresh, expires }: LoginToken) =>
  async () =>
    Response.json({ access_token: access, refresh_token: refresh || undefined, expires_in: expires });
const refused = (errorcode: number) => async () => Response.json({ errorcode }, { status: 400 });
const answered = (body: string, type: string, status: number) => async () =>
  new Response(body, { status, headers: { 'Content-Type': type } });
const networkFailure = () => Promise.reject(new TypeError('no network'));

beforeEach(() => {
  vi.useFakeTimers();
  answers.length = 0;
  fetched.mockClear();
  vi.stubGlobal('fetch', fetched);
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  signIn(token('first'));
});
afterEach(() => {
  // The running refresh is state of the module: one left over would be handed to the first caller
  // of the next test.
  abandonTokenRefresh();
  vi.useRealTimers();
});

test('all who ask share one refresh, and find the new token installed', async () => {
  answers.push(granted(token('second')));
  // All three calls are made before the first answer can arrive, so the second and third find the
  // refresh running.
  const all = [refreshSignIn(), refreshSignIn(), refreshSignIn()];
  expect(await Promise.all(all)).toEqual([true, true, true]);
  expect(fetched).toHaveBeenCalledOnce();
  expect(JSON.parse(fetched.mock.calls[0]![1].body as string)).toEqual({
    Grant_Type: 'refresh_token',
    Refresh_Token: 'first',
  });
  expect(Credentials.refreshToken).toBe('second');
});

test('an answer without a refresh token leaves the old one in use', async () => {
  answers.push(granted({ ...token('second'), refresh: '' }));
  await refreshSignIn();
  expect(Credentials.refreshToken).toBe('first');
});

test('short failures are repeated after 1 s and 3 s; a longer one does not count as a refusal', async () => {
  answers.push(networkFailure, refused(staticConfig.errorCodes.serviceUnavailable), granted(token('second')));
  const saved = refreshSignIn();
  // One millisecond before the first pause ends there is still one request. The next 3001 ms
  // complete the 4000 ms that both pauses take together.
  await vi.advanceTimersByTimeAsync(999);
  expect(fetched).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(3001);
  expect(await saved).toBe(true);

  answers.push(networkFailure, networkFailure, networkFailure);
  const unreachable = expect(refreshSignIn()).rejects.toMatchObject({
    errorcode: staticConfig.errorCodes.brokenPipe,
  });
  await vi.advanceTimersByTimeAsync(4000);
  await unreachable;
  // Three requests from the first round and three from the second: after the third failure no
  // further one follows.
  expect(fetched).toHaveBeenCalledTimes(6);
});

test.each([
  ['a gateway that answers in JSON', '{"message":"Internal server error"}', 'application/json', 502],
  ['a gateway that answers with a page', '<html>', 'text/html', 502],
  ['too many requests', '{"message":"Slow down"}', 'application/json', 429],
  ['a page in place of a token', '<html>', 'text/html', 200],
])('%s signs nobody out', async (_case, body, type, status) => {
  // One answer for the first try and one for each of the two repeats.
  answers.push(...Array(3).fill(answered(body, type, status)));
  const unreachable = expect(refreshSignIn()).rejects.toMatchObject({
    errorcode: staticConfig.errorCodes.brokenPipe,
  });
  await vi.advanceTimersByTimeAsync(4000);
  await unreachable;
});

test('a refusal, or a token that cannot be read, ends it at once', async () => {
  answers.push(refused(staticConfig.errorCodes.invalidTokenRequest));
  expect(await refreshSignIn()).toBe(false);
  // No `errorcode` comes with this one, so the status 400 has to mark it as a refusal.
  answers.push(answered('{"error":"invalid_grant"}', 'application/json', 400));
  expect(await refreshSignIn()).toBe(false);
  answers.push(granted({ ...token('second'), access: 'unreadable' }));
  expect(await refreshSignIn()).toBe(false);
  // Neither a refusal nor an unreadable token touches the credentials: signing out is left to the
  // caller.
  expect(Credentials.refreshToken).toBe('first');
});

test('a sign-out ends the waiting, and a late answer signs nobody in', async () => {
  const late = Promise.withResolvers<Response>();
  answers.push(() => late.promise);
  const refresh = refreshSignIn();
  signIn();
  abandonTokenRefresh();
  // The answer is still outstanding here: "false" comes from `abandonTokenRefresh`, not from the
  // server.
  expect(await refresh).toBe(false);
  late.resolve(await granted(token('second'))());
  // Long enough for both pauses, so a repeat that was wrongly planned would show as well.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(Credentials.refreshToken).toBeUndefined();
  await expect(refreshSignIn()).rejects.toThrow('No value');
});

test('another sign-in meanwhile counts as success, and stays', async () => {
  const late = Promise.withResolvers<Response>();
  answers.push(() => late.promise);
  const refresh = refreshSignIn();
  signIn(token('of ben', 'ben@x.de'));
  // The answer belongs to "first", but "of ben" is in its place by now. The refresh therefore
  // drops it, and reports true because a token exists.
  late.resolve(await granted(token('second'))());
  expect(await refresh).toBe(true);
  expect(Credentials.accountName).toBe('ben@x.de');
});
