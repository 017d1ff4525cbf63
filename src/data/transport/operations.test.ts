import { beforeEach, describe, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';
import { chosenLanguage } from '../../text/languageService.ts';
import * as account from './accountOperations.ts';
import * as data from './dataOperations.ts';
import { errorHandlerRegistry } from './errorHandlerRegistry.ts';
import * as home from './homeOperations.ts';

const origin = 'http://home';
const { constants, errorCodes, generalStatic, paths } = staticConfig;
const { SHORT_TIMEOUT: S, MEDIUM_TIMEOUT: M, LONG_TIMEOUT: L, EXTRA_LONG_TIMEOUT: XL } = generalStatic;
const { ENERGY, POWER, STORAGE, WATER } = generalStatic.utilityDeviceType;

const device: Device = {
  id: 'd1',
  product: 'core.ORX',
  type: 'HLL',
  version: '1.0',
  config: {},
  manufacturer: 'ORX',
  serialNumber: '7',
};
const action = { type: 'SetState', target: '/capability/c1' };
const push = { type: '["Custom"]' };
const pushBody = {
  account: 'ann',
  channel: 'Push',
  channelProperties: { platform: 'GCM', deviceId: 'p1', token: 't' },
  filters: push,
};
const active = { name: 'active', type: '/entity/Constant' as const, constant: { value: true } };
const unit = { permission: 'All', name: 'Brivola Controller', code: '1234' };
const report = (Data: string, Type?: any) => ({ DataSource: { Data, Type } });

/** What goes out: method and address, body, time-out. "text" expects no answer, "stop" wants no handling. */
type Row = [call: () => Promise<unknown>, address: string, body?: unknown, timeout?: number, marks?: string];

const homeRows: Row[] = [
  [() => home.getControllerStatus(), 'GET /api/v1/status'],
  [() => home.getAllDevices(), 'GET /api/v1/device'],
  [() => home.fetchDevice('d1'), 'GET /api/v1/device/d1'],
  [() => home.postDevice(device), 'POST /api/v1/device', device, L, 'text'],
  [() => home.putDevice(device), 'PUT /api/v1/device/d1', device, L, 'text'],
  [() => home.deleteDevice('d1'), 'DELETE /api/v1/device/d1', undefined, L, 'text'],
  [() => home.getAllDeviceStates(), 'GET /api/v1/device/states'],
  [() => home.getDeviceState('d1'), 'GET /api/v1/device/d1/state'],
  [() => home.getAllCapabilities(), 'GET /api/v1/capability'],
  [() => home.fetchCapability('c1'), 'GET /api/v1/capability/c1'],
  [() => home.getConfigMetadata('/any/path', 'c1'), 'GET /api/v1/any/path'],
  [() => home.getCapabilityState('c1'), 'GET /api/v1/capability/c1/state'],
  [() => home.getCapabilityState(), 'GET /api/v1/capability'],
  [() => home.getAllCapabilityStates(), 'GET /api/v1/capability/states'],
  [() => home.getAllCapabilityStates(true), 'GET /api/v1/capability/states', undefined, L, 'stop'],
  [() => home.getAllCapabilityStatesByDevice('d1'), 'GET /api/v1/device/d1/capability/state'],
  [() => home.getAllLocations(), 'GET /api/v1/location'],
  [() => home.fetchLocation('l1'), 'GET /api/v1/location/l1'],
  [() => home.deleteLocation('l1'), 'DELETE /api/v1/location/l1', undefined, L, 'text'],
  [() => home.getAllScenarios(), 'GET /api/v1/interaction'],
  [() => home.getScenarioById('r1'), 'GET /api/v1/interaction/r1'],
  [() => home.deleteScenario('r1'), 'DELETE /api/v1/interaction/r1', undefined, L, 'text'],
  [() => home.getAllMessages(), 'GET /api/v1/message'],
  [() => home.getAllUnreadMessages(), 'GET /api/v1/message/?tkey=read&tval=false'],
  [() => home.getMessage('m1'), 'GET /api/v1/message/m1'],
  [() => home.putMessage('{"read":true}', 'm1'), 'PUT /api/v1/message/m1', { read: true }, L, 'text'],
  [() => home.putMessage('{}', 'm1', 5), 'PUT /api/v1/message/m1', {}, 5, 'text'],
  [() => home.deleteMessage('m1'), 'DELETE /api/v1/message/m1', undefined, L, 'text'],
  [() => home.deleteAllMessages(), 'DELETE /api/v1/message', undefined, L, 'text'],
  [() => home.getAvailableProducts(), 'GET /api/v1/product'],
  [
    () => home.getAvailableProducts(false, undefined, 'A B'),
    'GET /api/v1/product?Provisioned=false&ProductKind=A+B',
  ],
  [() => home.fetchProduct('a.ORX'), 'GET /api/v1/product/a.ORX'],
  [() => home.getProductHash(), 'GET /api/v1/product/hash'],
  [() => home.provisionProduct('a.ORX'), 'GET /api/v1/product/provision/a.ORX', undefined, L, 'text'],
  [() => home.activateProduct('a.ORX'), 'GET /api/v1/product/activate/a.ORX', undefined, L, 'text'],
  [() => home.deActivateProduct('a.ORX'), 'GET /api/v1/product/deactivate/a.ORX', undefined, L, 'text'],
  [() => home.updateSHCWithNewVersionOfProduct(), 'GET /api/v1/product/update', undefined, L, 'text'],
  [
    () => home.updateSHCWithNewVersionOfProduct('a.ORX'),
    'GET /api/v1/product/update/a.ORX',
    undefined,
    L,
    'text',
  ],
  [() => home.removeProduct('a.ORX'), 'DELETE /api/v1/product/remove/a.ORX', undefined, L, 'text'],
  [() => home.postWriteAction(JSON.stringify(action)), 'POST /api/v1/action', action],
  [() => home.postReadAction(JSON.stringify(action), M), 'POST /api/v1/action', action, M],
  [() => home.postAction(action), 'POST /api/v1/action', action],
  [() => home.postDeviceDiscoveryAction(action), 'POST /api/v1/action', action, M, 'text'],
  [() => home.takeSnapshotFromCamera(action), 'POST /api/v1/action', action, M],
];

const dataRows: Row[] = [
  [() => data.getPluginHash(), 'GET /resources/hash'],
  [() => data.getPluginMetadata(), 'GET /resources/?core=1.2.3', undefined, XL],
  [() => data.getPluginMetadata('Quorel'), 'GET /resources/?core=1.2.3&shcType=Quorel', undefined, XL],
  [() => data.getPlugins(['x@1', 'y@2']), 'GET /resources/@bundle/custom/?id=x@1&id=y@2', undefined, XL],
  [() => data.getUserStorageData(), 'GET /api/v1/userstorage'],
  [() => data.getUserStorageData('p', 'k'), 'GET /api/v1/userstorage/p/k'],
  [() => data.getUserStorageData(undefined, 'k'), 'GET /api/v1/userstorage'],
  [() => data.putUserStorageData([]), 'PUT /api/v1/userstorage', [], L, 'text'],
  [() => data.deleteUserStorage(), 'DELETE /api/v1/userstorage', undefined, L, 'text'],
  [() => data.deleteUserStorage(undefined, 'k'), 'DELETE /api/v1/userstorage/k', undefined, L, 'text'],
  [
    () =>
      data.getDeviceActivities({
        device,
        capabilityType: 'Dimmer',
        qualifier: 'q',
        dataName: 'level',
        start: '2026-01-01T00:00:00.000Z',
        page: 1,
        pagesize: 50,
      }),
    'GET /data/v1/capability?entityId=ORX.HLL.7.Dimmer.q&start=2026-01-01T00%3A00%3A00.000Z&page=1&pagesize=50&eventType=StateChanged&dataName=level',
  ],
  [
    () => data.getDeviceActivities({ device, qualifier: 'q' }),
    'GET /data/v1/device?entityId=ORX.HLL.7&eventType=StateChanged',
  ],
  [
    () =>
      data.getDeviceActivityDatesSurvey({
        device,
        capabilityType: 'Dimmer',
        start: 's',
        end: 'e',
        includeData: false,
      }),
    'GET /data/v1/survey/capability?entityId=ORX.HLL.7.Dimmer&start=s&end=e&includeData=false',
  ],
  [
    () => data.getUtilityActivities(report(ENERGY, [{ Type: 'use' }]), 'm', 'day', 's', 'e', 0),
    'GET /data/v1/energy/use?meterid=m&aggregation=day&start=s&end=e&page=0&',
  ],
  [
    () => data.getUtilityActivities(report(POWER, 'grid'), 'm', 'day', '', undefined, 1, 50),
    'GET /data/v1/power/grid?meterid=m&page=1&pagesize=50',
  ],
  [
    () => data.getUtilityActivities(report(STORAGE, 'x'), 'm', 'day', 's'),
    'GET /data/v1/storage?meterid=m&start=s&',
  ],
  [
    () => data.getUtilityActivities(report(WATER), 'm', 'day', 's', 'e', 1, 9),
    'GET /data/v1/water?serialNumber=m&aggregation=day&start=s&end=e&page=1&pagesize=9',
  ],
  [
    () => data.getUtilityDataSurvey(report(ENERGY, [{ Type: 'a' }, { Type: 'b' }]), 'm', undefined, 1),
    'GET /data/v1/energy/b/survey?meterid=m&',
  ],
  [() => data.getUtilityDataSurvey(report(POWER), 'm', 'day'), 'GET /data/v1/power/survey?meterid=m'],
  [() => data.deleteAllActivitiesData(), 'DELETE /data/v1/activities', undefined, L, 'text'],
  [() => data.deleteAllHEMData(), 'DELETE /data/v1/hem', undefined, L, 'text'],
  [() => data.deleteAllEnergyData('/x'), 'DELETE /data/v1/energy/x', undefined, L, 'text'],
  [
    () => data.getThumbnails('c1', 1, 20, 'medium'),
    'GET /data/v1/imagethumbnails?cameraid=c1&page=1&pageSize=20&size=medium',
  ],
  [() => data.getAllImageMetaData('c1'), 'GET /data/v1/imagemetadata?cameraid=c1'],
  [() => data.getThumbnailById('i1', 'large'), 'GET /data/v1/image/i1/thumbnail?size=large'],
  [() => data.getRawImageById('i1'), 'GET /data/v1/image/i1/raw'],
  [() => data.deleteImageById('i1'), 'DELETE /data/v1/image/i1', undefined, L, 'text'],
  [() => data.deleteMultipleImages(), 'DELETE /data/v1/image?', undefined, L, 'text'],
  [
    () => data.deleteMultipleImages(undefined, 'c1', 's', 'e'),
    'DELETE /data/v1/image?cameraid=c1&start=s&end=e',
    undefined,
    L,
    'text',
  ],
  [() => data.getInsightSubscriptions(), 'GET /data/v1/insights/subscription'],
  [
    () => data.createInsightSubscription({ id: 'n1' }),
    'POST /data/v1/insights/subscription',
    { insight: 'n1' },
    L,
    'text',
  ],
  [() => data.getInsightsResults('n1'), 'GET /data/v1/insights/n1/result'],
  [() => data.createSubscription('device'), 'POST /data/v1/subscription', { type: 'device' }, L, 'text'],
  [
    () => data.createSubscription('utility', ['Energy']),
    'POST /data/v1/subscription',
    { type: 'utility', subTypes: [{ type: 'Energy' }] },
    L,
    'text',
  ],
  [() => data.retrieveSubscription(), 'GET /data/v1/subscription'],
  [() => data.deleteSubscription('device'), 'DELETE /data/v1/subscription/device', undefined, L, 'text'],
  [
    () => data.extractOnetimeData('utility', 'energy'),
    'GET /data/v1/subscription/onetimerequest/utility/energy',
    undefined,
    L,
    'text',
  ],
  [
    () => data.getWeatherByGeoLocation(52.5, 13.4, undefined, 'de', 9),
    'GET /data/v1/weather/geolocation?latitude=52.5&longitude=13.4&lang=de-DE',
    undefined,
    9,
  ],
  [
    () => data.getWeatherByAddress('DE', undefined, 'Bad Ems'),
    'GET /data/v1/weather/address?country=DE&city=Bad%20Ems&',
  ],
];

const accountRows: Row[] = [
  [() => account.getUser(), 'GET /account/1.1/user'],
  [
    () => account.resendConfirmationEmail(),
    'POST /account/1.1/user/resendconfirmation',
    undefined,
    L,
    'text',
  ],
  [() => account.deleteStoreAccount(), 'DELETE /account/1.1/userstore', undefined, L, 'text'],
  [() => account.deleteUser(), 'DELETE /account/1.1/user', undefined, L, 'text'],
  [() => account.getFriends(), 'GET /account/1.1/friends'],
  [
    () => account.createFriend('bob', 'All', 'Bob'),
    'POST /account/1.1/friends?redirecturl=http%3A%2F%2Fhome%2Foauth%2Freturn',
    { accountName: 'bob', config: { name: 'Bob', permission: 'All' } },
    L,
    'text',
  ],
  [
    () => account.deleteFriend('bob+1@x.org'),
    'DELETE /account/1.1/friends/bob%2B1@x.org',
    undefined,
    M,
    'text',
  ],
  [() => account.getRelationship(), 'GET /account/1.1/relationship'],
  [() => account.getRelationship(true), 'GET /account/1.1/relationship', undefined, L, 'stop'],
  [
    () => account.createRelationship('ann', '7', '1234', true),
    'POST /account/1.1/relationship',
    { accountName: 'ann', serialNumber: '7', config: { ...unit, restoreConfig: true } },
    L,
    'text stop',
  ],
  [
    () => account.createVShcRelationship(),
    'POST /account/1.1/relationship',
    {
      accountName: '',
      config: { permission: 'All', name: 'Virtual SHC', isVirtualShc: true, restoreConfig: false },
    },
    L,
    'text',
  ],
  [
    () => account.putRelationship('ann', '7', '1234', 'r1'),
    'PUT /account/1.1/relationship/r1',
    { accountName: 'ann', serialNumber: '7', config: unit },
    L,
    'text',
  ],
  [() => account.deleteRelationship(), 'DELETE /account/1.1/relationship', undefined, L, 'text'],
  [() => account.getPartners(), 'GET /account/1.1/partner?lang=de-DE'],
  [() => account.getPartner('3', 'en-GB'), 'GET /account/1.1/partner/3?lang=en-GB'],
  [() => account.putOptin(4, { accepted: true }), 'PUT /account/1.1/partner/optins/4', { accepted: true }, S],
  [() => account.getToken('Basic', 'abc', '{"Code":1}'), 'POST /auth/token', { Code: 1 }],
  [() => account.refreshToken('Basic', 'abc', '{}'), 'POST /auth/token', {}, L, 'stop'],
  [() => account.getHomeSetup(), 'GET /api/v1/homesetup'],
  [
    () => account.putHomeSetup({ id: 'h1', config: {} }),
    'PUT /api/v1/homesetup/h1',
    { id: 'h1', config: {} },
    L,
    'text',
  ],
  [() => account.getHomeStateOf('mode'), 'GET /api/v1/homestate?name=mode'],
  [
    () => account.putMember({ id: 'm1', config: {} }),
    'PUT /api/v1/member',
    { id: 'm1', config: {} },
    L,
    'text',
  ],
  [() => account.getMemberStates(), 'GET /api/v1/member/states'],
  [() => account.getMemberState('m1'), 'GET /api/v1/member/m1/state'],
  [() => account.setMemberActive('m1', true), 'PUT /api/v1/member/m1/state', active, L, 'text'],
  [() => account.unpairDevice(), 'PUT /api/v1/unpairdevice', undefined, L, 'text'],
  [() => account.getHomePresenceData(), 'GET /data/v1/homepresence'],
  [
    () => account.getMemberPresenceData('m1', { page: '1', start: '2026-01-01T00:00:00.000Z' }),
    'GET /data/v1/memberpresence/m1?page=1&start=2026-01-01T00:00:00.000Z',
  ],
  [() => account.deleteHomePresenceData(), 'DELETE /data/v1/homepresence', undefined, L, 'text'],
  [() => account.deleteAllMemberPresenceData(), 'DELETE /data/v1/memberpresence', undefined, L, 'text'],
  [() => account.getAllSubscriptions(), 'GET /api/v1/subscription?'],
  [() => account.getAllSubscriptions(undefined, 'Push'), 'GET /api/v1/subscription?channel=Push'],
  [
    () => account.getAllSubscriptions('a+b#@x', 'Push'),
    'GET /api/v1/subscription?accountname=a%2Bb%23@x&channel=Push',
  ],
  [
    () => account.postSubscription('ann', 'GCM', 'p1', 't', push),
    'POST /api/v1/subscription',
    pushBody,
    L,
    'text',
  ],
  [
    () => account.putSubscription('ann', 'GCM', 'p1', 't', 's1', push),
    'PUT /api/v1/subscription/s1',
    { ...pushBody, id: 's1' },
    L,
    'text',
  ],
  [
    () => account.unsubscribeFromPushNotifications('s1'),
    'DELETE /api/v1/subscription/s1',
    undefined,
    L,
    'text',
  ],
  [() => account.getLocalShcStatus('10.0.0.7/'), 'GET http://10.0.0.7/status', undefined, L, 'stop'],
  [
    () => account.getLocalShcAvailableWifiNetworks('10.0.0.7/'),
    'GET http://10.0.0.7/networks',
    undefined,
    L,
    'stop',
  ],
  [() => account.getAESSymmetricKey('12/34'), 'GET /api/v1/wifikey/12%2F34'],
];

let sent: unknown[];

beforeEach(() => {
  sent = [];
  vi.spyOn(log, 'error').mockImplementation(() => {});
  Object.assign(paths, {
    apiServerIp: origin,
    dataServerIp: origin,
    authServerIp: `${origin}/auth`,
    resourcesServerIp: `${origin}/resources`,
    redirectURL: `${origin}/oauth/return`,
  });
  chosenLanguage.set('de');
  constants.version = '1.2.3-beta';
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 500 }));
  // A failed call shows its whole request record.
  vi.spyOn(errorHandlerRegistry, 'handle').mockImplementation(async (_response, { url, options }) => {
    const marks = [options.noResponseExpected && 'text', options.stop && 'stop'].filter(Boolean).join(' ');
    const body = options.params ? JSON.parse(options.params) : undefined;
    sent.push([`${options.requestType} ${url.replace(origin, '')}`, body, options.timeout, marks]);
    throw new Error('refused');
  });
});

