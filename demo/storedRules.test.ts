/*
 * Takes rules from stored records into the editor's model and back, and checks that nothing gets
 * lost and that the home acts on them. Most tests read records from entityCache, which is filled
 * anew before each test once the home is reset and anna.berg has signed in. They change the model,
 * write it with save, which reads the record back from the server, and then operate devices to see
 * the rule run.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { generalStatic } from '../src/config/generalStatic.ts';
import { getDeviceUid } from '../src/data/domain/deviceHelpers.ts';
import { namedBy } from '../src/data/domain/lostDevices.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import { log } from '../src/log/log.ts';
import type { Message } from '../src/records/records.ts';
import type {
  ActionMappingDeclaration,
  BehaviourType,
  InteractionCapabilityDeclaration,
} from '../src/records/ruleDeclarations.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import { saveAdvancedSetting } from '../src/rules/model/advancedSettings.ts';
import { getAction } from '../src/rules/model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../src/rules/model/behaviourItem.ts';
import { isUnknown } from '../src/rules/model/ruleValidity.ts';
import { Scenario } from '../src/rules/model/scenario.ts';
import { ScenarioInteraction } from '../src/rules/model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../src/rules/model/scenarioModelBuilders.ts';
import { ScenarioRule } from '../src/rules/model/scenarioRule.ts';
import { isValid } from '../src/rules/model/scenarioValidity.ts';
import { getBehaviourModel } from '../src/rules/offer/behaviourModel.ts';
import { getScenarioActionsByCapabilityAndDevices } from '../src/rules/offer/scenarioActionHelpers.ts';
import { ScenarioCapabilityList } from '../src/rules/offer/scenarioCapabilityList.ts';
import { getScenarioDevices } from '../src/rules/offer/scenarioDeviceLines.ts';
import { getThenCapabilityByBehaviourMappingIdAndDeviceUid } from '../src/rules/offer/thenCapabilityHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../src/rules/offer/whenCapabilityHelpers.ts';
import { contentOf } from '../src/rules/ruleContentFixture.ts';
import { getStoreScenario } from '../src/rules/scenarioService.ts';
import { readRule } from '../src/rules/stored/ruleReader.ts';
import { createSaveCallbacks } from '../src/rules/stored/saveCallbacks.ts';
import { createInteractionDTO, createRuleDTO } from '../src/rules/stored/scenarioWriter.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { loadHome, openTemplate, readWithout } from './testApp.ts';
import { TestClient } from './testClient.ts';

// Vitest moves this call above the imports, so modules that use the local database get the mock
// from the start.
vi.mock('../src/data/storage/localDatabase.ts');

/**
 * Marks the id of a behaviour that could not be matched to a plug-in's declaration; the tests look
 * for it inside longer ids.
 */
const { OPERATOR_UNKNOWN } = generalStatic;

let home: DemoHome;
let anna: TestClient;

beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
beforeEach(async () => {
  // What no plug-in knows is logged.
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  home.reset();
  // Has to follow the reset, which puts the factor back to 1. With 0, whatever the home schedules
  // happens at once.
  home.time(0);
  anna = await new TestClient(home.origin).signIn('anna.berg');
  await loadHome(anna);
});
afterAll(() => home.stop());

/**
 * The home may act only after the request that caused it was answered, so a check that throws is
 * repeated every 10 ms, for at most 10 seconds.
 */
const eventually = (check: () => Promise<void>) => vi.waitFor(check, { timeout: 10_000, interval: 10 });
/**
 * The name has to exist in the home that was loaded: an unknown one gives undefined, and the test
 * fails where the device is first used.
 */
const deviceNamed = (name: string) => entityCache.devices.first(({ config }) => config.name === name)!;
/**
 * Asks the server and not the cache, which the tests do not refresh after operating a device. The
 * first character of the stored path is cut off, so that it becomes a relative one like
 * "interaction".
 */
const stateOf = async (device: string, state: string, capability = 0) =>
  (await anna.get(`${deviceNamed(device).capabilities![capability]!.slice(1)}/state`))[state].value;

/**
 * Reads the cache, so it shows what loadHome or the latest save has put there.
 */
const open = (name: string): Scenario =>
  getStoreScenario(entityCache.scenarios.first((scenario) => scenario.name === name)!);

