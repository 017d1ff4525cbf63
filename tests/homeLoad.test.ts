/*
 * Runs the app's loading code against a demo home without a browser, and checks which requests it
 * makes, which events follow and what the cache holds afterwards. Stores, settings and credentials
 * are set up once; after that the tests share one demo, one cache and one list of heard events.
 * The order of the tests therefore counts: the first fills the cache that the second and third
 * start from. The last group empties the cache itself and damages single answers on their way in.
 */
import '../tools/freshLocalStorage.ts';
import { mapValues } from 'es-toolkit';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { appSettings, encodedClient } from '../demo/api/settings.ts';
import { type DemoHome, startDemoHome } from '../demo/demoHome.ts';
import { publicKey } from '../demo/plugins/bundles.ts';
import { staticConfig } from '../src/config/staticConfig.ts';
import { closeConnection } from '../src/data/events/webSocketConnection.ts';
import { CapabilityStateStore } from '../src/data/homeStores/capabilityStateStore.ts';
import { UserStorageSyncStore } from '../src/data/homeStores/userStorageSync.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { listenTo } from '../src/data/stores/actionSet.ts';
import { actions, loadActions, systemActions } from '../src/data/stores/actionSets.ts';
import { registerStore } from '../src/data/stores/storeRegistry.ts';
import { getToken } from '../src/data/transport/accountOperations.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import { TokenClaims } from '../src/data/transport/tokenClaims.ts';
import { AppInit } from '../src/load/appInit.ts';
import { AppInitializationStore } from '../src/load/appInitializationStore.ts';
import { errorHandlerRegistration } from '../src/load/errorHandlerRegistration.ts';
import { log } from '../src/log/log.ts';
import { MessageStore } from '../src/messages/messageStore.ts';
import { ProductsStore } from '../src/plugins/productsStore.ts';
import { ShcStore } from '../src/settings/unit/shcStore.ts';

// Vitest moves this call above the imports, so the modules that use the database get the mock from
// the start, although the call stands below them.
vi.mock('../src/data/storage/localDatabase.ts');

let demo: DemoHome;
const heard: string[] = [];
const hear = (name: string) => () => void heard.push(name);
/** How many requests there were when the app could be used. */
let usable: number | undefined;
listenTo(
  {
    onInitialized() {
      heard.push('initialized');
      // Taken at the very moment of the event, so that load() can leave out what is asked for
      // later.
      usable = demo.requests().length;
    },
    onStatesLoaded: hear('statesLoaded'),
    onNewTakeOver: hear('newTakeOver'),
    onError: hear('error'),
  },
  systemActions,
  actions,
  loadActions,
);

beforeAll(async () => {
  log.setLevel('silent', false);
  demo = await startDemoHome({ drift: false });
  const settings = appSettings(demo.origin, publicKey);
  // The existing objects are filled rather than replaced, so modules that imported staticConfig
  // earlier see the demo's values too.
  Object.assign(staticConfig.paths, settings.paths);
  Object.assign(staticConfig.constants, settings.constants);
  errorHandlerRegistration();
  registerStore('application', { state: { inBackground: false } } as any);
  registerStore('shc', new ShcStore());
  registerStore('capabilityState', new CapabilityStateStore());
  registerStore('cloudStorage', new UserStorageSyncStore());
  registerStore('message', new MessageStore());
  registerStore('products', new ProductsStore());
  registerStore('appInitialization', new AppInitializationStore());

  const signIn = { UserName: 'anna.berg', Password: 'any', Grant_Type: 'password' };
  const answer = await getToken('Basic', encodedClient, JSON.stringify(signIn));
  Credentials.setCredentials(
    new TokenClaims({
      access: answer.access_token,
      expires: answer.expires_in,
      refresh: answer.refresh_token!,
    }),
  );
  entityCache.appVersion.set(staticConfig.constants.version);
  // The account name comes from Credentials, so the slot can only be filed after the sign-in
  // above.
  entityCache.slots.set({ [Credentials.accountName]: { config: -1, serial: '', seen: '' } });
});

afterAll(async () => {
  closeConnection('Test');
  await demo.stop();
});

// Empties the array in place, because the listeners keep pushing into this same one.
beforeEach(() => void heard.splice(0));

/** Loads the home and gives the paths asked for before the app could be used. */
async function load(): Promise<string[]> {
  const before = demo.requests().length;
  // Stays undefined if the app never gets as far as onInitialized, and slice then runs to the end
  // of the log. With 40 requests before and usable at 55, the paths of requests 40 to 54 come
  // back; without the event, all from 40 on.
  usable = undefined;
  await new AppInit().initializeAppData();
  return demo
    .requests()
    .slice(before, usable)
    .map(({ path }) => path);
}

