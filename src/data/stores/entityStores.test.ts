/*
 * Drives the entity stores through the shared action sets and checks what they publish, and in
 * places what the entity cache holds afterwards. The stores are created once for the whole module
 * and reset before each test, so a test must bring its own entities. Requests to the server are
 * replaced by answers that a test queues beforehand; those made with later() arrive when the test
 * says so, which lets it reorder them or reset a store while one is open.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { evaluate } from '../../pluginApi/pluginEvaluator.ts';
import { PluginsStore } from '../../pluginApi/pluginsStore.ts';
import { InsightsStore } from '../../plugins/insightsStore.ts';
import { ProductsStore } from '../../plugins/productsStore.ts';
import type { Device, Friend, RawPlugin, Relationship, User } from '../../records/records.ts';
import { UserStore } from '../../settings/people/userStore.ts';
import { ShcStore } from '../../settings/unit/shcStore.ts';
import { getUsersFromServer } from '../../signIn/userHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { Credentials } from '../transport/credentials.ts';
import { getInsightSubscriptions, getInsightsResults } from '../transport/dataOperations.ts';
import { fetchProduct } from '../transport/homeOperations.ts';
import { loadActions, systemActions } from './actionSets.ts';
import { CapabilitiesStore } from './capabilitiesStore.ts';
import { DevicePluginStore } from './devicesStore.ts';
import { ErrorStore } from './errorStore.ts';
import { LocationsStore } from './locationsStore.ts';
import { MembersStore } from './membersStore.ts';
import { Store } from './store.ts';
import { registerStore } from './storeRegistry.ts';

// Vitest hoists these calls above the imports, so the stores get the replaced modules as soon as
// they are loaded.
vi.mock('../storage/localDatabase.ts');
// With spy, the real functions stay in place until a test gives one of them another answer.
vi.mock('../transport/homeOperations.ts', { spy: true });
vi.mock('../transport/dataOperations.ts', { spy: true });
// The bare vi.fn() returns undefined, so a plug-in counts as refused unless a test queues a record
// for it.
vi.mock('../../pluginApi/pluginEvaluator.ts', () => ({ checkSignatures: async () => {}, evaluate: vi.fn() }));
vi.mock('../../signIn/userHelpers.ts', { spy: true });

/**
 * A plain store stands in under this name, so that a test can set the indicators directly. The
 * cast gets it past the type that the registry expects.
 */
const indicator = new Store<{ indicators: Record<string, unknown[]> }>(() => ({ indicators: {} }));
registerStore('indicator', indicator as never);

const devices = new DevicePluginStore();
const shc = new ShcStore();
const stores = {
  user: new UserStore(),
  products: new ProductsStore(),
  insights: new InsightsStore(),
  plugins: new PluginsStore(),
  capabilities: new CapabilitiesStore(),
  locations: new LocationsStore(),
  members: new MembersStore(),
  error: new ErrorStore(),
};
const { user, products, insights } = stores;

