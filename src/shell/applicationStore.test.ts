/*
 * Drives the application store by the actions that tell of sign-ins, pauses, outages and loads,
 * and checks its state, the calls to AppInit and the events that other listeners hear. One store
 * serves the whole file and is reset before each test, together with the account slots. Clock,
 * network flag, fetch and phone are fakes, so that pauses and outages pass at once and to the
 * millisecond. The loaders of AppInit are mocked and report nothing by themselves, so a test that
 * needs a loaded home sends initialized and statesLoaded itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { isUnread, noteUnread } from '../data/domain/unreadParts.ts';
import { isConnectionOpen, openWithoutWait } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, socketActions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import * as offlineQueue from '../data/transport/offlineQueue.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import type { LoginToken } from '../data/transport/tokenClaims.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { AppInit } from '../load/appInit.ts';
import { log } from '../log/log.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import * as userHelpers from '../signIn/userHelpers.ts';
import { ApplicationStore } from './applicationStore.ts';

// With the spy option a module keeps its real functions, which can then be watched or overridden
// one by one. The request queue is mocked without it, so its real functions don't run. Vitest
// moves these calls above the imports.
vi.mock('../data/events/webSocketConnection.ts', { spy: true });
vi.mock('../data/transport/offlineQueue.ts');
vi.mock('../signIn/userHelpers.ts', { spy: true });

const { APP_MAX_IDLE_TIME, SHORT_TIMEOUT, maxAccounts } = staticConfig.generalStatic;
/**
 * One object for all tests, so that network() can change onLine under the store. It has to be in
 * place before the store is built, whose first state depends on it.
 */
const phoneNetwork = { onLine: true, language: 'en' };
vi.stubGlobal('navigator', phoneNetwork);

const store = new ApplicationStore();
registerStore('application', store);
const heard: string[] = [];
listenTo({ onPause: () => heard.push('pause'), onResume: () => heard.push('resume') }, systemActions);
listenTo({ onLogout: () => heard.push('logout') }, actions);

/**
 * The claims sit in the middle part of the access token, so header and signature stay empty. "exp"
 * counts in seconds, hence the division; it lies an hour after the fake time of the call.
 */
const token = (sub: string, device: string | undefined = '0001'): LoginToken => ({
  access: `.${btoa(JSON.stringify({ sub, device, exp: Date.now() / 1000 + 3600 }))}.`,
  refresh: `of ${sub}`,
  expires: 3600,
});
/**
 * The asynchronous form also lets promise callbacks run between the timers. With 0 it serves to
 * let settled promises take effect.
 */
const later = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
const network = (onLine: boolean) => void (phoneNetwork.onLine = onLine);

let initialize: ReturnType<typeof vi.spyOn>;
let reinitialize: ReturnType<typeof vi.spyOn>;
let isDifferentUser: boolean | undefined;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-02T10:00:00Z') });
  vi.stubGlobal('navigator', phoneNetwork);
  // A request stays open for good unless a test brings its own fetch, so no chance answer or
  // failure changes the state.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  vi.stubGlobal('nativePhone', {
    device: { uuid: 'u' },
    secureStore: { get: async () => undefined, set: async () => {}, remove: async () => {} },
  });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  initialize = vi.spyOn(AppInit.prototype, 'initializeAppData').mockResolvedValue(undefined);
  reinitialize = vi.spyOn(AppInit.prototype, 'reinitializeAppData').mockResolvedValue(undefined);
  // Taken before the spy is set, so that the real setter still runs and the flag reaches the
  // instance as well as the test.
  const setter = AppInit.prototype.setIsDifferentUser;
  vi.spyOn(AppInit.prototype, 'setIsDifferentUser').mockImplementation(function (this: AppInit, flag) {
    isDifferentUser = flag;
    setter.call(this, flag);
  });
  vi.mocked(offlineQueue.withQueue).mockClear();
  vi.mocked(offlineQueue.withoutQueue).mockClear();
  network(true);
  entityCache.slots.set();
  store.reset();
  // Emptied in place, because the listeners above go on writing to this very array.
  heard.length = 0;
  isDifferentUser = undefined;
});
afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
});

/**
 * Brings the store to a fully loaded home. The last step counts too: without the states even a
 * short pause would end in a full load, as a test below shows.
 */
const signInAndLoad = (sub = 'Ann@x.de') => {
  systemActions.login(token(sub));
  systemActions.initialized();
  actions.statesLoaded();
};

