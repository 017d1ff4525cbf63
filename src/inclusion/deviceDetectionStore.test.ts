/*
 * Tests the detection store against a fake central unit: the two commands that switch discovery
 * are mocks, events are fired through the action sets, and fake timers stand for the waiting. One
 * store serves the whole file, so beforeEach resets it together with the mocks, the list of heard
 * events and the cached plug-ins. The tests follow a device from find to choice to saved
 * capabilities, and a search through starts, ends, refusals and renewals whose answers may arrive
 * late.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { activateDeviceDiscovery, deactivateDeviceDiscovery } from '../data/domain/deviceOperations.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import {
  deviceDetectionActions as detection,
  errorActions,
  socketActions,
} from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { type DetectedDevice, DeviceDetectionStore } from './deviceDetectionStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/domain/deviceOperations.ts', () => ({
  activateDeviceDiscovery: vi.fn(),
  deactivateDeviceDiscovery: vi.fn(),
}));

const store = new DeviceDetectionStore();
registerStore('detectedDevices', store);
const heard: unknown[] = [];
store.subscribe(({ originator }) => heard.push(originator));

const activate = vi.mocked(activateDeviceDiscovery);
const deactivate = vi.mocked(deactivateDeviceDiscovery);
/**
 * Advances by no time, but lets the promises of the mocked commands settle and the store's
 * handlers run.
 */
const flush = () => vi.advanceTimersByTimeAsync(0);

/** A lamp of the plug-in "Lamps", unless it is of another type. */
const found = (serialNumber: string, type = 'Lamp', config = {}): DetectedDevice => ({
  data: { id: `id ${serialNumber}`, serialNumber, product: 'Maker.X', type, version: '1.0', config },
});
const serials = (list: DetectedDevice[]) => list.map(({ data }) => data.serialNumber);

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  // Needed after the reset of the mocks, as the store calls then on what the commands return.
  activate.mockResolvedValue('');
  deactivate.mockResolvedValue('');
  store.reset();
  heard.length = 0;
  // Makes the store treat results whose config has -1 under the key 'choice' as virtual.
  const plugin = { id: 'Lamps', PreDetection: { SkipListOfDevicesIfConfigNameEmpty: 'choice' } } as never;
  entityCache.devicePluginByUid.set({
    'Maker.X.Lamp.1.0': { plugin },
    'Maker.X.Strip.1.0': { plugin },
  });
});

test('a device found twice stands once, in its former place', () => {
  for (const entry of [found('1'), found('2', 'Strip'), found('3', 'Unknown'), { data: {} }, found('1')]) {
    detection.deviceDetected(entry);
  }
  // Five entries, four events: the one without a serial number is dropped before the store tells
  // anything.
  expect(heard).toHaveLength(4);
  expect(serials(store.getDevices())).toEqual(['1', '2', '3']);
  // Device 3 has no plug-in in the cache, so it is missing here, and the order is turned round.
  expect(serials(store.getValidDevices())).toEqual(['2', '1']);
  expect(serials(store.getFilteredDevices('Lamps'))).toEqual(['1', '2']);
  expect(serials(store.getFilteredDevices('Lamps', 'Maker.X.Strip.1.0'))).toEqual(['2']);
});

test('a result that its plug-in chooses itself is never listed, and serves for one device only', () => {
  const virtual = found('1', 'Lamp', { choice: -1 });
  detection.deviceDetected(virtual);
  // After a pause the unit tells it once more.
  detection.deviceDetected(virtual);
  expect(store.getDevices()).toEqual([]);
  expect(store.autoSelectDevice('Others', virtual)).toBe(false);
  // The entry passed here is ignored, since virtual results are searched by default; device 1 gets
  // chosen.
  expect(store.autoSelectDevice('Lamps', found('2'))).toBe('Maker.X.Lamp.1.0');
  expect(store.getSelectedDeviceData()).toMatchObject({ serialNumber: '1' });
  expect(store.isManualInclusion()).toBe(true);
  // Virtual results are not checked for repeats, so it stands there twice; removal by id takes
  // both.
  detection.removeDetectedDevice('id 1');
  expect(store.autoSelectDevice('Lamps')).toBe(false);
});

test('the chosen device is ready once the unit has saved it with every capability', () => {
  const lamp = found('1');
  detection.deviceDetected(lamp);
  detection.deviceSelected(lamp);
  detection.deviceNameAdded('Lamp, left');
  detection.locationSelected('hall');
  expect(store.getSelectedDeviceData()).toMatchObject({
    config: { name: 'Lamp, left' },
    location: '/location/hall',
  });
  // The store writes into a deep copy, so the found entry keeps its empty config.
  expect(lamp.data.config).toEqual({});

  detection.deviceCapabilityReady('early');
  detection.deviceConfigSaveMessageReceived('id 1', ['a', 'b']);
  detection.deviceCapabilityReady('a');
  detection.deviceReady('id 1');
  // Capability b is still open, so the ready device alone is not enough.
  expect(heard).not.toContain('deviceAndCapabilitiesReady');
  detection.deviceCapabilityReady('b');
  expect(heard.at(-1)).toBe('deviceAndCapabilitiesReady');

  // Whoever turns to another device before the end hears nothing more of this one.
  const choices = [
    () => detection.deviceSelected(found('2')),
    () => store.autoSelectDevice('Lamps', found('2'), false),
  ];
  for (const choose of choices) {
    detection.deviceSelected(lamp);
    detection.deviceConfigSaveMessageReceived('id 1', ['a']);
    detection.deviceReady('id 1');
    // deviceSelected takes a device only from the list, so the second lamp has to be found first.
    detection.deviceDetected(found('2'));
    choose();
    heard.length = 0;
    // Choosing emptied the capabilities, so this late news finds no match and nothing is told.
    detection.deviceCapabilityReady('a');
    expect([store.getSelectedDeviceData()!.id, heard]).toEqual(['id 2', []]);
  }
});

