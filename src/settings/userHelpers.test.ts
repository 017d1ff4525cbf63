/*
 * Runs acceptTerms against four ways to end its overlay and checks whether the promise is
 * fulfilled or rejected.
 */
import { expect, test, vi } from 'vitest';
import { actions } from '../data/stores/actionSets.ts';
import { redirectToTermsAndCondition } from '../shell/signIn/accountRedirects.ts';
import { acceptTerms, type TermsOverlay } from './userHelpers.ts';

vi.mock('../shell/signIn/accountRedirects.ts', () => ({ redirectToTermsAndCondition: vi.fn() }));

test.each<[string, (overlay: TermsOverlay) => void, unknown]>([
  ['declined', ({ rejectAction }) => rejectAction!(), 'declined'],
  ['closed without an answer', ({ id }) => actions.deleteTakeOver(id), 'declined'],
  ['cleared away with all others', () => actions.clearTakeOvers(), 'declined'],
  [
    'confirmed, which removes it while the page is still open',
    ({ id, confirmAction }) => {
      // Both removals follow the confirmation and must not turn it into a refusal.
      confirmAction!();
      actions.deleteTakeOver(id);
      actions.clearTakeOvers();
    },
    'accepted',
  ],
])('the question for the terms ends when it is %s', async (_how, answer, expected) => {
  vi.mocked(redirectToTermsAndCondition).mockResolvedValue(undefined);
  const overlay: TermsOverlay = { id: 'TermsError' };
  const outcome = acceptTerms(overlay).then(
    () => 'accepted',
    () => 'declined',
  );
  // The removal of another overlay must not count as an answer.
  actions.deleteTakeOver('Other');
  answer(overlay);
  // Turns a promise that never settles into the readable result 'pending' after 10 ms instead of a
  // test timeout.
  const pending = new Promise((resolve) => setTimeout(resolve, 10, 'pending'));
  expect(await Promise.race([outcome, pending])).toBe(expected);
});