/** As the app saves it: the unit answers with an event, here the record is read anew. */
async function save(scenario: Scenario): Promise<Scenario> {
  const record = createInteractionDTO(scenario);
  // A record that the cache knows is replaced; one from a template or a new scenario is not in
  // there yet and has to be created.
  if (entityCache.scenarios.has(record.id)) await anna.send('PUT', `interaction/${record.id}`, record);
  else await anna.send('POST', 'interaction', record);
  // The record comes from the server and not from what was sent, so the returned scenario shows
  // what the home has really stored. The cache has to be updated too, or a second save of a new
  // scenario would try to create it again.
  entityCache.scenarios.define(record.id, await anna.get(`interaction/${record.id}`));
  return getStoreScenario(entityCache.scenarios.get(record.id)!);
}

/**
 * The parts of a rule that must not change. The arrays are compared in order, so swapped rules
 * count as a difference too.
 */
const rulesIn = ({ rules }: InteractionDto) => rules.map((rule) => [rule.id, rule.tags, contentOf(rule)]);

test('every stored rule that is opened and saved unchanged arrives whole', async () => {
  const before: InteractionDto[] = await anna.get('interaction');
  // Without this, an empty list would pass the comparison at the end.
  expect(before.length).toBeGreaterThan(10);
  const unknown: string[] = [];
  for (const stored of before) {
    const scenario = getStoreScenario(stored);
    for (const { behaviour } of scenario.rules.flatMap(({ interactions }) => interactions)) {
      // Noted once for each unknown behaviour, so a scenario with two of them is listed twice.
      if (behaviour?.item?.id?.includes(OPERATOR_UNKNOWN)) unknown.push(stored.name);
    }
    // Scenarios with unknown behaviours are sent as well: what cannot be read must still be
    // written back whole.
    await anna.send('PUT', `interaction/${stored.id}`, createInteractionDTO(scenario));
  }
  const after: InteractionDto[] = await anna.get('interaction');
  expect(after.map(rulesIn)).toEqual(before.map(rulesIn));
  // The editor never opens that of the wizard for fresh air, nor that of the heating system.
  const others = ['Fresh air for the bathroom', 'Heating circuits'];
  const inEditor = unknown.filter((name) => !others.includes(name));
  // Both rules of this scenario have a trigger that is not recognised, hence the name appears
  // twice.
  expect(inEditor).toEqual(['Garden party', 'Garden party']);
});

test('whichever plug-in is missing, each device stays in a rule of which all else is changed', () => {
  // The editor never opens these.
  const others = ['Lived-in look', 'Heating circuits'];
  const stored = entityCache.scenarios.filter(({ name }) => !others.includes(name));
  // Plays a user who opens each interaction and confirms it: a copy is made, changed and put back.
  // Nothing is sent to the server; the written record is compared directly.
  const change = (record: InteractionDto) => {
    const scenario = getStoreScenario(record);
    for (const interaction of scenario.rules.flatMap(({ interactions }) => interactions)) {
      const { behaviourType, item } = interaction.behaviour!;
      // What is unknown cannot be edited, so it goes into the record without passing through a
      // copy.
      if (!item || isUnknown(interaction)) continue;
      const changed = interaction.getCopy();
      // As the page of the values does.
      const lines = getScenarioDevices(changed.devices, behaviourType, item);
      // A device without a line drops out of the copy here. The test holds only if the record that
      // is written in the end names it all the same.
      changed.devices = changed.devices.filter(({ id }) => lines.some(({ deviceId }) => deviceId === id));
      interaction.updateWith(changed);
    }
    return createInteractionDTO(scenario);
  };
  // Sorted, because only the presence of the devices matters here, not their order.
  const devicesIn = ({ name, rules }: InteractionDto) => [name, namedBy(rules).toSorted()];
  const plugins = entityCache.plugins.filter(({ SupportedDevices }) => SupportedDevices);
  for (const { id } of plugins) {
    // Reading and writing both happen inside the callback, while the plug-in is missing. The id is
    // part of the compared value only so that a failure tells which plug-in it was.
    expect([id, readWithout(id, () => stored.map(change)).map(devicesIn)]).toEqual([
      id,
      stored.map(devicesIn),
    ]);
  }
});

test('a rule made from a template is held to it', () => {
  const scenario = open('Light on motion');
  expect(scenario).toMatchObject({ isPredefinedScenario: true, isActive: false, showActive: true });
  const [on, off] = scenario.rules;
  // The interactions keep the syncId of the template's parts they came from, even with several
  // devices in one of them.
  expect(on!.interactions.map(({ syncId, devices }) => [syncId, devices.length])).toEqual([
    ['detector', 1],
    ['lamps', 2],
  ]);
  expect(off).toMatchObject({ delayTime: 120, delayReadOnly: false });
  expect(off!.actions[0]!.behaviourValueReadOnly).toBe(true);
});

