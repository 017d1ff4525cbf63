/*
 * Plays through what happens between the posting of a new device and the page that follows. The
 * requests to the unit and the waiting for its events are replaced by promises that each test
 * settles by hand, so answers, events and pauses can come in a chosen order. The stores are real
 * and are fed through their actions. Navigation is only recorded, and the tests judge by the
 * recorded paths, the dialogs and the calls of inclusionFailed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { waitForDeviceState, waitForDeviceUpdated } from '../data/domain/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import {
  deviceDetectionActions as detection,
  pluginActions,
  systemActions,
} from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import {
  fetchDevice,
  postDevice,
  postDeviceDiscoveryAction,
  putDevice,
} from '../data/transport/homeOperations.ts';
import { clearDrawing, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { DevicePostInclusion, type DevicePostInclusionProps } from './devicePostInclusion.tsx';

// With spy, the modules keep their real functions until a test or beforeEach sets another answer.
// Vitest moves these calls above the imports, so the component gets the spied versions, too.
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../data/domain/eventWaiters.ts', { spy: true });

storeRegistration();

const { errorCodes, generalStatic } = staticConfig;
const lamp: Device = {
  id: 'lamp',
  serialNumber: '1',
  product: 'Demo.ORX',
  type: 'Lamp',
  version: '1.0',
  config: {},
};
const bluetoothLamp: Device = { ...lamp, product: generalStatic.PRODUCT_TYPE.HALVEX_BLE };

/** Settled by hand. */
function promised<T = unknown>() {
  const { promise, resolve, reject } = Promise.withResolvers<T>();
  // Keeps a rejection that nobody listens to from failing the run as unhandled. Those who do await
  // the promise still see it reject.
  promise.catch(() => {});
  return { promise, resolve: resolve as (value?: any) => void, reject };
}

let request: ReturnType<typeof promised>;
let updated: ReturnType<typeof promised>;
let pinState: ReturnType<typeof promised>;
let goInto: any;
const inclusionFailed = vi.fn();

function select(device: Device): void {
  // The clone keeps the shared constants intact, whatever is done to the selected device.
  const entry = { data: structuredClone(device) };
  detection.deviceDetected(entry);
  detection.deviceSelected(entry);
}
/**
 * The given props come last and so override the defaults. The uid is product, type and version of
 * the lamp joined by dots: Demo.ORX, Lamp and 1.0.
 */
const open = (props: Partial<DevicePostInclusionProps> = {}) =>
  drawPage(
    <DevicePostInclusion
      deviceUid="Demo.ORX.Lamp.1.0"
      hasPostInclusionPages={false}
      inclusionFailed={inclusionFailed}
      {...props}
    />,
  );