test('a renewed token that names other rights has them read again', () => {
  const withRights = (user_permissions: string): LoginToken => ({
    access: `.${btoa(JSON.stringify({ sub: 'Ann', device: '0001', user_permissions }))}.`,
    refresh: 'r',
    expires: 3600,
  });
  const asked = vi.spyOn(userHelpers, 'readRightsAnew').mockResolvedValue();
  systemActions.login(withRights('FFF7'));
  systemActions.initialized();
  systemActions.login(withRights('FFF7'));
  // The second token names the same rights, FFF7, and gives no reason to ask. The third changes
  // them to 0F01.
  expect(asked).not.toHaveBeenCalled();
  systemActions.login(withRights('0F01'));
  expect(asked).toHaveBeenCalledOnce();
});

test('signing in installs the token at once and opens a slot for the account', () => {
  systemActions.login(token('Ann@x.de'));
  // The current user is kept in lower case, while the slot below keeps the spelling of the token.
  expect(store.state).toMatchObject({ loggedIn: true, currentUser: 'ann@x.de', serialNumber: '0001' });
  expect(Credentials.refreshToken).toBe('of Ann@x.de');
  expect(entityCache.credentials.get()?.refresh).toBe('of Ann@x.de');
  expect(entityCache.slots.get()).toEqual({
    'Ann@x.de': { config: -1, serial: '0001', seen: '2027-01-02T10:00:00.000Z' },
  });
  expect(isDifferentUser).toBe(true);
});

test('another account in between makes a different user, a token refresh does not undo it', async () => {
  for (const sub of ['a', 'b', 'a']) {
    systemActions.login(token(sub));
    await later(1000);
  }
  expect(isDifferentUser).toBe(true);
  // A token refresh looks like another sign-in of the same account. Before the load is done it
  // must not clear the flag, or the load would take the data of "b" for those of "a".
  systemActions.login(token('a'));
  expect(isDifferentUser).toBe(true);
  // Once the load has finished, the next token of the same account may clear the flag.
  systemActions.initialized();
  systemActions.login(token('a'));
  expect(isDifferentUser).toBe(false);
});

test('the least recently seen account gives way, never the one that signs in', async () => {
  const destroy = vi.spyOn(entityCache, 'destroy').mockResolvedValue();
  for (let i = 0; i < maxAccounts; i++) {
    systemActions.login(token(`user${i}`));
    // No time passes after user0, so user0 and user1 are seen at the same moment; the one that
    // came first gives way.
    if (i > 0) await later(1000);
  }
  // Set back by years, the clock makes the new account look like the one seen longest ago. It must
  // stay all the same.
  vi.setSystemTime(new Date('2020-01-01T00:00:00Z'));
  systemActions.login(token('new'));
  expect(destroy.mock.calls).toEqual([['user0']]);
  const accounts = Object.keys(entityCache.slots.get()!);
  expect(accounts).toHaveLength(maxAccounts);
  expect(accounts).toContain('new');
});

test('the home counts as loaded until account or unit change', () => {
  // Nobody is signed in yet, so the report of a finished load has no effect.
  systemActions.initialized();
  expect(store.state.initialized).toBe(false);
  signInAndLoad();
  systemActions.login(token('Ann@x.de'));
  expect(store.state.initialized).toBe(true);
  // The same account with another unit: what was loaded belongs to unit 0001 and no longer counts.
  systemActions.login(token('Ann@x.de', '0002'));
  expect(store.state.initialized).toBe(false);
});

test('a load starts for a signed-in user or by force, and not twice', () => {
  systemActions.initialize();
  expect(initialize).not.toHaveBeenCalled();
  systemActions.initialize(true);
  expect(initialize).toHaveBeenCalledOnce();
  signInAndLoad();
  // Force makes up for the lack of a user, but does not load a home that is loaded already.
  systemActions.initialize(true);
  expect(initialize).toHaveBeenCalledOnce();
});

test('a load under way is stopped by the next one, which still knows of the different user', () => {
  const stop = vi.spyOn(AppInit.prototype, 'stopInit');
  // The mocked load does nothing, so it has to mark itself as begun; otherwise the next one would
  // find nothing to stop.
  const first = initialize.mockImplementationOnce(async function (this: AppInit) {
    this.initStarted = true;
  });
  systemActions.login(token('Ann@x.de'));
  systemActions.initialize();
  systemActions.initialize();
  expect(stop.mock.calls).toEqual([['New (re)init flow will start, cancelling the old one.']]);
  // Vitest keeps the "this" of each call, here the two AppInit instances. The second is a new one
  // and has to take the flag over from the first.
  const [old, fresh] = first.mock.contexts as AppInit[];
  expect(fresh).not.toBe(old);
  expect(fresh!.isDifferentUser).toBe(true);
});