test('a first start fetches the whole home and the plug-ins it needs at once', async () => {
  const asked = await load();
  expect(heard).toEqual(['initialized', 'statesLoaded']);
  expect(asked).toEqual(expect.arrayContaining(['/api/v1/device', '/api/v1/capability', '/resources/']));
  expect(asked).not.toContain('/api/v1/capability/states');
  // Comparing the types rather than a count makes a failure name the kinds of device that lack a
  // plug-in.
  const withoutPlugin = entityCache.devices
    .getAll()
    .filter(({ id }) => !entityCache.devicePluginByDeviceId.get(id)?.plugin);
  expect(withoutPlugin.map(({ type }) => type)).toEqual([]);
  expect(entityCache.deviceStates.length()).toBeGreaterThan(0);
});

test('a second start takes products and plug-ins from the phone', async () => {
  entityCache.close();
  const asked = await load();
  expect(heard).toEqual(['initialized', 'statesLoaded']);
  expect(asked).toContain('/api/v1/device');
  // The dollar signs matter: the lists at /resources/ and /api/v1/product must not be fetched,
  // while /resources/hash and /api/v1/product/hash may be.
  expect(asked.filter((path) => /@bundle|resources\/$|v1\/product$/.test(path))).toEqual([]);
});

test('an offline unit is noticed before anything is asked of it', async () => {
  demo.unit({ connected: false });
  const asked = await load();
  expect(asked).toContain('/api/v1/status');
  // The load before may still read what events tell, but no part of the home.
  const parts = ['device', 'capability', 'location', 'interaction', 'homesetup'];
  expect(asked.filter((path) => parts.some((part) => path === `/api/v1/${part}`))).toEqual([]);
  // No 'initialized' was heard, so the paths checked above cover the whole attempt and not just
  // its beginning.
  expect(heard).toEqual(['error']);
  expect(entityCache.devices.keys().length).toBeGreaterThan(0);
  // The demo is shared, so the unit has to be back for the tests that follow.
  demo.unit({ connected: true });
  await load();
  expect(heard).toContain('initialized');
});

type Change = (value: any) => unknown;

/**
 * Goes down through lists and objects: { id: 'a', tags: ['b'], on: true } becomes { id: 7, tags:
 * [7], on: true }. The check for a truthy value keeps null as it is, since its typeof is 'object'
 * as well.
 */
const withoutTexts: Change = (value) => {
  if (typeof value === 'string') return 7;
  if (Array.isArray(value)) return value.map(withoutTexts);
  return value && typeof value === 'object' ? mapValues(value, withoutTexts) : value;
};

/**
 * Each fault touches one record and leaves the rest whole. A gap turns [a, b, c] into [null, b,
 * c], and gives an answer that is an object one more key holding null. The second fault takes its
 * answer apart as a list, so it fits only paths that answer with one.
 */
const faults: Record<string, Change> = {
  'a gap': (answer) => (Array.isArray(answer) ? [null, ...answer.slice(1)] : { ...answer, gap: null }),
  'numbers for texts': ([first, ...others]) => [withoutTexts(first), ...others],
};

/** What the phone knows of the home. */
const known = () => {
  const { devices, locations, scenarios, capabilityConfigs, products, plugins, userStorage } = entityCache;
  // A deep copy, so that later loads can't change the picture taken before them. The plug-ins are
  // sorted because their order doesn't count here.
  return structuredClone({
    ids: [devices, locations, scenarios].map((block) => block.keys()),
    lists: [capabilityConfigs, products, userStorage].map((list) => list.all()),
    plugins: plugins.map(({ id }) => id).toSorted(),
  });
};

/** As on a new phone. */
async function forgetHome(): Promise<void> {
  await entityCache.destroy(Credentials.accountName);
  entityCache.close();
  entityCache.plugins.set([]);
  entityCache.slots.set({ [Credentials.accountName]: { config: -1, serial: '', seen: '' } });
}

test.each([
  ['/api/v1/capability', 'numbers for texts'],
  ['/api/v1/interaction', 'a gap'],
  ['/api/v1/userstorage', 'a gap'],
  ['/api/v1/product', 'a gap'],
  ['/api/v1/product', 'numbers for texts'],
  ['/resources/', 'a gap'],
])('%s with %s harms one record alone, and that until the next start', async (path, fault) => {
  // The true fetch is kept under its own name, since the stub calls it; through globalThis the
  // stub would call itself without end.
  const { fetch } = globalThis;
  await load();
  const home = known();
  await forgetHome();
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const response = await fetch(...request);
    // The path has to match in full and the method has to be given as GET; other requests get
    // their answer unchanged.
    const isMeant = new URL(String(request[0])).pathname === path && request[1]?.method === 'GET';
    return isMeant ? Response.json(faults[fault]!(await response.json())) : response;
  });
  heard.splice(0);
  await load();
  // Has to go before the last load, which is to get true answers and so bring back the record that
  // was harmed.
  vi.stubGlobal('fetch', fetch);
  expect(heard).toContain('initialized');
  entityCache.close();
  heard.splice(0);
  await load();
  expect(heard).toContain('initialized');
  // Equal to the picture from before the fault, so the damaged record was neither kept nor left
  // out for good.
  expect(known()).toEqual(home);
});
