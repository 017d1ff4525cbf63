/*
 * Opens ready-made scenarios in a small made-up home and checks which devices, values and triggers
 * they end up with. The home is furnished before each test; open() then puts a one-rule template
 * into the entity cache and has a new scenario prepared and completed from it. Some tests look at
 * that model, others write it with createInteractionDTO and read it back with getStoreScenario, so
 * that storing is covered as well.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { SupportedDevice } from '../../records/pluginRecord.ts';
import type { ActionDeclaration, AdvancedSettingDeclaration } from '../../records/ruleDeclarations.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateBehaviour,
  TemplateBehaviours,
  TemplateEntry,
  TemplateStep,
} from '../../records/scenarioTemplate.ts';
import { completeScenario } from '../completeScenario.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { Scenario } from '../model/scenario.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import { furnish } from '../sampleHome.ts';
import { getStoreScenario } from '../scenarioService.ts';
import { createInteractionDTO } from '../stored/scenarioWriter.ts';
import { prepareScenarioSummary } from './predefinedScenarioSupport.ts';

// Vitest hoists this call above the imports, so the modules under test get the mocked database
// from the start.
vi.mock('../../data/storage/localDatabase.ts');

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;

const doing = (DeviceUid: string, Action: string, declared: ActionDeclaration): SupportedDevice => ({
  DeviceUid,
  ActionMapping: [{ CapabilityClass: 'Any', CapabilityType: 'Any', Action, Actions: [declared] }],
});
/** People use it as they like. */
const plug = doing('a.b.Plug.1', 'on', { Id: 'TurnOn', Value: true });
/** Each maker has a name of its own for the brightness. */
const dimTo = { Id: 'DimTo', Js: () => null };
/**
 * One declaration serves both kinds, so a single template entry with DimTo covers them. The
 * templates below use dimLevel, the name that the first kind has for the value.
 */
const dimmers = [doing('a.b.Dimmer.1', 'dimLevel', dimTo), doing('c.d.Lamp.1', 'brightness', dimTo)];

/**
 * Serves the front door and the kitchen window alike: only the typeCategory of the devices tells
 * them apart.
 */
const contact: SupportedDevice = {
  DeviceUid: 'a.b.Contact.1',
  InteractionCapabilities: [
    {
      CapabilityClass: 'Opening',
      CapabilityType: 'Any',
      StateName: 'open',
      Triggers: [{ Id: 'Opens', Value: true }],
    },
  ],
};

const bell: SupportedDevice = {
  DeviceUid: 'a.b.Bell.1',
  InteractionCapabilities: [
    { CapabilityClass: 'Bell', CapabilityType: 'Any', Triggers: [{ Id: 'Rings', Js: () => null }] },
  ],
};

/** One maker's sensor tells a state, the other's raises an event for leaks alone. */
const leakSensor = (type: string, Value?: boolean): SupportedDevice => ({
  DeviceUid: `a.b.${type}.1`,
  InteractionCapabilities: [
    {
      CapabilityClass: 'Leak',
      CapabilityType: 'Any',
      StateName: 'wet',
      Triggers: [{ Id: 'Leaks', Value, NoUiValue: true }],
    },
  ],
});
/**
 * Probe declares the value true, Float none. So the first is written with one condition and the
 * second with an empty list.
 */
const leakSensors = [leakSensor('Probe', true), leakSensor('Float')];

/**
 * What a setting with isCondition saves is expected among the constraints of the written rule, not
 * in its trigger.
 */
const whileDry: AdvancedSettingDeclaration = {
  Id: 'Dry',
  isCondition: true,
  JsControl: () => null,
  JsFunction: {
    // Saves nothing unless dry is set. The device goes into the result, so a constraint shows
    // which device it was made for.
    generateFunction: ({ dry }, device, save) => dry && save(device, 'Dry', { type: 'Equal', of: device }),
  },
};
const greenhouse: SupportedDevice = {
  DeviceUid: 'a.b.Greenhouse.1',
  InteractionCapabilities: [
    {
      CapabilityClass: 'Warmth',
      CapabilityType: 'Any',
      StateName: 'warmth',
      Triggers: [{ Id: 'Rises', Operator: 'Greater', Js: () => null, AdvancedSettings: [whileDry] }],
    },
  ],
};