test('a lost network pauses the app and parks requests, its return undoes both', async () => {
  signInAndLoad();
  network(false);
  systemActions.appDisconnected();
  expect(store.state).toMatchObject({ online: false, active: false, inBackground: false });
  expect(offlineQueue.withQueue).toHaveBeenCalledOnce();
  await later(5000);
  expect(store.state.online).toBe(false);
  network(true);
  // Counted from the loss, the app is back after exactly 10,500 ms: 5,000 without network, then
  // 5,499 and 1 with it.
  await later(5499);
  expect(store.state.online).toBe(false);
  await later(1);
  expect(store.state).toMatchObject({ online: true, active: true, pending: {} });
  expect(offlineQueue.withoutQueue).toHaveBeenCalledOnce();
  // Time enough to show that neither pause nor resume is told a second time.
  await later(20_000);
  expect(heard).toEqual(['pause', 'resume']);
});

test('started without network, the app comes back by itself', async () => {
  network(false);
  // Builds the first state again while the network is gone, as a start without network does.
  store.reset();
  expect(store.state.online).toBe(false);
  network(true);
  await later(5500);
  expect(store.state.online).toBe(true);
});

test('a load that failed without connection is repeated with it, while the user is asked whether to', async () => {
  // The store is handed this object itself, so the test can add the open question later by a push.
  const takeOver = { state: { takeovers: [] as object[] } };
  registerStore('takeOver', takeOver as never);
  initialize.mockImplementation(async function (this: AppInit) {
    this.initFailed = true;
  } as never);
  systemActions.login(token('Ann'));
  systemActions.initialize();
  const reconnect = () => {
    socketActions.disconnected();
    socketActions.connected();
    return later(1000);
  };
  // The load has failed, but no LoginError is open, so a new connection alone does not repeat it.
  await reconnect();
  expect(initialize).toHaveBeenCalledTimes(1);
  takeOver.state.takeovers.push({ id: 'LoginError' });
  await reconnect();
  expect(initialize).toHaveBeenCalledTimes(2);
});

test('while the event stream is refused or does not open, the app looks for alarms by itself', async () => {
  // Takes chance out of the waiting times, so that the questions can be counted exactly.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  registerStore('message', { state: { messages: [] } } as never);
  let seconds = 0;
  // Reads "seconds" at each call, so that raising it later slows down the answers from then on.
  const asked = vi.fn(async (_address: string) => {
    await delay(seconds * 1000).promise;
    return Response.json([]);
  });
  vi.stubGlobal('fetch', asked);
  const questions = () => asked.mock.calls.filter(([address]) => address.endsWith('/message')).length;
  signInAndLoad();
  socketActions.overdue();
  await later(31_000);
  expect(questions()).toBe(1);
  noteUnread('locations', true);
  socketActions.disconnected();
  // Three questions in these 31 seconds, where the 31 before brought one. The part noted as unread
  // is read along the way.
  await later(31_000);
  expect(questions()).toBe(4);
  expect(isUnread('locations')).toBe(false);
  // Busy, it is heard in the end, and never asked twice at once.
  seconds = 25;
  // With answers that take 25 seconds, 80 seconds hold four more questions, since a new one waits
  // for the answer to the last.
  await later(80_000);
  expect(questions()).toBe(8);
  // An open stream makes the questions needless: the count stays at 8 for another 100 seconds.
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  await later(100_000);
  expect(questions()).toBe(8);
  vi.mocked(isConnectionOpen).mockReset();
});

test('once an outage is over the event stream comes at once; where none gets through, it goes on waiting', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  registerStore('message', { state: { messages: [] } } as never);
  let failures = 0;
  // Rejects as many requests as "failures" says, with the TypeError that fetch gives for a lost
  // network, and answers afterwards. The count goes on falling below zero, and the answers go on
  // too.
  vi.stubGlobal('fetch', async () => (failures-- > 0 ? Promise.reject(new TypeError()) : Response.json([])));
  signInAndLoad();
  vi.mocked(openWithoutWait).mockClear();
  socketActions.disconnected();
  await later(100_000);
  // A slow answer, or a weak line.
  failures = 1;
  await later(100_000);
  expect(openWithoutWait).not.toHaveBeenCalled();
  // A single failure did not count as an outage. Four in a row do, and the first answer after them
  // opens the stream, once.
  failures = 4;
  await later(200_000);
  expect(openWithoutWait).toHaveBeenCalledOnce();
});

