/*
 * Tests how stored rule sets become scenarios for the editor and how saving sends them back.
 * Before each test the mocks are reset and the sample home is furnished; a test then puts records
 * and templates into entityCache, reads or builds a scenario, saves it and looks at what the
 * mocked transport was given. Tests that need the central unit to remember rules call playHome
 * first, which backs those mocks with a map. The rest covers adding a rule to the home screen,
 * noticing edits made elsewhere and the order in which templates are offered.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addScenario } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { waitForInteractionUpdated } from '../data/domain/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getScenarioById, postScenario, putScenario } from '../data/transport/homeOperations.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../records/scenarioTemplate.ts';
import { BehaviourItem } from './model/behaviourItem.ts';
import { Scenario } from './model/scenario.ts';
import { ScenarioCapabilityType } from './model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from './model/scenarioInteraction.ts';
import { isValidMetadata } from './model/scenarioValidity.ts';
import { getBehaviourModel } from './offer/behaviourModel.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from './offer/whenCapabilityHelpers.ts';
import { getPredefinedScenarios } from './readyMade/predefinedScenarios.ts';
import { incomplete } from './ruleRoutes.ts';
import { furnishSampleHome, heater, sensor } from './sampleRuleHome.ts';
import {
  addScenarioToHomeScreen,
  getStoreScenario,
  readStoredScenario,
  saveScenario,
} from './scenarioService.ts';
import { findOtherEdit } from './stored/editedRecords.ts';
import { createSaveCallbacks } from './stored/saveCallbacks.ts';
import { createTriggerConditionDTO, createTriggerWithNoConditionsDTO } from './stored/triggerDtoBuilders.ts';

// Mocked without a factory, the functions of these modules return undefined until a test gives
// them an implementation. A wait for confirmation therefore ends at once unless a test holds it
// back.
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');
vi.mock('../data/domain/eventWaiters.ts');
vi.mock('../categories/homepageUserOptions.ts');

const { AddToHomeScreenTag, DescriptionTag, TEMPLATE_GROUP_ID, TEMPLATE_ID, TEMPLATE_RULE_ID } =
  staticConfig.generalStatic;

/**
 * Sets the whole list of templates, so a call without arguments leaves none.
 */
const fill = (...templates: Partial<ScenarioTemplate>[]) =>
  entityCache.predefinedScenarios.set(templates as ScenarioTemplate[]);

beforeEach(() => {
  // Also drops implementations and queued one-time answers, so what playHome or a single test has
  // set up does not reach the next one.
  vi.resetAllMocks();
  furnishSampleHome();
  void entityCache.scenarios.set({});
  fill();
});

/**
 * Fields in "more" replace the defaults. The id stays "set" unless overridden, and it is also the
 * key under which most tests store the record.
 */
const record = (more: Partial<InteractionDto> = {}): InteractionDto => ({
  id: 'set',
  name: 'Warm bath',
  rules: [],
  ...more,
});

/** Heats when it gets warm: nobody would want it, but it has a trigger and an action. */
const rules = ['first', 'second'].map((id) => ({
  id,
  triggers: [
    {
      ...createTriggerWithNoConditionsDTO('bath-0'),
      conditions: [createTriggerConditionDTO('temperature', 1, 'Greater')],
    },
  ],
  actions: [{ type: 'SetState', target: '/capability/stove-1' }],
}));

test('a stored scenario without its rules: what lists and wizards need', () => {
  // The description, the category and the home screen mark have fields of their own in the
  // scenario; "own" and "empty" belong to nobody here.
  const tags = {
    description: 'Hot',
    category: 'ClimateId',
    own: 'x',
    empty: '',
    [AddToHomeScreenTag]: 'true',
  };
  // Only the tags named here are asked for. One is filled, one is an empty string and one does not
  // exist.
  const scenario = getStoreScenario(record({ freezeTime: 9, tags, rules }), {
    ignoreRules: true,
    tags: ['own', 'empty', 'missing'],
  });
  expect(scenario).toMatchObject({ id: 'set', freezeTime: 9, addToHomeScreen: true, isInEditMode: false });
  // The record has no validTo, so the rule counts as active.
  expect(scenario.getMetadata()).toEqual({
    name: 'Warm bath',
    description: 'Hot',
    category: 'ClimateId',
    isActive: true,
    showActive: true,
  });
  // Of the three requested tags only "own" is left: empty and missing ones are dropped. The two
  // stored rules are left out because of ignoreRules.
  expect([scenario.rules, scenario.tags]).toEqual([[], { own: 'x' }]);
});

