/*
 * Tests the page that searches for new devices, and the choice of a room, in a real browser.
 * Stores and pages are the real ones: a test draws a page, fires the actions that news from the
 * unit would cause, and looks at the texts and at the route asked for. Only the calls that start
 * and stop the search, and the navigation, are replaced. Since drawing follows the stores with a
 * delay, most expectations poll.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { activateDeviceDiscovery, deactivateDeviceDiscovery } from '../data/domain/deviceOperations.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import {
  deviceDetectionActions as detection,
  errorActions,
  systemActions,
} from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { AddDevicePage } from './addDevicePage.tsx';
import { DeviceInclusionLocationPage } from './deviceInclusionLocationPage.tsx';

// Keeps the module's real functions but makes each a spy, so that single ones can be given an
// answer before each test.
vi.mock('../data/domain/deviceOperations.ts', { spy: true });

// The stores have to be registered before resetStores() and getStore() can work on them.
storeRegistration();

/**
 * Product, type and version joined by dots, matching what found() reports: 'Demo.ORX', 'Lamp' and
 * '1.0'.
 */
const uid = 'Demo.ORX.Lamp.1.0';
/**
 * One name serves as id, serial number and visible name, so a test can use it both to remove a
 * device and to find its row.
 */
const found = (name: string) => ({
  data: { id: name, serialNumber: name, product: 'Demo.ORX', type: 'Lamp', version: '1.0', config: { name } },
});
let goTo: any;
/**
 * Reads the page anew at each call, which lets expect.poll repeat it until the list has settled.
 */
const titles = () => [...document.querySelectorAll('.list_item h3')].map(({ textContent }) => textContent);

/**
 * Puts one plug-in into the cache and links it to the device above. What is passed in becomes the
 * supported device, for instance its PreInclude pages.
 */
function install(device: object = {}): void {
  const plugin = {
    id: 'Lamps',
    type: 'device',
    PreDetection: { DetectionProductName: 'Demo.ORX', DetectionProductVersion: '1' },
  } as never;
  entityCache.plugins.set([plugin]);
  entityCache.devicePluginByUid.set({ [uid]: { plugin, supportedDevice: device as never } });
}

beforeEach(() => {
  resetStores();
  install();
  vi.mocked(activateDeviceDiscovery).mockReset().mockResolvedValue('');
  vi.mocked(deactivateDeviceDiscovery).mockReset().mockResolvedValue('');
  // The route is only recorded, so the page under test stays open after a click.
  goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
});
afterEach(clearDrawing);

test('devices appear as they are found; one that somebody else has taken is not mistaken for another', async () => {
  draw(<AddDevicePage params={{}} />);
  for (const name of ['First', 'Second']) detection.deviceDetected(found(name));
  // Without a plug-in the devices stand in the order they were found, followed by the heading for
  // choosing a kind.
  await expect.poll(titles).toEqual(['First', 'Second', 'Choose the kind of device']);
  await page.getByRole('button', { name: /^First/ }).click();
  await expect.poll(() => goTo).toHaveBeenCalledExactlyOnceWith('/deviceInclusionLocation');

  // The device goes just before the click, so its row may still be on the screen. The click must
  // lead nowhere: the count of routes stays at one.
  detection.removeDetectedDevice('Second');
  await page.getByRole('button', { name: /^Second/ }).click();
  await expect.poll(titles).toEqual(['First', 'Choose the kind of device']);
  expect(goTo).toHaveBeenCalledOnce();
});

