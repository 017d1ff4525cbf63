/*
 * Drives the store of capability states the way the app does: a test fires actions or loads a
 * list, then reads the result back from the entity cache through the lookups by device and
 * property name. The cache and the state logic are real, while calls to the home are spies whose
 * answers each test chooses. Time is faked, so timeouts pass only when a test advances the clock.
 * Both stores and the subscriber live for the whole file. The cache is filled anew before each
 * test and the stores are reset after it, so no request, queue or timer may leak onward.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device, EntityState, StateMap } from '../../records/records.ts';
import { setCurrentShc } from '../domain/currentShc.ts';
import { isConnectionOpen, replaceConnection } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import {
  getAllCapabilityStatesByDevice,
  getCapabilityState,
  postAction,
} from '../transport/homeOperations.ts';
import { CapabilitiesStore } from './capabilitiesStore.ts';
import {
  renewCapabilityState,
  getCapabilityStateWithIdByName,
  getCapabilityStates,
  getCapabilityStatesArrayWithIdByName,
  replaceCapabilityStates,
  replaceDeviceStates,
  updateCapabilityStatesForDevice,
} from './capabilityState.ts';
import { CapabilityStateStore } from './capabilityStateStore.ts';
import { DevicePluginStore } from './devicesStore.ts';
import { withMoment } from './stateReports.ts';

vi.mock('../storage/localDatabase.ts');
// With spy, the real functions stay in place and merely record their calls, so whatever must not
// reach the network needs an answer set by hand, as beforeEach does for the two calls that nearly
// every test causes.
vi.mock('../transport/homeOperations.ts', { spy: true });
vi.mock('../events/webSocketConnection.ts', { spy: true });

const { EXTRA_LONG_TIMEOUT, SHORT_TIMEOUT } = staticConfig.generalStatic;

const device = (id: string, ...capabilities: string[]): Device => ({
  id,
  product: 'WenraDevices.ORX',
  type: 'Lamp',
  version: '1.0',
  config: {},
  capabilities: capabilities.map((capability) => `/capability/${capability}`),
});
/**
 * Only the seconds differ, so a higher number is a later change: at(5) comes after at(3).
 */
const at = (seconds: number) => new Date(Date.UTC(2026, 0, 1, 0, 0, seconds)).toISOString();
const level = (value: unknown, seconds = 0): StateMap => ({ level: { value, lastChanged: at(seconds) } });

/**
 * Throws if the device has no such state, so a test that expects none has to call the lookup
 * itself.
 */
const shown = (id = 'lamp') => {
  const { pending, targetValue, stateEntity } = getCapabilityStateWithIdByName(id, 'level')!;
  return { pending, target: targetValue, value: stateEntity.level!.value };
};
/**
 * Reads the present copy first, as a plug-in would hold it. With byPlugin true the store posts
 * nothing and only notes the change.
 */
const request = (value: unknown, byPlugin?: boolean) =>
  actions.capabilityStateChangeRequested(getCapabilityStateWithIdByName('lamp', 'level'), value, byPlugin);

/** A list of states that was asked for just now. */
const listed = async (list: EntityState[], meanwhile = () => {}) => {
  // The moment is taken when withMoment is called, hence before meanwhile runs. The answer is
  // awaited only afterwards, so what meanwhile reports or requests counts as newer than the list.
  const asked = withMoment(async () => list);
  meanwhile();
  replaceCapabilityStates(await asked);
};

