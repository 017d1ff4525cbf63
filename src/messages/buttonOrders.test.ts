/*
 * Runs callForButton, switchDevice and lookUpByPlugin through the plug-in entry points
 * requestByPlugin and postByPlugin, with the two home operations answered by each test. Most tests
 * hand a small plug-in function to outcomeOf, which presses the button, runs the fake timers out
 * and reports "done" or "failed". The application store and the cached device states are shared,
 * so beforeEach puts both back to a fresh start where no states are loaded. A test that needs the
 * states at hand sets statesLoaded itself before the press.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { errorCodes } from '../config/errorCodes.ts';
import { generalStatic } from '../config/generalStatic.ts';
import { CapabilitiesStore } from '../data/homeStores/capabilitiesStore.ts';
import { getCapabilityStateWithIdByName } from '../data/homeStores/capabilityState.ts';
import { CapabilityStateStore } from '../data/homeStores/capabilityStateStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { getAllCapabilityStatesByDevice, postAction } from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import type { EntityState } from '../records/records.ts';
import { postByPlugin, requestByPlugin } from '../tiles/pluginOrders.ts';
import { echo } from '../ui/fields/echo.ts';
import { isQuietMoment } from '../ui/pages/quietMoment.tsx';
import { callForButton, lookUpByPlugin, switchDevice } from './buttonOrders.ts';

// The database is replaced altogether, while the two modules mocked as spies keep their real code
// until a test gives them another answer.
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../ui/pages/quietMoment.tsx', { spy: true });
// This fakes Date as well as the timers, so the deadlines taken from Date.now() move only when a
// test advances the clock.
vi.useFakeTimers();

/**
 * With statesLoaded false, callForButton has to read the states of its devices before it calls the
 * plug-in.
 */
const application = new Store(() => ({ statesLoaded: false }));
registerStore('application', application as never);
registerStore('capabilities', new CapabilitiesStore());
registerStore('capabilityState', new CapabilityStateStore());

const refusal = { errorcode: errorCodes.accessNotAllowed };

beforeEach(() => {
  // Timers of an earlier test may still be pending, such as the one that ends the hearing of a
  // plug-in that never answers.
  vi.clearAllTimers();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(log, 'error').mockImplementation(() => {});
  application.reset();
  const device = { type: generalStatic.SHC_QUOREL, product: 'core.ORX', version: '1.0', config: {} };
  void entityCache.devices.set({
    siren: { ...device, id: 'siren', capabilities: ['/capability/sound'] },
    valve: { ...device, id: 'valve', capabilities: ['/capability/flow'] },
  });
  // Lookups find nothing until a read has filled this, which is what makes the order of reading
  // and calling visible.
  entityCache.deviceStates.set([]);
  vi.mocked(getAllCapabilityStatesByDevice)
    .mockReset()
    .mockImplementation(async (id) => [
      { id: id === 'siren' ? 'sound' : 'flow', state: { isSilent: { value: false } } },
    ]);
  vi.mocked(postAction).mockReset().mockResolvedValue({});
});

/**
 * Wrapped as plug-ins get it, so a lookup without any states is noted as a vain try on the
 * hearers.
 */
const lookUp = lookUpByPlugin(getCapabilityStateWithIdByName);
const stateOf = (device = 'siren') => lookUp(device, 'isSilent');
/**
 * Without a device this passes undefined on, and the default in stateOf turns that into the siren.
 */
const silence = (device?: string) => requestByPlugin(stateOf(device), true);
const silenceIfKnown = () => {
  if (stateOf()) silence();
};
const silenceByAction = () => postByPlugin({ type: 'Silence', target: '/capability/sound' });
/**
 * The pause lets the plug-in function return first. By then caller is cleared, so the order can be
 * matched to its button only through the busy list.
 */
async function renewPicture() {
  await Promise.resolve();
  postByPlugin({ type: 'TakeSnapshot', target: '/capability/sound' }).catch(() => {});
}
async function silenceLater(device?: string) {
  await Promise.resolve();
  silence(device);
}

/** Of a tap on a button, right after a start. */
async function outcomeOf(onAction: () => unknown, devices = ['siren']): Promise<string> {
  // Both handlers are attached before the timers run, so a failure on the way is not reported as
  // an unhandled rejection.
  const outcome = callForButton(devices, onAction).then(
    () => 'done',
    () => 'failed',
  );
  await vi.runAllTimersAsync();
  return outcome;
}

