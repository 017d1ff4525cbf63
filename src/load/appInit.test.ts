/*
 * Runs AppInit against a scripted back end and checks what it asks, what it raises and what stays
 * in the entity cache. Each mocked operation writes its name into requests and takes its reply
 * from answers; each action writes its name into raised and its arguments into arguments_. A test
 * therefore changes answers first, starts a load, waits for the background work and then compares
 * these records. The set-up before each test restores the replies, the account and the cache,
 * while the registered stores and the listener are shared by the whole run.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot } from '../data/domain/accountSlot.ts';
import { getShcType, resetCurrentShc } from '../data/domain/currentShc.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { isConnectionOpen, openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { LocalDatabase } from '../data/storage/localDatabase.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, loadActions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import * as accountOperations from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import * as dataOperations from '../data/transport/dataOperations.ts';
import * as homeOperations from '../data/transport/homeOperations.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { AppInit } from './appInit.ts';
import { catchUp, readPluginIndex } from './catchUp.ts';
import { readPart } from './homeParts.ts';

// Vitest hoists these calls above the imports, so AppInit and its helpers already receive the
// mocks when they are loaded.
vi.mock('../data/transport/homeOperations.ts');
vi.mock('../data/transport/dataOperations.ts');
vi.mock('../data/transport/accountOperations.ts');
vi.mock('../data/events/webSocketConnection.ts');
vi.mock('../signIn/accountRedirects.ts');
vi.mock('../signIn/platformAdapter.ts', () => ({
  platformAdapter: { refreshToken: vi.fn(), isApp: true, name: 'Android', capabilities: {} },
}));
vi.mock('../pluginApi/pluginEvaluator.ts', () => ({
  loadPluginEnvironment: async () => {},
  checkSignatures: async () => {},
  isTrusted: () => true,
  isInForce: () => false,
  // Each evaluated bundle claims the same device, Demo.ORX.Plug.1.0, whatever its id, so Plug and
  // Later both fit the device called plug. The kind of the unit is read when a bundle is
  // evaluated, not when the mock is set up, which lets a test see for which kind a script ran.
  evaluate: (raw: object) => ({
    ...raw,
    SupportedDevices: [{ DeviceUid: 'Demo.ORX.Plug.1.0' }],
    hasRunFor: getShcType(),
  }),
}));
vi.mock('../data/storage/localDatabase.ts');

const { errorCodes, generalStatic, constants } = staticConfig;
const { SHC_QUOREL, SHC_TYPE, SHC_VERSIONS } = generalStatic;

// The back end: what each operation answers, and what was asked.
let answers: Record<string, unknown>;
/**
 * Names are kept in the order of the calls, so tests can compare sequences as well as presence.
 */
let requests: string[];
const operations = { ...homeOperations, ...dataOperations, ...accountOperations };

/**
 * The name is noted before the reply is made, so even a request that hangs or fails leaves a
 * trace. The reply is looked up at each call, which lets a test replace it halfway through a load.
 * A function is run and may reject, wait or change the answers; a plain value is cloned, so what
 * the app does to its copy does not reach the next reply.
 */
const answer = (name: string) => async () => {
  requests.push(name);
  const given = answers[name];
  return typeof given === 'function' ? given() : structuredClone(given);
};
/**
 * Gives a function and not a promise: the rejection comes into being only when the operation is
 * called, so a reply that nobody asks for causes no unhandled rejection.
 */
const fail = (errorcode: number) => () => Promise.reject({ errorcode });

// What the app hears.
let raised: string[];
/**
 * Holds the arguments of the latest raise of each action and is not emptied between tests, so a
 * check on it only speaks for the current test if the action was raised there.
 */
const arguments_: Record<string, unknown[]> = {};
const allActions = { ...loadActions, ...systemActions, ...actions };
/**
 * Builds one handler for each action by its name: setHome becomes onSetHome. An action added to
 * one of the three sets is thus recorded without a change here.
 */
const listener = Object.fromEntries(
  Object.keys(allActions).map((name) => [
    `on${name.charAt(0).toUpperCase()}${name.slice(1)}`,
    (...given: unknown[]) => {
      // The variable is read at each raise, so after a test assigns a new array the names go to
      // that one.
      raised.push(name);
      arguments_[name] = given;
    },
  ]),
);
listenTo(listener, loadActions, systemActions, actions);

/**
 * The registered stores hold these very objects. Tests change their properties in place; assigning
 * a new object to the store's state elsewhere would cut that link.
 */
const application = { inBackground: false, online: true };
const shc = { connected: true };
const cloudStorage = { load: vi.fn() };
registerStore('application', { state: application } as any);
registerStore('shc', { state: shc } as any);
registerStore('capabilityState', { reset: vi.fn() } as any);
registerStore('cloudStorage', cloudStorage as any);
registerStore('message', { state: { messages: [] } } as any);
registerStore('products', { state: { products: [] } } as any);

let expired: boolean;
const signIn = (accountName = 'anna') =>
  Credentials.setCredentials({
    accountName,
    permissions: 'ff',
    serialNumber: '7',
    // A getter, so that a test can let the token expire after the sign-in by setting the variable.
    get isExpired() {
      return expired;
    },
  } as any);

const bundle = (id: string) => ({ id, version: '1', type: 'device', content: '' });

