/*
 * Checks that a stored rule becomes the right interactions, and that writing these back gives a
 * rule that does the same. Most tests pass a hand-made record to readRule and look at the
 * interactions, then let createRuleDTO write them, either untouched or after an update that forces
 * them to be made anew from what the plug-ins offer. Both directions depend on the devices,
 * capabilities and plug-ins in the shared entityCache, so a test has to furnish its home before it
 * reads. Changing that cache between reading and writing is how the tests imitate devices that go,
 * updates and missing plug-ins.
 */
import { omit } from 'es-toolkit';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { noteUnread } from '../../data/domain/unreadParts.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { SupportedDevice } from '../../records/pluginRecord.ts';
import type {
  AdvancedSettingDeclaration,
  BehaviourDeclaration,
  BehaviourType,
  SaveFragment,
} from '../../records/ruleDeclarations.ts';
import type {
  ActionDto,
  ConstraintDto,
  EquationPart,
  RecordTags,
  RuleDto,
  TriggerDto,
} from '../../records/ruleRecords.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { isRuleValid } from '../model/ruleValidity.ts';
import { Scenario } from '../model/scenario.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getThenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/thenCapabilityHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';
import { contentOf } from '../ruleContentFixture.ts';
import { furnish } from '../sampleHome.ts';
import { furnishSampleHome, sensor } from '../sampleRuleHome.ts';
import { createConstraintConditionDTO, createWhileInBetweenConstraint } from './constraintDtoBuilders.ts';
import { followDevices } from './followDevices.ts';
import { readRule } from './ruleReader.ts';
import { createRuleDTO } from './scenarioWriter.ts';
import { createTriggerConditionDTO, createTriggerWithNoConditionsDTO } from './triggerDtoBuilders.ts';

// Vitest hoists this call above the imports, so modules that load the database get the mock
// although they are imported further up.
vi.mock('../../data/storage/localDatabase.ts');

const {
  EVENT_TYPE_BUTTON,
  GROUP_ID_TAG,
  OPERATOR_UNKNOWN,
  PLUGIN_BEHAVIOUR_ID,
  PLUGIN_STATE_NAME,
  RunFromUiTag,
  TRIGGER_TYPE,
} = staticConfig.generalStatic;

beforeEach(() => {
  // This hook runs before those of nested describe blocks, which may therefore change a device of
  // the sample home, as the one for updated devices does with 'hall'.
  furnishSampleHome();
  // Several tests read parts that no plug-in knows or whose device is gone; what is logged at
  // these two levels is kept out of the test output.
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
});

/**
 * Spread this last. It replaces the whole tags object instead of merging into it, which is why a
 * call that adds another tag has to name the group again.
 */
const of = (group: string, more?: RecordTags) => ({ tags: { [GROUP_ID_TAG]: group, ...more } });
const constant = (value: unknown): EquationPart => ({ type: 'Constant', value });

/**
 * Each comparison becomes one condition on the temperature, so ['Greater', 5] and ['Less', 10]
 * together form a range. With no comparisons the list is empty, and the trigger says nothing about
 * a value.
 */
const trigger = (
  capability: string,
  group: string,
  ...comparisons: [type: string, value: unknown][]
): TriggerDto => ({
  ...createTriggerWithNoConditionsDTO(capability),
  conditions: comparisons.map(([type, value]) => createTriggerConditionDTO('temperature', value, type)),
  ...of(group),
});
const condition = (capabilityId: string, group: string, operator: string, value: unknown): ConstraintDto => ({
  ...createConstraintConditionDTO({ stateName: 'temperature', capabilityId, operator, value }),
  ...of(group),
});
const range = (capabilityId: string, group: string, min: number, max: number): ConstraintDto => ({
  ...createWhileInBetweenConstraint({ stateName: 'temperature', capabilityId, min, max }),
  ...of(group),
});
/**
 * The index is what tells the buttons of the remote control apart. It comes back as a key below
 * buttonValues, so button 3 is read as { 3: 1 }.
 */
const button = (eventType: string, index: number, group: string): TriggerDto => ({
  ...createTriggerWithNoConditionsDTO('remote-0', eventType),
  conditions: [createTriggerConditionDTO('index', index)],
  ...of(group),
});
/**
 * The id is derived from the group so that a test can see whether it survives when the action is
 * written anew. Heat acts on stove-1, whereas the triggers for the stove use stove-0.
 */
const heat = (group: string, value: unknown): ActionDto => ({
  id: `id of ${group}`,
  type: 'SetState',
  target: '/capability/stove-1',
  params: { target: { type: 'Constant', value } },
  ...of(group),
});

/** Kind, behaviour and values of each interaction. */
const outline = (rule: RuleDto) =>
  readRule(rule).interactions.map(({ behaviour }) => [
    behaviour!.behaviourType,
    behaviour!.item?.id,
    behaviour!.item?.dataValue,
  ]);

/** Nothing is written as it was stored any more. */
const changeAll = ({ interactions }: ScenarioRule) =>
  interactions.forEach((each) => each.updateWith(each.getCopy()));

/**
 * Shared by furnishOne and writeFor: the second looks up offers by this uid, so it finds them only
 * in a home that the first has furnished.
 */
const uid = 'a.b.X.1';
type Capabilities = Parameters<typeof furnish>[1][number]['capabilities'];
/** Three of one type, which only their numbers tell apart. */
const numbered = (type: string): Capabilities => [0, 1, 2].map((no) => [type, { no }]);
/** A home with a single device, and what its plug-in offers to rules. */
const furnishOne = (id: string, capabilities: Capabilities, offered: Partial<SupportedDevice>) =>
  furnish([{ id: 'p', SupportedDevices: [{ DeviceUid: uid, ...offered }] }], [{ id, uid, capabilities }]);

/**
 * The outline of a part of which neither the behaviour nor a value could be read. Where at least
 * the temperature is recognised, the id is 'Temperature_' followed by the unknown operator
 * instead, and the value may still be there.
 */
const unknown = (type: string, id = OPERATOR_UNKNOWN) => [type, id, undefined];
/**
 * Operands are numbered from 1: deep('Or', constant(1), constant(2)) has the params operand_1 and
 * operand_2.
 */
const deep = (type: string, ...operands: EquationPart[]): EquationPart => ({
  type,
  params: Object.fromEntries(operands.map((operand, index) => [`operand_${index + 1}`, operand])),
});

