/*
 * Drives the product helpers and operations with the real cache, action sets and event handlers,
 * while the database and the transport are mocked. An operation orders something from the mocked
 * server, then waits for an event, a new reading or the end of its time; the tests supply these by
 * calling handlers, by `fetchProduct` and by fake timers. What an operation concludes is seen in
 * its answer and in the actions it sends, caught by `changed` and `removed`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { eventHandlerRegistry } from '../data/events/eventHandlerRegistry.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { socketActions, systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import * as server from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { PluginInfo } from '../records/inclusionDeclarations.ts';
import type { Product } from '../records/records.ts';
import { getPluginByProductType } from './pluginLookup.ts';
import { getServices, isUpdateAvailable, withReport } from './productHelpers.ts';
import {
  getDrivers,
  getServiceStateCacheOrServer,
  installAndConfirm,
  isProductReadyToUse,
  uninstallProduct,
} from './productOperations.ts';
import {
  getAppServiceActiveState,
  getInfoLink,
  getServiceActiveState,
  getServicePluginByProduct,
} from './servicePluginHelpers.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');

const { ACTIVE, ERROR, INACTIVE } = staticConfig.generalStatic.SERVICE_STATUS;
/**
 * The fixed version makes the uid of product A "A.1".
 */
const product = (type: string, members: Partial<Product> = {}): Product => ({
  type,
  version: '1',
  ...members,
});
const products = (...list: Product[]) => void entityCache.products.set(list);
const plugins = (...list: object[]) => entityCache.plugins.set(list as never);
const cached = (type: string) => entityCache.products.first((each) => each.type === type);

const changed = vi.fn();
const removed = vi.fn();
// Registered once for the whole file. The reset before each test clears the recorded calls but
// leaves the listeners in place.
listenTo({ onChangeProduct: changed, onRemoveProducts: removed }, systemActions);

beforeEach(() => {
  // The waits last up to minutes, so tests move the clock themselves.
  vi.useFakeTimers();
  // Has to come before the spies below, whose replacements it would take away.
  vi.resetAllMocks();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // The account is part of the key under which a running installation is kept, and one test
  // changes it midway.
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
});

// A row holds the product before, the report and the product after. The rows with 0 show that a
// falsy value is replaced and also accepted. `other` is dropped as an unknown key. `activeOnShc`
// sets `provisioned` in both last rows, but enters the state only where it was already present.
test.each<[Partial<Product>, Record<string, unknown>, Partial<Product>]>([
  [{ config: { limit: 5 } }, { limit: 6 }, { config: { limit: 6 } }],
  [{ config: { limit: 0 }, state: {} }, { limit: 6 }, { config: { limit: 6 }, state: {} }],
  [{ state: { volume: 3 } }, { volume: 0 }, { state: { volume: 0 } }],
  [{ state: { volume: 0 } }, { volume: 3 }, { state: { volume: 3 } }],
  [{}, { enabledByUser: 'True', other: 1 }, { state: { enabledByUser: 'True' } }],
  [{ state: {} }, { activeOnShc: 'True' }, { state: {}, provisioned: true }],
  [
    { state: { activeOnShc: true }, provisioned: true },
    { activeOnShc: false },
    { state: { activeOnShc: false }, provisioned: false },
  ],
])('%o told %o becomes %o', (before, news, after) => {
  expect(withReport(product('A', before), news)).toEqual(product('A', after));
  // Only the row with the empty product warns, and once for its two keys: the first key creates
  // the state that the second one finds.
  expect(log.warn).toHaveBeenCalledTimes(before.state || before.config?.limit ? 0 : 1);
});

test('flags may be texts, and types differ in their case', () => {
  products(
    product('A', { state: { updateAvailable: 'True' } }),
    product('B', { state: { updateAvailable: 'False' } }),
    product('C'),
  );
  // The lower-case "a.1" finds product A, the text "False" counts as no, and C has no state at
  // all.
  expect(['a.1', 'B.1', 'C.1'].map(isUpdateAvailable)).toEqual([true, false, false]);
});