// The mocks get their replies before the sign-in and the opening of the cache, so nothing that
// these start can meet an operation without one.
beforeEach(async () => {
  // Idle work becomes a zero timer, which is what idle() waits with too: its own timer is set
  // later and so ends after the idle callbacks queued before it. Under fake timers the same work
  // moves with the faked clock.
  vi.stubGlobal('requestIdleCallback', (run: () => void) => setTimeout(run));
  for (const level of ['info', 'warn', 'error', 'debug'] as const) vi.spyOn(log, level).mockReturnValue();
  Object.assign(application, { inBackground: false, online: true });
  raised = [];
  requests = [];
  expired = false;
  // The home has a unit and a plug with one capability. Of the plug-ins, Plug depends on a device
  // that is here, Later on a product that is not, and Banned excludes the QUOREL kind which the
  // unit reports. A first load is therefore expected to fetch Plug and Later in separate requests
  // and to leave Banned out.
  answers = {
    getControllerStatus: {
      gateway: {
        connected: true,
        configVersion: 7,
        appVersion: `${SHC_VERSIONS.QUOREL}.9.0`,
        controllerType: SHC_TYPE.QUOREL,
      },
    },
    getProductHash: { hash: 'p1' },
    getPluginHash: { hash: 'm1' },
    getAllDevices: [
      { id: 'unit', product: 'core.ORX', type: SHC_QUOREL, version: '1.0', config: {} },
      {
        id: 'plug',
        product: 'Demo.ORX',
        type: 'Plug',
        version: '1.0',
        config: {},
        capabilities: ['/capability/c'],
      },
    ],
    getAllCapabilities: [{ id: 'c', type: 'Switch', device: '/device/plug', config: {} }],
    getAvailableProducts: [{ type: 'Demo.ORX', version: '1', provisioned: 'True' }],
    getPluginMetadata: {
      Plug: { type: 'device', versions: { 1: { dependencies: { device: { 'Demo.ORX.Plug.1.0': '' } } } } },
      Later: { type: 'device', versions: { 1: { dependencies: { product: { 'Other.ORX': '' } } } } },
      Banned: { type: 'shc', versions: { 1: { banned_shc: [SHC_TYPE.QUOREL] } } },
    },
    getAllLocations: [{ id: 'hall', config: { name: 'Hall' } }],
    getAllScenarios: [],
    getHomeSetup: { id: 'setup', config: {} },
    getRelationship: [{ config: { permission: 'All' } }],
    getAllDeviceStates: [],
    getAllCapabilityStates: [{ id: 'c', state: { on: { value: true } } }],
    getAllMessages: [],
    getHome: { id: 'home', config: {} },
    getHomeState: {},
    getAllMembers: [{ id: 'm', config: {} }],
    getMemberState: {},
    getUser: { accountName: 'anna', data: { latestTaCAccepted: true } },
  };
  // Also undoes what the test before put in place of a reply. The check passes over exports that
  // are not mocked functions, such as constants.
  for (const [name, operation] of Object.entries(operations)) {
    if (vi.isMockFunction(operation)) operation.mockImplementation(answer(name));
  }
  // Has to follow the loop, which would otherwise overwrite it with the general reply. The wanted
  // ids become part of the recorded name, and the bundle gets the id without its version: asking
  // for Plug@1 records "getPlugins Plug@1" and returns a bundle with the id Plug.
  vi.mocked(dataOperations.getPlugins).mockImplementation(async (ids) => {
    requests.push(`getPlugins ${ids.join(' ')}`);
    return ids.map((id) => bundle(id.split('@')[0]!));
  });
  // The opening of the stream goes into the same list as the actions, so that its place among them
  // can be checked.
  vi.mocked(openConnection)
    .mockReset()
    .mockImplementation(() => void raised.push('openConnection'));
  vi.mocked(redirectToTermsAndCondition).mockReset().mockResolvedValue();
  vi.mocked(platformAdapter.refreshToken).mockReset().mockResolvedValue(true);
  cloudStorage.load.mockReset().mockResolvedValue(undefined);

  signIn();
  // The cache is opened for the account and emptied before the values below are set; in the other
  // order they would be wiped again.
  await entityCache.open('anna');
  await entityCache.clear();
  entityCache.plugins.set([]);
  // The current app version keeps a start from throwing the stored data away, which another
  // version would cause.
  entityCache.appVersion.set(constants.version);
  // Counted in seconds, not milliseconds. A check made just now keeps getUser out of the requests
  // of tests that are not about the terms.
  entityCache.termsLastCheck.set(Math.floor(Date.now() / 1000));
  entityCache.slots.set({ anna: { config: -1, serial: '', seen: '' } });
});

/**
 * Matches by a part of the name, so it takes in the hash, the index and the bundle requests alike.
 */
const pluginRequests = () => requests.filter((name) => name.includes('Plugin'));
const idle = () => new Promise((resolve) => setTimeout(resolve));

/** The home is loaded, and the log of it forgotten. */
async function load(appInit = new AppInit()): Promise<AppInit> {
  await appInit.initializeAppData();
  // Part of a load goes on after the promise has settled. Without this wait its requests and
  // actions would end up in the records of the next step.
  await idle();
  requests = [];
  raised = [];
  return appInit;
}