test('a plug-in that came after the start is looked for by its product, and shows its pages', async () => {
  // Replaces the set-up made before each test with a device that has PreInclude pages;
  // refreshProducts() then announces the change.
  install({ PreInclude: { Content: [] } });
  systemActions.refreshProducts();
  draw(<AddDevicePage params={{ pluginId: 'Lamps' }} />);
  // Not polled: the search must have begun by the time the page is drawn. The argument is the
  // detection name and version of the plug-in, joined by a slash.
  expect(activateDeviceDiscovery).toHaveBeenCalledExactlyOnceWith('Demo.ORX/1');
  for (const name of ['First', 'Second']) detection.deviceDetected(found(name));
  // With a plug-in given, the device found last comes first, and the heading for choosing a kind
  // is absent.
  await expect.poll(titles).toEqual(['Second', 'First']);
  await page.getByRole('button', { name: /^First/ }).click();
  await expect.poll(() => goTo).toHaveBeenCalledWith(`/customPages/Lamps/PreInclude/0/-1/${uid}`);

  const store = getStore('detectedDevices');
  // The inclusion counts as manual as long as the page is there. Taking the page away must end
  // that at once, while the search is stopped shortly after.
  expect(store.isManualInclusion()).toBe(true);
  clearDrawing();
  expect(store.isManualInclusion()).toBe(false);
  await expect.poll(() => deactivateDeviceDiscovery).toHaveBeenCalledOnce();
});

test('an older version that was found in the catalogue gets the pages of its own', async () => {
  const older = found('Older');
  // found() builds a new object each time, so changing the version here affects no other device.
  older.data.version = '0.9';
  const olderUid = 'Demo.ORX.Lamp.0.9';
  const PreInclude = { Content: [{ JsPageName: 'Pin' }] };
  const { plugin } = entityCache.devicePluginByUid.get(uid)!;
  // Same plug-in, but an entry of its own with its own pages. The page is opened for version 1.0,
  // yet the route must carry the uid of the device that was found, ending in 0.9.
  entityCache.devicePluginByUid.define(olderUid, { plugin, supportedDevice: { PreInclude } as never });
  draw(<AddDevicePage params={{ pluginId: 'Lamps', deviceUid: uid }} />);
  detection.deviceDetected(older);
  await page.getByRole('button', { name: /^Older/ }).click();
  await expect.poll(() => goTo).toHaveBeenCalledWith(`/customPages/Lamps/PreInclude/0/-1/${olderUid}`);
});

test('failures are told once, with the words of others as plain text', async () => {
  // Of somebody else's search.
  errorActions.deviceDiscoveryFailure('Other', 'A', 'X');
  draw(<AddDevicePage params={{}} />);
  const dialog = page.getByRole('dialog', { name: 'A device could not be read' });
  // This kind of failure must not open the dialog.
  errorActions.deviceDiscoveryFailure('NoDeviceKeyAvailable', 'B', 'X');
  await expect.element(dialog).not.toBeInTheDocument();
  // The tags have to appear as written, not as bold type. Both failures share one dialog, B ahead
  // of C although it was reported later, and A from before the page was opened is left out.
  errorActions.deviceDiscoveryFailure('Other', '<b>C</b>', 'X');
  errorActions.deviceDiscoveryFailure('Other', 'B', 'X');
  await expect.element(dialog.getByText(/It was: B\.X <b>C<\/b>\.X/)).toBeVisible();
});

test('a search that the unit has not begun can be tried again', async () => {
  // Only the first call fails; the next one gets the empty answer set up before each test, so
  // trying again succeeds.
  vi.mocked(activateDeviceDiscovery).mockRejectedValueOnce({ errorcode: 1 });
  draw(<AddDevicePage params={{}} />);
  await expect.element(page.getByText('The search has not started')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('Looking for new devices …')).toBeVisible();
  // One call from opening the page and one from the button.
  expect(activateDeviceDiscovery).toHaveBeenCalledTimes(2);
});

test('a new device can go into a room that was added meanwhile', async () => {
  draw(<DeviceInclusionLocationPage params={{}} />);
  await expect.element(page.getByText(/has no rooms yet/)).toBeVisible();
  // Added after the page has said that there are no rooms, so the page must follow the store while
  // it is open.
  systemActions.addLocation({ id: 'attic', config: { name: 'Attic', type: 'Other' } });
  await expect.element(page.getByText('Attic')).toBeVisible();
});