// The three plug-ins order at once, order only if the lookup finds a state, and order after the
// function has returned. Each has to send exactly one order, and each has to fail once the home
// refuses it.
test.each([silence, silenceIfKnown, silenceLater])(
  'the states that a button needs are read first, and its order counts once it was taken: %o',
  async (onAction) => {
    expect(await outcomeOf(onAction)).toBe('done');
    expect(vi.mocked(postAction)).toHaveBeenCalledOnce();
    vi.mocked(postAction).mockRejectedValue(refusal);
    expect(await outcomeOf(onAction)).toBe('failed');
  },
);

// The first two fail by different ways: an undefined state becomes a rejected order while the
// states are not here, whereas silenceIfKnown orders nothing and fails only because its lookup was
// noted as vain. The others look nothing up, so the missing states don't count against them.
test.each<[string, () => unknown, string]>([
  ['fails for want of a state', () => silence(), 'failed'],
  ['fails when the plug-in looks for it in vain', silenceIfKnown, 'failed'],
  ['calls for help', () => {}, 'done'],
  ['gives an order of its own', async () => ({ resultCode: 'Success' }), 'done'],
  ['keeps the answer to its order', () => silenceByAction().then(() => {}), 'done'],
])('where the states cannot be read, a button %s', async (_, onAction, expected) => {
  vi.mocked(getAllCapabilityStatesByDevice).mockRejectedValue(refusal);
  expect(await outcomeOf(onAction)).toBe(expected);
});

// Only the siren belongs to the message, so only its states are read and the valve's lookup is in
// vain. Once statesLoaded is true, the same empty lookup means that the device has no such state,
// and doing nothing is a success.
test('a button that cannot close the valve has failed until the states of all devices are here', async () => {
  const closeValve = () => {
    if (stateOf('valve')) silence('valve');
  };
  expect(await outcomeOf(closeValve)).toBe('failed');
  application.setState({ statesLoaded: true });
  expect(await outcomeOf(closeValve)).toBe('done');
});

// In the first press the order for the siren is taken, but the valve's state was never read and
// its order is rejected. Naming both devices has both read beforehand.
test('over a slow line a siren that is silenced does not hide that the valve stays open', async () => {
  const onAction = () => ['siren', 'valve'].forEach((device) => silence(device));
  expect(await outcomeOf(onAction)).toBe('failed');
  expect(await outcomeOf(onAction, ['siren', 'valve'])).toBe('done');
});

// An answer stays among the hearer's orders until it settles. In the first case the function ends
// before that, so the refusal is still awaited; in the second the plug-in catches it, and the
// answer has been dropped by the time the orders are checked.
test.each<[string, () => unknown, string]>([
  ['may not wait for its answer', async () => void silenceByAction(), 'failed'],
  ['may see to that itself', () => silenceByAction().catch(() => {}), 'done'],
  ['has done its work if that was only a picture, which a page renews meanwhile', renewPicture, 'done'],
])('a plug-in whose action is refused %s', async (_, onAction, expected) => {
  // The refusal comes 100 ms late, after the plug-in function has already returned its promise.
  vi.mocked(postAction).mockImplementation(() => delay(100).promise.then(() => Promise.reject(refusal)));
  expect(await outcomeOf(onAction)).toBe(expected);
});

// Both plug-ins are busy when their orders come, so each order must reach the hearer whose message
// names the device. If orders went to all busy plug-ins, the valve's message would fail too.
test('of two alarms at once, the one comes back whose order was refused', async () => {
  vi.mocked(postAction).mockImplementation(async ({ target }) => {
    if (target === '/capability/sound') throw refusal;
    return {};
  });
  const outcomes = ['siren', 'valve'].map((device) => outcomeOf(() => silenceLater(device), [device]));
  expect(await Promise.all(outcomes)).toEqual(['failed', 'done']);
});

test('a lamp that is switched while a plug-in still silences its alarm is not taken for part of it', async () => {
  vi.stubGlobal('UIEvent', Event);
  onTestFinished(() => void vi.unstubAllGlobals());
  // Each tap is a new object, because getHearers tells taps apart by identity.
  const tap = () => vi.stubGlobal('event', new Event('click'));
  application.setState({ statesLoaded: true });
  vi.mocked(postAction).mockRejectedValue(refusal);
  const valve = { capabilityId: 'flow', pending: false, stateEntity: { isSilent: { value: false } } };
  const order = () => requestByPlugin(valve, true);
  // The valve is not a device of this message, yet its order comes from the same tap and therefore
  // counts: its refusal fails the button.
  tap();
  expect(await outcomeOf(() => Promise.resolve().then(order))).toBe('failed');
  // Here the plug-in is still busy when a second tap orders for the valve. Neither the device nor
  // the tap matches, so the refusal is not the plug-in's.
  const outcome = outcomeOf(() => delay(100).promise);
  tap();
  order();
  expect(await outcome).toBe('done');
});

