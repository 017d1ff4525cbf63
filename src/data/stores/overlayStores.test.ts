/*
 * Checks the queue of takeovers and the list of notifications through the shared actions. Changes
 * to takeovers are gathered and published after the current call stack, so these tests wait a turn
 * before they look; notifications can be read at once.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { NotificationStore } from '../../messages/notificationStore.ts';
import type { MessageRecord } from '../../records/messageRecord.ts';
import { TakeOverStore } from '../../shell/takeOverStore.ts';
import { actions } from './actionSets.ts';

vi.mock('../../shell/frame/appTakeovers.ts', () => ({
  getModal: (id: string) => ({ id, type: 'GenericOverlay' }),
}));

const takeOver = new TakeOverStore();
const notification = new NotificationStore();
const queue = () => takeOver.state.takeovers.map(({ id }) => id);
const nextTurn = () => new Promise((resolve) => setTimeout(resolve));
/** Each in a call stack of its own. */
const raise = async (...ids: string[]) => {
  // A timer for each id keeps the raises apart. The one of nextTurn is set last with the same
  // delay, so it fires after them.
  for (const id of ids) setTimeout(() => actions.newTakeOver(id));
  await nextTurn();
};

afterEach(() => {
  takeOver.reset();
  notification.reset();
});

test('takeovers queue up; one raised again moves to the end with its new contents', async () => {
  await raise('A', 'B');
  actions.newTakeOver({ id: 'A', type: 'Message', message: 'new' });
  // Still the old queue: the change waits for the end of this call stack.
  expect(queue()).toEqual(['A', 'B']);
  await nextTurn();
  expect(takeOver.state.takeovers).toEqual([
    { id: 'B', type: 'GenericOverlay' },
    { id: 'A', type: 'Message', message: 'new' },
  ]);
  actions.deleteTakeOver('B');
  await nextTurn();
  expect(queue()).toEqual(['A']);
  await raise('C');
  const question = { type: 'GenericOverlay', buttonTitle: 'OK', confirmAction: () => {} };
  actions.newTakeOver({ id: 'question', ...question });
  // Nobody may have read it yet.
  actions.newTakeOver({ id: 'notice', ...question, confirmAction: undefined });
  // The queue would be A, C, question and notice. A plain clear drops C and the question, but
  // keeps the message A and the notice, which has nothing to confirm.
  actions.clearTakeOvers();
  await nextTurn();
  expect(queue()).toEqual(['A', 'notice']);
  actions.clearTakeOvers('messages too');
  await nextTurn();
  expect(queue()).toEqual([]);
});

test('all changes of one call stack count, and are published together', async () => {
  await raise('A');
  const heard = vi.fn();
  const leave = takeOver.subscribe(heard);
  // Starting from A, the steps give A and B, then B, then B and C. Keeping only the last change
  // would lose B.
  actions.newTakeOver('B');
  actions.deleteTakeOver('A');
  actions.newTakeOver('C');
  await nextTurn();
  leave();
  expect(queue()).toEqual(['B', 'C']);
  expect(heard).toHaveBeenCalledOnce();
});

test('a takeover raised right before the sign-out does not cover the sign-in page', async () => {
  actions.newTakeOver('A');
  // The reset must drop the waiting change too, not just the queue, or A would appear a turn
  // later.
  takeOver.reset();
  await nextTurn();
  expect(queue()).toEqual([]);
});

test('notifications come singly or as a list, each message once, and go by its id', () => {
  const record = (id: string, more = {}) => ({ message: { id }, ...more }) as MessageRecord;
  actions.newNotification(record('1'));
  // Message 1 is replaced where it stands and 2 is appended, so the order stays 1, 2 although the
  // list names 2 first.
  actions.newNotification([record('2'), record('1', { devices: ['lamp'] })]);
  actions.newNotification(undefined);
  expect(notification.state.notifications).toEqual([record('1', { devices: ['lamp'] }), record('2')]);
  actions.deleteNotification('1');
  expect(notification.state.notifications).toEqual([record('2')]);
  const heard = vi.fn();
  const leave = notification.subscribe(heard);
  actions.clearNotifications();
  // The list is already empty, so this second call must not publish again.
  actions.clearNotifications();
  leave();
  expect(heard).toHaveBeenCalledExactlyOnceWith({ notifications: [] });
});

test('the banner shows on the listed routes only', () => {
  const heard = vi.fn();
  const leave = notification.subscribe(heard);
  // Four routes, but only two publications: a route that leaves the visibility as it is stays
  // silent.
  for (const pathname of ['/', '/home', '/devices/x', '/loading']) actions.routeChanged({ pathname });
  leave();
  expect(heard.mock.calls).toEqual([[{ visible: true }], [{ visible: false }]]);
});