const capabilities = new CapabilitiesStore();
const store = new CapabilityStateStore();
const heard = vi.fn();
// Subscribed once, so the listener has to outlive the reset after each test.
store.subscribe(heard);

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(postAction).mockResolvedValue({});
  // The reset drops answers queued by an earlier test. The rejection makes a silent home the
  // default: a request without a report then rolls back unless the test supplies an answer.
  vi.mocked(getCapabilityState).mockReset().mockRejectedValue({ errorcode: 1 });
  // The undefined after the spread replaces the empty list, which gives a device with no
  // capabilities field value at all.
  entityCache.devices.setWith(
    [{ ...device('bare'), capabilities: undefined }, device('lamp', 'dim')],
    ({ id }) => id,
  );
  // Requests are posted only if a central unit is known; without this entry, tests that wait for a
  // post would see none.
  entityCache.devices.define('shc', { ...device('shc'), type: staticConfig.generalStatic.SHC_QUOREL });
  entityCache.deviceStates.set(getCapabilityStates([{ id: 'dim', state: level(10) }]));
  heard.mockReset();
});

afterEach(() => {
  // The stores go first, while the timers are still the fake ones they were started with.
  store.reset();
  capabilities.reset();
  vi.useRealTimers();
});

test('a requested change is pending at once, is posted, and is confirmed by the report', () => {
  request(80);
  expect(shown()).toEqual({ pending: true, target: 80, value: 10 });
  // A request names the capability but carries no properties; only a report does.
  expect(heard).toHaveBeenLastCalledWith({ capabilityId: 'dim' });
  actions.capabilityStateChanged('dim', level(80));
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
  expect(heard).toHaveBeenLastCalledWith({ capabilityId: 'dim', properties: level(80) });
  expect(capabilities.state.states).toEqual([expect.objectContaining({ id: 'lamp', capabilityId: 'dim' })]);
  // The timeout of the confirmed request passes without undoing anything.
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
});

test('the value rolls back when no report comes, counted from the last request', async () => {
  vi.mocked(postAction).mockRejectedValue({ errorcode: 1 });
  request(80);
  // The second request comes one millisecond before the first would time out. After the next step
  // the first deadline is long past, yet 60 is still pending, so a new request must replace the
  // old timer and not run beside it.
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  request(60);
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  expect(shown()).toEqual({ pending: true, target: 60, value: 10 });
  // The async form lets promises settle too: the rollback waits for the home's answer, here a
  // rejection, before the target returns to 10.
  await vi.advanceTimersByTimeAsync(1);
  expect(shown()).toEqual({ pending: false, target: 10, value: 10 });
  expect(vi.getTimerCount()).toBe(0);
});

test('a report that was lost is asked for, and the stream that has lost it is replaced', async () => {
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  vi.mocked(replaceConnection).mockReturnValue();
  // Both answers say 80. To the request for 80 this means that the home has done it and the report
  // went missing, so the stream is replaced. To the later request for 0 it means that nothing was
  // done, so the target falls back to 80 and the stream stays.
  vi.mocked(getCapabilityState).mockResolvedValueOnce(level(80)).mockResolvedValueOnce(level(80));
  request(80);
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
  expect(replaceConnection).toHaveBeenCalledOnce();
  // The home has not done it: the stream is as good as before.
  request(0);
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
  expect(replaceConnection).toHaveBeenCalledOnce();
});

test('a report that comes while the home is asked for it is newer than the answer', async () => {
  // The report of 80 arrives before the answer of 10 is returned. Taking the answer over blindly
  // would put the old value back.
  vi.mocked(getCapabilityState).mockImplementation(async () => {
    actions.capabilityStateChanged('dim', level(80));
    return level(10);
  });
  request(80);
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
});

test('a state that nobody has read yet becomes known by its first change, and the stream is as good as before', async () => {
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  vi.mocked(getCapabilityState).mockResolvedValue(level(80));
  // With no states cached there is no copy to look up, so the request is made with one built by
  // hand.
  entityCache.deviceStates.set([]);
  const unread = { capabilityId: 'dim', pending: false, stateEntity: { level: { value: undefined } } };
  actions.capabilityStateChangeRequested({ ...unread, targetValue: undefined }, 80);
  expect(shown()).toEqual({ pending: true, target: 80, value: undefined });
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
  // The answer equals what was asked for, as in the case of a lost report, but here it fills in a
  // value that was unknown, which is no proof against the stream.
  expect(replaceConnection).not.toHaveBeenCalled();
});

