/*
 * Checks how RestartStore polls for a central unit that went away, reloads its data and copes with
 * pauses and competing data loads. The tests drive one shared store through the action sets, under
 * fake timers. No data are loaded: updateShcData reaches a mock, and a test ends a reload by
 * calling the success or failure callback that the mock received. Probes fail as offline unless a
 * test says otherwise.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { currentSlot } from '../../data/domain/accountSlot.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { getAllCapabilityStates } from '../../data/transport/homeOperations.ts';
import { log } from '../../log/log.ts';
import { LONGEST_UPDATE, RestartStore } from './restartStore.ts';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/events/webSocketConnection.ts', () => ({ isConnectionOpen: () => true }));
vi.mock('../../data/transport/homeOperations.ts', () => ({ getAllCapabilityStates: vi.fn() }));

const {
  appInBackground,
  appInitStopped,
  brokenPipe,
  controllerOffline,
  statesNotAvailable,
  tokenLifeTimeExpired,
} = staticConfig.errorCodes;

/**
 * RestartStore looks both states up by name when it handles an action, so they must be registered
 * before the first one.
 */
const application = new Store(() => ({ initialized: true, online: true }));
const shc = new Store(() => ({ connected: false, updating: false }));
registerStore('application', application as never);
registerStore('shc', shc as never);
const restart = new RestartStore();

const reload = vi.fn<(onSuccess: () => void, onFailure: (error?: unknown) => void) => void>();
const pending = vi.fn();
const connected = vi.fn();
listenTo(
  { onUpdateShcData: reload, onChangePendingState: pending, onShcConnected: connected },
  actions,
  systemActions,
);

const probes = vi.mocked(getAllCapabilityStates);
const failWith = (errorcode: number) => probes.mockRejectedValue({ errorcode });

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  for (const heard of [reload, pending, connected, probes]) heard.mockReset();
  // Has to follow the mockReset above, which would drop this answer again.
  failWith(controllerOffline);
});

afterEach(() => {
  // Resetting cancels a poll left over by a test, which the next one would otherwise inherit in
  // the shared store.
  for (const store of [restart, shc, application]) store.reset();
  vi.useRealTimers();
});

test('a unit that went away is probed after a minute, then 20 s after each answer, and reloaded once it answers', async () => {
  systemActions.initialized();
  systemActions.shcDisconnected();
  // A poll is already running, so the second notice returns early and the pending state is changed
  // just once.
  systemActions.shcDisconnected();
  expect(pending).toHaveBeenCalledExactlyOnceWith(false);
  await vi.advanceTimersByTimeAsync(59_999);
  expect(probes).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(20_001);
  expect(probes.mock.calls).toEqual([[true], [true]]);
  expect(reload).not.toHaveBeenCalled();

  probes.mockResolvedValue([]);
  // Probes came at 60 s and 80 s. The third, at 100 s, starts the reload, which stays unanswered,
  // so a further probe finds checking set and starts no other.
  await vi.advanceTimersByTimeAsync(40_000);
  expect(reload).toHaveBeenCalledOnce();
  reload.mock.calls[0]![0]();
  expect(connected).toHaveBeenCalledOnce();
  expect(restart.state).toMatchObject({ checking: false, polling: undefined });
  expect(vi.getTimerCount()).toBe(0);
});

// Both errors count as an answer from the unit. When the reload then fails as offline, the poll is
// still there, so the probe 20 s later leads to a second reload.
test.each([statesNotAvailable, tokenLifeTimeExpired])(
  'the error %i of a probe leads to a reload',
  async (code) => {
    systemActions.initialized();
    systemActions.shcDisconnected();
    failWith(code);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(reload).toHaveBeenCalledOnce();
    reload.mock.calls[0]![1]({ errorcode: controllerOffline });
    await vi.advanceTimersByTimeAsync(20_000);
    expect(reload).toHaveBeenCalledTimes(2);
  },
);

test('a reload that fails without an outage before it is repeated, and the unit is not said to be away', async () => {
  const disconnected = vi.fn();
  const stop = listenTo({ onShcDisconnected: disconnected }, systemActions);
  systemActions.initialized();
  actions.checkShc();
  // The unit tells a second time that it is back.
  actions.checkShc();
  // No poll is running, so #reload rejects and untilAnswered asks again, here within 3 s. The
  // store announces the unit as away for controllerOffline, not for this error.
  reload.mock.calls[0]![1]({ errorcode: brokenPipe });
  await vi.advanceTimersByTimeAsync(3000);
  expect(reload).toHaveBeenCalledTimes(2);
  expect(disconnected).not.toHaveBeenCalled();
  stop();
});

