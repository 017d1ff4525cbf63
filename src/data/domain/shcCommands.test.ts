/*
 * Runs the action record builders and the commands against a stubbed `fetch` and a mocked central
 * unit. Writes to the unit and device updates sent to the store land in one list, `steps`, so a
 * test can check their content and their order together. Three records of the same unit are kept
 * apart: `shc` is what `getShc` returns, `stored` is what a GET answers, and `remembered` is what
 * the mocked store holds. `beforeEach` rebuilds all of them, and a test changes one to play a
 * missing unit, a refusal or a late event.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';
import type { ActionDto, ConstantParameter } from '../../records/ruleRecords.ts';
import { listenTo } from '../stores/actionSet.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { getStore } from '../stores/storeRegistry.ts';
import * as records from './actionRecords.ts';
import { resetCurrentShc, setCurrentShc } from './currentShc.ts';
import { createRuleRunRequest } from './ruleRunRecord.ts';
import * as commands from './shcCommands.ts';
import { getShc } from './shcDeviceHelpers.ts';

vi.mock('./shcDeviceHelpers.ts', () => ({ getShc: vi.fn() }));
vi.mock('../stores/storeRegistry.ts', () => ({ getStore: vi.fn() }));

const { SHC_TYPE } = staticConfig.generalStatic;
/**
 * 32 hex digits without dashes, in the pattern of a version 4 UUID: the 13th digit is 4 and the
 * 17th is 8, 9, a or b.
 */
const id = expect.stringMatching(/^[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}$/);
const ofShc = { id, namespace: 'core.ORX', target: '/device/u1' };
const constant = (value: unknown): ConstantParameter => ({ type: 'Constant', value });

let shc: Device;
let steps: unknown[];
let accepts: boolean;
/** The unit as the home knows it. */
let stored: Device;
/** The unit as the store knows it. */
let remembered: Device | undefined;

listenTo(
  {
    // Store updates are pushed as plain objects and requests as pairs, which tells them apart in
    // `steps`. The copy keeps a later change to the config from altering what was recorded.
    onAddOrUpdateDevice: (device: Device) => void steps.push({ ...device.config }),
  },
  systemActions,
  actions,
);

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  resetCurrentShc();
  shc = { id: 'u1', product: 'core.ORX', type: 'SHC', version: '1.0', config: { name: 'Home', a: 1 } };
  // Only the name differs from `shc`, so the name in a sent config shows which record it was built
  // from.
  stored = { ...shc, config: { ...shc.config, name: 'Renamed elsewhere' } };
  steps = [];
  accepts = true;
  // The reset drops what an earlier test made `getShc` return, such as undefined.
  vi.mocked(getShc).mockReset().mockReturnValue(shc);
  remembered = undefined;
  vi.mocked(getStore).mockImplementation(() => ({ state: { device: remembered } }) as any);
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    // Reads are answered but not recorded, so `steps` lists no GET.
    if (method === 'GET') return Response.json(stored);
    // Recorded before the answer is chosen, so a refused write shows up as well.
    steps.push([`${method} ${new URL(url).pathname}`, JSON.parse(body as string)]);
    return accepts ? Response.json({}) : Response.json({ errorcode: 1101 }, { status: 400 });
  });
});

test.each<[() => ActionDto, ActionDto]>([
  [
    () => records.postStateRequest('c1', 'level', 0),
    { ...ofShc, type: 'SetState', target: '/capability/c1', params: { level: constant(0) } },
  ],
  [() => createRuleRunRequest('r1'), { ...ofShc, type: 'TriggerRule', params: { ruleId: constant('r1') } }],
  [
    () => records.createActivateDeviceDiscoveryRequest('a.ORX'),
    { ...ofShc, type: 'ActivateDeviceDiscovery', params: { product: constant('/product/a.ORX') } },
  ],
  [records.createActivateDeviceDiscoveryRequest, { ...ofShc, type: 'ActivateDeviceDiscovery', params: {} }],
  [
    records.createDeactivateDeviceDiscoveryRequest,
    { ...ofShc, type: 'DeactivateDeviceDiscovery', params: {} },
  ],
  [
    () => records.createSnapshotFromCameraRequest('c1', 'cam.ORX'),
    { id, type: 'TakeSnapshot', namespace: 'cam.ORX', target: '/capability/c1' },
  ],
])('an action record has its own id, target and parameters: %#', (create, expected) => {
  const record = create();
  // Strict equality also rejects a key that holds undefined, so the snapshot action must have no
  // `params` key at all.
  expect(record).toStrictEqual(expected);
  expect(create().id).not.toBe(record.id);
});

// The id moves out of the settings to the top level: `config` equals the room without it.
test('a room keeps its id, or gets one', () => {
  const room = { name: 'Hall', type: 'Other' };
  expect(records.createDeviceLocationDTO({ ...room, id: 'l1' })).toEqual({
    id: 'l1',
    config: room,
    tags: {},
  });
  expect(records.createDeviceLocationDTO(room).id).toEqual(id);
});