test.each([
  ['a state', silence],
  ['an action', silenceByAction],
])('%s that a button orders runs out five seconds after the tap', async (_what, onAction) => {
  // The states take 3000 ms of the five seconds. The order is sent only then, but its time runs
  // from the tap: still valid at 4999 ms, outdated at 5000.
  const states = [{ id: 'sound', state: { isSilent: { value: false } } }];
  vi.mocked(getAllCapabilityStatesByDevice).mockImplementation(() => delay(3000).promise.then(() => states));
  vi.mocked(postAction).mockReturnValue(new Promise(() => {}));
  void callForButton(['siren'], onAction);
  await vi.advanceTimersByTimeAsync(4999);
  const { isOutdated } = vi.mocked(postAction).mock.lastCall![1]!;
  expect(isOutdated!()).toBe(false);
  vi.advanceTimersByTime(1);
  expect(isOutdated!()).toBe(true);
});

test('while a plug-in takes its time for a button, fields that come back with their page order nothing', async () => {
  application.setState({ statesLoaded: true });
  entityCache.deviceStates.set([
    {
      id: 'siren',
      capabilityId: 'sound',
      state: [{ pending: false, stateEntity: { isSilent: { value: false } } }],
    },
  ]);
  // This plug-in never answers, so its hearer stays busy until its timeout, which the timers run
  // below reach.
  void callForButton(['siren'], () => new Promise(() => {}));
  vi.mocked(isQuietMoment).mockReturnValue(true);
  onTestFinished(() => void vi.mocked(isQuietMoment).mockReset());
  silence();
  await vi.runAllTimersAsync();
  expect(postAction).not.toHaveBeenCalled();
  // A tap may have waited for the states until then.
  expect(await outcomeOf(silence)).toBe('done');
  expect(postAction).toHaveBeenCalledOnce();
  // It may have been an order all the same.
  expect(await outcomeOf(silenceLater)).toBe('failed');
});

test.each<[string, () => Promise<void>]>([
  ['calls a plug-in', () => callForButton(['siren'], silence)],
  ['names a state', () => switchDevice('siren', 'isSilent', true, [])],
])(
  'a button that %s orders nothing if the phone was away while it waited for the states',
  async (_, press) => {
    const answer = Promise.withResolvers<EntityState[]>();
    vi.mocked(getAllCapabilityStatesByDevice).mockReturnValue(answer.promise);
    // The expectation is attached before the answer comes, so the rejection finds a handler.
    // Setting the clock an hour ahead fires no timers, so the wait ends by the answer and the
    // deadline check alone has to stop the order.
    const refusal = expect(press()).rejects.toThrow('too late');
    vi.setSystemTime(Date.now() + 3_600_000);
    answer.resolve([{ id: 'sound', state: { isSilent: { value: false } } }]);
    await refusal;
    expect(postAction).not.toHaveBeenCalled();
  },
);

test('what a field shows of the home while a plug-in sees to a button is no part of that', async () => {
  application.setState({ statesLoaded: true });
  // The 100 ms keep the hearer busy while the field asks. The request is for the hearer's own
  // device, so only echo can keep it apart.
  const outcome = outcomeOf(() => delay(100).promise);
  const state = { pending: false, stateEntity: { isSilent: { value: false } } };
  entityCache.deviceStates.set([{ id: 'siren', capabilityId: 'sound', state: [state] }]);
  echo(() => requestByPlugin(stateOf(), false));
  expect(await outcome).toBe('done');
});

test('a plug-in that sends its order for a button itself has the app send no other', async () => {
  const onAction = () => {
    // The third argument marks the order as one the plug-in sends itself; the single call expected
    // below is the action.
    requestByPlugin(stateOf(), true, true);
    return silenceByAction();
  };
  expect(await outcomeOf(onAction)).toBe('done');
  expect(postAction).toHaveBeenCalledOnce();
});

test('a button waits five seconds for the states, and for nothing once they are here', async () => {
  // The read never ends, so the wait of five seconds wins the race. The plug-in is still called at
  // 5000 ms, because callForButton refuses only from 10000 ms after the tap.
  vi.mocked(getAllCapabilityStatesByDevice).mockReturnValue(new Promise(() => {}));
  const onAction = vi.fn(() => 'done');
  void callForButton(['siren'], onAction);
  await vi.advanceTimersByTimeAsync(4999);
  expect(onAction).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(onAction).toHaveBeenCalledOnce();
  application.setState({ statesLoaded: true });
  // No time passes before the next check: with the states here, the plug-in is called within
  // callForButton itself, before any await.
  void callForButton(['siren'], onAction);
  expect(onAction).toHaveBeenCalledTimes(2);
});
