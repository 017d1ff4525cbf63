/*
 * Tests the hotspot client, together with the Wi-Fi scanner and writer, against a fake phone. The
 * fake notes each recorded request as a line of text in calls, while listeners on the Bluetooth
 * actions note what is raised. Entries in failures make chosen requests fail, and the captured
 * callbacks found and tell let a test play the part of the radio. The client is a single shared
 * object, so each test ends by disconnecting it. Fake timers control the pause before a network is
 * written.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { deInitialize } from '../../data/domain/deInitialisation.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { ScanResult } from '../../phone/phone.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { BluetoothWifiScanner, prepareResultForStore } from './bluetoothWifiScanner.ts';
import { BluetoothWifiWriter } from './bluetoothWifiWriter.ts';
import { wifiListActions } from './wifiActions.ts';

/**
 * SUBSCRIBE_STATUS is taken out because it is a group of values; the tests use the others as the
 * characteristic names that appear in calls.
 */
const { SUBSCRIBE_STATUS, ...BLUETOOTH } = staticConfig.generalStatic.BLUETOOTH;
const serialNumber = '12345678901234567890';
/**
 * The name has 24 characters, four for the beginning with its blank and twenty for the serial
 * number, which is the length the client insists on.
 */
const hotspot = { address: 'a', name: `SHC ${serialNumber}`, serialNumber };

/** What the phone was asked for, in order. */
let calls: string[];
let raised: string[];
/**
 * Set when the fake scan starts; calling it delivers a scan result to the client. In the same way,
 * tell is set by a subscription and delivers an answer of the unit.
 */
let found: (result: ScanResult) => void;
let tell: (answer: { value?: string }) => void;
/** Calls that fail, by the beginning of their note. */
let failures: Record<string, string>;

const operation =
  (name: string, answer?: (...values: any[]) => unknown) =>
  async (first: any, ...others: any[]) => {
    // Characters 4 to 7 of the full identifier are enough to tell the characteristics apart, and
    // they match the short constants used in the expectations.
    const characteristic = first?.characteristic?.slice(4, 8);
    const value = first?.value && ` ${JSON.stringify(atob(first.value))}`;
    // Some requests take an object with an address, others the address itself. A callback as first
    // argument is filtered out, so a scan is noted simply as "scan".
    const call = [name, first?.address ?? first, characteristic].filter((part) => typeof part === 'string');
    calls.push(call.join(' ') + (value ?? ''));
    // The request is noted before it may fail, so refused requests appear in calls as well. The
    // match is by beginning: "write a" hits every write to unit a, while "connect a" does not
    // touch "reconnect a".
    const failure = Object.keys(failures).find((start) => calls.at(-1)!.startsWith(start));
    if (failure) throw { error: failures[failure], message: 'made to fail' };
    return answer?.(first, ...others);
  };

const bluetooth = {
  // These plain functions leave no trace in calls. By their answers, the client has to open a
  // connection but may skip the discovery of services.
  isInitialized: async () => true,
  isScanning: async () => false,
  startScan: operation('scan', (callback) => void (found = callback)),
  stopScan: operation('stop'),
  isConnected: async () => false,
  isDiscovered: async () => true,
  connect: operation('connect', (address) => ({ address })),
  reconnect: operation('reconnect', (address) => ({ address })),
  write: operation('write'),
  subscribe: operation('subscribe', (_place, changed) => void (tell = changed)),
  unsubscribe: operation('unsubscribe'),
  disconnect: operation('disconnect'),
  close: operation('close'),
  read: operation('read', ({ characteristic }) => ({ characteristic, value: '' })),
  readDescriptor: operation('fact', () => ({ value: '' })),
};

/**
 * A hotspot is noted by its serial number and another value as it is; without a value the name
 * stands alone, as in "reset".
 */
const note = (name: string) => (value?: any) =>
  void raised.push([name, value?.serialNumber ?? value].filter((part) => part !== undefined).join(' '));
