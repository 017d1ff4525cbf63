/*
 * Tests the look-ups, names and orderings of devices, together with the climate control look-up
 * and the variable actuators. The cases fill the shared `entityCache` through `store` and choose
 * the kind of unit through `setCurrentShc`; the look-ups read both from there instead of taking
 * them as arguments. That is why `afterEach` puts both back: one case's devices or unit would
 * otherwise carry over into the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { resetCurrentShc, setCurrentShc } from './currentShc.ts';
import {
  getAllVrccs,
  getConvertedDeviceUid,
  getCurrentDeviceListForCategory,
  getCustomNameOf,
  getDeviceByCapabilityId,
  getDeviceUid,
  getIntegratedDevices,
  getNameOf,
  getProductFromUid,
  getSortedDevicesList,
  getThermostatDeviceTypeFilter,
} from './deviceHelpers.ts';
import {
  createVariableActuator,
  generateValidDeviceId,
  getVariableActuators,
  isVADuplicate,
} from './variableActuators.ts';
import { getVRCCByUnderlyingDeviceID } from './vrccLookup.ts';

vi.mock('../storage/localDatabase.ts');

const { SHC_TYPE, deviceUIds, clasicDeviceUIds, internalStateId, internalStates } =
  staticConfig.generalStatic;

/**
 * Product and type are cut from a UID of three parts: 'WenraDevices.ORX.HLL' gives the product
 * 'WenraDevices.ORX' and the type 'HLL'. `more` is spread last and replaces whole fields, so a
 * `config` in it drops the default name.
 */
const device = (id: string, uid: string, more: Partial<Device> = {}): Device => ({
  id,
  product: getProductFromUid(uid),
  type: uid.split('.')[2]!,
  version: '1.0',
  config: { name: id },
  ...more,
});
const lamp = (id: string, more?: Partial<Device>) => device(id, 'WenraDevices.ORX.HLL', more);
const store = (...devices: Device[]) => entityCache.devices.setWith(devices, ({ id }) => id);

afterEach(() => {
  resetCurrentShc();
  store();
  entityCache.devicePluginByDeviceId.clear();
});

test('a UID names product, type and version', () => {
  const uid = getDeviceUid(lamp('a'));
  expect(uid).toBe('WenraDevices.ORX.HLL.1.0');
  expect(getProductFromUid(uid)).toBe('WenraDevices.ORX');
});

test('a classic unit has its own names for some kinds, and fewer thermostats', () => {
  const { DKN, KLN, KLN2, BT_KLN } = deviceUIds;
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  expect(getThermostatDeviceTypeFilter()).toEqual([DKN, KLN, KLN2, BT_KLN]);
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  expect(getThermostatDeviceTypeFilter()).toEqual(
    ['DKN', 'KLN', 'KLN2'].map((kind) => clasicDeviceUIds[kind]),
  );
  // A UID that belongs to no kind in `deviceUIds` comes back as it went in.
  expect(getConvertedDeviceUid('unknown')).toBe('unknown');
});

test('the plug-in may name a device; without a name it is "not found"', () => {
  expect([getNameOf(undefined), getNameOf({ ...lamp('a'), config: undefined as any })]).toEqual([
    'not found',
    'not found',
  ]);
  // The entry of 'b' has no `supportedDevice`, so there is no function to ask and the configured
  // name is used.
  entityCache.devicePluginByDeviceId.set({
    a: { supportedDevice: { DeviceUid: '', GetDeviceName: ({ id }: Device) => `Lamp ${id}` } },
    b: {},
  });
  expect([getCustomNameOf(lamp('a')), getCustomNameOf(lamp('b'))]).toEqual(['Lamp a', 'b']);
});

test('a capability leads to its device, also after the device changed', () => {
  store(lamp('bare'), lamp('a', { capabilities: ['/capability/1', '/capability/2'] }));
  expect(getDeviceByCapabilityId('2')?.id).toBe('a');
  // Defining 'a' again has to take it out from under capability '2' as well as put it under '3',
  // so the index must follow the cache.
  entityCache.devices.define('a', lamp('a', { capabilities: ['/capability/3'] }));
  expect([getDeviceByCapabilityId('2'), getDeviceByCapabilityId('3')?.id]).toEqual([undefined, 'a']);
});

