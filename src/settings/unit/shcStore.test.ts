/*
 * Drives the store of the central unit through the app's own actions and checks its state, the
 * takeovers and the navigation that follow. Transport, commands, resets and token renewal are
 * mocked, and one store instance serves all tests, so it is reset after each of them. The caches
 * are filled anew before each test, as the store starts from them. Timers are fake: advancing by 0
 * lets the promises of an order settle, and steps of 20 seconds move the wait of a migration from
 * probe to probe.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { setCurrentShc } from '../../data/domain/currentShc.ts';
import { updateShcSoftware } from '../../data/domain/shcCommands.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, loadActions, systemActions } from '../../data/stores/actionSets.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { getAllCapabilityStates, getAllDevices } from '../../data/transport/homeOperations.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Device, StateMap } from '../../records/records.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { LONGEST_UPDATE } from './restartStore.ts';
import { resetFull, resetPartial } from './shcMaintenance.ts';
import { ShcStore } from './shcStore.ts';

vi.mock('../../data/storage/localDatabase.ts');
// Vitest lifts these calls above the imports, so the store gets the mocks although its import
// stands earlier in the text.
vi.mock('../../data/transport/homeOperations.ts', () => ({
  getAllCapabilityStates: vi.fn(),
  getAllDevices: vi.fn(),
}));
vi.mock('../../data/domain/shcCommands.ts', () => ({ updateShcSoftware: vi.fn() }));
vi.mock('./shcMaintenance.ts', () => ({ resetFull: vi.fn(), resetPartial: vi.fn() }));
vi.mock('../../signIn/platformAdapter.ts', () => ({ platformAdapter: { refreshToken: vi.fn() } }));

const { errorCodes, generalStatic } = staticConfig;
const shc = new ShcStore();
/**
 * Stands in for the registered store "restart" with the two methods whose calls the tests count.
 */
const restart = { expectReturn: vi.fn(), expectNoReturn: vi.fn() };
registerStore('restart', restart as any);
const offset = vi.fn();
const pending = vi.fn();
const takeOver = vi.fn();
const withdraw = vi.fn();
const loadError = vi.fn();
const deinitialize = vi.fn();
listenTo(
  {
    onSetUtcOffset: offset,
    // Passes on the first argument alone, so that exact comparisons of the calls do not depend on
    // further ones.
    onChangePendingState: (shown: boolean) => pending(shown),
    onNewTakeOver: takeOver,
    onDeleteTakeOver: withdraw,
    onDeinitialize: deinitialize,
    onError: loadError,
  },
  actions,
  systemActions,
  loadActions,
);
const goTo = vi.fn();

/**
 * Firmware and software together make the installed version 1.2-80. An offer of '1.2-81' is
 * therefore news, while '1.2-80' is what the unit already runs.
 */
const unit: Device = {
  id: 'unit',
  product: 'core.ORX',
  type: generalStatic.SHC_QUOREL,
  version: '1.0',
  config: { firmwareVersion: '1.2', softwareVersion: '80' },
};
const states = (values: Record<string, unknown>): StateMap =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]));
/**
 * Takes a single digit: 5 gives 08:05. Just the order of these times matters to the tests.
 */
const at = (minute: number) => `2026-01-05T08:0${minute}:00Z`;
/**
 * A partial message: states that are not named in it are not mentioned to the store either.
 */
const change = (values: Record<string, unknown>) => systemActions.updateDeviceState('unit', states(values));

beforeEach(() => {
  vi.useFakeTimers();
  // Removes the calls and the answers left by the previous test. It has to run before the spies
  // below are given theirs.
  vi.resetAllMocks();
  vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(goTo);
  setCurrentShc('1.2', generalStatic.SHC_TYPE.QUOREL);
  entityCache.devices.setWith([unit], ({ id }) => id);
  entityCache.utcOffset.set(60);
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  entityCache.slots.set({ anna: { config: 1, serial: '1', seen: '' } });
});

afterEach(() => {
  // Comes before the real timers return, because timers that the store has started belong to the
  // fake clock.
  shc.reset();
  entityCache.deviceConfigs.clear();
  vi.useRealTimers();
});