listenTo(
  {
    onAddDetectedShcDevice: note('found'),
    onRequestError: note('error'),
    onReset: note('reset'),
    onConnectedStatus: note('status'),
  },
  btActions,
);

const goInto = vi.fn();
/**
 * Advancing by nothing lets pending promises run on without letting the pause of a network pass.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * Clears both lists once the connection stands, so that a test sees only what comes after it.
 */
async function connect(to = hotspot): Promise<void> {
  BluetoothHotspotClient.selectShcHotspot(to);
  await BluetoothHotspotClient.isConnected();
  calls = [];
  raised = [];
}

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation(goInto);
  vi.stubGlobal('nativePhone', { device: { name: 'Phone', platform: 'iOS' }, bluetooth });
  [calls, raised, failures] = [[], [], {}];
  goInto.mockReset();
});
afterEach(async () => {
  // Cleared first, so that the disconnection below does not run into failures meant for the test.
  failures = {};
  await BluetoothHotspotClient.disconnect();
  vi.useRealTimers();
});

/**
 * The name comes in the advertisement here, with the device name left null; the raw case in the
 * first test covers the other way.
 */
const advertise = (name: string, address = name) =>
  found({ address, name: null, advertisement: { localName: name } });

test('the first unit ends the search, what only looks like one does not', async () => {
  await BluetoothHotspotClient.initialize();
  // One character too few here and one too many in the next line: 23 and 25 instead of 24.
  advertise(hotspot.name.slice(1));
  advertise(`${hotspot.name}0`);
  found({ address: 'raw', name: hotspot.name, advertisement: 'AgEG' });
  // Arrives while the client is still stopping the scan for the unit before it, and must not be
  // raised as a second find.
  advertise(`SHC ${'2'.repeat(20)}`);
  await settle();
  expect(calls).toEqual(['scan', 'stop']);
  expect(raised).toEqual([`found ${serialNumber}`]);
});

test('to choose from, all units are listed; an account with a unit sees that one alone', async () => {
  await BluetoothHotspotClient.startScanning(true);
  advertise(hotspot.name);
  advertise(`SHC ${'2'.repeat(20)}`);
  expect(raised).toHaveLength(2);
  // The same scan goes on; the serial number of the account is read with each result, so the
  // filter takes effect at once.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('2'.repeat(20));
  advertise(hotspot.name);
  advertise(`SHC ${'2'.repeat(20)}`);
  expect(raised.slice(2)).toEqual([`found ${'2'.repeat(20)}`]);
});

test.each([
  // Its name may end with a blank.
  ['with a password', ['Lind ', ' secret ', 'wpa2'], ['Lind ', 'secret', 'wpa2']],
  ['without one', ['Lind', '', 'wpa2'], ['Lind']],
])('a network %s is written in order, after a pause', async (_case, network, values) => {
  await connect();
  // Nobody would hear whether the unit gets there.
  failures = { subscribe: 'subscribe' };
  await BluetoothHotspotClient.subscribe();
  failures = {};
  const [ssid, password, method] = network as [string, string, string];
  const sent = BluetoothHotspotClient.connectToWifiNetwork(ssid, password, method);
  // One millisecond short of the pause: up to here only the first CONNECT value and the
  // subscriptions may have gone out.
  await vi.advanceTimersByTimeAsync(999);
  const subscription = `subscribe a ${BLUETOOTH.CONNECTION_STATUS}`;
  // The first entry is the subscription that was made to fail, the last one its renewal by
  // connectToWifiNetwork.
  expect(calls).toEqual([subscription, `write a ${BLUETOOTH.CONNECT} "\\u0000"`, subscription]);
  await vi.advanceTimersByTimeAsync(1);
  await sent;
  const places = [BLUETOOTH.SSID, BLUETOOTH.PASSWORD, BLUETOOTH.SECURITY];
  // Skips the three requests checked above. The blank at the end of the network's name survives
  // while the password is trimmed, and an empty password leaves out the security method too.
  expect(calls.slice(3)).toEqual([
    ...values.map((value, index) => `write a ${places[index]} "${value}"`),
    `write a ${BLUETOOTH.CONNECT} "\\u0001"`,
  ]);
});

