/*
 * Checks the navigation history against the browser's real one: which entries a sign-in leaves,
 * where the way back leads, and that a newly made history finds the earlier entries again.
 */
import { expect, test } from 'vitest';
import { NavigationHistory, NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { redirectAfterLogin } from '../../signIn/authentication.ts';

/**
 * To be called before the step that moves the browser: `popstate` comes later and once, and a
 * listener added after it would wait forever.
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
  expect(navigation.entries().map(({ url }) => new URL(url!).hash)).toEqual(['#/home', '#/settings']);

  redirectAfterLogin('L3NldHRpbmdz');
  expect(NavigationHistoryCache.items).toEqual(['/home', '/loading/L3NldHRpbmdz']);
  const returned = arrival();
  NavigationHistoryCache.goBack();
  await returned;
  expect(location.hash).toBe('#/home');
});

test('the way back outlasts a reload', () => {
  NavigationHistoryCache.goThrough(['/devices', '/device/a']);
  const afterReload = new NavigationHistory();
  expect(afterReload.items.slice(-2)).toEqual(['/devices', '/device/a']);
  expect(afterReload.getBackUrl()).toBe('/devices');
});