describe('a start', () => {
  test('first loads what the home needs, opens the stream, then loads the rest', async () => {
    const appInit = new AppInit();
    await appInit.initializeAppData();
    await idle();
    expect(requests[0]).toBe('getControllerStatus');
    expect(pluginRequests()).toEqual([
      'getPluginHash',
      'getPluginMetadata',
      'getPlugins Plug@1',
      'getPlugins Later@1',
    ]);
    // The opening of the stream divides the record: the steps before it are what the home needs.
    // They are sorted before the comparison because their order among themselves is not fixed
    // here, while the two actions right after the opening must follow in this order.
    const usable = raised.indexOf('openConnection');
    expect(raised.slice(usable, usable + 3)).toEqual(['openConnection', 'plugins', 'clearTakeOvers']);
    const steps = Object.keys(loadActions);
    expect(
      raised
        .slice(0, usable)
        .filter((name) => steps.includes(name))
        .toSorted(),
    ).toEqual([
      'capabilityConfigs',
      'devices',
      'home',
      'locations',
      'products',
      'relationship',
      'resetCompletedTasks',
      'scenarios',
    ]);
    expect(raised).toEqual(
      expect.arrayContaining(['statesLoaded', 'setHome', 'updateMemberState', 'loadMessages']),
    );
    expect(raised).not.toContain('newTakeOver');
    expect(appInit.isInitStarted()).toBe(false);
    // Both evaluated bundles claim the plug, and the one that came last is linked to it.
    expect(entityCache.devicePluginByDeviceId.get('plug')?.plugin?.id).toBe('Later');
    // The back end reports the state under the capability id c. The capability names /device/plug
    // as its device, so the stored state has the id plug and is found through capabilityId c.
    expect(entityCache.deviceStates.firstBy('capabilityId', 'c')?.id).toBe('plug');
  });

  test('the next one takes products and plug-ins from the phone, the home itself from the back end', async () => {
    await load();
    // Closing without clearing leaves the stored data in place, so the next start has to read it
    // back. As the hashes are still p1 and m1, neither the product list nor the plug-in index is
    // asked for.
    entityCache.close();
    const appInit = new AppInit();
    await appInit.initializeAppData();
    expect(pluginRequests()).toEqual(['getPluginHash']);
    expect(requests).not.toContain('getAvailableProducts');
    expect(requests).toEqual(
      expect.arrayContaining(['getAllDevices', 'getAllCapabilities', 'getAllLocations']),
    );
    expect(entityCache.products.length()).toBe(1);
  });

  test('what the phone could not store is fetched again, though its hash is the same', async () => {
    // A write that reports false means that the data is not on the phone. If the hash counted all
    // the same, the next start would take the list for current and have nothing to read.
    const set = vi.spyOn(LocalDatabase, 'set').mockResolvedValue(false);
    await load();
    set.mockRestore();
    await new AppInit().initializeAppData();
    expect(requests).toEqual(expect.arrayContaining(['getAvailableProducts', 'getPluginMetadata']));
  });

  test('a plug-in that the home can do without may fail to come: the next start fetches it', async () => {
    const getPlugins = vi.mocked(dataOperations.getPlugins).getMockImplementation()!;
    // Only a request that includes Later@1 fails. Were both plug-ins asked for in one request,
    // Plug would be lost with it and the home could not open.
    vi.mocked(dataOperations.getPlugins).mockImplementation((ids) =>
      ids.includes('Later@1') ? Promise.reject({ errorcode: errorCodes.brokenPipe }) : getPlugins(ids),
    );
    await new AppInit().initializeAppData();
    // Now the phone has some, and asks for new ones before the home shows.
    answers.getPluginHash = { hash: 'new' };
    await new AppInit().initializeAppData();
    expect(raised).toContain('statesLoaded');
    expect(raised).not.toContain('newTakeOver');
    vi.mocked(dataOperations.getPlugins).mockImplementation(getPlugins);
    // The third start has the same hash as the second, so it is the missing bundle and not a
    // changed hash that has to cause the request.
    await new AppInit().initializeAppData();
    expect(entityCache.rawPlugins.map(({ id }) => id)).toEqual(['Plug', 'Later']);
  });

  test('an empty list of stored plug-ins does not keep the fetched ones out', async () => {
    await entityCache.rawPlugins.set([]);
    await new AppInit().initializeAppData();
    expect(entityCache.rawPlugins.map(({ id }) => id)).toEqual(['Plug', 'Later']);
  });

  test.each([
    ['getAvailableProducts', 'getProductHash'],
    ['getPluginMetadata', 'getPluginHash'],
  ])('a new hash does not count until %s succeeded', async (list, hash) => {
    await load();
    answers[hash] = { hash: 'new' };
    const given = answers[list];
    // The hash changes while its list fails. The start after that must ask for the list again,
    // which shows that the new hash was not kept; once the list has come, a further start with the
    // same hash must leave it alone.
    answers[list] = fail(errorCodes.unknownError);
    await load();
    answers[list] = given;
    await new AppInit().initializeAppData();
    expect(requests).toContain(list);
    await load();
    await new AppInit().initializeAppData();
    expect(requests).not.toContain(list);
  });

  test('the home is asked for while the hashes are on their way; what a failed load got is not used', async () => {
    // The reply to the hash waits until the locations are asked for and only then fails. If the
    // load waited for the hashes before it asked for the home, neither would go on and waitFor
    // would run out of time.
    answers.getPluginHash = () => {
      expect(requests).not.toContain('getAllLocations');
      return vi
        .waitFor(() => expect(requests).toContain('getAllLocations'))
        .then(() => Promise.reject({ errorcode: errorCodes.unknownError }));
    };
    const appInit = await load();
    answers.getPluginHash = { hash: 'm1' };
    answers.getAllLocations = [{ id: 'attic', config: {} }];
    // The same AppInit loads again, so results kept in it from the earlier run would show: hall
    // would appear where only attic is expected.
    await load(appInit);
    expect(entityCache.locations.keys()).toEqual(['attic']);
  });

  test('another app version forgets what was stored, also for the others on this phone', async () => {
    await load();
    entityCache.close();
    // The app version and the slots are set while the cache is closed: they belong to the phone
    // and not to the open account. That is why the slot of ben, who is not signed in, is dealt
    // with too, and its config goes from 3 to 0.
    entityCache.appVersion.set('0.9');
    const destroy = vi.spyOn(entityCache, 'destroy');
    entityCache.slots.set({ ...entityCache.slots.get(), ben: { config: 3, serial: '', seen: '' } });
    await new AppInit().initializeAppData();
    expect(destroy.mock.calls).toEqual([['anna'], ['ben']]);
    expect(entityCache.slots.get()!.ben!.config).toBe(0);
    expect(pluginRequests()).toContain('getPluginMetadata');
    expect(requests).toContain('getAvailableProducts');
    expect(entityCache.appVersion.get()).toBe(constants.version);
  });

  test('a failing request shows the login error', async () => {
    answers.getAllLocations = fail(errorCodes.unknownError);
    const appInit = new AppInit();
    // The failure is the resolved value here and not a rejection, so a caller that only catches
    // would miss it.
    expect(await appInit.initializeAppData()).toEqual({ errorcode: errorCodes.unknownError });
    expect(arguments_.newTakeOver).toEqual(['LoginError']);
    // After a pause the closed stream has a notice of its own, which would cover the takeover.
    expect(raised).toContain('openConnection');
    // A failed load must not stay marked as started, or it could not be repeated.
    expect([appInit.initFailed, appInit.isInitStarted()]).toEqual([true, false]);
  });
});