test('room climate controls are found by the thermostats they group, named by id or link', () => {
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  const vrcc = (id: string, underlyingDeviceIds?: string) =>
    device(id, deviceUIds.VRCC, { config: { name: id, underlyingDeviceIds } });
  store(
    vrcc('none'),
    vrcc('windows', 'window'),
    vrcc('living', '/device/knob,/device/missing'),
    vrcc('kitchen', 'window,dial'),
    lamp('window'),
    device('knob', deviceUIds.KLN),
    device('dial', deviceUIds.BT_KLN),
  );
  expect(getAllVrccs()).toHaveLength(4);
  // The UID is given in lower case to show that case does not count. 'kitchen' groups a thermostat
  // too, but one of the kind BT_KLN, so only 'living' is left.
  expect(getAllVrccs([deviceUIds.KLN.toLowerCase()]).map(({ id }) => id)).toEqual(['living']);
  // The link to 'missing' leads to no stored device and is dropped.
  expect(getIntegratedDevices(entityCache.devices.get('living')).map(({ id }) => id)).toEqual(['knob']);
  const found = ['knob', 'dial', 'window', undefined].map((id) => getVRCCByUnderlyingDeviceID(id)?.id);
  // A window is in the kitchen's too, which counts as it also groups a thermostat.
  expect(found).toEqual(['living', 'kitchen', 'kitchen', undefined]);
});

test('a category shows its chosen devices in order, without thermostats and strangers', () => {
  const list = [lamp('a'), lamp('b'), device('knob', deviceUIds.KLN)];
  // 'gone' is not in the list and 'knob' is a thermostat, so both fall out. What remains follows
  // `ShowDevices`, not the list.
  const shown = getCurrentDeviceListForCategory(list, { ShowDevices: ['b', 'gone', 'knob', 'a'] });
  expect(shown.map(({ id }) => id)).toEqual(['b', 'a']);
});

test('display order: climate controls, named devices, then what has no type or name', () => {
  const other = { tags: { type: 'TOtherId' } };
  const list = [
    lamp('b'),
    lamp('unnamed', { config: {} }),
    lamp('d', other),
    device('z', deviceUIds.VRCC),
    lamp('unnamed other', { ...other, config: {} }),
    lamp('A'),
    lamp('C', other),
    device('y', deviceUIds.VRCC),
  ];
  // Four groups in turn: y and z, then A and b, then C and d with the type 'TOtherId', and last
  // the two without a name, whatever their tags.
  expect(getSortedDevicesList(list).map((item) => item.device.id)).toEqual([
    'y',
    'z',
    'A',
    'b',
    'C',
    'd',
    'unnamed',
    'unnamed other',
  ]);
});

test('variable actuators: sorted by name, duplicates of an internal state recognised', () => {
  const state = (id: string, name: string, internal?: string) => ({
    ...createVariableActuator(id, name),
    tags: internal ? { [internalStateId]: internal } : {},
  });
  const { vacation, homeAway } = internalStates;
  const actuators = [
    state('1', 'b', vacation),
    state('2', 'A', vacation),
    state('3', 'c', homeAway),
    state('4', 'D'),
  ];
  store(lamp('lamp'), ...actuators);
  // The order A, b, c, D shows that letter case does not count; the lamp is no variable actuator
  // and is left out.
  expect(getVariableActuators(entityCache.devices.getAll(), true).map(({ id }) => id)).toEqual([
    '2',
    '1',
    '3',
    '4',
  ]);
  // The first two share the `vacation` tag, so both count as duplicates. The third is alone with
  // its tag and the fourth has none.
  expect(actuators.map(isVADuplicate)).toEqual([true, true, false, false]);
});

test('new ids are drawn until one is accepted', () => {
  const seen: string[] = [];
  // `push` returns the new length, so the first candidate gives 1 and is refused, the second gives
  // 2 and is accepted.
  const id = generateValidDeviceId((candidate) => seen.push(candidate) === 2);
  // 32 hex digits without hyphens, laid out as a version 4 UUID: digit 13 is 4, digit 17 is 8, 9,
  // a or b.
  expect(id).toMatch(/^[\da-f]{12}4[\da-f]{3}[89ab][\da-f]{15}$/);
  expect(seen).toEqual([expect.not.stringMatching(id), id]);
});
