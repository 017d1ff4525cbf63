/*
 * Checks which records come out when interactions of the editor's model are written as rules. The
 * tests build interactions for the devices of a sample home, some also file fragments under the
 * interaction's key as a plug-in would, and then they write the rule and compare its triggers,
 * constraints and actions. Helpers reduce a comparison to state, operator and value, and read the
 * group id that ties the records of one interaction together. The last tests cover what was stored
 * earlier and the whole scenario record.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { ActionDto, ConstraintDto, RuleDto, TriggerDto } from '../../records/ruleRecords.ts';
import {
  saveActionData,
  saveConditionData,
  saveCustomTriggerData,
  saveTriggerData,
} from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { Scenario } from '../model/scenario.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getThenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/thenCapabilityHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';
import { furnishSampleHome, heater, lamp, remote, sensor, unit } from '../sampleRuleHome.ts';
import { storeActionId } from './actionIdStore.ts';
import { createSaveCallbacks } from './saveCallbacks.ts';
import { createInteractionDTO, createRuleDTO, lacksParts } from './scenarioWriter.ts';

// Vitest hoists this above the imports, so the modules under test get the mock from the start.
vi.mock('../../data/storage/localDatabase.ts');

const {
  AddToHomeScreenTag,
  EVENT_TYPE_BUTTON,
  EVENT_TYPE_STATE_TYPE,
  GROUP_ID_TAG,
  RunFromUiTag,
  TEMPLATE_RULE_ID,
  TRIGGER_TYPE,
} = staticConfig.generalStatic;

// The home is furnished anew for each test, and interaction() needs it: it looks up capabilities
// and behaviours by the device kinds of that home.
beforeEach(furnishSampleHome);

/** As the editor makes it when the user has chosen a behaviour and values for some devices. */
function interaction(
  behaviourType: BehaviourType,
  id: string,
  deviceUid: string,
  dataValue: Record<string, any>,
  devices = Object.keys(dataValue),
): ScenarioInteraction {
  // Triggers and conditions share the 1 here. What tells them apart is the behaviour type given to
  // the BehaviourItem below.
  const made = new ScenarioInteraction(behaviourType === 'Actions' ? 2 : 1, 'rule');
  made.capability =
    behaviourType === 'Actions'
      ? getThenCapabilityByBehaviourMappingIdAndDeviceUid(id, deviceUid)
      : getWhenCapabilityByBehaviourMappingIdAndDeviceUid(id, deviceUid, behaviourType);
  // Every device gets the same kind. A test that mixes kinds changes deviceUid or pushes a device
  // afterwards, and one whose values are not keyed by device passes the list of devices itself.
  made.devices = devices.map((device) => ({ id: device, label: device, deviceUid }));
  // The model is spread into a new object, so that the test's dataValue does not replace the one
  // on the object that getBehaviourModel returned.
  made.behaviour = new BehaviourItem(
    { ...getBehaviourModel(deviceUid, id, behaviourType), dataValue },
    behaviourType,
  );
  return made;
}

/**
 * Required is a promise to the type checker alone. The writer fills triggers, constraints and
 * actions in each rule, if only with empty lists, while tags appear only when something adds one.
 */
const write = (interactions: ScenarioInteraction[]): Required<RuleDto> => {
  const written = new ScenarioRule();
  written.id = 'rule';
  written.addInteractionArray(interactions);
  return createRuleDTO(written) as Required<RuleDto>;
};

/** The left operand's state or property, the operator, and the value. */
function comparison({ type, params }: ConstraintDto) {
  // Triggers name the compared state in eventPropertyName and conditions in targetPropertyName, so
  // one helper serves both. A trigger above 4 degrees becomes ['temperature', 'Greater', 4].
  const { leftOp, rightOp } = params!;
  const { eventPropertyName, targetPropertyName } = leftOp!.params!;
  return [(eventPropertyName ?? targetPropertyName)!.value, type, rightOp!.value];
}
const comparisons = ({ conditions = [] }: TriggerDto) => conditions.map(comparison);
const groupOf = ({ tags }: TriggerDto | ConstraintDto | ActionDto) => tags?.[GROUP_ID_TAG];

