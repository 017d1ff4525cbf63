/*
 * Drives the sending of changed capability configs against a mocked home: the order of the
 * requests, the wait for each confirming event, the retry, and what is read again or put back
 * after a failure. The last test covers the neighbouring look-ups. The cache is real and filled
 * anew before each test, so results can depend on its order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Capability, CapabilityConfig } from '../../records/records.ts';
import { CapabilitiesStore } from '../homeStores/capabilitiesStore.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getAllCapabilities, fetchCapability, putCapability } from '../transport/homeOperations.ts';
import { getConfigByName } from './capabilityConfigLookups.ts';
import { filterCapabilityByDeviceUnderlyingIds, loadCapabilitiesConfig } from './capabilityHelpers.ts';
import { getCapabilityIdFromLinkDTO } from './capabilityReportLookups.ts';
import { setCapabilityConfig, updateCapabilityConfigsOnServer } from './capabilityUpdates.ts';
import { waitForCapabilityUpdated } from './eventWaiters.ts';

// Vitest hoists these calls above the imports, so the modules under test get the mocks, too.
vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts');
vi.mock('./eventWaiters.ts');

const config = (capabilityId: string, settings: CapabilityConfig['config'] = {}): CapabilityConfig => ({
  id: 'device',
  capabilityId,
  device: '/device/device',
  type: 'Switch',
  config: settings,
});

beforeEach(() => {
  // This also drops answers queued by an earlier test, so the defaults have to be set after it.
  vi.resetAllMocks();
  vi.mocked(waitForCapabilityUpdated).mockImplementation((id) => Promise.resolve(`event ${id}`) as any);
  // Without a device this becomes no config at all, so reading again leaves the cache as it is
  // unless a test says otherwise.
  vi.mocked(fetchCapability).mockResolvedValue({ id: '', type: '', config: {} });
  vi.mocked(putCapability).mockResolvedValue('');
  // This order, not that of the ids handed in, is the one in which the tests expect the requests.
  void entityCache.capabilityConfigs.set([config('1'), config('2'), config('3')]);
});

const sent = () => vi.mocked(putCapability).mock.calls.map(([{ id }]) => id);
const readAgain = () => vi.mocked(fetchCapability).mock.calls.map(([id]) => id);

test('capabilities are sent in cache order, each after the event of the one before', async () => {
  let confirm!: (event: any) => void;
  // Only the first wait is held open; the promise's executor runs at once, so `confirm` is set
  // before anything is sent.
  vi.mocked(waitForCapabilityUpdated).mockReturnValueOnce(new Promise((resolve) => (confirm = resolve)));
  const result = updateCapabilityConfigsOnServer(['3', '1']);
  await expect.poll(() => putCapability).toHaveBeenCalledOnce();
  // A turn of the timer queue lets all pending promise steps run: a second request sent before the
  // event would show up here.
  await new Promise((resolve) => setTimeout(resolve));
  expect(sent()).toEqual(['1']);
  confirm('event 1');
  expect(await result).toEqual(['event 1', 'event 3']);
  expect(sent()).toEqual(['1', '3']);
  await expect(updateCapabilityConfigsOnServer(['unknown'])).rejects.toThrow(
    'No capabilities found to update.',
  );
});

test('after a successful retry the rest is sent too', async () => {
  const retry = vi.fn().mockResolvedValue('');
  // Only the first request fails; the retry stands in for it, so capability 1 is still confirmed
  // by its event and nothing needs reading again.
  vi.mocked(putCapability).mockRejectedValueOnce({ errorcode: 7, retry });
  expect(await updateCapabilityConfigsOnServer(['1', '2'])).toEqual(['event 1', 'event 2']);
  expect(retry).toHaveBeenCalledExactlyOnceWith(7);
  expect(readAgain()).toEqual([]);
});

test('at a final failure the rest is not sent, and what was not confirmed is read again', async () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  const timeout = { errorcode: staticConfig.errorCodes.missingArgument };
  // Both requests succeed, but the event for 2 fails to come.
  vi.mocked(waitForCapabilityUpdated)
    .mockResolvedValueOnce('event 1' as never)
    .mockRejectedValueOnce(timeout);
  // With this error code the call still resolves, with the events that came before the failure.
  expect(await updateCapabilityConfigsOnServer(['1', '2', '3'])).toEqual(['event 1']);
  // 1 is confirmed and left alone; 2 was sent without confirmation and 3 was never sent, so both
  // are read again.
  expect([sent(), readAgain()]).toEqual([
    ['1', '2'],
    ['2', '3'],
  ]);
  expect(error.mock.calls[0]![0]).toBe('Error: Unable to update capability: 2');
});

test('a retry that fails fails the whole', async () => {
  const failure = { errorcode: 8 };
  // The caller must get the retry's own failure, code 8, not the first one with code 7.
  vi.mocked(putCapability).mockRejectedValueOnce({ errorcode: 7, retry: () => Promise.reject(failure) });
  await expect(updateCapabilityConfigsOnServer(['1', '2'])).rejects.toBe(failure);
  // 2 is read again although it was never sent.
  expect(readAgain()).toEqual(['1', '2']);
});

test('a setting is changed where a capability has it, and put back when the home doesn’t take it', async () => {
  // Made for its effect alone; the instance itself isn't used.
  new CapabilitiesStore();
  // The ids are the positions 0 to 2: a limit of zero, one of null, and none.
  const configs = [{ limit: 0 }, { limit: null }, {}].map((settings, index) =>
    config(String(index), settings),
  );
  void entityCache.capabilityConfigs.set(configs);
  const settings = () => entityCache.capabilityConfigs.map((each) => each.config);
  // Zero counts as a setting that is there, null doesn't, so only capability 0 is changed and
  // returned.
  expect(setCapabilityConfig(configs, { name: 'limit', value: 5 })).toEqual(['0']);
  expect(settings()).toEqual([{ limit: 5 }, { limit: null }, {}]);

  const failure = { errorcode: staticConfig.errorCodes.accessNotAllowed };
  vi.mocked(putCapability).mockRejectedValueOnce(failure);
  // Reading again fails as well, so the old limit of 0 cannot come from the home: it has to be
  // what the app knew before the change.
  vi.mocked(fetchCapability).mockRejectedValue(failure);
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  await expect(updateCapabilityConfigsOnServer(['0'])).rejects.toBe(failure);
  expect(settings()[0]).toEqual({ limit: 0 });
});

test('look-ups', async () => {
  const capability: Capability = { id: '9', type: 'T', device: '/device/d', config: {} };
  // The second capability has no device and must be left out.
  vi.mocked(getAllCapabilities).mockResolvedValue([capability, { ...capability, device: undefined }]);
  expect(await loadCapabilitiesConfig()).toEqual([
    { id: 'd', capabilityId: '9', device: '/device/d', type: 'T', config: {} },
  ]);

  void entityCache.capabilityConfigs.set([config('1', { limit: 0 }), config('2', { limit: 5 })]);
  // The look-up takes the first value that is true in a test, so the limit of 0 is passed over for
  // the 5 of capability 2.
  expect(getConfigByName('device', 'limit')).toEqual({ config: { limit: 5 }, capabilityId: '2' });
  expect(getConfigByName('device', 'other')).toBeUndefined();

  const both = [config('plain'), undefined, config('compound', { underlyingCapabilityIds: 'x' })];
  const device = (underlyingDeviceIds?: string) =>
    ({ id: 'd', config: { underlyingDeviceIds } }) as Parameters<
      typeof filterCapabilityByDeviceUnderlyingIds
    >[1];
  // No underlying ids and an empty string both make a plain device; only `a` makes a compound one.
  const devices = [device(), device(''), device('a')];
  const kept = devices.map((each) => filterCapabilityByDeviceUnderlyingIds(both, each));
  expect(kept).toEqual([[both[0]], [both[0]], [both[2]]]);

  expect(['/capability/1', '/device/1', '', undefined].map(getCapabilityIdFromLinkDTO)).toEqual([
    '1',
    false,
    '',
    undefined,
  ]);
});
