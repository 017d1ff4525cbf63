/*
 * Plays through the ready-made rules: a template is opened, devices are chosen for its parts, and
 * the result is written to a record and read back. A choice is made by giving a copy of one part a
 * new device list and handing it to takeOverDevices, which brings it into the scenario. To get a
 * stored rule, reopen writes the record, lets the test alter it and opens what was read from it.
 * The demo home and entityCache are set up once and shared by the tests, so whoever takes a device
 * away has to put it back, and the language set by one test is still in force in the next.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { generalStatic } from '../src/config/generalStatic.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../src/data/domain/capabilityHelpers.ts';
import { getDeviceUid } from '../src/data/domain/deviceHelpers.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import type { InteractionDto, RuleDto } from '../src/records/ruleRecords.ts';
import { takeOverDevices } from '../src/ruleEditor/steps/predefinedDevices.ts';
import { saveAdvancedSetting } from '../src/rules/model/advancedSettings.ts';
import { generateValueFunction, getTrigger } from '../src/rules/model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../src/rules/model/behaviourItem.ts';
import type { Scenario } from '../src/rules/model/scenario.ts';
import type { ScenarioInteraction } from '../src/rules/model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../src/rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../src/rules/model/scenarioModels.ts';
import { getScenarioBehavioursByDeviceUidAndMappingId } from '../src/rules/offer/scenarioBehaviourHelpers.ts';
import { getScenarioDevicesByPredefinedGroup } from '../src/rules/offer/scenarioDeviceHelpers.ts';
import { hasMissingDevice } from '../src/rules/readyMade/templateAvailability.ts';
import {
  findTemplate,
  getPlugInGroup,
  getTemplateBehaviourKey,
  getTemplateCapability,
  getTemplates,
} from '../src/rules/readyMade/templateLookups.ts';
import {
  getBehaviourValueText,
  getDeviceText,
  readTemplateSegment,
  splitTemplateInteractionText,
} from '../src/rules/readyMade/templateTextParser.ts';
import { getStoreScenario } from '../src/rules/scenarioService.ts';
import { createSaveCallbacks } from '../src/rules/stored/saveCallbacks.ts';
import { createInteractionDTO } from '../src/rules/stored/scenarioWriter.ts';
import { languageService } from '../src/text/languageService.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { loadHome, openScenario, openTemplate } from './testApp.ts';
import { TestClient } from './testClient.ts';

// Vitest hoists this call above the imports, so the modules imported earlier in the text already
// get the mocked database.
vi.mock('../src/data/storage/localDatabase.ts');

let home: DemoHome;

beforeAll(async () => {
  home = await startDemoHome({ drift: false });
  // The order is fixed by what each step needs: the client needs the origin of the running home,
  // and loadHome sends its requests with the token of the sign-in.
  await loadHome(await new TestClient(home.origin).signIn('anna.berg'));
});
// The arrow returns what stop gives back, so that Vitest waits for it if it is a promise.
afterAll(() => home.stop());

/**
 * A function and not a constant, because the body of the module runs before beforeAll has loaded
 * the home.
 */
const readyMade = () => getTemplates().filter(({ IsAbstract }) => !IsAbstract);

test('of the ready-made rules only the one for a missing device cannot be used at once', () => {
  const missing = readyMade().filter(hasMissingDevice);
  expect(missing.map(({ ScenarioId }) => ScenarioId)).toEqual(['LeakAlarm']);
  // At least four have to be there. With an empty list the loops of the next test would pass
  // without having checked anything.
  expect(readyMade().length).toBeGreaterThan(3);
});