describe.each([
  ['home', homeRows],
  ['data', dataRows],
  ['account', accountRows],
])('%s operations', (_name, rows) => {
  test.each(rows.map((row) => [row[1], row] as const))('%s', async (_address, row) => {
    const [call, address, body, timeout = L, marks = ''] = row;
    await expect(call()).rejects.toThrow('refused');
    expect(sent).toEqual([[address, body, timeout, marks]]);
  });
});

test.each<[string, () => Promise<unknown>]>([
  ['deleteDevice', () => home.deleteDevice('')],
  ['deleteLocation', () => home.deleteLocation('')],
  ['deleteScenario', () => home.deleteScenario('')],
  ['deleteMessage', () => home.deleteMessage('')],
  ['provisionProduct', () => home.provisionProduct('')],
  ['activateProduct', () => home.activateProduct('')],
  ['deActivateProduct', () => home.deActivateProduct('')],
  ['removeProduct', () => home.removeProduct('')],
  ['deleteImageById', () => data.deleteImageById('')],
  ['deleteInsightSubscription', () => data.deleteInsightSubscription({ id: '', insight: '' })],
  ['deleteFriend', () => account.deleteFriend('')],
  ['unsubscribeFromPushNotifications', () => account.unsubscribeFromPushNotifications('')],
  ['getUtilityActivities of an unknown meter', () => data.getUtilityActivities(report('gas'), 'm')],
])('%s without what names its target sends nothing', async (_name, call) => {
  await expect(call()).rejects.toMatchObject({ errorcode: errorCodes.missingArgument });
  expect(sent).toEqual([]);
});

