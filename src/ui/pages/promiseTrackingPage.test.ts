/*
 * Tests the promise and timer handling of `PromiseTrackingPage` without drawing anything: pages
 * are made with `new`, and their life-cycle hooks are called by hand. Fake timers decide when
 * deferred work runs. Advancing them asynchronously, even by 0, also lets settled promises reach
 * their handlers, which is why many checks come right after such a step.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { PromiseTrackingPage } from './promiseTrackingPage.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Stands in for React's mounting. Only the first hook is called, so `componentDidMount` doesn't
 * run.
 */
function shownPage(): PromiseTrackingPage {
  const page = new PromiseTrackingPage({});
  page.UNSAFE_componentWillMount();
  return page;
}

test('navigation comes after the call and outlives the page', () => {
  // Replaced, so that no real navigation happens and the calls can be counted.
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(() => {});
  const page = shownPage();
  page.goTo('/devices');
  expect(goTo).not.toHaveBeenCalled();
  page.componentWillUnmount();
  // The navigation waits in a plain `setTimeout`, not among the page's own handles, so unmounting
  // hasn't cancelled it.
  vi.runAllTimers();
  expect(goTo.mock.calls).toEqual([['/devices']]);
});

test('nothing that was started reaches a page that is gone', async () => {
  const page = shownPage();
  const late = vi.fn();
  const answer = Promise.withResolvers<string>();
  page.watch(answer.promise).then(late, late);
  page.defer(late, 100);
  page.repeat(late, 100);
  page.componentWillUnmount();
  // Started after the end, this one is cancelled at once by `repeat` itself.
  page.repeat(late, 100);
  answer.resolve('answer');
  await vi.advanceTimersByTimeAsync(1000);
  // The one call is the rejection of the watched promise; neither timer has fired in 1000 ms,
  // though their time was 100.
  expect(late.mock.calls).toEqual([[{ canceled: true }]]);
  expect(page.componentIsMounted()).toBe(false);
});

test('code that is about the page alone goes on while it is there, and hears nothing after it', async () => {
  const page = shownPage();
  const told: unknown[] = [];
  const tell = (outcome: unknown) => told.push(outcome);
  const listen = (work: Promise<string>) => void page.whileHere(work).then(tell, tell);
  listen(Promise.resolve('saved'));
  listen(Promise.reject('refused'));
  await vi.advanceTimersByTimeAsync(0);
  // These two are settled already, but the page goes before their handlers can run.
  listen(Promise.resolve('late'));
  listen(Promise.reject('late'));
  page.componentWillUnmount();
  await vi.advanceTimersByTimeAsync(0);
  expect(told).toEqual(['saved', 'refused']);
});

test('a page goes on working after it has cancelled everything', async () => {
  const page = shownPage();
  const first = vi.fn();
  page.defer(first, 10);
  page.cancelAll();
  const second = vi.fn();
  // `cancelAll` empties the list without marking the page as removed, so new timers work.
  page.defer(second, 10);
  await vi.advanceTimersByTimeAsync(10);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
});

test('a page that stays for days holds no answers', async () => {
  const page = shownPage();
  page.repeat(() => {}, 1000);
  const [timer] = page.promises;
  await Promise.allSettled([page.watch(Promise.resolve('picture')), page.watch(Promise.reject({}))]);
  await vi.advanceTimersByTimeAsync(0);
  // Both watched handles are dropped, the resolved and the rejected one, while the timer stays to
  // be cancelled later.
  expect(page.promises).toEqual([timer]);
});

test('a write resolves with the events that confirm it, however early they come', async () => {
  const page = shownPage();
  const request = Promise.withResolvers<void>();
  const done = vi.fn();
  // An array of confirmations gives an array of results in the same order; both are settled before
  // the request is.
  void page
    .watchWithHandlers(request.promise, [Promise.resolve('saved'), Promise.resolve('sent')])
    .then(done);
  await vi.advanceTimersByTimeAsync(0);
  expect(done).not.toHaveBeenCalled();
  request.resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(done.mock.calls).toEqual([[['saved', 'sent']]]);
});

test('a failed write fails at once, and its waits run out unheard', async () => {
  const page = shownPage();
  const wait = Promise.withResolvers<never>();
  // The rejected request never gets as far as waiting for its confirmation.
  const failure = page.watchWithHandlers(Promise.reject({ errorcode: 1 }), wait.promise);
  await expect(failure).rejects.toEqual({ errorcode: 1 });
  // An unheard rejection would fail the run.
  wait.reject({ errorcode: 2 });
  await vi.advanceTimersByTimeAsync(0);
});

test('leaving during the wait for the event ends the write’s continuation', async () => {
  const page = shownPage();
  const event = Promise.withResolvers<string>();
  const goOn = vi.fn();
  // The request has succeeded, so the page leaves while only the event is awaited. The empty
  // handler takes the cancellation.
  page.watchWithHandlers(Promise.resolve(), event.promise).then(goOn, () => {});
  await vi.advanceTimersByTimeAsync(0);
  page.componentWillUnmount();
  event.resolve('updated');
  await vi.advanceTimersByTimeAsync(0);
  expect(goOn).not.toHaveBeenCalled();
});

test('"whenAll" waits for what is watched, not for timers, and never fails', async () => {
  const page = shownPage();
  const answer = Promise.withResolvers<void>();
  page.watch(answer.promise).catch(() => {});
  page.repeat(() => {}, 1000);
  const done = vi.fn();
  void page.whenAll().then(done);
  await vi.advanceTimersByTimeAsync(10);
  expect(done).not.toHaveBeenCalled();
  answer.reject({ errorcode: 1 });
  await vi.advanceTimersByTimeAsync(0);
  // `whenAll` picks the handles made by `watch` and waits for them to settle, so the rejection
  // still ends in a plain resolve.
  expect(done.mock.calls).toEqual([[undefined]]);
});
