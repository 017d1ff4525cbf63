/*
 * Tests how scenarios, rules and interactions of the editor are judged, copied, emptied and turned
 * into records. Two helpers build the material: one makes an interaction with a behaviour and a
 * lamp, the other puts such interactions into a rule. Several kinds of validity are compared, from
 * the loose check behind a notice to the one that decides about saving. Where an interaction has
 * no value of its own, the fragment store is asked as well, so it is emptied before each test.
 */
import { memo } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import { BehaviourItem, type BehaviourModel, selectCallbackFunction } from './behaviourItem.ts';
import { InteractionValueStore } from './interactionValueStore.ts';
import { isInteractionEntityRuleValid, isRuleValid } from './ruleValidity.ts';
import { Scenario } from './scenario.ts';
import { ScenarioCapabilityType } from './scenarioCapabilityType.ts';
import { ScenarioInteraction } from './scenarioInteraction.ts';
import { ScenarioRule } from './scenarioRule.ts';
import { haveValidRules, isValid, isValidMetadata } from './scenarioValidity.ts';

const { OPERATOR_UNKNOWN, RunFromUiTag } = staticConfig.generalStatic;
const lamp = { id: 'lamp', label: 'Lamp', deviceUid: 'a.b.c.1' };

/**
 * The capability type is the same for whatever kind is asked for; the kind goes into the
 * behaviour. `more` is assigned last and so can replace the lamp or the behaviour.
 */
function part(type: BehaviourType, item?: BehaviourModel, more?: Partial<ScenarioInteraction>) {
  // This rule id stays with the interaction whatever rule it is added to, and fragments meant for
  // it have to be filed under it.
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, 'rule');
  return Object.assign(interaction, { behaviour: new BehaviourItem(item, type), devices: [lamp] }, more);
}

function ruleOf(...interactions: ScenarioInteraction[]): ScenarioRule {
  const rule = new ScenarioRule();
  rule.addInteractionArray(interactions);
  return rule;
}

beforeEach(() => InteractionValueStore.clearStore());

// A fourth entry holds the rule's tags. The mark for a start by hand stands in for a trigger, but
// only with a text in it: an empty one counts as absent.
test.each([
  ['a trigger and an action', ruleOf(part('Triggers'), part('Actions')), true],
  ['no action', ruleOf(part('Triggers')), false],
  ['no trigger', ruleOf(part('Actions')), false],
  ['no trigger, but a start by hand', ruleOf(part('Actions')), true, { [RunFromUiTag]: 'True' }],
  ['an empty mark for a start by hand', ruleOf(part('Actions')), false, { [RunFromUiTag]: '' }],
  [
    'an unknown comparison',
    ruleOf(part('Triggers'), part('Actions'), part('Conditions', { id: `Dimmer_${OPERATOR_UNKNOWN}` })),
    false,
  ],
])('a rule with %s may be saved or not', (_what, rule, valid, tags = {}) => {
  rule.addTag(tags);
  expect(isRuleValid(rule)).toBe(valid);
  const scenario = new Scenario();
  // Without rules the scenario's own check passes, since a test of every rule in an empty list is
  // true. The two checks that matter for saving refuse it.
  expect([scenario.isValid(), isValid(scenario), haveValidRules(scenario)]).toEqual([true, false, false]);
  scenario.addRules([rule]);
  expect([isValid(scenario), haveValidRules(scenario)]).toEqual([valid, valid]);
});

test('a stored rule without a trigger needs its mark for a start by hand', () => {
  // An empty target is no obstacle: the check of a stored rule looks at whether the lists are
  // filled and at the tag, not into the records.
  const actions = [{ type: 'SetState', target: '' }];
  expect(isInteractionEntityRuleValid({ id: '', actions, tags: {} })).toBe(false);
  expect(isInteractionEntityRuleValid({ id: '', actions, tags: { [RunFromUiTag]: 'True' } })).toBe(true);
  expect(isInteractionEntityRuleValid({ id: '', actions, triggers: [{ type: '' }] })).toBe(true);
});

test('a ready-made rule is complete when all that it needs is, and optional parts count only when they are', () => {
  const trigger = part('Triggers', { noUiValue: true });
  // An empty object is enough, as the check asks whether the data value is undefined and not
  // whether it holds anything.
  const action = part('Actions', { dataValue: {} });
  // Has neither a device nor a value, yet does not spoil the rule because it is optional.
  const open = part('Conditions', {}, { optional: true, devices: [] });
  expect(ruleOf(trigger, action, open).isValid()).toBe(true);
  // The incomplete optional trigger does not count, which leaves the rule without one, and a rule
  // needs a trigger.
  expect(ruleOf(part('Triggers', {}, { optional: true }), action).isValid()).toBe(false);
  expect(ruleOf(trigger, action, part('Conditions', {})).isValid()).toBe(false);
  const written = part('Conditions', {});
  // Uses the rule id given to the interaction by the helper, which is the one that its check looks
  // under.
  const key = { ruleId: 'rule', interactionId: written.id };
  // The condition has no data value and no mark that it needs none, so this fragment alone makes
  // it complete.
  InteractionValueStore.setConditionData('lamp', 'x', {}, undefined, key);
  expect(ruleOf(trigger, action, written).isValid()).toBe(true);
});

