/*
 * Runs the navigation history in a real browser and compares what the app believes with the
 * entries and the address that the browser reports. The tests share one page and one history, so
 * each begins with the entries left by those before it, and their order matters. The browser moves
 * in a later turn, so after a step the tests wait for "popstate" or poll until the expected state
 * is there.
 */
import { expect, test, vi } from 'vitest';
import { redirectAfterLogin } from '../signIn/authentication.ts';
import { NavigationHistory, NavigationHistoryCache } from './navigationHistoryCache.ts';

/**
 * To be called before the step that it waits for, as the event would otherwise be missed.
 */
const arrival = () => new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));

test('a sign-in leaves nothing behind it, a page that is opened again keeps its way back', async () => {
  NavigationHistoryCache.goThrough(['/landingScreenWizard', '/load/code/state']);
  const arrived = arrival();
  redirectAfterLogin();
  // The browser is still on its way.
  NavigationHistoryCache.goInto('/home');
  NavigationHistoryCache.goTo('/settings');
  await arrived;
  // The two moves made on the way were kept and carried out on arrival, in their order. None of
  // the sign-in's entries is left.
  expect(navigation.entries().map(({ url }) => new URL(url!).hash)).toEqual(['#/home', '#/settings']);

  redirectAfterLogin('L3NldHRpbmdz');
  // This time the new page takes the place of "/settings" only, and "/home" stays behind it.
  expect(NavigationHistoryCache.items).toEqual(['/home', '/loading/L3NldHRpbmdz']);
  const returned = arrival();
  NavigationHistoryCache.goBack();
  await returned;
  expect(location.hash).toBe('#/home');
});

test('who holds the step back gets it, and the app still moves by itself', async () => {
  const history = NavigationHistoryCache.getHistoryObj();
  NavigationHistoryCache.goThrough(['/devices', '/device/a']);
  const onBack = vi.fn();
  const letGo = history.holdBack(onBack);
  // Called on the browser itself, this is like the phone's back key: the history has not been told
  // and takes it for the user's step.
  window.history.back();
  await expect.poll(() => onBack.mock.calls.length).toBe(1);
  // The browser had already gone back, so the history leads it forward again. The app's own place
  // has not changed in the meantime.
  await expect.poll(() => location.hash).toBe('#/device/a');
  expect(history.location.pathname).toBe('/device/a');

  // The same step, but asked for by the app, so it passes although the holder is still there.
  NavigationHistoryCache.goBack();
  await expect.poll(() => history.location.pathname).toBe('/devices');
  expect(onBack).toHaveBeenCalledOnce();
  letGo();
});

test('on the first page, too, where a step back would leave the app', async () => {
  NavigationHistoryCache.clear();
  NavigationHistoryCache.goInto('/home');
  const places = () => navigation.entries().map(({ url }) => new URL(url!).hash);
  // The browser stands on its first entry now, which the test needs as its start.
  await expect.poll(() => navigation.canGoBack).toBe(false);
  const onBack = vi.fn();
  const letGo = NavigationHistoryCache.getHistoryObj().holdBack(onBack);
  // Holding back has laid a spare entry above the first one, so a step back stays within the page.
  await expect.poll(() => navigation.canGoBack).toBe(true);
  // Twice, as the browser must return to the spare entry after the first step for the second to be
  // caught as well.
  for (const times of [1, 2]) {
    window.history.back();
    await expect.poll(() => onBack.mock.calls.length).toBe(times);
    await expect.poll(() => navigation.canGoBack).toBe(true);
  }
  letGo();
  // With the last holder gone, the browser is led from the spare entry down to the first.
  await expect.poll(() => navigation.canGoBack).toBe(false);

  // A link of a dialog leads on before the dialog has gone.
  const letGoAgain = NavigationHistoryCache.getHistoryObj().holdBack(onBack);
  await expect.poll(() => navigation.canGoBack).toBe(true);
  NavigationHistoryCache.goTo('/devices');
  letGoAgain();
  // The push waited until the browser was back on the first entry. The new entry then replaced the
  // spare one, which would otherwise show up as a second "#/home".
  await expect.poll(places).toEqual(['#/home', '#/devices']);
});

test('a link from outside leads on, also while the browser is still on its way back', async () => {
  const history = NavigationHistoryCache.getHistoryObj();
  NavigationHistoryCache.clear();
  NavigationHistoryCache.goInto('/home');
  await expect.poll(() => navigation.canGoBack).toBe(false);
  const letGo = history.holdBack(() => {});
  await expect.poll(() => navigation.canGoBack).toBe(true);
  letGo();
  // Lets the queued microtask run, so that the browser is on its way to the first entry when the
  // address changes in the next line.
  await Promise.resolve();
  location.hash = '#/messages';
  await expect.poll(() => history.location.pathname).toBe('/messages');
  const places = () => navigation.entries().map(({ url }) => new URL(url!).hash);
  await expect.poll(places).toEqual(['#/home', '#/messages']);
  expect(location.hash).toBe('#/messages');
});