const devices = [
  { id: 'Reading lamp', uid: plug.DeviceUid, use: 'TCLight' },
  { id: 'Coffee machine', uid: plug.DeviceUid, use: 'TCKitchen' },
  { id: 'Floor lamp', uid: plug.DeviceUid, use: 'TCLight' },
  { id: 'Ceiling light', uid: 'a.b.Dimmer.1', use: 'TCLight' },
  { id: 'Desk lamp', uid: 'c.d.Lamp.1', use: 'TCLight' },
  { id: 'Bell', uid: bell.DeviceUid, use: 'TCDoor' },
  { id: 'Front door', uid: contact.DeviceUid, use: 'TCDoor' },
  { id: 'Tomatoes', uid: greenhouse.DeviceUid, use: 'TCGarden' },
  { id: 'Peppers', uid: greenhouse.DeviceUid, use: 'TCGarden' },
  { id: 'Washer', uid: 'a.b.Probe.1', use: 'TCWater' },
  { id: 'Cellar', uid: 'a.b.Float.1', use: 'TCWater' },
  { id: 'Kitchen window', uid: contact.DeviceUid, use: 'TCWindow' },
];

const makers = [plug, ...dimmers, contact, bell, greenhouse, ...leakSensors];

beforeEach(() => {
  // The use becomes the typeCategory tag that FilterTypeCategory is matched against. One test
  // redefines the kitchen window, so the devices are defined anew each time.
  furnish(
    [{ id: 'Makers', localization: {}, SupportedDevices: makers }],
    devices.map(({ use, ...device }) => ({ ...device, capabilities: ['Any'], tags: { typeCategory: use } })),
  );
});

/** What starts the rule: its id is that of its group. */
const startedBy = (Id: string, Triggers: TemplateBehaviours): TemplateEntry => ({
  Id,
  PlugInGroup: { GroupId: Id },
  Behaviours: { Triggers },
});

/** As its page opens it. */
function open(PlugInGroups: Record<string, PlugInGroup>, step: TemplateStep): Scenario {
  // Gives a piece such as {plants|[so:^value]} for each entry. createPredefinedInteraction takes
  // the id from such a piece, so an entry that the sentence left out would get no interaction.
  const sentence = (entries: TemplateEntry[] = []) =>
    entries.map(({ Id }) => `{${Id}|[so:^value]}`).join(' && ');
  // The description doubles as the id of the rule: addRules tags the new rule with it, and
  // fillRule finds the template's rule by it.
  const template = {
    ScenarioId: 'Ready',
    localization: { en: { When: sentence(step.When), Then: sentence(step.Then) } },
    PlugInGroups,
    Rules: [{ Description: 'rule', Steps: [{ HyperLinkedWhen: 'When', HyperLinkedThen: 'Then', ...step }] }],
  } as unknown as ScenarioTemplate;
  entityCache.predefinedScenarios.set([template]);
  const scenario = new Scenario();
  // Without this flag or the template's tag, prepareScenarioSummary returns early and the scenario
  // stays without rules.
  scenario.isPredefinedScenario = true;
  scenario.addTag({ [TEMPLATE_ID]: 'Ready' });
  // Nothing is stored under the new scenario's id, so addRules makes the rule and fillRule
  // preselects devices, which it does not do for a stored one.
  prepareScenarioSummary(scenario);
  completeScenario(scenario);
  return scenario;
}

// A single choice goes to the smallest label, not to the first in the list: of Reading lamp,
// Coffee machine and Floor lamp it is Coffee machine. With the filter for TCLight that one drops
// out beforehand, which leaves Floor lamp.
test.each<[string, Partial<PlugInGroup>, string[]]>([
  ['all devices', {}, ['Reading lamp', 'Coffee machine', 'Floor lamp']],
  ['one device', { Selection: 'Single' }, ['Coffee machine']],
  ['lamps', { FilterTypeCategory: { TCLight: {} } }, ['Reading lamp', 'Floor lamp']],
  ['one lamp', { Selection: 'Single', FilterTypeCategory: { TCLight: {} } }, ['Floor lamp']],
])('a template for %s begins with no others', (_name, group, labels) => {
  const plugs = { Filter: [plug.DeviceUid], AutoSelect: {}, ...group };
  const { rules } = open(
    { plugs },
    {
      Then: [{ Id: 'then', PlugInGroup: { GroupId: 'plugs' }, Actions: { TurnOn: {} } }],
    },
  );
  expect(rules[0]!.actions[0]!.devices.map(({ label }) => label)).toEqual(labels);
});