test('the offset of the last run holds until the unit tells its own', () => {
  systemActions.initialized();
  expect(shc.state).toMatchObject({ device: unit, connected: true, utcOffset: 60 });
  expect(offset).toHaveBeenLastCalledWith(60);
  systemActions.setDeviceStates([{ id: 'unit', state: states({ currentUtcOffset: 120 }) }]);
  // Changes the cache behind the store's back. The next message names no offset, and the 120 told
  // by the unit has to hold against the cached 0, which comes into play once the unit is removed.
  entityCache.utcOffset.set(0);
  change({ cpuUsage: 4 });
  expect(shc.state.utcOffset).toBe(120);
  systemActions.removeDevice('other');
  expect(shc.state.device).toBe(unit);
  systemActions.removeDevice('unit');
  expect(shc.state).toMatchObject({ device: undefined, utcOffset: 0 });
});

test('an offered update stays offered while other states change, until it is installed or withdrawn', () => {
  change({ updateAvailable: '1.2-81' });
  // The offer came before `initialized`, and the store has not taken it up.
  expect(shc.state.updateAvailable).toBe(false);
  systemActions.initialized();
  // In turn: a new version, an unrelated state that must not cancel the offer, the version already
  // installed, the new one again, and a withdrawn offer.
  const offered = [
    { updateAvailable: '1.2-81' },
    { cpuUsage: 4 },
    { updateAvailable: '1.2-80' },
    { updateAvailable: '1.2-81' },
    { updateAvailable: '' },
  ].map((values) => {
    change(values);
    return shc.state.updateAvailable;
  });
  expect(offered).toEqual([true, true, false, true, false]);
});

test('what the unit has no more is gone, what it does not mention stays', () => {
  systemActions.initialized();
  change({ wifiIpAddress: '10.0.0.2', inUseAdapter: 'eth' });
  change({ wifiIpAddress: null });
  // Null is a message of its own and replaces the old address, whereas the adapter was not
  // mentioned and keeps its value.
  expect(shc.state.settings).toMatchObject({ wifiIpAddress: null, inUseAdapter: 'eth' });
});

test('other devices are none of this store’s business', () => {
  systemActions.initialized();
  const before = shc.state;
  systemActions.addOrUpdateDevice({ ...unit, id: 'lamp', type: 'Lamp' });
  systemActions.updateDeviceState('lamp', states({ currentUtcOffset: 5 }));
  systemActions.setDeviceStates([{ id: 'lamp', state: {} }]);
  // `toBe` compares identity, so not even an equal copy of the state may have been set.
  expect(shc.state).toBe(before);
});

test.each([
  [generalStatic.SHC_TYPE.QUOREL, 'operationStatus', 'active'],
  [generalStatic.SHC_TYPE.CLASSIC, 'OSState', 'Rebooted'],
])('an update of a unit of the type %s is finished when %s says so', async (type, name, value) => {
  setCurrentShc('3.0', type);
  // The unit has the final value already before the update begins. This old value must not end the
  // update when an unrelated state changes; it takes a message that names the state itself.
  entityCache.deviceConfigs.define('unit', states({ [name]: value }));
  systemActions.initialized();
  actions.updateShc();
  await vi.advanceTimersByTimeAsync(0);
  change({ cpuUsage: 4 });
  expect(shc.state.updating).toBe(true);
  change({ [name]: value });
  expect(shc.state.updating).toBe(false);
});

test('an update outlasts the load of the home only if the unit says so: what ended it may have been missed', async () => {
  actions.updateShc();
  await vi.advanceTimersByTimeAsync(0);
  // The loaded unit does not say that it is updating, so the update assumed from the order is
  // dropped. The message after it sets the mark again.
  systemActions.initialized();
  expect(shc.state.updating).toBe(false);
  systemActions.setDeviceStates([{ id: 'unit', state: states({ operationStatus: 'updating' }) }]);
  expect(shc.state.updating).toBe(true);
});

