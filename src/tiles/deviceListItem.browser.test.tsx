/*
 * Draws the tile in a real browser and checks what it shows, when it is in error and where a click
 * leads. The tests feed the same shared stores and cache that the app uses, and most change them
 * while the tile is on the page. As the tile redraws and navigates with a delay, such results are
 * polled for instead of read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { Device, StateMap } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { DeviceListItem } from './deviceListItem.tsx';

storeRegistration();
const { deviceUIds, PRODUCT_TYPE } = staticConfig.generalStatic;
/**
 * The last five characters of the uid are cut off as the type with its separator; the product is
 * what remains.
 */
const [product, vrccType] = [deviceUIds.VRCC.slice(0, -5), 'VRCC'];

const device = (id: string, more: Partial<Device> = {}): Device => ({
  id,
  product: 'Demo.ORX',
  type: 'Lamp',
  version: '1.0',
  config: { name: `The ${id}` },
  location: '/location/hall',
  ...more,
});

/**
 * Makes the plug-in known under the device's id, where the tile looks for it. A device that was
 * never served is drawn without a plug-in.
 */
function serve(id: string, supportedDevice: object = {}): void {
  const plugin = { id: 'Demo', localization: { en: { Bulb: 'Light bulb' } } } as never;
  entityCache.devicePluginByDeviceId.define(id, {
    plugin,
    supportedDevice: { DeviceUid: 'D', ...supportedDevice },
  });
}

const tile = () => document.querySelector('.list_item.notify')!;
const isInError = () => tile().classList.contains('error');
const words = () => tile().querySelector('.notification')?.textContent;
let goTo: ReturnType<typeof vi.spyOn>;

// Stores and cache outlive a test, so states are emptied in both, and `statesLoaded` is set again
// because one test takes it back. `goTo` is replaced so that a click is recorded and no page
// opens.
beforeEach(() => {
  languageService.setLanguage('en');
  systemActions.setDeviceStates([]);
  entityCache.deviceStates.set([]);
  void entityCache.locations.set({ hall: { id: 'hall', config: { name: 'Hall' } } as never });
  goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  actions.statesLoaded();
});
afterEach(clearDrawing);

test('a tile shows and opens the device that it is given now', async () => {
  serve('lamp', { DeviceSummary: [{ DisplayValues: { AltText: 'Bulb' } }] });
  const redraw = draw(<DeviceListItem device={device('lamp')} />);
  expect(tile().querySelector('.content_main')!.textContent).toBe('The lampHall');
  expect(tile().querySelector('title')!.textContent).toBe('Light bulb');
  redraw(<DeviceListItem device={device('fan', { location: undefined })} />);
  expect(tile().querySelector('.content_main')!.textContent).toBe('The fanNo room');
  // The clicks hit the link, the name inside it and the tile around it. The first two also rise
  // through the handlers of the tile, yet each click may open the page just once.
  await page.getByRole('link', { name: /^The fan/ }).click();
  await page.getByText('The fan', { exact: true }).click();
  (tile() as HTMLElement).click();
  await expect.poll(() => goTo.mock.calls).toEqual([['/device/fan'], ['/device/fan'], ['/device/fan']]);
});

// Each row gives the states, whether the tile is in error, and its message. The two results are
// independent: a silent device of unknown inclusion gets the message without the error, and so
// does a charge of exactly 15.
test.each<[string, StateMap, boolean, string | undefined]>([
  [
    'all well',
    { deviceInclusionState: { value: 'Included' }, isReachable: { value: true } },
    false,
    undefined,
  ],
  [
    'silent',
    { deviceInclusionState: { value: 'Included' }, isReachable: { value: false } },
    true,
    'The device does not answer',
  ],
  ['silent, of unknown inclusion', { isReachable: { value: false } }, false, 'The device does not answer'],
  ['at the lowest good charge', { batteryLevel: { value: 15 } }, false, 'The battery is almost empty'],
])('%s: the tile says so', (_, states, error, text) => {
  systemActions.setDeviceStates([{ id: 'lamp', state: states }]);
  draw(<DeviceListItem device={device('lamp')} />);
  expect([isInError(), words()]).toEqual([error, text]);
});

