/*
 * Tests two stores with fake timers and a stubbed search plugin: one collects units found in the
 * network, the other takes over registration data and Wi-Fi networks. Answers come from a table by
 * host, and each request is recorded so that the tests can count them. The stores live for the
 * whole file and are reset after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { actions } from '../data/stores/actionSets.ts';
import { getLocalShcAvailableWifiNetworks, getLocalShcStatus } from '../data/transport/accountOperations.ts';
import { DetectedShcDevicesStore } from './detectedShcDevicesStore.ts';
import { FtuStore } from './ftuStore.ts';

vi.mock('../data/transport/accountOperations.ts', () => ({
  getLocalShcAvailableWifiNetworks: vi.fn(),
  getLocalShcStatus: vi.fn(),
}));

const search = vi.fn();
/** By host; one that is missing doesn't answer. */
let hosts: Record<string, unknown>;
let asked: string[];
const units = new DetectedShcDevicesStore();
const ftu = new FtuStore();

const unit = (serialNumber: string, more = {}) => ({
  operationStatus: 'registering',
  serialNumber,
  ...more,
});
const found = () => units.state.detectedShcDevices.map(({ serialNumber }) => serialNumber);
const answerFrom = (...addresses: unknown[]) =>
  search.mockResolvedValue(addresses.map((LOCATION) => ({ LOCATION })));
/**
 * Runs ten seconds of polling and lets pending promises settle between the timers.
 */
const nextSearch = () => vi.advanceTimersByTimeAsync(10_000);

/**
 * Null is an answer, undefined is silence: a host listed with null returns it, while one missing
 * from the table throws.
 */
async function ask(host: string) {
  asked.push(host);
  if (hosts[host] === undefined) throw new Error('Nobody there');
  return hosts[host];
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('nativePhone', { serviceDiscovery: { search } });
  vi.mocked(getLocalShcStatus).mockImplementation(ask);
  vi.mocked(getLocalShcAvailableWifiNetworks).mockImplementation(ask as never);
  [hosts, asked] = [{}, []];
});
afterEach(() => {
  units.reset();
  ftu.reset();
  vi.useRealTimers();
});

test('strangers neither get into the list nor keep a unit out of it', async () => {
  // An empty answer, a missing serial number and the status 'active' each keep a unit out, and the
  // fourth host is announced but doesn't answer. Only the fifth, 'updating' with a serial number,
  // remains.
  hosts = {
    '10.0.0.1/': null,
    '10.0.0.2/': { operationStatus: 'registering' },
    '10.0.0.3/': unit('3', { operationStatus: 'active' }),
    '10.0.0.5/': unit('5', { operationStatus: 'updating' }),
  };
  answerFrom(
    undefined,
    'nonsense',
    'http://',
    ...[1, 2, 3, 4, 5].map((last) => `http://10.0.0.${last}:49000/desc.xml`),
    'http://10.0.0.5/other.xml',
  );
  actions.detectShcDevices();
  await nextSearch();
  expect(units.state.detectedShcDevices).toEqual([
    { ...unit('5', { operationStatus: 'updating' }), hostname: '10.0.0.5/' },
  ]);
  // One search at the start and one after ten seconds, each asking once, although two locations
  // point to this host. Port and path don't make it another one.
  expect(asked.filter((host) => host === '10.0.0.5/')).toHaveLength(2);
});

test('a unit keeps its place and its last record, and only changes are told', async () => {
  hosts = { 'a/': unit('1'), 'b/': unit('2') };
  answerFrom('http://a/', 'http://b/');
  const told = vi.fn();
  units.subscribe(told);
  actions.detectShcDevices();
  await nextSearch();
  // One call per unit; the second search finds the same and tells nothing. The new PIN below adds
  // the third.
  expect(told).toHaveBeenCalledTimes(2);
  hosts['a/'] = unit('1', { registrationPin: 'N4K7P2QX' });
  await nextSearch();
  expect(told).toHaveBeenCalledTimes(3);
  expect(units.state.detectedShcDevices[0]!.registrationPin).toBe('N4K7P2QX');
  // Unit 1 no longer answers and unit 2 is no longer registering, yet both stay in the list.
  hosts = { 'b/': unit('2', { operationStatus: 'active' }) };
  await nextSearch();
  expect(found()).toEqual(['1', '2']);
});

test('what an ended search still brings is dropped, and a failed one is not the last', async () => {
  hosts = { 'a/': unit('1') };
  const reported = vi.fn();
  vi.stubGlobal('reportError', reported);
  search.mockRejectedValueOnce('no permission');
  actions.detectShcDevices();
  await vi.advanceTimersByTimeAsync(0);
  expect(reported).toHaveBeenCalledWith(new Error('Error calling Service Discovery Plugin'));

  answerFrom('http://a/');
  // The synchronous call starts the search without letting its promises settle, so polling ends
  // while the answer is still on the way.
  vi.advanceTimersByTime(10_000);
  actions.endShcPolling();
  await nextSearch();
  expect(found()).toEqual([]);
  actions.detectShcDevices();
  await nextSearch();
  expect(found()).toEqual(['1']);
});

test('the PIN of a unit is taken over once, until the user begins anew or presses its button again', () => {
  const pressed = [unit('1'), unit('2', { registrationPin: 'A' })] as never;
  expect(ftu.takeOver(pressed)).toBe(true);
  expect(ftu.state).toMatchObject({ registrationSerialNumber: '2', registrationPin: 'A' });
  // Makes a repeated takeover visible, since that would set invalidPin back to false.
  actions.setInvalidRegistrationData(true, false);
  expect(ftu.takeOver(pressed)).toBe(false);
  expect(ftu.state.invalidPin).toBe(true);
  // A list without any PIN makes the store forget the one it took over, so the same PIN counts as
  // new.
  const waitUntilUntold = () => void ftu.takeOver([unit('1'), unit('2')] as never);
  for (const begin of [() => actions.selectShc('Quorel'), actions.resetRegistrationData, waitUntilUntold]) {
    begin();
    expect(ftu.takeOver(pressed)).toBe(true);
    expect(ftu.state.invalidPin).toBe(false);
  }
});

test('the unit’s own hotspot is asked for its networks until it answers', async () => {
  actions.startWifiNetworksPolling();
  await nextSearch();
  expect(ftu.state.detectedWifiNetworks).toEqual([]);
  hosts = { '192.168.4.1/': [{ ssid: 'Lind' }] };
  await nextSearch();
  expect(ftu.state.detectedWifiNetworks).toEqual([{ ssid: 'Lind' }]);
  // After an answer the number of requests must stand still, which shows that the polling has
  // ended.
  const { length } = asked;
  await nextSearch();
  expect(asked).toHaveLength(length);
});