test('an update that the unit gives up ends, and is offered again', async () => {
  systemActions.initialized();
  change({ updateAvailable: '1.2-81' });
  actions.updateShc();
  await vi.advanceTimersByTimeAsync(0);
  change({ operationStatus: 'updating', updateAvailable: '1.2-81' });
  actions.shcUpdateCanceled(at(5));
  expect(shc.state).toMatchObject({ updating: false, updateAvailable: true });
  // The last word of the unit was 'updating', but after the cancellation that is out of date and
  // no longer shown.
  expect(shc.state.settings?.osState).toBeUndefined();
  // The states are kept as the unit has told them.
  entityCache.deviceConfigs.define('unit', states({ operationStatus: 'updating' }));
  // A changed config makes the store build its settings again, with the outdated 'updating' still
  // in the cache. It has to stay hidden, and the offer must remain.
  systemActions.addOrUpdateDevice({ ...unit, config: { ...unit.config, name: 'Attic', wifiActiveSsid: '' } });
  expect(shc.state.settings).toMatchObject({ name: 'Attic', osState: undefined, wifiActiveSsid: '' });
  expect(shc.state.updateAvailable).toBe(true);
});

test('what was given up locks nobody out after a new start, but the next update is followed', () => {
  // Here the message carries the time of the last change, by which a state from before the
  // cancellation can be told from a later one.
  const tell = (value: string, minute: number) =>
    systemActions.setDeviceStates([
      { id: 'unit', state: { operationStatus: { value, lastChanged: at(minute) } } },
    ]);
  systemActions.initialized();
  tell('updating', 1);
  expect(shc.state).toMatchObject({ updating: true, settings: { osState: 'updating' } });
  expect(restart.expectReturn).toHaveBeenCalledExactlyOnceWith(LONGEST_UPDATE);
  // Given up at minute 5, so the 'updating' of minute 1 is over, and this has to hold beyond the
  // reset that follows. The one of minute 9 is a new update.
  actions.shcUpdateCanceled(at(5));
  shc.reset();
  systemActions.initialized();
  tell('updating', 1);
  expect([shc.state.updating, shc.state.settings?.osState]).toEqual([false, undefined]);
  tell('updating', 9);
  // Each load finds the old message again.
  actions.shcUpdateCanceled(at(5));
  // The repeated cancellation is dated minute 5 and must not end an update that began at minute 9.
  expect(shc.state.updating).toBe(true);
});

