/*
 * Sends events through `processMessage` and checks which store actions they raise, with which
 * arguments and in what order. The real registration runs once, then recorders listen to five
 * action sets and push name and arguments to the shared `raised`. Before each test that list is
 * emptied and the mocks, the cached slot and the cached central unit are put back, so a test may
 * change them freely. Storage, device arrival and removal, message processing and catching up are
 * mocked, so the tests see that they are called, not what they do.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { processMessage } from '../data/events/eventSequencer.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { type ActionSet, handlerName, listenTo } from '../data/stores/actionSet.ts';
import {
  actions,
  deviceDetectionActions,
  errorActions,
  socketActions,
  systemActions,
} from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { getHomeState, getMemberState } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { fetchProduct } from '../data/transport/homeOperations.ts';
import { addOrUpdateDevice } from '../devices/deviceArrival.ts';
import { removeDeviceFromCacheAndCategoryOptions } from '../devices/deviceRemoval.ts';
import { log } from '../log/log.ts';
import { processMessageAndUpdateStores } from '../messages/messageProcessing.ts';
import type { Device } from '../records/records.ts';
import { readPluginIndex } from './catchUp.ts';
import { tryRemoveScenarios } from './deviceDeletionCleanup.ts';
import { eventHandlerRegistration } from './eventHandlerRegistration.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../devices/deviceRemoval.ts');
vi.mock('../messages/messageProcessing.ts');
vi.mock('./deviceDeletionCleanup.ts');
vi.mock('../devices/deviceArrival.ts');
vi.mock('./catchUp.ts');
// With `spy` the modules keep their real code and just record calls, so `beforeEach` has to give
// an answer to the functions that would otherwise send a request.
vi.mock('../data/transport/accountOperations.ts', { spy: true });
vi.mock('../data/transport/homeOperations.ts', { spy: true });

/** Everything that the events raised, in order. */
let raised: unknown[][];
const application = { state: { initialized: true } };
/**
 * A function rather than a constant, so that a test can change the session between a request and
 * its answer.
 */
const session = vi.fn(() => 1);

beforeAll(() => {
  eventHandlerRegistration();
  registerStore('application', application as never);
  const sets: ActionSet[] = [actions, deviceDetectionActions, errorActions, socketActions, systemActions];
  for (const set of sets) {
    // Gives a pair of listener name and function, which `Object.fromEntries` turns into a listener
    // object. The function looks `raised` up when it is called, so it still writes to the right
    // list after `beforeEach` has assigned a new one.
    const record = (name: string) => [
      handlerName(name),
      (...args: unknown[]) => raised.push([name, ...args]),
    ];
    listenTo(Object.fromEntries(Object.keys(set).map(record)), set);
  }
});

beforeEach(() => {
  raised = [];
  application.state.initialized = true;
  // The reset comes first, because one test leaves the session at 2.
  session.mockReset().mockReturnValue(1);
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('a');
  vi.spyOn(Credentials, 'session', 'get').mockImplementation(session);
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.mocked(tryRemoveScenarios).mockReset().mockResolvedValue(undefined);
  vi.mocked(removeDeviceFromCacheAndCategoryOptions).mockReset();
  vi.mocked(readPluginIndex).mockReset();
  vi.mocked(getMemberState)
    .mockReset()
    .mockResolvedValue({ present: { value: true } });
  vi.mocked(getHomeState)
    .mockReset()
    .mockResolvedValue({ mode: { value: 'home' } });
  vi.mocked(fetchProduct)
    .mockReset()
    .mockResolvedValue([{ type: 'P', version: '1' }]);
  // The key is the account name mocked above. Its `config` of 1 is the version that configuration
  // changes are compared with, so a change with version 2 counts as new.
  entityCache.slots.set({ a: { config: 1, serial: '1', seen: '' } });
  void entityCache.devices.set({
    shc: { id: 'shc', serialNumber: '42', type: 'SHC', product: '', version: '', config: {} },
  });
});

const timestamp = '2026-01-01T10:00:00Z';
/**
 * What the handler makes of the property `on: true` and the event's timestamp. Capabilities and
 * devices get this form, products the bare properties.
 */
const on = { on: { value: true, lastChanged: timestamp } };