// The outer list of each expectation holds the triggers, the next one the comparisons of a
// trigger. So [[]] is one trigger that fires without comparing, and [] is no trigger. Zero counts
// as a value, a value under the state's name (4) wins over the general one (9), and a list of
// values for children gives no trigger. A lamp with a top and a bottom value gets a trigger for
// each.
test.each<[string, string, Record<string, any>, unknown[][][]]>([
  [
    'Rises',
    sensor,
    { bath: { value: 0 }, hall: { temperature: 4, value: 9 } },
    [[['temperature', 'Greater', 0]], [['temperature', 'Greater', 4]]],
  ],
  [
    'Enters',
    sensor,
    { bath: { min: 5, max: 10 } },
    [
      [
        ['temperature', 'Greater', 5],
        ['temperature', 'Less', 10],
      ],
    ],
  ],
  ['Changes', sensor, { bath: {} }, [[]]],
  ['Made', sensor, { bath: { value: 1 } }, []],
  ['Changes', sensor, { bath: { value: [1] }, hall: { temperature: [{ capabilityId: 'c', value: 1 }] } }, []],
  [
    'Brighter',
    lamp,
    { globe: { brightnessTop: 0, brightnessBottom: 7 } },
    [[['brightness', 'Equal', 0]], [['brightness', 'Equal', 7]]],
  ],
  ['Brighter', lamp, { globe: { brightnessTop: 5 } }, [[['brightness', 'Equal', 5]]]],
])('the trigger %s of %s with %j', (id, deviceUid, dataValue, expected) => {
  // A single interaction is written, so every trigger in the result stems from it.
  const { triggers } = write([interaction('Triggers', id, deviceUid, dataValue)]);
  expect(triggers.map(comparisons)).toEqual(expected);
  for (const trigger of triggers) {
    expect(trigger).toMatchObject({ type: TRIGGER_TYPE.EVENT, eventType: EVENT_TYPE_STATE_TYPE });
    // All triggers of one interaction must carry the same group id, also when they belong to
    // different devices.
    expect(groupOf(trigger)).toBe(groupOf(triggers[0]!));
  }
});

test('an operator without a value makes no trigger, which would always fire, and the rule is not saved', () => {
  // Gives the comparisons that were written and whether the scenario lacks parts. Both calls write
  // the rule from the same interaction, so neither may depend on the other having run.
  const outcome = (trigger: ScenarioInteraction) => {
    const scenario = new Scenario();
    scenario.addRule(Object.assign(new ScenarioRule(), { id: 'rule', interactions: [trigger] }));
    return [write([trigger]).triggers.map(comparisons), lacksParts(scenario)];
  };
  const falls = (dataValue: Record<string, any>) => interaction('Triggers', 'Falls', sensor, dataValue);
  const below = (value: number) => [['temperature', 'Less', value]];
  // It came by the name of another state.
  expect(outcome(falls({ bath: { humidity: 1 } }))).toEqual([[], true]);
  // One device without a value is enough: the trigger of the bath is written, yet the rule still
  // counts as lacking a part because of the hall.
  expect(outcome(falls({ bath: { value: 1 }, hall: {} }))).toEqual([[below(1)], true]);
  // A range needs both bounds. With a minimum of 5 alone there is no trigger, not even a one-sided
  // one.
  expect(outcome(interaction('Triggers', 'Enters', sensor, { bath: { min: 5 } }))).toEqual([[], true]);

  // The stove has no value of its own here, but once it is a heater its trigger compares with 5.
  // That number comes from the behaviour of its kind, so nothing is lacking.
  const withFixed = falls({ bath: { value: 1 }, stove: {} });
  withFixed.devices[1]!.deviceUid = heater;
  expect(outcome(withFixed)).toEqual([[below(1), below(5)], false]);
  // A condition filed for the interaction takes the place of the missing value. The trigger is
  // then written without a comparison, and the rule counts as complete.
  const open = falls({ bath: {} });
  saveConditionData('bath', 'f', { type: 'Less' }, { ruleId: 'rule', interactionId: open.id });
  expect(outcome(open)).toEqual([[[]], false]);
});

