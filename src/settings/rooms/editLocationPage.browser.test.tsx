/*
 * Tests the list of rooms and the page for one room against real stores, with the calls to the
 * home and the navigation replaced. The cache is filled and the store of rooms started anew before
 * a test, and the mocked server answers from that same cache. Changes made by others are played
 * through the system actions. Where the page goes is collected in one list, which also shows when
 * it goes twice. Opening the page again without restarting the trackers stands for going away and
 * coming back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { waitForDeviceUpdated } from '../../data/domain/eventWaiters.ts';
import { DevicePluginStore } from '../../data/homeStores/devicesStore.ts';
import { LocationsStore } from '../../data/homeStores/locationsStore.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import {
  deleteLocation,
  fetchDevice,
  fetchLocation,
  putDevice,
  putLocation,
} from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Device, Location } from '../../records/records.ts';
import { inside } from '../../shell/routes/screens.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { EditLocationPage } from './editLocationPage.tsx';
import { MyLocationsSettingsPage } from './myLocationsSettingsPage.tsx';

// Replaced as a whole, unlike the two modules below, which keep their real code and record the
// calls.
vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/transport/homeOperations.ts', { spy: true });
vi.mock('../../data/domain/eventWaiters.ts', { spy: true });

const store = new LocationsStore();
registerStore('locations', store);
const devices = new DevicePluginStore();
registerStore('devices', devices);

/**
 * The type has a default, so a test names it only where it matters.
 */
const room = (id: string, name: string, type = 'Kitchen'): Location => ({
  id,
  config: { name, type },
  tags: {},
});
/**
 * A device points to its room by a path: room `a` becomes `/location/a`.
 */
const device = (id: string, location: string, type = 'HLL') =>
  ({
    id,
    type,
    product: 'WenraDevices.ORX',
    version: '1.0',
    location: `/location/${location}`,
    config: {},
  }) as Device;

const button = (name: string) => page.getByRole('button', { name, exact: true });
const name = page.getByRole('textbox', { name: 'Name' });
/**
 * Going back is noted as 'back' and going forward as the path, in the order in which it happens.
 */
const moves: unknown[] = [];

/**
 * Removes the old page first, so a new instance starts, while unsaved changes are kept in the
 * trackers.
 */
const open = (locationId?: string) => {
  clearDrawing();
  draw(<EditLocationPage params={{ locationId }} />);
};

beforeEach(() => {
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(() => void moves.push('back'));
  vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation((path) => void moves.push(path));
  vi.spyOn(NavigationHistoryCache, 'go').mockImplementation(() => {});
  // The reset drops calls and one-time answers that an earlier test has left over.
  vi.mocked(putLocation).mockReset().mockResolvedValue('');
  // Answers with what the cache holds, so the server and the phone agree unless a test says
  // otherwise.
  vi.mocked(fetchLocation)
    .mockReset()
    .mockImplementation(async (id) => entityCache.locations.get(id)!);
  vi.mocked(deleteLocation).mockReset().mockResolvedValue('');
  // The names are neither in the order of the ids nor all capitalised, which gives the sorting
  // something to do.
  void entityCache.locations.set({ a: room('a', 'Kitchen'), b: room('b', 'attic'), c: room('c', 'Bath') });
  void entityCache.devices.set({ v: device('v', 'a', 'VRCC'), d: device('d', 'b') });
  // Comes after the cache is filled, since the store takes its rooms from there.
  store.onInitialized();
});
afterEach(() => {
  clearDrawing();
  restartTrackers();
  SelectionComponentStore.clear();
  // Emptied in place, because the spies write to this very array.
  moves.length = 0;
});

test('rooms are listed by name with what stands in them', async () => {
  draw(<MyLocationsSettingsPage />);
  const rows = () =>
    page
      .getByRole('link')
      .elements()
      .map(({ textContent }) => textContent);
  // Sorted without regard to capitals: 'attic' would otherwise come last. Kitchen shows 0 although
  // `v` stands in it, so a climate control of this type is not counted.
  expect(rows()).toEqual(['attic (1)', 'Bath (0)', 'Kitchen (0)']);
  systemActions.removeLocation('c');
  // An ordinary device in room `a`, which raises Kitchen from 0 to 1.
  systemActions.addOrUpdateDevice(device('e', 'a'));
  await expect.poll(rows).toEqual(['attic (1)', 'Kitchen (1)']);
  // With the last rooms gone, the only link left is the one for adding a device.
  for (const id of ['a', 'b']) systemActions.removeLocation(id);
  await expect.poll(rows).toEqual(['Add a device']);
});

test('the page of a room is found by its id as it is', () => {
  // An id that looks encoded already. Its percent sign has to become %25 in the address, so that
  // decoding once gives the id back; put in as it is, it would decode to two dots.
  void entityCache.locations.set({ '%2e%2e': room('%2e%2e', 'Den') });
  store.onInitialized();
  draw(<MyLocationsSettingsPage />);
  expect(page.getByRole('link').element()).toHaveAttribute('href', '#/editLocation/%252e%252e');
});