test('an event stream that opens while offline takes the road that empties the request queue', async () => {
  signInAndLoad();
  systemActions.appDisconnected();
  socketActions.connected();
  // The open stream alone does not put the app online. That follows half a second later, by the
  // way that also calls withoutQueue.
  expect(store.state.online).toBe(false);
  await later(500);
  expect(store.state.online).toBe(true);
  expect(offlineQueue.withoutQueue).toHaveBeenCalledOnce();
});

// The limit itself still counts as short; one millisecond more makes the load a full one.
test.each([
  [APP_MAX_IDLE_TIME, false],
  [APP_MAX_IDLE_TIME + 1, true],
])('a pause of %i ms loads everything again: %s', async (milliseconds, isFull) => {
  signInAndLoad();
  systemActions.pause(true);
  expect(store.state).toMatchObject({ active: false, inBackground: true, pending: { active: true } });
  await later(milliseconds);
  systemActions.resume(false);
  expect(reinitialize).toHaveBeenCalledExactlyOnceWith(isFull);
  await later(0);
  // After a full load the overlay stays, because the mocked load never reports its states. After a
  // short pause it goes as soon as the load's promise is settled.
  expect(store.state).toMatchObject({
    active: !isFull,
    inBackground: false,
    pending: isFull ? { active: true } : {},
  });
});

test.each([
  ['the states', () => actions.statesLoaded(false)],
  ['another load', () => vi.spyOn(AppInit.prototype, 'isInitStarted').mockReturnValue(true)],
])('a short pause that has cut off %s loads everything again', (_what, begin) => {
  signInAndLoad();
  begin();
  // No time passes between pause and resume, so idleness cannot be the reason for the full load.
  systemActions.pause(true);
  systemActions.resume(false);
  expect(reinitialize).toHaveBeenCalledExactlyOnceWith(true);
});

test('a second pause still tells that the app is in the background, and the first one counts for idleness', async () => {
  signInAndLoad();
  systemActions.pause();
  await later(APP_MAX_IDLE_TIME);
  systemActions.pause(true);
  expect(store.state).toMatchObject({ inBackground: true, pending: {} });
  // Now the idle time is one millisecond over the limit when counted from the first pause, but a
  // single millisecond from the second.
  await later(1);
  systemActions.resume(false);
  expect(reinitialize).toHaveBeenCalledWith(true);
});

test('a phone put away while the app resumes stays in the background', async () => {
  signInAndLoad();
  systemActions.pause(true);
  // Holds the resume open, so that the second pause falls into the middle of it. Its late end must
  // not overwrite what that pause has set.
  const reopened = Promise.withResolvers<undefined>();
  reinitialize.mockReturnValueOnce(reopened.promise);
  systemActions.resume(false);
  systemActions.pause(true);
  reopened.resolve(undefined);
  await later(0);
  expect(store.state.inBackground).toBe(true);
});

test('a short pause leaves the overlay of a reset where it is', async () => {
  signInAndLoad();
  actions.resetShc();
  actions.changePendingState(true);
  systemActions.pause(true);
  systemActions.resume(false);
  await later(0);
  // The resume would normally take the overlay away. Here it belongs to the reset, which ends it
  // itself by changePendingState(false).
  expect(store.state).toMatchObject({ active: true, pending: { active: true } });
  actions.changePendingState(false);
  expect(store.state.pending).toEqual({});
});

test('a resume that finds the network gone settles that first', () => {
  signInAndLoad();
  systemActions.pause(true);
  network(false);
  systemActions.resume(false);
  expect(store.state).toMatchObject({ inBackground: false, online: false });
  // Without network a load would fail, so the store turns to the outage first.
  expect(reinitialize).not.toHaveBeenCalled();
});