// The member and home rows expect the mocked answers, not the event's properties, since such an
// event merely causes a new read. '/constructor/x' names something that every plain object
// inherits, and must not be taken for a handler.
test.each([
  ['/capability/c1', [['capabilityStateChanged', 'c1', on]]],
  ['/device/d1', [['updateDeviceState', 'd1', on]]],
  ['/product/p1', [['updateProductState', 'p1', { on: true }]]],
  ['/homes/member/m1', [['updateMemberState', 'm1', { present: { value: true } }]]],
  ['/home/member/m1', [['updateMemberState', 'm1', { present: { value: true } }]]],
  ['/home/state', [['updateHomeState', { mode: { value: 'home' } }]]],
  ['/constructor/x', []],
  [undefined, []],
])('a state change of %s reaches its store', async (source, expected) => {
  processMessage({ type: 'StateChanged', source, timestamp, properties: { on: true } });
  // Lets the promises that are already resolved run on, so that the mocked answers have reached
  // the stores before the check.
  await Promise.resolve().then(() => {});
  expect(raised).toEqual(expected);
});

test('an answer that comes after the user changed is dropped', async () => {
  processMessage({ type: 'StateChanged', source: '/home/member/m1' });
  // The request has gone out under session 1 and its answer is still waiting as a promise, so it
  // arrives under session 2.
  session.mockReturnValue(2);
  await Promise.resolve().then(() => {});
  expect(raised).toEqual([]);
});

// Fields missing from a discovery failure arrive as empty strings, an unknown reason to disconnect
// raises nothing, and an event without a type counts as a heartbeat.
test.each([
  ['DeviceDiscoveryStatusChanged', { active: true }, [['deviceDiscoveryStarted']]],
  ['DeviceDiscoveryStatusChanged', { active: false }, [['deviceDiscoveryEnded']]],
  ['DeviceDiscoveryFailure', { type: 'T' }, [['deviceDiscoveryFailure', '', 'T', '']]],
  ['Disconnect', { reason: 'DeviceReboot' }, [['shcDisconnected']]],
  ['Disconnect', { reason: 'Whim' }, []],
  ['UserDataDeleted', undefined, [['refreshUserStorage']]],
  [undefined, undefined, [['heartbeat']]],
])('%s with %o', (type, properties, expected) => {
  processMessage({ type, properties });
  expect(raised).toEqual(expected);
});

test('a message event marks, deletes, or fetches the product it is about', async () => {
  const send = (type: string, data: object) => processMessage({ type, data });
  send('MessageUpdated', { id: 'm', read: true });
  send('MessageStateChanged', { id: 'm', read: false });
  send('MessageUpdated', {});
  send('MessageDeleted', { id: 'm' });
  // `splice(0)` hands over the recorded actions and empties the list, so the check further down
  // sees just what the new messages raise. The update without an id has left no trace.
  expect(raised.splice(0)).toEqual([
    ['markMessageAsRead', 'm'],
    ['markMessageAsUnread', 'm'],
    ['deleteMessage', 'm'],
  ]);
  // The type may be a link or a plain name; the last segment counts. The second message names no
  // product, so there is one fetch for two messages, yet both are processed.
  send('NewMessageReceived', { type: '/message/AppAddedToShc', properties: { product: '/product/P' } });
  send('MessageCreated', { type: 'AppUpdatedOnShc' });
  await Promise.resolve().then(() => {});
  expect(raised).toEqual([['changeProduct', { type: 'P', version: '1' }]]);
  expect(fetchProduct).toHaveBeenCalledExactlyOnceWith('P');
  expect(processMessageAndUpdateStores).toHaveBeenCalledTimes(2);
});

const configuration = (data: object) => processMessage({ type: 'ConfigurationChanged', data });

// The change that comes too early must leave the stored version at 1, or the same change would be
// skipped as known once the app is initialised. Version '2' is then applied and stored as the
// number 2, and its repetition raises nothing.
test('a configuration change is applied once, and only in an initialised app', () => {
  application.state.initialized = false;
  const change = { configVersion: '2', locations: [{ id: 'l', config: {} }] };
  configuration(change);
  expect([raised, entityCache.slots.get()!.a!.config]).toEqual([[], 1]);
  application.state.initialized = true;
  configuration(change);
  configuration(change);
  expect(raised).toEqual([['changeLocation', change.locations[0]]]);
  expect(entityCache.slots.get()!.a!.config).toBe(2);
  // Without a version there is nothing to compare: the change is applied and the stored version
  // stays at 2.
  configuration({ home: { id: 'h', config: {} }, homeMembers: [{ id: 'm', config: {} }] });
  expect(raised.slice(1)).toEqual([
    ['setHome', { id: 'h', config: {} }],
    ['changeMember', { id: 'm', config: {} }],
  ]);
  expect(entityCache.slots.get()!.a!.config).toBe(2);
});

