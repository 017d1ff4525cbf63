/*
 * Draws the guest pages and the list of users in a browser, with a small store registered as
 * 'user' in place of the real one. Requests to the account service are spied on: each test sets
 * the answers it needs, and by default a reading of the friends gives back what the store holds.
 * Actions for refreshed friends end in that store, so the helpers and the pages see the same
 * guests. Ways back lead into one mock, whose calls tell where a page wanted to go. Drawings,
 * tracked changes and the store are cleared after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import {
  createFriend,
  deleteFriend,
  getFriends,
  updateFriend,
} from '../../data/transport/accountOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Friend } from '../../records/records.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { AddedUserPage } from './addedUserPage.tsx';
import { AddUserPage } from './addUserPage.tsx';
import { changeFriend } from './friendHelpers.ts';
import { getUserAccessRights } from './userAccessRights.ts';
import { UsersPage } from './usersPage.tsx';

// With `spy` the module keeps its real functions. Nothing below gives `deleteFriend` a default
// answer, so a test that removes a guest has to queue one first.
vi.mock('../../data/transport/accountOperations.ts', { spy: true });

const control = getUserAccessRights(['0']);
const both = getUserAccessRights(['0', '1']);
const ben: Friend = { accountName: 'ben@berg', config: { name: 'Ben', permission: both } };
const own = { accountName: 'anna', data: {} };

const user = new Store(() => ({
  friends: [ben],
  user: own as object | undefined,
  owner: true,
  allUsers: [],
  isIncomplete: false,
}));
registerStore('user', user as never);
const refresh = vi.fn();
// `loadFriends` hands its result to this action and `findGuest` then looks into the store, so
// without this listener a reload would not be seen. Requests to update the users are only counted.
listenTo(
  { onUpdateUserInfos: refresh, onRefreshFriends: (friends: Friend[]) => user.setState({ friends }) },
  systemActions,
);

const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Only the beginning of the name has to match, so text that follows the title does not matter.
 */
const box = (name: string) => page.getByRole('checkbox', { name: new RegExp(`^${name}`) });
const goBack = vi.fn();

beforeEach(() => {
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(goBack);
  vi.spyOn(NavigationHistoryCache, 'goBackTo').mockImplementation(goBack);
  // The state is read at the time of the call, so a reload changes nothing unless a test gives
  // another answer.
  vi.mocked(getFriends)
    .mockReset()
    .mockImplementation(async () => user.state.friends);
  for (const request of [createFriend, updateFriend]) vi.mocked(request).mockReset().mockResolvedValue('');
});
afterEach(() => {
  clearDrawing();
  // Unsaved changes outlive a drawing, as the first test shows. Without this the next test would
  // begin with the edits of the last one.
  restartTrackers();
  user.reset();
  goBack.mockReset();
  refresh.mockReset();
});

test('a guest gets the rights that the page shows', async () => {
  const open = () => draw(<AddedUserPage params={{ accountname: 'ben@berg' }} />);
  open();
  await expect.element(button('Save')).toBeDisabled();
  await box('Configure').click();
  // Any news of the users, and a look at another page.
  user.setState({ friends: [{ ...ben }] });
  // The edit has to survive both a new record of the same guest and a page that is drawn anew.
  clearDrawing();
  open();
  await expect.element(box('Configure')).not.toBeChecked();
  await expect.element(box('Control')).toBeChecked();

  // An error without a code fails the first try. The choice must still be there, so that a second
  // click can send it.
  vi.mocked(updateFriend).mockRejectedValueOnce({}).mockResolvedValue('');
  await button('Save').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  await expect.element(box('Configure')).not.toBeChecked();
  await button('Save').click();
  await expect.poll(() => goBack.mock.calls).toEqual([['/users']]);
  expect(updateFriend).toHaveBeenLastCalledWith('ben@berg', control, 'Ben');
});

test('a guest who is renamed keeps the rights that he has by now, though the answer is lost', async () => {
  // One was taken away on another phone, another one the app doesn't know.
  const permission = `${control},HeatingOnly`;
  draw(<AddedUserPage params={{ accountname: 'ben@berg' }} />);
  await page.getByRole('textbox').fill('Benno');
  // `getFriends` hands out this same object, so a name written to it shows up in the next reading.
  // The page was drawn with both rights, while the back end has other ones by now.
  const stored = { name: 'Ben', permission };
  vi.mocked(getFriends).mockImplementation(async () => [{ ...ben, config: stored }]);
  // The change takes effect although its answer is a timeout, so only reading the friends again
  // can tell that it has worked.
  vi.mocked(updateFriend).mockImplementation(async (_account, _permission, name) => {
    stored.name = name;
    throw { errorcode: staticConfig.errorCodes.serviceTimeout };
  });
  await button('Save').click();
  await expect.poll(() => goBack.mock.calls).toEqual([['/users']]);
  // One call is enough, since the reading has found the new name. The permission is the stored
  // one, not the one the page was drawn with.
  expect(vi.mocked(updateFriend).mock.calls).toEqual([['ben@berg', permission, 'Benno']]);
});