test('a password reaches neither the unit that is chosen meanwhile, nor one that has refused the network, nor the log', async () => {
  await connect();
  const sent = BluetoothHotspotClient.connectToWifiNetwork('Lind', 'secret');
  await settle();
  // The other unit is chosen during the pause, before the name of the network has been written.
  await connect({ ...hotspot, address: 'b' });
  await vi.advanceTimersByTimeAsync(1000);
  await sent;
  expect(calls.join()).not.toContain(BLUETOOTH.SSID);

  for (const refused of [BLUETOOTH.SSID, BLUETOOTH.PASSWORD]) {
    failures = { [`write b ${refused}`]: 'write' };
    void BluetoothHotspotClient.connectToWifiNetwork('Lind', 'secret');
    await vi.advanceTimersByTimeAsync(1000);
    // The refused write is the last request, so neither the following values nor the final CONNECT
    // went out.
    expect(calls.at(-1)).toContain(`write b ${refused}`);
  }
  // Finding the failure text first shows that something was logged; otherwise the missing password
  // would prove nothing.
  const logged = JSON.stringify([vi.mocked(log.warn).mock.calls, vi.mocked(log.info).mock.calls]);
  expect(logged).toContain('made to fail');
  expect(logged).not.toMatch(/secret|c2VjcmV0/);
});

test('the next account goes on neither with the connection to a unit nor with its number', async () => {
  await connect();
  // Runs the clean-ups, among them the one by which the client forgets its unit.
  deInitialize();
  await settle();
  expect(calls.at(-1)).toBe('close a');
  expect(BluetoothHotspotClient.getConnectionAddress()).toBeUndefined();
  expect(BluetoothHotspotClient.getShcSerialNumber()).toBe('');

  // Nor when it is still under way.
  BluetoothHotspotClient.selectShcHotspot(hotspot);
  // Comes while the connection is still being made; the attempt then ends with false instead of
  // reporting success.
  deInitialize();
  expect(await BluetoothHotspotClient.isConnected()).toBe(false);
});

test('a unit that has gone already ends the set-up without a complaint', async () => {
  await connect();
  await BluetoothHotspotClient.subscribe();
  // Every request of the farewell but the last fails, and with kinds that would open a help page
  // if the connection had not ended.
  failures = { unsubscribe: 'service', write: 'enable', disconnect: 'service', read: 'service' };
  // Started before the disconnection and awaited after it, so its failing reads hit a connection
  // that has already ended.
  const list = BluetoothWifiScanner.getWifiNetworks('1');
  await BluetoothHotspotClient.disconnect();
  await list;
  expect(goInto).not.toHaveBeenCalled();
  expect(calls.slice(-3)).toEqual([
    `write a ${BLUETOOTH.BLUETOOTH_DISCONNECT} "Phone"`,
    'disconnect a',
    'close a',
  ]);
  expect(raised).toEqual(['reset']);
  expect(BluetoothHotspotClient.getConnectionAddress()).toBeUndefined();
  expect(BluetoothHotspotClient.getShcSerialNumber()).toBe(serialNumber);
  // With the connection gone this must not send a request, so the last entry stays the same.
  await BluetoothHotspotClient.unsubscribe();
  expect(calls.at(-1)).toBe('close a');
});