test('a rule that was saved unchanged still runs, with its delay', async () => {
  await save(open('Hall light'));
  // Delays are shortened but not removed: with 0 the light could be off again before a check has
  // seen it on.
  home.time(0.003);
  // The light is switched off first, so that finding it on proves that the motion did it.
  home.operate('Hall light', { onState: false });
  home.operate('Hall motion', { motionDetectedCount: 1 });
  await eventually(async () => expect(await stateOf('Hall light', 'onState')).toBe(true));
  await eventually(async () => expect(await stateOf('Hall light', 'onState')).toBe(false));
});

test('a trigger gets one more device', async () => {
  const scenario = open('Fresh air upstairs');
  const window = deviceNamed('Kitchen window');
  const [rule] = scenario.rules;
  // The copy is edited and then handed to addOrUpdateInteraction. That the rule still has a single
  // trigger afterwards shows that it replaced the original.
  const trigger = rule!.triggers[0]!.getCopy();
  trigger.devices.push(...createScenarioDeviceModel([window]));
  // Values are kept for each device under its id, so the added window needs its own entry; it gets
  // the value of the behaviour.
  trigger.behaviour!.setDataValue(window.id, { value: trigger.behaviour!.item!.value });
  rule!.addOrUpdateInteraction(trigger);

  const { triggers } = (await save(scenario)).rules[0]!;
  expect(triggers.map(({ devices }) => devices.map(({ label }) => label))).toEqual([
    ['Bedroom window', "Mia's window", 'Kitchen window'],
  ]);
  // Only the added window is opened, so the lower temperature in the bedroom can come from no
  // other device of the trigger.
  home.operate('Kitchen window', { isOpen: true });
  await eventually(async () => expect(await stateOf('Bedroom', 'pointTemperature')).toBe(6));
});

test('a template makes rules that work as they are', async () => {
  const scenario = openTemplate('LightOnMotion');
  // Both rules have to be complete before anybody has chosen a device or a value.
  expect(scenario.rules.map((rule) => rule.isValid())).toEqual([true, true]);
  const saved = await save(scenario);
  expect(saved.rules.map(({ delayTime }) => delayTime)).toEqual([0, 120]);

  // A delay of 120 shrinks to 0.36, long enough for the lamps to be seen on before they go off.
  home.time(0.003);
  // The brightness is reported before the motion, so that the rule already finds it when the
  // motion sets it off.
  home.operate('Hall motion', { luminance: 10 });
  home.operate('Hall motion', { motionDetectedCount: 1 });
  // Each kind of lamp to its own brightness.
  await eventually(async () => expect(await stateOf('Reading lamp', 'dimLevel')).toBe(70));
  await eventually(async () => expect(await stateOf('Dining table', 'dimLevel')).toBe(40));
  await eventually(async () => expect(await stateOf('Reading lamp', 'dimLevel')).toBe(0));
});

test('what a template leaves to the user stays open', () => {
  const [early, bright] = openTemplate('GoodMorning').rules;
  expect(early!.isValid()).toBe(true);
  const [time] = early!.triggers;
  expect(time!.behaviour!.getDataValue(time!.devices[0]!.id)).toMatchObject({
    startTime: '07:30:00',
    dayOfWeek: 31,
  });
  // The first interaction of this rule still lacks something that only the user can choose, so the
  // rule cannot be complete yet.
  expect(bright!.interactions.map((interaction) => interaction.isValid())).toEqual([false, true]);
});

test('a template addresses whoever uses it', () => {
  // The capitals are on purpose: the template has to fill in the account name in lower case.
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('Anna.Berg');
  const [notice] = openTemplate('OpenWindows').rules[0]!.actions;
  const { id } = notice!.devices[0]!;
  // The values of an advanced setting are kept twice: as params of an action, with the recipients
  // in an array, and as plain data of the behaviour, with the recipients as text. Both have to be
  // filled from the template.
  const [action] = getAction(id, notice!.ruleId, notice!.id);
  expect(action!.value.params).toMatchObject({
    notificationBody: { value: 'A window is still open.' },
    recipientAccountNames: { value: ['anna.berg'] },
  });
  expect(notice!.behaviour!.getDataValue(id)).toMatchObject({
    notificationBody: 'A window is still open.',
    recipientAccountNames: 'anna.berg',
  });
});