const openDimmers = (DimTo: TemplateBehaviour) => {
  const lamps = { Filter: dimmers.map(({ DeviceUid }) => DeviceUid), AutoSelect: {} };
  const { rules } = open(
    { lamps },
    { Then: [{ Id: 'then', PlugInGroup: { GroupId: 'lamps' }, Actions: { DimTo } }] },
  );
  return rules[0]!.actions[0]!;
};

test('what a template calls as one kind of lamp does, each kind gets under its own name', () => {
  const valuesOf = (DimTo: TemplateBehaviour) => Object.values(openDimmers(DimTo).behaviour!.dataValue);
  // One record for each lamp. Only dimLevel is renamed for the second, seconds stays as it is, and
  // 0 is kept rather than taken for a missing value.
  expect(valuesOf({ Values: { dimLevel: 0, seconds: 5 } })).toEqual([
    { dimLevel: 0, seconds: 5 },
    { brightness: 0, seconds: 5 },
  ]);
  // Custom values are laid over the common ones for the kinds in their filter. The second lamp
  // then keeps dimLevel under that name, unlike above.
  const CustomValues = [{ Filter: ['c.d.Lamp.1'], Values: { value: 40 } }];
  expect(valuesOf({ Values: { dimLevel: 70 }, CustomValues })).toEqual([
    { dimLevel: 70 },
    { dimLevel: 70, value: 40 },
  ]);
});

// Values is empty in both rows, so ReadOnly alone makes the difference.
test.each([
  ['is left to the user', { Values: {} }, false],
  ['nobody can choose is complete', { Values: {}, ReadOnly: true }, true],
])('a value that %s', (_name, definition, isComplete) => {
  expect(openDimmers(definition).isValid()).toBe(isComplete);
});

test('a stored rule that starts at each ring of a bell is complete, though a new one would ask for the visitor', () => {
  const When = [startedBy('bell', { Rings: { Values: {} } })];
  const scenario = open({ bell: { Filter: [bell.DeviceUid], AutoSelect: {} } }, { When });
  const [trigger] = scenario.rules[0]!.triggers;
  expect(trigger!.isValid()).toBe(false);
  // The empty record names no visitor. Once written and read back, the trigger has to count as
  // complete with just that.
  trigger!.behaviour!.setDataValue('Bell', {});
  const stored = getStoreScenario(createInteractionDTO(scenario));
  completeScenario(stored);
  expect(stored.rules[0]!.triggers.map((each) => each.isValid())).toEqual([true]);
});

/**
 * Without an argument the trigger has both greenhouses; the group is spread last, so it can narrow
 * them down.
 */
const openGreenhouses = (group?: Partial<PlugInGroup>) =>
  open(
    { plants: { Filter: [greenhouse.DeviceUid], AutoSelect: {}, ...group } },
    { When: [startedBy('plants', { Rises: { Values: { warmth: 28 } } })] },
  );

test('the condition that somebody has added to a trigger counts for its next device, too', () => {
  const scenario = openGreenhouses({ Selection: 'Single' });
  const [trigger] = scenario.rules[0]!.triggers;
  // This is Peppers, which sorts before Tomatoes, so the device set below really is another one.
  const [first] = trigger!.devices;
  // Only Peppers gets the setting. A constraint for Tomatoes therefore proves that it was carried
  // over and that the generator ran for the new device.
  trigger!.behaviour!.addDataValue(first!.id, { dry: true });
  trigger!.devices = createScenarioDeviceModel([entityCache.devices.get('Tomatoes')!]);
  completeScenario(scenario);
  expect(createInteractionDTO(scenario).rules[0]).toMatchObject({
    triggers: [{ source: '/capability/Tomatoes-0' }],
    constraints: [{ of: 'Tomatoes' }],
  });
});