test.each([
  ['made for one device only', { value: 21 }, false],
  ['not made', {}, true],
])('a rule whose condition was %s is not saved', async (_, values, isMade) => {
  // Each row leaves a different gap. In the first, bath has its value but the save for hall
  // failed; in the second, hall succeeded but bath has no value.
  void entityCache.scenarios.set({ set: record({ rules }) });
  const scenario = readStoredScenario('set')!;
  const rule = scenario.rules[0]!;
  const warm = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, rule.id);
  warm.devices = [{ id: 'bath', label: 'Bath', deviceUid: sensor }];
  warm.capability = getWhenCapabilityByBehaviourMappingIdAndDeviceUid('Warm', sensor, 'Conditions');
  // Values are held per device id, so this fills or leaves open the condition for bath alone.
  const item = { ...getBehaviourModel(sensor, 'Warm', 'Conditions'), dataValue: { bath: values } };
  warm.behaviour = new BehaviourItem(item, 'Conditions');
  rule.addInteraction(warm);
  // The outcome is filed under the ids of the rule and the interaction, which is how saveScenario
  // can find it for this condition.
  const { tellOutcome } = createSaveCallbacks({ ruleId: rule.id, interactionId: warm.id });
  tellOutcome('hall', isMade);
  await expect(saveScenario(scenario)).rejects.toMatchObject({ description: incomplete });
  // The save must be refused before anything is sent, since the central unit would otherwise store
  // a rule with a gap.
  expect(putScenario).not.toHaveBeenCalled();

  // Closes both gaps, whichever the row had, and the same scenario can then be saved. This shows
  // that a failed outcome is not final: a later one for the same device replaces it.
  warm.behaviour.setDataValue('bath', { value: 21 });
  tellOutcome('hall', true);
  await saveScenario(scenario);
  expect(putScenario).toHaveBeenCalledOnce();
});

test('a save from the editor leaves the tags of others as they are', async () => {
  const tags = { description: 'Hot', category: 'ClimateId', [TEMPLATE_ID]: 'Missing', room: 'bath' };
  void entityCache.scenarios.set({ set: record({ tags, rules }) });
  // A template with IsAbstract belongs to a wizard. The first round runs without any template, the
  // second with this one, and both must send the same tags.
  const wizard = { ScenarioId: 'Missing', IsAbstract: true };
  // Its plug-in comes back while the rule is open in the editor.
  for (const templates of [[], [wizard]]) {
    fill(...templates);
    const scenario = readStoredScenario('set')!;
    scenario.setMetadata({ ...scenario.getMetadata(), description: 'Cold' });
    await saveScenario(scenario);
    // Apart from the description that was edited, all tags must come back, including "room" and
    // the template id, which the editor may not show among the scenario's tags.
    expect(vi.mocked(putScenario).mock.lastCall![0].tags).toEqual({ ...tags, description: 'Cold' });
  }
  fill();
});