// Resolves every entry along one chain: the group gives the filter, the entry and its type give
// the behaviour key, these give the capability, and group and capability give the devices. A break
// in an early link shows up in the later ones.
test('each part of a ready-made rule has a behaviour, devices to begin with, and its place in the sentences', () => {
  for (const template of readyMade()) {
    const { ScenarioId, localization, Rules = [] } = template;
    for (const step of Rules.flatMap(({ Steps = [] }) => Steps)) {
      const { When = [], Then = [], HyperLinkedWhen, HyperLinkedThen } = step;
      const entries = [...When, ...Then];
      for (const entry of entries) {
        // The order of the questions counts: an entry with Actions is an action even if it has
        // Behaviours too, and what has neither Actions nor Triggers is taken as a condition.
        const type = entry.Actions ? 'Actions' : entry.Behaviours?.Triggers ? 'Triggers' : 'Conditions';
        const group = getPlugInGroup(ScenarioId, entry.PlugInGroup?.GroupId)!;
        const key = getTemplateBehaviourKey(entry, type);
        // Behaviours is passed where the entry has it, otherwise the entry itself, which is also
        // where Actions was looked for above.
        const capability = getTemplateCapability(entry.Behaviours ?? entry, type, group.Filter, key);
        expect(capability, `${ScenarioId} ${entry.Id}`).toBeDefined();
        const devices = getScenarioDevicesByPredefinedGroup(group, capability);
        // Two booleans are compared, so this works both ways: one identifier without "WLS" in the
        // filter is enough to demand a device, and a filter in which all have it must find none.
        expect(devices.length > 0, `${ScenarioId} ${entry.Id}`).toBe(
          group.Filter.some((uid) => !uid.includes('WLS')),
        );
      }
      // Each set of texts is checked by itself, so that a place missing in one is not hidden by
      // another that has it.
      for (const texts of Object.values(localization!)) {
        const segments = [HyperLinkedWhen!, HyperLinkedThen!]
          .flatMap((tag) => splitTemplateInteractionText(texts[tag])!)
          .map(readTemplateSegment)
          .filter((segment) => segment !== undefined);
        // As sets, because an entry may be named more than once. None may be missing in the
        // sentences, and no sentence may name an entry that the step does not have.
        expect(new Set(segments.map(({ entryId }) => entryId))).toEqual(new Set(entries.map(({ Id }) => Id)));
        for (const { display } of segments.filter(({ kind }) => kind !== 'behaviour')) {
          // Whichever two devices come first will do, since just their number matters for the
          // wording.
          const lamps = createScenarioDeviceModel(entityCache.devices.getAll().slice(0, 2));
          // No device, one and two cover the wordings for none, singular and plural. A text must
          // not be empty nor still contain "^", which belongs to the markup, as in the display
          // that textOf uses.
          const told = [0, 1, 2].map((count) => getDeviceText(display, lamps.slice(0, count)));
          expect(
            told.every((text) => text && !text.includes('^')),
            `${told}`,
          ).toBe(true);
        }
      }
    }
  }
});

// The same record is read twice, first with the tags on its triggers and then without them. The
// tags decide whether several devices come back as one sentence or as one for each.
test('a sentence with several devices stays one; where a rule tells of each alone, one can be taken out', () => {
  const scenario = openTemplate('OpenWindows');
  const [{ devices }] = scenario.rules[0]!.triggers as [ScenarioInteraction];

  const record = createInteractionDTO(scenario);
  // With windows a, b and c the expected value is [[a, b, c]] and not [[a], [b], [c]]: reading has
  // to give back one trigger with the whole list.
  expect(getStoreScenario(record).rules[0]!.triggers.map((trigger) => trigger.devices)).toEqual([devices]);

  // As earlier versions stored it.
  for (const trigger of record.rules[0]!.triggers!) delete trigger.tags;
  // Without tags nothing says that the triggers belong together, so each device gets a trigger of
  // its own, as the length shows below.
  const stored = getStoreScenario(record);
  stored.isInEditMode = true;
  // This and written look the triggers up at each call, because the list changes in the loop and
  // one kept from before would be out of date.
  const windows = () => stored.rules[0]!.triggers;
  const written = () => createInteractionDTO(stored).rules[0]!.triggers;
  expect(windows()).toHaveLength(devices.length);
  // Each round empties the first trigger, which then has to disappear from the scenario and from
  // the record, as in 3, 2, 1. If it stayed, the check of its id would fail at once, so the loop
  // cannot run forever.
  while (windows().length > 1) {
    const window = windows()[0]!.getCopy();
    window.devices = [];
    takeOverDevices(stored, window, '');
    expect(windows()).not.toContainEqual(expect.objectContaining({ id: window.id }));
    expect(written()).toHaveLength(windows().length);
  }
  const last = windows()[0]!.getCopy();
  last.devices = [];
  takeOverDevices(stored, last, '');
  // The last trigger is kept with an empty list instead of being removed, so the rule still has a
  // part in which a window can be chosen.
  expect(windows()).toMatchObject([{ devices: [] }]);
});