/** What the event of the new device does. */
function arrive(device: Device, ...capabilityIds: string[]): void {
  // The device refers to its capabilities by path, the messages by bare id: 'switch' becomes
  // '/capability/switch' in the record only.
  const capabilities = capabilityIds.map((id) => `/capability/${id}`);
  detection.deviceConfigSaveMessageReceived(device.id, capabilityIds);
  detection.deviceReady(device.id);
  systemActions.addOrUpdateDevice({ ...device, capabilities });
  for (const id of capabilityIds) {
    systemActions.changeCapability({ id: device.id, capabilityId: id, device: '', type: id, config: {} });
    detection.deviceCapabilityReady(id);
  }
}
const ledTo = () => goInto.mock.calls.flat();
/**
 * Polling can show that something happens, but not that it stays away. This short wait gives late
 * reactions time to run before a test checks that there were none.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

beforeEach(() => {
  resetStores();
  // Has to come before the mocks below, as they take hold of the promise objects at once. Posting
  // and putting share one request, so a single resolve answers whichever of the two is used.
  [request, updated, pinState] = [promised(), promised(), promised()];
  vi.mocked(postDevice)
    .mockReset()
    .mockReturnValue(request.promise as never);
  // Nothing is stored yet.
  vi.mocked(fetchDevice).mockReset().mockRejectedValue({ errorcode: errorCodes.entityNotFound });
  vi.mocked(putDevice)
    .mockReset()
    .mockReturnValue(request.promise as never);
  vi.mocked(waitForDeviceUpdated)
    .mockReset()
    .mockReturnValue(updated.promise as never);
  vi.mocked(waitForDeviceState)
    .mockReset()
    .mockReturnValue(pinState.promise as never);
  vi.mocked(postDeviceDiscoveryAction).mockResolvedValue('' as never);
  // Replaced so that the page under test stays in place and only the target is noted.
  goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  inclusionFailed.mockReset();
  const plugin = { id: 'Lamps', HandleInclusionFailure: () => true } as never;
  // Stored under the uid that open() passes by default; the id 'Lamps' turns up again in the
  // expected paths.
  entityCache.devicePluginByUid.set({ 'Demo.ORX.Lamp.1.0': { plugin } });
});
afterEach(async () => {
  clearDrawing();
  // Ends what a test has left under way.
  request.resolve();
  // Resolving a promise that is already settled changes nothing, so this suits every test. The
  // wait afterwards lets the last reactions run before the next test resets the stores.
  updated.resolve();
  await settle();
});

test('a device leads on once, when the unit has it with all it can do', async () => {
  select(lamp);
  open({ hasPostInclusionPages: true });
  await expect.element(page.getByText('The device is being added …')).toBeVisible();
  arrive(lamp, 'switch');
  // A repeated report of the same capability, which must not lead on a second time.
  detection.deviceCapabilityReady('switch');
  request.resolve();
  updated.resolve();
  await expect.poll(ledTo).toEqual(['/customPages/Lamps/PostInclude/0/-1/Demo.ORX.Lamp.1.0']);
  await settle();
  expect(goInto).toHaveBeenCalledOnce();
});

test('a pause posts nothing twice, and a device without capabilities is added, too', async () => {
  select(lamp);
  const rest = open();
  rest(true);
  rest(false);
  await expect.poll(() => waitForDeviceUpdated).toHaveBeenCalledOnce();
  expect(postDevice).toHaveBeenCalledOnce();
  // Neither the request nor the update has been answered here: for a new device without
  // capabilities, its arrival in the store is enough.
  systemActions.addOrUpdateDevice(lamp);
  await expect.poll(ledTo).toEqual(['/deviceInclusionFinish']);
});

test('a device that is sent once more keeps its capabilities, and what others have set', async () => {
  const known = { ...lamp, capabilities: ['/capability/switch'], config: { wattage: 5 } };
  systemActions.addOrUpdateDevice(known);
  systemActions.changeCapability({ id: 'lamp', capabilityId: 'switch', device: '', type: '', config: {} });
  vi.mocked(fetchDevice).mockResolvedValue(known);
  select({ ...lamp, capabilities: [], config: { name: 'Lantern' }, volatile: { pin: 1 } });
  open();
  await expect.poll(() => putDevice).toHaveBeenCalledOnce();
  // The stored record is the base and the selected device adds to it: wattage 5 stays, the name
  // comes in, and the empty capability list does not wipe out the known one.
  expect(putDevice).toHaveBeenCalledWith({
    ...known,
    config: { name: 'Lantern', wattage: 5 },
    volatile: { pin: 1 },
  });
  await settle();
  // Device and capability were in the stores before the posting began, so their presence proves
  // nothing; the way must wait for the answers.
  expect(ledTo()).toEqual([]);
  request.resolve();
  updated.resolve();
  await expect.poll(ledTo).toEqual(['/deviceInclusionFinish']);
});

test('a unit that is away for a moment leads back to the entries, one that refuses to the search', async () => {
  select(lamp);
  // Holds for one call only, so each half of the test sets its own refusal.
  vi.mocked(postDevice).mockRejectedValueOnce({ errorcode: errorCodes.controllerOffline });
  open();
  await expect.poll(() => inclusionFailed).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  clearDrawing();
  vi.mocked(postDevice).mockRejectedValueOnce({ errorcode: errorCodes.requestContentInvalid });
  open();
  await page
    .getByRole('dialog', { name: 'The device was not added' })
    .getByRole('button', { name: 'OK' })
    .click();
  // The list holds a single path, which also shows that the first half navigated nowhere.
  await expect.poll(ledTo).toEqual(['/addDevice']);
});

test.each<[string, object, string, string]>([
  [
    'a full unit',
    { errorCode: generalStatic.maximumRouterCountReachedErrorMessage },
    'Your home is full',
    '/home',
  ],
  ['anything else', {}, 'The device was not added', '/addDevice/Lamps/Demo.ORX.Lamp.1.0'],
])('refused because of %s', async (_, data, title, next) => {
  select(lamp);
  // With the manual start, the general refusal leads to the search for this very device; the test
  // above, without it, ends at plain '/addDevice'.
  detection.manualInclusionStarted();
  open();
  request.resolve();
  // The request itself was accepted; the refusal comes only with the wait for the update, and its
  // data picks the dialog.
  updated.reject({ errorcode: errorCodes.missingArgument, data });
  await page.getByRole('dialog', { name: title }).getByRole('button').last().click();
  await expect.poll(ledTo).toEqual([next]);
  expect(getStore('detectedDevices').getDevices()).toEqual([]);
});

test('a plug-in speaks about refusals itself, on its own page, also after a pause', async () => {
  const handled = vi.fn();
  const stop = listenTo({ onRequestErrorHandled: handled }, pluginActions);
  select(lamp);
  const rest = open({ postByCustomPage: true });
  // The refusal arrives while the page rests. After it wakes, the failure must have been reported
  // once, neither lost nor repeated.
  rest(true);
  const refusal = { errorcode: errorCodes.invalidParameter };
  request.reject(refusal);
  await expect.poll(() => handled).toHaveBeenCalledWith(refusal);
  rest(false);
  expect(inclusionFailed).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  stop();
});

test('a wrong PIN leads back to the entries, the right one leads on', async () => {
  select(bluetoothLamp);
  open();
  request.resolve();
  updated.resolve();
  // The request and the update both succeeded, yet the state of the device has the last word.
  pinState.resolve({ properties: { deviceInclusionState: 'InclusionFailed' } });
  await expect.poll(() => inclusionFailed).toHaveBeenCalledOnce();
  expect(ledTo()).toEqual([]);

  clearDrawing();
  // The shared pinState has already settled on the failure, so the second attempt needs an answer
  // of its own.
  vi.mocked(waitForDeviceState).mockResolvedValue({
    properties: { deviceInclusionState: 'Included' },
  } as never);
  open()(true);
  // The answer to the request is lost in the pause.
  request.reject({ errorcode: errorCodes.serviceTimeout });
  await expect.poll(ledTo).toEqual(['/deviceInclusionFinish']);
});

test('after a wrong PIN the unit may never confirm the device: the next one is sent all the same', async () => {
  select(bluetoothLamp);
  open();
  request.resolve();
  // The update stays open on purpose: the second posting has to go out although the first wait has
  // never ended.
  pinState.resolve({ properties: { deviceInclusionState: 'InclusionFailed' } });
  await expect.poll(() => inclusionFailed).toHaveBeenCalledOnce();
  clearDrawing();
  pluginActions.deviceConfigChangedByPlugin({ volatile: { pin: 2 } });
  open();
  await expect.poll(() => postDevice).toHaveBeenCalledTimes(2);
});

test.each([true, false])('nobody judges the PIN: the unit confirms the device: %s', async (isConfirmed) => {
  select(bluetoothLamp);
  open();
  request.resolve();
  pinState.reject({ errorcode: errorCodes.serviceTimeout });
  await settle();
  // A timeout of the state wait decides nothing by itself; the way stays open until the update is
  // confirmed or refused.
  expect(ledTo()).toEqual([]);
  if (isConfirmed) updated.resolve();
  else updated.reject({ errorcode: errorCodes.serviceTimeout });
  await (isConfirmed
    ? expect.poll(ledTo).toEqual(['/deviceInclusionFinish'])
    : expect.element(page.getByRole('dialog', { name: 'The device was not added' })).toBeVisible());
});

test('once the device was refused, its PIN is of no interest', async () => {
  select(bluetoothLamp);
  open();
  request.reject({ errorcode: errorCodes.serviceTimeout });
  await expect.element(page.getByRole('dialog', { name: 'The device was not added' })).toBeVisible();
  // It gives up waiting.
  pinState.reject({ errorcode: errorCodes.serviceTimeout });
  // The late rejection must neither navigate nor disturb the dialog that is already open.
  await settle();
  expect(ledTo()).toEqual([]);
});

test('a device does not move into a room that has gone', async () => {
  select(lamp);
  // The stores were reset and hold no such room, so the posted device must go without a location
  // rather than carry the unknown id.
  detection.locationSelected('gone');
  open();
  await expect.poll(() => postDevice).toHaveBeenCalled();
  expect(vi.mocked(postDevice).mock.lastCall![0].location).toBeUndefined();
});

test('with nothing chosen there is nothing to post', async () => {
  // No device was selected before, so the component has to leave for the search without a request.
  open();
  await expect.poll(ledTo).toEqual(['/addDevice']);
  expect(postDevice).not.toHaveBeenCalled();
});
