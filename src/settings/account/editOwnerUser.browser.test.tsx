/*
 * Drives the account page in a browser, with a small user store and spied server operations behind
 * it. The listener below stands in for the rest of the app: a user that is set goes back into the
 * store, and refreshes and sign-outs are noted in `heard`. The page is drawn before each test.
 * Typed values and choices live outside the page, so drawing it anew within a test keeps them, and
 * the clean-up afterwards has to clear them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { clearAppData } from '../../data/domain/storageReset.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import {
  createUser,
  deleteRelationship,
  deleteStoreAccount,
  deleteUser,
  getPartners,
  getUser,
  putOptin,
} from '../../data/transport/accountOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { User } from '../../records/records.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { EditOwnerUser } from './editOwnerUser.tsx';

// With `spy` the real functions still run until a test gives them another behaviour, so the page's
// own path down to the server operations is exercised too.
vi.mock('../../data/transport/accountOperations.ts', { spy: true });
vi.mock('../../data/domain/storageReset.ts', { spy: true });

const data = { firstName: 'Ben', emailAddress: 'ben@example.com', culture: 'en-US', storeAccountName: 'ben' };
/**
 * One relationship and no ownership: together they make the page offer "Leave this home".
 */
const users = new Store(() => ({
  user: { accountName: 'ben', data } as User,
  owner: false,
  relationships: [{}],
}));
registerStore('user', users as never);

const heard: string[] = [];
listenTo(
  {
    onSetUser: (user: User) => users.setState({ user }),
    onUpdateUserInfos: () => heard.push('refresh'),
    onLogout: () => heard.push('logout'),
  },
  actions,
  systemActions,
);

const optin = { id: 1, type: 'News', accepted: false, descriptions: [{ text: 'News' }] };
/** Perhaps taken back on another phone by now. */
const untouched = { ...optin, id: 2, accepted: true, descriptions: [{ text: 'Offers' }] };
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('textbox', { name });
const box = page.getByRole('checkbox', { name: 'News' });
const banner = page.getByText(/That did not work/);
const goBackTo = vi.fn();

const open = () => draw(<EditOwnerUser />);
/**
 * Mounts a new page without touching the trackers, as when the user goes elsewhere and returns.
 */
const openAnew = () => {
  clearDrawing();
  open();
};

beforeEach(() => {
  vi.spyOn(NavigationHistoryCache, 'goBackTo').mockImplementation(goBackTo);
  vi.mocked(getUser).mockImplementation(async () => users.state.user);
  vi.mocked(getPartners).mockResolvedValue([{ name: 'Tavolu', optins: [optin, untouched] }]);
  // The reset also drops counted calls and one-time failures that an earlier test left unused; the
  // tests below count calls exactly.
  for (const operation of [createUser, putOptin, deleteUser, deleteRelationship]) {
    vi.mocked(operation as () => Promise<any>)
      .mockReset()
      .mockResolvedValue('');
  }
  open();
});
// The page goes first, so that it is no longer connected when the store and the trackers are
// reset.
afterEach(() => {
  clearDrawing();
  restartTrackers();
  SelectionComponentStore.clear();
  users.reset();
  heard.length = 0;
  goBackTo.mockReset();
});

test('while the account is not known there is a way out, and what was typed stays', async () => {
  await field('First name').fill('Benno');
  const { user } = users.state;
  // Without a user the page draws its waiting view. Its back button goes to '/users' without
  // resetting the tracker, which is why "Benno" is there again afterwards.
  users.setState({ user: undefined });
  await button('Back').click();
  await expect.poll(() => goBackTo.mock.calls).toEqual([['/users']]);
  users.setState({ user });
  await expect.element(field('First name')).toHaveValue('Benno');
});

test('a page just opened has nothing to save', async () => {
  // Waiting for Germany makes sure that the country picker has made its proposal. That proposal
  // must count as stored, not as a change, or Save would be enabled here.
  await expect.element(page.getByRole('link', { name: /Germany/ })).toBeVisible();
  await expect.element(button('Save')).toBeDisabled();
});

test('the phone is told what to fill in where', () => {
  const uses = {
    'First name': 'given-name',
    'Last name': 'family-name',
    'E-mail': 'email',
    'Mobile number': 'tel-national',
  };
  for (const [name, use] of Object.entries(uses)) {
    expect((field(name).element() as HTMLInputElement).autocomplete).toBe(use);
  }
});

test('choices survive the way to another page, and what could not be saved is told and kept', async () => {
  await box.click();
  await field('First name').fill('Benjamin');
  // From another phone.
  users.setState({ user: { accountName: 'ben', data: { ...data, lastName: 'Berg' } } });
  // A field the user has not touched follows the store, while the typed first name stays.
  await expect.element(field('Last name')).toHaveValue('Berg');
  // The constructor turns the chosen language into a change, so the choice has to be made before
  // the page is drawn anew.
  SelectionComponentStore.setSelectedItem('EditOwnerUser', '1', 'de');
  openAnew();
  await expect.element(box).toBeChecked();

  // Here the account itself is stored and the consent fails: the user store already has the new
  // name and 'de-DE', and the box stays ticked for the next attempt.
  vi.mocked(putOptin).mockRejectedValueOnce({});
  await button('Save').click();
  await expect.element(banner).toBeVisible();
  expect(users.state.user.data).toMatchObject({ firstName: 'Benjamin', culture: 'de-DE' });
  await expect.element(box).toBeChecked();

  // Now the account fails first, and the save stops before the consent is sent again.
  vi.mocked(createUser).mockRejectedValueOnce({});
  await field('First name').fill('Benno');
  await button('Save').click();
  await expect.element(banner).toBeVisible();
  await expect.element(field('First name')).toHaveValue('Benno');
  expect(goBackTo).not.toHaveBeenCalled();
  // The user may discard it now.
  expect(putOptin).toHaveBeenCalledOnce();

  await button('Save').click();
  await expect.poll(() => goBackTo.mock.calls).toEqual([['/users']]);
  // Three saves give two calls: the first was rejected, the second save did not get this far, the
  // third went through. The offer with id 2 was not touched and is not sent.
  expect(vi.mocked(putOptin).mock.calls).toEqual(Array(2).fill([1, { accepted: true }]));
  // One refresh for each of the two mounts.
  expect(heard).toEqual(['refresh', 'refresh']);
});