describe('the central unit', () => {
  // Returns the object inside answers, so a change to it shows in the next reply. What a load
  // already received is a clone and stays as it was.
  const gateway = () => (answers.getControllerStatus as { gateway: Record<string, unknown> }).gateway;

  test('offline: only messages are asked for, nothing stored is lost, the load is left to be repeated', async () => {
    const appInit = await load();
    // With the relationship known there is no need to ask for it while the unit is offline. The
    // test of an account that is new on this phone leaves it unset and expects the question.
    void entityCache.relationships.set([{ config: { permission: 'All' } }]);
    gateway().connected = false;
    await appInit.initializeAppData();
    await idle();
    expect(requests).toEqual(['getControllerStatus', 'getAllMessages']);
    // There may be an alarm.
    expect(raised).toEqual(['resetCompletedTasks', 'error', 'changePendingState', 'loadMessages']);
    expect(arguments_.error).toMatchObject([{ errorcode: errorCodes.controllerOffline }]);
    expect(arguments_.changePendingState).toEqual([false]);
    expect(entityCache.devices.keys()).toEqual(['unit', 'plug']);
  });

  // The hash stays m1 throughout, so it cannot show that the index was filtered for QUOREL. The
  // change to CLASSIC has to bring the index in again, and with it Banned. A later change from 1.0
  // to 2.0 within the same kind must cost no more than the hash request.
  test('of another kind than before: the index of its plug-ins is fetched, though the hash is that of all kinds', async () => {
    await load();
    gateway().appVersion = `${SHC_VERSIONS.CLASSIC30}.1.0`;
    gateway().controllerType = SHC_TYPE.CLASSIC;
    await load();
    expect(entityCache.rawPlugins.map(({ id }) => id)).toEqual(['Plug', 'Later', 'Banned']);
    gateway().appVersion = `${SHC_VERSIONS.CLASSIC30}.2.0`;
    await new AppInit().initializeAppData();
    expect(pluginRequests()).toEqual(['getPluginHash']);
  });

  test('of another kind, and the index comes only on the second try: its plug-ins are fetched beside the home', async () => {
    await load();
    vi.mocked(isConnectionOpen).mockReturnValue(true);
    gateway().controllerType = SHC_TYPE.CLASSIC;
    gateway().appVersion = `${SHC_VERSIONS.CLASSIC30}.1.0`;
    const index = answers.getPluginMetadata;
    // The first call puts the good index back and then fails, so only a second request can
    // succeed. Banned arrives after the load has ended, hence the polling below.
    answers.getPluginMetadata = () => {
      answers.getPluginMetadata = index;
      return Promise.reject({ errorcode: errorCodes.brokenPipe });
    };
    await new AppInit().initializeAppData();
    await expect.poll(() => entityCache.plugins.map(({ id }) => id)).toContain('Banned');
    expect(isUnread('bundles')).toBe(false);
  });

  test('that has not told its kind yet: the scripts that an alarm needs run for what it was', async () => {
    await load();
    // Only the evaluated plug-ins are cleared; the raw bundles remain, and the scripts can be run
    // again from them. As the current kind is reset and the status request fails, QUOREL in the
    // result can only come from what was remembered.
    entityCache.plugins.clear();
    resetCurrentShc();
    answers.getControllerStatus = () => Promise.reject({ code: 101 });
    await new AppInit().initializeAppData();
    await idle();
    expect(entityCache.plugins.all()).toMatchObject([
      { id: 'Plug', hasRunFor: SHC_TYPE.QUOREL },
      { id: 'Later', hasRunFor: SHC_TYPE.QUOREL },
    ]);
  });

  test('offline since the account first signed in here: the owner is known, and finds the way to another one', async () => {
    gateway().connected = false;
    await new AppInit().initializeAppData();
    await idle();
    // The expected value is the list of arguments, and the single argument is itself an array.
    expect(arguments_.setRelationship).toEqual([answers.getRelationship]);
  });

  test('lost: a guest who knows it before the plug-ins on his phone are installed is not told again', async () => {
    // The serial number disappears while the status request is under way, which is how the app
    // learns that the unit is gone in the middle of a load.
    answers.getControllerStatus = () => {
      vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('');
      return Promise.reject({ errorcode: errorCodes.userHasNoShc });
    };
    await new AppInit().initializeAppData();
    await idle();
    // The refusal of any other question would tell the guest.
    expect(requests).toEqual(['getControllerStatus']);
  });

  test('too old: the owner is asked to update, and the load ends', async () => {
    gateway().appVersion = '0.9.1';
    await new AppInit().initializeAppData();
    await idle();
    // There may be an alarm.
    expect(requests).toEqual(['getControllerStatus', 'getRelationship', 'getAllMessages']);
    expect(raised).toContain('loadMessages');
    // Once more when it is known that the user may update.
    expect(raised.filter((name) => name === 'newTakeOver')).toHaveLength(2);
    expect(raised).toContain('openConnection');
    expect(raised).not.toContain('error');
  });

  test('too old while it is being updated: it counts as offline, but not for good', async () => {
    gateway().appVersion = '0.9.1';
    // The unit is expected back within a minute, so an old version counts as a passing state. Once
    // the time is set to now, the same version brings the takeover. The records are not emptied in
    // between, so the check for its absence has to come before the second start.
    changeSlot({ unitBackBy: Date.now() + 60_000 });
    await new AppInit().initializeAppData();
    expect(raised).toContain('error');
    expect(raised).not.toContain('newTakeOver');
    changeSlot({ unitBackBy: Date.now() });
    await new AppInit().initializeAppData();
    expect(raised).toContain('newTakeOver');
  });
});