test('who only looks at the devices of a ready-made rule keeps its values', () => {
  const scenario = openTemplate('LightOnMotion');
  const [rule] = scenario.rules;
  const [motion, dark] = rule!.interactions as [ScenarioInteraction, ScenarioInteraction];
  // Both take the same detector.
  takeOverDevices(scenario, motion.getCopy(), 'value');
  const { id } = dark.devices[0]!;
  // 30 is the value the template begins with. It is kept under the id of the device, which is why
  // the id is read after the devices were taken over.
  expect(dark.behaviour!.getDataValue(id)).toEqual({ value: 30 });
  // 10 differs from the initial 30, so a value that was reset on the way would be noticed.
  dark.behaviour!.setDataValue(id, { value: 10 });
  takeOverDevices(scenario, motion.getCopy(), 'value');
  const copy = dark.getCopy();
  // Neither the part in the scenario nor the copy handed over may fall back to 30, because the
  // next look at the values could be at either of them.
  expect(takeOverDevices(scenario, copy, 'value')).toBe('value');
  for (const { behaviour } of [dark, copy]) expect(behaviour!.getDataValue(id)).toEqual({ value: 10 });

  // Nor does a lamp less mean another brightness.
  const light = rule!.actions[0]!.getCopy();
  // Hides the function of the same name further down. This one uses a single copy for all calls
  // and reads the values from that copy, not from the scenario.
  const choose = (lamps: ScenarioDeviceModel[]) => {
    light.devices = lamps;
    expect(takeOverDevices(scenario, light, 'value')).toBe('value');
    return lamps.map((lamp) => light.behaviour!.getDataValue(lamp.id).value);
  };
  const others = light.devices.slice(1);
  expect(choose(others)).toContain(70);
  for (const lamp of others) light.behaviour!.setDataValue(lamp.id, { value: 55 });
  // The 55 has been set on the copy alone so far; this brings it into the rule before another lamp
  // is taken out. A further copy is passed so that later changes to light do not reach the rule.
  rule!.addOrUpdateInteraction(light.getCopy());
  // A set with the one value 55 means that no remaining lamp went back to the 70 of the template.
  expect(new Set(choose(others.slice(1)))).toEqual(new Set([55]));
});

/**
 * The callback changes the record in place, before it is defined in the cache and read. The record
 * stays in entityCache.scenarios afterwards, also for the tests that follow.
 */
function reopen(scenario: Scenario, change: (record: InteractionDto) => void = () => {}): Scenario {
  const record = createInteractionDTO(scenario);
  change(record);
  entityCache.scenarios.define(record.id, record);
  const stored = openScenario(getStoreScenario(record));
  // Set after opening and on the object that the editor returned. The opening inside this function
  // therefore still happens outside edit mode, which the test about the installed service relies
  // on.
  stored.isInEditMode = true;
  return stored;
}
/**
 * Finds a part by the id that the template gives it, kept in the tags, and takes the first match
 * over all rules. The "!" only quiets the type check: without a match the result is undefined, and
 * one test expects just that.
 */
const part = (scenario: Scenario, id: string): ScenarioInteraction =>
  scenario.rules
    .flatMap(({ interactions }) => interactions)
    .find(({ tags }) => tags[generalStatic.TEMPLATE_GROUP_ID] === id)!;
const modelsOf = (...names: string[]) =>
  createScenarioDeviceModel(
    names.map((name) => entityCache.devices.first(({ config }) => config.name === name)!),
  );
/**
 * Changes a copy, so that the scenario learns of the choice through takeOverDevices alone. Without
 * names the list is empty, which takes out all devices of the part.
 */
function choose(scenario: Scenario, id: string, ...names: string[]): void {
  const copy = part(scenario, id).getCopy();
  copy.devices = modelsOf(...names);
  takeOverDevices(scenario, copy, 'value');
}
const valuesIn = ({ devices, behaviour }: ScenarioInteraction) =>
  devices.map(({ id, label }) => [label, behaviour!.getDataValue(id).value]);
/**
 * The display consists of nothing but the value, so the result is its bare text, such as "66 %".
 * The template is found through the tag on the scenario.
 */
const textOf = (scenario: Scenario, id: string) =>
  getBehaviourValueText(
    '[none:^value]',
    part(scenario, id),
    findTemplate(scenario.tags[generalStatic.TEMPLATE_ID])!,
    id,
  );