test('services and drivers follow the plug-ins, each once', () => {
  products(
    product('X', { provisioned: 'False' }),
    product('Y', { provisioned: 'True' }),
    product('Z', { provisioned: true }),
  );
  const addIn = { type: 'device', Type: 'AddIn' };
  const service = { type: 'service' };
  // "x" leads to the same product as "X", and "Gone" to none. The last plug-in names Z too, but
  // its `Type` is not that of a driver.
  plugins(
    ...['X', 'Y', 'x', 'Gone'].map((ProductType) => ({ ...service, ProductType })),
    ...['X', 'Y', 'Z'].map((ProductType) => ({ ...addIn, ProductType })),
    { type: 'device', Type: 'Device', ProductType: 'Z' },
  );
  // X is listed although it is not provisioned: services are not filtered by that.
  expect(getServices().map(({ type }) => type)).toEqual(['X', 'Y']);
  // Here X is left out as not provisioned, and the rest comes in reverse plug-in order.
  expect(getDrivers().map(({ type }) => type)).toEqual(['Z', 'Y']);
});

// The columns are the cached product, whether the server agrees to activate it, and the answer. A
// product in use is ready even though activation would fail, so none is needed. One that is not
// installed is not ready even though activation would succeed.
test.each<[string, Partial<Product> | undefined, boolean, boolean]>([
  ['unknown', undefined, true, false],
  ['not installed', { provisioned: 'False', state: { enabledByUser: true } }, true, false],
  ['in use', { provisioned: true, state: { enabledByUser: 'True' } }, false, true],
  ['switched off', { provisioned: true }, true, true],
  ['switched off, and staying so', { provisioned: true }, false, false],
])('a product that is %s', async (_, members, canActivate, isReady) => {
  products(...(members ? [product('A', members)] : []));
  if (canActivate) vi.mocked(server.activateProduct).mockResolvedValue('');
  else vi.mocked(server.activateProduct).mockRejectedValue({ errorcode: 1 });
  expect(await isProductReadyToUse('a')).toBe(isReady);
});

/**
 * Calls the registered handlers directly, as if the event stream had brought the news. It has an
 * effect only while somebody is waiting, so the operation must have begun.
 */
const tellRemoved = () => {
  for (const handle of eventHandlerRegistry.getHandlers().get('statechanged') ?? []) {
    handle({ type: 'StateChanged', source: '/product/A' } as never);
  }
};

test('a removed service stays on offer, a removed driver goes', async () => {
  products(product('A', { provisioned: true }));
  // Passes only if `uninstallProduct` starts to listen before it sends the order; a listener added
  // after the answer would miss this event.
  vi.mocked(server.removeProduct).mockImplementation(async () => {
    // The event may be faster than the answer.
    tellRemoved();
    return '';
  });
  await uninstallProduct('A', true);
  expect(changed).toHaveBeenCalledWith(product('A', { provisioned: false }));
  // The action carried a clone, so the cached product still says that it is provisioned.
  expect(cached('A')!.provisioned).toBe(true);
  await uninstallProduct('A');
  expect(removed).toHaveBeenCalledWith(['A']);

  // Somebody else was faster.
  const { entityNotFound } = staticConfig.errorCodes;
  // A product that the server no longer knows counts as removed, so the error turns into a yes.
  vi.mocked(server.removeProduct).mockRejectedValueOnce({ errorcode: entityNotFound });
  expect(await uninstallProduct('A')).toBe(true);
});

test('a removal that nobody confirms, or that ends with another account, changes nothing', async () => {
  products(product('A'));
  vi.mocked(server.removeProduct).mockResolvedValue('');
  // Reading again does not confirm the removal either, which leaves only the end of the waiting
  // time.
  vi.mocked(server.fetchProduct).mockResolvedValue([product('A', { provisioned: true })]);
  const unconfirmed = uninstallProduct('A');
  // Long enough for the wait to run out. The order had been accepted by then, which makes the
  // answer true although nothing was confirmed.
  await vi.advanceTimersByTimeAsync(130_000);
  // The unit has taken the order, and is slow.
  expect(await unconfirmed).toBe(true);
  // This time the order itself fails, so it never counts as taken and the answer is false.
  vi.mocked(server.removeProduct).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.brokenPipe });
  const lost = uninstallProduct('A');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await lost).toBe(false);
  const late = uninstallProduct('A');
  // The account changes between the order and its event, so the removal must not be applied to the
  // list of the new one. The answer itself is left open here.
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('ben');
  tellRemoved();
  await late;
  // Covers all three attempts above.
  expect(removed).not.toHaveBeenCalled();
});