test('a refused update ends at once and the user is told, and an answer after the sign-out is not heard', async () => {
  vi.mocked(updateShcSoftware).mockRejectedValueOnce({ errorcode: errorCodes.missingArgument });
  actions.updateShc();
  // Set as soon as the order goes out, before there is an answer.
  expect(shc.state.updating).toBe(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(shc.state.updating).toBe(false);
  expect(takeOver).toHaveBeenCalledExactlyOnceWith('UpdateRefused');

  vi.mocked(updateShcSoftware).mockRejectedValueOnce({ errorcode: errorCodes.missingArgument });
  actions.updateShc();
  shc.reset();
  // Set by hand after the reset, so that the late rejection would be seen if it still changed the
  // state. The count of takeovers below, still one, shows that the user is not told either.
  shc.setState({ updating: true });
  await vi.advanceTimersByTimeAsync(0);
  expect(shc.state.updating).toBe(true);
  expect(takeOver).toHaveBeenCalledOnce();
});

test('an update whose order got no answer counts as started once the unit says so', async () => {
  systemActions.initialized();
  // Keeps the order open until the test rejects it, so that the states of the unit arrive first.
  const answer = Promise.withResolvers<never>();
  vi.mocked(updateShcSoftware).mockReturnValueOnce(answer.promise);
  actions.updateShc();
  change({ operationStatus: 'updating' });
  change({ operationStatus: 'shuttingDown' });
  // By now the unit has been seen updating and is shutting down. The lost connection is then a
  // consequence of the update and not its refusal.
  answer.reject({ errorcode: errorCodes.brokenPipe });
  await vi.advanceTimersByTimeAsync(0);
  expect(shc.state.updating).toBe(true);
  expect(takeOver).not.toHaveBeenCalled();

  change({ operationStatus: 'active' });
  vi.mocked(updateShcSoftware).mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
  actions.updateShc();
  // This time the unit shows no sign of beginning. After these 10 seconds the order counts as
  // refused, but a late 'updating' still takes that back.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(takeOver).toHaveBeenCalledExactlyOnceWith('UpdateRefused');
  // Drops the earlier calls, so that the count below covers the withdrawal caused by the next
  // message alone.
  withdraw.mockReset();
  change({ operationStatus: 'updating' });
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('UpdateRefused');
});

test('an outdated unit is updated from the takeover, and the load starts again until it is back', async () => {
  // Without a cached unit the store has to fetch the devices first, to know which one to update.
  void entityCache.devices.set({});
  vi.mocked(getAllDevices).mockResolvedValue([unit]);
  actions.shcUpdateTriggered();
  await vi.advanceTimersByTimeAsync(0);
  expect(updateShcSoftware).toHaveBeenCalledOnce();
  expect(shc.state).toMatchObject({ device: unit, updating: true });
  expect(deinitialize).toHaveBeenCalledOnce();
  // The load is told that the unit is offline, which fits a unit that is about to restart. No
  // takeover appears, since the order itself succeeded.
  expect(loadError).toHaveBeenCalledWith(
    expect.objectContaining({ errorcode: errorCodes.controllerOffline }),
  );
  expect(takeOver).not.toHaveBeenCalled();
  expect(restart.expectReturn).toHaveBeenCalledOnce();
  actions.shcUpdateCanceled(at(5));
  expect(restart.expectNoReturn).toHaveBeenCalledOnce();
});

test.each([getAllDevices, updateShcSoftware])(
  'the takeover comes back when the update cannot start',
  async (step) => {
    void entityCache.devices.set({});
    vi.mocked(getAllDevices).mockResolvedValue([unit]);
    // Replaces the good answer above if the failing step is the fetch. In the other case the
    // devices arrive and the order fails, and both have to end alike.
    vi.mocked<() => Promise<unknown>>(step).mockRejectedValue({ errorcode: errorCodes.missingArgument });
    actions.shcUpdateTriggered();
    await vi.advanceTimersByTimeAsync(0);
    expect(takeOver).toHaveBeenCalledExactlyOnceWith('ShcOutdated');
    expect(loadError).not.toHaveBeenCalled();
    expect(shc.state.updating).toBe(false);
  },
);

test('a migration resets the whole unit also while it is offline; else only a connected one is reset whole', () => {
  // Not connected yet, so the reset is partial. The second one finds a connected unit and is full,
  // and so is the migration after the disconnection: two full resets and one partial.
  actions.resetShc();
  expect(resetPartial).toHaveBeenCalledOnce();
  systemActions.shcConnected();
  actions.resetShc();
  systemActions.shcDisconnected();
  actions.startMigration();
  expect(resetFull).toHaveBeenCalledTimes(2);
  expect(resetPartial).toHaveBeenCalledOnce();
});

test('an owner who could not leave his old unit begins the migration again', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  // The first attempt leaves the old unit and the migration goes on. The second one keeps it, so
  // the mark is taken back and the user returns to the start of the migration.
  vi.mocked(resetFull).mockResolvedValueOnce('left').mockResolvedValueOnce('kept');
  actions.startMigration();
  await vi.advanceTimersByTimeAsync(0);
  expect(shc.state.migration).toBe(true);
  actions.startMigration();
  await vi.advanceTimersByTimeAsync(0);
  expect(shc.state.migration).toBe(false);
  expect(goBackTo).toHaveBeenCalledExactlyOnceWith('/migrate');
});

test('a migration waits for the new unit and refreshes an expired token once', async () => {
  const probes = vi.mocked(getAllCapabilityStates);
  probes.mockRejectedValue({ errorcode: errorCodes.controllerOffline });
  vi.mocked(platformAdapter.refreshToken).mockResolvedValue(true);
  actions.startMigration();
  actions.migrateShc();
  await vi.advanceTimersByTimeAsync(20_000);
  // One probe after the first 20 seconds; an offline unit simply means waiting on.
  expect(probes.mock.calls).toEqual([[true]]);
  probes.mockRejectedValue({ errorcode: errorCodes.tokenLifeTimeExpired });
  await vi.advanceTimersByTimeAsync(40_000);
  expect(platformAdapter.refreshToken).toHaveBeenCalledOnce();
  // Three steps of 20 seconds have passed, yet there are four probes: the additional one goes with
  // the token renewal. The token counts as expired at the later steps too, but is renewed a single
  // time.
  expect(probes).toHaveBeenCalledTimes(4);
  // The unit itself says that it has no states yet. For `probeShc` that is an answer, so the new
  // unit is there.
  probes.mockRejectedValue({ errorcode: errorCodes.statesNotAvailable });
  await vi.advanceTimersByTimeAsync(20_001);
  // The target of the loading page travels inside the path as Base64, and is escaped because
  // Base64 may contain '/', '+' and '='.
  expect(goTo).toHaveBeenCalledExactlyOnceWith(`/loading/${encodeURIComponent(btoa('/accountInformation'))}`);
  expect(shc.state.migration).toBe(false);
  expect(vi.getTimerCount()).toBe(0);
});