test('lamps keep their value when others join them, in whichever sentence, and what differs is told', () => {
  languageService.setLanguage('en');
  const scenario = openTemplate('LightOnMotion');
  choose(scenario, 'Light', 'Reading lamp', 'Dining table');
  // On the ceiling they are brighter.
  expect(valuesIn(part(scenario, 'Light'))).toEqual([
    ['Reading lamp', 70],
    ['Dining table', 40],
  ]);
  // 70 and 40 have no common number to tell, so the text says that they differ.
  expect(textOf(scenario, 'Light')).toBe('different values');

  const { behaviour } = part(scenario, 'Light');
  // Written directly to the part of the scenario, not to a copy, so the values are there before
  // the next choice.
  for (const { id } of modelsOf('Reading lamp', 'Dining table')) behaviour!.setDataValue(id, { value: 66 });
  // Chosen for NoLight, yet Light gets the same lamps. Reading lamp stays with 66, the two that
  // join take over its 66, and Dining table leaves.
  choose(scenario, 'NoLight', 'Reading lamp', 'Ceiling light', 'Desk lamp');
  expect(valuesIn(part(scenario, 'Light'))).toEqual([
    ['Reading lamp', 66],
    ['Ceiling light', 66],
    ['Desk lamp', 66],
  ]);
  // The two parts share their lamps but not their values: the same three lamps have 66 in one and
  // 0 in the other.
  expect(valuesIn(part(scenario, 'NoLight')).map(([, value]) => value)).toEqual([0, 0, 0]);
  expect(textOf(scenario, 'Light')).toBe('66 %');

  // The one that differs gives way to another, which goes along with those that stay.
  behaviour!.setDataValue(modelsOf('Ceiling light')[0]!.id, { value: 40 });
  // The values go from 66, 40 and 66 to 66 and 66, so there is again one number to tell.
  choose(scenario, 'Light', 'Reading lamp', 'Night light');
  expect(textOf(scenario, 'Light')).toBe('66 %');
  expect(part(scenario, 'Light').deviceByDeviceSelected).toBeFalsy();
});

test('another kind of detector is asked for the same darkness, and the first one waits for an answer of the user', () => {
  const scenario = openTemplate('LightOnMotion');
  choose(scenario, 'Motion', 'Hall motion');
  const { behaviour, devices } = part(scenario, 'Dark');
  // The choice for Motion has reached Dark as well, so its first device is the Hall motion. The
  // value set here has to move from that id to the id of the next detector.
  behaviour!.setDataValue(devices[0]!.id, { value: 10 });
  choose(scenario, 'Motion', 'Garden motion');
  expect(valuesIn(part(scenario, 'Dark'))).toEqual([['Garden motion', 10]]);

  // This template begins with Garden motion, as a later test shows, so the choice below changes to
  // the other kind.
  const morning = openTemplate('GoodMorning');
  choose(morning, 'Sun', 'Hall motion');
  // Without a value it would act at every change.
  expect(part(morning, 'Sun').isValid()).toBe(false);
});

test('a stored rule that works by day and night can be saved, and goes on doing so with another detector', () => {
  const scenario = reopen(openTemplate('LightOnMotion'), ({ rules }) => {
    // Assigning to the property changes the rule in the record, and cutting the length drops the
    // remaining rules from the same array. A new array assigned to the destructured name would not
    // reach the record.
    rules[0]!.constraints = [];
    rules.length = 1;
  });
  expect(scenario.rules.map((rule) => rule.isValid())).toEqual([true]);
  choose(scenario, 'Motion', 'Garden motion');
  // Its sentence has no place for a detector.
  expect(part(scenario, 'Dark')).toBeUndefined();
  // One rule with an empty list of conditions: choosing a detector must not bring back the
  // condition that the stored rule lacks.
  expect(createInteractionDTO(scenario).rules.map(({ constraints }) => constraints)).toEqual([[]]);
});

test('a template begins with the detector in the right place, not with the first name', () => {
  expect(part(openTemplate('GoodMorning'), 'Sun').devices.map(({ label }) => label)).toEqual([
    'Garden motion',
  ]);
  // By name Garden motion comes before Hall motion, so this half would fail if the first name
  // decided.
  expect(part(openTemplate('LightOnMotion'), 'Motion').devices.map(({ label }) => label)).toEqual([
    'Hall motion',
  ]);
});