test('a room climate control is in error while none of its devices works, but not before that is known', async () => {
  const climate = device('climate', {
    product,
    type: vrccType,
    config: { name: 'Hall', underlyingDeviceIds: '/device/a,/device/b' },
  });
  // Has to come before drawing: without loaded states nothing is known of `a` and `b`, and that
  // must not count as a failure.
  actions.statesLoaded(false);
  draw(<DeviceListItem device={climate} />);
  expect(isInError()).toBe(false);
  actions.statesLoaded();
  await expect.poll(isInError).toBe(true);
  // `a` answers but has been reset, so it doesn't count as working. It is `b` that clears the
  // error, and once `b` falls silent the error is back.
  systemActions.updateDeviceState('a', {
    isReachable: { value: true },
    deviceInclusionState: { value: 'FactoryReset' },
  });
  systemActions.updateDeviceState('b', { isReachable: { value: true } });
  await expect.poll(isInError).toBe(false);
  systemActions.updateDeviceState('b', { isReachable: { value: false } });
  await expect.poll(isInError).toBe(true);
  // The tile leaves out the line with the room for a room climate control.
  expect(tile().querySelector('.content_main p')).toBeNull();

  // The second one is a window sensor: it answers, but tells the room no temperature.
  systemActions.updateDeviceState('b', { isReachable: { value: true } });
  await expect.poll(isInError).toBe(false);
  // Links a capability to its device, and optionally to those that it is made from. As soon as
  // `roomWarmth` names only `warmth` of `a`, the answering `b` no longer helps, and the error
  // returns.
  const capability = (id: string, of: string, underlyingCapabilityIds?: string) =>
    systemActions.addCapability({
      ...{ id: of, capabilityId: id, device: `/device/${of}`, type: 'Warmth' },
      config: { underlyingCapabilityIds },
    });
  capability('warmth', 'a');
  capability('roomWarmth', 'climate', '/capability/warmth');
  await expect.poll(isInError).toBe(true);
});

// A configuration without `isDevicePaired` counts as not paired.
test('a lock is in error until it is paired', () => {
  const lock = (config: object) => device('lock', { product: PRODUCT_TYPE.SMART_MULTLOCK, config });
  const redraw = draw(<DeviceListItem device={lock({})} />);
  expect(isInError()).toBe(true);
  redraw(<DeviceListItem device={lock({ isDevicePaired: true })} />);
  expect(isInError()).toBe(false);
});

/**
 * The type also serves as the id. `{DeviceName}` is to be filled with the name of the lamp, and
 * the "&" shows whether signs of markup reach the page as plain text.
 */
const message = (type: string, timestamp: string, more = {}, read = false) => ({
  metaData: { Title: 'T', Icon: 'x', ...more },
  localisation: { en: { T: '{DeviceName} & more' } },
  devices: ['lamp'],
  capabilities: [],
  message: { id: type, type, timestamp, read } as never,
});

// The problem dates from 1 February. A later message takes its place: 01:00 at +02:00 on 1 March
// is 23:00 UTC on 28 February, still later. An earlier one does so only if it is about the same
// problem, or if it insists and is unread.
test.each<[string, ReturnType<typeof message>, string]>([
  ['an older message', message('Old', '2026-01-01T00:00:00Z'), 'The device does not answer'],
  ['a newer message', message('New', '2026-03-01T01:00:00+02:00'), 'Tom & Jerry & more'],
  [
    'an old message about the same',
    message('/event/DeviceUnreachable', '2026-01-01T00:00:00Z'),
    'Tom & Jerry & more',
  ],
  [
    'a message that insists',
    message('Loud', '2026-01-01T00:00:00Z', { ForceIndicator: true }),
    'Tom & Jerry & more',
  ],
  [
    'one that has insisted until it was read',
    message('Loud', '2026-01-01T00:00:00Z', { ForceIndicator: true }, true),
    'The device does not answer',
  ],
])('beside a problem of February, %s counts rightly', async (_, record, text) => {
  const lamp = device('lamp', { config: { name: 'Tom & Jerry' } });
  // The notification is given nothing but the device's id, so the name has to be found in the
  // cache.
  void entityCache.devices.set({ lamp });
  systemActions.setDeviceStates([
    { id: 'lamp', state: { isReachable: { value: false, lastChanged: '2026-02-01T00:00:00.000Z' } } },
  ]);
  actions.newIndicator(record);
  draw(<DeviceListItem device={lamp} />);
  await expect.poll(words).toBe(text);
  // The problem itself still exists, so its own message returns once the other is deleted.
  actions.deleteIndicator(record);
  await expect.poll(words).toBe('The device does not answer');
});

test('a failing summary of a plug-in leaves name and room; a good one may have a page of its own', async () => {
  // The failure is intended, so its log entry is kept out of the output.
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const Broken = () => {
    throw new Error('made to fail');
  };
  const Fine = ({ deviceId }: { deviceId: string }) => <b>Summary of {deviceId}</b>;
  serve('lamp', { CustomDeviceSummaryUi: { Js: Broken } });
  serve('fan', { CustomDeviceSummaryUi: { Js: Fine, LinkTo: 'More' } });
  const redraw = draw(<DeviceListItem device={device('lamp')} />);
  expect(tile().textContent).toBe('The lampHall');
  redraw(<DeviceListItem device={device('fan')} />);
  // A click within the summary opens the device's page; one on the tile around it opens the page
  // that `LinkTo` names.
  await page.getByText('Summary of fan').click();
  (tile() as HTMLElement).click();
  await expect.poll(() => goTo.mock.calls).toEqual([['/device/fan'], ['/pluginPage/fan/More']]);
});