test('the user has asked for a page after a tap, but neither by a link from outside nor by a step back', async () => {
  const history = NavigationHistoryCache.getHistoryObj();
  // Also compares the path, so that the answer for another page cannot pass for the expected one.
  // Where false is expected, the path has been checked or set just before.
  const isAskedFor = (path: string) =>
    history.location.pathname === path && NavigationHistoryCache.isAskedFor();
  document.body.click();
  NavigationHistoryCache.goTo('/wizard');
  // What was begun by the tap may take its time, and lead on twice.
  NavigationHistoryCache.goInto('/save');
  expect(isAskedFor('/save')).toBe(true);

  location.hash = '#/link';
  await expect.poll(() => history.location.pathname).toBe('/link');
  document.body.click();
  // The mark is set when a place is reached. A tap made afterwards counts for the next place, not
  // for this one.
  expect(isAskedFor('/link')).toBe(false);
  location.hash = '#/detour';
  await expect.poll(() => history.location.pathname).toBe('/detour');
  NavigationHistoryCache.goInto('/delete');
  // The second link has wiped out the tap made on the page before.
  expect(isAskedFor('/delete')).toBe(false);

  document.body.click();
  NavigationHistoryCache.goTo('/delete/again');
  expect(isAskedFor('/delete/again')).toBe(true);
  NavigationHistoryCache.goBackTo('/save');
  await expect.poll(() => history.location.pathname).toBe('/save');
  // A step back is never asked for, even though a tap came before it.
  expect(isAskedFor('/save')).toBe(false);
  // There the app may wait for something else than a tap, such as the button of a central unit.
  NavigationHistoryCache.goInto('/register');
  // The step back has not wiped out that tap, so it still counts for the page that follows.
  expect(isAskedFor('/register')).toBe(true);
});

test('a link from outside to a page visited before is a step forward', async () => {
  NavigationHistoryCache.goThrough(['/devices', '/device/a', '/reports']);
  // Only what is added after this point is compared, as "/devices" is in the list already.
  const { length } = NavigationHistoryCache.items;
  location.hash = '#/devices';
  await expect.poll(() => NavigationHistoryCache.items.slice(length)).toEqual(['/devices']);
  // The earlier places are still behind the link and can be reached.
  NavigationHistoryCache.goBackTo('/device/a');
  await expect.poll(() => location.hash).toBe('#/device/a');
});

test('a way back to a page that the browser has forgotten leads there all the same', async () => {
  // With "/scenarios" these make 51 places, one more than the 50 entries that Chromium keeps.
  const devices = Array.from({ length: 50 }, (_, index) => `/device/${index}`);
  NavigationHistoryCache.goThrough(['/scenarios', ...devices]);
  NavigationHistoryCache.goBackTo('/scenarios');
  await expect.poll(() => location.hash).toBe('#/scenarios');
  NavigationHistoryCache.goBackTo('/device/9');
  await expect.poll(() => location.hash).toBe('#/device/9');
});

// Last: from here on there are two histories, which would fight over a step back that is held.
test('the way back outlasts a reload', () => {
  NavigationHistoryCache.goThrough(['/devices', '/device/a']);
  // A second history in the same page has only the browser's entries to go by, just as after a
  // reload.
  const afterReload = new NavigationHistory();
  // Only the last two, as places from earlier tests lie before them.
  expect(afterReload.items.slice(-2)).toEqual(['/devices', '/device/a']);
  expect(afterReload.getBackUrl()).toBe('/devices');
});

test('the phone’s back key finds its place among pages visited twice, also forward', async () => {
  const history = NavigationHistoryCache.getHistoryObj();
  NavigationHistoryCache.goInto('/home');
  // Entries of earlier tests may lie below, so positions are counted from here: "/home" is 0 and
  // "/device/b" will be 4.
  const start = NavigationHistoryCache.currentIndex;
  NavigationHistoryCache.goThrough(['/devices', '/device/a', '/devices', '/device/b']);
  // The path alone would not do, as "/devices" is at position 1 and at position 3.
  const shown = () => [history.location.pathname, NavigationHistoryCache.currentIndex - start];
  const places = ['/home', '/devices', '/device/a', '/devices'];
  for (const place of [3, 2, 1, 2, 3, 2, 1]) {
    // The distance from the place shown: from 4 to 3 it is -1, and later from 1 to 2 it is +1, a
    // step forward.
    window.history.go(place - (NavigationHistoryCache.currentIndex - start));
    await expect.poll(shown).toEqual([places[place], place]);
  }
  NavigationHistoryCache.goBackTo('/home');
  await expect.poll(shown).toEqual(['/home', 0]);
});
