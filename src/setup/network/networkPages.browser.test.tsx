/*
 * Draws the network pages in a real browser and checks them against a store that stands for the
 * central unit. A test feeds settings into that store, draws a page and then reads the visible
 * text or the recorded navigation. Navigation is replaced by mocks, so a page that wants to leave
 * stays on screen while its target path is compared. The platform, the current unit, the store and
 * the drawing are shared by the whole module, which is why the hooks put them back around each
 * test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { resetCurrentShc, setCurrentShc } from '../../data/domain/currentShc.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { fetchDevice, postWriteAction } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { phone } from '../../phone/phone.ts';
import type { Device } from '../../records/records.ts';
import { WlanConnectedDetailsPage } from './connectionDetailsPages.tsx';
import { DeleteWlanSettingsPage } from './deleteWlanSettingsPage.tsx';
import { ManageNetworkSettingsPage } from './manageNetworkSettingsPage.tsx';
import { WlanConfiguredPage, WlanSettingsDeletedPage } from './networkChangePages.tsx';
import { getSignalStrengthTag, signalLevelOf } from './signalStrengthTag.ts';

// With the spy option the real functions still run and their calls are recorded; a test can then
// replace single ones, as the one about forgetting does.
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

const shc = new Store<Record<string, unknown>>(() => ({ connected: false, settings: undefined }));
registerStore('shc', shc as never);
/**
 * The unit counts as connected unless the second argument says otherwise.
 */
const tell = (settings: object, connected = true) => shc.setState({ connected, settings });

const goTo = vi.fn();
const giveWayTo = vi.fn();
// Tests below switch to Android and to a modern unit, and the mocks collect calls, so each test
// needs all of this set back.
beforeEach(() => {
  phone().device.platform = 'iOS';
  resetCurrentShc();
  goTo.mockReset();
  giveWayTo.mockReset();
  vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockImplementation(giveWayTo);
  vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(goTo);
});
// The drawing goes first, so that no page is left on screen to react to the store being reset.
afterEach(() => {
  clearDrawing();
  shc.reset();
});

/**
 * Texts come in document order and textContent puts no blank between nested elements, hence names
 * such as "LANConnected" for a connection and its state.
 */
const ways = () =>
  [...document.querySelectorAll('.main_content :is(button, a)')].map((way) => way.textContent);

// The lists are compared whole and in order, so an entry too many fails as well. An address on the
// Wi-Fi while the cable is in use adds the entry for forgetting, and an unknown adapter offers
// nothing at all.
test.each([
  ['a classic unit', {}, ['LANConnected']],
  ['the cable alone', { inUseAdapter: 'eth', wifiIpAddress: '' }, ['LANConnected', 'Use Wi-Fi']],
  [
    'both',
    { inUseAdapter: 'eth', wifiIpAddress: '10.0.0.2' },
    ['LANConnected', 'Forget the Wi-Fi network', 'Use Wi-Fi'],
  ],
  [
    'Wi-Fi',
    { inUseAdapter: 'wifi', wifiActiveSsid: 'Lind' },
    ['LindConnected', 'Choose another Wi-Fi', 'Use a network cable'],
  ],
  ['something new', { inUseAdapter: 'satellite' }, []],
])('what can be done with %s', (_case, settings, expected) => {
  tell(settings);
  draw(<ManageNetworkSettingsPage />);
  expect(ways()).toEqual(expected);
});

// The first row above has no adapter either, yet shows the cable, because no modern unit was set
// there. Here the same gap has to leave the page empty until the settings arrive.
test('nothing is said about the network before a modern unit has told it', async () => {
  setCurrentShc('1.2', staticConfig.generalStatic.SHC_TYPE.QUOREL);
  tell({ name: 'Home' });
  draw(<ManageNetworkSettingsPage />);
  expect(ways()).toEqual([]);
  tell({ inUseAdapter: 'wifi', wifiActiveSsid: 'Lind' });
  await expect.poll(() => ways()[0]).toBe('LindConnected');
});

