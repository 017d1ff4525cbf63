/*
 * Checks the sign-in and the addresses and tokens given to the account pages, with the network and
 * the platform adapter replaced where a test needs it. Two listeners record what the actions
 * announce, so that a test can tell whether somebody was signed in and whether the waiting overlay
 * is still up. The configuration and these records are shared by the tests and changed in place,
 * which is why they are set anew before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { TokenClaims } from '../data/transport/tokenClaims.ts';
import { withoutSecrets } from '../data/usage/usageTelemetry.ts';
import { log } from '../log/log.ts';
import { languageService } from '../text/languageService.ts';
import {
  redirectToChangePassword,
  redirectToLogin,
  redirectToSignUp,
  redirectToTermsAndCondition,
} from './accountRedirects.ts';
import { login } from './authentication.ts';
import { platformAdapter } from './platformAdapter.ts';

const signedIn: unknown[] = [];
let pending = false;
listenTo({ onLogin: (token: unknown) => signedIn.push(token) }, systemActions);
listenTo({ onChangePendingState: (active: boolean) => void (pending = active) }, actions);

const { constants, paths } = staticConfig;
/**
 * Has the form of a JSON Web Token: three parts between dots, with the claims as base64 in the
 * middle. Header and signature are empty, as these tests need the claims alone.
 */
const access = `.${btoa('{"sub":"ann"}')}.`;
/**
 * Builds a new response for each call, because a body can be read once. The unused parameters give
 * `mock.calls` its types, so that the tests can read the request at index 1.
 */
const answer = (body: object, status = 200) =>
  vi.fn((_url: string, _init: RequestInit) => Promise.resolve(Response.json(body, { status })));

beforeEach(() => {
  signedIn.length = 0;
  pending = false;
  Object.assign(constants, { local: false, azure: false, clientId: 'app', encodedClient: 'YXBwOg==' });
  Object.assign(paths, {
    redirectURL: 'https://app.example/return',
    authServerIp: 'https://a',
    apiServerIp: 'https://b',
  });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
});

test('a code is exchanged for the token that signs in', async () => {
  const fetched = answer({ access_token: access, expires_in: 60, refresh_token: 'r' });
  vi.stubGlobal('fetch', fetched);
  // Stands for a page left by someone else on the same phone. A successful login has to clear it,
  // or the new user would be led there.
  entityCache.pageLeftMemory.set('/device/of-the-former-user');
  await login({ code: 'a/b=' });
  expect(fetched.mock.calls[0]![1].body).toBe(
    '{"Code":"a/b=","Grant_Type":"authorization_code","Redirect_Uri":"https://app.example/return"}',
  );
  expect(new Headers(fetched.mock.calls[0]![1].headers).get('Authorization')).toBe('Basic YXBwOg==');
  expect(signedIn).toEqual([{ access, expires: 60, refresh: 'r' }]);
  expect(entityCache.pageLeftMemory.get()).toBeUndefined();
});

test('name and password work in local builds alone, without a scope', async () => {
  const credentials = { userName: 'ann', password: 'p' };
  // With `local` off, a password is turned down while the body is prepared, before the overlay
  // goes up or a request is sent.
  await expect(login({ credentials })).rejects.toThrow('Invalid login parameters');
  await expect(login()).rejects.toThrow('Invalid login parameters');
  constants.local = true;
  const fetched = answer({ access_token: access, expires_in: 60, refresh_token: 'r' });
  vi.stubGlobal('fetch', fetched);
  await login({ credentials });
  expect(fetched.mock.calls[0]![1].body).toBe('{"UserName":"ann","Password":"p","Grant_Type":"password"}');
});

test.each([
  ['a refusal', answer({ errorcode: staticConfig.errorCodes.invalidTokenRequest }, 400)],
  ['an unreadable token', answer({ access_token: 'x', expires_in: 60 })],
])('%s takes the overlay away and signs nobody in', async (_, fetched) => {
  vi.stubGlobal('fetch', fetched);
  // The refusal carries no access token and `x` can't be read as one, so both cases fail before
  // the login action is raised. The `catch` in `login` then lowers the pending state and passes
  // the error on.
  await expect(login({ code: 'c' })).rejects.toBeDefined();
  expect([pending, signedIn]).toEqual([false, []]);
});