test('an optional trigger that the user left without a value is not written', () => {
  const optional = (item: object) => {
    // The device is passed by hand, because the values are empty and would give no devices.
    const trigger = interaction('Triggers', 'Rises', sensor, {}, ['bath']);
    Object.assign(trigger.behaviour!.item!, item);
    return Object.assign(trigger, { optional: true });
  };
  // Both triggers are marked as optional, so the mark alone must not drop one. The first has no
  // values at all and goes, the second has a 1 for the bath and stays.
  const open = optional({ dataValue: undefined });
  const complete = optional({ dataValue: { bath: { value: 1 } } });
  expect(write([open, complete]).triggers.map(comparisons)).toEqual([[['temperature', 'Greater', 1]]]);
});

test.each([
  ['Press', EVENT_TYPE_BUTTON],
  ['Hold', 'ButtonHeld'],
])('each chosen button is a trigger: %s', (id, event) => {
  // The keys are the numbers of the buttons, and 1 marks a chosen one. Buttons 1 and 3 are chosen
  // and 0 is not, which makes two triggers.
  const buttonValues = { remote: { 0: 0, 1: 1, 3: 1 } };
  const { triggers } = write([interaction('Triggers', id, remote, { buttonValues }, ['remote'])]);
  expect(triggers.map(({ eventType }) => eventType)).toEqual([event, event]);
  // Object keys are strings, but the records must hold numbers: toEqual tells '1' from 1.
  expect(triggers.map(comparisons)).toEqual([[['index', 'Equal', 1]], [['index', 'Equal', 3]]]);
  // Only marked by a template: any other button must not start the rule in its place.
  expect(write([interaction('Triggers', id, remote, { remote: { 3: 1 } }, ['remote'])]).triggers).toEqual([]);
});

test('a state is compared with another one of its device, unless there is a value', () => {
  // Writes the same values once as a trigger and once as a condition, as both must follow the same
  // rule for the right operand.
  const pair = (values: object) =>
    write([
      interaction('Triggers', 'Reaches', heater, { stove: values }),
      interaction('Conditions', 'Reached', heater, { stove: values }),
    ]);
  // With no value given, the right operand reads the state 'target' of the same stove instead of
  // holding a number.
  const target = { entityId: { value: '/capability/stove-1' }, targetPropertyName: { value: 'target' } };
  const { triggers, constraints } = pair({});
  for (const { params } of [...triggers[0]!.conditions!, ...constraints]) {
    expect(params!.rightOp).toMatchObject({ type: 'GetEntityStateProperty', params: target });
  }
  // With a value of 3 the comparison is with that number, and the other state is no longer read.
  expect(pair({ value: 3 }).triggers.map(comparisons)).toEqual([[['temperature', 'Greater', 3]]]);
});

test('conditions: a value, a range, one for each suffix; none without a value, for children or where a plug-in writes its own', () => {
  // Each call writes a single condition interaction, so the constraints it returns belong to that
  // one.
  const of = (id: string, uid: string, dataValue: Record<string, any>) =>
    write([interaction('Conditions', id, uid, dataValue)]).constraints;
  expect(of('Warm', sensor, { bath: { value: 0 }, hall: {} }).map(comparison)).toEqual([
    ['temperature', 'Greater', 0],
  ]);
  // Unlike a trigger, whose range is two comparisons, a condition with a range is one record: an
  // InBetween of 5 and 10 that must equal true.
  expect(of('Mild', sensor, { bath: { min: 5, max: 10 } })).toMatchObject([
    {
      type: 'Equal',
      params: {
        leftOp: { type: 'InBetween', params: { leftOp: { value: 5 }, rightOp: { value: 10 } } },
        rightOp: { value: true },
      },
    },
  ]);
  // The suffix chooses the capability as well as the value: brightnessBottom leads to globe-1,
  // while the state is still called brightness.
  const suffixed = of('Bright', lamp, { globe: { brightnessBottom: 7 } });
  expect(suffixed.map(comparison)).toEqual([['brightness', 'Equal', 7]]);
  expect(suffixed[0]!.params!.leftOp!.params!.entityId!.value).toBe('/capability/globe-1');
  // A list holds values for the children of a device, and no constraint is written from it.
  expect(of('Warm', sensor, { bath: { temperature: [{ capabilityId: 'c', value: 1 }] } })).toEqual([]);

  // The value would be enough for a constraint. Only the flag set on the next line holds it back.
  const ofPlugin = interaction('Conditions', 'Warm', sensor, { bath: { value: 1 } });
  ofPlugin.behaviour!.item!.skipDefaultAction = true;
  expect(write([ofPlugin]).constraints).toEqual([]);
});