test('a reload that finds the unit away hides the home, one that fails otherwise leaves it there', async () => {
  const disconnected = vi.fn();
  const stop = listenTo({ onShcDisconnected: disconnected }, systemActions);
  systemActions.initialized();
  systemActions.shcDisconnected();
  for (const errorcode of [brokenPipe, controllerOffline]) {
    actions.checkShc();
    reload.mock.lastCall![1]({ errorcode });
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(disconnected.mock.calls).toEqual([[], [{ errorcode: controllerOffline }]]);
  stop();
});

test('nothing is reloaded before the first data load, while a reload runs, or after a pause', async () => {
  actions.checkShc();
  systemActions.initialized();
  systemActions.shcDisconnected();
  actions.checkShc();
  actions.checkShc();
  expect(reload).toHaveBeenCalledOnce();
  probes.mockResolvedValue([]);
  // The pause resets the store, which cancels the poll and outdates the callbacks of the running
  // reload.
  systemActions.pause(true);
  actions.checkShc();
  await vi.advanceTimersByTimeAsync(100_000);
  expect(reload).toHaveBeenCalledOnce();
  // The answer of the reload from before the pause says nothing about now.
  reload.mock.calls[0]![0]();
  expect(connected).not.toHaveBeenCalled();
});

test('a unit that goes for its update is expected back, also after a pause, until the home is loaded', () => {
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  entityCache.slots.set({ anna: { config: 1, serial: '1', seen: '' } });
  systemActions.initialized();
  systemActions.shcDisconnected();
  expect(currentSlot().unitBackBy).toBeUndefined();
  // Ends the poll of the first disconnect. While that ran, the next disconnect would return before
  // it looks at updating.
  systemActions.initialized();
  shc.setState({ updating: true });
  systemActions.shcDisconnected();
  systemActions.pause(true);
  // The fake clock stands still, so the deadline is exactly 20 minutes from now. The pause leaves
  // it alone because it is kept in the account's slot, not in the store's state.
  expect(currentSlot().unitBackBy).toBe(Date.now() + LONGEST_UPDATE);
  systemActions.initialized();
  expect(currentSlot().unitBackBy).toBeUndefined();
});

test('a probe under way when the poll is cancelled has no effect', async () => {
  systemActions.initialized();
  systemActions.shcDisconnected();
  let answer = (_states: []) => {};
  probes.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await vi.advanceTimersByTimeAsync(60_000);
  restart.reset();
  // The store is active again when the answer comes, so it is the cancelled poll's own flag that
  // keeps the answer from starting a reload.
  systemActions.initialized();
  answer([]);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(reload).not.toHaveBeenCalled();
  expect(probes).toHaveBeenCalledOnce();
});

test('after a short pause a unit that is away is looked for again', async () => {
  systemActions.initialized();
  systemActions.pause(true);
  // No disconnect was announced here: the resume itself starts the poll, because the unit's state
  // says it is not connected.
  systemActions.resume(false);
  probes.mockResolvedValue([]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reload).toHaveBeenCalledOnce();
});

test.each([{ initialized: false }, { online: false }])('a resume with %o starts nothing', async (state) => {
  application.setState(state);
  systemActions.resume(false);
  expect(restart.state.active).toBe(false);
  expect(vi.getTimerCount()).toBe(0);
});

test('a reload stopped by another data load ends with that one, whichever is noticed first', () => {
  for (const stoppedFirst of [true, false]) {
    systemActions.initialized();
    systemActions.shcDisconnected();
    actions.checkShc();
    const [, onFailure] = reload.mock.lastCall!;
    // If the stop is noticed first, the store remembers it and initialized clears checking. If
    // initialized comes first, checking stays set, and the late failure clears it because the unit
    // is connected by then.
    if (stoppedFirst) onFailure({ errorcode: appInitStopped });
    expect(restart.state.checking).toBe(true);
    shc.setState({ connected: true });
    systemActions.initialized();
    if (!stoppedFirst) onFailure({ errorcode: appInitStopped });
    expect(restart.state).toMatchObject({ active: true, checking: false, polling: undefined });
    shc.reset();
  }
});

test('a reload that ended in the background keeps its mark until the pause', () => {
  systemActions.initialized();
  actions.checkShc();
  // Failing in the background changes nothing, so checking goes on barring a new reload until the
  // pause resets it.
  reload.mock.lastCall![1]({ errorcode: appInBackground });
  expect(restart.state.checking).toBe(true);
  systemActions.pause(true);
  expect(restart.state.checking).toBe(false);
});
