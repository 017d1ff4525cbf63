/*
 * Checks how the app, with its home already loaded, reads again what it may have missed. The back
 * end's functions are mocked, `heard` records the actions that result, and real stores for
 * messages and products show what is kept. Before each test the cache, the unit's status and the
 * answers agree, so that a test changes just the part it is about. The clock is fake: waits
 * between repeated questions pass by advancing it, and the counts of calls show whether something
 * was asked again or given up.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import * as account from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import * as home from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import { MessageStore } from '../messages/messageStore.ts';
import { ProductsStore } from '../plugins/productsStore.ts';
import type { Message } from '../records/records.ts';
import { catchUp, catchUpWithLoad, homeNotLoaded } from './catchUp.ts';

vi.mock('../data/events/webSocketConnection.ts');
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');
vi.mock('../data/transport/accountOperations.ts');

/**
 * Changed by the tests: with `statesLoaded` false a load is still under way.
 */
const application = { statesLoaded: true };
registerStore('application', { state: application } as never);
registerStore('shc', { state: { connected: true } } as never);
const products = new ProductsStore();
registerStore('products', products);
const messages = new MessageStore();
registerStore('message', messages);

const heard = {
  onCheckShc: vi.fn(),
  onShcDisconnected: vi.fn(),
  onRefreshUserStorage: vi.fn(),
  onSetHome: vi.fn(),
  onChangeMember: vi.fn(),
  onUpdateHomeState: vi.fn(),
  onUpdateMemberState: vi.fn(),
  onSetDeviceStates: vi.fn(),
  onNewNotification: vi.fn(),
  onDeleteTakeOver: vi.fn(),
};
listenTo(heard, actions, systemActions);

/**
 * The second has to be a single digit, as the zero before it is fixed. A higher one makes the
 * newer report: `at(3, …)` is later than `at(2, …)`.
 */
const at = (second: number, value: unknown) => ({ value, lastChanged: `2026-01-05T08:00:0${second}.000Z` });
/**
 * Namespace and type fit the template `Lamps.ORX-Battery` that is put into the cache before each
 * test.
 */
const message = (id: string, read = false): Message => ({
  id,
  type: '/message/Battery',
  namespace: 'Lamps.ORX',
  read,
  timestamp: at(0, 0).lastChanged,
});
/**
 * Holds for all later questions until it is set again. The version is compared with that of the
 * loaded home, which is 5 at the start of a test.
 */
const status = (configVersion: number, connected = true) =>
  vi.mocked(home.getControllerStatus).mockResolvedValue({ gateway: { connected, configVersion } });