test('results survive a pause, another search and the end of the time forget them', async () => {
  detection.startDeviceDiscovery('Maker.X/1');
  detection.deviceDetected(found('1'));
  detection.endDeviceDiscovery();
  detection.startDeviceDiscovery('Maker.X/1');
  // The second start, with the same filter, stopped the timer that the end had set.
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.EXTRA_LONG_TIMEOUT);
  expect(store.getDevices()).toHaveLength(1);
  detection.startDeviceDiscovery();
  expect(store.getDevices()).toHaveLength(0);
  detection.deviceDetected(found('1'));
  // To the store false is another filter than undefined, so the find goes, though the unit is sent
  // undefined both times.
  detection.startDeviceDiscovery(false);
  expect(activate).toHaveBeenLastCalledWith(undefined);
  expect(store.getDevices()).toHaveLength(0);
  detection.deviceDetected(found('1'));
  detection.endDeviceDiscovery();
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.EXTRA_LONG_TIMEOUT);
  expect(store.getDevices()).toHaveLength(0);
});

test('a discovery ended before the unit has answered its start is switched off all the same', async () => {
  detection.startDeviceDiscovery();
  detection.endDeviceDiscovery();
  // The store has no answer to the start yet; it sends the end once that arrives.
  expect(deactivate).not.toHaveBeenCalled();
  await flush();
  expect(deactivate).toHaveBeenCalledOnce();
});

test.each([true, false])(
  'a search whose start was not answered is refused, unless it runs: %s',
  async (isRunning) => {
    activate.mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.serviceTimeout });
    detection.startDeviceDiscovery();
    // The event marks the search as running, so the failed answer counts as lost, not as a
    // refusal.
    if (isRunning) detection.deviceDiscoveryStarted();
    await flush();
    expect(heard.includes('deviceDiscoveryRefused')).toBe(!isRunning);
  },
);

test.each<[string, number, () => void]>([
  ['events were missed', 2, () => socketActions.eventsMissed()],
  ['somebody else has left his', 2, () => detection.deviceDiscoveryEnded()],
  [
    'the user has left it, too',
    1,
    () => {
      detection.endDeviceDiscovery();
      detection.deviceDiscoveryEnded();
      socketActions.eventsMissed();
    },
  ],
  [
    'it was over anyway',
    1,
    () => {
      // Moves the clock without firing timers; the store compares the time since the start with
      // this limit.
      vi.setSystemTime(Date.now() + staticConfig.generalStatic.EXTRA_LONG_TIMEOUT);
      detection.deviceDiscoveryEnded();
      socketActions.eventsMissed();
    },
  ],
])('when %s, a search has begun so often: %i', async (_, times, happen) => {
  detection.startDeviceDiscovery('Maker.X/1');
  await flush();
  happen();
  // Longer than the second the store waits after news of an end before it starts anew.
  await vi.advanceTimersByTimeAsync(2000);
  expect(activate.mock.calls).toEqual(Array(times).fill(['Maker.X/1']));
});

test('what somebody else has found is forgotten after a while, not what is being added', async () => {
  detection.deviceDetected(found('1'));
  detection.deviceSelected(found('1'));
  detection.deviceConfigSaveMessageReceived('id 1', ['a']);
  // No search of this app runs, so the find itself set the timer. It clears the lists but not the
  // selection or its capabilities.
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.EXTRA_LONG_TIMEOUT);
  expect(store.getDevices()).toEqual([]);
  detection.deviceCapabilityReady('a');
  detection.deviceReady('id 1');
  expect(heard).toContain('deviceAndCapabilitiesReady');
});

test('late news of an end does not hide that the discovery runs again', async () => {
  detection.startDeviceDiscovery();
  await flush();
  detection.endDeviceDiscovery();
  detection.startDeviceDiscovery();
  await flush();
  // The events of both commands, after their answers.
  detection.deviceDiscoveryEnded();
  detection.deviceDiscoveryStarted();
  detection.endDeviceDiscovery();
  expect(deactivate).toHaveBeenCalledTimes(2);
});

test('the next account sees neither results nor failures', () => {
  // Needed for the failure below, which the store drops while no search is wanted.
  detection.startDeviceDiscovery();
  detection.deviceDetected(found('1'));
  detection.deviceSelected(found('1'));
  errorActions.deviceDiscoveryFailure('x', 'Lamp', 'Maker');
  store.reset();
  expect([store.getDevices(), store.getDeviceDiscoveryFailureList(), store.getSelectedDevice()]).toEqual([
    [],
    [],
    undefined,
  ]);
});