test('times go when there is nothing left that they belong to', () => {
  const scenario = new Scenario();
  const [trigger, condition, action] = [part('Triggers'), part('Conditions'), part('Actions')];
  const rule = ruleOf(trigger, condition, action);
  scenario.addRule(rule);
  Object.assign(scenario, { freezeTime: 5 });
  rule.delayTime = 7;
  const remove = ({ id }: ScenarioInteraction) => {
    scenario.deleteInteractionFromRule(rule.id, id);
    scenario.tryResetDelayOrFreezeTimers(rule.id);
    return [rule.delayTime, scenario.freezeTime];
  };
  // The removals run in the order written. Two parts and then one are left after the first two, so
  // 7 and 5 stay; the third leaves none and both times become 0.
  expect([remove(action), remove(trigger), remove(condition)]).toEqual([
    [7, 5],
    [7, 5],
    [0, 0],
  ]);
  // Now two rules share an id. Deleting removes both, but the result is false, because it is true
  // only when exactly one has gone: 2 - 0 = 2.
  scenario.addRule(Object.assign(new ScenarioRule(), { id: rule.id }));
  expect([scenario.deleteRule(rule.id), scenario.rules]).toEqual([false, []]);
});

test('an edited copy reaches its interaction, which then no longer stands for what was stored', () => {
  const Control = memo(() => null);
  const generateFunction = () => {};
  const item = { js: Control, jsFunction: { generateFunction } };
  const stored = part('Actions', item, { storedParts: { actions: [] }, predefinedStoreText: 'text' });
  const rule = deepCopy(ruleOf(stored));
  expect(rule.interactions[0]!.storedParts).toEqual({ actions: [] });

  // The copy keeps its id, by which it finds its interaction again, but gives up the stored
  // records: it is about to be changed, and they would be saved in place of the change.
  const copy = rule.interactions[0]!.getCopy();
  expect([copy.storedParts, copy.predefinedStoreText]).toEqual([undefined, undefined]);
  // The component and the function have to stay the same objects, while the data around them is
  // copied.
  expect(copy.behaviour!.item!.js).toBe(Control);
  expect(copy.behaviour!.item!.jsFunction?.generateFunction).toBe(generateFunction);
  // Must not show in the rule before the copy is handed back, or an edit could not be given up.
  copy.behaviour!.setDataValue('lamp', { value: 0 });
  expect(rule.interactions[0]!.behaviour!.hasDataValue('lamp')).toBe(false);
  rule.addOrUpdateInteraction(copy);
  expect(rule.countInteractions).toBe(1);
  expect(rule.actions[0]!.behaviour!.getDataValue('lamp')).toEqual({ value: 0 });
  // The text is undefined in the copy, so "text" shows that the update leaves the rule's own
  // template settings alone, while the stored records are gone.
  expect(rule.actions[0]).toMatchObject({ storedParts: undefined, predefinedStoreText: 'text' });
});

test('reading values adds none, and a behaviour without an item holds none', () => {
  const item: BehaviourModel = {};
  const behaviour = new BehaviourItem(item, 'Triggers');
  // The item is compared too: it is still empty, so reading has not created a data value that
  // would make the interaction look complete.
  expect([behaviour.dataValue, behaviour.getDataValue('lamp'), item]).toEqual([{}, {}, {}]);
  behaviour.addDataValue('lamp', { min: 1 });
  // Adding merges with what the device has, so `min` survives next to `max`.
  expect(behaviour.addDataValue('lamp', { max: 2 })).toEqual({ min: 1, max: 2 });
  // Clearing removes the lamp's entry but leaves an empty data value on the item.
  expect([behaviour.clearDataValue('lamp'), item]).toEqual([{}, { dataValue: {} }]);
  expect(new BehaviourItem(undefined, 'Triggers').setDataValue('lamp', { min: 1 })).toEqual({});
});

test('what a plug-in makes of its settings is saved as the kind of record that it is', () => {
  const callbacks = {
    saveAction: 'action',
    saveCondition: 'condition',
    saveTrigger: 'trigger',
    saveCustomTrigger: 'custom',
  };
  // The pairs are custom first, condition second. For a trigger the condition mark outweighs the
  // custom one; for a condition only the custom mark counts; for an action neither does.
  const chosen = (type: BehaviourType) =>
    [
      [false, false],
      [true, false],
      [false, true],
      [true, true],
    ].map(([custom, condition]) => selectCallbackFunction(callbacks, type, custom!, condition));
  expect(chosen('Triggers')).toEqual(['trigger', 'custom', 'condition', 'condition']);
  expect(chosen('Conditions')).toEqual(['condition', 'custom', 'condition', 'custom']);
  expect(chosen('Actions')).toEqual(['action', 'action', 'action', 'action']);
});

// A name of blanks is as bad as none. A missing category is accepted, but one that is present and
// empty is not.
test.each([
  [undefined, false],
  [{}, false],
  [{ name: ' ' }, false],
  [{ name: 'Evening' }, true],
  [{ name: 'Evening', category: '' }, false],
])('the data %j of a scenario may be saved: %s', (metadata, valid) => {
  expect(isValidMetadata(metadata)).toBe(valid);
});