describe('a part that', () => {
  // A rejected request and one that stays pending forever need different handling: the first can
  // be caught, the second is only overcome by a time limit.
  const fates = {
    'cannot be read': fail(errorCodes.brokenPipe),
    hangs: () => new Promise(() => {}),
  };
  // The first list holds what a home can open without even on a phone that has not seen it; the
  // second what it can do without only when the phone knows it from before.
  const ofAnyHome = ['getProductHash', 'getPluginHash', 'getHomeSetup', 'getRelationship', 'getUserStorage'];
  const ofKnownHome = [
    'getControllerStatus',
    'getAllDevices',
    'getAllCapabilities',
    'getAllLocations',
    'getAllScenarios',
    'getAllDeviceStates',
    'getAllCapabilityStates',
  ];

  beforeEach(() => {
    vi.mocked(isConnectionOpen).mockReturnValue(true);
    // The user's storage is no transport operation. Giving it a name in answers lets the same
    // table of fates act on it.
    cloudStorage.load.mockImplementation(answer('getUserStorage'));
  });
  // Otherwise idle() in a later test would wait for a faked timer that nobody moves.
  afterEach(() => vi.useRealTimers());

  // Five parts are tried on an unknown home and all twelve on a known one, each in two ways: 2 ×
  // (5 + 12) gives 34 cases.
  test.each(
    Object.entries(fates).flatMap(([fate, act]) => [
      ...ofAnyHome.map((name) => [fate, name, false, act] as const),
      ...[...ofAnyHome, ...ofKnownHome].map((name) => [fate, name, true, act] as const),
    ]),
  )(
    '%s (%s, known before: %s): the home opens without, and an alarm is told',
    async (_, name, isKnown, act) => {
      if (isKnown) {
        await load();
        entityCache.close();
      }
      // Faked only after the first load, because load() waits for a real timer. The start below is
      // not awaited: it may depend on time limits that pass only when the clock is moved.
      vi.useFakeTimers();
      answers[name] = act;
      void new AppInit().initializeAppData();
      await vi.advanceTimersByTimeAsync(10_000);
      expect(raised).toEqual(expect.arrayContaining(['plugins', 'loadMessages']));
      expect(raised).not.toContain('error');
      expect(entityCache.devices.keys()).toEqual(['unit', 'plug']);
    },
  );

  test.each([
    ['getHomeSetup', 'setSetup'],
    ['getAllDeviceStates', 'setDeviceStates'],
  ])('has not come (%s) is read as soon as that works: %s', async (name, told) => {
    await load();
    vi.useFakeTimers();
    const given = answers[name];
    answers[name] = fates.hangs;
    void new AppInit().initializeAppData();
    await vi.advanceTimersByTimeAsync(9_000);
    // Emptied while the part is still missing, so that only an action raised after the answer
    // became available counts. The pending request cannot deliver it, as its promise does not
    // settle; there must be a new one.
    raised = [];
    answers[name] = given;
    await vi.advanceTimersByTimeAsync(10_000);
    expect(raised).toContain(told);
  });

  test.each([
    // There may be an alarm.
    ['getAllMessages', 'loadMessages'],
    ['getControllerStatus', 'plugins'],
    ['getAllDevices', 'plugins'],
    ['getAvailableProducts', 'plugins'],
  ])('hangs (%s) and cannot be done without is asked for again: %s', async (name, told) => {
    vi.useFakeTimers();
    const given = answers[name];
    // Hangs once and restores the normal reply at the same moment. The load gets on only if it
    // gives up the first request and asks again.
    answers[name] = () => {
      answers[name] = given;
      return fates.hangs();
    };
    void new AppInit().initializeAppData();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(raised).toContain(told);
  });

  test.each<[string, (answer: unknown) => unknown]>([
    ['fails', () => Promise.reject({ errorcode: errorCodes.brokenPipe })],
    ['fails once the load is over', () => delay(30_000).promise.then(fail(errorCodes.serviceTimeout))],
    [
      'is cut off by a pause',
      async (answer) => {
        await delay(5000).promise;
        application.inBackground = true;
        return answer;
      },
    ],
  ])(
    'has the other plug-ins and %s is read beside the home, with the texts of messages and who lives there',
    async (_what, act) => {
      vi.useFakeTimers();
      const getPlugins = vi.mocked(dataOperations.getPlugins).getMockImplementation()!;
      // Only the first request for Later meets the given fate; later ones are answered normally.
      // The bundle is obtained before that, so the request is recorded even when it fails.
      let isFirst = true;
      vi.mocked(dataOperations.getPlugins).mockImplementation(async (ids) => {
        const answer = await getPlugins(ids);
        if (!ids.includes('Later@1') || !isFirst) return answer;
        isFirst = false;
        return act(answer) as typeof answer;
      });
      new AppInit().initializeAppData().catch(() => {});
      // Longer than the 30 seconds after which the slowest case fails, so all three have had their
      // setback by now.
      await vi.advanceTimersByTimeAsync(40_000);
      // Only the case with the pause leaves the app in the background. Coming back is played by
      // hand: the app is in front, its states count as loaded, and catchUp looks for what is still
      // unread.
      if (application.inBackground) {
        application.inBackground = false;
        Object.assign(application, { statesLoaded: true });
        catchUp();
      }
      await vi.advanceTimersByTimeAsync(10_000);
      expect(entityCache.rawPlugins.map(({ id }) => id)).toEqual(['Plug', 'Later']);
      expect(isUnread('bundles')).toBe(false);
      // The last request for messages has to follow the last one for the plug-in, since messages
      // read earlier would lack the texts that it brings.
      expect(requests.lastIndexOf('getAllMessages')).toBeGreaterThan(
        requests.lastIndexOf('getPlugins Later@1'),
      );
      expect(requests).toEqual(expect.arrayContaining(['getHome', 'getAllMembers', 'getMemberState']));
    },
  );

  test.each<[string, (...values: any[]) => Promise<unknown>]>([
    ['names', dataOperations.getPluginMetadata],
    ['holds', dataOperations.getPlugins],
  ])('%s the plug-in of a new device, and is cut off by a pause, is read on return', async (_, ask) => {
    await load();
    answers.getPluginHash = { hash: 'm2' };
    answers.getPluginMetadata = { New: { type: 'device', versions: { 1: {} } } };
    vi.mocked(isConnectionOpen).mockReturnValue(false);
    // This one rejection bypasses answer(), so it leaves no entry in requests. The entry for New@1
    // that is awaited below can therefore only come from the catching up.
    vi.mocked(ask).mockRejectedValueOnce({ errorcode: errorCodes.appInBackground });
    await readPluginIndex();
    await idle();
    vi.mocked(isConnectionOpen).mockReturnValue(true);
    Object.assign(application, { statesLoaded: true });
    catchUp();
    await expect.poll(() => requests).toContain('getPlugins New@1');
  });

  test('is asked for, and read by a load meanwhile, does not go back to the older answer', async () => {
    await load();
    const older = Promise.withResolvers<unknown>();
    // The older question has to go out before the reply is replaced, and its answer has to arrive
    // after the newer load is done. Only in this order could Hall overwrite Entrance.
    answers.getAllLocations = () => older.promise;
    const reading = readPart('locations');
    answers.getAllLocations = [{ id: 'hall', config: { name: 'Entrance' } }];
    await load();
    older.resolve([{ id: 'hall', config: { name: 'Hall' } }]);
    await reading;
    expect(entityCache.locations.get('hall')?.config.name).toBe('Entrance');
  });

  test('is unknown is not taken for none', async () => {
    answers.getHomeSetup = fail(errorCodes.brokenPipe);
    await load();
    expect(isUnread('homeSetup')).toBe(true);
    // Null is a real answer: the home has no setup. The part then counts as read with nothing
    // stored, unlike after the failure above, where it stays marked as unread.
    answers.getHomeSetup = null;
    await load();
    expect([isUnread('homeSetup'), entityCache.homeSetup.get()]).toEqual([false, undefined]);
  });
});

