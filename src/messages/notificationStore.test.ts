/*
 * Drives one NotificationStore through the global actions and checks its state and what a
 * subscriber hears. Both tests share the store, so it is reset after each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { actions } from '../data/stores/actionSets.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import { NotificationStore } from './notificationStore.ts';

const notification = new NotificationStore();
afterEach(() => notification.reset());

test('notifications come singly or as a list, each message once, and go by its id', () => {
  const record = (id: string, more = {}) => ({ message: { id }, ...more }) as MessageRecord;
  actions.newNotification(record('1'));
  // Message 1 comes again, now with devices: its record is replaced but keeps the first place, as
  // a Map leaves a known key where it was.
  actions.newNotification([record('2'), record('1', { devices: ['lamp'] })]);
  actions.newNotification(undefined);
  expect(notification.state.notifications).toEqual([record('1', { devices: ['lamp'] }), record('2')]);
  actions.deleteNotification('1');
  expect(notification.state.notifications).toEqual([record('2')]);
  const heard = vi.fn();
  const leave = notification.subscribe(heard);
  actions.clearNotifications();
  // The list is empty by now, so this second call sets no state and the subscriber hears nothing
  // more.
  actions.clearNotifications();
  leave();
  expect(heard).toHaveBeenCalledExactlyOnceWith({ notifications: [] });
});

test('the banner shows on the listed routes only', () => {
  const heard = vi.fn();
  const leave = notification.subscribe(heard);
  for (const pathname of ['/', '/home', '/devices/x', '/loading']) actions.routeChanged({ pathname });
  leave();
  expect(heard.mock.calls).toEqual([[{ visible: true }], [{ visible: false }]]);
});
