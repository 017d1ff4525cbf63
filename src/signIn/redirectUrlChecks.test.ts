/*
 * Pins down how addresses of the sign-in are read: how a query is split, which addresses count as
 * the app's own, and how a code gets into the "/load" route. It also covers the page that posts
 * its values, and the base64 helpers with which that page is read here.
 */
import { beforeEach, expect, test } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { fromBase64, toBase64 } from '../text/base64Text.ts';
import { autoPostingPage } from './autoPostingPage.ts';
import { checkForPasswordChangeAbortion, getLoadUrl, isCorrectRedirectUrl } from './redirectUrlChecks.ts';
import { queryStringToJSON } from './urlFormHelpers.ts';

beforeEach(() => {
  staticConfig.paths.redirectURL = 'https://app.example';
});

// A name without "=" gets an empty text, a repeated one keeps its last value, and a value that
// cannot be decoded stays as it came.
test.each([
  ['', {}],
  ['https://a.example/x', {}],
  ['a=1&b=2', {}],
  ['?code=abc==&state=x%20y&empty&code2=', { code: 'abc==', state: 'x y', empty: '', code2: '' }],
  ['?a=1&a=2', { a: '2' }],
  ['https://a.example/?state=s#/auth?code=no', { state: 's' }],
  ['?bad=100%&good=%2F', { bad: '100%', good: '/' }],
])('the query of "%s"', (text, values) => {
  expect(queryStringToJSON(text)).toEqual(values);
});

test.each([
  ['https://app.example/?code=1', true],
  ['https://app.example//x', true],
  ['https://app.example.evil.test/', false],
  ['https://app.example@evil.test/', false],
  ['http://app.example/', false],
  ['https://other.example/?redirect=https://app.example', false],
  ['data:text/html;base64,AAAA', false],
  ['', false],
  [undefined, false],
])('%s sends back to the app: %s', (address, isRedirect) => {
  expect(isCorrectRedirectUrl(address)).toBe(isRedirect);
});

test('codes keep their special characters on the way to the "/load" page', () => {
  // The code is read as "a/b=%" and encoded again, so its slash does not open another segment of
  // the route.
  expect(getLoadUrl('https://app.example/?code=a%2Fb%3D%25&state=s')).toBe('/load/a%2Fb%3D%25/s');
});

test('only the known reason counts as an aborted password change', () => {
  const aborted = staticConfig.generalStatic.passwordChangeAborted;
  expect(checkForPasswordChangeAbortion(`https://app.example/?error_description=${aborted}`)).toBe(true);
  expect(checkForPasswordChangeAbortion('https://app.example/?error_description=other')).toBe(false);
});

test('the posting page holds its values as text, whatever they contain', () => {
  const [, base64] = autoPostingPage('https://a.example/tac?a=1&b=2', { token: '"><script>ü' }).split(',');
  const page = fromBase64(base64!)!;
  expect(page).toContain('action="https://a.example/tac?a=1&amp;b=2"');
  expect(page).toContain('name="token" value="&quot;&gt;&lt;script&gt;ü"');
});

test('base64 keeps every letter, and unreadable text gives nothing', () => {
  expect(fromBase64(toBase64('/editLocation/Küche 🏠'))).toBe('/editLocation/Küche 🏠');
  // "%%%" is no base64 at all. "/w==" is well-formed, so there it is the decoding to text that has
  // to give nothing.
  expect(fromBase64('%%%')).toBeUndefined();
  expect(fromBase64('/w==')).toBeUndefined();
});