test('the next page hears the status, although the page before is still ending its subscription', async () => {
  await connect();
  await BluetoothHotspotClient.subscribe();
  // Deliberately not awaited: the new subscription has to come after the end of the old one,
  // whatever the caller does.
  void BluetoothHotspotClient.unsubscribe();
  await BluetoothHotspotClient.subscribe();
  expect(calls.map((call) => call.split(' ')[0])).toEqual(['subscribe', 'unsubscribe', 'subscribe']);
  // These three answers raise a single status between them: one has no value, one has a single
  // byte, and one has two. The status is the second byte, as the success below shows.
  for (const value of [undefined, btoa('\0'), btoa('\0\0')]) tell({ value });
  expect(raised).toEqual(['status 0']);
  tell({ value: btoa(`\0${String.fromCharCode(SUBSCRIBE_STATUS.SUCCESS)}`) });
  expect(raised.at(-1)).toBe(`status ${SUBSCRIBE_STATUS.SUCCESS}`);
});

test('another unit is spoken to with a subscription of its own', async () => {
  await connect();
  await BluetoothWifiWriter.subscribe();
  await connect({ ...hotspot, address: 'b' });
  await settle();
  // Ending the subscription of the former unit must not raise a status while the new unit is in
  // use.
  expect(raised).toEqual([]);
  await BluetoothHotspotClient.subscribe();
  expect(calls.filter((call) => call.startsWith('subscribe'))).toEqual([
    `subscribe b ${BLUETOOTH.CONNECTION_STATUS}`,
  ]);
});

// Only the kind "connect" is worth a second attempt through reconnect. Each failed case raises one
// error, however many requests it took.
test.each([
  ['refused at first', { 'connect a': 'connect' }, true, []],
  ['refused twice', { 'connect a': 'connect', reconnect: 'connect' }, false, ['error']],
  ['impossible', { 'connect a': 'timeout' }, false, ['error']],
])('a connection that is %s', async (_case, faults, isConnected, errors) => {
  failures = faults;
  BluetoothHotspotClient.selectShcHotspot(hotspot);
  expect(await BluetoothHotspotClient.isConnected()).toBe(isConnected);
  expect(raised).toEqual(errors);
});

test('a failure while it matters opens the page that helps', async () => {
  failures = { 'write a': 'enable' };
  BluetoothHotspotClient.selectShcHotspot(hotspot);
  // Settling replaces waiting for isConnected, because the promise of this attempt stays pending
  // after the failed write.
  await settle();
  expect(goInto).toHaveBeenLastCalledWith('/firstTimeUse/bluetoothInstructions');
  // A phone may give a lost connection any name.
  failures = { 'write a': 'write', read: 'read' };
  await BluetoothWifiScanner.getWifiNetworks('1');
  expect(goInto).toHaveBeenLastCalledWith('/firstTimeUse/shcScanTimeout');
});

test('a unit that never heard of the phone is connected anew at the next try', async () => {
  failures = { 'write a': 'write' };
  BluetoothHotspotClient.selectShcHotspot(hotspot);
  await settle();
  // Even a phone that reports the link as open does not help: the failed connection is closed and
  // a new scan begins.
  vi.spyOn(bluetooth, 'isConnected').mockResolvedValueOnce(true);
  [calls, failures] = [[], {}];
  goInto.mockReset();
  await BluetoothHotspotClient.initialize();
  expect(calls).toEqual(['disconnect a', 'close a', 'scan']);
  expect(goInto).not.toHaveBeenCalled();
});

// Kind 2 yields text, without trailing zero bytes and empty for a byte that is not valid UTF-8 by
// itself. Kind 4 yields a number, or NaN when no bytes came.
test.each([
  ['2', 'Lind\0\0', 'Lind'],
  ['2', '\xfc', ''],
  ['4', '\x18', 0],
  ['4', '\x82', 5],
  ['4', '\x01\x00', 10],
  ['4', '', NaN],
])('fact %s of a network, told as %j', (kind, bytes, value) => {
  const add = vi.fn();
  listenTo({ onAddWifiToList: add }, wifiListActions);
  prepareResultForStore({ characteristic: 'x', value: btoa(bytes) }, 101, kind, 'scan');
  expect(add).toHaveBeenCalledWith('scan', 101, kind, value);
});