/** "20 is more than the temperature" */
const mirrored: ConstraintDto = {
  type: 'Greater',
  params: {
    leftOp: constant(20),
    rightOp: { type: 'GetEventProperty', params: { eventPropertyName: constant('temperature') } },
  },
};

/**
 * The source is a full link here, whereas trigger() takes a bare id and leaves the link to its
 * builder. Without properties the key is missing altogether, since spreading undefined adds
 * nothing.
 */
const custom = (subtype: string, source: string, group: string, properties?: Record<string, unknown>) => ({
  type: TRIGGER_TYPE.CUSTOM,
  subtype,
  source,
  ...(properties && { properties }),
  ...of(group),
});

// Each row gives the stored parts and the outline expected of them, in order: triggers,
// conditions, actions. An unclaimed BySecondTrigger is the exception and comes last. In the first
// row group 'a' opens the list, but its second trigger stands behind that of 'b', so 'b' is read
// first. With two like capabilities, a value appears under its suffix and under the plain name,
// where the last one wins: 3 for globe-0 and 0 for globe-1 give brightnessTop 3, brightnessBottom
// 0 and brightness 0.
test.each<[string, Partial<RuleDto>, unknown[]]>([
  [
    'devices of one group are one interaction, whose place is that of the last',
    {
      triggers: [
        trigger('bath-0', 'a', ['Greater', 1]),
        trigger('hall-0', 'b', ['Greater', 2]),
        trigger('hall-0', 'a', ['Greater', 0]),
      ],
    },
    [
      ['Triggers', 'Rises', { hall: { value: 2, temperature: 2 } }],
      ['Triggers', 'Rises', { bath: { value: 1, temperature: 1 }, hall: { value: 0, temperature: 0 } }],
    ],
  ],
  [
    'ranges',
    {
      triggers: [trigger('bath-0', 'a', ['Greater', 5], ['Less', 10])],
      constraints: [range('bath-0', 'b', 18, 22)],
    },
    [
      ['Triggers', 'Enters', { bath: { min: 5, max: 10 } }],
      ['Conditions', 'Mild', { bath: { min: 18, max: 22, temperature: { min: 18, max: 22 } } }],
    ],
  ],
  [
    'buttons, one of which is held down',
    {
      triggers: [
        ...[0, 2, 5].map((index) => button(EVENT_TYPE_BUTTON, index, 'a')),
        button('ButtonHeld', 3, 'b'),
      ],
    },
    [
      ['Triggers', 'Press', { buttonValues: { remote: { 0: 1, 2: 1, 5: 1 } } }],
      ['Triggers', 'Hold', { buttonValues: { remote: { 3: 1 } } }],
    ],
  ],
  [
    'capabilities that a suffix tells apart',
    {
      constraints: [
        {
          ...createConstraintConditionDTO({ stateName: 'brightness', capabilityId: 'globe-0', value: 3 }),
          ...of('a'),
        },
        {
          ...createConstraintConditionDTO({ stateName: 'brightness', capabilityId: 'globe-1', value: 0 }),
          ...of('a'),
        },
      ],
      actions: [
        {
          type: 'SetState',
          target: '/capability/globe-0',
          params: { brightness: { type: 'Constant', value: 9 }, ramp: { type: 'Constant', value: 1 } },
          ...of('b'),
        },
      ],
    },
    [
      ['Conditions', 'Bright', { globe: { brightness: 0, brightnessTop: 3, brightnessBottom: 0 } }],
      ['Actions', 'Dim', { globe: { BrightnessTop: 9, rampTop: 1 } }],
    ],
  ],
  [
    'actions, one with the name of its parameter in a tag, one whose parameter has no name of its own',
    {
      actions: [
        heat('a', 0),
        {
          ...heat('b', 0),
          params: { level: { type: 'Constant', value: 7 } },
          ...of('b', { [PLUGIN_STATE_NAME]: 'level' }),
        },
        { ...heat('c', 0), type: 'Defrost', params: { value: { type: 'Constant', value: 5 } } },
      ],
    },
    [
      ['Actions', 'Heat', { stove: { target: 0 } }],
      ['Actions', 'Heat', { stove: { level: 7 } }],
      ['Actions', 'Defrost', { stove: { value: 5 } }],
    ],
  ],
  [
    'what no plug-in knows stays, each part by itself',
    {
      triggers: [
        trigger('bath-0', 'a', ['NotEqual', 1]),
        trigger('stove-0', 'below', ['Less', 20]),
        { ...trigger('hall-0', 'mirrored'), conditions: [mirrored] },
        custom('Tide', '/capability/stove-0', 'b'),
        custom('BySecondTrigger', '/capability/bath-0', 'c'),
      ],
      constraints: [
        { ...deep('Or', constant(1), constant(2)), ...of('d') },
        condition('bath-0', 'e', 'NotEqual', 1),
      ],
      actions: [
        { type: 'Sing', target: '/capability/stove-1' },
        { type: 'SetState', target: '/capability/remote-1', params: { locked: constant(false) } },
      ],
    },
    [
      ['Triggers', `Temperature_${OPERATOR_UNKNOWN}`, { bath: { value: 1, temperature: 1 } }],
      ['Triggers', `Temperature_${OPERATOR_UNKNOWN}`, { stove: { value: 20, temperature: 20 } }],
      ['Triggers', `Temperature_${OPERATOR_UNKNOWN}`, { hall: { value: undefined } }],
      unknown('Triggers'),
      unknown('Conditions'),
      ['Conditions', `Temperature_${OPERATOR_UNKNOWN}`, { bath: { value: 1, temperature: 1 } }],
      unknown('Actions'),
      unknown('Actions'),
      unknown('Triggers'),
    ],
  ],
  [
    'triggers whose values stand in conditions of their groups, and another condition',
    {
      triggers: [
        { ...trigger('bath-0', 'a'), ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
        { ...trigger('hall-0', 'a'), ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
        { ...trigger('bath-0', 'b'), ...of('b', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
      ],
      constraints: [
        condition('bath-0', 'other', 'Greater', 9),
        condition('bath-0', 'b', 'Greater', 3),
        condition('hall-0', 'a', 'Greater', 2),
        condition('bath-0', 'a', 'Greater', 1),
      ],
    },
    [
      ['Triggers', 'Rises', { bath: { value: 1, temperature: 1 }, hall: { value: 2, temperature: 2 } }],
      ['Triggers', 'Rises', { bath: { value: 3, temperature: 3 } }],
      ['Conditions', 'Warm', { bath: { value: 9, temperature: 9 } }],
    ],
  ],
  [
    'a condition with looks at it, which a plug-in makes of one trigger',
    {
      triggers: [custom('BySecondTrigger', '/capability/bath-0', 'a', { seconds: 5 })],
      constraints: [
        { ...condition('bath-0', 'a', 'Equal', 4), ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Made' }) },
      ],
    },
    [['Triggers', 'Made', { bath: { value: 4, temperature: 4 } }]],
  ],
])('%s', (_, parts, expected) => {
  const rule: RuleDto = { id: 'rule', ...parts };
  expect(outline(rule)).toEqual(expected);
  // The rule is read a second time here, because outline keeps its own reading to itself. Nothing
  // was changed, so even the parts that no plug-in knows must come out with the same content.
  expect(contentOf(createRuleDTO(readRule(rule)))).toEqual(contentOf(rule));
});

test('an interaction that somebody changed is written anew, with all that its plug-in makes', () => {
  // This tag names the behaviour that the condition belongs to. The trigger has no such tag and
  // even another group, yet the two must end up as one trigger.
  const made = of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Made' });
  const rule = readRule({
    id: 'rule',
    triggers: [custom('BySecondTrigger', '/capability/bath-0', 'x')],
    constraints: [{ ...condition('bath-0', 'a', 'Equal', 4), ...made }],
    actions: [heat('b', 1)],
    tags: { [RunFromUiTag]: 'True' },
    conditionsEvaluationDelay: 7,
  });
  // Without this step the stored parts could simply be handed back, and the test would not show
  // what the plug-in makes.
  changeAll(rule);
  // toMatchObject ignores additional fields but insists on the length of arrays, so a second
  // trigger or condition would fail. The field 'made' is not set on the condition above; its value
  // 4 is the one that the condition compares with.
  expect(createRuleDTO(rule)).toMatchObject({
    triggers: [{ type: TRIGGER_TYPE.CUSTOM, subtype: 'BySecondTrigger' }],
    constraints: [{ type: 'Equal', made: 4 }],
    actions: [{ id: 'id of b', params: { target: { value: 1 } } }],
    tags: { [RunFromUiTag]: 'True' },
    conditionsEvaluationDelay: 7,
  });
});

test('a rule can still be started by hand after it was saved while no plug-in knows the unit', () => {
  // Neither plug-ins nor devices are left, so nothing about the unit can be looked up.
  furnish([], []);
  const rule = readRule({ id: 'rule', tags: { [RunFromUiTag]: 'True' } });
  // The record has no triggers at all: the one found here comes from the tag alone, and saving has
  // to turn it back into that tag.
  expect(rule.triggers).toHaveLength(1);
  expect(createRuleDTO(rule).tags).toEqual({ [RunFromUiTag]: 'True' });
});

test('of a device that is gone its condition alone stays, unknown: the rule must not act without it', () => {
  // Group 'e' asks about two devices that are both gone, and still gives a single unknown
  // condition. The trigger of group 'a' and the action of group 'c' vanish, which leaves bath-0,
  // the unknown condition and the action of group 'd'.
  const rule = readRule({
    id: 'rule',
    triggers: [custom('BySecondTrigger', '/capability/gone', 'a'), trigger('bath-0', 'b', ['Greater', 1])],
    constraints: [condition('gone', 'e', 'Equal', 4), condition('gone too', 'e', 'Equal', 4)],
    actions: [{ ...heat('c', 1), target: '/capability/gone' }, heat('d', 1)],
  });
  expect(rule.interactions.map(({ behaviour }) => behaviour!.behaviourType)).toEqual([
    'Triggers',
    'Conditions',
    'Actions',
  ]);
  expect(rule.conditions[0]!.behaviour!.item!.id).toBe(OPERATOR_UNKNOWN);
  // The leftover condition makes the rule invalid until somebody deletes it. Dropping it silently
  // would let the rule act in cases that it used to exclude.
  expect(isRuleValid(rule)).toBe(false);
  rule.deleteInteractionById(rule.conditions[0]!.id);
  expect(isRuleValid(rule)).toBe(true);
});

test('of a device that is gone a condition without a group stays, too, as rules of other apps have them', () => {
  // The empty tags replace those that condition() has set, so no group is left to hold the two
  // together. Each becomes an interaction of its own, and the unknown one comes last although it
  // was stored first.
  const constraints = ['gone', 'bath-0'].map((id) => ({ ...condition(id, '', 'Greater', 4), tags: {} }));
  const { conditions } = readRule({ id: 'rule', constraints });
  expect(conditions.map(({ behaviour }) => behaviour!.item!.id)).toEqual(['Warm', OPERATOR_UNKNOWN]);
});

test('what only an older list of capabilities lacks is not gone', () => {
  // Marks the list of capabilities as not fully read, so that a missing capability such as 'new'
  // is no proof that its device has gone. The flag is not part of the furnished home, so the test
  // takes it back itself, which onTestFinished does even after a failed assertion.
  noteUnread('capabilityConfigs', true);
  onTestFinished(() => noteUnread('capabilityConfigs', false));
  // Each kind of part refers to 'new' once, twice in a group with a known device and once alone.
  // The second action gets an id of its own, because heat() would give both the same.
  const rule: RuleDto = {
    id: 'rule',
    triggers: [trigger('bath-0', 'a', ['Greater', 1]), trigger('new', 'a', ['Greater', 1])],
    constraints: [condition('new', 'b', 'Equal', 4)],
    actions: [heat('c', 1), { ...heat('c', 1), id: 'own', target: '/capability/new' }],
  };
  const read = readRule(rule);
  expect(isRuleValid(read)).toBe(true);
  expect(contentOf(createRuleDTO(read))).toEqual(contentOf(rule));
});

test('of several devices that a condition asks about, one may go', () => {
  const constraints = [condition('gone', 'a', 'Greater', 4), condition('bath-0', 'a', 'Greater', 4)];
  const { conditions } = readRule({ id: 'rule', constraints });
  // The group keeps the condition on bath-0 as its only stored part. An unknown condition takes
  // its place only when every device of the group is gone, as in the tests above.
  expect(conditions.map(({ storedParts }) => storedParts!.constraints)).toEqual([[constraints[1]]]);
});

test('during an edit a removed device leaves the same as one that was gone before, and a home read anew removes none', () => {
  // Covers the ways in which 'hall' can take part: beside another device in group 'c', alone in
  // 'b' and 'd', and in 'f' with a trigger whose value stands in a condition.
  const record: RuleDto = {
    id: 'rule',
    triggers: [
      trigger('bath-0', 'a', ['Greater', 1]),
      trigger('hall-0', 'b', ['Greater', 1]),
      { ...trigger('hall-0', 'f'), ...of('f', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
    ],
    constraints: [
      condition('bath-0', 'c', 'Greater', 4),
      condition('hall-0', 'c', 'Greater', 4),
      condition('hall-0', 'd', 'Greater', 4),
      // The value of the last trigger.
      condition('hall-0', 'f', 'Greater', 4),
    ],
    actions: [heat('e', 1)],
  };
  // Gives one line for each interaction, such as 'Rises hall', and sorts them, because an edited
  // rule may hold the same interactions in another order than one that was just read.
  const partsOf = (rule: ScenarioRule) =>
    rule.interactions
      .map(({ behaviour, devices }) => [behaviour!.item!.id, ...devices.map(({ id }) => id)].join(' '))
      .toSorted((one, other) => (one < other ? -1 : 1));
  const edited = new Scenario();
  edited.addRule(readRule(record));
  // Nothing is gone because the home is read anew.
  const whole = partsOf(edited.rules[0]!);
  const devices = entityCache.devices.value();
  // An empty list of devices stands for a home that is being read anew. The result is not awaited:
  // the next line already relies on the new content of the cache.
  void entityCache.devices.set({});
  followDevices(edited);
  expect(partsOf(edited.rules[0]!)).toEqual(whole);
  void entityCache.devices.set(devices);
  // The device and its capabilities have to go together, for a link in a rule leads to the
  // capability first. The list was put back just before, so now 'hall' alone is missing.
  void entityCache.devices.undefine('hall');
  entityCache.capabilityConfigs.removeAll(({ id }) => id === 'hall');
  followDevices(edited);
  const [rule] = edited.rules;
  // The freshly read rule is the yardstick: following the devices during an edit must not lead to
  // anything else than opening the stored rule afterwards.
  expect(partsOf(rule!)).toEqual(partsOf(readRule(record)));
  expect(partsOf(rule!)).toContain(OPERATOR_UNKNOWN);
  // Only the second condition disappears, because group 'c' still has bath-0 to ask about. That of
  // 'd' was alone, and that of 'f' has lost its trigger; both stay, so three of four remain.
  expect(createRuleDTO(rule!).constraints).toMatchObject(
    record.constraints!.filter((_, index) => index !== 1).map(({ params }) => ({ params })),
  );
});

test('a value for one of several like capabilities stays the only one', () => {
  const stored = {
    ...createConstraintConditionDTO({ stateName: 'brightness', capabilityId: 'globe-0', value: 3 }),
    ...of('a'),
  };
  // Only globe-0 is mentioned, though the globe has a second capability for brightness. Writing
  // the condition anew must not add one for globe-1, which the length of the expected array
  // checks.
  const rule = readRule({ id: 'rule', constraints: [stored] });
  changeAll(rule);
  expect(createRuleDTO(rule).constraints).toMatchObject([{ params: stored.params }]);
});

test('parts of different kinds may share a group, but their interactions no id', () => {
  const { interactions } = readRule({
    id: 'rule',
    triggers: [trigger('bath-0', 'a', ['Greater', 1])],
    constraints: [condition('bath-0', 'a', 'Greater', 2), condition('hall-0', 'a', 'Greater', 2)],
    actions: [heat('a', 1)],
  });
  // The two conditions of group 'a' are one interaction with two devices, while the trigger and
  // the action of the same group stay apart from them.
  expect(interactions.map(({ devices }) => devices.map(({ id }) => id))).toEqual([
    ['bath'],
    ['bath', 'hall'],
    ['stove'],
  ]);
  // Interactions are deleted by id, so if the group served as the id of all three, deleting one
  // could hit the others.
  expect(new Set(interactions.map(({ id }) => id)).size).toBe(3);
});

test('while a plug-in is missing, parts that belong together stay together', () => {
  const rule: RuleDto = {
    id: 'rule',
    triggers: [
      { ...trigger('bath-0', 'a'), ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
      { ...trigger('hall-0', 'a'), ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }) },
    ],
    constraints: [condition('hall-0', 'a', 'Greater', 2), condition('bath-0', 'a', 'Greater', 1)],
    actions: [heat('b', 1)],
  };
  const { plugins } = entityCache;
  const installed = plugins.all();
  // From here on no behaviour can be recognised, so reading and saving must get by with the stored
  // parts alone.
  plugins.set([]);
  const read = readRule(rule);
  expect(isRuleValid(read)).toBe(true);
  // The conditions are stored in the opposite order to the triggers. Each trigger has to pick the
  // one of its own device: bath-0 takes the second, hall-0 the first.
  expect(read.triggers.map(({ storedParts }) => storedParts!.constraints)).toEqual([
    [rule.constraints![1]],
    [rule.constraints![0]],
  ]);
  const saved = createRuleDTO(read);
  // The plug-ins must be back before the outlines are compared, since the names of behaviours come
  // from them. The rule itself was saved while they were missing.
  plugins.set([...installed]);
  expect(outline(saved)).toEqual(outline(rule));
});

describe('of a group, a device that was updated beyond the plug-ins here', () => {
  // The plug-ins of the sample home know 'hall' in version 1 but not in version 2. Only the
  // version changes; the rest of the device is copied from the cache.
  const update = (version: string) =>
    entityCache.devices.define('hall', { ...entityCache.devices.get('hall')!, version });
  beforeEach(() => update('2'));

  // Both groups consist of one device that stays known and one that does not, with different
  // values so that a mix-up would show.
  const group: RuleDto = {
    id: 'rule',
    triggers: [trigger('bath-0', 'a', ['Greater', 1]), trigger('hall-0', 'a', ['Greater', 2])],
    constraints: [range('bath-0', 'b', 1, 2), range('hall-0', 'b', 3, 4)],
  };

  test('stays in it as long as nobody changes the others', () => {
    const read = readRule(group);
    // Each group is split in two, because the plug-ins can describe 'bath' but no longer 'hall'.
    // The stored groups must nevertheless be whole again after saving.
    expect(read.interactions.map(({ devices }) => devices.map(({ id }) => id))).toEqual([
      ['bath'],
      ['hall'],
      ['bath'],
      ['hall'],
    ]);
    expect(contentOf(createRuleDTO(read))).toEqual(contentOf(group));
  });

  test('goes on doing what it did when the others do something else', () => {
    const read = readRule(group);
    // The trigger and the condition of 'bath' get another behaviour. Those of 'hall' are left as
    // they were read.
    for (const part of [read.triggers[0]!, read.conditions[0]!]) {
      const changed = part.getCopy();
      const id = part === read.triggers[0] ? 'Falls' : 'Warm';
      const { behaviourType } = part.behaviour!;
      // The model is spread into a new object, so that the value 5 is set on the copy and not on
      // the model that was looked up.
      const item = { ...getBehaviourModel(sensor, id, behaviourType), dataValue: { bath: { value: 5 } } };
      changed.behaviour = new BehaviourItem(item, behaviourType);
      part.updateWith(changed);
    }
    const saved = createRuleDTO(read);
    // The known version has to return before the outline is made, otherwise 'hall' would be read
    // as unknown and its 'Rises' and 'Mild' could not be seen.
    update('1');
    expect(outline(saved).map(([, id, values]) => [id, ...Object.keys(values as object)])).toEqual([
      ['Falls', 'bath'],
      ['Rises', 'hall'],
      ['Warm', 'bath'],
      ['Mild', 'hall'],
    ]);
  });

  test('keeps the condition that holds the value of its trigger', () => {
    // Now the stove is beyond the plug-ins as well. Its trigger uses stove-0 but the condition
    // with the value uses stove-1, so the two belong together by device and not by capability.
    entityCache.devices.define('stove', { ...entityCache.devices.get('stove')!, version: '2' });
    const read = readRule({
      id: 'rule',
      triggers: ['bath-0', 'stove-0'].map((id) => ({
        ...trigger(id, 'a'),
        ...of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Rises' }),
      })),
      constraints: [condition('stove-1', 'a', 'Greater', 2)],
    });
    // Only the part of 'bath' is written anew, and it has no value. The single condition that
    // remains is therefore the one kept for the stove.
    read.triggers[0]!.updateWith(read.triggers[0]!.getCopy());
    expect(createRuleDTO(read).constraints).toHaveLength(1);
  });

  test('is still looked at when the others are written anew', () => {
    const made = of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Made' });
    // The triggers are in the opposite order to the conditions below, so a match by position would
    // join the wrong ones.
    const looks = ['hall-0', 'bath-0'].map((id) => custom('BySecondTrigger', `/capability/${id}`, 'a'));
    const read = readRule({
      id: 'rule',
      triggers: looks,
      constraints: ['bath-0', 'hall-0'].map((id) => ({ ...condition(id, 'a', 'Equal', 4), ...made })),
    });
    // Only 'bath' can be recognised as 'Made', for 'hall' has the newer version. Updating it makes
    // the plug-in write its trigger again, while that of 'hall' has to be carried over.
    const known = read.interactions.find(({ behaviour }) => behaviour!.item!.id === 'Made')!;
    known.updateWith(known.getCopy());
    const { triggers } = createRuleDTO(read);
    expect(triggers!.map(({ source }) => source)).toContain('/capability/hall-0');
    // Exactly two: neither may the trigger of 'hall' be lost, nor that of 'bath' be there both as
    // stored and as written anew.
    expect(triggers).toHaveLength(2);
  });
});

test('the only device of its kind that is updated while its rule stands open stays in a changed group', () => {
  const read = readRule({
    id: 'rule',
    triggers: [trigger('bath-0', 'a', ['Less', 5]), trigger('stove-0', 'a', ['Less', 5])],
    actions: [heat('b', 20)],
  });
  // The update comes after reading, so the stove is already part of the group as a known device.
  // No other device of its kind remains that could still lead to its offer, yet its trigger and
  // its action must be written.
  entityCache.devices.define('stove', { ...entityCache.devices.get('stove')!, version: '2' });
  changeAll(read);
  const { triggers, actions } = createRuleDTO(read);
  expect(triggers!.map(({ source }) => source)).toEqual(['/capability/bath-0', '/capability/stove-0']);
  expect(actions).toMatchObject([{ target: '/capability/stove-1', params: { target: { value: 20 } } }]);
});

/** What plug-ins offer for one capability, and a part of a rule for it. */
test.each<[string, BehaviourDeclaration[], Partial<TriggerDto>, string]>([
  [
    'fires at each event',
    [
      { Id: 'Moves', NoUiValue: true },
      { Id: 'MovesFor', IsCustom: true, SkipDefaultAction: true },
    ],
    { eventType: 'Moved' },
    'Moves',
  ],
  [
    'names no operator',
    [{ Id: 'Is', Operator: '' }],
    { conditions: [createTriggerConditionDTO('x', 1)] },
    'Is',
  ],
  [
    'is written by its plug-in in its own way',
    [{ Id: 'Own', Value: true, AdvancedSettings: [{ Id: 'Own' }] }],
    { conditions: [createTriggerConditionDTO('x', 1, 'Less')] },
    'Own',
  ],
  [
    'its plug-in has marked as the only one it offers',
    [{ Id: 'Own', Operator: 'Equal' }],
    { conditions: [createTriggerConditionDTO('x', 1, 'Less')], tags: { [PLUGIN_BEHAVIOUR_ID]: 'Own' } },
    'Own',
  ],
  [
    'is a custom one that does not say so',
    [{ Id: 'Tide', SkipDefaultAction: true }],
    { type: TRIGGER_TYPE.CUSTOM, subtype: 'Tide' },
    'Tide',
  ],
])('a trigger is recognised that %s', (_, Triggers, part, id) => {
  // One capability offers just the behaviours of the row, so the result depends on nothing but how
  // the stored trigger fits them. In the fourth row the operators differ, 'Less' against 'Equal',
  // and only the tag leads to 'Own'.
  const offered = { CapabilityClass: 'X', CapabilityType: 'X', StateName: 'x', Triggers };
  furnishOne('x', ['X'], { InteractionCapabilities: [offered] });
  // The part of the row is spread last, so it can replace the type, the event or the empty
  // conditions of a plain trigger.
  const stored = { ...createTriggerWithNoConditionsDTO('x-0'), ...part };
  expect(readRule({ id: 'rule', triggers: [stored] }).triggers[0]!.behaviour!.item!.id).toBe(id);
});

/**
 * Three behaviours share the type 'Watch'. The value separates 'LongOpen' from 'LongClosed', but
 * 'LongAjar' declares none, so a stored trigger needs the tag to be taken for it.
 */
const opening = {
  state: 'isOpen',
  Triggers: [
    { Id: 'Opens', Value: true },
    { Id: 'LongOpen', IsCustom: true, DomainModelTriggerType: 'Watch', Value: true },
    { Id: 'LongClosed', IsCustom: true, DomainModelTriggerType: 'Watch', Value: false },
    { Id: 'LongAjar', IsCustom: true, DomainModelTriggerType: 'Watch' },
  ],
};
/**
 * Both behaviours have the operator 'Greater'. A stored trigger with an ordinary comparison must
 * go to 'Rises', not to the custom one.
 */
const heat25 = {
  state: 'heat',
  Triggers: [
    { Id: 'Rises', Operator: 'Greater' },
    { Id: 'RisesForLong', Operator: 'Greater', IsCustom: true, SkipDefaultAction: true },
  ],
};
/**
 * A custom trigger has no conditions to compare. Its properties take their place: stateProperty
 * leads to the right state, stateValue to the right behaviour for it.
 */
const watch = (stateProperty: string, stateValue: boolean) => ({
  type: TRIGGER_TYPE.CUSTOM,
  subtype: 'Watch',
  properties: { stateProperty, stateValue, delaySeconds: 60 },
});

test.each<[string, Partial<TriggerDto>]>([
  ['Opens', { conditions: [createTriggerConditionDTO('isOpen', true)] }],
  ['Tampered', { conditions: [createTriggerConditionDTO('isTampered', true)] }],
  // Its plug-in has another name for it by now.
  [
    'Opens',
    { conditions: [createTriggerConditionDTO('isOpen', true)], tags: { [PLUGIN_BEHAVIOUR_ID]: 'Old' } },
  ],
  ['LongOpen', watch('isOpen', true)],
  ['LongClosed', watch('isOpen', false)],
  ['LongTampered', watch('isTampered', true)],
  ['LongAjar', { ...watch('isOpen', true), tags: { [PLUGIN_BEHAVIOUR_ID]: 'LongAjar' } }],
  ['Rises', { conditions: [createTriggerConditionDTO('heat', 25, 'Greater')] }],
])('beside those like it, the trigger %s is recognised', (id, part) => {
  const tampering = {
    state: 'isTampered',
    Triggers: [
      { Id: 'Tampered', Value: true },
      { Id: 'LongTampered', IsCustom: true, DomainModelTriggerType: 'Watch', Value: true },
    ],
  };
  // All three offers are for the one capability of type 'X' and differ only by state. Looking at
  // the type alone would not be enough to tell 'Opens' from 'Tampered'.
  const InteractionCapabilities = [opening, tampering, heat25].map(({ state, Triggers }) => ({
    CapabilityClass: state,
    CapabilityType: 'X',
    StateName: state,
    Triggers,
  }));
  furnishOne('x', ['X'], { InteractionCapabilities });
  const stored = { ...createTriggerWithNoConditionsDTO('x-0'), ...part };
  expect(readRule({ id: 'rule', triggers: [stored] }).triggers[0]!.behaviour!.item!.id).toBe(id);
});

test('a condition beside a trigger that its plug-in checks at times stays a condition', () => {
  const made = of('a', { [PLUGIN_BEHAVIOUR_ID]: 'Made' });
  const rule: RuleDto = {
    id: 'rule',
    triggers: [custom('BySecondTrigger', '/capability/bath-0', 'a')],
    constraints: [
      { ...condition('bath-0', 'a', 'Equal', 4), ...made },
      { ...condition('hall-0', 'b', 'Equal', 4), ...of('b', { [PLUGIN_BEHAVIOUR_ID]: 'Made' }) },
    ],
  };
  // Both conditions have the tag, but there is a single trigger. It goes with the condition of its
  // own group, and the one on hall-0 is read as an ordinary condition.
  expect(outline(rule).map(([type]) => type)).toEqual(['Triggers', 'Conditions']);
});

test('a range of a device with two halves keeps both bounds when the trigger is written anew', () => {
  // Gives 5 for the lower bound and 9 for the upper one, so the trigger means 'between 5 and 9'.
  const between = (type: string) => createTriggerConditionDTO('brightness', type === 'Greater' ? 5 : 9, type);
  const Brightens = { Id: 'Brightens', Operator: 'Between' };
  const stored: TriggerDto = {
    ...createTriggerWithNoConditionsDTO('globe-0'),
    conditions: [between('Greater'), between('Less')],
  };
  const offered = { CapabilityClass: 'Light', CapabilityType: 'Brightness', StateName: 'brightness' };
  // The suffixes turn the type 'Brightness' into the two capabilities of the device,
  // 'BrightnessTop' and 'BrightnessBottom'.
  const StateSuffix = ['Top', 'Bottom'];
  const InteractionCapabilities = [{ ...offered, StateSuffix, Triggers: [Brightens] }];
  furnishOne('globe', ['BrightnessTop', 'BrightnessBottom'], { InteractionCapabilities });
  const rule = readRule({ id: 'rule', triggers: [stored] });
  changeAll(rule);
  // One trigger with both conditions is expected. A bound lost to the other half, or a second
  // trigger for globe-1, would not match.
  expect(createRuleDTO(rule).triggers).toMatchObject([stored]);
});

test('an action whose value the user sets is recognised by any value', () => {
  // The 50 is merely what the editor starts with, because nothing here says NoUiValue. The stored
  // 30 must therefore fit 'Dim' just as well, and be kept.
  const Actions = [{ Id: 'Dim', ActionUrl: 'SetState', Value: 50 }];
  const offered = { CapabilityClass: 'X', CapabilityType: 'X', Action: 'level', Actions };
  furnishOne('x', ['X'], { ActionMapping: [offered] });
  const actions = [
    { type: 'SetState', target: '/capability/x-0', params: { level: constant(30) } },
  ] as ActionDto[];
  expect(outline({ id: 'rule', actions })).toEqual([['Actions', 'Dim', { x: { level: 30 } }]]);
});

/** What plug-ins make of a trigger beside the condition that they add to it, and how it is stored. */
test.each<[string, BehaviourDeclaration, Partial<TriggerDto>]>([
  ['compares a value', { Id: 'Rises', Operator: 'Greater' }, trigger('x-0', 'a', ['Greater', 28])],
  ['compares nothing', { Id: 'Changes' }, trigger('x-0', 'a')],
  [
    'is of a kind of its own',
    {
      Id: 'Lasts',
      IsCustom: true,
      SkipDefaultAction: true,
      AdvancedSettings: [
        {
          Id: 'Lasts',
          JsFunction: {
            // The plug-in writes this trigger itself, and SkipDefaultAction leaves out the usual
            // one. The seconds come from the properties of the stored trigger, so the 5 has to be
            // read from there to be written again.
            generateFunction: ({ seconds }, device, save) =>
              save(device, 'Lasts', custom('Lasts', '/capability/x-0', 'a', { seconds })),
          },
        },
      ],
    },
    custom('Lasts', '/capability/x-0', 'a', { seconds: 5 }),
  ],
])('a condition that its plug-in adds to a trigger that %s stays a part of it', (_, declared, stored) => {
  // Asks about x-1, the rain sensor, whereas the trigger belongs to x-0. Only the group ties the
  // two together in the stored rule.
  const dry = (value: unknown): ConstraintDto => ({
    ...createConstraintConditionDTO({ stateName: 'dry', capabilityId: 'x-1', value }),
    ...of('a'),
  });
  // The condition is made from the value 'dry'. To see that a stored condition stems from here,
  // the reader needs to find a value with which the plug-in would write the same.
  const OnlyDry: AdvancedSettingDeclaration = {
    Id: 'OnlyDry',
    isCondition: true,
    JsFunction: { generateFunction: (values, device, save) => save(device, 'OnlyDry', dry(values.dry)) },
  };
  // Settings of the row come first and OnlyDry is added, so the third kind of trigger has both its
  // own writer and the condition.
  const AdvancedSettings = [...(declared.AdvancedSettings ?? []), OnlyDry];
  const warmth = { CapabilityClass: 'Warmth', CapabilityType: 'Warmth', StateName: 'temperature' };
  const InteractionCapabilities = [{ ...warmth, Triggers: [{ ...declared, AdvancedSettings }] }];
  furnishOne('x', ['Warmth', 'Rain'], { InteractionCapabilities });
  const rule: RuleDto = { id: 'rule', triggers: [stored as TriggerDto], constraints: [dry(true)] };
  const read = readRule(rule);
  // The array has one element: the condition shows up as the value dry: true of the trigger and
  // not as an interaction beside it.
  expect(read.interactions.map(({ behaviour }) => behaviour!.item)).toMatchObject([
    { id: declared.Id, dataValue: { x: { dry: true } } },
  ]);
  expect(contentOf(createRuleDTO(read))).toEqual(contentOf(rule));

  // As when the devices of a ready-made rule change.
  changeAll(read);
  const { triggers, constraints } = createRuleDTO(read);
  const conditions = [{ params: dry(true).params }];
  // The tags are left out of the comparison, since what counts after a change is that the trigger
  // and the condition ask for the same as before.
  expect([triggers, constraints]).toMatchObject([[omit(stored, ['tags'])], conditions]);
});

test.each<[string, string, string[]]>([
  ['is one with it, also beside a kind of device that adds none', 'dry', ['Rises']],
  ['stays by itself where only its plug-in knows the value', 'inTheDry', ['Rises', OPERATOR_UNKNOWN]],
])('a condition added to a trigger %s', (_, name, ids) => {
  const dry = createConstraintConditionDTO({ stateName: 'dry', capabilityId: 'y-1', value: true });
  // Nothing is saved unless the value has the name that the row gives. The condition is about the
  // state 'dry', so a value called 'inTheDry' cannot be derived from it, and the condition stays
  // unknown in the second row.
  const generateFunction = (values: any, device: string, save: SaveFragment) =>
    values[name] && save(device, 'OnlyDry', dry);
  // Both kinds offer the same 'Rises', but only that of 'y' adds the condition. The group thus
  // mixes a device with the setting and one without it.
  const kindOf = (DeviceUid: string, AdvancedSettings?: AdvancedSettingDeclaration[]) => {
    const Triggers = [{ Id: 'Rises', Operator: 'Greater', AdvancedSettings }];
    const warmth = {
      CapabilityClass: 'Warmth',
      CapabilityType: 'Warmth',
      StateName: 'temperature',
      Triggers,
    };
    return { DeviceUid, InteractionCapabilities: [warmth] };
  };
  const onlyDry = { Id: 'OnlyDry', isCondition: true, JsFunction: { generateFunction } };
  furnish(
    [{ id: 'p', SupportedDevices: [kindOf('a.b.X.1'), kindOf('c.d.Y.1', [onlyDry])] }],
    [
      { id: 'x', uid: 'a.b.X.1', capabilities: ['Warmth'] },
      { id: 'y', uid: 'c.d.Y.1', capabilities: ['Warmth', 'Rain'] },
    ],
  );
  const triggers = ['x-0', 'y-0'].map((id) => trigger(id, 'a', ['Greater', 28]));
  const read = readRule({ id: 'rule', triggers, constraints: [{ ...dry, ...of('a') }] });
  expect(read.interactions.map(({ behaviour }) => behaviour!.item!.id)).toEqual(ids);
  // Somebody changes the trigger.
  read.triggers[0]!.updateWith(read.triggers[0]!.getCopy());
  // However the condition was read, as part of the trigger or by itself, it must be there exactly
  // once after the trigger is written anew.
  expect(createRuleDTO(read).constraints).toMatchObject([dry]);
});

test('what a scanner counts is a value, not a button', () => {
  const Triggers = [{ Id: 'Knows' }];
  const finger = { CapabilityClass: 'Finger', CapabilityType: 'Scanner', StateName: 'index', Triggers };
  const InteractionCapabilities = [{ ...finger, EventType: 'FingerKnown' }];
  furnishOne('x', ['Scanner'], { InteractionCapabilities });
  // button() points to the remote control, so the source is replaced. The stored form is otherwise
  // that of a button, with a condition on the index; what the plug-in offers for the event decides
  // that 3 is a value.
  const known = { ...button('FingerKnown', 3, 'a'), source: '/capability/x-0' };
  expect(outline({ id: 'rule', triggers: [known] })).toEqual([
    ['Triggers', 'Knows', { x: { value: 3, index: 3 } }],
  ]);
});

/** A light strip whose segments rules can only tell what to do. */
function furnishStrip(AdvancedSettings: AdvancedSettingDeclaration[] = []): void {
  // The discriminant 'no' is the number that numbered() gives to each capability, so it separates
  // the three segments of one type.
  const segment = { CapabilityType: 'Segment', DiscriminantName: 'no' };
  // Three offers apply to the same segments, and an action that sets several parameters can fit
  // more than one of them. The settings passed in go to 'Colour' alone.
  const ActionMapping = [
    {
      ...segment,
      CapabilityClass: 'OnOff',
      Action: 'on',
      Actions: [true, false].map((Value) => ({ Id: Value ? 'On' : 'Off', Value, NoUiValue: true })),
    },
    { ...segment, CapabilityClass: 'Dimming', Action: 'level', Actions: [{ Id: 'Dim' }] },
    {
      ...segment,
      CapabilityClass: 'Colour',
      Action: 'hue',
      Actions: [{ Id: 'Colour', AdvancedSettings }],
    },
  ];
  furnishOne('strip', numbered('Segment'), { ActionMapping });
}

/** As the editor writes it for the only device, where there is nothing else to choose. */
function writeFor(id: string, behaviourType: BehaviourType): RuleDto {
  const { ACTION, CONDITION } = ScenarioCapabilityType;
  const isAction = behaviourType === 'Actions';
  // Triggers and conditions share the capability type CONDITION; which of them is meant follows
  // from behaviourType further down.
  const made = new ScenarioInteraction(isAction ? ACTION : CONDITION, 'rule');
  made.capability = isAction
    ? getThenCapabilityByBehaviourMappingIdAndDeviceUid(id, uid)
    : getWhenCapabilityByBehaviourMappingIdAndDeviceUid(id, uid, behaviourType);
  made.devices = createScenarioDeviceModel(entityCache.devices.getAll());
  const item = getBehaviourModel(uid, id, behaviourType)!;
  made.behaviour = new BehaviourItem(item, behaviourType);
  // The values are kept by device, so this has to come after the devices and the behaviour are
  // set. For 'Off' the value is false, which must not be taken for a missing one.
  for (const device of made.devices) made.behaviour.setDataValue(device.id, { value: item.value });
  return createRuleDTO(Object.assign(new ScenarioRule(), { interactions: [made] }));
}

test('a device with several like capabilities goes off as a whole, by what reads as one action', () => {
  furnishStrip();
  const saved = writeFor('Off', 'Actions');
  const segments = ['strip-0', 'strip-1', 'strip-2'].map((id) => `/capability/${id}`);
  // Nobody chose a segment, so the one action 'Off' is written three times, once for each
  // capability.
  expect(saved.actions!.map(({ target }) => target)).toEqual(segments);

  expect(outline(saved)).toEqual([['Actions', 'Off', { strip: { on: false } }]]);
  const read = readRule(saved);
  changeAll(read);
  // Reading has joined the three actions into one. Writing that one anew must address all segments
  // again, not just the first.
  expect(contentOf(createRuleDTO(read))).toEqual(contentOf(saved));

  // Of what its plug-in writes itself, only that knows what it means.
  const key = { ruleId: read.id, interactionId: read.interactions[0]!.id };
  // Stands for an action that a plug-in has made itself, with a parameter that none of the offers
  // names. Once it is stored for this device, behaviour and interaction, it is the only action
  // written, in place of the three for the segments.
  const own = { type: 'SetState', target: '/capability/strip-0', params: { seconds: constant(5) } };
  InteractionValueStore.setActionData('strip', 'Off', own, 'p', key);
  expect(createRuleDTO(read).actions).toMatchObject([own]);
});

test.each<[string, 'Triggers' | 'Conditions', BehaviourDeclaration, number]>([
  ['any of them starts a rule', 'Triggers', { Id: 'GetsWet', Value: true }, 3],
  ['all are asked whether it is off', 'Conditions', { Id: 'IsOff', Value: 0 }, 3],
  ['the first one is asked whether it runs', 'Conditions', { Id: 'Runs', Operator: 'Greater', Value: 0 }, 1],
])('of a device with several like sensors %s, by what reads as one part', (_, type, declared, count) => {
  const part = { CapabilityClass: 'Any', CapabilityType: 'Any', DiscriminantName: 'no', StateName: 'state' };
  // The computed key puts the behaviour under Triggers or Conditions, whichever the row is about.
  const InteractionCapabilities = [{ ...part, [type]: [{ ...declared, NoUiValue: true }] }];
  furnishOne('x', numbered('Any'), { InteractionCapabilities });
  const saved = writeFor(declared.Id, type);
  // A trigger names its capability as the source, a condition inside its left operand. One of the
  // two lists is empty in each row, so joining them serves both kinds.
  const asked = [
    ...saved.triggers!.map(({ source }) => source),
    ...saved.constraints!.map(({ params }) => params!.leftOp!.params!.entityId!.value),
  ];
  // The count of the row decides how many of the three sensors are expected: 'IsOff' needs all of
  // x-0, x-1 and x-2, 'Runs' only x-0.
  expect(asked).toEqual(['x-0', 'x-1', 'x-2'].slice(0, count).map((id) => `/capability/${id}`));
  expect(outline(saved).map(([, id]) => id)).toEqual([declared.Id]);
  const read = readRule(saved);
  changeAll(read);
  expect(contentOf(createRuleDTO(read))).toEqual(contentOf(saved));
});

test.each<[string, EquationPart, AdvancedSettingDeclaration[]]>([
  ['mode', constant('colour'), []],
  // The plug-in lets it also switch on.
  ['on', constant(true), [{ Id: 'Colour' }]],
])(
  'an action that sends several values, "%s" first, is recognised by the one that its plug-in names',
  (name, value, settings) => {
    furnishStrip(settings);
    // The name of the row is the first key on purpose. With on: true in front, the action also
    // fits 'On', so the reader may not settle for the first parameter; hue is what makes it
    // 'Colour'.
    const params = { [name]: value, hue: constant(20) };
    const actions: ActionDto[] = [{ type: 'SetState', target: '/capability/strip-0', params }];
    const values = { [name]: value.value, hue: 20 };
    // The other value must not get lost either: both are expected below the device, for instance {
    // on: true, hue: 20 }.
    expect(outline({ id: 'rule', actions })).toEqual([['Actions', 'Colour', { strip: values }]]);
  },
);