test('the account pages get their addresses, with other paths on the other host', async () => {
  languageService.setLanguage('de');
  // A rejection with `undefined` is the sign of a closed page. `redirectToLogin` turns it into the
  // outcome `closed`, so the `await` below doesn't throw.
  const signIn = vi.spyOn(platformAdapter.redirectTo, 'login').mockRejectedValue(undefined);
  const signUp = vi.spyOn(platformAdapter.redirectTo, 'signUp').mockResolvedValue();
  const back = 'https%3A%2F%2Fapp.example%2Freturn';
  // The loop assigns straight to the configuration: the first round runs with `azure` off and gets
  // the extra path, the second with it on and gets none.
  for (constants.azure of [false, true]) {
    await redirectToLogin();
    await redirectToSignUp();
  }
  const authorize = `/authorize?response_type=code&client_id=app&redirect_uri=${back}&scope=&lang=de-DE`;
  expect(signIn.mock.calls).toEqual([[`https://a/AUTH${authorize}`], [`https://a${authorize}`]]);
  const register = `/signup?clientId=app&redirectUrl=${back}&lang=de-DE&caller=app`;
  expect(signUp.mock.calls).toEqual([[`https://b/account/1.1${register}`], [`https://b${register}`]]);
});

test('only the terms page tells its caller that it was closed', async () => {
  vi.spyOn(platformAdapter.redirectTo, 'termsAndConditions').mockRejectedValue(undefined);
  // This redirect isn't wrapped in `quietly`, so the bare `undefined` reaches the caller instead
  // of becoming an outcome.
  await expect(redirectToTermsAndCondition()).rejects.toBeUndefined();
});

test.each([
  ['changePassword', redirectToChangePassword],
  ['termsAndConditions', () => redirectToTermsAndCondition().catch(() => 'closed')],
] as const)(
  'the page of %s gets a new token, that of now in an outage, and does not open after a sign-out',
  async (page, open) => {
    // The suffix lands behind the last dot, in the signature part. The tokens can be told apart
    // while their claims stay readable.
    const hold = (refresh: string) =>
      Credentials.setCredentials(new TokenClaims({ access: access + refresh, refresh, expires: 60 }));
    const handed: string[] = [];
    vi.spyOn(platformAdapter.redirectTo, page).mockImplementation(
      async (_address, token) => void handed.push(token),
    );
    const renew = vi.spyOn(platformAdapter, 'refreshToken');
    hold('old');
    // The renewal fails, but the token held has not run out, so the page opens with the old one.
    renew.mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.brokenPipe });
    await open();
    // A phone whose clock is ahead takes each token for one that has run out.
    vi.spyOn(Credentials, 'isExpired', 'get').mockReturnValue(true);
    // Stores the new token first and then reports success. With `isExpired` forced to true, that
    // success is what lets the page open.
    renew.mockImplementationOnce(async () => (hold('new'), true));
    await open();
    expect(handed).toEqual([`${access}old`, `${access}new`]);
    // Signs out in the middle of the renewal. `isSameUser` then says no, and the flow rejects with
    // `undefined` before it opens a page, which both callers see as `closed`.
    renew.mockImplementationOnce(async () => (Credentials.setCredentials(), false));
    expect(await open()).toBe('closed');
    expect([handed.length, pending]).toEqual([2, false]);
  },
);

test('telemetry records neither tokens nor sign-in codes', () => {
  // The route after `#` is cut to its first segment, since `/load/c/s` carries the code and the
  // state as path segments. The header is dropped although its name is in lower case.
  expect(
    withoutSecrets({
      headers: { authorization: 'Bearer t', Accept: '*' },
      address: 'https://x/?code=c#/load/c/s',
    }),
  ).toEqual({ headers: { Accept: '*' }, address: 'https://x/#/load' });
  expect(withoutSecrets({ address: 'https://x/?code=c&state=s' }).address).toBe('https://x/');
  expect(withoutSecrets({ address: 'https://x/api/v1/wifikey/1234' }).address).not.toContain('1234');
});
