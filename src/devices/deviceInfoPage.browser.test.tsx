/*
 * Draws the info page of one device in a browser and reads its facts back from the document.
 * `install` fills both plug-in lookups, the device store, the capability config and the states
 * under the fixed ids 'd' and 'c'; `open` draws the page. The stores are reset before each test,
 * so a test calls `install` first and `open` after it. Store actions sent later show whether the
 * page already drawn follows them.
 */
import { flushSync } from 'react-dom';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { updateDeviceFirmware } from '../data/domain/shcCommands.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { InfoProperty } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { DeviceInfoPage } from './deviceInfoPage.tsx';

// With `spy: true` the module keeps its real functions and records their calls. The two tests that
// press the update button put a result of their own in place before they do so.
vi.mock('../data/domain/shcCommands.ts', { spy: true });

storeRegistration();

const device: Device = {
  id: 'd',
  product: 'Demo.ORX',
  type: 'Boiler',
  version: '1.0',
  serialNumber: '914',
  config: { name: 'Boiler', place: '', ip: '10.0.0.7', power: 0 },
  capabilities: ['/capability/c'],
};
const wording = { Row: 'Row', Label: 'Number on the back', Open: 'Open the page' };

function install(Properties: Partial<InfoProperty>[] = [], Type = 'AddIn', more: object = {}): void {
  // The uid is product, type and version of `device` joined by dots, so a change to one of them
  // there has to be made here as well.
  const supportedDevice = {
    DeviceUid: 'Demo.ORX.Boiler.1.0',
    DeviceInfo: { Properties: Properties.map((each) => ({ DisplayName: 'Row', ...each })) },
    PluginInfo: { GetFriendlyName: ({ ip }: any) => `Boiler at ${ip}` },
    ...more,
  };
  const plugin = {
    id: 'p',
    type: 'device',
    Type,
    localization: { en: wording },
    CustomSerialNumberLabel: 'Label',
  };
  const entry = { plugin, supportedDevice } as never;
  entityCache.devicePluginByUid.set({ 'Demo.ORX.Boiler.1.0': entry });
  entityCache.devicePluginByDeviceId.set({ d: entry });
  systemActions.addOrUpdateDevice(device);
  // `zero` is there to tell a value of 0 from one that is absent: it has to read '0 W' and not the
  // sign for an unknown value.
  void entityCache.capabilityConfigs.set([
    { id: 'd', capabilityId: 'c', device: '/device/d', type: 'Heat', config: { circuit: 2, zero: 0 } },
  ]);
  // 12.345 shows both roundings: '12.35 kWh' with two decimals and '12 W' with none.
  actions.capabilityStateChanged('c', { heat: { value: 12.345 } });
  systemActions.updateDeviceState('d', {
    firmwareVersion: { value: '1.9' },
    updateState: { value: 'UpdateAvailable' },
    uptime: { value: 7 },
  });
}

beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
});
afterEach(clearDrawing);

const open = () => draw(<DeviceInfoPage params={{ deviceID: 'd' }} />);

/** With its name. */
const facts = () => [...document.querySelectorAll('.fact, section')];
/**
 * The facts of the plug-in are drawn after firmware and serial number, so the one property a case
 * installs is the last match.
 */
const lastFact = () => facts().at(-1)!.textContent;

test.each<[Partial<InfoProperty>, string]>([
  [{ PropertySource: 'FriendlyName' }, 'Boiler at 10.0.0.7'],
  [
    { PropertySource: 'CapabilityState', PropertyName: 'heat', CapabilityType: 'Heat', Unit: 'kWh' },
    '12.35 kWh',
  ],
  [{ PropertySource: 'CapabilityState', PropertyName: 'heat', Unit: 'W' }, '12 W'],
  [{ PropertySource: 'CapabilityConfig', PropertyName: 'circuit' }, '2.00'],
  [{ PropertySource: 'CapabilityConfig', PropertyName: 'zero', Unit: 'W' }, '0 W'],
  [{ PropertySource: 'DeviceConfig', PropertyName: 'power', Unit: 'W' }, '0 W'],
  [{ PropertySource: 'DeviceConfig', PropertyName: 'place', Unit: 'm' }, '– m'],
  [
    { PropertySource: 'DeviceState', PropertyName: 'uptime', ProcessData: (days) => `${days} days` },
    '7 days',
  ],
  [{ PropertySource: 'DeviceState', PropertyName: 'none', Unit: 'W' }, '– W'],
  [{ PropertySource: 'DeviceProperties', PropertyName: 'serialNumber' }, '914'],
  [{ PropertySource: 'Link', Url: '/x', Title: 'Open' }, 'Open the page'],
])('the fact %o reads "%s"', (property, text) => {
  install([property]);
  open();
  // `textContent` joins name and value without a space, hence 'Row' directly before the expected
  // text.
  expect(lastFact()).toBe(`Row${text}`);
  expect(document.body.textContent).toContain('Number on the back');
});