test('no id or name leads an operation elsewhere', async () => {
  const operations: Record<string, (...values: any[]) => Promise<unknown>> = { ...home, ...data, ...account };
  /** The address as a browser reads it. Each operation gets a text that is a record with this id, too. */
  const addressOf = async (name: string, id: string) => {
    sent = [];
    const value = Object.assign(Object(id), { id });
    await (async () => operations[name]!(value, value, value))().catch(() => {});
    const [request] = sent as [[address: string]?];
    return request && new URL(request[0].split(' ')[1]!, origin);
  };
  const foreign = String.raw`..\..\..\account\1.1\user/../user?a&added=1#b`;
  const reached = [];
  for (const name of Object.keys(operations)) {
    const address = await addressOf(name, foreign);
    if (!address) continue;
    const { pathname } = (await addressOf(name, 'ID'))!;
    expect([name, decodeURIComponent(address.pathname)]).toEqual([name, pathname.replaceAll('ID', foreign)]);
    expect([name, address.hash, address.searchParams.get('added')]).toEqual([name, '', null]);
    if (pathname.includes('ID')) reached.push(name);
  }
  expect(reached).toEqual(expect.arrayContaining(['deleteLocation', 'putScenario', 'getRawImageById']));
});

test('a user is saved with an own tenant id, without password, and only with the known fields', async () => {
  const user = { accountName: 'ann', password: 'secret', data: { firstName: 'Ann', unknown: 1 } };
  await expect(account.createUser(user)).rejects.toThrow('refused');
  await expect(account.createUser({ ...user, tenantId: 't1' })).rejects.toThrow('refused');
  const expected = { accountName: 'ann', password: '', data: { firstName: 'Ann', partner: '' } };
  expect(sent).toEqual([
    ['PUT /account/1.1/user', { ...expected, tenantId: expect.stringMatching(/^[0-9a-f]{32}$/) }, L, 'text'],
    ['PUT /account/1.1/user', { ...expected, tenantId: 't1' }, L, 'text'],
  ]);
  await expect(account.createUser({ accountName: 'ann' })).rejects.toThrow("User entity can't be created");
  expect(sent).toHaveLength(2);
});