test('a save keeps what the editor has no place for, such as the end of the rule', async () => {
  // Reckoned from the current year, the period always includes today: in 2030 it runs from 2029 to
  // 2031. A fixed end would one day lie in the past and turn the rule off.
  const year = new Date().getFullYear();
  const validity = { validFrom: `${year - 1}-01-01T00:00:00Z`, validTo: `${year + 1}-01-01T00:00:00Z` };
  const tags = { description: 'Hot', own: 'x' };
  void entityCache.scenarios.set({ set: { ...record({ tags, rules }), ...validity, color: 'red' } as never });
  const scenario = readStoredScenario('set')!;
  // What the editor does manage must still follow it: one of two rules and the tag "own" are
  // removed here and must not return from the stored record.
  scenario.rules.pop();
  scenario.deleteTagByName('own');
  await saveScenario(scenario);
  const [sent] = vi.mocked(putScenario).mock.lastCall!;
  expect(sent).toMatchObject({ ...validity, color: 'red' });
  expect([sent.rules.length, sent.tags]).toEqual([1, { description: 'Hot' }]);
});

test('a rule that is off without having a switch is put in force by a save', async () => {
  const past = '2000-01-01T00:00:00Z';
  // With Deactivatable set to false the user gets no switch, so nobody could turn the rule on
  // again in the editor.
  fill({ ScenarioId: 'Bath', Deactivatable: false });
  const tags = { [TEMPLATE_ID]: 'Bath' };
  void entityCache.scenarios.set({ set: record({ tags, rules, validFrom: past, validTo: past }) });
  await saveScenario(readStoredScenario('set')!);
  // An end in the past is what keeps a rule off, so the save has to leave validTo out altogether.
  expect(vi.mocked(putScenario).mock.lastCall![0]).not.toHaveProperty('validTo');
});

test('a stored scenario that lacks even its list of rules can be opened', () => {
  // Takes the list out of the record instead of emptying it, so the property itself is absent.
  const { rules: _none, ...bare } = record();
  expect(getStoreScenario(bare as InteractionDto).rules).toEqual([]);
  // An empty category tag must not make the metadata invalid either.
  expect(isValidMetadata(getStoreScenario(record({ tags: { category: '' } })))).toBe(true);
});

test('a scenario made from a ready-made template is held to it', () => {
  // Each restriction in this step has a counterpart in the expectations below: Optional, SyncId,
  // the two ReadOnly marks, and the delay with its range of 5.
  const step = {
    When: [
      {
        Id: 'w',
        Optional: true,
        PlugInGroup: { GroupId: 'sensors', SyncId: 's' },
        Behaviours: { Triggers: { Rises: { ReadOnly: true } } },
      },
    ],
    Then: [{ Id: 't', PlugInGroup: { GroupId: 'heaters', ReadOnly: true }, Actions: { Heat: {} } }],
    Delay: { ReadOnly: true, Range: 5 },
    HyperLinkedWhen: 'When',
    HyperLinkedThen: 'Then',
  };
  // Texts are given by key: HyperLinkedWhen holds "When", and the sentence itself comes from the
  // localization. Only the sensors are limited to a single selection.
  const template = {
    ScenarioId: 'Bath',
    Deactivatable: false,
    localization: { en: { When: 'When {w|it}', Then: 'heat {t|it}', One: 'The first', Two: 'The second' } },
    PlugInGroups: {
      sensors: { Filter: [sensor], Selection: 'Single' as const },
      heaters: { Filter: [heater] },
    },
    Rules: [
      { Description: 'One', Steps: [{}] },
      { Description: 'Two', Steps: [step] },
    ],
  };
  fill(template);
  // The stored rules carry no tags of their own, so they can only be matched to the template's
  // rules by what they are and where they stand.
  const stored = record({ rules, tags: { [TEMPLATE_ID]: 'Bath' } });
  const scenario = getStoreScenario(stored);
  expect(scenario).toMatchObject({
    isPredefinedScenario: true,
    showActive: false,
    tags: { [TEMPLATE_ID]: 'Bath' },
  });

  // The first stored rule goes with "One", the second with "Two". Only the second has a step with
  // content, so only there are delay limits checked.
  const [first, second] = scenario.rules;
  expect(first!.tags[TEMPLATE_RULE_ID]).toBe('One');
  expect(second).toMatchObject({
    delayReadOnly: true,
    delayRange: 5,
    tags: { [TEMPLATE_RULE_ID]: 'Two', [DescriptionTag]: 'The second' },
  });
  // The trigger on bath-0 is matched to the sentence "w" and the action on stove-1 to "t". The
  // device is locked for the action alone, while the trigger has its value locked.
  const [trigger, action] = second!.interactions;
  expect(trigger).toMatchObject({
    tags: { [TEMPLATE_GROUP_ID]: 'w' },
    predefinedStoreText: 'When {w|it}',
    singleSelection: true,
    optional: true,
    deviceReadOnly: false,
    behaviourValueReadOnly: true,
    syncId: 's',
  });
  expect(action).toMatchObject({
    predefinedStoreText: 'heat {t|it}',
    singleSelection: false,
    deviceReadOnly: true,
  });
  // Tags are added to the editor's rules only. The stored record is shared with the cache and must
  // not change when it is read.
  expect(stored.rules[0]).not.toHaveProperty('tags');

  fill({ ...template, IsAbstract: true });
  // An abstract template does not hold the scenario to its sentences, and its id is gone from the
  // tags. A save still has to send that id, as the test on the tags of others demands.
  expect(getStoreScenario(stored)).toMatchObject({ isPredefinedScenario: false, tags: {} });

  // Its plug-in is missing for a while: a save must not part them for good.
  fill();
  expect(getStoreScenario(stored)).toMatchObject({
    isPredefinedScenario: false,
    tags: { [TEMPLATE_ID]: 'Bath' },
  });
});

