import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { setCurrentShc } from '../../data/domain/currentShc.ts';
import { addDevice } from '../../data/domain/deviceOperations.ts';
import { claimProposedState } from '../../data/domain/proposedStates.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, deviceDetectionActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { log } from '../../log/log.ts';
import { MouldProtectionStore } from './mouldProtectionStore.ts';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/domain/deviceOperations.ts', () => ({ addDevice: vi.fn() }));
vi.mock('../../data/homeStores/capabilityState.ts', () => ({ updateCapabilityStatesForDevice: vi.fn() }));
vi.mock('../../categories/categoryOptionDefaults.ts', () => ({ refreshCategoryOptions: vi.fn() }));

const { EXTRA_LONG_TIMEOUT, MEDIUM_TIMEOUT, PRODUCT_TYPE, SHC_TYPE } = staticConfig.generalStatic;

const detection = new Store<{ originator?: string; data?: unknown }>(() => ({}));
const capabilities = new Store(() => ({}));
// Both have to be registered before the store is made, because its constructor subscribes to them.
registerStore('detectedDevices', detection as never);
registerStore('capabilities', capabilities as never);
const store = new MouldProtectionStore();
const discovery = vi.fn();
listenTo(
  {
    onStartDeviceDiscovery: () => discovery('start'),
    onEndDeviceDiscovery: () => discovery('end'),
    // Closes the loop of the detection: the store selects a device, and the news of the selection
    // comes back to it and starts the creation.
    onDeviceSelected: (entry: unknown) => tell('deviceSelected', entry),
  },
  deviceDetectionActions,
);

const posts = vi.mocked(addDevice);
/**
 * Lets pending promises settle without moving the clock, so no request expires.
 */
const flush = () => vi.advanceTimersByTimeAsync(0);
const tell = (originator: string, data: unknown) => detection.setState({ originator, data });
const found = (id: string, product: string = PRODUCT_TYPE.VARIABLE_ACTUATOR) => ({ data: { id, product } });

/** What a change of the configuration brings. */
function configure(id: string): void {
  // The caches are filled before the capabilities store reports a change, since the store checks
  // them at that moment.
  entityCache.devices.setWith([{ id } as never], (device) => device.id);
  const capability = { id, capabilityId: 'c', device: `/device/${id}`, type: 'BooleanStateActuator' };
  void entityCache.capabilityConfigs.set([{ ...capability, config: {} }]);
  capabilities.setState({});
}

let published: unknown[];

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  posts.mockResolvedValue(undefined as never);
  void entityCache.devices.set({});
  void entityCache.capabilityConfigs.set([]);
  void entityCache.scenarios.set({});
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  published = [];
  // The returned function unsubscribes after the test. The check for the key records a published
  // `undefined`, which stands for a failure, but not the empty state after a reset.
  return store.subscribe((change) => {
    if ('id' in change) published.push(change.id);
  });
});
afterEach(() => {
  // Also forgets the latest device, which the next test would otherwise be offered again.
  store.reset();
  vi.useRealTimers();
});

test('one state answers two requests, once the rule can use it', async () => {
  actions.addMouldProtectionState();
  actions.addMouldProtectionState();
  await flush();
  expect(posts).toHaveBeenCalledTimes(1);
  const { id } = posts.mock.calls[0]![0];
  // The device is saved, but the caches do not hold it yet, so a rule could not use it.
  expect(published).toEqual([]);
  configure(id);
  expect(published).toEqual([id]);
  // Another state that somebody adds later is none of its business.
  configure('other');
  // The request ended with the first publication, so later changes find nothing to answer.
  expect(published).toEqual([id]);
});

test('a state is offered again until a rule has it', async () => {
  const request = async () => {
    actions.addMouldProtectionState();
    await flush();
  };
  await request();
  const { id } = posts.mock.calls[0]![0];
  configure(id);
  await request();
  expect(published).toEqual([id, id]);
  // The target is the capability that `configure` gave the device. With that the state counts as
  // taken, and the next request creates another.
  const rules = [{ id: 'r', actions: [{ type: 'SetState', target: '/capability/c' }] }];
  void entityCache.scenarios.set({ air: { id: 'air', name: 'Fresh air', rules } });
  await request();
  expect(posts).toHaveBeenCalledTimes(2);
});

test('the configuration may be faster than the answer', async () => {
  let answer = () => {};
  posts.mockReturnValue(new Promise((resolve) => (answer = () => resolve(undefined as never))) as never);
  actions.addMouldProtectionState();
  // The creation reaches `addDevice` before its first wait, so the id can be read without a flush.
  const { id } = posts.mock.calls[0]![0];
  configure(id);
  // Being known is not enough while the answer is still due.
  expect(published).toEqual([]);
  answer();
  await flush();
  expect(published).toEqual([id]);
});

test('a classic unit offers states: the first free one is taken', async () => {
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  configure('used');
  // For a state that every home has.
  claimProposedState('claimed');
  actions.addMouldProtectionState();
  // None of these will do: the first is another product, the second is in the cache already, and
  // the third has been claimed.
  const others = [found('lamp', 'core.ORX'), found('used'), found('claimed')];
  for (const entry of [...others, found('free'), found('next')]) tell('deviceDetected', entry);
  await flush();
  expect(posts.mock.calls.map(([device]) => device.id)).toEqual(['free']);
  expect(discovery.mock.calls.flat()).toEqual(['start', 'end']);
  // The creation is done, yet the caches know nothing of the device. The news that it is ready
  // settles it.
  expect(published).toEqual([]);
  tell('deviceAndCapabilitiesReady', found('free'));
  expect(published).toEqual(['free']);
});

test('a creation that fails or takes too long says so, and the next one tries the same device', async () => {
  posts.mockRejectedValueOnce({ errorcode: 1 });
  actions.addMouldProtectionState();
  await flush();
  // The failure is published as `undefined`, so whoever waits for an id is not left hanging.
  expect(published).toEqual([undefined]);
  actions.addMouldProtectionState();
  // This time the device is added but never configured, so the request runs until it expires.
  await vi.advanceTimersByTimeAsync(EXTRA_LONG_TIMEOUT);
  expect(published).toEqual([undefined, undefined]);
  expect(posts).toHaveBeenCalledTimes(2);
  // A failure ends the request but keeps the latest id, so no second device arises if the first
  // one was created after all.
  expect(posts.mock.calls[1]![0].id).toBe(posts.mock.calls[0]![0].id);
});

test('a phone that has slept too long still takes in the answer', async () => {
  const { promise, resolve } = Promise.withResolvers<void>();
  posts.mockReturnValue(promise);
  actions.addMouldProtectionState();
  const { id } = posts.mock.calls[0]![0];
  // Moves the clock without running timers, as a sleeping phone does. The expiry then finds itself
  // late and grants more time.
  vi.setSystemTime(Date.now() + 2 * EXTRA_LONG_TIMEOUT);
  // `addDevice` looks for what is stored as long as this.
  await vi.advanceTimersByTimeAsync(EXTRA_LONG_TIMEOUT + MEDIUM_TIMEOUT);
  configure(id);
  resolve();
  await flush();
  expect(published).toEqual([id]);
});

test('the sign-out ends the request and says nothing', async () => {
  actions.addMouldProtectionState();
  const { id } = posts.mock.calls[0]![0];
  store.reset();
  // The answer arrives after the reset, and the creation stops because its request is no longer
  // the current one.
  await flush();
  configure(id);
  await vi.advanceTimersByTimeAsync(EXTRA_LONG_TIMEOUT);
  expect(published).toEqual([]);
  expect(store.state.id).toBeUndefined();
});