// Words have no order, so there is no "on the way" between two of them. The old word is forgiven
// once, since it may have been sent before the request; a second time it means the device stays
// there. Any other word ends the wait at once.
test.each<[string, unknown[], unknown]>([
  ['a report from before the request', ['disarmed'], 'armed'],
  ['another word', ['fault'], 'fault'],
  ['the same word twice', ['disarmed', 'disarmed'], 'disarmed'],
  ['what was asked for', ['armed'], 'armed'],
])('after a request for "armed", %s', async (_what, reports, target) => {
  actions.capabilityStateChanged('dim', level('disarmed'));
  request('armed', true);
  for (const value of reports) actions.capabilityStateChanged('dim', level(value));
  expect(shown().target).toBe(target);
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  // After the timeout the target follows the last report in every case, also where it had still
  // been "armed".
  expect(shown().target).toBe(reports.at(-1));
});

/**
 * These helpers return functions, so that the table can list steps which run only inside the test,
 * after beforeEach has filled the cache.
 */
const ask = (value: unknown) => () => request(value);
const tell =
  (value: unknown, id = 'dim') =>
  () =>
    actions.capabilityStateChanged(id, level(value));
/**
 * The report also names a property nobody asked about, which must not hide that its level of 20
 * answers an earlier request.
 */
const tellAll = () => actions.capabilityStateChanged('dim', { power: { value: 30 }, ...level(20) });
const waitInVain = () => vi.advanceTimersByTime(SHORT_TIMEOUT);

// A report ends the wait unless it repeats an earlier request that is still open: after 20, 30 and
// 40, the reports 20 and 30 leave 40 pending. The last value settles it even if it was asked for
// before. A value nobody asked for settles it too, and forgets the earlier ones: after 50 and 100,
// a report of 30 ends the wait, so the following 50 does not revive it. The target stays at the
// last request until the timeout.
test.each<[string, steps: (() => void)[], pending: boolean, target: unknown, value: unknown]>([
  ['what was asked for earlier', [ask(20), ask(30), ask(40), tell(20), tell(30)], true, 40, 30],
  ['the same among other properties', [ask(20), ask(30), tellAll], true, 30, 20],
  ['that alone', [ask(20), ask(30), tell(20), waitInVain], false, 20, 20],
  ['the last value asked for', [ask(20), ask(30), tell(30)], false, 30, 30],
  ['the last one, asked for twice', [ask(true), ask(false), ask(true), tell(true)], false, true, true],
  ['where a shutter is on its way', [ask(50), ask(100), tell(30), tell(50)], false, 100, 50],
  ['less than was asked for', [ask(90), ask(100), tell(95)], false, 100, 95],
  ['the old value, as it has refused', [ask(20), ask(30), tell(10)], false, 30, 10],
  ["another phone's change", [ask(20), ask(30), tell(70)], false, 30, 70],
  ['what another capability does', [ask(20), ask(30), tell(30, 'other')], true, 30, 10],
  ['what had settled before', [ask(20), ask(30), tell(30), ask(40), tell(20)], false, 40, 20],
])('asked several times in a row, the home tells %s', (_what, steps, pending, target, value) => {
  // The lamp lists the second capability as well, so a report about it is applied and does not
  // wait in the queue.
  entityCache.devices.define('lamp', device('lamp', 'dim', 'other'));
  for (const step of steps) step();
  expect(shown()).toEqual({ pending, target, value });
});

test('asked for one capability, the home renews what plug-ins are shown', async () => {
  vi.mocked(getCapabilityState).mockResolvedValue(level(40));
  await renewCapabilityState({ capabilityId: 'dim', type: 'Dimmer' });
  expect(shown()).toEqual({ pending: false, target: 40, value: 40 });
  request(80);
  // Reading 40 once more tells only what held before the request, so 80 stays pending. In the
  // table above, a report of the old value ends the wait.
  await renewCapabilityState({ capabilityId: 'dim', type: 'Dimmer' });
  expect(shown()).toEqual({ pending: true, target: 80, value: 40 });
});