test('of two like sentences of a template each keeps its devices', () => {
  // Both sentences accept the same sensors and the same behaviour, so nothing but their order
  // tells them apart.
  const like = (Id: string) => ({
    Id,
    PlugInGroup: { GroupId: 'sensors' },
    Behaviours: { Triggers: { Rises: {} } },
  });
  const step = { When: [like('one'), like('two')], HyperLinkedWhen: 'When' };
  fill({
    ScenarioId: 'Warm',
    localization: { en: { When: '{one|it} || {two|that}', Rule: 'Rule' } },
    PlugInGroups: { sensors: { Filter: [sensor] } },
    Rules: [{ Description: 'Rule', Steps: [step] }],
  });
  // Two copies of one trigger that differ in their source: first bath, then hall.
  const triggers = ['bath-0', 'hall-0'].map((id) => ({
    ...rules[0]!.triggers[0]!,
    source: `/capability/${id}`,
  }));
  const stored = record({ rules: [{ id: 'rule', triggers }], tags: { [TEMPLATE_ID]: 'Warm' } });
  const told = getStoreScenario(stored).rules[0]!.triggers;
  // "||" divides the text between the sentences, and the spaces around it stay. The first trigger
  // takes the first sentence and the second the next; if a sentence could be used twice, hall
  // would get the text of "one".
  expect(told.map(({ predefinedStoreText, devices }) => [predefinedStoreText, devices[0]!.id])).toEqual([
    ['{one|it} ', 'bath'],
    [' {two|that}', 'hall'],
  ]);
});

