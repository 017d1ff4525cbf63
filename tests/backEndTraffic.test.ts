/*
 * Runs the app's own transport operations against a demo back end that is started for these tests.
 * After one sign-in, a first table reads, a second one writes, and single tests cover stored user
 * data, the binding of a unit and the renewal of a token. The tests share one demo home and the
 * global `Credentials`, so their order matters: later ones find what earlier ones have left. The
 * import on this line stands first because modules are evaluated in the order of their imports.
 */
import '../tools/freshLocalStorage.ts';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { appSettings, encodedClient } from '../demo/api/settings.ts';
import { type DemoHome, startDemoHome } from '../demo/demoHome.ts';
import { staticConfig } from '../src/config/staticConfig.ts';
import {
  createActivateDeviceDiscoveryRequest,
  createSnapshotFromCameraRequest,
  postStateRequest,
} from '../src/data/domain/actionRecords.ts';
import { createRuleRunRequest } from '../src/data/domain/ruleRunRecord.ts';
import * as commands from '../src/data/domain/shcCommands.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { listenTo } from '../src/data/stores/actionSet.ts';
import { systemActions } from '../src/data/stores/actionSets.ts';
import * as account from '../src/data/transport/accountOperations.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import * as data from '../src/data/transport/dataOperations.ts';
import * as home from '../src/data/transport/homeOperations.ts';
import { type LoginToken, TokenClaims } from '../src/data/transport/tokenClaims.ts';
import { errorHandlerRegistration } from '../src/load/errorHandlerRegistration.ts';
import { log } from '../src/log/log.ts';
import type { Device } from '../src/records/records.ts';
import { registerVshc } from '../src/setup/unitRegistration.ts';

const { SHC_TYPE, utilityDeviceType } = staticConfig.generalStatic;
let demo: DemoHome;
/**
 * Set in `beforeAll`, whereas the tables below are built before that. Their rows may therefore use
 * it just inside their functions, not as a ready argument.
 */
let device: Device;

// In place of the application store.
listenTo(
  { onLogin: (token: LoginToken) => Credentials.setCredentials(new TokenClaims(token)) },
  systemActions,
);

/**
 * Fetches a token with the password grant and hands it to `systemActions.login`. The listener
 * above puts it into `Credentials`, which makes this account the one that the following calls act
 * for. A second call replaces the account of the first.
 */
async function signIn(UserName: string): Promise<void> {
  const body = JSON.stringify({ UserName, Password: 'any', Grant_Type: 'password' });
  const answer = await account.getToken('Basic', encodedClient, body);
  // The back end's field names are changed here to those of `LoginToken`.
  const { access_token: access, expires_in: expires, refresh_token: refresh } = answer;
  systemActions.login({ access, expires, refresh: refresh! });
}

// The steps build on each other: the demo home must run before its origin is known, the paths must
// point there before anybody can sign in, and the devices can be read just after that.
beforeAll(async () => {
  log.setLevel('silent', false);
  demo = await startDemoHome({ drift: false });
  const settings = appSettings(demo.origin, '');
  // The settings are copied into the existing objects instead of replacing them, so modules that
  // already hold `paths` or `constants` see the new values as well.
  Object.assign(staticConfig.paths, settings.paths);
  Object.assign(staticConfig.constants, settings.constants);
  entityCache.appVersion.set(staticConfig.constants.version);
  errorHandlerRegistration();
  await signIn('anna.berg');
  const devices = await home.getAllDevices();
  entityCache.devices.setWith(devices, ({ id }) => id);
  // The second device of the demo home. It must have at least one capability, since `plug` looks
  // for its first one.
  device = devices[1]!;
});

afterAll(() => demo.stop());