test('actions: their namespace, parameters and targets', () => {
  const heat = { stove: { target: 21 } };
  // Four interactions go in and three actions come out. The second Heat has no value to send and
  // is left out, whereas Boost needs none.
  const { actions } = write([
    interaction('Actions', 'Heat', heater, heat),
    interaction('Actions', 'Boost', heater, {}, ['stove']),
    interaction('Actions', 'Heat', heater, {}, ['stove']),
    interaction('Actions', 'Dim', lamp, { globe: { value: 0 } }),
  ]);
  // The behaviour decides how the value is named: the general value 0 of the lamp is sent as
  // brightness, and zero is sent like any other number.
  expect(actions).toMatchObject([
    { type: 'SetState', namespace: 'a.b', target: '/capability/stove-1', params: { target: { value: 21 } } },
    { type: 'Boost', namespace: 'a.b', target: '/capability/stove-1' },
    {
      type: 'SetState',
      namespace: 'core.ORX',
      target: '/capability/globe-0',
      params: { brightness: { value: 0 } },
    },
  ]);
  // An action without values has no params key at all, not an empty object.
  expect(actions[1]).not.toHaveProperty('params');
});

// HeatFor calls its parameter minutes, whether the value was kept under that name or under the
// general one. Pause has no name of its own, so the parameter stays value.
test.each([
  ['HeatFor', { minutes: 120 }, 'minutes'],
  ['HeatFor', { value: 120 }, 'minutes'],
  ['Pause', { value: 120 }, 'value'],
])('"%s" sends %o as the parameter that it names itself, if any', (type, chosen, name) => {
  const { actions } = write([interaction('Actions', type, heater, { stove: chosen })]);
  expect(actions).toMatchObject([{ type, params: { [name]: { value: 120 } } }]);
});

test('a kind of device that lacks the chosen trigger does not start the rule at every change', () => {
  const rises = interaction('Triggers', 'Rises', sensor, { bath: { value: 1 } });
  // The stove is added after the capability was chosen for a sensor, so the behaviour Rises is
  // asked of a kind of device that does not offer it.
  rises.devices.push({ id: 'stove', label: 'stove', deviceUid: heater });
  // Only the bath may be a source. A trigger for the stove would have no comparison and would fire
  // at every change.
  expect(write([rises]).triggers.map(({ source }) => source)).toEqual(['/capability/bath-0']);
});

test('what cannot be built is logged, and the rest is written', () => {
  // Replaces the output as well as recording it, so that the expected errors do not clutter the
  // test run.
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {});
  // The device that cannot be found stands first, which shows that the loop goes on to the bath
  // after it.
  const gone = interaction('Triggers', 'Rises', sensor, { gone: { value: 1 }, bath: { value: 1 } });
  const stranger = interaction('Actions', 'Heat', heater, { stove: { value: 1 } });
  stranger.devices.push({ id: 'x', label: 'x', deviceUid: 'unknown' });
  // An interaction whose behaviour has no item must neither throw nor log: the two messages below
  // belong to the other interactions.
  const empty = new ScenarioInteraction(1, 'rule');
  empty.behaviour = new BehaviourItem(undefined, 'Triggers');
  const { triggers, actions } = write([gone, empty, stranger]);
  expect([triggers.length, actions.length]).toEqual([1, 1]);
  // Only the first argument of each call is compared; whatever else was logged with it does not
  // matter here.
  expect(logged.mock.calls.map(([text]) => text)).toEqual([
    'Cannot find capability for scenario trigger by deviceId: gone and capability type:',
    'Cannot find capability for scenario action by device: x - unknown and capability type:',
  ]);
});