test('a ramp keeps its target while intermediate values arrive, and follows the device afterwards', () => {
  request(80, true);
  expect(postAction).not.toHaveBeenCalled();
  // Coming from 10, the values 30 and 55 lie on the way to 80. Once 80 is reached the run is over,
  // so 70 is the device's own change and becomes the target.
  const targets = [30, 55, 80, 70].map((value) => {
    actions.capabilityStateChanged('dim', level(value));
    return shown().target;
  });
  expect(targets).toEqual([80, 80, 80, 70]);
});

// The same value twice means that the device stands still, and a step from 30 to 20 leads away
// from 80. Either ends the run without waiting for the timeout.
test.each([
  ['stopped', [30, 30]],
  ['raised', [30, 20]],
])('a run towards 80 that was %s by hand is over', (_how, values) => {
  request(80, true);
  for (const value of values) actions.capabilityStateChanged('dim', level(value));
  expect(shown().target).toBe(values.at(-1));
});

test('a run goes on over a pause, unless the device turned back or then tells nothing', async () => {
  // Loads a list in the middle of a run, as after a pause, with a time of change for each value.
  const load = (value: number, seconds: number) => listed([{ id: 'dim', state: level(value, seconds) }]);
  request(80, true);
  actions.capabilityStateChanged('dim', level(30, 1));
  await load(40, 2);
  expect(shown()).toEqual({ pending: false, target: 80, value: 40 });
  actions.capabilityStateChanged('dim', level(50, 3));
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  expect(shown().target).toBe(80);
  // A list that repeats 50 is no sign of a stop, unlike a second report would be. It only starts a
  // last wait: without further news the target drops to 50 after the timeout.
  await load(50, 3);
  expect(shown().target).toBe(80);
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  expect(shown().target).toBe(50);

  request(80, true);
  actions.capabilityStateChanged('dim', level(60, 4));
  // From 60 back to 20 is the wrong direction for a run towards 80, so the list ends it at once.
  await load(20, 5);
  expect(shown().target).toBe(20);
});

test('a request without a capability, and one without a central unit, change and break nothing', async () => {
  // The lamp has states but none called "colour", so the lookup gives a blank copy without a
  // capability id. The store stops at that missing id.
  const blank = getCapabilityStateWithIdByName('lamp', 'colour')!;
  expect(blank).toEqual({
    pending: false,
    stateEntity: { colour: { value: undefined } },
    targetValue: undefined,
  });
  actions.capabilityStateChangeRequested(blank, 'red');
  expect(postAction).not.toHaveBeenCalled();
  // Without the central unit nothing can be posted, but the request still times out and returns to
  // 10.
  void entityCache.devices.undefine('shc');
  request(80);
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  expect(postAction).not.toHaveBeenCalled();
  expect(shown()).toEqual({ pending: false, target: 10, value: 10 });
});

test('copies: one for each capability that has the property, found by type and id; none without states', async () => {
  entityCache.devices.define('double', device('double', 'left', 'right'));
  // No device lists "gone", so its state must not turn up among the copies of "double".
  await listed(['left', 'right', 'gone'].map((id) => ({ id, state: level(id) })));
  const type = (id: string) => ({
    id: 'double',
    capabilityId: id,
    device: '/device/double',
    type: `T${id}`,
    config: {},
  });
  void entityCache.capabilityConfigs.set([type('left'), type('right')]);
  expect(
    getCapabilityStatesArrayWithIdByName('double', 'level').map(({ capabilityId }) => capabilityId),
  ).toEqual(['left', 'right']);
  expect(getCapabilityStateWithIdByName('double', 'level', 'Tright')?.capabilityId).toBe('right');
  expect(getCapabilityStateWithIdByName('double', 'level', undefined, 'right')?.capabilityId).toBe('right');
  // Type and id must both fit. "Tleft" belongs to the other capability, so neither is chosen.
  expect(getCapabilityStateWithIdByName('double', 'level', 'Tleft', 'right')?.capabilityId).toBeUndefined();
  // A device without capabilities yields undefined, not the blank copy that a missing property
  // gives.
  expect(getCapabilityStateWithIdByName('bare', 'level')).toBeUndefined();
});

