/*
 * Runs the flows of the in-app browser against a fake one, and checks when the browser is visible,
 * when the waiting overlay is up and how the promise of a flow ends. The stubbed `nativePhone`
 * puts each opened browser into `browsers`, in the order of opening. A test starts a flow, plays
 * the phone by reporting events to that browser, and then awaits the flow. A promise that rejects
 * with `undefined` means a closed page, one that rejects with an error means a page that could not
 * be used.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { InAppBrowserEvent } from '../phone/phone.ts';
import { redirectToChangePassword, redirectToTermsAndCondition } from './accountRedirects.ts';
import {
  changePassword,
  closeInAppBrowser,
  signIn,
  openInApp,
  signUp,
  termsAndConditions,
  yieldToAlarm,
} from './inAppBrowserFlows.ts';

const back = 'https://app.example/return';
const { generalStatic } = staticConfig;

/**
 * Stands in for the browser window of the phone. It loads nothing: `state` tells what was last
 * asked of it, and a test reports by hand that a page has come or failed.
 */
class FakeBrowser {
  readonly address: string;
  readonly options?: string;
  /**
   * The options are not interpreted, so a `hidden` seen in a test comes from a call of `hide`, not
   * from `hidden=yes`.
   */
  state = 'shown';
  #listeners: ((event: InAppBrowserEvent) => void)[] = [];
  constructor(address: string, options?: string) {
    this.address = address;
    this.options = options;
  }
  addEventListener(type: string, listener: (event: InAppBrowserEvent) => void) {
    // One list serves all event types; the wrapper lets through those the listener asked for.
    this.#listeners.push((event) => event.type === type && listener(event));
  }
  show = () => void (this.state = 'shown');
  hide = () => void (this.state = 'hidden');
  close = () => {
    if (this.state === 'closed') return;
    // Set before the event goes out: a listener that closes the browser again on `exit` then stops
    // at the check above instead of calling itself without end.
    this.state = 'closed';
    this.report({ type: 'exit', url: this.address });
  };
  report(event: InAppBrowserEvent) {
    for (const listener of this.#listeners) listener(event);
  }
}

let browsers: FakeBrowser[];
const pending = { active: false, onChangePendingState: (active: boolean) => void (pending.active = active) };
listenTo(pending, actions);
/**
 * Counts instead of setting a flag, so a second logout would show as well.
 */
const raised = { logouts: 0, onLogout: () => (raised.logouts += 1) };
listenTo(raised, actions);

beforeEach(() => {
  browsers = [];
  pending.active = false;
  raised.logouts = 0;
  staticConfig.paths.redirectURL = back;
  NavigationHistoryCache.clear();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  vi.stubGlobal('nativePhone', {
    device: {},
    secureStore: { get: async () => undefined, set: async () => {}, remove: async () => {} },
    inAppBrowser: {
      open: (address: string, _target: string, options?: string) => {
        browsers.push(new FakeBrowser(address, options));
        return browsers.at(-1);
      },
    },
  });
});

const begin = () => signIn('https://a.example/authorize?x=1');

test('the browser shows with its first page, and the code leads to the "/load" page', async () => {
  const flow = begin();
  const [browser] = browsers;
  // Nothing is shown before the first page is there; until then the overlay tells the user to
  // wait.
  expect([browser!.state, pending.active]).toEqual(['hidden', true]);
  browser!.report({ type: 'loadstop', url: browser!.address });
  expect([browser!.state, pending.active]).toEqual(['shown', false]);

  const state = entityCache.antiForgeryToken.get();
  // A random UUID of version 4: the third group begins with 4, the fourth with 8, 9, a or b.
  expect(state).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(browser!.address).toBe(`https://a.example/authorize?x=1&state=${state}`);
  browser!.report({ type: 'loadstart', url: `${back}?code=c%2F1&state=${state}` });
  await flow;
  expect(browser!.state).toBe('closed');
  // The code stays percent-encoded in the route. As plain `c/1` its slash would add a path
  // segment, and the state would no longer be the second parameter.
  expect(NavigationHistoryCache.items).toEqual([`/load/c%2F1/${state}`]);
});

test('a redirect without code ends the flow and leads nowhere, even before a page was shown', async () => {
  const flow = begin();
  // Arriving at the return address counts even when it is reported as a load error. With the code
  // of `nameNotResolvedError` the same address is a failure, as the next test shows.
  browsers[0]!.report({ type: 'loaderror', url: back, code: -1 });
  await flow;
  expect(NavigationHistoryCache.items).toEqual([]);
  expect(pending.active).toBe(false);
});

test.each<[string, InAppBrowserEvent, reason: unknown]>([
  ['the user closes it', { type: 'exit', url: '' }, undefined],
  [
    'the network fails',
    { type: 'loaderror', url: back, code: generalStatic.nameNotResolvedError },
    new Error('The page could not be loaded'),
  ],
])('the flow fails when %s', async (_, event, reason) => {
  const flow = begin();
  // An error of some other address, such as a picture within the page, must not end the flow.
  browsers[0]!.report({ type: 'loaderror', url: 'https://a.example/picture', code: -14 });
  expect(browsers[0]!.state).not.toBe('closed');
  browsers[0]!.report(event);
  await expect(flow).rejects.toEqual(reason);
  expect([browsers[0]!.state, pending.active]).toEqual(['closed', false]);
});

test('a page that does not come ends like a lost network, one that has come may be read for long', async () => {
  vi.useFakeTimers();
  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it comes. Otherwise Vitest would report it as unhandled.
  const late = expect(begin()).rejects.toThrow('could not be loaded');
  await vi.advanceTimersByTimeAsync(30_000);
  await late;
  expect([browsers[0]!.state, pending.active]).toEqual(['closed', false]);

  const closed = expect(begin()).rejects.toBeUndefined();
  browsers[1]!.report({ type: 'loadstop', url: browsers[1]!.address });
  // Ten minutes, far beyond the 30 seconds a page has to appear. The first `loadstop` has ended
  // that limit.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(browsers[1]!.state).toBe('shown');
  closeInAppBrowser();
  await closed;
  vi.useRealTimers();
});

test('a page of the account counts as loaded when it is there, not the one that asks for it', async () => {
  vi.useFakeTimers();
  const declined = expect(termsAndConditions('https://a.example/tac', 'token', 'de-DE')).rejects.toThrow();
  // The first address is the page that posts the token to the account service. Its `loadstop` must
  // neither show the browser nor stop the clock, so the flow still fails after 30 seconds.
  browsers[0]!.report({ type: 'loadstop', url: browsers[0]!.address });
  expect([browsers[0]!.state, pending.active]).toEqual(['hidden', true]);
  await vi.advanceTimersByTimeAsync(30_000);
  await declined;
  expect([browsers[0]!.state, pending.active]).toEqual(['closed', false]);

  const changed = changePassword('https://a.example/password', 'token', 'de-DE');
  browsers[1]!.report({ type: 'loadstop', url: browsers[1]!.address });
  // Now the answer of the account service is there, which is what shows the browser.
  browsers[1]!.report({ type: 'loadstop', url: 'https://a.example/password' });
  expect([browsers[1]!.state, pending.active]).toEqual(['shown', false]);
  browsers[1]!.report({ type: 'loadstart', url: back });
  await changed;
  vi.useRealTimers();
});

test('the browser gives way to an alarm, and comes back once its page is there', async () => {
  const closed = expect(begin()).rejects.toBeUndefined();
  const [browser] = browsers;
  yieldToAlarm(true);
  // The page is ready but has to stay hidden while the alarm lasts. The flow remembers it, so the
  // end of the alarm is enough to show it.
  browser!.report({ type: 'loadstop', url: browser!.address });
  expect(browser!.state).toBe('hidden');
  yieldToAlarm(false);
  expect(browser!.state).toBe('shown');
  closeInAppBrowser();
  await closed;
});

test('so does a page that a plug-in opens before or during the alarm, until the user closes it', () => {
  yieldToAlarm(true);
  openInApp('https://a.example/help');
  const [browser] = browsers;
  expect(browser!.state).toBe('hidden');
  const states = [false, true].map((hasAlarm) => {
    yieldToAlarm(hasAlarm);
    return browser!.state;
  });
  expect(states).toEqual(['shown', 'hidden']);
  browser!.close();
  // The end of an alarm must not bring back a browser that the user has closed.
  yieldToAlarm(false);
  expect(browser!.state).toBe('closed');
});

test('a new flow ends the one that runs, and keeps its own overlay', async () => {
  const first = begin();
  const second = termsAndConditions('https://a.example/tac', 'token', 'de-DE');
  await expect(first).rejects.toBeUndefined();
  // The end of the first flow must not lower the pending state, which by now belongs to the
  // second.
  expect([browsers[0]!.state, browsers[1]!.state, pending.active]).toEqual(['closed', 'hidden', true]);
  expect(browsers[1]!.options).toBe('location=no,hidden=yes,toolbar=no');
  closeInAppBrowser();
  await expect(second).rejects.toBeUndefined();
});

test('who asks for the terms while their page is open waits for the same page', async () => {
  const answers = [redirectToTermsAndCondition(), redirectToTermsAndCondition()];
  // The browser opens after the attempt to renew the token, which is asynchronous, so the test
  // polls. Its length of one proves that both calls share a page.
  await expect.poll(() => browsers).toHaveLength(1);
  browsers[0]!.report({ type: 'loadstart', url: back });
  await Promise.all(answers);
  // The shared promise is forgotten once it has settled, so a later request opens a page of its
  // own.
  const later = expect(redirectToTermsAndCondition()).rejects.toBeUndefined();
  await expect.poll(() => browsers).toHaveLength(2);
  closeInAppBrowser();
  await later;
});

test.each([
  ['terms', redirectToTermsAndCondition],
  ['password', redirectToChangePassword],
])('who goes on in the page of the %s after the end of its token gets it anew', async (_, open) => {
  // Fakes the date alone, because `expect.poll` needs real timers to go on.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const lifetime = 3_600_000;
  vi.spyOn(Credentials, 'lifetime', 'get').mockReturnValue(lifetime);
  const done = open();
  await expect.poll(() => browsers).toHaveLength(1);
  // The faked date stands still between the steps, so the pages arrive after 0, 3,600,000 and
  // 3,600,001 milliseconds. Exactly at the lifetime the page still stays; one millisecond later
  // the browser is closed.
  const states = [0, lifetime, 1].map((wait) => {
    vi.setSystemTime(Date.now() + wait);
    browsers[0]!.report({ type: 'loadstop', url: 'https://a.example/page' });
    return browsers[0]!.state;
  });
  expect(states).toEqual(['shown', 'shown', 'closed']);
  // The flow has failed with `TokenEnded`, upon which `withNewToken` runs again from the start and
  // opens a second browser.
  await expect.poll(() => browsers).toHaveLength(2);
  browsers[1]!.report({ type: 'loadstop', url: 'https://a.example/page' });
  // Back in the app it's never too late.
  vi.setSystemTime(Date.now() + 2 * lifetime);
  browsers[1]!.report({ type: 'loadstop', url: back });
  await done;
  expect(browsers).toHaveLength(2);
});

test('a page whose token has run out is not opened without a new one: it has no way out', async () => {
  // With no renewed token and the present one run out, `withNewToken` throws before it opens
  // anything. The overlay it raised for the renewal is already down by then.
  vi.spyOn(Credentials, 'isExpired', 'get').mockReturnValue(true);
  await expect(redirectToTermsAndCondition()).rejects.toThrow('new token');
  expect([browsers, pending.active]).toEqual([[], false]);
});

test.each([
  ['declined terms', () => termsAndConditions('https://a.example/tac', 'token', 'de-DE')],
  ['a cancelled sign-up', () => signUp('https://a.example/signup')],
])('%s end as if their page had been closed', async (_, open) => {
  const flow = open();
  browsers[0]!.report({ type: 'loadstart', url: `${back}?error_description=cancelled` });
  await expect(flow).rejects.toBeUndefined();
});

test('a changed password signs out, an aborted change does not', async () => {
  const aborted = changePassword('https://a.example/password', 'token', 'de-DE');
  const reason = generalStatic.passwordChangeAborted;
  // An aborted change comes back as an error description too, but this reason lets the flow
  // resolve, without a logout.
  browsers[0]!.report({ type: 'loadstart', url: `${back}?error_description=${reason}` });
  await aborted;
  expect(raised.logouts).toBe(0);
  const changed = changePassword('https://a.example/password', 'token', 'de-DE');
  browsers[1]!.report({ type: 'loadstart', url: back });
  await changed;
  expect(raised.logouts).toBe(1);
});

test('no sign-in code and no token reaches the log', async () => {
  const info = vi.spyOn(log, 'info').mockImplementation(() => {});
  const flow = termsAndConditions('https://a.example/tac', 'secret-token', 'de-DE');
  // The address of this first page holds the token within its base64 text, so the log may keep no
  // more of it than `data:`. From the return address the whole query is cut.
  browsers[0]!.report({ type: 'loadstart', url: browsers[0]!.address });
  browsers[0]!.report({ type: 'loadstart', url: `${back}?code=secret-code&state=x` });
  await flow;
  expect(info.mock.calls[0]).toEqual(['InAppBrowserEvent', { type: 'loadstart', url: 'data:' }]);
  expect(info.mock.calls[1]).toEqual(['InAppBrowserEvent', { type: 'loadstart', url: back }]);
});