test('what plug-ins filed joins its interaction, whose pairs stay together, and stays untouched itself', () => {
  // Made writes no trigger by itself, so the triggers found below can only come from what is
  // filed.
  const trigger = interaction('Triggers', 'Made', sensor, { bath: {} });
  const timer = interaction('Triggers', 'Made', sensor, { hall: {} });
  const action = interaction('Actions', 'Heat', heater, { stove: { value: 1 } });
  const other = interaction('Actions', 'Heat', heater, { stove: { value: 2 } });
  // Fragments are found again by rule and interaction, so each one must be filed under the key of
  // the interaction that it belongs to.
  const key = (of: ScenarioInteraction) => ({ ruleId: 'rule', interactionId: of.id });
  // The old group id stands for one that a fragment brings along. It must be replaced in the
  // record but kept in the filed object.
  const filed = { type: TRIGGER_TYPE.EVENT, tags: { [GROUP_ID_TAG]: 'old' } };
  const pair = { type: 'Equal', tags: { [GROUP_ID_TAG]: 'old' } };
  saveTriggerData('bath', 'f', filed, key(trigger));
  saveConditionData('bath', 'f', pair, key(trigger));
  saveCustomTriggerData('hall', 'f', { type: 'own', tags: { own: 1 } }, key(timer));
  saveConditionData('hall', 'f', { type: 'Equal', tags: { own: 1 } }, key(timer));
  saveActionData('stove', 'f', { type: 'SetState', target: '/capability/stove-1', params: {} }, key(action));

  const { triggers, constraints, actions } = write([trigger, timer, action, other]);
  // The record of a custom trigger gets the custom type whatever type was filed, here 'own', and
  // comes after the event triggers.
  expect(triggers.map(({ type }) => type)).toEqual([TRIGGER_TYPE.EVENT, TRIGGER_TYPE.CUSTOM]);
  expect(groupOf(triggers[0]!)).toMatch(/^[0-9a-f]{32}$/);
  // Each constraint carries the group id of the trigger from its own interaction, in the same
  // order. That is how a pair can be recognised later.
  expect(constraints.map(groupOf)).toEqual(triggers.map(groupOf));
  expect(triggers[1]!.tags).toMatchObject({ own: 1 });
  // The filed action replaces the one that the value 1 would have made, and stands after the
  // action written from the value 2.
  expect(actions).toMatchObject([{ params: { target: { value: 2 } } }, { params: {} }]);
  // The new group id went onto copies. Were the filed objects changed, a second writing would
  // start from altered fragments.
  expect([filed, pair].map(groupOf)).toEqual(['old', 'old']);
  // Group ids are made anew with each writing, so they must not be used to recognise an
  // interaction across two records.
  expect(groupOf(write([trigger]).triggers[0]!)).not.toBe(groupOf(triggers[0]!));
});

test('two actions that a plug-in makes for one capability do not share the id that one of them had', () => {
  const action = interaction('Actions', 'Boost', heater, {}, ['stove']);
  // The id is kept for the interaction and the capability. Both actions below aim at that
  // capability and so could both claim it.
  storeActionId(action.id, 'stove-1', 'known');
  const { saveAction } = createSaveCallbacks({ ruleId: 'rule', interactionId: action.id });
  // The type also serves as the fragment id, so the second action is filed beside the first and
  // does not overwrite it.
  for (const type of ['Boost', 'SetState'])
    saveAction('stove', type, { type, target: '/capability/stove-1' });
  const ids = write([action]).actions.map(({ id }) => id);
  // The first action to be filed gets the known id, the second one a new id of 32 hexadecimal
  // digits.
  expect(ids).toEqual(['known', expect.stringMatching(/^[0-9a-f]{32}$/)]);
});