test('a new device is announced to the inclusion before it is stored', () => {
  const device = { id: 'new', capabilities: ['/capability/a', '/capability/b'], config: {} };
  // The mock writes to the same list as the recorders, which makes the order of announcing and
  // storing visible. The device 'shc' is in the cache already, so it is stored without being
  // announced.
  vi.mocked(addOrUpdateDevice).mockImplementation(({ id }) => void raised.push(['stored', id]));
  configuration({ configVersion: 2, devices: [device, { id: 'shc', config: {} }] });
  expect(raised).toEqual([
    ['deviceConfigSaveMessageReceived', 'new', ['a', 'b']],
    ['deviceReady', 'new'],
    ['removeDetectedDevice', 'new'],
    ['stored', 'new'],
    ['stored', 'shc'],
  ]);
});

test('plug-ins are looked for once, for a new device that none of those here serves', () => {
  // `old` has the id of the cached central unit and so is not new; `bell` is new, but a plug-in is
  // entered for it.
  const [lamp, bell, old] = ['lamp', 'bell', 'shc'].map((id) => ({ id, type: id, config: {} }) as Device);
  entityCache.devicePluginByUid.set({ [getDeviceUid(bell!)]: { plugin: {}, supportedDevice: {} } as never });
  configuration({ devices: [bell, old] });
  expect(readPluginIndex).not.toHaveBeenCalled();
  // Two new lamps in one change lead to a single look. Afterwards the lamp is put in the cache, so
  // the next change brings nothing new.
  configuration({ devices: [lamp, { ...lamp, id: 'second lamp' }] });
  void entityCache.devices.set({ lamp: lamp! });
  configuration({ devices: [lamp] });
  // They are on their way.
  noteUnread('bundles', true);
  configuration({ devices: [{ ...lamp, id: 'third lamp' }] });
  // Taken back, because this note would otherwise last into the tests that follow.
  noteUnread('bundles', false);
  expect(readPluginIndex).toHaveBeenCalledOnce();
});

// The actions come grouped by kind, not in the order of the links. Capabilities and members go as
// lists of ids, locations and interactions one by one.
test('deleted entities go, each of several, also a device whose rules another phone has deleted', async () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  vi.mocked(tryRemoveScenarios).mockRejectedValue({ errorcode: 1 });
  const deleted = [
    'constructor/x',
    'location/l1',
    'location/l2',
    'interaction/i',
    'device/d1',
    'device/d2',
    'member/m',
    'capability/c',
  ];
  configuration({ configVersion: 2, deleted: deleted.map((link) => `/${link}`) });
  expect(raised).toEqual([
    ['removeCapabilities', ['c']],
    ['removeInteraction', 'i'],
    ['removeLocation', 'l1'],
    ['removeLocation', 'l2'],
    ['removeMembers', ['m']],
  ]);
  // Devices are removed after the attempt to delete their rules has settled, hence the polling.
  // The attempt fails here: the error is logged and both devices go all the same.
  await expect.poll(() => removeDeviceFromCacheAndCategoryOptions).toHaveBeenCalledWith(['d1', 'd2']);
  expect(error).toHaveBeenCalledWith('tryRemoveScenarios error', { errorcode: 1 });
});

test('a device that one change removes and brings anew stays', async () => {
  const lamp = { id: 'lamp', config: {} } as Device;
  void entityCache.devices.set({ lamp, old: { ...lamp, id: 'old' } });
  // The automatic mock would store nothing, so this one puts the device in the cache itself. Of
  // the two deleted ids, 'old' alone may then reach the removal.
  vi.mocked(addOrUpdateDevice).mockImplementation((device) =>
    entityCache.devices.define(device.id, { ...device }),
  );
  configuration({ deleted: ['/device/lamp', '/device/old'], devices: [lamp] });
  await expect.poll(() => vi.mocked(removeDeviceFromCacheAndCategoryOptions).mock.calls).toEqual([[['old']]]);
});

// The cached unit has serial number '42', so the loss reported for 'other' raises nothing.
// Connecting raises two actions, the second of which has the unit checked.
test('only the own central unit connects and disconnects the app', () => {
  const send = (serialNumber: string, isConnected: boolean) =>
    processMessage({ type: 'ControllerConnectivityChanged', properties: { serialNumber, isConnected } });
  send('42', true);
  send('42', false);
  send('other', false);
  expect(raised).toEqual([['shcConnected'], ['checkShc'], ['shcDisconnected']]);
});