/**
 * Lets pending promises finish without moving the clock, so a repeat that still has to wait
 * doesn't happen yet.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const shown = () =>
  messages.state.messages.map(({ message: { id, read } }) => `${id} ${read ? 'read' : 'new'}`);

beforeEach(async () => {
  vi.useFakeTimers();
  // Also drops the answers that the last test set or left unused, so the defaults have to follow
  // it.
  vi.resetAllMocks();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('unit');
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  application.statesLoaded = true;
  // Version 5 and hash `old` are what the mocked back end reports below: by default nothing has
  // changed, and neither the home nor the products need loading.
  entityCache.slots.set({ anna: { config: 5, serial: '', seen: '', productHash: 'old' } });
  entityCache.messagesTemplate.set({ 'Lamps.ORX-Battery': { metadata: {}, localisation: {} } as never });
  status(5);
  vi.mocked(home.getAllDeviceStates).mockResolvedValue([]);
  vi.mocked(home.getAllCapabilityStates).mockResolvedValue([]);
  vi.mocked(home.getAllMessages).mockResolvedValue([]);
  vi.mocked(home.getProductHash).mockResolvedValue({ hash: 'old' });
  vi.mocked(account.getHomeState).mockResolvedValue({ mode: at(1, 'Auto') });
  vi.mocked(account.getMemberState).mockResolvedValue({ active: at(1, true) });
  vi.mocked(account.getHome).mockResolvedValue({ id: 'h', config: {} });
  vi.mocked(account.getAllMembers).mockResolvedValue([{ id: 'm', config: {} }]);
  void entityCache.products.set([{ type: 'Old', version: '1' }]);
  void entityCache.home.set({ id: 'h', config: {} });
  void entityCache.homeMembers.set([{ id: 'm', config: {} }]);
  // Each test starts from a home just loaded with version 5. What this causes has to be finished
  // before the calls are cleared, or it would count for the test. Clearing keeps the answers.
  catchUpWithLoad(5);
  await settle();
  vi.clearAllMocks();
});

test('all that events tell is read again, but not while a load does so, or the account has no home', async () => {
  application.statesLoaded = false;
  catchUp();
  // Good for a single read, so the third `catchUp` finds `unit` again.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValueOnce('');
  application.statesLoaded = true;
  catchUp();
  await settle();
  expect(home.getControllerStatus).not.toHaveBeenCalled();
  catchUp();
  await settle();
  expect(heard.onUpdateHomeState).toHaveBeenCalledExactlyOnceWith({ mode: at(1, 'Auto') });
  expect(heard.onUpdateMemberState).toHaveBeenCalledExactlyOnceWith('m', { active: at(1, true) });
  expect(heard.onSetDeviceStates).toHaveBeenCalledOnce();
  // Nobody need decide any more what to do without them.
  expect(heard.onDeleteTakeOver).toHaveBeenCalledWith('StatesQuestion');
  expect(heard.onRefreshUserStorage).toHaveBeenCalledOnce();
  // The hash is still `old`, and the version below still 5.
  expect(home.getAvailableProducts).not.toHaveBeenCalled();
  expect(heard.onCheckShc).not.toHaveBeenCalled();
});

test('an answer that the app cannot take is not asked for again', async () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  // Without `gateway` the answer ends in a TypeError. Asking again would bring the same, so it is
  // logged once and left.
  vi.mocked(home.getControllerStatus).mockResolvedValue({} as never);
  catchUp();
  await vi.advanceTimersByTimeAsync(1_000_000);
  expect(home.getControllerStatus).toHaveBeenCalledOnce();
  expect(error).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('status'), expect.any(TypeError));
});

test('what fails is asked for again, until the stream is closed or the user has left', async () => {
  vi.mocked(account.getHomeState).mockRejectedValue({ errorcode: 1 });
  const session = vi.spyOn(Credentials, 'session', 'get').mockReturnValue(1);
  // Counts only the questions sent within the given time, as the earlier calls are cleared first.
  const asked = async (milliseconds: number) => {
    vi.mocked(account.getHomeState).mockClear();
    await vi.advanceTimersByTimeAsync(milliseconds);
    return vi.mocked(account.getHomeState).mock.calls.length;
  };
  catchUp();
  expect(await asked(100_000)).toBeGreaterThan(3);
  // The messages were answered the first time; only the question that failed is repeated.
  expect(home.getAllMessages).toHaveBeenCalledOnce();
  // The new one takes the place of the old one.
  catchUp();
  await settle();
  // The new run has asked during `settle`. A timer left from the old one could still fire within
  // these 500 ms.
  expect(await asked(500)).toBe(0);
  vi.mocked(isConnectionOpen).mockReturnValue(false);
  expect(await asked(1_000_000)).toBe(0);
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  catchUp();
  // Changes right after the call, before an answer could arrive, and from then on the home state
  // isn't asked for.
  session.mockReturnValue(2);
  expect(await asked(1_000_000)).toBe(0);
});

// The number tells the two groups apart: 1 means given up after the first failure, 3 means asked
// again after both failures. The status only serves the test's title.
test.each([
  ['404', 'entityNotFound', 1],
  ['403', 'accessNotAllowed', 1],
  ['400', 'userHasNoShc', 1],
  ['401', 'tokenLifeTimeExpired', 3],
  ['408', 'serviceTimeout', 3],
  ['503', 'serviceBusy', 3],
] as const)('after "%s" (%s) a question is sent %i times in all', async (_status, name, times) => {
  // Two failures, after which the default answer applies; the third question is therefore the
  // last.
  vi.mocked(account.getMemberState)
    .mockRejectedValueOnce({ errorcode: staticConfig.errorCodes[name] })
    .mockRejectedValueOnce({ errorcode: staticConfig.errorCodes[name] });
  catchUp();
  await vi.advanceTimersByTimeAsync(1_000_000);
  expect(account.getMemberState).toHaveBeenCalledTimes(times);
});

test('a household that the load has failed to get is asked for until it is there', async () => {
  vi.mocked(account.getAllMembers).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.serviceBusy });
  // Has to be noted before `catchUpWithLoad`, which then asks for these parts although the load is
  // over.
  noteUnread('household', true);
  noteUnread('members', true);
  catchUpWithLoad(5);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(heard.onSetHome).toHaveBeenCalledExactlyOnceWith({ id: 'h', config: {} });
  expect(heard.onChangeMember).toHaveBeenCalledExactlyOnceWith({ id: 'm', config: {} });
  expect(heard.onUpdateMemberState).toHaveBeenCalledExactlyOnceWith('m', { active: at(1, true) });
});

test('a changed configuration has the home loaded again, also when an event tells a newer one meanwhile', async () => {
  // The first question fails, so only its repeat meets version 7.
  vi.mocked(home.getControllerStatus).mockRejectedValueOnce({ errorcode: 1 });
  catchUp();
  // Cache and status now agree on 7, and still the home must be loaded: what counts is the 5 it
  // was loaded with.
  entityCache.slots.set({ anna: { config: 7, serial: '', seen: '' } });
  status(7);
  await vi.advanceTimersByTimeAsync(5000);
  expect(heard.onCheckShc).toHaveBeenCalledOnce();

  // Tells that the home was loaded with 7, so the next `catchUp` finds no difference and the count
  // stays at 1.
  catchUpWithLoad(7);
  catchUp();
  await settle();
  expect(heard.onCheckShc).toHaveBeenCalledOnce();
  // The load that was asked for has failed. The same version 7 therefore leads to a second
  // request.
  homeNotLoaded();
  catchUp();
  await settle();
  expect(heard.onCheckShc).toHaveBeenCalledTimes(2);
  status(7, false);
  catchUp();
  await settle();
  expect(heard.onShcDisconnected).toHaveBeenCalledOnce();
});

test('a list that the home was opened without has it loaded again if it has changed, and only once', async () => {
  const hall = { id: 'hall', config: { name: 'Hall' } };
  // Returns the sum since the test began, not the calls of this round: 0, 1, 1, 2 means that the
  // second and the fourth round each asked for a load.
  const openWithout = async (answer: () => Promise<(typeof hall)[]>) => {
    vi.mocked(home.getAllLocations).mockImplementation(answer);
    noteUnread('locations', true);
    catchUpWithLoad(5);
    await vi.advanceTimersByTimeAsync(600_000);
    return heard.onCheckShc.mock.calls.length;
  };
  const outage = () => Promise.reject({ errorcode: staticConfig.errorCodes.brokenPipe });
  expect(await openWithout(outage)).toBe(0);
  // Fewer than 15 questions in ten minutes: the waits don't stay short during an outage.
  expect(vi.mocked(home.getAllLocations).mock.calls.length).toBeLessThan(15);
  expect(await openWithout(async () => [hall])).toBe(1);
  // It comes too late for that load, too.
  expect(await openWithout(async () => [hall])).toBe(1);
  // An event has told what the answer doesn't know yet.
  const late = async () => {
    // Written while the answer is under way. The list is the same `[hall]` as before, yet this
    // time the home is loaded again.
    entityCache.locations.define('attic', hall);
    return [hall];
  };
  expect(await openWithout(late)).toBe(2);
});

test('a changed list that comes when the phone was put away has the home loaded on return', async () => {
  vi.mocked(home.getAllLocations).mockResolvedValue([{ id: 'new', config: {} }]);
  noteUnread('locations', true);
  catchUpWithLoad(5);
  await settle();
  expect(heard.onCheckShc).toHaveBeenCalledOnce();
  // Nobody has loaded it.
  catchUp();
  await settle();
  // No `catchUpWithLoad` came between, so the request still stands and is repeated. After a load
  // with the same list it wouldn't be, as the test above shows.
  expect(heard.onCheckShc).toHaveBeenCalledTimes(2);
});

test.each([
  ['states', home.getAllCapabilityStates],
  ['names', home.getControllerStatus],
])('a service for %s that was down alone for an hour is heard within three minutes', async (_, ask) => {
  // The longest waits there are.
  vi.spyOn(Math, 'random').mockReturnValue(0.99);
  const asked = vi.mocked<() => Promise<unknown>>(ask);
  // Only this service fails; the others keep their default answers.
  asked.mockRejectedValue({ errorcode: staticConfig.errorCodes.serviceUnavailable });
  catchUp();
  await vi.advanceTimersByTimeAsync(3_600_000);
  const before = asked.mock.calls.length;
  // Every open app asks it.
  expect(before).toBeLessThan(45);
  // Together the two bounds hold the waits from both sides: fewer than 45 questions in 3600 s need
  // waits of more than a minute, while none may last longer than 180 s.
  await vi.advanceTimersByTimeAsync(180_000);
  expect(asked.mock.calls.length).toBeGreaterThan(before);
});

test('in an outage only states, messages and status are asked for; the first answer has all else read', async () => {
  const outage = { errorcode: staticConfig.errorCodes.serviceUnavailable };
  for (const ask of [home.getAllMessages, home.getControllerStatus, home.getAllCapabilityStates]) {
    vi.mocked<() => Promise<unknown>>(ask).mockRejectedValue(outage);
  }
  catchUp();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(account.getHomeState).not.toHaveBeenCalled();
  // There may be an alarm.
  expect(vi.mocked(home.getAllMessages).mock.calls.length).toBeGreaterThan(30);
  const before = vi.mocked(home.getAllCapabilityStates).mock.calls.length;
  // One service recovers while the other two still fail. Its answer alone is enough for the home
  // state to be read and the capability states to be tried again ahead of their long wait.
  vi.mocked(home.getAllMessages).mockResolvedValue([]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(account.getHomeState).toHaveBeenCalledOnce();
  expect(vi.mocked(home.getAllCapabilityStates).mock.calls.length).toBeGreaterThan(before);
});

test('messages follow the back end, and what a tap or an event does meanwhile stands', async () => {
  // All five are unread, and the calls they cause are cleared below, so that only notifications of
  // the second round count.
  vi.mocked(home.getAllMessages).mockResolvedValue(['a', 'b', 'c', 'd', 'e'].map((id) => message(id)));
  catchUp();
  await settle();
  vi.clearAllMocks();
  // Runs when the question is sent: the tap on `c` and the removal of `d` fall between question
  // and answer, and the answer knows of neither.
  vi.mocked(home.getAllMessages).mockImplementation(async () => {
    actions.markMessageAsRead('c');
    actions.deleteMessage('d');
    return [message('a'), message('b', true), message('c'), message('d'), message('new')];
  });
  catchUp();
  await settle();
  // `b` takes over the read mark of the back end, and `e` goes because the answer lacks it. `c`
  // stays read and `d` stays away, although the answer says otherwise.
  expect(shown()).toEqual(['a new', 'b read', 'c read', 'new new']);
  // Nobody is told of a message twice.
  expect(heard.onNewNotification.mock.calls.map(([record]) => record.message.id)).toEqual(['new']);
});

test('an answer about the unit that the account had before is dropped', async () => {
  vi.mocked(home.getAllMessages).mockResolvedValueOnce([message('a')]);
  catchUp();
  await settle();
  vi.clearAllMocks();
  catchUp();
  // The question was sent for `unit`, and its answer arrives when the account has `next`. The
  // default answer is an empty list; had it been taken, `a` would be gone.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('next');
  await settle();
  expect(shown()).toEqual(['a new']);
  expect(heard.onSetDeviceStates).not.toHaveBeenCalled();
});

test('a device state that an event told meanwhile stands', async () => {
  new DevicePluginStore();
  entityCache.deviceConfigs.set({ d: { signal: at(1, 'weak') } });
  vi.mocked(home.getAllDeviceStates).mockImplementation(async () => {
    systemActions.updateDeviceState('d', { battery: at(3, 'low') });
    return [{ id: 'd', state: { battery: at(2, 'full'), signal: at(2, 'good') } }];
  });
  catchUp();
  await settle();
  // Decided for each property by `lastChanged`: the battery keeps the event's report of second 3
  // over the answer's of second 2, while the signal of second 2 replaces the cached one of second
  // 1.
  expect(heard.onSetDeviceStates).toHaveBeenCalledExactlyOnceWith([
    { id: 'd', state: { battery: at(3, 'low'), signal: at(2, 'good') } },
  ]);
});

test('products are fetched when they have changed, and again when an event changes one meanwhile', async () => {
  const named = (type: string) => ({ type, version: '1' });
  vi.mocked(home.getProductHash).mockResolvedValue({ hash: 'new' });
  // The first answer lacks `B`, which an event changes while it is under way. Taking that answer
  // as final would lose `B`, so the list is fetched a second time.
  vi.mocked(home.getAvailableProducts)
    .mockImplementationOnce(async () => {
      systemActions.changeProduct(named('B'));
      return [named('A')];
    })
    .mockResolvedValue([named('A'), named('B')]);
  catchUp();
  await vi.advanceTimersByTimeAsync(5000);
  expect(products.state.products).toEqual([named('A'), named('B')]);
  // Once the new hash is stored, the next comparison finds no change and the products needn't be
  // fetched.
  expect(entityCache.slots.get()!.anna!.productHash).toBe('new');
});