// Without the exact match "Connected" would also be found within "Not connected".
test('the details of a connection tell when it is lost', async () => {
  tell({ wifiActiveSsid: 'Lind' });
  draw(<WlanConnectedDetailsPage />);
  await expect.element(page.getByText('Connected', { exact: true })).toBeVisible();
  tell({ wifiActiveSsid: 'Lind' }, false);
  await expect.element(page.getByText('Not connected', { exact: true })).toBeVisible();
});

// Compared with the same settings on iOS, the entry for choosing another Wi-Fi is gone.
test('a phone that cannot set up the Wi-Fi says so before anybody tries', async () => {
  phone().device.platform = 'Android';
  tell({ inUseAdapter: 'wifi', wifiActiveSsid: 'Lind' });
  draw(<ManageNetworkSettingsPage />);
  await expect.element(page.getByText(/^This phone cannot set up/)).toBeVisible();
  expect(ways()).toEqual(['LindConnected', 'Use a network cable']);
});

// Nothing is told before drawing, so the store still has its initial state: not connected and
// without settings.
test('a unit that comes back opens the next page, although the view goes with it', async () => {
  draw(<ManageNetworkSettingsPage />);
  await expect.element(page.getByRole('button', { name: 'Connect by Wi-Fi' })).toBeVisible();
  tell({ inUseAdapter: 'eth' });
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/reconnected']]);
});

test('a unit that uses its Wi-Fi already is not waited for; anybody’s network name stays text', async () => {
  // The name holds markup and a replacement pattern: String.replace would turn "$&" in a
  // replacement string into the matched text.
  tell({ inUseAdapter: 'eth', wifiActiveSsid: '<i>Café</i> $&' });
  draw(<WlanConfiguredPage />);
  await expect.element(page.getByText('<i>Café</i> $&')).toBeVisible();
  clearDrawing();
  // Told before the page is drawn, so the jump can't depend on a later change of the store.
  tell({ inUseAdapter: 'wifi' });
  draw(<WlanConfiguredPage />);
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/manageNetworkSettings']]);
});

test('a network that is not forgotten can be tried again', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // Both the reset and the navigation write into this one list, which makes their order testable.
  const steps: string[] = [];
  listenTo({ onReset: () => steps.push('reset') }, btActions);
  vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation((path) => void steps.push(path));
  // Without a cached unit the request can't even be written.
  draw(<DeleteWlanSettingsPage />);
  const forget = page.getByRole('button', { name: 'Forget' });
  await forget.click();
  await expect.element(page.getByText('Not saved')).toBeVisible();
  shc.setState({ device: { id: 'u1', product: 'Own.ORX' } });
  // Only the answer gets lost.
  vi.mocked(postWriteAction).mockRejectedValue({ errorcode: staticConfig.errorCodes.brokenPipe });
  // The write is rejected, but the device can still be read. The steps expected below show that
  // this ends like a success.
  vi.mocked(fetchDevice).mockResolvedValue({ id: 'u1', config: {} } as Device);
  await forget.click();
  await expect.poll(() => steps).toEqual(['reset', '/wlanSettingsDeleted']);
  // One call in all: the first click failed before it got here, and the second sent its request
  // just once.
  expect(vi.mocked(postWriteAction).mock.calls.map(([action]) => JSON.parse(action))).toEqual([
    { type: 'ForgetActiveNetwork', namespace: 'core.ORX', target: '/device/u1', params: {} },
  ]);
});

test('no way back leads to a change that is done', async () => {
  draw(<WlanSettingsDeletedPage />);
  await page.getByRole('button', { name: 'Back to the overview' }).click();
  expect(giveWayTo.mock.calls).toEqual([['/manageNetworkSettings']]);
});

// 99 / 25 is 3.96 and rounds down to level 3, so only a full 100 reaches level 4. 24 gives level
// 0, as does a missing value.
test.each([
  [99, 'Good'],
  [100, 'Excellent'],
  [24, 'Poor'],
  [undefined, 'Poor'],
])('a signal of %s percent is called %s', (percent, word) => {
  expect(getSignalStrengthTag(signalLevelOf(percent))).toBe(`WifiSignalStrength.${word}`);
});