test('a stored configuration is the answer, anything else the reason of the failure', async () => {
  const answers = [{ config: {} }, null, { errorcode: 3000 }];
  vi.stubGlobal('fetch', async () => Response.json(answers.shift()));
  await expect(account.getUserShcConfiguration()).resolves.toEqual({ config: {} });
  await expect(account.getUserShcConfiguration()).rejects.toBeNull();
  await expect(account.getUserShcConfiguration()).rejects.toEqual({ errorcode: 3000 });
});

test('a push subscription without id is not replaced', async () => {
  await expect(account.putSubscription('ann', 'GCM', 'p1', 't', undefined, push)).resolves.toBeUndefined();
  expect(sent).toEqual([]);
});

test('a log upload writes errors, cycles and oversized entries in one short line each', async () => {
  const cycle: Record<string, unknown> = { name: 'a' };
  cycle['self'] = cycle;
  await expect(
    data.sendLogsToServer([
      { time: 't1', message: 'm1', extraData: [new TypeError('broken'), cycle, { twice: [device, device] }] },
      { time: 't2', message: 'm2', extraData: [10n] },
      { time: 't3', message: 'm3', extraData: ['x'.repeat(9000)] },
    ]),
  ).rejects.toThrow('refused');
  const [[address, { content, timestamp }]] = sent as [[string, { content: string; timestamp: string }]];
  const [where, title, first, second, third] = content.split('\n') as string[];
  expect(address).toBe('POST /data/v1/logfile');
  expect(timestamp).toMatch(/^\d{4}-.*\.\d{3}Z$/);
  expect(where).toMatch(/^Browser name: .* - $/);
  expect(title).toBe('SENDING LOGS - ');
  expect(first).toMatch(/^t1 - m1 - \[{"name":"TypeError","message":"broken","stack":/);
  expect(first).toContain('{"name":"a","self":"[circular]"}');
  expect(first!.match(/"id":"d1"/g)).toHaveLength(2);
  expect(second).toBe('t2 - m2 - [cannot be written]');
  expect(third).toHaveLength(4000);
});

test.each([
  ['(Linux; Android 16; K) AppleWebKit/537.36 Chrome/150.0 Mobile Safari/537.36', 'Chrome', 'Android'],
  ['(Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/150.0 Safari/537.36 Edg/150.0', 'Edg', 'Windows'],
  [
    '(iPhone; CPU iPhone OS 26_0 like Mac OS X) AppleWebKit/605.1 Mobile/15E1 Safari/604.1',
    'Safari',
    'iPhone',
  ],
])('a log upload names the browser of "%s"', async (userAgent, browser, platform) => {
  vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 ${userAgent}` });
  await expect(data.sendLogsToServer([])).rejects.toThrow('refused');
  const [[, { content }]] = sent as [[string, { content: string }]];
  expect(content).toContain(`Browser name: ${browser}, Platform: ${platform}, `);
});
