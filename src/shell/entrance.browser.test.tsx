/*
 * Checks when the entrance leaves the landing screen for the app itself, and that the app's code
 * is not fetched before it is needed. The factory given for inside.ts runs at the first import of
 * that module, so a call of `fetched` tells that the import took place. The first test relies on
 * nothing having imported it before.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../data/storage/entityCache.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { Entrance } from './entrance.tsx';

/**
 * The mock below is moved above the imports, so what its factory uses has to exist that early.
 */
const { fetched, fetchHomeScreen, drawn } = vi.hoisted(() => ({
  fetched: vi.fn(),
  fetchHomeScreen: vi.fn(),
  drawn: vi.fn(),
}));
vi.mock('./inside.ts', () => {
  fetched();
  return {
    fetchHomeScreen,
    AppRouter() {
      drawn();
      return <p>The app itself</p>;
    },
  };
});

const browser = { open: vi.fn(), addEventListener: vi.fn(), hide: vi.fn(), show: vi.fn(), close: vi.fn() };
window.nativePhone = {
  device: {} as never,
  inAppBrowser: { open: () => browser },
};
document.dispatchEvent(new Event('app-ready'));

const landing = page.getByRole('heading', { name: 'Come home to light' });
const app = page.getByText('The app itself');

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  // Without credentials the splash at "/" leads on to the landing screen.
  entityCache.credentials.clear();
  NavigationHistoryCache.goInto('/');
});
afterEach(clearDrawing);

test('a newcomer sees the landing screen without the rest of the app, which comes while he signs in', async () => {
  draw(<Entrance />);
  await expect.element(landing).toBeVisible();
  expect(fetched).not.toHaveBeenCalled();

  // The event only makes the component look again. What it then reads is `navigator.onLine`, so
  // both have to change.
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await expect.element(page.getByRole('dialog', { name: 'You are offline' })).toBeVisible();
  online.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));

  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  // The app is fetched while sign-in is pending, but it isn't shown until the path changes.
  await expect.poll(() => fetchHomeScreen).toHaveBeenCalled();
  await expect.element(landing).toBeVisible();

  // Any path other than "/" and the landing screen's enters the app.
  NavigationHistoryCache.goTo('/load/code/state');
  await expect.element(app).toBeVisible();
});

test.each([
  ['whoever is signed in', '/', true],
  ['a link to a page of the home', '/settings', false],
])('%s opens the app itself', async (_, path, isSignedIn) => {
  if (isSignedIn) entityCache.credentials.set({ access: 'a', expires: 1, refresh: 'r' });
  NavigationHistoryCache.goInto(path);
  draw(<Entrance />);
  await expect.element(app).toBeVisible();
  expect(NavigationHistoryCache.getHistoryObj().location.pathname).toBe(path);
});

test('an app that cannot be shown says so, and offers another try', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The error is thrown while React draws, so the boundary around the app has to catch it.
  drawn.mockImplementation(() => {
    throw new Error('Not on this phone');
  });
  NavigationHistoryCache.goInto('/settings');
  draw(<Entrance />);
  await expect.element(page.getByRole('button', { name: 'Load again' })).toBeVisible();
});
