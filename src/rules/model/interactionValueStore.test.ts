/*
 * Tests the store of prepared rule fragments and the helpers around it that read conditions, give
 * ids to actions, look up properties and put values into words. Most tests file fragments under
 * one shared rule and interaction and then compare what the getters return, reduced to id and
 * value. The tests of an edit follow the order that an editor page needs: keep the fragments,
 * change them, then either forget the kept ones or put them back.
 */
import { beforeEach, expect, test } from 'vitest';
import { addIdToAction, storeActionId } from '../stored/actionIdStore.ts';
import {
  generateValueFunction,
  getBehaviourValue,
  getCondition,
  getWhileInBetweenCondition,
  saveConditionData,
} from './behaviourDataHelpers.ts';
import { DataObjectHelper } from './dataObjectHelper.ts';
import { InteractionValueStore } from './interactionValueStore.ts';

const key = { ruleId: 'rule', interactionId: 'one' };
/**
 * These work without their object, as the store's functions refer to it by name and not through
 * `this`.
 */
const { setActionData, setTriggerData, setCustomTriggerData } = InteractionValueStore;
const idsOf = (list: { id: string; value?: unknown }[]) => list.map(({ id, value }) => [id, value]);

// The store lives as long as the module, so fragments and a kept edit would otherwise reach the
// next test.
beforeEach(() => InteractionValueStore.clearStore());

test('a fragment that is written again keeps its place; other devices and kinds have their own', () => {
  setActionData('lamp', 'a', 1, 'Lights', key);
  setActionData('lamp', 'b', 2, 'Lights', key);
  setActionData('lamp', 'a', 3, 'Lights', key);
  setActionData('fan', 'a', 4, 'Lights', key);
  setTriggerData('lamp', 'a', 5, 'Lights', key);
  setCustomTriggerData('lamp', 'c', 6, 'Lights', key);
  const { getActions, getTriggers, getCustomTriggers } = InteractionValueStore;
  // The second write of "a" takes over index 0, so 3 stands before the 2 of "b". The fan's "a" is
  // appended, as the device is part of what identifies a fragment.
  expect(idsOf(getActions('rule'))).toEqual([
    ['a', 3],
    ['b', 2],
    ['a', 4],
  ]);
  expect([idsOf(getTriggers('rule')), idsOf(getCustomTriggers('rule'))]).toEqual([[['a', 5]], [['c', 6]]]);
  InteractionValueStore.deleteInteraction('rule', 'other');
  expect(getActions('rule')).toHaveLength(3);
  InteractionValueStore.deleteInteraction('rule', 'one');
  expect([getActions('rule'), getTriggers('rule')]).toEqual([[], []]);
});

test('an edit that was given up leaves the fragments as they were, one that was kept leaves the new ones', () => {
  const { keepFragments, forgetKeptFragments, putBackKeptFragments, getActions } = InteractionValueStore;
  const edit = () => {
    // Has to precede the deletion: it copies what is filed at that moment, and afterwards there
    // would be nothing left to copy.
    keepFragments(key);
    InteractionValueStore.deleteInteraction('rule', 'one');
    setActionData('lamp', 'new', 2, 'Lights', key);
  };
  setActionData('lamp', 'old', { a: 1 }, 'Lights', key);
  edit();
  putBackKeptFragments();
  expect(idsOf(getActions('rule'))).toEqual([['old', { a: 1 }]]);
  edit();
  forgetKeptFragments();
  // Does nothing here, because forgetting has cleared the kept fragments. If it still acted, "old"
  // or an earlier state would replace "new".
  putBackKeptFragments();
  expect(idsOf(getActions('rule'))).toEqual([['new', 2]]);
});

test('a device that is removed during an edit does not come back when the edit is given up', () => {
  const { keepFragments, putBackKeptFragments, deleteDevice, getActions } = InteractionValueStore;
  for (const device of ['lamp', 'fan']) setActionData(device, device, 1, 'Lights', key);
  keepFragments(key);
  // Takes the lamp out of the filed fragments and also out of the kept ones, so that putting back
  // restores the fan alone.
  deleteDevice('lamp');
  putBackKeptFragments();
  expect(idsOf(getActions('rule'))).toEqual([['fan', 1]]);
});

// The expected counts are plain conditions first, ranges second. Capitals matter: "WhileINBETWEEN"
// counts as a range, "WhileInBetween" as a plain condition.
test.each([
  [['WhileINBETWEEN'], [0, 1]],
  [
    ['WhileInBetween', 'WhileOn'],
    [2, 0],
  ],
  [['WhileOn'], [1, 0]],
  [[], [0, 0]],
])('conditions %j count as plain or as ranges', (ids, counts) => {
  for (const id of ids) saveConditionData('lamp', id, {}, key);
  expect(getBehaviourValue('lamp', 'rule', 'one', 'Conditions')).toHaveLength(ids.length);
  const found = [getCondition, getWhileInBetweenCondition].map((get) => get('lamp', 'rule', 'one').length);
  expect(found).toEqual(counts);
});

test('an action that was read keeps its id, any other gets a new one', () => {
  storeActionId('one', 'capability', 'known');
  const idFor = (interactionId: string, target: string) => {
    const action = { type: 'SetState', target };
    addIdToAction(interactionId, action);
    return (action as { id?: string }).id;
  };
  // Both the interaction and the target have to match what was stored. The next two calls change
  // one of them each and get 32 new hexadecimal digits.
  expect(idFor('one', '/capability/capability')).toBe('known');
  expect(idFor('one', '/capability/other')).toMatch(/^[0-9a-f]{32}$/);
  expect(idFor('two', '/capability/capability')).toMatch(/^[0-9a-f]{32}$/);
});

test('a property is found in an object and in a list of names and values', () => {
  const { getProperty, hasProperty, createDTOFromDeviceStates } = DataObjectHelper;
  const list = [{ name: 'a', value: 0 }, { name: 'b' }];
  // The 0 is a value that was found, so the default of 9 must not replace it; "b" has no value and
  // does get the default.
  expect(getProperty(list, 'a', 9)).toBe(0);
  expect(getProperty(list, 'b', 9)).toBe(9);
  // No entry has this name, so the answer is the list's own length.
  expect(getProperty(list, 'length', 9)).toBe(2);
  expect(getProperty({ a: false }, 'a', 9)).toBe(false);
  expect([hasProperty(undefined, 'a'), hasProperty({ a: 0 }, 'a')]).toEqual([false, true]);

  const state = (name: string, value: unknown, targetValue: unknown) => ({
    pending: false,
    stateEntity: { [name]: { value } },
    targetValue,
  });
  const entry = {
    id: 'd',
    capabilityId: 'c',
    state: [state('on', false, true), state('level', undefined, 3)],
  };
  // The target value true wins over the present false. The level is left out although it has a
  // target of 3, as its present value is undefined.
  expect(createDTOFromDeviceStates([entry])).toEqual({ on: true });
});

// With exactly two values the one not called "value" is shown, so 21 and 3 give "3"; with three it
// is "value" again. A 0 is shown as text, whereas false gives an empty one.
test.each([
  [{ value: 21 }, '21'],
  [{ level: 0 }, '0'],
  [{ value: 21, level: 3 }, '3'],
  [{ value: 21, level: 3, time: 4 }, '21'],
  [{ value: 0 }, '0'],
  [{ value: false }, ''],
  [{}, ''],
])('without a word of the plug-in the value %j is shown as "%s"', (values, text) => {
  const context = { ...key, deviceId: 'lamp' };
  expect(generateValueFunction('a.b.c.1', 'Light', 'Actions', 'On', {}, values, context)).toBe(text);
});