describe('the gate', () => {
  const interruptions = {
    stopped: (appInit: AppInit) => appInit.stopInit('Test'),
    'signed out': () => {
      Credentials.setCredentials();
      entityCache.close();
    },
    'in the background': () => void (application.inBackground = true),
  };
  const steps = [
    'getControllerStatus',
    'getProductHash',
    'getAllDevices',
    'getAllCapabilities',
    'getAvailableProducts',
    'getPluginMetadata',
    'getAllLocations',
    'getRelationship',
    'getAllDeviceStates',
    'getAllCapabilityStates',
  ];

  // Three interruptions at ten steps make 30 cases.
  test.each(
    Object.entries(interruptions).flatMap(([name, interrupt]) =>
      steps.map((step) => [name, step, interrupt] as const),
    ),
  )('%s during %s: nothing follows, nothing is shown', async (_, step, interrupt) => {
    const appInit = new AppInit();
    const given = answers[step];
    let before!: { requests: string[]; raised: string[] };
    // The interruption comes while the request is open, and the request still succeeds, so the
    // load has to notice by itself that it may not use the answer. The lists are copied because
    // the originals could grow afterwards. If a step were not reached, before would stay undefined
    // and the comparison would fail.
    answers[step] = () => {
      interrupt(appInit);
      before = { requests: [...requests], raised: [...raised] };
      return given;
    };
    await appInit.initializeAppData();
    await idle();
    expect({ requests, raised }).toEqual(before);
  });

  test('an answer that comes after the sign-out does not reach the next account', async () => {
    let arrive!: (devices: unknown) => void;
    answers.getAllDevices = () => new Promise((resolve) => (arrive = resolve));
    const flow = new AppInit().initializeAppData();
    // The function that delivers the devices exists only once they are asked for, so the test
    // waits for the request before it changes the account.
    await expect.poll(() => requests).toContain('getAllDevices');
    interruptions['signed out']();
    signIn('ben');
    arrive([{ id: 'foreign' }]);
    await flow;
    expect(entityCache.devices.keys()).toEqual([]);
    expect(raised).not.toContain('newTakeOver');
  });

  test('a stopped or signed-out load does not begin', async () => {
    const stopped = new AppInit();
    stopped.stopInit('Test');
    // A load that may not begin rejects, whereas one that fails on the way resolves with its
    // error.
    await expect(stopped.initializeAppData()).rejects.toMatchObject({ errorcode: errorCodes.appInitStopped });
    application.inBackground = true;
    await expect(new AppInit().updateShcData()).rejects.toMatchObject({
      errorcode: errorCodes.appInBackground,
    });
    expect([requests, raised]).toEqual([[], []]);
  });
});