/** An answer that comes when the test says so. */
function later<T>() {
  // The placeholders only satisfy the compiler: a promise runs its executor at once, so both are
  // replaced before the return.
  let answer = (_value: T) => {};
  let fail = (_error: unknown) => {};
  const promise = new Promise<T>((resolve, reject) => {
    answer = resolve;
    fail = reject;
  });
  return { promise, answer, fail };
}
/**
 * A timer fires only after the pending promise callbacks have run, so chains of already answered
 * requests are through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

const lamp: Device = { id: 'lamp', product: 'P', type: 'Lamp', version: '1', config: {} };

beforeEach(() => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // The stores outlive a test, so whatever one leaves behind would otherwise show up in the next.
  for (const store of [devices, shc, ...Object.values(stores)]) store.reset();
});

test('devices hear a change before the central unit does, which therefore reads the new state', () => {
  const order: string[] = [];
  const unit = { ...lamp, id: 'unit', type: staticConfig.generalStatic.SHC_QUOREL };
  // Both listeners write to one array, which therefore shows the order across the two stores.
  const leave = [devices.subscribe(() => order.push('devices')), shc.subscribe(() => order.push('shc'))];
  systemActions.addOrUpdateDevice(unit);
  expect(order).toEqual(['devices', 'shc']);
  for (const end of leave) end();
  systemActions.initialized();
  // Initialization replaces the device map, and the unit was never put in a cached list. The other
  // store still holds the very object that was passed in, which toBe checks by identity.
  expect(devices.state.devices).toEqual({});
  expect(shc.state.device).toBe(unit);
});

test('a device state takes the changed values over, and a full list replaces them all', () => {
  systemActions.updateDeviceState('lamp', { a: { value: 1 }, b: { value: 1 } });
  // Only b is named here, so a keeps its 1 while b goes from 1 to 2. The list further down leaves
  // lamp out, and lamp disappears.
  systemActions.updateDeviceState('lamp', { b: { value: 2 } });
  expect(devices.state.states).toEqual({ lamp: { a: { value: 1 }, b: { value: 2 } } });
  systemActions.setDeviceStates([{ id: 'plug', state: {} }]);
  expect(devices.state.states).toEqual({ plug: {} });
});

// The second row holds DeviceFull as well, yet All makes it an owner and not a friend. Read alone
// gives neither.
test.each<[string, Relationship[], boolean, boolean]>([
  ['none', [], false, false],
  ['all rights', [{ config: { permission: 'All,DeviceFull' } }], true, false],
  ['an invited friend', [{ config: { permission: 'DeviceFull,Read' } }], false, true],
  ['a reader', [{ config: { permission: 'Read' } }], false, false],
])('rights of an account with the relationship: %s', (_, relationships, owner, friend) => {
  systemActions.setRelationship(relationships);
  expect(user.state).toMatchObject({ relationships, owner, friend });
});

test('an owner is known as one also when the load ends early, as it does while the unit is away', () => {
  // Nothing waits for the promise: the value must be readable from the cache as soon as set() has
  // been called.
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  const unitIsAway = { errorcode: staticConfig.errorCodes.controllerOffline };
  loadActions.error(unitIsAway);
  expect(user.state.owner).toBe(true);
  // Without this reset, the owner found in the first half could make the second half pass. There
  // the relationships are empty, and only the status set by the action can tell.
  user.reset();
  void entityCache.relationships.set([]);
  systemActions.setOwnerStatus(true);
  loadActions.error(unitIsAway);
  expect(user.state.owner).toBe(true);
});

test('the users are fetched once at a time; an answer for the account before is dropped', async () => {
  const request = vi.mocked(getUsersFromServer);
  const [first, second] = [later<[User, []]>(), later<[User, []]>()];
  // Queued in order: the first request gets the first promise, and the one after the reset gets
  // the second.
  request.mockReturnValueOnce(first.promise).mockReturnValueOnce(second.promise);
  systemActions.updateUserInfos();
  systemActions.updateUserInfos();
  expect(request).toHaveBeenCalledOnce();
  // The reset gives up the open request, so the next call sends one of its own instead of waiting
  // for it.
  user.reset();
  systemActions.updateUserInfos();
  expect(user.state.isIncomplete).toBe(true);
  second.answer([{ accountName: 'new' }, []]);
  await settle();
  // The older answer arrives last. If it were accepted, the former account would overwrite the new
  // one in both the state and the cache.
  first.answer([{ accountName: 'old' }, []]);
  await settle();
  expect(user.state.user).toEqual({ accountName: 'new' });
  expect(user.state.allUsers).toHaveLength(1);
  expect(entityCache.user.get()).toEqual({ accountName: 'new' });

  // The failed request leaves the data incomplete but no longer blocks: the next call asks again
  // and completes it.
  request.mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValueOnce([{ accountName: 'newer' }, []]);
  systemActions.updateUserInfos();
  await settle();
  expect(user.state.isIncomplete).toBe(true);
  systemActions.updateUserInfos();
  await settle();
  expect(user.state).toMatchObject({ user: { accountName: 'newer' }, isIncomplete: false });

  const slow = later<[User, Friend[]]>();
  request.mockReturnValueOnce(slow.promise);
  systemActions.updateUserInfos();
  // The friends are refreshed while the request is open. Its answer was put together earlier, so
  // its list must not bring a removed friend back.
  systemActions.refreshFriends([]);
  slow.answer([{ accountName: 'newer' }, [{ accountName: 'removed meanwhile' } as Friend]]);
  await settle();
  expect(user.state.friends).toEqual([]);
});

test('a product event changes the cached product, whatever the case of its name, or fetches a new one once', async () => {
  systemActions.addProduct({ type: 'Alarm.ORX', version: '1', config: { activated: false, limit: 3 } });
  // Stored as Alarm.ORX and named alarm.orx here: the limit must go from 3 to 5 on the same
  // product, without a second entry.
  systemActions.updateProductState('alarm.orx', { limit: 5 });
  expect(products.state.products[0]!.config!.limit).toBe(5);
  // The next load reads the stored copy when the list is the same.
  await entityCache.products.load();
  expect(entityCache.products.at(0)!.config!.limit).toBe(5);

  const fetched = { type: 'New.ORX', version: '1' };
  const request = vi.mocked(fetchProduct).mockResolvedValue([fetched]);
  systemActions.updateProductState('New.ORX', {});
  // The second event comes before the first has its answer, and the product must still be listed
  // once.
  systemActions.updateProductState('New.ORX', {});
  await settle();
  expect(products.state.products.map(({ type }) => type)).toEqual(['Alarm.ORX', 'New.ORX']);

  // An empty answer, for a product that the server does not know, must add nothing.
  request.mockResolvedValueOnce([]);
  systemActions.updateProductState('Gone.ORX', {});
  await settle();
  request.mockResolvedValueOnce([{ ...fetched, type: 'Foreign.ORX' }]);
  systemActions.updateProductState('Foreign.ORX', {});
  // The account changes while the request is open. The reset empties the cached products, and the
  // late answer must not put Foreign.ORX among those of the next account.
  Credentials.setCredentials();
  products.reset();
  await settle();
  expect(entityCache.products.all()).toEqual([]);
});

test('insights come with their results in order; what was read stays until all of it is read anew', async () => {
  const subscriptions = [
    { id: '1', insight: 'standby' },
    { id: '2', insight: 'fridge' },
  ];
  const request = vi.mocked(getInsightSubscriptions).mockResolvedValue(subscriptions);
  const result = vi.mocked(getInsightsResults).mockImplementation(async (insight) => insight);
  // Only the first result fails. Its place stays undefined, so that fridge keeps index 1 and still
  // matches the second subscription.
  result.mockRejectedValueOnce({ errorcode: 1 });
  systemActions.updateInsightSubscriptions();
  // Ignored while the first call is loading, hence the single request below.
  systemActions.updateInsightSubscriptions();
  expect(insights.state.loading).toBe(true);
  await settle();
  expect(request).toHaveBeenCalledOnce();
  expect(insights.state).toMatchObject({ available: false, loading: false, results: [undefined, 'fridge'] });

  const read = { available: true, loading: false, results: ['standby', 'fridge'] };
  // The first round succeeds and fills both results. Then one result fails, then the subscriptions
  // themselves, and each time the complete set from before has to stay.
  for (const failing of [undefined, result, request]) {
    failing?.mockRejectedValueOnce({ errorcode: 1 });
    systemActions.updateInsightSubscriptions();
    await settle();
    expect(insights.state).toMatchObject(read);
  }
  systemActions.updateInsightSubscriptions();
  // Reset while reading: the answers that still arrive must not fill the emptied store.
  insights.reset();
  await settle();
  expect(insights.state).toMatchObject({ available: false, loading: false, results: [] });
});

test('a plug-in is filed by its type; one that is refused changes nothing', async () => {
  const raw = { id: 'p', version: '1', type: 'device', content: '' };
  vi.mocked(evaluate).mockReturnValueOnce(undefined);
  systemActions.addPlugin(raw);
  // Adding a plug-in goes through asynchronous steps, so its outcome can be read only a turn
  // later.
  await settle();
  expect(stores.plugins.state.plugins).toEqual([]);
  for (const type of ['device', 'shc', 'unheard']) {
    vi.mocked(evaluate).mockReturnValueOnce({ ...raw, id: type, type });
    systemActions.addPlugin({ ...raw, id: type, type });
    await settle();
  }
  // A type that no store files, such as unheard, is still listed among the plug-ins, but it is
  // missing from the evaluated ones in the cache below.
  expect(stores.plugins.state.plugins).toHaveLength(3);
  expect(devices.state.plugins.map(({ id }) => id)).toEqual(['device']);
  expect(entityCache.plugins.map(({ id }) => id)).toEqual(['device', 'shc']);
});

test('only messages about problems put a device in error', () => {
  const record = (type: string) => ({ message: { type } });
  indicator.setState({
    indicators: {
      lamp: [record('News'), record('/message/DeviceUnreachable')],
      bulb: [record('/message/GlowLampUnreachable')],
      bridge: [record('/message/GlowBridgeUnreachable')],
      plug: [record('News')],
    },
  });
  expect(stores.error.state.data).toEqual({ lamp: true, bulb: true, bridge: true, plug: false });
  // The error store is not touched itself; it has to follow the indicators when they are emptied.
  indicator.reset();
  expect(stores.error.state.data).toEqual({});
});

test('removed capabilities take their states along; removing the unknown changes nothing', () => {
  const capability = { id: 'lamp', capabilityId: 'dim', device: '/device/lamp', type: 'Dimmer', config: {} };
  systemActions.addCapability(capability);
  // Nothing with this capabilityId exists yet, so the change adds it. Both share the id lamp,
  // which makes capabilityId the key that tells them apart.
  systemActions.changeCapability({ ...capability, capabilityId: 'power' });
  for (const capabilityId of ['dim', 'power']) {
    systemActions.updateCapabilityState(capabilityId, { id: 'lamp', capabilityId, state: [] });
  }
  systemActions.removeCapabilities(['dim', 'unknown']);
  expect(stores.capabilities.state.capabilities.map(({ capabilityId }) => capabilityId)).toEqual(['power']);
  expect(stores.capabilities.state.states.map(({ capabilityId }) => capabilityId)).toEqual(['power']);
});

test('rooms and members are replaced by id, and a new map tells screens that something changed', () => {
  systemActions.addLocation({ id: 'hall', config: { name: 'Hall' } });
  const before = stores.locations.state.locations;
  systemActions.changeLocation({ id: 'hall', config: { name: 'Entrance' } });
  expect(stores.locations.state.locations).toEqual({ hall: { id: 'hall', config: { name: 'Entrance' } } });
  // An equal map is not enough: a screen that compares references would miss a map changed in
  // place.
  expect(stores.locations.state.locations).not.toBe(before);
  systemActions.removeLocation('hall');
  expect(stores.locations.state.locations).toEqual({});

  // The first change adds m, and the second replaces it, which leaves one member named Anna.
  for (const name of ['Ann', 'Anna']) systemActions.changeMember({ id: 'm', config: { name } });
  // A state may come for a member who is not in the list; it is kept, and no member is made up for
  // it.
  systemActions.updateMemberState('stranger', { present: { value: true } });
  expect(stores.members.state).toEqual({
    members: [{ id: 'm', config: { name: 'Anna' } }],
    states: { stranger: { present: { value: true } } },
  });
  systemActions.removeMembers(['m']);
  expect(stores.members.state.members).toEqual([]);
});

test('the list of the plug-ins has those that come after the home, too', () => {
  const raw = (id: string) => ({ id, type: 'device', version: '1' }) as RawPlugin;
  void entityCache.rawPlugins.set([raw('first')]);
  systemActions.initialized();
  // Only first was cached at initialization. The list must be read again once the installation is
  // announced, or later would stay out.
  void entityCache.rawPlugins.set([raw('first'), raw('later')]);
  systemActions.pluginsInstalled();
  expect(stores.plugins.state.plugins.map(({ id }) => id)).toEqual(['first', 'later']);
});
