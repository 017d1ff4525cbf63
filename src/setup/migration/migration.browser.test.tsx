/*
 * Draws the pages that follow a move in a browser and checks what must survive a redraw, a failed
 * save, a pause or a change made elsewhere. The devices and the user come from small stores
 * registered under the names that the pages look up, and saving goes through mocked functions.
 * Navigation is caught by one shared mock, so most tests end by comparing the paths it was given.
 * Much of the pages' state lives outside the components, which is why everything is cleared after
 * each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { changeRecord } from '../../data/domain/changeRecord.ts';
import { isShcVirtual } from '../../data/domain/currentShc.ts';
import { getLocalizedTypeCategoriesAndTypesForDevice } from '../../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { createUser, getUser } from '../../data/transport/accountOperations.ts';
import { renameClimateControl } from '../../devices/climateControlNames.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { AccountInformationPage } from './accountInformationPage.tsx';
import { FinishMigrationPage } from './finishMigrationPage.tsx';
import { MigrationDevicesPage, SetupDeviceTypePage } from './migrationDevicePages.tsx';
import { SetupLocationTypePage } from './migrationLocationPages.tsx';
import { UpgradeNeededPage } from './upgradeNeededPage.tsx';

// Vitest lifts these calls above the imports, so the pages already get the replaced modules. With
// spy: true the real code still runs until a test sets an answer; changeRecord, by contrast, does
// nothing until then.
vi.mock('../../data/domain/currentShc.ts', { spy: true });
vi.mock('../../data/domain/changeRecord.ts', () => ({ changeRecord: vi.fn() }));
vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../devices/climateControlNames.ts');
vi.mock('../../data/domain/deviceCategoryHelpers.ts', { spy: true });
vi.mock('../../data/transport/accountOperations.ts', { spy: true });

const devices = new Store<{ devices: Record<string, any> }>(() => ({ devices: {} }));
const user = new Store<{ user?: any }>(() => ({ user: undefined }));
registerStore('devices', devices as never);
registerStore('user', user as never);

/**
 * Stands in for both goTo and goInto, so the tests check where a page leads but not by which of
 * the two.
 */
const goTo = vi.fn();
/**
 * A locator searches anew at each use, so these two can be shared by all tests and still work
 * after a redraw.
 */
const next = page.getByRole('button', { name: 'Continue' });
const name = page.getByRole('textbox').first();

beforeEach(() => {
  goTo.mockReset();
  vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(goTo);
  vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation(goTo);
  vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
  vi.spyOn(NavigationHistoryCache, 'go').mockReturnValue();
});
afterEach(() => {
  // Comes first, so that no page is still drawn and reacting when the stores are emptied.
  clearDrawing();
  restartTrackers();
  SelectionComponentStore.clear();
  void entityCache.locations.set({});
  for (const store of [devices, user]) store.reset();
});

/** On the page with the choices, which has taken the form's place. */
function choose(component: string, parent: string, child: string, form: React.ReactNode): void {
  clearDrawing();
  // The form must have been drawn before: the component and its callback are expected to be
  // registered by now.
  SelectionComponentStore.get(component)!.selectedCallback!(parent, child);
  draw(form);
}

/** The home takes every change. */
const saveTo = (records: { get: (id: string) => any; define: any }, tell = (_saved: any) => {}) =>
  vi.mocked(changeRecord).mockImplementation(async (_kind, id, edit) => {
    // The edit works on a copy, and define then puts the copy in place, so the record held before
    // stays as it was.
    const copy = structuredClone(records.get(id));
    edit(copy);
    records.define(id, copy);
    tell(copy);
    return copy;
  });

// Room a gets the typed name and the chosen type. Room b has neither and must start empty-handed.
test('a typed name outlives the choice of a type, and neither reaches the next room', async () => {
  void entityCache.locations.set({
    a: { id: 'a', config: { name: 'Hall' } },
    b: { id: 'b', config: {} },
  } as never);
  saveTo(entityCache.locations);
  draw(<SetupLocationTypePage />);
  await name.fill('Entrance');
  choose('LocationType', 'SelectLocationType', 'Hall', <SetupLocationTypePage />);
  await next.click();
  // The page has moved on to room b: it offers its default name and not "Entrance".
  await expect.element(name).toHaveValue('My room');
  const room = { id: 'a', config: { name: 'Entrance', type: 'Hall' } };
  expect(renameClimateControl).toHaveBeenCalledExactlyOnceWith(room, 'Hall');
  // As after a step back and forward.
  clearDrawing();
  draw(<SetupLocationTypePage />);
  // Room b still lacks a type. If the "Hall" chosen for room a had stuck, the button would be
  // enabled.
  await expect.element(next).toBeDisabled();
});