test('a sign-in that the key store could not give at the start is there after a look into another app', async () => {
  vi.spyOn(Credentials, 'ready').mockImplementation((callback) => callback());
  await later(0);
  const { secureStore } = globalThis.nativePhone!;
  const remove = vi.spyOn(secureStore!, 'remove');
  const get = vi.spyOn(secureStore!, 'get').mockRejectedValue(new Error('locked'));
  const lookAway = async () => {
    systemActions.pause(true);
    systemActions.resume(false);
    await later(0);
  };
  // The key store refuses to answer, which is not the same as having no sign-in: nothing is
  // removed, and the app becomes active without an overlay.
  await lookAway();
  expect(store.state).toMatchObject({ active: true, pending: {} });
  expect(remove).not.toHaveBeenCalled();
  get.mockResolvedValue(JSON.stringify(token('Ann')));
  // The next return to the app reads the key store again, and this time finds the token.
  await lookAway();
  expect(NavigationHistoryCache.getHistoryObj().location.pathname).toBe('/auth');
  expect(entityCache.credentials.get()?.refresh).toBe('of Ann');
  expect(heard).not.toContain('logout');
});

test('signing out runs once, waits for the capabilities, and leaves nobody signed in', async () => {
  signInAndLoad();
  // Holds the sign-out open, so that the state in the middle of it can be checked. The other
  // capability rejects, which must not stop the sign-out.
  const { promise, resolve } = Promise.withResolvers<void>();
  const signOff = vi.spyOn(platformAdapter.capabilities.pushNotifications, 'logout').mockReturnValue(promise);
  vi.spyOn(platformAdapter.capabilities.system, 'logout').mockRejectedValue(new Error('refused'));
  actions.logout();
  actions.logout();
  await later(0);
  expect(signOff).toHaveBeenCalledOnce();
  // While the capabilities are at work the user still counts as signed in and the access token
  // remains; the stored credentials are already gone.
  expect([store.state.loggedIn, store.state.pending.active]).toEqual([true, true]);
  expect(Credentials.accessToken).toBeDefined();
  // The app may be closed here, and must not sign in again at the next start.
  expect(entityCache.credentials.get()).toBeUndefined();
  resolve();
  await later(0);
  expect(store.state).toMatchObject({ loggedIn: false, initialized: false, pending: {} });
  expect([Credentials.accessToken, entityCache.credentials.get()]).toEqual([undefined, undefined]);
  // A load may report its end after the sign-out, and must not mark the home as loaded then.
  systemActions.initialized();
  expect(store.state.initialized).toBe(false);
});

test('during a sign-out neither coming back to the app nor a timer shows the home again', async () => {
  signInAndLoad();
  const update = vi.spyOn(AppInit.prototype, 'updateShcData').mockResolvedValue();
  const { promise, resolve } = Promise.withResolvers<void>();
  vi.spyOn(platformAdapter.capabilities.pushNotifications, 'logout').mockReturnValue(promise);
  // Stays unfinished until resolve() below, so everything in between falls into a running
  // sign-out.
  actions.logout();
  systemActions.pause(true);
  systemActions.resume(false);
  systemActions.reinitialize();
  systemActions.updateShcData();
  // A loaded home would not be loaded twice anyway.
  actions.deinitialize();
  systemActions.initialize(true);
  await later(0);
  for (const load of [initialize, reinitialize, update]) expect(load).not.toHaveBeenCalled();
  expect(store.state.pending.active).toBe(true);
  resolve();
  await later(0);
  // The resume was not lost on the store: the app is active and in the foreground, though nothing
  // was loaded.
  expect(store.state).toMatchObject({ loggedIn: false, active: true, inBackground: false, pending: {} });
});

test('a capability that never answers holds the sign-out up for a while only', async () => {
  signInAndLoad();
  vi.spyOn(platformAdapter.capabilities.pushNotifications, 'logout').mockReturnValue(new Promise(() => {}));
  actions.logout();
  // The capability stays silent for good, so the limit alone ends the wait, at exactly
  // SHORT_TIMEOUT.
  await later(SHORT_TIMEOUT - 1);
  expect(store.state.loggedIn).toBe(true);
  await later(1);
  expect(store.state.loggedIn).toBe(false);
});

test('the side menu opens on narrow screens, and closes when the screen grows', () => {
  // The widest screen that still counts as narrow. At 1025 the store closes the menu and ignores
  // the wish to open it.
  vi.stubGlobal('innerWidth', 1024);
  actions.showMenu();
  expect(store.state.showMenu).toBe(true);
  vi.stubGlobal('innerWidth', 1025);
  actions.sizeChanged();
  expect(store.state).toMatchObject({ largeScreen: true, showMenu: false });
  actions.showMenu();
  expect(store.state.showMenu).toBe(false);
});
