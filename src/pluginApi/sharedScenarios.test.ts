/*
 * Tests the rule helpers for plug-ins together with the real builders behind them, while the local
 * database and the account requests are mocked. Each test starts with a sample home of one lamp
 * and with no saved interaction values. The registered 'shc' store is not reset between tests, so
 * the first test has to check the case without a unit before it sets one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { getFriends, getUser } from '../data/transport/accountOperations.ts';
import { saveActionData, saveCustomTriggerData } from '../rules/model/behaviourDataHelpers.ts';
import { InteractionValueStore } from '../rules/model/interactionValueStore.ts';
import { furnish } from '../rules/sampleHome.ts';
import { sharedScenarios } from './sharedScenarios.ts';

// Vitest moves these calls above the imports, so the modules under test already load with the
// mocks.
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/accountOperations.ts');

/**
 * Registered once and changed in place: a test that replaces `state` changes what the store
 * reports from then on.
 */
const shc = { state: {} as Record<string, unknown> };
registerStore('shc', shc as never);

beforeEach(() => {
  // Takes away the resolved values that an earlier test gave to getUser and getFriends.
  vi.resetAllMocks();
  // Saved actions and triggers would otherwise leak into the next test, as several use the same
  // lamp and key.
  InteractionValueStore.clearStore();
  // The order of the capabilities matters: the test of the two halves writes to lamp-0 and expects
  // the top, and to lamp-1 and expects the bottom.
  furnish(
    [{ id: 'Lights', SupportedDevices: [{ DeviceUid: 'a.b.Lamp.1' }] }],
    [{ id: 'lamp', uid: 'a.b.Lamp.1', capabilities: ['BrightnessTop', 'BrightnessBottom'] }],
  );
});

test('an action takes its product from the unit that is known; without one it has none', () => {
  const make = () => sharedScenarios.createActionDTO({}, { capabilityId: 'c1' });
  // toEqual ignores keys that are undefined, so this passes whether the namespace is missing or
  // undefined.
  expect(make()).toEqual({
    id: expect.stringMatching(/^\w{32}$/),
    type: 'SetState',
    target: '/capability/c1',
  });
  // make() runs again after this, which shows that the product is read at each call.
  shc.state = { device: { product: 'core.ORX' } };
  expect(make()).toHaveProperty('namespace', 'core.ORX');
});

test('conditions are made without a capability, too', () => {
  const part = {
    type: 'GetEventProperty',
    params: { eventPropertyName: { type: 'Constant', value: 'level' } },
  };
  // The functions are taken out of the object and called alone, so they must not depend on `this`.
  const { createConstraintConditionDTO, createWhileInBetweenConstraint } = sharedScenarios;
  expect(createConstraintConditionDTO('level', 5, undefined, 'Subtract').params).toMatchObject({
    minuend: part,
  });
  // The outer comparison stays 'Equal' although 'Greater' is passed: the operator of a range is
  // ignored.
  const range = createWhileInBetweenConstraint('level', 1, 5, undefined, 'Greater');
  expect(range).toMatchObject({ type: 'Equal', params: { leftOp: { params: { operand: part } } } });
});

/**
 * Saving takes the rule and its part as an object, reading takes them as separate arguments after
 * the device; both name the same place.
 */
const key = { ruleId: 'rule', interactionId: 'part' };
const place = ['lamp', 'rule', 'part'] as const;

test('the values of actions come back, those of a lamp with two halves by half', () => {
  const action = (target: string, value: number) => ({
    target: `/capability/${target}`,
    params: { brightness: { type: 'Constant', value }, Level: { type: 'Constant', value } },
  });
  // Both actions are saved for the same lamp and place, under different names, so neither replaces
  // the other.
  saveActionData('lamp', 'top', action('lamp-0', 80), key);
  saveActionData('lamp', 'bottom', action('lamp-1', 20), key);
  const { convertFromActionDTOtoState, convertFromTopBottomActionDTOtoState } = sharedScenarios;
  // Both actions hold a Level, 80 and then 20, and the one saved later wins. The parameter is
  // stored as 'brightness', and 'Brightness' is left out of the result.
  expect(convertFromActionDTOtoState(...place, ['Level', 'Brightness'])).toEqual({ Level: 20 });
  // Each value comes from its own half, 80 from lamp-0 and 20 from lamp-1, under the name as it
  // was asked for. Plain 'brightness' names no half and is left out.
  expect(
    convertFromTopBottomActionDTOtoState(...place, ['BrightnessTop', 'brightnessBottom', 'brightness']),
  ).toEqual({ BrightnessTop: 80, brightnessBottom: 20 });
  expect(convertFromActionDTOtoState('lamp', 'rule', 'other', ['Level'])).toEqual({});
});

test('the values of custom triggers come back by their names in small letters', () => {
  // The value 0 must survive, and 'ToString' must not bring back a member that objects inherit.
  saveCustomTriggerData('lamp', 'time', { properties: { level: 0 } }, key);
  expect(sharedScenarios.convertFromCustomTriggerDTOtoState(...place, ['Level', 'ToString'])).toEqual({
    level: 0,
  });
});

// The data may be an object, a list of names and values, or absent. 'Values' and 'Filter' resemble
// methods of arrays, which must not be mistaken for stored values.
test.each([
  [{ level: 0, other: 1 }, { Level: 0 }],
  [[{ name: 'level', value: 3 }, { name: 'values' }], { Level: 3, Values: undefined }],
  [undefined, undefined],
])('a page with the data %o has the values %o', (dataObject, values) => {
  expect(sharedScenarios.getStateFromPropsForKeys({ dataObject }, ['Level', 'Values', 'Filter'])).toEqual(
    values,
  );
});

test('rules name people in small letters; only the owner knows his guests', async () => {
  vi.mocked(getUser).mockResolvedValue({ accountName: 'Anna', data: { firstName: 'Anna' } });
  vi.mocked(getFriends).mockResolvedValue([{ accountName: 'Ben', config: {} }]);
  const { getUserByAccountName, getUserWithFriends } = sharedScenarios;
  // Ben is missing although getFriends returns him, because no relationship with the permission
  // 'All' is in the cache yet. The friendly name keeps its space where a part of the name is
  // missing.
  expect(await getUserWithFriends()).toEqual([{ accountName: 'anna', friendlyName: 'Anna ' }]);
  vi.mocked(getUser).mockResolvedValue({ accountName: 'A', data: { firstName: null, lastName: 'Berg' } });
  expect(await getUserWithFriends()).toEqual([{ accountName: 'a', friendlyName: ' Berg' }]);
  await entityCache.relationships.set([{ config: { permission: 'All' } }]);
  // The look-up compares exactly, so 'ben' is found and 'Ben' is not.
  expect(await getUserByAccountName('ben')).toEqual({ accountName: 'ben', friendlyName: 'Ben' });
  expect(await getUserByAccountName('Ben')).toBeUndefined();
});