test('a device that is meant to be “other” is not asked about again, one that was not saved is', async () => {
  const device = (id: string) => ({ id, config: { name: `Plug ${id}` }, tags: {} });
  devices.setState({ devices: { a: device('a'), b: device('b') } });
  // The devices are needed in both places: the page follows the store, while saveTo reads and
  // writes the cache.
  entityCache.devices.setWith([device('a'), device('b')] as never, ({ id }) => id);
  vi.mocked(getLocalizedTypeCategoriesAndTypesForDevice).mockReturnValue([
    { value: 'TCOtherId', label: 'Other', types: [{ value: 'TOtherId', label: 'Other thing' }] },
  ] as never);
  // Holds for one call only, so the first save fails and the later ones reach what saveTo sets up.
  vi.mocked(changeRecord).mockRejectedValueOnce({ errorcode: 1 });
  const chooseOther = () => choose('DeviceType', 'TCOtherId', 'TOtherId', <SetupDeviceTypePage />);
  draw(<SetupDeviceTypePage />);
  chooseOther();
  await next.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
  await expect.element(name).toHaveValue('Plug a');
  // Passes each saved device on to the store, where the page sees that it has its tags. Without
  // this, Plug a would be asked about again.
  saveTo(entityCache.devices, (saved) =>
    devices.setState({ devices: { ...devices.state.devices, [saved.id]: saved } }),
  );
  // Nothing is chosen again here: the choice made before the failed save must still be there.
  await next.click();
  await expect.element(name).toHaveValue('Plug b');
  chooseOther();
  await next.click();
  // Compares the whole list of calls, so a second navigation would fail the test too. It polls
  // because the page leads on only after the save has finished.
  await expect.poll(() => goTo.mock.calls).toEqual([['/finishMigration']]);
});

test('the list of devices without a type leads on when another phone has given the last one its type', async () => {
  const plug = { id: 'a', config: { name: 'Plug' } };
  devices.setState({ devices: { a: { ...plug, tags: {} } } });
  vi.mocked(getLocalizedTypeCategoriesAndTypesForDevice).mockReturnValue([{}] as never);
  draw(<MigrationDevicesPage />);
  await expect.element(page.getByText('Plug')).toBeVisible();
  // Nobody presses a button here: the change in the store alone must make the page lead on.
  devices.setState({ devices: { a: { ...plug, tags: { typeCategory: 'TCLight', type: 'TLamp' } } } });
  await expect.poll(() => goTo.mock.calls).toEqual([['/finishMigration']]);
});

// Canada shares the calling code 1 with the United States, and this number begins with a 1 as
// well. Neither may the country turn into the other one, nor may the number lose its first digit.
test('a Canadian stays one, and his number stays whole', async () => {
  const data = { firstName: 'Jo', lastName: 'Roy', countryCode: 'CA', mobileTelephoneNumber: '1514555' };
  const jo = { accountName: 'jo', data };
  user.setState({ user: jo });
  vi.mocked(getUser).mockResolvedValue(jo);
  draw(<AccountInformationPage />);
  await name.fill('Joe');
  // The first save fails and the second succeeds, so the typed "Joe" has to outlive the failure
  // and be sent again.
  vi.mocked(createUser).mockRejectedValueOnce({}).mockResolvedValueOnce('');
  await next.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
  expect(goTo).not.toHaveBeenCalled();
  await next.click();
  await expect.poll(() => goTo.mock.calls).toEqual([['/welcomeScreen']]);
  // Apart from the first name, the account must be sent just as it came.
  expect(vi.mocked(createUser).mock.lastCall![0].data).toMatchObject({ ...data, firstName: 'Joe' });
  // Compares identity: saving must not put another data object into the user store by itself.
  expect(user.state.user.data).toBe(data);
});

test('from the end of a move the back key leads home, for the pages before it would lead on again', async () => {
  const welcomeScreen = new Store(() => ({ pending: true }));
  registerStore('welcomeScreen', welcomeScreen as never);
  const clear = vi.spyOn(NavigationHistoryCache, 'clear').mockReturnValue();
  let pressBack = () => {};
  // Set up before the page is drawn, so that the handler it registers for the back key lands in
  // pressBack. The returned function stands for letting go of the key.
  vi.spyOn(NavigationHistoryCache.getHistoryObj(), 'holdBack').mockImplementation((onBack) => {
    pressBack = onBack;
    return () => {};
  });
  draw(<FinishMigrationPage />);
  // Pressed while the saving is pending, so it must do nothing. The check that clear was not
  // called, further down, proves it.
  pressBack();
  welcomeScreen.setState({ pending: false });
  await expect.element(page.getByRole('button', { name: 'To your home' })).toBeVisible();
  expect(clear).not.toHaveBeenCalled();
  // The same key after the saving: now the history is cleared and the page leads home.
  pressBack();
  await expect.poll(() => goTo.mock.calls).toEqual([['/home']]);
  expect(clear).toHaveBeenCalledOnce();
});

// The welcomeScreen store reports no failure here, the one case in which a page that has rested
// would save again.
test('the end of a move is not saved again after a pause', () => {
  registerStore('welcomeScreen', new Store(() => ({ pending: false })) as never);
  const finish = vi.fn();
  listenTo({ onFinishInstallation: finish }, actions);
  const rest = drawPage(<FinishMigrationPage />);
  // Sends the page into its pause and brings it back, so its mounting code gets a second chance to
  // run.
  rest(true);
  rest(false);
  expect(finish).toHaveBeenCalledOnce();
});

// The address alone asks for the set-up here, while the home already has a unit that is not
// virtual.
test('a link cannot take a home’s real unit away', async () => {
  vi.mocked(isShcVirtual).mockReturnValue(false);
  draw(<UpgradeNeededPage params={{ setup: 'setup' }} />);
  // Waiting for the navigation first matters: checked at once, the missing button could merely
  // mean that nothing was drawn yet.
  await expect.poll(() => goTo.mock.calls).toEqual([['/home']]);
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});
