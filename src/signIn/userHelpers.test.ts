/*
 * Checks what the account helpers do when answers are late, lost or refused, or when the user
 * changes in between. The requests and the token refresh are spied on, so each test decides what
 * the server says and when. Results are read where the app would find them: in the returned
 * promise, the entity cache or the state of a `UserStore`. The spies outlast a single test, so a
 * test sets those it depends on itself.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { deleteUser, getRelationship, getUser } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { TakeOver } from '../records/takeOver.ts';
import { UserStore } from '../settings/people/userStore.ts';
import { redirectToTermsAndCondition } from './accountRedirects.ts';
import { refreshSignIn } from './tokenRefresh.ts';
import { acceptTerms, removeUser, loadUser, readRightsAnew } from './userHelpers.ts';

vi.mock('../data/storage/localDatabase.ts');
// With `spy` the real functions stay in place until a test gives one of them another behaviour.
vi.mock('../data/transport/accountOperations.ts', { spy: true });
vi.mock('./tokenRefresh.ts', { spy: true });
vi.mock('./accountRedirects.ts', () => ({ redirectToTermsAndCondition: vi.fn() }));

test.each<[string, (overlay: TakeOver) => void, unknown]>([
  ['declined', ({ rejectAction }) => rejectAction!(), 'declined'],
  ['closed without an answer', ({ id }) => actions.deleteTakeOver(id), 'declined'],
  ['cleared away with all others', () => actions.clearTakeOvers(), 'declined'],
  [
    'confirmed, which removes it while the page is still open',
    ({ id, confirmAction }) => {
      // Confirming takes the question off the list of unanswered ones first. The two removals that
      // follow therefore find nothing to decline, though the terms page has not finished yet.
      confirmAction!();
      actions.deleteTakeOver(id);
      actions.clearTakeOvers();
    },
    'accepted',
  ],
])('the question for the terms ends when it is %s', async (_how, answer, expected) => {
  vi.mocked(redirectToTermsAndCondition).mockResolvedValue(undefined);
  const show = vi.fn<(overlay: TakeOver) => void>();
  listenTo({ onNewTakeOver: show }, actions);
  const outcome = acceptTerms('TermsError', 'IgnoreButtonTag').then(
    () => 'accepted',
    () => 'declined',
  );
  // The removal of some other overlay must leave this question open: only its own id declines it.
  actions.deleteTakeOver('Other');
  const [overlay] = show.mock.lastCall!;
  expect(overlay.title).not.toContain('___');
  answer(overlay);
  // A question that never ends would hang the test. After 10 ms "pending" wins the race and shows
  // up as a plain mismatch.
  const pending = new Promise((resolve) => setTimeout(resolve, 10, 'pending'));
  expect(await Promise.race([outcome, pending])).toBe(expected);
});

test('a user record that arrives after the sign-out is dropped', async () => {
  new UserStore();
  const account = vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  vi.mocked(getUser).mockImplementation(async () => ({ accountName: 'anna' }));
  await loadUser();
  expect(entityCache.user.get()).toEqual({ accountName: 'anna' });
  entityCache.user.clear();
  const late = loadUser();
  // The name changes after `loadUser` has noted the user and before the answer is handled, which
  // is the gap its check has to cover.
  account.mockReturnValue('');
  await late;
  expect(entityCache.user.get()).toBeUndefined();
});

const { brokenPipe, requestContentInvalid } = staticConfig.errorCodes;

// A lost answer is settled by asking for a new token. If none is given, the account is gone and
// the deletion counts; if one is given, it never happened. A refusal or an exception counts as
// failed without that question.
test.each([
  ['whose answer was lost', { errorcode: brokenPipe }, false, true],
  ['that has never arrived', { errorcode: brokenPipe }, true, false],
  ['that is refused', { errorcode: requestContentInvalid }, false, false],
  ['of somebody who was signed out elsewhere', new Error('The token is not valid'), false, false],
])('a deletion %s', async (_, failure, canRenew, isDeleted) => {
  vi.mocked(deleteUser).mockRejectedValueOnce(failure);
  vi.mocked(refreshSignIn).mockResolvedValue(canRenew);
  expect(await removeUser()).toBe(isDeleted);
});

const rights = (permission: string) => [{ config: { permission } }] as never;

test('rights that are read for one user never become those of the next, who signs in while the token is renewed', async () => {
  const store = new UserStore();
  systemActions.setRelationship(rights('DeviceControl'));
  const account = vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  vi.mocked(getRelationship).mockResolvedValue(rights('All'));
  vi.mocked(refreshSignIn).mockImplementation(async () => {
    // The user changes during the renewal, after the first check has passed. Only the second
    // check, just before the rights are stored, can stop "All" from reaching ben.
    account.mockReturnValue('ben');
    return true;
  });
  await readRightsAnew();
  expect(store.state.owner).toBe(false);
});

test('new rights count once the token names them, or cannot be renewed', async () => {
  const store = new UserStore();
  systemActions.setRelationship(rights('DeviceControl'));
  // The call count of the earlier tests has to go, or the check that no refresh was asked for
  // would fail.
  vi.mocked(refreshSignIn).mockReset();
  vi.mocked(getRelationship).mockResolvedValue(rights('DeviceControl'));
  await readRightsAnew();
  // The same permission as before needs no new token.
  expect(refreshSignIn).not.toHaveBeenCalled();
  vi.mocked(getRelationship).mockResolvedValue(rights('DeviceControl,DeviceFull'));
  const renewal = Promise.withResolvers<boolean>();
  vi.mocked(refreshSignIn).mockReturnValue(renewal.promise);
  const reading = readRightsAnew();
  await vi.waitFor(() => expect(refreshSignIn).toHaveBeenCalledOnce());
  // While the renewal runs, the former rights still hold, since the token in use names those.
  expect(store.state.friend).toBe(false);
  // A failed renewal only delays the new rights: the error is swallowed and they are stored all
  // the same.
  renewal.reject({ errorcode: brokenPipe });
  await reading;
  expect(store.state.friend).toBe(true);
});