test('reports of a capability that no device lists yet wait, and are published in order of arrival', () => {
  actions.capabilityStateChanged('new', level(1));
  actions.capabilityStateChanged('new', level(2));
  actions.capabilityStateChanged('other', level(1));
  heard.mockReset();
  vi.advanceTimersByTime(1000);
  expect(heard).not.toHaveBeenCalled();

  entityCache.devices.define('plug', device('plug', 'new'));
  // The third report releases the two waiting ones before it is published itself, hence 1, 2, 3.
  // Published last, they would overwrite the newer value.
  actions.capabilityStateChanged('new', level(3));
  expect(heard.mock.calls.map(([{ properties }]) => properties.level.value)).toEqual([1, 2, 3]);
  // The queue's own timer finds nothing left for this capability, so the count stays at three.
  vi.advanceTimersByTime(500);
  expect(shown('plug').value).toBe(3);
  expect(heard).toHaveBeenCalledTimes(3);

  entityCache.devices.define('shutter', device('shutter', 'other'));
  // No new report comes for "other"; here the timer alone notices the new device. With the queue
  // empty it must stop.
  vi.advanceTimersByTime(500);
  expect(shown('shutter').value).toBe(1);
  expect(vi.getTimerCount()).toBe(0);
});

test('a waiting report is dropped after its time, and with a sign-out', () => {
  actions.capabilityStateChanged('new', level(1));
  vi.advanceTimersByTime(EXTRA_LONG_TIMEOUT);
  expect(vi.getTimerCount()).toBe(0);
  actions.capabilityStateChanged('new', level(1));
  store.reset();
  expect(vi.getTimerCount()).toBe(0);
  // The device appears after the sign-out, and the report from before it must not come back.
  entityCache.devices.define('plug', device('plug', 'new'));
  vi.advanceTimersByTime(500);
  expect(getCapabilityStateWithIdByName('plug', 'level')).toBeUndefined();
});

test('a full load keeps what was reported and requested meanwhile', async () => {
  request(80);
  // The list says 20, but it was asked for before the report of 30 and the request for 90, so both
  // outlast it. When 90 times out, the target returns to the reported 30 and not to the listed 20.
  await listed([{ id: 'dim', state: { ...level(20, 5), power: { value: 1 } } }], () => {
    actions.capabilityStateChanged('dim', level(30, 6));
    request(90);
  });
  expect(shown()).toEqual({ pending: true, target: 90, value: 30 });
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  expect(shown()).toEqual({ pending: false, target: 30, value: 30 });
});

test.each<[string, StateMap]>([
  ['names no time', { level: { value: 0 } }],
  ['was made by a clock that is behind', level(0, 3)],
])('what was reported before a list was asked for gives way to it, also if it %s', async (_what, state) => {
  // The report claims second 60 and the list second 3 or none, yet the list wins because it was
  // asked for later. Order is judged by when things happened here, not by the home's clock.
  actions.capabilityStateChanged('dim', level(100, 60));
  await listed([{ id: 'dim', state }]);
  expect(shown().value).toBe(0);

  // Needed as a listener: it is this store that handles updateDeviceState and notes the report for
  // the comparison with the list.
  new DevicePluginStore();
  systemActions.updateDeviceState('lamp', level(100, 60));
  const ask = async () => [{ id: 'lamp', state }];
  replaceDeviceStates(await withMoment(ask));
  expect(entityCache.deviceConfigs.get('lamp')).toEqual(state);
});