test('a wrong entry is not saved, also after a look at another page', async () => {
  // Both wrong entries are kept by the tracker, so the new page has to refuse them without any
  // typing on it.
  await field('E-mail').fill('ben@');
  await field('Mobile number').fill('0171/22');
  openAnew();
  await button('Save').click();
  await expect.element(page.getByText(/name@example.com/)).toBeVisible();
  await expect.element(page.getByText(/digits only/)).toBeVisible();
  await field('Mobile number').fill('017122');
  await field('E-mail').fill('ben@home.example');
  await expect.element(page.getByText(/name@example.com/)).not.toBeInTheDocument();
  expect(createUser).not.toHaveBeenCalled();
  await button('Save').click();
  // Two refreshes belong to the two mounts; the third comes once the corrected entries are saved.
  await expect.poll(() => heard).toEqual(['refresh', 'refresh', 'refresh']);
});

test('the removed link to the shop does not come back with the next save', async () => {
  vi.mocked(deleteStoreAccount).mockRejectedValueOnce({}).mockResolvedValueOnce('');
  const link = page.getByRole('switch');
  await link.click();
  await expect.element(banner).toBeVisible();
  await link.click();
  await expect.element(page.getByText(/not linked/)).toBeVisible();
  // toEqual treats an undefined property like a missing one, so this holds for a record without
  // the key.
  expect(users.state.user.data).toEqual({ ...data, storeAccountName: undefined });
});

test.each([
  ['Delete account', deleteUser],
  ['Leave this home', deleteRelationship],
] as const)('%s: only who has gone is signed out', async (name, operation) => {
  // The spy would otherwise run the real wipe of the app's data.
  vi.mocked(clearAppData).mockResolvedValue();
  const leave = async () => {
    await button(name).click();
    // The dialog's button has the same name as the one on the page, so the search is narrowed to
    // the dialog.
    await page.getByRole('dialog').getByRole('button', { name }).click();
  };
  vi.mocked(operation).mockRejectedValueOnce({});
  await leave();
  await expect.element(banner).toBeVisible();
  expect(heard).toEqual(['refresh']);
  expect(clearAppData).not.toHaveBeenCalled();
  await leave();
  await expect.poll(() => heard).toEqual(['refresh', 'logout']);
});

test('a lost answer is no failure when all is stored, and nothing of another phone is undone', async () => {
  // Plays the server's record, already changed by another phone: the page was drawn with a user
  // who has no last name.
  let stored: User = { accountName: 'ben', data: { ...data, lastName: 'Berg' } };
  const lost = { errorcode: staticConfig.errorCodes.serviceTimeout };
  vi.mocked(getUser).mockImplementation(async () => stored);
  vi.mocked(createUser).mockImplementation(async (sent) => {
    // The work is done before the error is thrown, as when only the answer gets lost. The page can
    // learn of the success by reading the record again.
    stored = sent;
    throw lost;
  });
  vi.mocked(putOptin).mockImplementation(async (_id, { accepted }) => {
    vi.mocked(getPartners).mockResolvedValue([{ name: 'Tavolu', optins: [{ ...optin, accepted }] }]);
    throw lost;
  });
  vi.mocked(deleteStoreAccount).mockImplementationOnce(async () => {
    stored = { ...stored, data: { ...stored.data, storeAccountName: '' } };
    throw lost;
  });
  await page.getByRole('switch').click();
  await expect.element(page.getByText(/not linked/)).toBeVisible();
  await box.click();
  await field('First name').fill('Benno');
  await button('Save').click();
  // Going back happens after a successful save, so one call shows that the timeouts did not count
  // as failures.
  await expect.poll(() => goBackTo.mock.calls.length).toBe(1);
  expect(stored.data).toMatchObject({ firstName: 'Benno', lastName: 'Berg' });
});

test('without the partners there is still an account to edit', async () => {
  // A promise that does not settle keeps the partners loading; the fields must be usable
  // meanwhile. The rejection below covers the other case, where the list cannot be read.
  vi.mocked(getPartners).mockReturnValue(new Promise(() => {}));
  openAnew();
  await expect.element(field('First name')).toHaveValue('Ben');
  vi.mocked(getPartners).mockRejectedValue({});
  openAnew();
  await expect.element(page.getByText(/agreed to cannot be read/)).toBeVisible();
  await field('First name').fill('Benno');
  await button('Save').click();
  await expect.poll(() => goBackTo.mock.calls.length).toBe(1);
  expect(putOptin).not.toHaveBeenCalled();
});