test('a driver that came while the event stream was away is not waited for any longer', async () => {
  products(product('A'));
  vi.mocked(server.provisionProduct).mockResolvedValue('');
  // The new reading shows the product as installed. It counts because the cached one was not
  // provisioned when the order began; otherwise only an event would do.
  vi.mocked(server.fetchProduct).mockResolvedValue([product('A', { provisioned: true })]);
  const installation = installAndConfirm('A');
  // No event about the product arrives and the clock stands still: this action alone makes the
  // waiting code read again.
  socketActions.eventsMissed();
  await installation;
  expect(changed).toHaveBeenCalledWith(product('A', { provisioned: true }));
});

test('an order whose answer was lost may be carried out: nobody says that it was refused', async () => {
  products(product('A'));
  const { brokenPipe } = staticConfig.errorCodes;
  vi.mocked(server.provisionProduct).mockRejectedValue({ errorcode: brokenPipe });
  // The reading shows no installation, so the caller receives the original error with its code.
  vi.mocked(server.fetchProduct).mockResolvedValue([product('A')]);
  // The expectation is attached before the clock moves. The promise rejects during that move, and
  // without a handler it would be reported as an unhandled rejection.
  const lost = expect(installAndConfirm('A')).rejects.toMatchObject({ errorcode: brokenPipe });
  await vi.advanceTimersByTimeAsync(10_000);
  await lost;
});

test('the state of a product comes from the server when the app does not know it', async () => {
  products(product('A', { state: { on: 1 } }));
  vi.mocked(server.fetchProduct).mockResolvedValue([]);
  expect(await getServiceStateCacheOrServer('A')).toEqual({ on: 1 });
  // The cache is searched with the exact case here, so "a" misses A and the server is asked. Its
  // empty list gives undefined.
  expect(await getServiceStateCacheOrServer('a')).toBeUndefined();
});

test('a service’s plug-in may judge its state, in a word or by yes and no', () => {
  const answering = (answer: unknown) => ({ Info: { JsIsActiveFunction: () => answer } });
  // Replaces all plug-ins by one service for "A" and asks about product "a", so each use also
  // relies on the case being ignored.
  const state = (members: object, provisioned = true) => {
    plugins({ type: 'service', ProductType: 'A', ...members });
    return getServiceActiveState(product('a', { provisioned }));
  };
  const driver = { type: 'device', ProductType: 'a', ...answering(ACTIVE) };
  // The driver comes first and would answer active; the expected error shows that the service's
  // plug-in is the one asked.
  plugins(driver, { type: 'service', ProductType: 'a', ...answering(ERROR) });
  expect(getServiceActiveState(product('a'))).toBe(ERROR);
  // Without a function, `provisioned` decides between active and inactive. A word from the plug-in
  // is taken as it is, and false becomes inactive.
  expect([state({}), state({}, false), state(answering(ERROR)), state(answering(false))]).toEqual([
    ACTIVE,
    INACTIVE,
    ERROR,
    INACTIVE,
  ]);
  // A service without a product has nothing provisioned to go by: it is active unless its function
  // says otherwise, and "yes" does not count as otherwise.
  expect(
    [{}, answering(INACTIVE), answering('yes')].map((each) => getAppServiceActiveState(each as never)),
  ).toEqual([ACTIVE, INACTIVE, ACTIVE]);
  // The last use of `state` left a service for "A" in the cache. The general lookup finds it for
  // "a", while `getServicePluginByProduct` does not.
  expect(getPluginByProductType('a')).toBeDefined();
  expect(getServicePluginByProduct(product('a'))).toBeUndefined();
});

test('a device’s own information hides that of its plug-in', () => {
  const plugin = { Info: { ReleaseNotesUrl: '{language}/info' }, SupportedDevices: [{ DeviceUid: 'A' }] };
  const pick = ({ ReleaseNotesUrl }: PluginInfo) => ReleaseNotesUrl;
  // The device has no information of its own, so the plug-in's is used, with the language filled
  // into the address.
  expect(getInfoLink(plugin as never, pick, 'OkTag')).toMatchObject({ url: 'en/info', tag: 'OK' });
  // Even an empty `PluginInfo` hides the plug-in's information as a whole; a missing member is not
  // looked up there.
  plugin.SupportedDevices = [{ DeviceUid: 'A', PluginInfo: {} } as never];
  expect(getInfoLink(plugin as never, pick, 'OkTag')).toBeUndefined();
});