test('a full load confirms a request, and old timers leave its states alone', async () => {
  request(80);
  await listed([{ id: 'dim', state: level(80, 7) }]);
  expect(shown()).toEqual({ pending: false, target: 80, value: 80 });
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  // One millisecond later the first request would have timed out. Its timer must not end the new
  // request for 40.
  request(40);
  vi.advanceTimersByTime(1);
  expect(shown()).toEqual({ pending: true, target: 40, value: 80 });
});

test('the states of one device are fetched anew, each property with a mark of its own', async () => {
  vi.mocked(getAllCapabilityStatesByDevice).mockResolvedValue([
    {
      id: 'dim',
      type: 'Dimmer',
      state: { ...level(5), power: { value: 7, lastChanged: '1970-01-01T00:00:00Z' } },
    },
  ]);
  await updateCapabilityStatesForDevice(entityCache.devices.get('lamp'));
  expect(entityCache.deviceStates.firstBy('capabilityId', 'dim')).toMatchObject({
    id: 'lamp',
    capabilityType: 'Dimmer',
    state: [{ stateEntity: level(5) }, { stateEntity: { power: { value: 7 } }, targetValue: 7 }],
  });
  // Level and power belong to one capability, but a request for one must not mark the other as
  // pending.
  request(9);
  expect(getCapabilityStateWithIdByName('lamp', 'power')?.pending).toBe(false);
});

test('an answer about one device leaves newer reports alone, and the cache of another account', async () => {
  const answer = [{ id: 'dim', type: 'Dimmer', state: level(5, 1) }];
  const account = vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  vi.mocked(getAllCapabilityStatesByDevice).mockImplementation(async () => {
    // The report comes in while the answer is under way, so 60 stays and the answer's 5 is
    // ignored.
    actions.capabilityStateChanged('dim', level(60, 2));
    return answer;
  });
  await updateCapabilityStatesForDevice(entityCache.devices.get('lamp'));
  expect(shown().value).toBe(60);

  vi.mocked(getAllCapabilityStatesByDevice).mockImplementation(async () => {
    // The account changes during the fetch. Writing the answer would put one account's states into
    // the cache of the next, so it has to be dropped.
    account.mockReturnValue('ben');
    entityCache.deviceStates.clear();
    return answer;
  });
  await updateCapabilityStatesForDevice(entityCache.devices.get('lamp'));
  expect(entityCache.deviceStates.all()).toEqual([]);
});

test('an empty report of a classic unit is published all the same', () => {
  setCurrentShc('3.0', staticConfig.generalStatic.SHC_TYPE.CLASSIC);
  // No property changes, but subscribers are still told that the capability reported.
  actions.capabilityStateChanged('dim', {});
  expect(heard).toHaveBeenCalledWith({ capabilityId: 'dim', properties: {} });
});

test('the cost of a report does not grow with the home', () => {
  const walked = vi.fn();
  const ids = Array.from({ length: 500 }, (_, index) => `c${index}`);
  entityCache.devices.setWith(
    ids.map((id) => device(`d${id}`, id)),
    ({ id }) => id,
  );
  const entries = getCapabilityStates(ids.map((id) => ({ id, state: level(0) })));
  for (const entry of entries) {
    const { capabilityId } = entry;
    // Counts each reading of the id. A search through the whole list would read about 500 of them
    // to reach the last entry.
    Object.defineProperty(entry, 'capabilityId', { get: () => (walked(), capabilityId) });
  }
  entityCache.deviceStates.set(entries);
  // The first report may walk the list once, for instance to build an index, so counting starts
  // after it.
  actions.capabilityStateChanged('c0', level(1));
  walked.mockReset();
  actions.capabilityStateChanged('c499', level(1));
  actions.capabilityStateChangeRequested(getCapabilityStateWithIdByName('dc499', 'level'), 2);
  expect(walked.mock.calls.length).toBeLessThan(20);
});
