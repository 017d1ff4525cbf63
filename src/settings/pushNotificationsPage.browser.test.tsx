/*
 * Works the switches of the notifications page in a browser while the platform's register and
 * unregister calls are replaced by chosen answers. The capabilities are one shared object that the
 * last test changes, so the original entry is kept aside and put back after a test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../data/storage/entityCache.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { NoPushToken } from '../signIn/pushSubscriptions.ts';
import { PushNotificationsPage } from './pushNotificationsPage.tsx';

const { capabilities } = platformAdapter;
/**
 * Fetched while it is surely there; the last test deletes it from the shared object.
 */
const { pushNotifications } = capabilities;

afterEach(() => {
  clearDrawing();
  Object.assign(capabilities, { pushNotifications });
});

test('each switch sends the whole choice, the last one ends the pushes', async () => {
  const register = vi.spyOn(pushNotifications, 'register').mockResolvedValue();
  // Gets no answer yet; that is set below, just before the last switch is turned off.
  const unregister = vi.spyOn(pushNotifications, 'unregister');
  // Starts with weak batteries on. 'XY' belongs to no known category, and the call expected below
  // no longer has it.
  entityCache.notificationInfo.set(['DeviceLowBattery', 'XY']);
  draw(<PushNotificationsPage />);
  const change = (name: RegExp) => page.getByRole('switch', { name }).click();
  await change(/^Your rules/);
  // The filter goes out as a JSON text with both categories, not just the one that was switched.
  expect(register).toHaveBeenLastCalledWith({ type: '["DeviceLowBattery","Custom"]' });

  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // Your rules are still on, so this is a second `register` with a shorter list and not yet the
  // end.
  await change(/^Weak batteries/);
  // Held open, so that the overlay can be seen before the failure arrives.
  const answer = Promise.withResolvers<void>();
  unregister.mockReturnValue(answer.promise);
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await change(/^Your rules/);
  await expect.element(page.getByText('Saving …')).toBeVisible();
  answer.reject(new Error('The back end does not answer'));
  await expect.element(page.getByText('Saving …')).not.toBeInTheDocument();
  // The messages still come, and the switch says so.
  await expect.element(page.getByText('That did not work. Please try again.')).toBeVisible();
  await expect.element(page.getByRole('switch', { name: /^Your rules/ })).toBeChecked();
  // Two calls for three clicks: turning off the last category went to `unregister`.
  expect(register).toHaveBeenCalledTimes(2);
});

test('who has refused notifications reads how to get them, a failure of the back end keeps its text', async () => {
  // A real instance of the class, since the page tells this case apart with `instanceof`.
  const register = vi.spyOn(pushNotifications, 'register').mockRejectedValueOnce(new NoPushToken());
  draw(<PushNotificationsPage />);
  const change = () => page.getByRole('switch', { name: /^Your rules/ }).click();
  const text = () => page.getByRole('alert').element().textContent;
  await change();
  await expect.poll(text).toMatch(/^This phone cannot get notifications yet/);
  // The same switch fails again for another reason, and the text has to change with it instead of
  // staying at the first one.
  register.mockRejectedValueOnce({ errorcode: 1 });
  await change();
  await expect.poll(text).toBe('That did not work. Please try again.');
});

test('a platform without pushes has no such page', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockImplementation(() => {});
  // Has to happen before drawing, because the page reads the capability while it is being
  // constructed.
  Reflect.deleteProperty(capabilities, 'pushNotifications');
  draw(<PushNotificationsPage />);
  await expect.poll(() => goBackTo.mock.calls).toEqual([['/generalSettings']]);
  // Nothing was drawn, not even the header, while the way back was taken.
  expect(page.getByRole('heading').elements()).toEqual([]);
});
