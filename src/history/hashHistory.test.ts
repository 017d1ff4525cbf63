/*
 * Checks that pushes still reach the address when the browser's Navigation API does not keep up.
 * Plain objects take the place of the window's location, history and navigation, and each case
 * decides through `follow` what navigation does after a push.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const address = 'https://app.example/';
const location = { hash: '', href: '' };
const history = {
  state: null as unknown,
  replaceState(state: unknown, _title: string, hash: string): void {
    this.state = state;
    Object.assign(location, { hash, href: address + hash });
  },
  pushState(state: unknown, title: string, hash: string): void {
    this.replaceState(state, title, hash);
    follow();
  },
};
const first = { key: 'first', index: 0, sameDocument: true, url: '' };
const navigation = {
  currentEntry: first,
  entries: () => [first],
  addEventListener() {},
  // Never settles, so only the time limit of 5000 ms in the history can end such a way.
  traverseTo: () => ({ committed: new Promise(() => {}) }),
};
/** What a sound browser does with each new entry. */
let follow: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  // The history remembers in a module variable that navigation is unusable. Without a fresh module
  // the first case would decide the second.
  vi.resetModules();
  vi.stubGlobal('window', { location, history, navigation, addEventListener() {} });
  history.replaceState(null, '', '#/home');
  first.url = location.href;
  navigation.currentEntry = first;
});
afterEach(() => void vi.useRealTimers());

test.each([
  ['stands still', () => {}, 0],
  [
    'never arrives',
    () => {
      navigation.currentEntry = { ...first, key: 'next', index: 1, url: location.href };
    },
    5000,
  ],
])('pages change with the address where the Navigation API %s', async (_how, onPush, wait) => {
  follow = onPush;
  const { HashHistory } = await import('./hashHistory.ts');
  const places = new HashHistory();
  // As the open menu does.
  const letGo = places.holdBack(() => {});
  // Lets the queued microtask run, in which the history lays its spare entry.
  await vi.advanceTimersByTimeAsync(0);
  letGo();
  places.push('/devices');
  await vi.advanceTimersByTimeAsync(wait);
  places.push('/reports');
  expect([location.hash, places.location.pathname]).toEqual(['#/reports', '/reports']);
});
