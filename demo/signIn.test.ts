/*
 * Checks signing in, tokens, terms and injected faults over real HTTP requests. One home serves
 * all tests and is reset before each, which clears faults and token settings. Plain fetches play
 * the browser on the sign-in pages, while TestClient plays the app that trades codes for tokens.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { errorCodes } from '../src/config/errorCodes.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { TestClient } from './testClient.ts';

let home: DemoHome;
beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
beforeEach(() => home.reset());
afterAll(() => home.stop());

/**
 * Redirects are not followed, because the tests read the code and the state from the location
 * header.
 */
const post = (path: string, fields: Record<string, string>) =>
  fetch(home.origin + path, { method: 'POST', body: new URLSearchParams(fields), redirect: 'manual' });
const returnAddress = () => `${home.origin}/oauth/return`;

test('the sign-in page ends at the app with a code that works once', async () => {
  // The space in the state shows whether it survives the encoding, both in the query and in the
  // address the browser is sent back to.
  const fields = { redirect_uri: returnAddress(), state: 'a b', lang: 'de-DE' };
  const form = await fetch(`${home.origin}/auth/AUTH/authorize?${new URLSearchParams(fields)}`);
  expect(await form.text()).toContain('Wer meldet sich an?');
  // A wrong password leads back to a page with an alert, not to the app.
  const wrong = await post('/auth/AUTH/authorize', { ...fields, account: 'anna.berg', password: 'wrong' });
  expect(await wrong.text()).toContain('role="alert"');

  const done = await post('/auth/AUTH/authorize', { ...fields, account: 'anna.berg' });
  const address = new URL(done.headers.get('location')!);
  expect(address.href.startsWith(returnAddress())).toBe(true);
  expect(address.searchParams.get('state')).toBe('a b');
  const body = { Code: address.searchParams.get('code'), Grant_Type: 'authorization_code' };
  const client = new TestClient(home.origin);
  expect((await client.requestToken(body)).status).toBe(200);
  expect((await client.get('/account/1.1/user')).accountName).toBe('anna.berg');
  // The same body succeeded above, so only the earlier use of the code can be the reason for this
  // error.
  expect((await client.requestToken(body)).body.errorcode).toBe(errorCodes.invalidTokenRequest);
});

test('codes go to the app and nowhere else', async () => {
  // The path equals that of the app's own return address and only the origin differs, so comparing
  // paths alone would not pass this test.
  const fields = { redirect_uri: 'https://elsewhere.example/oauth/return', account: 'anna.berg' };
  expect((await post('/auth/AUTH/authorize', fields)).status).toBe(400);
});

test('tokens expire, and a refresh token works once', async () => {
  const client = await new TestClient(home.origin).signIn('anna.berg');
  home.tokens({ expireNow: true });
  expect(await client.send('GET', 'device')).toMatchObject({
    status: 401,
    body: { errorcode: errorCodes.tokenLifeTimeExpired },
  });
  await expect(client.listen()).rejects.toBeDefined();

  // The token is copied before the first request, so both requests send the same one even after
  // the client has received new tokens.
  const refresh = { Grant_Type: 'refresh_token', Refresh_Token: client.refreshToken };
  expect((await client.requestToken(refresh)).status).toBe(200);
  expect((await client.send('GET', 'device')).status).toBe(200);
  expect((await client.requestToken(refresh)).body.errorcode).toBe(errorCodes.invalidTokenRequest);

  // A refresh token is no access token: it is answered as invalid, not as expired.
  client.token = client.refreshToken;
  expect((await client.send('GET', 'device')).body.errorcode).toBe(errorCodes.invalidTokenRequest);
});

test('new terms stop changes until they are accepted', async () => {
  const client = await new TestClient(home.origin).signIn('anna.berg');
  home.terms('anna.berg');
  // A function, because the same change is tried before and after the terms are accepted.
  const write = () => client.send('POST', 'location', { id: 'x' });
  expect((await write()).body.errorcode).toBe(errorCodes.termsAndConditions);
  const fields = { token: client.token, language: 'en-US', redirectUrl: returnAddress() };
  // Without an answer the post brings the page with the terms; with "yes" it redirects to the app.
  expect(await (await post('/auth/tac', fields)).text()).toContain('New terms of use');
  expect((await post('/auth/tac', { ...fields, answer: 'yes' })).headers.get('location')).toBe(
    returnAddress(),
  );
  expect((await write()).status).toBe(200);
});

test('faults hit the wanted requests, as often as wanted', async () => {
  const client = await new TestClient(home.origin).signIn('anna.berg');
  // The pattern covers "location" but not "device", and the fault is used up by one request: the
  // second one for "location" succeeds.
  home.fail('GET', '/api/v1/loc*', { errorcode: 7, status: 503, retryAfter: 3 });
  expect((await client.get('device')).length).toBeGreaterThan(40);
  const failed = await client.send('GET', 'location');
  expect(failed).toEqual({ status: 503, body: { errorcode: 7, description: 'Made to fail' } });
  expect((await client.send('GET', 'location')).status).toBe(200);

  home.hold('GET', '/api/v1/status');
  let answered = false;
  const status = client.get('status').then(() => (answered = true));
  // This second request takes a full round trip, time enough for the first to be answered if it
  // were not held.
  await client.get('location');
  expect(answered).toBe(false);
  home.release();
  // If the release did not let the request go, the test would time out here.
  await status;
});