describe('an expired token', () => {
  beforeEach(() => {
    // Remains true after the renewal as well. A load that checked the token again after each
    // renewal would go round in circles.
    expired = true;
  });

  test('is renewed once, even when the phone takes the new one for expired too', async () => {
    await new AppInit().initializeAppData();
    expect(platformAdapter.refreshToken).toHaveBeenCalledOnce();
    expect(raised).toContain('plugins');
  });

  test('renewed while the app was put away opens no event stream', async () => {
    // The assignment has the value true, so the renewal succeeds at the very moment the app goes
    // to the background.
    vi.mocked(platformAdapter.refreshToken).mockImplementation(async () => (application.inBackground = true));
    await expect(new AppInit().reinitializeAppData(false)).rejects.toMatchObject({
      errorcode: errorCodes.appInBackground,
    });
    expect(raised).toEqual([]);
  });

  // A plain false and an error without an error code both mean that no valid token can be had. The
  // next test has a network error code in the same place and must keep the user signed in.
  test.each([
    ['refused', () => Promise.resolve(false)],
    ['missing', () => Promise.reject(new Error('No value'))],
  ])('that cannot be renewed (%s) signs out', async (_, refresh) => {
    vi.mocked(platformAdapter.refreshToken).mockImplementation(refresh);
    await new AppInit().reinitializeAppData(true);
    expect([requests, raised]).toEqual([[], ['logout']]);
  });

  test('that cannot be renewed for want of a network signs nobody out', async () => {
    vi.mocked(platformAdapter.refreshToken).mockRejectedValue({ errorcode: errorCodes.brokenPipe });
    answers.getControllerStatus = fail(errorCodes.brokenPipe);
    await new AppInit().initializeAppData();
    expect(raised).toContain('newTakeOver');
    expect(raised).not.toContain('logout');
  });
});

describe('coming back', () => {
  test('after a short pause only opens the stream', async () => {
    await new AppInit().reinitializeAppData(false);
    expect([requests, raised]).toEqual([[], ['openConnection']]);
  });

  test('after a long pause loads everything again and asks for the terms', async () => {
    const appInit = await load();
    await appInit.reinitializeAppData(true);
    // The terms were checked just now according to the set-up, yet getUser is asked: a long pause
    // does not go by the time of the last check.
    expect(requests).toEqual(expect.arrayContaining(['getAllDevices', 'getAllCapabilityStates', 'getUser']));
    expect(raised[0]).toBe('statesLoaded');
  });

  test('with the unit offline leaves the loaded app, so that the load can be repeated', async () => {
    const appInit = await load();
    answers.getControllerStatus = { gateway: { connected: false } };
    await appInit.reinitializeAppData(true);
    await idle();
    expect(raised).toEqual(
      expect.arrayContaining(['deinitialize', 'resetCompletedTasks', 'error', 'loadMessages']),
    );
  });

  test('of the unit: the home stays as it was known until the new one is here', async () => {
    const appInit = await load();
    const newDevices = Promise.withResolvers<object[]>();
    answers.getAllDevices = () => newDevices.promise;
    const reload = appInit.updateShcData();
    // Changed after the reload has begun but before its devices arrive. While these are held back,
    // the old devices and the old member must remain, so parts that are already here may not be
    // shown one by one.
    answers.getHomeSetup = null;
    answers.getAllMembers = [{ id: 'other', config: {} }];
    void entityCache.homeMembers.set([{ id: 'm' } as never]);
    await expect.poll(() => requests).toContain('getAllLocations');
    await idle();
    expect(entityCache.devices.keys()).toEqual(['unit', 'plug']);
    expect(entityCache.homeMembers.length()).toBe(1);
    newDevices.resolve([{ id: 'lamp', product: 'Demo.ORX', type: 'Lamp', version: '1.0', config: {} }]);
    await reload;
    expect(entityCache.devices.keys()).toEqual(['lamp']);
    expect(entityCache.homeSetup.get()).toBeUndefined();
    // The new list has only other, so m is reported as removed, as an array in the single
    // argument.
    await expect.poll(() => arguments_.removeMembers).toEqual([['m']]);
  });

  test('of the unit: a failure goes to the caller, but not that of a part which the phone knows', async () => {
    const appInit = await load();
    // The devices are stored from the load before, so their failure is bridged. The status of the
    // unit has no such replacement when it says offline, and that goes to the caller.
    answers.getAllDevices = fail(errorCodes.unknownError);
    await appInit.updateShcData();
    expect(appInit.initFailed).toBe(false);
    answers.getControllerStatus = { gateway: { connected: false } };
    await expect(appInit.updateShcData()).rejects.toMatchObject({ errorcode: errorCodes.controllerOffline });
    expect(raised).not.toContain('newTakeOver');
    expect([appInit.initFailed, appInit.isInitStarted()]).toEqual([true, false]);
  });
});