test.each<[string, () => Promise<unknown>, Record<string, unknown>?]>([
  ['MarkAllMessagesAsRead', commands.markAllMessagesAsRead],
  ['GetLoggingConfig', commands.getLoggingConfig],
  ['SetLoggingConfig', () => commands.setLoggingConfig(30), { reason: 'Test', expiresAfterMinutes: 30 }],
  ['UploadLog', commands.uploadLogs],
  ['UploadSysInfo', commands.uploadSystemInfos],
  ['TriggerSoftwareUpdate', commands.updateShcSoftware, { shcUpdateAction: 'Update' }],
  ['UpdateDevice', () => commands.updateDeviceFirmware('d1'), { device: '/device/d1' }],
])('%s goes to the central unit, and fails without one', async (type, command, values) => {
  await command();
  // Without values this stays undefined and the spread below adds no `params` key. With 30
  // minutes, it holds the constants 'Test' and 30.
  const params = values && {
    params: Object.fromEntries(Object.entries(values).map(([name, value]) => [name, constant(value)])),
  };
  // One entry also shows that an accepted `SetLoggingConfig` isn't read back, as that read would
  // be a second POST to the same path.
  expect(steps).toEqual([['POST /api/v1/action', { ...ofShc, type, ...params }]]);
  vi.mocked(getShc).mockReturnValue(undefined);
  await expect(command()).rejects.toThrow('Missing SHC device.');
  // The command without a unit failed before it sent anything.
  expect(steps).toHaveLength(1);
});

// The first request fails as a lost connection does, and the second answers with the state in
// `now`. For 60 minutes, a log with 59 left counts as begun, since 59 lies above 55 and not above
// 60. For the device, any state other than 'UpdateAvailable' will do.
test.each<[string, () => Promise<unknown>, object]>([
  [
    'a span for the detailed logs',
    () => commands.setLoggingConfig(60),
    { properties: { debugLog: 59, other: 0 } },
  ],
  [
    'the update of a device',
    () => commands.updateDeviceFirmware('d1'),
    { updateState: { value: 'Updating' } },
  ],
])('%s counts as begun when only the answer was lost', async (_what, command, now) => {
  const answer = vi.fn<typeof fetch>().mockRejectedValueOnce(new TypeError('Failed to fetch'));
  vi.stubGlobal('fetch', answer);
  answer.mockResolvedValueOnce(Response.json(now));
  await command();
  // One write and one read: the command isn't sent again.
  expect(answer).toHaveBeenCalledTimes(2);
});

test('a tap while the home is loaded anew still reaches the unit', async () => {
  vi.mocked(getShc).mockReturnValue(undefined);
  remembered = shc;
  expect(records.postStateRequest('c1', 'level', 0)).toMatchObject({ namespace: 'core.ORX' });
  await commands.saveConfig({ a: 2 });
  expect(steps[0]).toEqual(['PUT /api/v1/device/u1', { ...shc, config: { ...stored.config, a: 2 } }]);
});

test('a save does not wait for a home that cannot be asked', async () => {
  vi.useFakeTimers();
  // Keeps the stub from `beforeEach`, so that writes still reach `steps` while reads never settle.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, options: RequestInit) =>
    options.method === 'GET' ? new Promise(() => {}) : fetch(url, options),
  );
  setCurrentShc('1.2', SHC_TYPE.CLASSIC);
  const saved = commands.saveConfig({ a: 2 });
  // The clock must move before `saved` is awaited, because the save goes on only when its wait for
  // the read times out. It then falls back on the cached record, hence the name 'Home'.
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.MEDIUM_TIMEOUT);
  await saved;
  expect(steps[0]).toEqual(['PUT /api/v1/device/u1', { ...shc, config: { name: 'Home', a: 2 } }]);
  vi.useRealTimers();
});

test.each([
  [SHC_TYPE.CLASSIC, { name: 'Renamed elsewhere', a: 2 }],
  [SHC_TYPE.QUOREL, { a: 2 }],
])('changed settings of a %s unit leave the others alone, and refused ones all', async (type, config) => {
  setCurrentShc('1.2', type);
  accepts = false;
  await expect(commands.saveConfig({ a: 2 })).rejects.toMatchObject({ errorcode: 1101 });
  // A refused save leaves the cached record untouched.
  expect(shc.config).toEqual({ name: 'Home', a: 1 });
  accepts = true;
  await commands.saveConfig({ a: 2 });
  const put = ['PUT /api/v1/device/u1', { ...shc, config }];
  // The refused and the accepted request are alike, but only the accepted one is followed by a
  // store update.
  expect(steps).toEqual([put, put, { name: 'Home', a: 2 }]);

  // The unit's event comes before the answer, with what somebody else has changed meanwhile.
  steps = [];
  // The save takes its record of the unit before its first await, so the mock changed on the next
  // line is seen only once the answer is in.
  const saving = commands.saveConfig({ a: 3 });
  vi.mocked(getShc).mockReturnValue({ ...shc, config: { name: 'Nest', a: 3 } });
  await saving;
  expect(steps.at(-1)).toEqual({ name: 'Nest', a: 3 });
  vi.mocked(getShc).mockReturnValue(undefined);
  await expect(commands.saveConfig({ a: 3 })).rejects.toThrow('Missing SHC device.');
});