// These rows read, and they stand before the table of writes, which deletes messages, pictures and
// activities. An operation that needs arguments is wrapped in a function, so that each row can be
// called without any.
test.each<[string, () => Promise<unknown>]>([
  ['getControllerStatus', () => home.getControllerStatus()],
  ['fetchDevice', () => home.fetchDevice(device.id)],
  ['getAllDeviceStates', home.getAllDeviceStates],
  ['getAllCapabilities', home.getAllCapabilities],
  ['getAllCapabilityStates', () => home.getAllCapabilityStates(true)],
  ['getAllCapabilityStatesByDevice', () => home.getAllCapabilityStatesByDevice(device.id)],
  ['getAllLocations', home.getAllLocations],
  ['getAllScenarios', home.getAllScenarios],
  ['getAllMessages', home.getAllMessages],
  ['getAvailableProducts', () => home.getAvailableProducts()],
  ['fetchProduct', () => home.fetchProduct(device.product)],
  ['getProductHash', home.getProductHash],
  ['getPluginHash', data.getPluginHash],
  ['getPluginMetadata', () => data.getPluginMetadata(SHC_TYPE.QUOREL)],
  ['getUserStorageData', () => data.getUserStorageData()],
  ['getDeviceActivities', () => data.getDeviceActivities({ device, page: 1, pagesize: 5 })],
  ['getDeviceActivityDatesSurvey', () => data.getDeviceActivityDatesSurvey({ device })],
  [
    'getUtilityActivities',
    () => data.getUtilityActivities({ DataSource: { Data: utilityDeviceType.WATER } }, 'meter-water'),
  ],
  ['getThumbnails', () => data.getThumbnails(undefined, 1, 5, 'medium')],
  ['getAllImageMetaData', () => data.getAllImageMetaData()],
  ['getInsightSubscriptions', data.getInsightSubscriptions],
  ['retrieveSubscription', data.retrieveSubscription],
  ['getUser', account.getUser],
  ['getFriends', account.getFriends],
  ['getRelationship', account.getRelationship],
  ['getPartners', () => account.getPartners()],
  ['getHome', account.getHome],
  ['getHomeSetup', account.getHomeSetup],
  ['getHomeState', account.getHomeState],
  ['getAllMembers', account.getAllMembers],
  ['getMemberStates', account.getMemberStates],
  ['getHomePresenceData', () => account.getHomePresenceData({ page: 1, pageSize: 5 })],
  ['getAllSubscriptions', () => account.getAllSubscriptions('anna.berg', 'Push')],
])('the back end answers %s', async (_name, operation) => {
  // A list passes as an object too. The content is not compared: a row fails when the call rejects
  // or gives something like a text or undefined.
  expect(await operation()).toBeTypeOf('object');
});

/** The first record that a test can do something to. */
const first = async <T>(list: Promise<T[]>, fits: (item: T) => boolean = () => true): Promise<T> =>
  (await list).find(fits)!;
/**
 * A device names its capabilities by path, and the last part is the id: "a/b/12" gives "12".
 */
const plug = () =>
  first(home.getAllCapabilities(), ({ id }) => id === device.capabilities![0]!.split('/').at(-1));
const camera = () => first(home.getAllCapabilities(), ({ type }) => type.includes('Camera'));
/**
 * One page with one picture is enough. Each call asks again, so `deleteImageById` does not leave
 * the next row with a picture that is gone.
 */
const picture = () => first(data.getThumbnails(undefined, 1, 1, 'small'));
const rule = () => first(home.getAllScenarios());
/**
 * Read anew at each use. The rows that need a message must stand before `deleteAllMessages`: with
 * an empty list `first` gives undefined, and reading its id would throw.
 */
const message = () => first(home.getAllMessages());
const member = () => first(account.getAllMembers());
/**
 * Serves two rows in turn: `putSubscription` changes the subscription, then
 * `unsubscribeFromPushNotifications` removes it.
 */
const pushSubscription = () => first(account.getAllSubscriptions('anna.berg', 'Push'));
/**
 * The same room is made, changed and deleted by three rows in a row, so nothing of it is left for
 * later tests.
 */
const room = { id: 'attic', config: { name: 'Attic', type: 'Other' }, tags: {} };
const state = { name: 'mode', type: '/entity/Constant' as const, constant: { value: 'Auto' } };
/**
 * The filter's value is a list written as JSON text, not a list itself.
 */
const filters = { type: '["Custom"]' };
/**
 * The rows for this product follow its life: provisioned, activated and in the end removed.
 */
const product = 'DemoHoliday.ORX';