describe('a change of the home', () => {
  const loadWithVersions = async (atBegin: number, atEnd: number, isOpen = true) => {
    const { gateway } = answers.getControllerStatus as { gateway: object };
    // The request is recorded before this function runs, so the count is 1 for the opening status
    // request and higher for one at the end. With 7 and 8 the load begins at version 7 and finds 8
    // when it is done.
    answers.getControllerStatus = () => ({
      gateway: { ...gateway, configVersion: requests.length > 1 ? atEnd : atBegin },
    });
    vi.mocked(isConnectionOpen).mockReturnValue(isOpen);
    await new AppInit().initializeAppData();
    await idle();
    return raised.filter((name) => name === 'checkShc');
  };

  test('made while it was being loaded has it loaded again', async () => {
    expect(await loadWithVersions(7, 8)).toHaveLength(1);
  });

  test.each([
    ['without one', 7, true],
    ['with a stream that will look for it', 8, false],
  ])('%s nothing is loaded twice', async (_when, atEnd, isOpen) => {
    // With the stream closed the change from 7 to 8 is left to the stream, which will compare once
    // it opens.
    expect(await loadWithVersions(7, atEnd, isOpen)).toEqual([]);
  });
});

describe('states', () => {
  const asked = (name: string) => requests.filter((request) => request === name).length;
  afterEach(() => vi.useRealTimers());

  test('that fail are asked for beside the home; after 15 s the user decides, but not while he is offline', async () => {
    vi.useFakeTimers();
    vi.mocked(isConnectionOpen).mockReturnValue(true);
    const given = answers.getAllCapabilityStates;
    answers.getAllCapabilityStates = fail(errorCodes.statesNotAvailable);
    void new AppInit().initializeAppData();
    // With faked timers waitFor moves the clock itself between its tries, so a little time has
    // passed before the 14 seconds start to count.
    await vi.waitFor(() => expect(raised).toContain('statesLoaded'), 5000);
    await vi.advanceTimersByTimeAsync(14_000);
    expect(raised).not.toContain('newTakeOver');
    // At least 16 seconds have now gone by since the start, which is past the limit of 15.
    await vi.advanceTimersByTimeAsync(2000);
    const [overlay] = arguments_.newTakeOver as [{ title: string; confirmAction: () => void }];
    expect(overlay.title).toBe('Could not fetch states');

    answers.getAllCapabilityStates = given;
    raised = [];
    overlay.confirmAction();
    // Moves no time but lets the pending promises run, which shows that the confirmed retry asks
    // at once.
    await vi.advanceTimersByTimeAsync(0);
    expect(raised).toEqual(expect.arrayContaining(['refreshCapabilityStates', 'deleteTakeOver']));

    answers.getAllCapabilityStates = fail(errorCodes.brokenPipe);
    void new AppInit().initializeAppData();
    // Set after the start and before the limit, so the user loses the network while the states are
    // awaited. The takeover from the first half does not disturb the check, as raised was emptied
    // before.
    application.online = false;
    await vi.advanceTimersByTimeAsync(60_000);
    expect(raised).not.toContain('newTakeOver');
  });

  test('of a unit that its owner has left meanwhile are nobody’s business', async () => {
    const serialNumber = vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('7');
    // The unit is lost during this very request. With the serial number gone the refusal must end
    // the matter: one request, no repetition and no takeover.
    answers.getAllCapabilityStates = () => {
      serialNumber.mockReturnValue('');
      return Promise.reject({ errorcode: errorCodes.userHasNoShc });
    };
    await new AppInit().initializeAppData();
    expect(asked('getAllCapabilityStates')).toBe(1);
    expect(raised).not.toContain('newTakeOver');
    serialNumber.mockRestore();
  });

  test('that are given up keep no message back: there may be an alarm', async () => {
    answers.getAllDeviceStates = fail(errorCodes.unknownError);
    await new AppInit().initializeAppData();
    expect(raised).toContain('loadMessages');
  });
});

describe('the terms', () => {
  // In seconds, like the stored time of the last check: 604,800.
  const week = 7 * 24 * 3600;

  // The columns are the case, the reply to getUser, how often the terms page opens and whether the
  // time of the check is stored. A reply without data tells nothing about the terms, so the old
  // time stays and the next start can ask again.
  test.each([
    ['accepted', { data: { latestTaCAccepted: true } }, 0, true],
    ['open', { data: { latestTaCAccepted: false } }, 1, true],
    ['unknown', {}, 0, false],
  ])('%s: terms page opened %#', async (_, user, opened, isNoted) => {
    const longAgo = Math.floor(Date.now() / 1000) - week;
    entityCache.termsLastCheck.set(longAgo);
    answers.getUser = user;
    await load();
    expect(redirectToTermsAndCondition).toHaveBeenCalledTimes(opened);
    expect(entityCache.termsLastCheck.get() !== longAgo).toBe(isNoted);
  });

  test('checked lately are not checked again', async () => {
    await new AppInit().initializeAppData();
    expect(requests).not.toContain('getUser');
  });
});