test('a new scenario is posted, a known one put under its own id, and one that somebody has deleted posted again', async () => {
  const scenario = new Scenario();
  // Another app has stored it, and somebody has deleted it since.
  const id = 'b4c1-42';
  // isInEditMode is not set yet, so the scenario counts as new and is posted, although it has an
  // id already. That id must be kept.
  Object.assign(scenario, { id, category: 'ClimateId' });
  await saveScenario(scenario);
  expect(postScenario).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id }));

  // Another phone has switched it off and put it on the home screen, while it was edited here.
  const past = '2000-01-01T00:00:00Z';
  const tags = { [AddToHomeScreenTag]: 'true' };
  entityCache.scenarios.define(id, record({ id, validFrom: past, validTo: past, tags }));
  // From here on the scenario counts as known. Its isActive contradicts the record, which ended in
  // 2000.
  Object.assign(scenario, { isInEditMode: true, isActive: true, showActive: true });
  await saveScenario(scenario);
  expect(putScenario).toHaveBeenCalledOnce();
  // The stored end and the home screen mark win over the older state in the editor. Here the rule
  // has a switch, unlike the one without Deactivatable, so the save must not turn it on.
  expect(vi.mocked(putScenario).mock.calls[0]![0]).toMatchObject({
    id,
    validTo: expect.stringMatching(/^2000-/),
    tags,
  });

  const { accessNotAllowed, entityNotFound } = staticConfig.errorCodes;
  vi.mocked(putScenario).mockRejectedValueOnce({ errorcode: accessNotAllowed });
  // A refusal reaches the caller unchanged. The count of posts below is still 1, from the first
  // save, so it has not led to a second attempt.
  await expect(saveScenario(scenario)).rejects.toEqual({ errorcode: accessNotAllowed });
  vi.mocked(putScenario).mockRejectedValueOnce({ errorcode: entityNotFound });
  expect(vi.mocked(postScenario).mock.calls).toHaveLength(1);
  await saveScenario(scenario);
  // Only entityNotFound turns the put into a post, again with the same id, so that links to the
  // rule stay valid.
  expect(vi.mocked(postScenario).mock.lastCall![0]).toMatchObject({ id });
});

/** The home, as far as rules go. */
function playHome(): { stored: Map<string, InteractionDto> } {
  const stored = new Map<string, InteractionDto>();
  const store = async (rule: InteractionDto) => {
    // Stored and returned as copies, so a test that changes its own object afterwards does not
    // change what the home holds.
    stored.set(rule.id, structuredClone(rule));
    return '';
  };
  vi.mocked(postScenario).mockImplementation(store);
  vi.mocked(putScenario).mockImplementation(store);
  vi.mocked(getScenarioById).mockImplementation(async (id) => {
    const found = stored.get(id);
    // The code under test looks at errorcode, so a plain object with that field is enough.
    if (!found) throw { errorcode: staticConfig.errorCodes.entityNotFound };
    return structuredClone(found);
  });
  return { stored };
}

test('the home screen shows a rule once the home has marked it, with what others have changed since', async () => {
  const { stored } = playHome();
  const tags = { category: 'ClimateId' };
  entityCache.scenarios.define('set', record({ tags }));
  // The home already has another name than the cache. The mark must be added to the home's record,
  // or the save would undo the new name.
  stored.set('set', record({ tags, name: 'Hot bath' }));
  const { promise, resolve } = Promise.withResolvers<any>();
  // Holds back the confirmation so that the moment between sending and confirming can be observed.
  vi.mocked(waitForInteractionUpdated).mockReturnValueOnce(promise);
  const shown = addScenarioToHomeScreen('set');
  // The call cannot be awaited yet, as it hangs on the confirmation; polling waits just until the
  // put has gone out.
  await expect.poll(() => vi.mocked(putScenario).mock.calls).toHaveLength(1);
  expect(stored.get('set')).toEqual(
    record({ name: 'Hot bath', tags: { ...tags, [AddToHomeScreenTag]: 'true' } }),
  );
  // The rule is stored by now but not confirmed, and the home screen must not show it before that.
  expect(addScenario).not.toHaveBeenCalled();
  resolve({});
  await shown;
  expect(addScenario).toHaveBeenCalledExactlyOnceWith('ClimateId', 'set');

  stored.set('set', record({ tags }));
  // This time the confirmation fails. The error is passed on, and the count stays at the one call
  // from before.
  vi.mocked(waitForInteractionUpdated).mockRejectedValueOnce({ errorcode: 2 });
  await expect(addScenarioToHomeScreen('set')).rejects.toEqual({ errorcode: 2 });
  expect(addScenario).toHaveBeenCalledOnce();
});