test('a trigger whose other device goes is written once, though the back end has filled it in', () => {
  const record = createInteractionDTO(openGreenhouses());
  for (const trigger of record.rules[0]!.triggers!) trigger.properties = {};
  const scenario = getStoreScenario(record);
  // The edited copy has to replace the trigger in the rule. If both stayed, Tomatoes would be
  // written twice.
  const edited = scenario.rules[0]!.triggers[0]!.getCopy();
  edited.devices.pop();
  scenario.rules[0]!.addOrUpdateInteraction(edited);
  // The devices of the trigger and the stored values are kept apart, so Peppers has to go from
  // both.
  InteractionValueStore.deleteDevice('Peppers');
  // toMatchObject also compares the length of arrays, so a second trigger would fail here.
  expect(createInteractionDTO(scenario).rules[0]!.triggers).toMatchObject([
    { source: '/capability/Tomatoes-0' },
  ]);
});

// Both orders are tried, since the result must not hang on which sensor comes first. The extra
// brackets are needed because test.each spreads a row over the arguments: without them, names
// would be the first name alone.
test.each([[['Washer', 'Cellar']], [['Cellar', 'Washer']]])(
  'of %j, the sensor whose event says it all starts the rule whatever the other one compares',
  (names) => {
    const scenario = open(
      { sensors: { Filter: leakSensors.map(({ DeviceUid }) => DeviceUid) } },
      { When: [startedBy('sensors', { Leaks: {} })] },
    );
    // Replaces the preselected devices to get the order of the row.
    scenario.rules[0]!.triggers[0]!.devices = createScenarioDeviceModel(
      names.map((name) => entityCache.devices.get(name)!),
    );
    completeScenario(scenario);
    // As when somebody has looked at the list of devices.
    completeScenario(scenario);
    const { triggers } = createInteractionDTO(scenario).rules[0]!;
    const compared = triggers!.map(({ source, conditions }) => [source, conditions!.length]);
    // Keyed by source, so that the order of the written triggers does not matter.
    expect(Object.fromEntries(compared)).toEqual({ '/capability/Washer-0': 1, '/capability/Cellar-0': 0 });
  },
);

test('a stored rule tells of the windows that start it, though doors have the same sensors', () => {
  const groupOf = (use: string) => ({
    Filter: [contact.DeviceUid],
    AutoSelect: {},
    FilterTypeCategory: { [use]: {} },
  });
  const When = ['doors', 'windows'].map((id) => ({ ...startedBy(id, { Opens: {} }), Optional: true }));
  const scenario = open({ doors: groupOf('TCDoor'), windows: groupOf('TCWindow') }, { When });
  const [rule] = scenario.rules;
  const entriesOf = (triggers: ScenarioInteraction[]) =>
    triggers.map(({ tags, devices: [device] }) => [tags[TEMPLATE_GROUP_ID], device?.label]);
  expect(entriesOf(rule!.triggers)).toEqual([
    ['doors', 'Front door'],
    ['windows', 'Kitchen window'],
  ]);
  // Leaves the window alone in the rule. Both entries lay down Opens for the same kind of sensor
  // and doors comes first, so only the use of the device can lead back to windows.
  rule!.deleteInteractionById(rule!.triggers[0]!.id);
  const stored = getStoreScenario(createInteractionDTO(scenario));
  expect(entriesOf(stored.rules[0]!.triggers)).toEqual([['windows', 'Kitchen window']]);

  // The sentence still tells of it when somebody uses it otherwise.
  const window = entityCache.devices.get('Kitchen window')!;
  // Without a use the device fits neither group. Both entries are then candidates again, as in
  // getGroupIdByBehaviourId, and the first one that is not taken wins: doors.
  entityCache.devices.define(window.id, { ...window, tags: {} });
  expect(entriesOf(getStoreScenario(createInteractionDTO(scenario)).rules[0]!.triggers)).toEqual([
    ['doors', 'Kitchen window'],
  ]);
});