test('when the detector of a stored rule is replaced, all parts get the new one at once', () => {
  const detector = entityCache.devices.first(({ config }) => config.name === 'Hall motion')!;
  const scenario = reopen(openTemplate('LightOnMotion'), (record) => {
    let text = JSON.stringify(record.rules);
    // Working on the text catches the links wherever they are nested in triggers and conditions.
    // The result is parsed back into the record before it is read.
    for (const link of detector.capabilities!) text = text.replaceAll(link, '/capability/gone');
    record.rules = JSON.parse(text);
  });
  choose(scenario, 'Motion', 'Garden motion');
  // The choice was made for Motion, but Dark and LastMotion, which referred to the same lost
  // detector, have to follow.
  expect(['Motion', 'Dark', 'LastMotion'].map((id) => part(scenario, id).devices[0]?.label)).toEqual(
    Array(3).fill('Garden motion'),
  );
  // The user has to see that the old condition goes.
  for (const rule of scenario.rules) rule.interactions = rule.interactions.filter(({ isLost }) => !isLost);
  expect(scenario.rules.map((rule) => rule.isValid())).toEqual([true, true]);
  const { rules } = createInteractionDTO(scenario);
  // One trigger and one condition in the first rule, one trigger and no condition in the second. A
  // leftover of the old detector would raise one of these counts.
  expect(rules.map(({ triggers, constraints }) => [triggers!.length, constraints!.length])).toEqual([
    [1, 1],
    [1, 0],
  ]);
});

test('a rule gets its service when that is installed, or is installed again', () => {
  const service = entityCache.devices.first(({ config }) => config.name === 'Notifications')!;
  const isValid = ({ rules }: Scenario) => rules.every((rule) => rule.isValid());
  // The record was kept above, so that the same device can be defined again below and the tests
  // that follow still find it.
  void entityCache.devices.undefine(service.id);
  const scenario = openTemplate('OpenWindows');
  expect(isValid(scenario)).toBe(false);
  entityCache.devices.define(service.id, service);
  // The device alone does not complete the scenario; opening it again is what fills in the
  // service.
  expect(isValid(openScenario(scenario))).toBe(true);

  const stored = reopen(scenario, ({ rules: [rule] }) => {
    for (const action of rule!.actions!) action.target = '/capability/former';
  });
  // Nothing is chosen before somebody edits it.
  expect(part(stored, 'Notice').devices).toEqual([]);
  // By now the scenario is in edit mode, which was not yet so when reopen opened it. That is why
  // this second opening may fill in the service.
  expect(isValid(openScenario(stored))).toBe(true);
  const [{ actions }] = createInteractionDTO(stored).rules as [RuleDto];
  // The targets are those of the service again, so the link to the former one has been replaced
  // and not merely joined by a new one.
  expect(actions!.map(({ target }) => target)).toEqual(service.capabilities);
});

test('whoever takes out all lamps of a ready-made rule does not get them back', () => {
  const scenario = openTemplate('LightOnMotion');
  choose(scenario, 'Light');
  // Opening is also what gives a template its first devices. It has to tell a list that the user
  // emptied from one that was never filled, and for both parts, as they share their lamps.
  for (const id of ['Light', 'NoLight']) expect(part(openScenario(scenario), id).devices).toEqual([]);
});

test('a ready-made rule that is started by hand can be edited again', () => {
  const scenario = reopen(openTemplate('LightsOff'));
  expect(scenario.rules.map((rule) => rule.isValid())).toEqual([true]);
  expect(part(scenario, 'Hand').predefinedStoreText).toContain('starts the rule');
  const { rules } = createInteractionDTO(scenario);
  // An empty list of triggers is right here because the tag says that the rule is run by hand; its
  // value is the text "True", not a boolean.
  expect(rules).toMatchObject([{ triggers: [], tags: { [generalStatic.RunFromUiTag]: 'True' } }]);
});

test('whoever puts the lights out forgets no lamp, nor after an edit', () => {
  const scenario = openTemplate('LightsOff');
  // Reduces an action to its target followed by the values of its parameters, so that two records
  // can be compared without their ids.
  const actionsOf = (each: Scenario) =>
    createInteractionDTO(each).rules[0]!.actions!.map(({ target, params }) => [
      target,
      ...Object.values(params!).map(({ value }) => value),
    ]);
  const lamps = entityCache.devices.filter(({ tags }) => tags?.typeCategory === 'TCLightId');
  const actions = actionsOf(scenario);
  // The expected targets come from the devices and not from the template, so a lamp with a second
  // capability needs an action for that one too.
  expect(new Set(actions.map(([target]) => target))).toEqual(
    new Set(lamps.flatMap(({ capabilities }) => capabilities!)),
  );
  // Off is false for some actions and 0 for others; no other value may occur.
  expect(new Set(actions.map(([, value]) => value))).toEqual(new Set([false, 0]));
  expect(actionsOf(reopen(scenario))).toEqual(actions);
});