// In this order: some delete what others have made.
test.each<[string, () => Promise<unknown>]>([
  ['fetchCapability', async () => home.fetchCapability((await plug()).id)],
  ['getCapabilityState', async () => home.getCapabilityState((await plug()).id)],
  ['putCapability', async () => home.putCapability(await plug())],
  ['putDevice', () => home.putDevice(device)],
  ['postDevice', () => home.postDevice({ ...device, id: 'copy', serialNumber: 'copy', capabilities: [] })],
  ['deleteDevice', () => home.deleteDevice('copy')],
  ['postLocation', () => home.postLocation(room)],
  ['putLocation', () => home.putLocation(room)],
  ['deleteLocation', () => home.deleteLocation(room.id)],
  ['postScenario', async () => home.postScenario({ ...(await rule()), id: 'copy' })],
  ['putScenario', async () => home.putScenario(await home.getScenarioById('copy'))],
  ['deleteScenario', () => home.deleteScenario('copy')],
  ['postAction', async () => home.postAction(postStateRequest((await plug()).id, 'isOn', true))],
  ['postTriggerRule', async () => home.postTriggerRule(createRuleRunRequest((await rule()).rules![0]!.id))],
  ['postDeviceDiscoveryAction', () => home.postDeviceDiscoveryAction(createActivateDeviceDiscoveryRequest())],
  [
    'takeSnapshotFromCamera',
    async () =>
      home.takeSnapshotFromCamera(createSnapshotFromCameraRequest((await camera()).id, 'DemoCamera.ORX')),
  ],
  ['getLoggingConfig', commands.getLoggingConfig],
  ['setLoggingConfig', () => commands.setLoggingConfig(30)],
  ['uploadLogs', commands.uploadLogs],
  ['uploadSystemInfos', commands.uploadSystemInfos],
  ['updateDeviceFirmware', () => commands.updateDeviceFirmware(device.id)],
  ['saveConfig', () => commands.saveConfig({ name: 'Home' })],
  ['updateMessageReadStatus', async () => commands.updateMessageReadStatus(await message(), true)],
  ['markAllMessagesAsRead', commands.markAllMessagesAsRead],
  ['deleteMessage', async () => home.deleteMessage((await message()).id)],
  ['deleteAllMessages', home.deleteAllMessages],
  ['provisionProduct', () => home.provisionProduct(product)],
  ['activateProduct', () => home.activateProduct(product)],
  ['updateSHCWithNewVersionOfProduct', () => home.updateSHCWithNewVersionOfProduct()],
  ['removeProduct', () => home.removeProduct(product)],
  [
    'getUtilityDataSurvey',
    () => data.getUtilityDataSurvey({ DataSource: { Data: utilityDeviceType.WATER } }, 'meter-water'),
  ],
  ['getThumbnailById', async () => data.getThumbnailById((await picture()).id, 'large')],
  ['getRawImageById', async () => data.getRawImageById((await picture()).id)],
  ['deleteImageById', async () => data.deleteImageById((await picture()).id)],
  ['deleteMultipleImages', () => data.deleteMultipleImages()],
  ['deleteAllActivitiesData', data.deleteAllActivitiesData],
  ['deleteAllHEMData', data.deleteAllHEMData],
  ['getInsightsResults', () => data.getInsightsResults('StandbyUse')],
  ['createSubscription', () => data.createSubscription('utility', ['energy'])],
  ['extractOnetimeData', () => data.extractOnetimeData('utility', 'energy')],
  ['deleteSubscription', () => data.deleteSubscription('utility', 'energy')],
  ['createUser', async () => account.createUser(await account.getUser())],
  ['resendConfirmationEmail', account.resendConfirmationEmail],
  ['deleteStoreAccount', account.deleteStoreAccount],
  ['deleteFriend', () => account.deleteFriend('ben.berg')],
  ['createFriend', () => account.createFriend('ben.berg', 'DeviceFull,DeviceRead', 'Ben')],
  ['updateFriend', () => account.updateFriend('ben.berg', 'DeviceRead', 'Ben')],
  ['putOptin', () => account.putOptin(1, { accepted: true })],
  ['putHome', async () => account.putHome(await account.getHome())],
  ['putHomeSetup', async () => account.putHomeSetup(await account.getHomeSetup())],
  ['putHomeState', () => account.putHomeState(state)],
  ['getMemberState', async () => account.getMemberState((await member()).id)],
  ['setMemberActive', async () => account.setMemberActive((await member()).id, true)],
  ['pairDevice', () => account.pairDevice({ deviceId: 'p1', deviceInfo: 'Phone' })],
  ['unpairDevice', account.unpairDevice],
  [
    'getMemberPresenceData',
    async () => account.getMemberPresenceData((await member()).id, { page: 1, pageSize: 5 }),
  ],
  ['deleteHomePresenceData', account.deleteHomePresenceData],
  ['deleteAllMemberPresenceData', account.deleteAllMemberPresenceData],
  ['postSubscription', () => account.postSubscription('anna.berg', 'GCM', 'p1', 't', filters)],
  [
    'putSubscription',
    async () =>
      account.putSubscription('anna.berg', 'GCM', 'p1', 't', (await pushSubscription()).id, filters),
  ],
  [
    'unsubscribeFromPushNotifications',
    async () => account.unsubscribeFromPushNotifications((await pushSubscription()).id!),
  ],
  ['getAESSymmetricKey', () => account.getAESSymmetricKey('12345678')],
])('the back end accepts %s', async (_name, operation) => {
  // Passing means that the promise was fulfilled. The result is not looked at, because this table
  // asks just whether the call is accepted.
  await operation();
});