test('a fact follows the state of its capability', async () => {
  install([{ PropertySource: 'CapabilityState', PropertyName: 'heat', Unit: 'W' }]);
  open();
  // Sent after the page was drawn, so 50 can only appear if the capability event redraws it.
  actions.capabilityStateChanged('c', { heat: { value: 50 } });
  await expect.element(page.getByText('50 W')).toBeVisible();
});

test('a state that may still come waits for a while, and a fact that there is not has no row', () => {
  install([
    { PropertySource: 'DeviceState', PropertyName: 'none' },
    { PropertySource: 'Link', Url: 'Empty' },
  ]);
  // The clock is replaced before `open`, because the row sets its timer as soon as it is mounted.
  // Only the two timeout functions are faked; all other timing stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    open();
    // Firmware, serial number and the awaited state make three; the link marked 'Empty' adds none.
    expect(facts()).toHaveLength(3);
    expect(facts().at(-1)!.querySelector('.pending_ring')).not.toBeNull();
    // `flushSync` brings the state set by the timer into the document before the next line reads
    // it.
    flushSync(() => vi.advanceTimersByTime(10_000));
    expect(lastFact()).toBe('Row–');
  } finally {
    // Stands in `finally` so that a failed expectation does not leave later tests with a stopped
    // clock.
    vi.useRealTimers();
  }
});

test('a virtual device lists no facts and keeps the usual label', () => {
  install([{ PropertySource: 'FriendlyName' }], 'Virtual');
  open();
  expect(facts().map(({ textContent }) => textContent)).toEqual(['Firmware1.9', 'Serial number914']);
});

test('an update can be asked for once; the offer comes back when the device still makes it', async () => {
  vi.mocked(updateDeviceFirmware).mockResolvedValue('' as never);
  install();
  open();
  const button = page.getByRole('button', { name: 'Update' });
  await button.click();
  await expect.element(button).not.toBeInTheDocument();
  // News of another device leaves the states of 'd' the same object, so the button has to stay
  // away.
  systemActions.updateDeviceState('other', { uptime: { value: 1 } });
  await expect.element(button).not.toBeInTheDocument();
  expect(updateDeviceFirmware).toHaveBeenCalledExactlyOnceWith('d');
  // A new uptime gives 'd' a new states object that still says 'UpdateAvailable', and with it the
  // offer returns.
  systemActions.updateDeviceState('d', { uptime: { value: 8 } });
  await expect.element(button).toBeVisible();
});

test('an update that could not be started is offered again, with a word', async () => {
  vi.mocked(updateDeviceFirmware).mockRejectedValue({ errorcode: 1 });
  install();
  open();
  const button = page.getByRole('button', { name: 'Update' });
  await button.click();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('The update was not started. Please try again.');
  // A failed start forgets the states it was asked with, so the button is back without any news
  // from the device.
  await expect.element(button).toBeVisible();
});

test('a deleted device takes its page along, once', async () => {
  install();
  // Replaced so that the page is not really left and each attempt to leave is counted.
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  // The last two places belong to the device itself, so '/devices' is the nearest one that still
  // makes sense after its removal.
  for (const path of ['/home', '/devices', '/device/d', '/deviceInfo/d']) NavigationHistoryCache.goTo(path);
  open();
  systemActions.removeDevice('d');
  systemActions.removeDevice('its climate control');
  await expect.poll(() => goBackTo).toHaveBeenCalled();
  // The poll ends at the first call; these 20 ms give an unwanted second one the time to show up.
  await new Promise((resume) => setTimeout(resume, 20));
  expect(goBackTo.mock.calls).toEqual([['/devices']]);
});