test('a ready-made rule that another app lets a detector start is not started by hand after a save', () => {
  const scenario = reopen(openTemplate('LightsOff'), ({ rules: [rule] }) => {
    // Removes the mark for a start by hand and borrows the trigger of another rule, as if that app
    // had written it so.
    delete rule!.tags![generalStatic.RunFromUiTag];
    rule!.triggers = entityCache.scenarios.first(({ name }) => name === 'Hall light')!.rules[0]!.triggers;
  });
  expect(scenario.rules.map((rule) => rule.isValid())).toEqual([true]);
  const [rule] = createInteractionDTO(scenario).rules;
  expect(rule!.triggers).toHaveLength(1);
  // If saving put the tag back because of the template, the rule would again count as started by
  // hand.
  expect(rule!.tags).not.toHaveProperty(generalStatic.RunFromUiTag);
});

const context = { deviceId: '', ruleId: '', interactionId: '' };
// A row gives the capability type by which a device is found, what is asked of its plug-in, and
// the English and German answers. The languages differ in more than words: 21.5 is told as "21,5"
// in German. The last row expects no text at all.
test.each([
  ['ThermostatActuator', 'TargetTemperature', 'TargetTemperature', { value: 21.5 }, '21.5 °C', '21,5 °C'],
  ['DimmerActuator', 'Dimming', 'DimTo', { dimLevel: 40 }, '40 %', '40 %'],
  ['TemperatureSensor', 'ActualTemperature', 'x', { min: 18, max: 22 }, '18 and 22 °C', 'von 18 bis 22 °C'],
  ['SwitchActuator', 'OnOffSwitch', 'WhenOn', { value: true }, '', ''],
])('a plug-in says the value for %s', (type, klass, behaviour, values, english, german) => {
  const device = entityCache.devices.first(
    ({ id }) => getCapabilityByDeviceIdAndCapabilityType(id, type) !== undefined,
  )!;
  const uid = getDeviceUid(device);
  // The order has to match the expected pair, and the language must be set before the call. German
  // stays set when the test ends.
  const texts = ['en', 'de'].map((language) => {
    languageService.setLanguage(language);
    return generateValueFunction(uid, klass, 'Actions', behaviour, {}, values, context);
  });
  expect(texts).toEqual([english, german]);
});

test('a time of day is kept as the unit wants it, and told with its days', () => {
  // Needed because the test before leaves German behind.
  languageService.setLanguage('en');
  const unit = entityCache.devices.first(({ type }) => type === generalStatic.SHC_QUOREL)!;
  const uid = getDeviceUid(unit);
  const item = getScenarioBehavioursByDeviceUidAndMappingId(uid, 'WhenPointInTime', 'Triggers');
  const key = { ruleId: 'rule', interactionId: 'part' };
  const times = { WhenPointInTime: { startTime: '7:30', dayOfWeek: 31 } };
  // The value is saved under the rule and interaction ids in key; getTrigger finds it below
  // because it is asked with the same two and the id of the unit.
  saveAdvancedSetting(times, unit.id, new BehaviourItem(item, 'Triggers'), createSaveCallbacks(key));
  const [trigger] = getTrigger(unit.id, 'rule', 'part');
  // "7:30" comes out as "07:30:00", and a recurrence interval is added that was not given.
  expect(trigger!.value).toMatchObject({
    subtype: item!.domainModelTriggerType,
    properties: { startTime: '07:30:00', recurrenceInterval: 1, dayOfWeek: 31 },
  });
  const { CALENDAR_ID } = generalStatic.SPECIAL_DEVICES_IDS;
  const at = { ...key, deviceId: unit.id };
  // The values passed are empty, so the text can come only from what was saved under the ids in
  // at. The 31 is told as the five days from Monday to Friday.
  expect(generateValueFunction(uid, CALENDAR_ID, 'Triggers', item!.id, {}, {}, at)).toBe(
    '07:30, Mon, Tue, Wed, Thu, Fri',
  );
});