// The writes are checked by reading back. The entry must be there after `putUserStorageData`, and
// after its deletion the partition must answer with an empty list instead of an error. For the log
// lines it is enough that the call does not reject.
test('writes without an answer are accepted', async () => {
  await data.putUserStorageData([{ partition: 'Test', key: 'a', value: '1' }]);
  expect(await data.getUserStorageData('Test', 'a')).toMatchObject([{ key: 'a', value: '1' }]);
  await data.deleteUserStorage('Test', 'a');
  expect(await data.getUserStorageData('Test')).toEqual([]);
  await data.sendLogsToServer([{ time: 'now', message: 'test', extraData: [] }]);
});

// Goes through the whole life of a binding with one account: a wrong PIN, the right one, the end
// of the relationship, a virtual unit and last the deletion of the account. Each step needs the
// state that the one before has left.
test('an account without a unit is bound to one in the local network, and to a virtual one', async () => {
  await signIn('noah.lind');
  // The unit is reached through the demo's own host, with its local address as a part of the path.
  const address = `${new URL(demo.origin).host}/local/192.168.1.24/`;
  expect(await account.getLocalShcAvailableWifiNetworks(address)).not.toEqual([]);
  // Else the unit updates itself first.
  demo.time(0);
  // Pressed before the status is read, from which the serial number and the PIN for the
  // registration are taken.
  demo.pressUnitButton();
  const { serialNumber, registrationPin } = await commands.getLocalShcStatus(address);
  // The wrong PIN is tried while the account is still unbound, so the success that follows is owed
  // to the right PIN alone.
  await expect(account.createRelationship('noah.lind', serialNumber, 'wrong', false)).rejects.toMatchObject({
    errorcode: staticConfig.errorCodes.missingArgument,
  });
  await account.createRelationship('noah.lind', serialNumber, registrationPin, false);
  expect(await account.getRelationship()).toMatchObject([{ serialNumber }]);
  // Ends the binding to the local unit before the virtual one is registered.
  await account.deleteRelationship();
  await registerVshc();
  // `registerVshc` must leave the new unit in `Credentials`, where a serial number with a leading
  // V tells it from the local one.
  expect(Credentials.serialNumber).toMatch(/^V/);
  // Comes last, as the calls above need the account.
  await account.deleteUser();
});

// Three calls start together with a token that the back end no longer accepts. If each of them
// renewed it alone, three requests for a token would be counted instead of one.
test('calls that find the token expired share one refresh', async () => {
  // Signs in anew because the test before has deleted the account it used.
  await signIn('anna.berg');
  const expired = Credentials.accessToken;
  const refreshes = () => demo.requests().filter(({ path }) => path === '/auth/token').length;
  // Taken after the sign-in. The demo's record of requests also holds those of earlier tests, so
  // just the difference counts.
  const before = refreshes();
  // From here on the token remembered in `expired` is refused, though the client has not been
  // told.
  demo.tokens({ expireNow: true });
  await Promise.all([home.getAllDevices(), home.getAllLocations(), account.getUser()]);
  // The renewed token must have reached `Credentials`, where later calls find it.
  expect(Credentials.accessToken).not.toBe(expired);
  expect(refreshes() - before).toBe(1);
});