test('a guest who is not known is asked for, and nothing can be done to him', async () => {
  const giveWayTo = vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockReturnValue();
  // The answer is held back, so that the page can be looked at while it still waits.
  const answer = Promise.withResolvers<Friend[]>();
  vi.mocked(getFriends).mockReturnValue(answer.promise);
  draw(<AddedUserPage params={{ accountname: 'nobody' }} />);
  await page.getByRole('textbox').fill('Somebody');
  await expect.element(button('Save')).toBeDisabled();
  await expect.element(button('Remove guest')).not.toBeInTheDocument();
  expect(giveWayTo).not.toHaveBeenCalled();
  // The list has arrived without 'nobody' in it, so the page gives way to the list of users.
  answer.resolve([ben]);
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/users']]);
});

test('a guest who is removed elsewhere takes his page along', async () => {
  const giveWayTo = vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockReturnValue();
  vi.mocked(getFriends).mockResolvedValue([]);
  draw(<AddedUserPage params={{ accountname: 'ben@berg' }} />);
  await expect.element(button('Remove guest')).toBeVisible();
  user.setState({ friends: [] });
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/users']]);
  // Nobody is told that a change of him has failed.
  const { entityNotFound } = staticConfig.errorCodes;
  // `changeFriend` loads the empty list first, finds no guest and throws this code before it sends
  // anything.
  await expect(changeFriend('ben@berg', {})).rejects.toMatchObject({ errorcode: entityNotFound });
});

const { userAlreadyExist } = staticConfig.errorCodes;

test('a guest who is gone already counts as removed, and one who is not does not', async () => {
  const { accessNotAllowed, entityNotFound } = staticConfig.errorCodes;
  // The guest is still in the list that is read, so this refusal is a real failure and the page
  // stays.
  vi.mocked(deleteFriend).mockRejectedValueOnce({ errorcode: accessNotAllowed });
  draw(<AddedUserPage params={{ accountname: 'ben@berg' }} />);
  const remove = async () => {
    await button('Remove guest').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  };
  await remove();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  // The store still holds Ben and so does the reading, so it is the code alone that makes this
  // count as removed.
  vi.mocked(deleteFriend).mockRejectedValueOnce({ errorcode: entityNotFound });
  await remove();
  await expect.poll(() => goBack.mock.calls).toEqual([['/users']]);
});

test('an invitation says what is wrong with it', async () => {
  draw(<AddUserPage />);
  const name = page.getByRole('textbox');
  await name.fill('  ');
  await expect.element(button('Invite')).toBeDisabled();
  // The space at the end is ignored in the comparison with the guests, just as blanks alone count
  // as no name.
  await name.fill('ben@berg ');
  await expect.element(page.getByText(/is your guest already/)).toBeVisible();
  await expect.element(button('Invite')).toBeDisabled();
  await name.fill(' noah ');
  // The friends that are read hold only Ben, so `saveFriend` passes the refusal on and the page
  // has words for it.
  vi.mocked(createFriend).mockRejectedValueOnce({ errorcode: userAlreadyExist });
  await button('Invite').click();
  await expect.element(page.getByText(/already belongs to a central unit/)).toBeVisible();
  // Without a code there are no special words: the general message appears, and the name is not
  // marked as wrong.
  vi.mocked(createFriend).mockRejectedValueOnce({});
  await button('Invite').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  await expect.element(name).not.toHaveAttribute('aria-invalid');

  // This leaves only the second right ticked, which `changePermission` turns into no rights at
  // all.
  await box('Control').click();
  await expect.element(button('Invite')).toBeDisabled();
  await expect.element(page.getByText('Choose at least one right.')).toBeVisible();
  // From no rights, the second one brings the first along, so the invitation below is sent with
  // both.
  await box('Configure').click();
  // The answer to the first try was lost.
  vi.mocked(createFriend).mockRejectedValueOnce({ errorcode: userAlreadyExist });
  // This time 'noah' is among the friends, so the same refusal means that the invitation has
  // worked.
  vi.mocked(getFriends).mockResolvedValueOnce([{ accountName: 'noah' } as Friend]);
  await button('Invite').click();
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
  expect(createFriend).toHaveBeenLastCalledWith('noah', both, '');
});

