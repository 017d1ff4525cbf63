import '../tools/unitSetup.ts';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoHome, startDemoHome } from '../demo/demoHome.ts';
import { appSettings, encodedClient } from '../demo/servers/settings.ts';
import { staticConfig } from '../src/config/staticConfig.ts';
import type { Device } from '../src/data/domain/records.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { listenTo } from '../src/data/stores/actionSet.ts';
import { systemActions } from '../src/data/stores/actionSets.ts';
import * as account from '../src/data/transport/accountOperations.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import * as data from '../src/data/transport/dataOperations.ts';
import { errorHandlerRegistration } from '../src/data/transport/errorHandlerRegistration.ts';
import * as home from '../src/data/transport/homeOperations.ts';
import { type LoginToken, TokenClaims } from '../src/data/transport/tokenClaims.ts';
import { log } from '../src/shell/log/log.ts';

const { SHC_TYPE, utilityDeviceType } = staticConfig.generalStatic;
let demo: DemoHome;
let device: Device;

// In place of the application store.
listenTo(
  { onLogin: (token: LoginToken) => Credentials.setCredentials(new TokenClaims(token)) },
  systemActions,
);

beforeAll(async () => {
  log.setLevel('silent', false);
  demo = await startDemoHome({ drift: false });
  const settings = appSettings(demo.origin, '');
  Object.assign(staticConfig.paths, settings.paths);
  Object.assign(staticConfig.constants, settings.constants);
  entityCache.appVersion.set(staticConfig.constants.version);
  errorHandlerRegistration();
  const signIn = { UserName: 'anna.berg', Password: 'any', Grant_Type: 'password' };
  const answer = await account.getToken('Basic', encodedClient, JSON.stringify(signIn));
  const { access_token: access, expires_in: expires, refresh_token: refresh } = answer;
  systemActions.login({ access, expires, refresh: refresh! });
  device = (await home.getAllDevices())[1]!;
});

afterAll(() => demo.stop());

test.each<[string, () => Promise<unknown>]>([
  ['getControllerStatus', () => home.getControllerStatus()],
  ['getDevice', () => home.getDevice(device.id)],
  ['getAllDeviceStates', home.getAllDeviceStates],
  ['getAllCapabilities', home.getAllCapabilities],
  ['getAllCapabilityStates', () => home.getAllCapabilityStates(true)],
  ['getAllCapabilityStatesByDevice', () => home.getAllCapabilityStatesByDevice(device.id)],
  ['getAllLocations', home.getAllLocations],
  ['getAllScenarios', home.getAllScenarios],
  ['getAllMessages', home.getAllMessages],
  ['getAvailableProducts', () => home.getAvailableProducts()],
  ['getProduct', () => home.getProduct(device.product)],
  ['getProductHash', home.getProductHash],
  ['getPluginHash', data.getPluginHash],
  ['getPluginMetadata', () => data.getPluginMetadata(SHC_TYPE.QUOREL)],
  ['getUserStorageData', () => data.getUserStorageData()],
  [
    'getDeviceActivities',
    () => data.getDeviceActivities(device, undefined, undefined, undefined, undefined, 1, 5),
  ],
  ['getDeviceActivityDatesSurvey', () => data.getDeviceActivityDatesSurvey(device)],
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
  expect(await operation()).toBeTypeOf('object');
});

test('writes without an answer are accepted', async () => {
  await data.putUserStorageData([{ partition: 'Test', key: 'a', value: '1' }]);
  expect(await data.getUserStorageData('Test', 'a')).toMatchObject([{ key: 'a', value: '1' }]);
  await data.deleteUserStorage('Test', 'a');
  expect(await data.getUserStorageData('Test')).toEqual([]);
  await data.sendLogsToServer([{ time: 'now', message: 'test' }]);
});

test('calls that find the token expired share one refresh', async () => {
  const expired = Credentials.accessToken;
  const refreshes = () => demo.requests().filter(({ path }) => path === '/auth/token').length;
  const before = refreshes();
  demo.tokens({ expireNow: true });
  await Promise.all([home.getAllDevices(), home.getAllLocations(), account.getUser()]);
  expect(Credentials.accessToken).not.toBe(expired);
  expect(refreshes() - before).toBe(1);
});