test('a new name survives the way to the types, and both are saved; what is not saved is told', async () => {
  open('a');
  await name.fill('Cookery');
  // Calls what the page has registered for the choice of a type, in place of a click on the page
  // with the types.
  SelectionComponentStore.get('DeviceLocationType')!.selectedCallback!('SelectLocationType', 'Diningroom');
  open('a');
  await expect.element(name).toHaveValue('Cookery');
  await expect.element(page.getByRole('link', { name: 'Dining room' })).toBeVisible();

  // Only the first attempt fails. The page has to stay and keep both changes for the second one.
  vi.mocked(putLocation).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.controllerOffline });
  await button('Save').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  await button('Save').click();
  // A single 'back' for two clicks on Save, so the failed one did not leave the page.
  await expect.poll(() => moves).toEqual(['back']);
  expect(putLocation).toHaveBeenLastCalledWith(room('a', 'Cookery', 'Diningroom'));
  expect(store.state.locations.a).toEqual(room('a', 'Cookery', 'Diningroom'));
});

test('whoever renames a room keeps the type that somebody else has given it meanwhile', async () => {
  open('a');
  await name.fill('Cookery');
  // Somebody else changes the name and the type while a new name is still unsaved here. The type
  // is taken over, the typed name stays.
  systemActions.changeLocation(room('a', 'Galley', 'Diningroom'));
  await expect.element(page.getByRole('link', { name: 'Dining room' })).toBeVisible();
  // Right after a pause the phone doesn't know it yet.
  vi.mocked(fetchLocation).mockResolvedValue(room('a', 'Galley', 'Livingroom'));
  // Three versions are in play: the typed name, the store with Diningroom and the server with
  // Livingroom. The room is fetched before it is written, so the latest type wins over the one on
  // the screen.
  await button('Save').click();
  await expect.poll(() => moves).toEqual(['back']);
  expect(putLocation).toHaveBeenLastCalledWith(room('a', 'Cookery', 'Livingroom'));
});

test('the climate control of a room goes by its name, unless it has one of its own', async () => {
  const control = (id: string, controlName: string) => ({
    ...device(id, 'a', 'VRCC'),
    config: { name: controlName },
  });
  // `v` has the name of the room and follows it, `w` has a name of its own and keeps it.
  const controls = [control('v', 'Kitchen'), control('w', 'Stove side')];
  entityCache.devices.setWith(controls, ({ id }) => id);
  vi.mocked(fetchDevice).mockImplementation(async (id) => entityCache.devices.get(id)!);
  vi.mocked(putDevice).mockReset().mockResolvedValue('');
  vi.mocked(waitForDeviceUpdated).mockResolvedValue({});
  open('a');
  await name.fill('Cookery');
  await button('Save').click();
  await expect.poll(() => moves).toEqual(['back']);
  // Exactly one device is written, with the new name of the room.
  expect(vi.mocked(putDevice).mock.calls).toMatchObject([[{ id: 'v', config: { name: 'Cookery' } }]]);
});

test('the page follows its address to another room', async () => {
  // Taken from the table of routes, so that what the route adds around the page is tested too.
  const Screen = await inside.EditLocationPage!();
  const redraw = draw(<Screen params={{ locationId: 'a' }} />);
  // Redrawn in place with another id and without clearing, as happens when just the address
  // changes.
  redraw(<Screen params={{ locationId: 'b' }} />);
  await expect.element(name).toHaveValue('attic');
});

test('a room needs a name of its own, also when the page comes back', async () => {
  open('a');
  // Differs from the room's own name only in its capital, which must not count as a name already
  // taken.
  await name.fill('kitchen');
  await expect.element(button('Save')).toBeEnabled();
  // Matches 'Bath' once capitals and the blank at the end are ignored.
  await name.fill('BATH ');
  await expect.element(page.getByText(/already a room/)).toBeVisible();
  // The rejected name comes back with the page, so its message and the disabled button have to
  // come back too.
  open('a');
  await expect.element(page.getByText(/already a room/)).toBeVisible();
  await expect.element(button('Save')).toBeDisabled();
  // A lone blank counts as no name.
  await name.fill(' ');
  await expect.element(page.getByText('Please enter a name.')).toBeVisible();

  await button('Close').click();
  // Save in the dialog closes it but sends nothing while the name is not valid, and the page stays
  // open.
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(putLocation).not.toHaveBeenCalled();
  await button('Close').click();
  await button('Discard changes').click();
  await expect.poll(() => moves).toEqual(['back']);
  // Discarding has cleared the unsaved name, so another room starts with its own.
  open('b');
  await expect.element(name).toHaveValue('attic');
});

test('only an empty room is removed, and the page goes once', async () => {
  // Room `a` holds the climate control `v`, while `c` holds no device.
  open('a');
  await button('Remove room').click();
  await expect.element(page.getByText('This room is still in use')).toBeVisible();
  open('c');
  await button('Remove room').click();
  // The event comes before the answer.
  vi.mocked(deleteLocation).mockImplementation(async (id) => {
    systemActions.removeLocation(id);
    return '';
  });
  // The store loses the room while the request is still running. Both the missing room and the
  // answer could send the page away, and the single 'back' shows that only one of them does.
  await button('Remove').click();
  await expect.poll(() => moves).toEqual(['back']);
  expect(Object.keys(store.state.locations)).toEqual(['a', 'b']);
});

// An address without an id and an id that no room has are treated alike. The path in the list
// shows that the page opens the overview instead of stepping back.
test.each([undefined, 'gone'])('a room that is not there leads back to the list: %s', async (id) => {
  open(id);
  await expect.poll(() => moves).toEqual(['/myLocationsSettings']);
});