test('an invitation that fails is told also to who has left the page', async () => {
  const told = vi.fn();
  const stopListening = listenTo({ onNewTakeOver: told }, actions);
  const answer = Promise.withResolvers<string>();
  vi.mocked(createFriend).mockReturnValueOnce(answer.promise);
  draw(<AddUserPage />);
  await page.getByRole('textbox').fill('nobody');
  await button('Invite').click();
  // The request has to be on its way before the page is taken down, or there would be no answer to
  // tell of.
  await expect.poll(() => vi.mocked(createFriend).mock.calls.length).toBe(1);
  clearDrawing();
  // There is no such account.
  answer.reject({ errorcode: staticConfig.errorCodes.entityNotFound });
  await expect.poll(() => told.mock.calls).toEqual([['ChangeNotMade']]);
  stopListening();
});

test('who leaves a page that cannot be saved, and wants to save it, stays there', async () => {
  const saveOnLeaving = async (leave: string) => {
    await button(leave).click();
    // Looked up within the dialog, since a page may have a button of the same name.
    await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  };
  draw(<AddUserPage />);
  // The rights have changed but no account is typed, so there is something to lose and nothing
  // that could be sent.
  await box('Configure').click();
  await saveOnLeaving('Back');
  clearDrawing();
  draw(<AddedUserPage params={{ accountname: 'ben@berg' }} />);
  // Ben has both rights. Without the first one none are left, and such a choice cannot be saved.
  await box('Control').click();
  await saveOnLeaving('Close');
  for (const request of [createFriend, updateFriend]) expect(request).not.toHaveBeenCalled();
});

// Both pages run through the same steps. The page for inviting takes no account, so `pageOf` draws
// the same one for Ben and for Clara.
test.each([
  ['Invite', createFriend, () => <AddUserPage />],
  ['Save', updateFriend, (accountname: string) => <AddedUserPage params={{ accountname }} />],
])(
  '%s: an answer after the page was left changes nothing of what is typed by then',
  async (name, request, pageOf) => {
    const clara = { accountName: 'clara@berg', config: { name: 'Clara', permission: both } };
    user.setState({ friends: [ben, clara] });
    const answer = Promise.withResolvers<string>();
    vi.mocked(request).mockReturnValueOnce(answer.promise);
    draw(pageOf('ben@berg'));
    await page.getByRole('textbox').fill('Benno');
    await button(name).click();
    await expect.poll(() => vi.mocked(request).mock.calls.length).toBe(1);
    clearDrawing();
    draw(pageOf('clara@berg'));
    await page.getByRole('textbox').fill('Claire');
    // One more reading than this shows that the late answer has been dealt with, so the checks
    // below don't come too early.
    const asked = vi.mocked(getFriends).mock.calls.length;
    answer.resolve('');
    await expect.poll(() => vi.mocked(getFriends).mock.calls.length).toBeGreaterThan(asked);
    // Fresh records reach the page now, and what is typed must not be replaced by them.
    user.setState({ friends: [ben, clara] });
    await expect.element(page.getByRole('textbox')).toHaveValue('Claire');
    await expect.element(button(name)).toBeEnabled();
    clearDrawing();
    draw(pageOf('ben@berg'));
    // Ben's change is saved, so his page has nothing left to save. The page for inviting still
    // holds 'Claire' and can send it.
    await expect.element(button(name)).toHaveProperty('disabled', name === 'Save');
    expect(goBack).not.toHaveBeenCalled();
  },
);

test('the list asks for the users once, and goes on only while some may be missing', async () => {
  // Set before drawing, so that the page's own timers are under control too.
  vi.useFakeTimers();
  draw(<UsersPage />);
  user.setState({ friends: [] });
  vi.advanceTimersByTime(30_000);
  expect(refresh).toHaveBeenCalledOnce();
  // Either lack is enough to ask again: first the user is unknown, then others may be missing.
  // Each ten seconds bring one more request, so the counts are 2 and 3.
  for (const [index, lack] of [{ user: undefined }, { user: own, isIncomplete: true }].entries()) {
    user.setState(lack);
    vi.advanceTimersByTime(10_000);
    expect(refresh).toHaveBeenCalledTimes(index + 2);
  }
  // The checks below wait for the page in real time.
  vi.useRealTimers();
  const progress = page.getByRole('progressbar', { name: 'Please wait' });
  await expect.element(progress).toBeVisible();
  // Nobody has to wait for the account service.
  user.setState({ user: undefined, isIncomplete: false });
  await expect.element(progress).toBeVisible();
  await button('Back').click();
  await expect.poll(() => goBack.mock.calls).toEqual([['/settings']]);
});
