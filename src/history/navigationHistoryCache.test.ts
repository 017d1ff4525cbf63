/*
 * Runs a real `NavigationHistory` on a real `HashHistory` and checks the list of pages, the
 * current index and the back targets. Every test gets a fresh pair, so no visits carry over. The
 * rule tables of the static configuration are shared, so the rules that one test adds are deleted
 * after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { HashHistory } from './hashHistory.ts';
import { NavigationHistory } from './navigationHistoryCache.ts';

let hash: HashHistory;
let cache: NavigationHistory;
const { backOnlyAllowedUrls, backBlackListedUrls } = staticConfig.navigationConfig;

beforeEach(() => {
  hash = new HashHistory();
  cache = new NavigationHistory(hash);
});
afterEach(() => {
  delete backOnlyAllowedUrls.somepage;
  delete backBlackListedUrls.somepage;
});

const visit = (...paths: string[]) => cache.goThrough(paths);
const stack = () => [cache.items, cache.currentIndex];

test('a new page drops the pages ahead', () => {
  visit('/a', '/b');
  cache.goBack();
  expect(stack()).toEqual([['/a', '/b'], 0]);
  cache.goForward();
  expect(cache.currentIndex).toBe(1);
  cache.goBack();
  // From index 0, `goTo` keeps only `['/a']` and appends, so '/b' is gone and '/c' lands at index
  // 1.
  cache.goTo('/c');
  expect(stack()).toEqual([['/a', '/c'], 1]);
  cache.clear();
  cache.goInto('/home');
  expect(stack()).toEqual([['/home'], 0]);
});

test('the ends of the list hold', () => {
  const go = vi.spyOn(hash, 'go');
  visit('/a');
  cache.goBack();
  cache.goForward();
  // `items[-3]` is undefined, so `go` returns before it touches the index or the hash history.
  cache.go(-3);
  expect(go).not.toHaveBeenCalled();
  expect(cache.getBackUrl()).toBe('/home');
});

test('the page shown is pushed again, but not listed twice', () => {
  const push = vi.spyOn(hash, 'push');
  // The second '/a' equals the current entry, so the list stays as it is, but a move that isn't
  // silent still pushes.
  visit('/a', '/a');
  expect(push).toHaveBeenCalledTimes(2);
  expect(cache.items).toEqual(['/a']);
});

test('a path means the same with and without its leading slash', () => {
  visit('/a', 'welcomeScreen/house', '/b');
  cache.goBackTo('welcomeScreen/house');
  expect(stack()).toEqual([['/a', '/welcomeScreen/house', '/b'], 1]);
});

test('back to a page means its latest visit, else a new one', () => {
  visit('/a', '/b', '/a', '/c');
  // Only entries before index 3 are searched, from the end: '/a' is found at 2, not 0. '/x' is not
  // found, so it is visited anew and replaces '/c'.
  cache.goBackTo('/a');
  expect(cache.currentIndex).toBe(2);
  cache.goBackTo('/x');
  expect(stack()).toEqual([['/a', '/b', '/a', '/x'], 3]);
});

test('it follows what others do to the history', () => {
  visit('/a', '/b', '/c');
  hash.push('/d?x=1');
  expect(cache.items).toEqual(['/a', '/b', '/c', '/d?x=1']);
  hash.replace('/e');
  expect(cache.items.at(-1)).toBe('/e');
  // Without `steps` the cache tries one step back, index 2. That holds '/c', so it looks for the
  // last '/b' and finds index 1.
  cache.onRouteChange({ pathname: '/b', action: 'POP' });
  expect(cache.currentIndex).toBe(1);
  cache.onRouteChange({ pathname: '/new', action: 'POP' });
  expect(stack()).toEqual([['/a', '/b', '/new'], 2]);
});

// The last path visited is the current page and never a candidate. Allowed 'devices' doesn't match
// '/device/1', while denied 'device' also hits '/devices'.
test.each([
  [['/home', '/device/1', '/now'], ['devices', 'statesOverview', 'home'], [], undefined, '/home'],
  [['/home', '/Devices/x', '/now'], ['devices'], [], undefined, '/Devices/x'],
  [['/home', '/devices', '/device/1', '/now'], [], ['device'], undefined, '/home'],
  [['/devices', '/device/1', '/now'], [], ['device'], undefined, '/home'],
  [['/devices', '/now'], [], ['device'], '/else', '/else'],
  [['/a', '/b', '/now'], ['x'], [], undefined, '/b'],
  [['/a', '/b', '/now'], ['x'], [], '/else', '/else'],
  // So plug-ins may say it.
  [['/a', '/b', '/now'], ['x'], null, undefined, '/b'],
])('back from %j, allowed %j, denied %j, else %s: %s', (visited, allowed, denied, fallback, target) => {
  visit(...visited);
  expect(cache.getFilteredBackUrl(allowed, denied, fallback)).toBe(target);
});

test('the configured rules belong to the first segment', () => {
  visit('/home', '/devices', '/device/1', '/somePage/7');
  expect(cache.getBackUrlFrom('/somePage/7')).toBe('/device/1');
  // The key is in lower case because `getBackUrlFrom` lowers the segment before it looks up the
  // rules.
  backOnlyAllowedUrls.somepage = ['home'];
  expect(cache.getBackUrlFrom('/somePage/7')).toBe('/home');
  backOnlyAllowedUrls.somepage = [];
  // With its slash, 'device/' denies '/device/1' but not '/devices'.
  backBlackListedUrls.somepage = ['device/'];
  expect(cache.getBackUrlFrom('somePage')).toBe('/devices');
});

test('recent visits are told from the end of the list, ahead of the current page too', () => {
  const isViewer = vi.fn((path: string) => path === '/imageViewer');
  visit('/imageArchive');
  expect(cache.wasNavigatedRecently(isViewer, 1, 1)).toBeUndefined();
  expect(isViewer).not.toHaveBeenCalled();
  visit('/imageViewer');
  cache.goBack();
  expect(cache.wasNavigatedRecently(isViewer, 1, 1)).toBe('/imageViewer');
  // Visited from index 0, these two drop '/imageViewer'. With a limit of 1, only '/y' is tested.
  visit('/x', '/y');
  expect(cache.wasNavigatedRecently(isViewer, 1, 1)).toBeUndefined();
  expect(cache.isLastPage('y')).toBe(true);
});

test('listeners hear a push before it returns, until they leave', () => {
  const heard: string[] = [];
  const leave = cache.registerListener(({ pathname, search, action }) =>
    heard.push(action + pathname + search),
  );
  cache.goTo('/a?b=c');
  expect(heard).toEqual(['PUSH/a?b=c']);
  leave();
  cache.goTo('/d');
  expect(heard).toHaveLength(1);
});