test('an unchanged interaction is written as it was stored, a changed one anew', () => {
  const stored = interaction('Triggers', 'Rises', sensor, { bath: { value: 1 } });
  const parts = {
    triggers: [{ type: 'x', tags: { [GROUP_ID_TAG]: 'old', own: 1 } }],
    constraints: [{ type: 'y' }],
  };
  // Stored parts win over everything else: neither the value 1 nor the fragment filed on the next
  // line shows in the first writing.
  stored.storedParts = parts;
  saveTriggerData('bath', 'f', { type: 'fragment' }, { ruleId: 'rule', interactionId: stored.id });
  const { triggers, constraints } = write([stored]);
  // Tags of the stored record survive, and only the group id is exchanged for a new one.
  expect(triggers).toEqual([
    { type: 'x', tags: { own: 1, [GROUP_ID_TAG]: expect.stringMatching(/^\w{32}$/) } },
  ]);
  // This constraint had no tags. It gets them so that it shares the group of its trigger.
  expect(constraints).toEqual([{ type: 'y', tags: { [GROUP_ID_TAG]: groupOf(triggers[0]!) } }]);
  expect(groupOf(parts.triggers[0]!)).toBe('old');

  // Even an update with an equal copy ends the use of the stored parts. The value then makes its
  // trigger again, and the filed fragment joins it.
  stored.updateWith(stored.getCopy());
  expect(write([stored]).triggers.map(({ type }) => type)).toEqual([TRIGGER_TYPE.EVENT, 'fragment']);
});

test('the whole record: tags, ready rules first, and a validity in the past for a scenario that is off', () => {
  const scenario = new Scenario();
  scenario.id = 'night';
  // Off and shown as such: both are needed for the validity in the past that is expected below.
  scenario.setMetadata({ name: 'Night', category: 'ClimateId', isActive: false, showActive: true });
  scenario.addToHomeScreen = true;
  scenario.addTag({ own: 'x' });
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const byHand = new ScenarioRule();
  byHand.id = 'hand';
  byHand.delayTime = 5;
  byHand.addTag({ [TEMPLATE_RULE_ID]: 'Rule 1' });
  // A start from the user interface becomes a tag of the rule, which is why this rule is expected
  // with no triggers.
  byHand.addInteraction(interaction('Triggers', 'RunFromUi', unit, {}, ['unit']));
  // This rule has the id of a ready record, so it must not be written a second time.
  const replaced = new ScenarioRule();
  replaced.id = 'ready';
  scenario.addRules([byHand, replaced]);
  scenario.rulesDTO = [{ id: 'ready', actions: [] }];

  const record = createInteractionDTO(scenario);
  // Matches any time in the year 2000, since only the year matters for a validity that has passed.
  const year2000 = expect.stringMatching(/^2000-/);
  expect(record).toMatchObject({
    id: 'night',
    name: 'Night',
    freezeTime: 0,
    validFrom: year2000,
    validTo: year2000,
  });
  expect(record.tags).toEqual({
    description: '',
    category: 'ClimateId',
    own: 'x',
    [AddToHomeScreenTag]: 'true',
  });
  // The ready rule comes first although the model lists it second, and the other one follows with
  // its delay of 5.
  expect(record.rules).toMatchObject([
    { id: 'ready', actions: [] },
    { id: 'hand', triggers: [], conditionsEvaluationDelay: 5 },
  ]);
  expect(record.rules[1]!.tags).toEqual({ [RunFromUiTag]: 'True', [TEMPLATE_RULE_ID]: 'Rule 1' });
  // The written rules must not be pushed onto the scenario's own list, or the next record would
  // hold them as ready ones.
  expect(scenario.rulesDTO).toHaveLength(1);

  // Once the state is not shown, the scenario is still inactive but its record has no end of
  // validity.
  scenario.showActive = false;
  expect(createInteractionDTO(scenario)).not.toHaveProperty('validTo');
});