test('what no plug-in knows is marked, stays as it is when the rule is saved, and can be deleted', async () => {
  // Saved once before anything is checked, so the unknown triggers have already been written,
  // stored and read again.
  const scenario = await save(open('Garden party'));
  expect(isValid(scenario)).toBe(true);
  for (const rule of scenario.rules) {
    const [trigger] = rule.triggers;
    expect(trigger!.behaviour!.item!.id).toContain(OPERATOR_UNKNOWN);
    // Deleting needs only the id, so it works although nothing else about the trigger is
    // understood.
    rule.deleteInteractionById(trigger!.id);
  }
  // Each of the two rules has lost its trigger and kept its action.
  const { rules } = await save(scenario);
  expect(rules.map(({ triggers, actions }) => [triggers.length, actions.length])).toEqual([
    [0, 1],
    [0, 1],
  ]);
});

/** Whatever a behaviour asks for, there is a value. */
const anyValues = { value: 15, min: 10, max: 20, time: 600, startTime: '07:30', dayOfWeek: 3 };

test('each behaviour that plug-ins offer is recognised when it comes back from the unit', () => {
  let count = 0;
  // Misses are collected instead of failing at the first one, so a failure lists all behaviours
  // concerned.
  const missed: string[] = [];
  const { availableActions, availableConditions } = ScenarioCapabilityList;
  for (const { data, plugin, scenarioModel, availableDevices, scenarioCapabilityType } of [
    ...availableActions,
    ...availableConditions,
  ]) {
    const [device] = createScenarioDeviceModel(availableDevices);
    // A capability needs a device of this home to be tried on; without one it is passed over.
    if (data.CapabilityType === 'ViaUi' || !device) continue;
    for (const type of ['Triggers', 'Conditions', 'Actions'] as const) {
      // A capability need not declare all three types, and a missing one counts as an empty list.
      const declared: { Id: string }[] =
        (data as InteractionCapabilityDeclaration & ActionMappingDeclaration)[type] ?? [];
      for (const { Id } of declared) {
        count++;
        const rule = new ScenarioRule();
        const interaction = new ScenarioInteraction(scenarioCapabilityType, rule.id);
        const item = getBehaviourModel(plugin.deviceUid, Id, type)!;
        interaction.capability = scenarioModel;
        interaction.devices = [device];
        // A value fixed by the behaviour wins over the general one: with 5 declared it is 5,
        // otherwise 15.
        const values = { ...anyValues, value: item.value ?? anyValues.value };
        const buttonValues = { [device.id]: { 1: 1 } };
        // A behaviour that takes no value and declares none gets no data at all; the others get
        // values for the device and for its buttons.
        interaction.behaviour = new BehaviourItem(
          {
            ...item,
            dataValue: item.noUiValue && item.value == null ? {} : { [device.id]: values, buttonValues },
          },
          type,
        );
        const callbacks = createSaveCallbacks({ ruleId: rule.id, interactionId: interaction.id });
        // Each advanced setting gets an empty entry, as if the user had opened its page and
        // changed nothing.
        const settings = Object.fromEntries((item.advancedSettings ?? []).map(({ id }) => [id, {}]));
        saveAdvancedSetting(settings, device.id, interaction.behaviour, callbacks);
        rule.addInteraction(interaction);

        // Written and read again, the rule must give exactly one interaction with the same id. A
        // second one would mean that the record was split between behaviours.
        const [read, ...others] = readRule(createRuleDTO(rule)).interactions;
        if (read?.behaviour?.item?.id !== Id || others.length) missed.push(`${device.label}: ${type} ${Id}`);
      }
    }
  }
  expect(missed).toEqual([]);
  // Guards against passing because hardly any behaviour was offered.
  expect(count).toBeGreaterThan(200);
});