test('a unit that gets its software before the move still answers: that is not the new one yet', async () => {
  systemActions.initialized();
  change({ operationStatus: 'updating' });
  vi.mocked(getAllCapabilityStates).mockResolvedValue([]);
  actions.migrateShc();
  // Three steps of 20 seconds with good answers, and still no navigation: while the old unit is
  // updating, its answers do not count.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(goTo).not.toHaveBeenCalled();
  change({ operationStatus: 'active' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(goTo).toHaveBeenCalledOnce();
});

test('a migration goes on when the unit begins, though the answer to the order was lost', async () => {
  systemActions.initialized();
  vi.mocked(updateShcSoftware).mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
  vi.mocked(getAllCapabilityStates).mockResolvedValue([]);
  actions.migrateShc();
  // The answer is lost, but after 2 seconds the order has not yet been given up. The unit begins
  // in time, so no takeover may appear later.
  await vi.advanceTimersByTimeAsync(2000);
  change({ operationStatus: 'updating' });
  await vi.advanceTimersByTimeAsync(20_000);
  change({ operationStatus: 'active' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(takeOver).not.toHaveBeenCalled();
  expect(goTo).toHaveBeenCalledOnce();
});

// The move is over only if the unit refuses and offers just the version it runs. With 1.2-81 an
// update is still due, a broken pipe is no refusal, and without an offer nothing is known about
// the version.
test.each([
  { offers: '1.2-80', code: errorCodes.missingArgument, isOver: true },
  { offers: '1.2-81', code: errorCodes.missingArgument, isOver: false },
  { offers: '1.2-80', code: errorCodes.brokenPipe, isOver: false },
  { offers: undefined, code: errorCodes.missingArgument, isOver: false },
])('a move is over when the unit refuses an update that it does not have: $offers, $code', async (given) => {
  systemActions.initialized();
  if (given.offers) change({ updateAvailable: given.offers });
  vi.mocked(updateShcSoftware).mockRejectedValueOnce({ errorcode: given.code });
  actions.migrateShc();
  await vi.advanceTimersByTimeAsync(10_000);
  // Either the app navigates or the user sees a takeover, and the overlay has gone in both cases.
  expect(goTo).toHaveBeenCalledTimes(given.isOver ? 1 : 0);
  expect(takeOver).toHaveBeenCalledTimes(given.isOver ? 0 : 1);
  expect(pending).toHaveBeenLastCalledWith(false);
});

test('a migration waits no longer than an update takes, and ends with a sign-out', async () => {
  const probes = vi.mocked(getAllCapabilityStates);
  probes.mockRejectedValue({ errorcode: errorCodes.controllerOffline });
  actions.migrateShc();
  // Sixty steps of 20 000 ms make 20 minutes, after which the overlay is still up. The step after
  // that ends the wait without a further probe, which leaves the count at 60.
  await vi.advanceTimersByTimeAsync(60 * 20_000);
  expect(pending).toHaveBeenCalledExactlyOnceWith(true);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(probes).toHaveBeenCalledTimes(60);
  expect(pending).toHaveBeenLastCalledWith(false);

  // From here on a probe would succeed, so that nothing but the reset can prevent the navigation.
  // The unchanged count of 60 shows that the poll ended with it.
  probes.mockResolvedValue([]);
  actions.migrateShc();
  await vi.advanceTimersByTimeAsync(1);
  shc.reset();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(goTo).not.toHaveBeenCalled();
  expect(probes).toHaveBeenCalledTimes(60);
});