test.each<[string, (rule: InteractionDto) => InteractionDto]>([
  ['as it was sent', (rule) => rule],
  ['dated by the back end', (rule) => ({ ...rule, created: 'then', modified: 'now' })],
])('a save whose answer was lost is one when the rule is stored, %s', async (_, put) => {
  const { stored } = playHome();
  const scenario = Object.assign(new Scenario(), { name: 'Evening' });
  const { brokenPipe } = staticConfig.errorCodes;
  // Replaces the store of playHome: the rule arrives, but the answer is lost. The save may succeed
  // only by asking the home what it holds.
  vi.mocked(postScenario).mockImplementation(async (rule) => {
    stored.set(rule.id, put(rule));
    throw { errorcode: brokenPipe };
  });
  await saveScenario(scenario);
  // Dates that the back end adds must not make the user's own save look like an edit by somebody
  // else.
  expect(await findOtherEdit(scenario.id)).toBeUndefined();
});

test('after a save nobody is asked about the form that the back end has given it, but about later edits', async () => {
  playHome();
  entityCache.scenarios.define('set', record({ rules }));
  const scenario = readStoredScenario('set')!;
  vi.mocked(putScenario).mockImplementation(async (rule) => {
    const [first, ...others] = rule.rules;
    // Imitates the back end, which gives the first rule a new id, "R-1" instead of "first", and
    // puts its own form into the cache before the save ends.
    entityCache.scenarios.define('set', { ...rule, rules: [{ ...first!, id: 'R-1' }, ...others] });
    vi.mocked(getScenarioById).mockResolvedValue(entityCache.scenarios.get('set')!);
    return '';
  });
  await saveScenario(scenario);
  expect(await findOtherEdit('set')).toBeUndefined();

  // The next edit of the rule has begun before this save is answered: it began with the record from before.
  const before = entityCache.scenarios.get('set')!;
  scenario.setMetadata({ ...scenario.getMetadata(), name: 'Night' });
  vi.mocked(putScenario).mockImplementation(async (rule) => {
    // Opens the rule again in the middle of the save, so the new edit starts from the record named
    // "before", not from the one being sent.
    readStoredScenario('set');
    vi.mocked(getScenarioById).mockResolvedValue(rule);
    return '';
  });
  await saveScenario(scenario);
  // Nothing has updated the cache this time, so the new edit really rests on the older record. The
  // home holds the name "Night" by now, which is why the next line expects a change to be
  // reported.
  expect(entityCache.scenarios.get('set')).toBe(before);
  expect(await findOtherEdit('set')).toBe('changed');
});

test('a category offers its templates in their order, those without devices last, and some only once', () => {
  // A template without a position or a plug-in leaves those fields unset or out; each one belongs
  // to two categories.
  const template = (ScenarioId: string, PositionInCategory?: number, Plugin?: string): ScenarioTemplate =>
    ({
      ScenarioId,
      PositionInCategory,
      Categories: ['ClimateId', 'SecurityId'],
      ...(Plugin && { RequiredPlugins: [[{ Plugin, Number: 1 }]] }),
    }) as ScenarioTemplate;
  const templates = [
    template('none'),
    template('three', 3),
    template('lacking', 1, 'no.such'),
    template('EcoOverwrite', 2, 'a.b.Sensor'),
  ];
  const idsIn = (category: string) =>
    getPredefinedScenarios(templates, category).map(({ ScenarioId }) => ScenarioId);
  // Position 2 comes before 3, and the one without a position follows. "lacking" has position 1
  // but comes last, because the home has no device of the kind "no.such".
  expect(idsIn('ClimateId')).toEqual(['EcoOverwrite', 'three', 'none', 'lacking']);
  const tags = { category: 'ClimateId', [TEMPLATE_ID]: 'EcoOverwrite' };
  // Once a stored rule in the category was made from EcoOverwrite, that category stops offering
  // it. SecurityId has no such rule and still offers all four.
  entityCache.scenarios.define('set', record({ tags }));
  expect(idsIn('ClimateId')).toEqual(['three', 'none', 'lacking']);
  expect(idsIn('SecurityId')).toHaveLength(4);
  expect(idsIn('LightingId')).toEqual([]);
});