test('one action dims lamps of several kinds, whatever each calls its brightness', () => {
  const rule = new ScenarioRule();
  const interaction = new ScenarioInteraction(2, rule.id);
  const devices = createScenarioDeviceModel(['Reading lamp', 'Shelf light'].map(deviceNamed));
  const dimming = ScenarioCapabilityList.availableActions.find(({ name }) => name === 'Dimming')!;
  interaction.capability = dimming.scenarioModel;
  interaction.devices = devices;
  const uids = devices.map(({ deviceUid }) => deviceUid);
  // Asked for both lamps together, so the action found is one that covers the two kinds.
  const [action] = getScenarioActionsByCapabilityAndDevices(interaction.capability, uids).actions;
  interaction.behaviour = new BehaviourItem(action, 'Actions');
  for (const { id } of devices) interaction.behaviour.setDataValue(id, { value: 40 });
  rule.addInteraction(interaction);

  // The same 40 has to arrive under the parameter name of each lamp, in the order of the devices.
  const dimmed = [{ params: { dimLevel: { value: 40 } } }, { params: { brightness: { value: 40 } } }];
  const written = createRuleDTO(rule);
  expect(written.actions).toMatchObject(dimmed);
  const read = readRule(written);
  // Confirming each interaction unchanged must not turn one lamp's parameter name into the
  // other's.
  for (const each of read.interactions) each.updateWith(each.getCopy());
  expect(createRuleDTO(read).actions).toMatchObject(dimmed);
});

test('a new rule: a button, a temperature between two bounds, and a message', async () => {
  const scenario = new Scenario();
  const rule = new ScenarioRule();
  scenario.setMetadata({ name: 'Call', isActive: true, showActive: true });
  scenario.addRule(rule);

  // Builds an interaction as the editor would: capability, devices and behaviour first, then it
  // joins the rule. Actions are looked up among what a rule can do, triggers and conditions among
  // what it can wait for.
  function add(behaviourType: BehaviourType, behaviourId: string, deviceName: string, values: object) {
    const device = deviceNamed(deviceName);
    const uid = getDeviceUid(device);
    const interaction = new ScenarioInteraction(behaviourType === 'Actions' ? 2 : 1, rule.id);
    interaction.capability =
      behaviourType === 'Actions'
        ? getThenCapabilityByBehaviourMappingIdAndDeviceUid(behaviourId, uid)
        : getWhenCapabilityByBehaviourMappingIdAndDeviceUid(behaviourId, uid, behaviourType);
    interaction.devices = createScenarioDeviceModel([device]);
    // The values go into a copy, so the behaviour that the plug-in offers stays without them.
    const item = {
      ...getBehaviourModel(uid, behaviourId, behaviourType)!,
      dataValue: { [device.id]: values },
    };
    interaction.behaviour = new BehaviourItem(item, behaviourType);
    rule.addInteraction(interaction);
    return interaction;
  }
  const trigger = add('Triggers', 'WhenPressed', 'Bedside buttons', {});
  const [buttons] = trigger.devices;
  // Replaces the data given by add: buttons have their values under buttonValues, by device and
  // then by button. The key 2 is the index of the button that is pressed below.
  trigger.behaviour!.item!.dataValue = { buttonValues: { [buttons!.id]: { 2: 1 } } };
  add('Conditions', 'ActualTemperatureIsBetween', 'Bedroom radiator', { min: 18, max: 24 });
  const action = add('Actions', 'SendNotice', 'Notifications', {});
  const key = { ruleId: rule.id, interactionId: action.id };
  const notice = { notificationBody: 'Come upstairs!', recipientAccountNames: ['ben.berg'] };
  // Comes after the action was added, because the callbacks need the ids of both the rule and the
  // interaction.
  saveAdvancedSetting(
    { SendNotice: notice },
    action.devices[0]!.id,
    action.behaviour!,
    createSaveCallbacks(key),
  );
  await save(scenario);

  const ben = await new TestClient(home.origin).signIn('ben.berg');
  const calls = async (client: TestClient) =>
    (await client.get('message')).filter(({ properties }: Message) => properties?.text === 'Come upstairs!')
      .length;
  // 16 lies below the range from 18 to 24, so the right button alone must not send anything.
  home.operate('Bedroom radiator', { temperature: 16 });
  home.press('Bedside buttons', 2);
  // That nothing happens cannot be waited for with a repeated check, which would pass at once; so
  // the home gets a fixed time to do wrong.
  await new Promise((resolve) => setTimeout(resolve, 150));
  expect(await calls(ben)).toBe(0);
  home.operate('Bedroom radiator', { temperature: 20 });
  // Now 20 fits the condition, but this is not the button of the rule; only the next press may
  // bring the message.
  home.press('Bedside buttons', 1);
  home.press('Bedside buttons', 2);
  await eventually(async () => expect(await calls(ben)).toBe(1));
  // Checked after Ben's message has arrived, since before that an empty result would prove nothing
  // about the recipients.
  expect(await calls(anna)).toBe(0);
});
