/*
 * Drives the overlay queue through the shared actions and reads the result from one store that all
 * the tests use. Since the store publishes in a microtask, a test waits for a timer turn before it
 * looks at the state.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { actions } from '../data/stores/actionSets.ts';
import type { TakeOverName } from '../records/takeOver.ts';
import { TakeOverStore } from './takeOverStore.ts';

// Vitest lifts this call above the imports, so the store already gets this catalogue when it is
// loaded.
vi.mock('./frame/appTakeovers.ts', () => ({
  getModal: (id: string) => ({ id, type: 'GenericOverlay' }),
}));

const takeOver = new TakeOverStore();
const queue = () => takeOver.state.takeovers.map(({ id }) => id);
/** The catalogue of this test knows every name. */
const show = (id: string) => actions.newTakeOver(id as TakeOverName);
const nextTurn = () => new Promise((resolve) => setTimeout(resolve));
/** Each in a call stack of its own. */
const raise = async (...ids: string[]) => {
  // Timers of equal delay fire in order, so the one `nextTurn` sets last resolves after these have
  // raised and published theirs.
  for (const id of ids) setTimeout(() => show(id));
  await nextTurn();
};

afterEach(() => takeOver.reset());

test('takeovers queue up; one raised again moves to the end with its new contents', async () => {
  await raise('A', 'B');
  actions.newTakeOver({ id: 'A', type: 'Message', message: 'new' });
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
  actions.clearTakeOvers();
  await nextTurn();
  // `C` and `question` go. `A` stays because its type is now `Message`, `notice` because
  // `isNotice` accepts it.
  expect(queue()).toEqual(['A', 'notice']);
  actions.clearTakeOvers('messages too');
  await nextTurn();
  expect(queue()).toEqual([]);
});

test('all changes of one call stack count, and are published together', async () => {
  await raise('A');
  const heard = vi.fn();
  const leave = takeOver.subscribe(heard);
  show('B');
  actions.deleteTakeOver('A');
  show('C');
  await nextTurn();
  leave();
  expect(queue()).toEqual(['B', 'C']);
  // Three changes queue three microtasks, but the first two find a newer queue and publish
  // nothing.
  expect(heard).toHaveBeenCalledOnce();
});

test('a takeover raised right before the sign-out does not cover the sign-in page', async () => {
  show('A');
  // The reset replaces the queue, so the waiting microtask no longer finds its own array there and
  // drops `A`.
  takeOver.reset();
  await nextTurn();
  expect(queue()).toEqual([]);
});
