import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { setCurrentShc } from '../data/domain/currentShc.ts';
import { addDevice } from '../data/domain/deviceOperations.ts';
import { createVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, deviceDetectionActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import type { Device } from '../records/records.ts';
import { VariableActuatorStore } from './variableActuatorStore.ts';

vi.mock('../data/storage/localDatabase.ts');
// Vitest lifts this call above the imports, so the store gets the mocked addDevice as well.
vi.mock('../data/domain/deviceOperations.ts', () => ({ addDevice: vi.fn() }));

const {
  ADD_VARIABLE_ACTUATOR_DEVICE_UID,
  EXTRA_LONG_TIMEOUT,
  PRODUCT_TYPE,
  SHC_TYPE,
  internalStateId,
  internalStates,
} = staticConfig.generalStatic;
const { homeAway, vacation } = internalStates;

/**
 * Must be registered before the store is built, because the store's constructor subscribes to it.
 */
const detection = new Store<{ originator?: string; data?: unknown }>(() => ({}));
registerStore('detectedDevices', detection as never);
const store = new VariableActuatorStore();
const discovery = vi.fn();
listenTo(
  {
    onStartDeviceDiscovery: (filter: string) => discovery('start', filter),
    onEndDeviceDiscovery: () => discovery('end'),
  },
  deviceDetectionActions,
);

const posts = vi.mocked(addDevice);
const posted = () => posts.mock.calls.map(([{ id, tags }]) => [id, tags?.[internalStateId]]);
/**
 * Advancing by 0 ms lets pending promise callbacks run without reaching the discovery timeout.
 */
const flush = () => vi.advanceTimersByTimeAsync(0);
const present = (id: string, value: string): Device => ({
  ...createVariableActuator(id, id),
  tags: { [internalStateId]: value },
});
const detect = (id: string, product: string = PRODUCT_TYPE.VARIABLE_ACTUATOR) =>
  detection.setState({ originator: 'deviceDetected', data: { data: { id, product } } });
const provide = (provisioned: boolean, enabledByUser = true) =>
  void entityCache.products.set([
    { type: PRODUCT_TYPE.VARIABLE_ACTUATOR, version: '1', provisioned, state: { enabledByUser } },
  ]);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  posts.mockResolvedValue(undefined as never);
  provide(true);
  void entityCache.devices.set({});
  // Not a classic unit, so a check creates the states directly unless a test chooses the classic
  // type.
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
});
// The reset comes first so that a discovery timer made by the fake clock is cleared while that
// clock is still in place.
afterEach(() => {
  store.reset();
  vi.useRealTimers();
});

test('the missing state is created, each with an id of its own; a failed one is tried again with the next check', async () => {
  // Only the first post fails, which is the one for homeAway.
  posts.mockRejectedValueOnce({ errorcode: 1 });
  // The second call has no effect, as the first check is still waiting for its posts.
  actions.checkDefaultVariableActuators();
  actions.checkDefaultVariableActuators();
  await flush();
  expect(posted()).toEqual([
    [expect.stringMatching(/^[\da-f]{32}$/), homeAway],
    [expect.not.stringMatching(posted()[0]![0]!), vacation],
  ]);
  // Now only homeAway is missing, which gives the third post. The check after it finds both states
  // added and posts nothing.
  actions.checkDefaultVariableActuators();
  await flush();
  actions.checkDefaultVariableActuators();
  expect(posted().map(([, value]) => value)).toEqual([homeAway, vacation, homeAway]);
});

test.each([
  ['not provisioned', () => provide(false)],
  ['not active', () => provide(true, false)],
  ['not there', () => void entityCache.products.set([])],
  [
    'there, with both states',
    () => entityCache.devices.setWith([present('a', homeAway), present('b', vacation)], ({ id }) => id),
  ],
])('nothing is created while the product is %s', (_, prepare) => {
  // Run inside the test because beforeEach has just set the product and the devices anew.
  prepare();
  actions.checkDefaultVariableActuators();
  expect(posts).not.toHaveBeenCalled();
});

test('a classic unit discovers them: each find becomes one state, until both are saved', async () => {
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  // Comes before any discovery of the store's own, so it is ignored.
  detect('early');
  actions.checkDefaultVariableActuators();
  expect(discovery.mock.calls).toEqual([['start', ADD_VARIABLE_ACTUATOR_DEVICE_UID]]);
  detect('lamp', 'WenraDevices.ORX');
  // The second find and the repeat come while the first is still being posted.
  for (const id of ['one', 'one', 'two', 'three']) detect(id);
  // The repeated "one" is already being created, and "three" finds no state left to fill.
  expect(posted()).toEqual([
    ['one', homeAway],
    ['two', vacation],
  ]);
  // Only the start so far: both posts are pending, and the discovery ends once both have
  // succeeded.
  expect(discovery).toHaveBeenCalledOnce();
  await flush();
  expect(discovery).toHaveBeenLastCalledWith('end');
  detect('late');
  expect(posts).toHaveBeenCalledTimes(2);
});

test('a discovery without a find ends, and the next check may start another', () => {
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  actions.checkDefaultVariableActuators();
  vi.advanceTimersByTime(EXTRA_LONG_TIMEOUT);
  expect(discovery).toHaveBeenLastCalledWith('end');
  actions.checkDefaultVariableActuators();
  expect(discovery.mock.calls.map(([step]) => step)).toEqual(['start', 'end', 'start']);
});

test('an answer after the sign-out does not count for the next account', async () => {
  actions.checkDefaultVariableActuators();
  store.reset();
  await flush();
  actions.checkDefaultVariableActuators();
  // Two posts before the reset and two after it: the late answers mark the old state objects, so
  // the new ones still count as missing.
  expect(posts).toHaveBeenCalledTimes(4);
});
