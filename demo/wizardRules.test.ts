/*
 * Takes the rule wizards from their answers to a stored rule and back, and lets the demo home run
 * some of these rules. A view model is filled in, its converter makes a scenario of it and
 * createInteractionDTO a record, which save sends to the back end and fetches again. Readings are
 * then set with home.operate, and the effect is awaited with eventually. The server is started
 * once, but before each test it is reset and its data is loaded anew, so a test may change or
 * remove devices without putting them back.
 */
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { generalStatic } from '../src/config/generalStatic.ts';
import { setCurrentShc } from '../src/data/domain/currentShc.ts';
import { getShc } from '../src/data/domain/shcDeviceHelpers.ts';
import { startOfDayAtHome } from '../src/data/domain/shcTimeHelpers.ts';
import { dayjs } from '../src/data/domain/time.ts';
import { noteUnread } from '../src/data/domain/unreadParts.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { registerStore } from '../src/data/stores/storeRegistry.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import { createDevicePluginDictionary } from '../src/plugins/devicePluginDictionary.ts';
import { tellPluginsInstalled } from '../src/plugins/installedPlugins.ts';
import type { PluginRecord } from '../src/records/pluginRecord.ts';
import type { Device, Message } from '../src/records/records.ts';
import type { ActionDeclaration, AdvancedSettingDeclaration } from '../src/records/ruleDeclarations.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import type { Scenario } from '../src/rules/model/scenario.ts';
import { createScenarioDeviceModel } from '../src/rules/model/scenarioModelBuilders.ts';
import { getStoreScenario } from '../src/rules/scenarioService.ts';
import { createInteractionDTO } from '../src/rules/stored/scenarioWriter.ts';
import { followAnsweredDevices } from '../src/templates/answeredDevices.ts';
import { ecoOverwriteConverter } from '../src/templates/ecoOverwrite/ecoOverwriteConverter.ts';
import { heatingRoomConverter } from '../src/templates/heatingRoom/heatingRoomConverter.ts';
import type { Complexity } from '../src/templates/heatingRoom/heatingRoomHelpers.ts';
import { heatingRoomScenarioBuilder } from '../src/templates/heatingRoom/heatingRoomScenarioBuilder.ts';
import {
  HeatingRoomViewModel,
  type HeatingTimespan,
  valueOf,
} from '../src/templates/heatingRoom/heatingRoomViewModel.ts';
import { mouldProtectionConverter } from '../src/templates/mouldProtection/mouldProtectionConverter.ts';
import { mouldProtectionHelpers } from '../src/templates/mouldProtection/mouldProtectionHelpers.ts';
import { isDrierOutside } from '../src/templates/mouldProtection/waterContent.ts';
import { getViewFromScenario } from '../src/templates/templateRegistry.ts';
import type { TemplateViewModel } from '../src/templates/templateViewModel.ts';
import { virtualResidentConverter } from '../src/templates/virtualResident/virtualResidentConverter.ts';
import { virtualResidentHelpers } from '../src/templates/virtualResident/virtualResidentHelpers.ts';
import { timespan } from '../src/templates/virtualResident/virtualResidentViewModel.ts';
import { windowReductionConverter } from '../src/templates/windowReduction/windowReductionConverter.ts';
import { windowReductionHelpers } from '../src/templates/windowReduction/windowReductionHelpers.ts';
import type { WindowReductionViewModel } from '../src/templates/windowReduction/windowReductionViewModel.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { valueOf as evaluate } from './home/expressions.ts';
import type { Home } from './home/home.ts';
import { loadHome, readWithout } from './testApp.ts';
import { TestClient } from './testClient.ts';

vi.mock('../src/data/storage/localDatabase.ts');

// A bare object with this one state serves as the store; the cast lets it pass although the rest
// is lacking.
registerStore('restart', { state: { checking: false } } as never);

const { mouldConverterDeviceKeys, SHC_TYPE } = generalStatic;

let home: DemoHome;
/**
 * Assigned again by tests that change to another unit, since they have to sign in anew.
 */
let anna: TestClient;

beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
// Unit and account are set before the data is loaded, and the sign-in comes after the reset and
// before loadHome, which needs its token. Tests that change the unit repeat these steps in the
// same order.
beforeEach(async () => {
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  Credentials.setCredentials({ accountName: 'Anna.Berg', permissions: '' } as any);
  home.reset();
  anna = await new TestClient(home.origin).signIn('anna.berg');
  await loadHome(anna);
  home.time(0);
});
afterAll(() => home.stop());

/**
 * Repeats the check every 10 ms for up to 10 s, until it no longer throws. A check may therefore
 * run many times and should only read.
 */
const eventually = (check: () => Promise<void>) => vi.waitFor(check, { timeout: 10_000, interval: 10 });
/** A rule rests for a moment after each run. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 130));
/**
 * Looks into the cache at each call, so a device can no longer be found by name once it is
 * undefined. What is needed of it later has to be kept first.
 */
const deviceNamed = (name: string) => entityCache.devices.first(({ config }) => config.name === name)!;
/**
 * Defines a new object under the same id; a device fetched earlier keeps its old fields.
 */
const change = (device: Device, changes: Partial<Device>) =>
  entityCache.devices.define(device.id, { ...device, ...changes });
const named = <D extends { label: string }>(devices: D[], name: string): D =>
  devices.find(({ label }) => label === name)!;
/**
 * Asks the back end and not the cache, which is not told of what home.operate does. Cutting off
 * the leading "/" makes the client treat the link as a path of the API server. The last argument
 * picks one of the device's capabilities, by default the first.
 */
const stateOf = async (device: string, state: string, capability = 0) =>
  (await anna.get(`${deviceNamed(device).capabilities![capability]!.slice(1)}/state`))[state].value;

/** Stores it, and opens it again as another phone would. */
async function save(scenario: Scenario): Promise<InteractionDto> {
  // The record has its id before it is sent, so the same id serves to fetch it.
  const record = createInteractionDTO(scenario);
  await anna.send('POST', 'interaction', record);
  return anna.get(`interaction/${record.id}`);
}

/**
 * Searches the cache as loadHome filled it. A rule that a test has just saved is not in there,
 * because save speaks to the back end alone.
 */
const storedNamed = (name: string) => entityCache.scenarios.first((scenario) => scenario.name === name)!;
/**
 * The scenario is read without its rules, and these are passed beside it as they were stored. The
 * tags tell which devices had been chosen.
 */
const readMould = (stored: InteractionDto) =>
  mouldProtectionConverter.toViewModel(
    getStoreScenario(stored, { ignoreRules: true, tags: Object.values(mouldConverterDeviceKeys) }),
    stored.rules,
  );

/**
 * Leaves open what is to happen, so a test still has to set a fan or a notification.
 */
function freshMouldView() {
  const view = mouldProtectionConverter.toViewModel();
  view.selectedInsideDevice = named(mouldProtectionHelpers.getInsideDevices(), 'Bathroom');
  [view.selectedOutsideDevice] = mouldProtectionHelpers.getOutsideDevices();
  return view;
}

/** Without a fan, the state tells that the air outside is drier, and a notice tells of the state. */
function freshNoticeView() {
  const view = freshMouldView();
  view.action.notification = mouldProtectionHelpers.getNotification();
  // The id narrows the query to one device; without it the first of all would be taken.
  const { id } = deviceNamed('Drier air outside');
  [view.selectedVariableActuator] = mouldProtectionHelpers.getVariableActuators(id);
  return view;
}

test('the fan runs while the air inside is damp', async () => {
  const view = freshMouldView();
  // Takes the first fan of the home. With it the view has all that it needs, as the next check
  // shows.
  [view.action.fan] = mouldProtectionHelpers.getFans();
  expect(view.isInvalid()).toBe(false);
  const stored = await save(mouldProtectionConverter.toScenario(view));
  const { action, selectedInsideDevice, selectedOutsideDevice } = readMould(stored);
  expect({ action, selectedInsideDevice, selectedOutsideDevice }).toEqual({
    action: view.action,
    selectedInsideDevice: view.selectedInsideDevice,
    selectedOutsideDevice: view.selectedOutsideDevice,
  });

  home.operate('Weather station', { temperature: 8, humidity: 70 });
  // Put out before the air gets damp, so that the true awaited below can come only from the rule.
  home.operate('Fan', { onState: false });
  // At 22 °C and 95 % a cubic metre of air holds about 18 g of water, at 8 °C and 70 % about 6 g.
  // The air outside is clearly drier.
  home.operate('Bathroom', { temperature: 22, humidity: 95 });
  await eventually(async () => expect(await stateOf('Fan', 'onState')).toBe(true));
  // Without this pause the next reading could arrive while the rule is still resting, and the fan
  // would go on running.
  await rest();
  // The temperature stays at 22 °C, where 5 % is about 1 g of water per cubic metre. That is less
  // than outside, so airing no longer helps.
  home.operate('Bathroom', { humidity: 5 });
  await eventually(async () => expect(await stateOf('Fan', 'onState')).toBe(false));
});

// A pair is temperature and relative humidity. At 20 °C a lead of 5 points is enough and one of 1
// point is not, so small differences do not switch anything. The rows with frost cover
// temperatures below zero on either side or both.
test.each([
  ['a little more water', [20, 50], [20, 45], true],
  ['hardly more water', [20, 50], [20, 49], false],
  ['frost on both sides', [-1, 90], [-10, 90], true],
  ['frost inside only', [-5, 90], [5, 20], true],
  ['frost inside, damp air outside', [-5, 90], [5, 90], false],
  ['frost outside only', [5, 80], [-5, 80], true],
])('%s inside than outside', (_name, inside, outside, expected) => {
  // Each id carries its number both as temperature and as humidity, so the decision finds it under
  // whichever of the two it reads. The ids a to d still keep the four numbers apart.
  const states = new Map(
    Object.entries({ a: inside[0], b: inside[1], c: outside[0], d: outside[1] }).map(([id, value]) => [
      id,
      { temperature: { value }, humidity: { value } },
    ]),
  );
  const decision = isDrierOutside(
    { temperatureId: 'a', humidityId: 'b' },
    { temperatureId: 'c', humidityId: 'd' },
  );
  // The decision is an expression for the unit, not a boolean. The demo home's own evaluator works
  // it out, with a home that has nothing but these states.
  expect(evaluate(decision, { home: { capabilityStates: states } as unknown as Home })).toBe(expected);
});

test('without a fan one notice comes when the air outside gets drier, not one for each reading', async () => {
  const view = freshNoticeView();
  const stored = await save(mouldProtectionConverter.toScenario(view));
  expect(readMould(stored)).toMatchObject({
    action: view.action,
    selectedVariableActuator: { id: deviceNamed('Drier air outside').id },
  });

  const notices = async () =>
    (await anna.get('message')).filter(({ type }: Message) => type.endsWith('RuleNotice')).length;
  // The home may have such notices already, so the difference is counted and not the total.
  const before = await notices();
  home.operate('Weather station', { temperature: 8, humidity: 70 });
  // With each of these readings the air outside is drier, and the pause lets the rule run each
  // time. A notice tied to the readings would come three times; one tied to the change of the
  // state comes once.
  for (const humidity of [90, 91, 92]) {
    home.operate('Bathroom', { temperature: 22, humidity });
    await rest();
  }
  expect(await stateOf('Drier air outside', 'value')).toBe(true);
  expect(await notices()).toBe(before + 1);
});

test('whoever gets the notice still gets it when somebody else has edited the rule', () => {
  const stored = storedNamed('Fresh air for the bathroom');
  Credentials.setCredentials({ accountName: 'Ben.Berg', permissions: '' } as any);
  // Reads the rule and writes it again under the other account, without changing an answer.
  const { rules } = createInteractionDTO(mouldProtectionConverter.toScenario(readMould(stored)));
  // The second rule sends the notice. Equal actions mean that its receiver is still the one who
  // was stored, not the one who saved last.
  expect(rules[1]!.actions).toEqual(stored.rules[1]!.actions);
});

/** A display for appointments and notes, by its own plug-in. It comes before all other devices. */
async function hangUpDisplay(showNote: ActionDeclaration) {
  // Its trigger has the class of the calendar and its action that of notices, so a search by class
  // alone would find the display before the unit or the phone.
  const display = {
    DeviceUid: 'Pinboard.ORX.Display.1.0',
    InteractionCapabilities: [
      {
        CapabilityClass: generalStatic.SPECIAL_DEVICES_IDS.CALENDAR_ID,
        CapabilityType: 'Appointments',
        Triggers: [{ Id: 'WhenAppointmentBegins' }],
      },
    ],
    ActionMapping: [{ CapabilityClass: 'NotificationMessage', CapabilityType: 'Notes', Actions: [showNote] }],
  };
  const id = 'display';
  const capabilities = ['Appointments', 'Notes'].map((type) => ({
    id,
    capabilityId: type,
    type,
    device: `/device/${id}`,
    config: {},
  }));
  // Product, type and version joined by dots give "Pinboard.ORX.Display.1.0", the DeviceUid that
  // the plug-in says it supports. If one of them differed, the two would not belong together.
  const device = {
    id,
    product: 'Pinboard.ORX',
    type: 'Display',
    version: '1.0',
    config: { name: 'Display' },
    capabilities: capabilities.map(({ capabilityId }) => `/capability/${capabilityId}`),
  };
  // In front of the others, so that code which takes the first match would pick the display. The
  // capabilities and the plug-in are put in front for the same reason.
  entityCache.devices.setWith([device, ...entityCache.devices.getAll()], (each) => each.id);
  await entityCache.capabilityConfigs.set([...capabilities, ...entityCache.capabilityConfigs.all()]);
  const plugin = { id: 'Pinboard', type: 'device', localization: {}, SupportedDevices: [display] };
  entityCache.plugins.set([plugin as PluginRecord, ...entityCache.plugins.all()]);
  // Comes after the plug-ins are set, and the dictionary after that, since both work on what the
  // cache holds at that moment.
  tellPluginsInstalled();
  createDevicePluginDictionary();
}

/**
 * Saves a finished action by itself, with a target of its own, in place of leaving that to the
 * app.
 */
const showItself: AdvancedSettingDeclaration['JsFunction'] = {
  generateFunction: ({ notificationBody: value }, deviceId, save) =>
    save(deviceId, 'note', { type: 'Show', target: '/capability/Notes', params: { note: { value } } }),
};

// The same test runs for both ways in which a plug-in can bring an action into a rule: declared,
// or written by its own function.
test.each<[string, ActionDeclaration]>([
  ['shows notes', { Id: 'ShowNote' }],
  [
    'writes its part of the rule itself',
    { Id: 'ShowNote', AdvancedSettings: [{ Id: 'Note', JsFunction: showItself }] },
  ],
])('times come from the unit and notices to the phone beside a display that %s', async (_name, showNote) => {
  // Makes the rules of two wizards afresh at each call, so the second call sees the display. What
  // is kept is where triggers come from and where actions go; ids are left out of the comparison.
  const make = () => {
    const plan = heatingRoomConverter.toView();
    plan.selectedDevice = named(plan.devices, 'Kitchen');
    plan.timespans = heatingRoomConverter.getTimespans('Simple');
    return [
      heatingRoomScenarioBuilder.toScenario(plan),
      mouldProtectionConverter.toScenario(freshNoticeView()),
    ]
      .flatMap((scenario) => createInteractionDTO(scenario).rules)
      .map(({ triggers = [], actions = [] }) => [
        triggers.map(({ source, properties }) => [source, properties]),
        actions.map(({ target, params }) => [target, params]),
      ]);
  };
  const before = make();
  await hangUpDisplay(showNote);
  expect(make()).toEqual(before);

  // A stored notice is a further case: with the display there and another account, its actions
  // still have to be those that were stored.
  const stored = storedNamed('Fresh air for the bathroom');
  Credentials.setCredentials({ accountName: 'Ben.Berg', permissions: '' } as any);
  const { rules } = createInteractionDTO(mouldProtectionConverter.toScenario(readMould(stored)));
  expect(rules[1]!.actions).toEqual(stored.rules[1]!.actions);
});

test('a fan that was removed leaves its place to another one', async () => {
  const view = freshMouldView();
  const [fan] = mouldProtectionHelpers.getFans();
  view.action.fan = fan;
  const stored = await save(mouldProtectionConverter.toScenario(view));
  // Reads the stored rule anew at each call, and thus with the devices known at that time.
  const places = () =>
    readMould(stored)
      .getLocations()
      .map(({ locationId, devices }) => [locationId, devices[0]!.label]);
  expect(places()).toEqual([
    ['Fan', 'Fan'],
    ['Inside', 'Bathroom'],
    ['Outside', 'Weather station'],
  ]);
  await entityCache.devices.undefine(fan!.id);
  // The place of the fan is still listed, with an empty label, so another fan can be chosen for
  // it.
  expect(places()[0]).toEqual(['Fan', '']);
  expect(readMould(storedNamed('Fresh air for the bathroom')).getLocations()).toHaveLength(3);
});

test('a part that is missing leaves no rule that looks alive', () => {
  const view = mouldProtectionConverter.toViewModel();
  view.action.notification = mouldProtectionHelpers.getNotification();
  const { rules } = createInteractionDTO(mouldProtectionConverter.toScenario(view));
  // One rule is written all the same, but without actions, although a notification was chosen: the
  // devices that it would depend on are lacking.
  expect(rules.map(({ actions }) => actions)).toEqual([[]]);
  // The queries answer with all devices when no id is given.
  const untold = { ...storedNamed('Fresh air for the bathroom'), tags: {} };
  // If a missing id were passed on to a query, the first device of the home would appear as an
  // answer that nobody gave.
  expect(readMould(untold)).toMatchObject({ action: {}, selectedInsideDevice: undefined });
});

test('a heating circuit follows the warmest wish, and goes back to its plan', async () => {
  const view = ecoOverwriteConverter.toViewModel();
  expect(new Set(view.roomClimates.map(({ circuitId }) => circuitId))).toEqual(new Set([1]));
  // Takes the rooms off circuit 1, where all of them begin, so that the two below are the ones in
  // circuit 2.
  for (const room of view.getAssignedRoomClimates()) view.updateRoomClimateCircuit(room.id, 0);
  const [living, kitchen] = ['Living room', 'Kitchen'].map((name) => named(view.roomClimates, name).id);
  view.updateRoomClimateCircuit(living!, 2);
  view.updateRoomClimateCircuit(kitchen!, 2);
  const stored = await save(ecoOverwriteConverter.toScenario(view));
  const reopened = ecoOverwriteConverter.toViewModel(
    getStoreScenario(stored, { ignoreRules: true }),
    stored.rules,
  );
  // Compared by circuit, since that is what the rule has to remember: which rooms belong together.
  expect(reopened.getRoomClimatesGroupedByCircuit()).toEqual(view.getRoomClimatesGroupedByCircuit());

  // 20 is what the plan of the heating asks for. The wishes below are chosen to lie on both sides
  // of it.
  const heating = { clockSetpoint: 20, operationMode: 'Auto' };
  home.operate('Heating system', heating);
  home.operate('Kitchen', { pointTemperature: 18 });
  home.operate('Living room', { pointTemperature: 25 });
  // Of the wishes 18 and 25 the warmer one counts, and it is above the 20 of the plan. The value
  // is read from the second capability of the heating system.
  await eventually(async () => expect(await stateOf('Heating system', 'pointTemperature', 1)).toBe(25));
  await rest();
  home.operate('Living room', { pointTemperature: 17 });
  // Now the wishes are 18 and 17, both below the plan, so its 20 applies again.
  await eventually(async () => expect(await stateOf('Heating system', 'pointTemperature', 1)).toBe(20));
});

test('lamps go on and off in their span, and the rule opens with the same answers', async () => {
  const view = virtualResidentConverter.toViewModel();
  const lights = virtualResidentHelpers.getLightDevices();
  view.addLights(['Floor lamp', 'Uplighter'].map((name) => named(lights, name)));
  view.morningTimespanEnabled = false;
  // A span over the whole day lets the rule act at whatever hour the test runs; the morning is
  // switched off because it is not needed then.
  view.eveningTimespan = timespan(0, 24);
  view.datesEnabled = true;
  view.endDate = dayjs().add(1, 'day');
  view.updateSettings(10, timespan(7200, 14_400));
  const record = createInteractionDTO(virtualResidentConverter.toScenario(view));
  const reopened = virtualResidentConverter.toViewModel(getStoreScenario(record));
  // Makes two views comparable: the id and the edit mode differ between a new view and a reopened
  // one and are set alike, lamps are reduced to id and action, and dates to their day.
  const answers = ({ lights: lamps, startDate, endDate, ...others }: typeof view) => ({
    ...others,
    scenarioId: '',
    isInEditMode: true,
    lamps: lamps.map(({ id, action }) => [id, action]),
    days: [startDate, endDate].map((date) => date.format('YYYY-MM-DD')),
  });
  expect(answers(reopened)).toEqual(answers(view));

  // Changed after the comparison above, for the run in the home: one switching is enough to see
  // the lamp go on and off.
  view.maxSwitchCount = 1;
  await save(virtualResidentConverter.toScenario(view));
  home.operate('Floor lamp', { onState: false });
  // The stream is opened after the lamp was put out by hand, so that the switching by the rule is
  // what comes first in it.
  await anna.listen();
  home.time(0.00001);
  home.drift();
  const lamp = deviceNamed('Floor lamp').capabilities![0];
  const seen = () =>
    anna.events.filter(({ source }) => source === lamp).map(({ properties }) => properties.onState);
  // Just the first two changes count; what may follow after them does not matter.
  await eventually(async () => expect(seen().slice(0, 2)).toEqual([true, false]));
  anna.close();
});

test('a lamp stays in its rule after an update, and one that the app cannot switch is not left out', () => {
  const stored = storedNamed('Lived-in look');
  const lamp = deviceNamed('Reading lamp');
  const open = () => virtualResidentConverter.toViewModel(getStoreScenario(stored));
  change(lamp, { version: '1.9' });
  const { rules } = createInteractionDTO(virtualResidentConverter.toScenario(open()));
  // Each of the four rules still has its one action, so the new version has not pushed the lamp
  // out.
  expect(rules.map(({ actions }) => actions?.length)).toEqual([1, 1, 1, 1]);
  change(lamp, { type: 'Candle' });
  // The view is invalid instead of simply lacking the lamp, as saving it would otherwise take the
  // lamp out of the rule unnoticed.
  expect(open().isInvalid()).toBe(true);
});

// The table is built while the module loads, before the cache is filled and before readWindows is
// declared, so the views are made by functions that run inside the test. An empty name in the last
// column means that all devices are removed.
test.each<[string, () => TemplateViewModel, string]>([
  ['mold', () => readMould(storedNamed('Fresh air for the bathroom')), 'Bathroom'],
  ['heating', () => heatingRoomConverter.toView(storedNamed('Warm living room')), 'Living room'],
  ['windows', () => readWindows(storedNamed('Kitchen: open windows')), 'Kitchen window'],
  ['lamps', () => virtualResidentConverter.toViewModel(getStoreScenario(storedNamed('Lived-in look'))), ''],
  ['circuits', () => ecoOverwriteConverter.toViewModel(), ''],
])('a rule for %s lacks something once its devices are removed', async (_name, open, device) => {
  const view = open();
  // followAnsweredDevices tells whether the view had to change. With all devices there it answers
  // false, and after the removal true.
  expect([followAnsweredDevices(view), view.isInvalid()]).toEqual([false, false]);
  for (const { id } of device ? [deviceNamed(device)] : entityCache.devices.getAll())
    await entityCache.devices.undefine(id);
  expect([followAnsweredDevices(view), view.isInvalid()]).toEqual([true, true]);
});

test('the days of a vacation are those at home, wherever the phone is', () => {
  // A vacation that is over gets other days.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-01T12:00Z') });
  // Registered at once, so that the clock is real again even if an expectation fails. Only Date is
  // replaced; timers go on as usual.
  onTestFinished(() => void vi.useRealTimers());
  const unit = getShc()!;
  // A row has the zone, the first and last day, and the instants at which they begin and end.
  // Honolulu is 10 hours behind UTC, so December 25 begins at 10:00Z and January 7 ends on the 8th
  // just before 10:00Z. In Tongatapu, 13 hours ahead, the day begins at 11:00Z the day before.
  for (const [timeZone, firstDay, lastDay, first, last] of [
    ['Pacific/Honolulu', '2026-12-25', '2027-01-07', '2026-12-25T10:00:00.000Z', '2027-01-08T09:59:59.999Z'],
    ['Pacific/Tongatapu', '2026-12-25', '2027-01-07', '2026-12-24T11:00:00.000Z', '2027-01-07T10:59:59.999Z'],
    // In the nights of both clock changes.
    ['Europe/Berlin', '2027-03-28', '2027-10-31', '2027-03-27T23:00:00.000Z', '2027-10-31T22:59:59.999Z'],
    ['Europe/Berlin', '2026-10-25', '2027-03-28', '2026-10-24T22:00:00.000Z', '2027-03-28T21:59:59.999Z'],
  ] as const) {
    change(unit, { config: { ...unit.config, timeZone } });
    // This is the offset at the frozen date, which is 60 minutes for Berlin in December. Some of
    // the expected instants in Berlin need 120, so using this one offset for all days would be an
    // hour off.
    entityCache.utcOffset.set(dayjs().tz(timeZone).utcOffset());
    const view = virtualResidentConverter.toViewModel();
    view.addLights([named(virtualResidentHelpers.getLightDevices(), 'Floor lamp')]);
    view.datesEnabled = true;
    // Half an hour after midnight, and for the first day half an hour before it: a shift by the
    // zone of the phone would soon lead to a neighbouring day. Only the date may count.
    view.setDay('endDate', dayjs(`${lastDay}T00:30`));
    view.setDay('startDate', dayjs(`${firstDay}T23:30`));
    const record = createInteractionDTO(virtualResidentConverter.toScenario(view));
    // The two bounds are operands of the condition's left operand, hence the long path.
    const { leftOp, rightOp } = record.rules[0]!.constraints![0]!.params!.leftOp!.params!;
    expect([leftOp!.value, rightOp!.value]).toEqual([first, last]);
    const { startDate, endDate } = virtualResidentConverter.toViewModel(getStoreScenario(record));
    expect([startDate, endDate].map((date) => date.format('YYYY-MM-DD'))).toEqual([firstDay, lastDay]);
  }
});

test('a lamp that goes on late on the last evening still goes off', () => {
  const view = virtualResidentConverter.toViewModel();
  view.addLights([named(virtualResidentHelpers.getLightDevices(), 'Floor lamp')]);
  view.datesEnabled = true;
  // Gives for each rule the minutes from the start of the last day to its upper bound. The
  // difference is cut to whole minutes, so 23:59:59.999 counts as 1439.
  const lastMoments = () =>
    createInteractionDTO(virtualResidentConverter.toScenario(view)).rules.map(({ constraints }) =>
      dayjs(constraints![0]!.params!.leftOp!.params!.rightOp!.value).diff(
        startOfDayAtHome(view.endDate),
        'minute',
      ),
    );
  expect(lastMoments()).toEqual([1439, 1439]);
  view.eveningTimespan = timespan(18, 24);
  // With an evening until 24:00 one rule keeps its end at 1439, while the other goes on to 1470,
  // which is 1440 + 30, half an hour into the next day. A lamp switched on just before midnight
  // can still be put out.
  expect(lastMoments()).toEqual([1439, 1470]);
  // Another app may have stored its parts in another order.
  const record = createInteractionDTO(virtualResidentConverter.toScenario(view));
  // Now the rule that lasts into the next day comes first. If the last day were taken from its
  // bound, it would be one day too late.
  const reversed = getStoreScenario({ ...record, rules: record.rules.toReversed() });
  expect(virtualResidentConverter.toViewModel(reversed).endDate).toEqual(view.endDate);
});

/**
 * Goes through the registry, which finds the wizard from the rule itself; the cast is right as
 * long as the rule was made by the one for windows.
 */
const readWindows = (stored: InteractionDto) => getViewFromScenario(stored) as WindowReductionViewModel;

/**
 * The room is set first, because the lists copied below are those of the room. All its windows and
 * thermostats are then chosen.
 */
function freshWindowView(room: string) {
  const view = windowReductionConverter.toViewModel();
  const { id, label } = named(windowReductionHelpers.getLocations(), room);
  view.setLocation(id, label);
  view.selectedTriggersDevices = view.allTriggersDevices;
  view.selectedActionsDevices = view.allActionsDevices;
  return view;
}

/** It sets the same room when the same door opens. */
const removeDoorRule = () => anna.send('DELETE', `interaction/${storedNamed('Terrace door open').id}`);

test('the heating goes down while the door is open, and back', async () => {
  await removeDoorRule();
  const view = freshWindowView('Living room');
  const stored = await save(windowReductionConverter.toScenario(view));
  // One rule lowers the temperature and one brings it back. The classic unit further down manages
  // with a single one.
  expect(stored.rules).toHaveLength(2);
  expect(readWindows(stored)).toMatchObject({
    location: view.location,
    allTriggersDevices: view.allTriggersDevices,
    selectedTriggersDevices: view.selectedTriggersDevices,
    selectedActionsDevices: view.selectedActionsDevices,
    metadata: { ...view.metadata, showActive: true },
    scenarioId: stored.id,
    isInEditMode: true,
  });

  // An unusual value set beforehand: if 20.5 returns at the end, it was remembered and not taken
  // from a default.
  home.operate('Living room', { pointTemperature: 20.5 });
  home.operate('Terrace door', { isOpen: true });
  await eventually(async () => expect(await stateOf('Living room', 'pointTemperature')).toBe(6));
  // The closing would otherwise fall into the rest after the first run and have no effect.
  await rest();
  home.operate('Terrace door', { isOpen: false });
  await eventually(async () => expect(await stateOf('Living room', 'pointTemperature')).toBe(20.5));
});

test('a classic unit turns the thermostats down, and ends that by itself', async () => {
  // beforeEach has prepared the other unit, so sign-in, unit and data are all done again for this
  // one.
  home.reset('classic30');
  anna = await new TestClient(home.origin).signIn('anna.berg');
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  await loadHome(anna);
  home.time(0);
  await removeDoorRule();
  const view = freshWindowView('Living room');
  // Here the single thermostats are offered for the lowering, and below the state is read from one
  // of them.
  expect(view.selectedActionsDevices.map(({ label }) => label)).toContain('Living room thermostat');
  const stored = await save(windowReductionConverter.toScenario(view));
  expect(stored.rules).toHaveLength(1);

  home.operate('Living room thermostat', { pointTemperature: 22 });
  home.operate('Terrace door', { isOpen: true });
  await eventually(async () => expect(await stateOf('Living room thermostat', 'pointTemperature')).toBe(6));
  home.operate('Terrace door', { isOpen: false });
  // No second rule brings the 22 back; it returns when the lowering by the first one ends.
  await eventually(async () => expect(await stateOf('Living room thermostat', 'pointTemperature')).toBe(22));
});

test('a sensor that has moved stays in the rule', async () => {
  const view = freshWindowView('Kitchen');
  const stored = await save(windowReductionConverter.toScenario(view));
  const sensor = deviceNamed('Kitchen window');
  // The sensor is now in the room of the bedroom window, while the stored rule stays as it was.
  change(sensor, { location: deviceNamed('Bedroom window').location });
  const { location, selectedTriggersDevices } = readWindows(stored);
  // Were the room derived from the sensor, the view would show the bedroom; were the sensors
  // looked up by room, the list would be empty.
  expect([location.name, selectedTriggersDevices.map(({ label }) => label)]).toEqual([
    'Kitchen',
    ['Kitchen window'],
  ]);
});

test('a notice of drier air keeps its state while the plug-in of states is missing', () => {
  const read = () => readMould(storedNamed('Fresh air for the bathroom'));
  // The second reading takes place while the plug-in is gone, and readWithout puts it back
  // afterwards. The view must be invalid then, so that nobody saves the rule without its state.
  expect([read(), readWithout('States', read)].map((view) => view.isInvalid())).toEqual([false, true]);
});

test('a notice of drier air whose state was removed is broken, and the next save mends it', () => {
  const view = readMould(storedNamed('Fresh air for the bathroom'));
  expect(view.isBroken()).toBe(false);
  // The id is looked up while the device is still there; afterwards the name would lead nowhere.
  void entityCache.devices.undefine(deviceNamed('Drier air outside').id);
  followAnsweredDevices(view);
  // Broken but not invalid: the rule does not work as it is, yet the wizard has all the answers
  // that it needs to write it again.
  expect([view.isBroken(), view.isInvalid()]).toEqual([true, false]);
});

test('a rule for windows cannot be saved while the plug-in of one of them is missing', async () => {
  const view = freshWindowView('Living room');
  const door = deviceNamed('Front door');
  // The front door is not among the devices that the room offers, so it is added by hand. It is
  // the one whose plug-in is taken away below.
  view.selectedTriggersDevices = [...view.selectedTriggersDevices, ...createScenarioDeviceModel([door])];
  const stored = await save(windowReductionConverter.toScenario(view));
  expect(readWindows(stored).isInvalid()).toBe(false);

  const lacking = readWithout('BluetoothDoors', () => readWindows(stored));
  // The view was made while the plug-in was missing and keeps that, even though it is installed
  // again by now.
  expect(lacking.isInvalid()).toBe(true);
  // Nobody waits for the plug-in of a device that is gone.
  await entityCache.devices.undefine(door.id);
  // With the door removed the view changes, and the windows that are left are enough for a valid
  // rule.
  expect([followAnsweredDevices(lacking), lacking.isInvalid()]).toEqual([true, false]);
});

test('no wizard saves a rule of which the phone does not know a device yet', async () => {
  // Opens the rule anew from the cache at each call, so the answer depends on the devices known
  // just then.
  const isInvalid = ({ id }: InteractionDto) =>
    getViewFromScenario(entityCache.scenarios.get(id))!.isInvalid();
  const windows = freshWindowView('Living room');
  windows.selectedTriggersDevices.push(...createScenarioDeviceModel([deviceNamed('Front door')]));
  const made = [
    windowReductionConverter.toScenario(windows),
    ecoOverwriteConverter.toScenario(ecoOverwriteConverter.toViewModel()),
  ].map(createInteractionDTO);
  const stored = [...made, storedNamed('Lived-in look')];
  // The new rules are put into the cache directly, because isInvalid looks for them there by id.
  for (const rule of stored) entityCache.scenarios.define(rule.id, rule);
  expect(stored.map(isInvalid)).toEqual([false, false, false]);

  // One device for each rule: the door for the windows, the kitchen for the heating circuits, the
  // lamp for the lived-in look.
  for (const name of ['Front door', 'Kitchen', 'Floor lamp'])
    await entityCache.devices.undefine(deviceNamed(name).id);
  // Gone for good, unless the list is an old one.
  expect(stored.map(isInvalid)).toEqual([false, false, false]);
  // Says that the list of devices could not be read anew. A missing device may then still exist,
  // and saving would drop it from the rule for good.
  noteUnread('devices', true);
  // The note is kept outside the test and is not undone by loading the home, so it is taken back
  // here even after a failure.
  onTestFinished(() => noteUnread('devices', false));
  expect(stored.map(isInvalid)).toEqual([true, true, true]);
});

/**
 * Makes plain rows of a plan: the id, the temperature in between, and a text for each warm time.
 * From 6 to 8 o'clock at 21 degrees becomes "6 8 21".
 */
const planOf = (timespans: HeatingTimespan[]) =>
  timespans.map(({ id, baseTemperature, options }) => [
    id,
    valueOf(baseTemperature),
    ...options.map(({ timespan: times, temperature }) =>
      [valueOf(times, 'min'), valueOf(times, 'max'), valueOf(temperature)].join(' '),
    ),
  ]);

test.each(['quorel', 'classic21'])('heating plans of the unit "%s" open as they were saved', async (unit) => {
  // The other unit has already been prepared by beforeEach, so only this one needs a new start.
  if (unit === 'classic21') {
    home.reset(unit);
    anna = await new TestClient(home.origin).signIn('anna.berg');
    setCurrentShc('2.1', SHC_TYPE.CLASSIC);
    await loadHome(anna);
  }
  // The finer the week is divided, the more rules are written. The counts are the same for both
  // units.
  for (const [complexity, rules] of [
    ['Simple', 4],
    ['Medium', 10],
    ['Advanced', 35],
  ] as const) {
    const view = heatingRoomConverter.toView();
    view.selectedDevice = named(view.devices, 'Kitchen');
    view.timespans = heatingRoomConverter.getTimespans(complexity);
    const stored = await save(heatingRoomScenarioBuilder.toScenario(view));
    expect(stored.rules).toHaveLength(rules);
    // Another app may have stored its parts in another order.
    const reopened = heatingRoomConverter.toView({ ...stored, rules: stored.rules.toReversed() });
    // Compared through planOf, so that the plan counts and not the ids of single times.
    expect(planOf(reopened.timespans)).toEqual(planOf(view.timespans));
    expect(reopened.selectedDevice).toEqual(view.selectedDevice);
    expect(reopened.isInvalid()).toBe(false);
  }
});

test("the family's own wizard rules open with all that they say", () => {
  const living = heatingRoomConverter.toView(storedNamed('Warm living room'));
  // Hours are decimal, so 16.5 is half past four. The 18 applies outside the warm times.
  expect(planOf(living.timespans)).toEqual([
    ['MondayToFriday', 18, '6 8 21', '16.5 22 21.5'],
    ['OnWeekends', 18, '8.5 23 21.5'],
  ]);
  expect(living.isInvalid()).toBe(false);
  const { rules, ...bedroom } = storedNamed('Warm bedroom');
  // Leaves out the change to 18 at midnight and the one at 22:30. The 19.5 that begins at 21:00
  // then lasts until midnight and on to 6:30, where 20 follows, and it is shown as two times
  // because the plan is cut at midnight.
  const warmAtNight = { ...bedroom, rules: rules.slice(1, -1) };
  expect(planOf(heatingRoomConverter.toView(warmAtNight).timespans)).toEqual([
    ['Everyday', 18, '0 6.5 19.5', '6.5 7.5 20', '21 24 19.5'],
  ]);
  // So earlier versions stored a time from 24:00 to 24:00, which warms nothing.
  const atMidnight = { ...rules.at(-2)!, triggers: rules[0]!.triggers };
  // Adds a second change at midnight, to the 19.5 of the evening, beside the one to 18 that is
  // already there. It is shown as a time from 0 to 0, and the rest of the plan stays as it was.
  const withEmptyTime = { ...bedroom, rules: [...rules, atMidnight] };
  expect(planOf(heatingRoomConverter.toView(withEmptyTime).timespans)).toEqual([
    ['Everyday', 18, '0 0 19.5', '6.5 7.5 20', '21 22.5 19.5'],
  ]);
  expect(readWindows(storedNamed('Kitchen: open windows')).isInvalid()).toBe(false);
});

test('a plan that lost its room, or holds a rule that the app cannot read, is not written over', async () => {
  const stored = storedNamed('Warm bedroom');
  const [first, ...others] = stored.rules;
  // The rule without a trigger is put last and cannot be placed at any hour.
  const odd = heatingRoomConverter.toView({ ...stored, rules: [...others, { ...first!, triggers: [] }] });
  expect(planOf(odd.timespans)).toEqual([['Everyday', 18, '6.5 7.5 20', '21 22.5 19.5']]);
  // The plan looks complete, but saving it would lose the rule that could not be placed. Hence the
  // view is invalid.
  expect(odd.isInvalid()).toBe(true);

  await entityCache.devices.undefine(deviceNamed('Bedroom').id);
  const homeless = heatingRoomConverter.toView(stored);
  expect(homeless.isInvalid()).toBe(true);
  // The times were read even without the room, so choosing another one is all it takes.
  homeless.setSelectedLocations({ device: homeless.devices[0]! });
  expect(homeless.isInvalid()).toBe(false);
});

test('a plan for another room is called after it, unless the user has named it', () => {
  const stored = heatingRoomConverter.toView(storedNamed('Warm bedroom'));
  const fresh = heatingRoomConverter.toView();
  const [kitchen, bathroom] = ['Kitchen', 'Bathroom'].map((name) => named(fresh.devices, name));
  for (const view of [stored, fresh]) view.setSelectedLocations({ device: kitchen! });
  // Both views got the same room. The stored one keeps its name because it is not one that the
  // wizard would give, while the new one is named by the wizard.
  expect([stored.metadata.name, fresh.metadata.name]).toEqual(['Warm bedroom', 'Heating plan Kitchen']);
  fresh.metadata.description = 'For the bath';
  // The user has written a description but no name, so the name still follows the room and the
  // description stays.
  fresh.setSelectedLocations({ device: bathroom! });
  expect(fresh.metadata).toMatchObject({ name: 'Heating plan Bathroom', description: 'For the bath' });
});

test('times stay when another division of the week was looked at', () => {
  const view = heatingRoomConverter.toView();
  // The function passed along makes the initial times for a division; the test shows that they do
  // not replace times that were already edited.
  const divide = (complexity: Complexity) =>
    view.divideWeek(complexity, () => heatingRoomConverter.getTimespans(complexity));
  divide('Advanced');
  view.addNewOptionToTimespan('Monday');
  // Kept as plain values, so that later changes to the view cannot alter what is compared.
  const times = planOf(view.timespans);
  divide('Simple');
  expect(planOf(view.timespans)).toHaveLength(1);
  divide('Advanced');
  // The time added to Monday is there again. With times made anew it would be missing.
  expect(planOf(view.timespans)).toEqual(times);
});

const { getTimespanOptionValue } = HeatingRoomViewModel;
// A time is given as from, to and temperature, and outside the times it is 20 degrees. Times that
// touch, here from 6 to 8 and 8 to 10, give one change at 08:00 from 21 straight to 22, whatever
// order they come in. A time until 24 needs no change at its end, one from 0 replaces the first
// value, and one that begins and ends at the same hour gives nothing.
test.each<[string, string, [number, number, number][], string]>([
  [
    'that touch',
    'MondayToFriday',
    [
      [8, 10, 22],
      [6, 8, 21],
    ],
    '00:00 20, 06:00 21, 08:00 22, 10:00 20',
  ],
  ['until midnight', 'Everyday', [[22, 24, 21]], '00:00 20, 22:00 21'],
  ['from midnight on', 'Monday', [[0, 6, 21]], '00:00 21, 06:00 20'],
  [
    'that last no time',
    'Everyday',
    [
      [8, 8, 21],
      [24, 24, 22],
    ],
    '00:00 20',
  ],
  ['none', 'Everyday', [], '00:00 20'],
])('the temperature changes with warm times %s', (_name, id, times, expected) => {
  // The temperature comes first here, unlike in the rows of the table.
  const options = times.map(([from, to, warm]) => getTimespanOptionValue(warm, from, to));
  const day = { id, description: '', complexity: 'Medium' as const, baseTemperature: [], options };
  // The 20 is passed as the temperature in between, while the list for it in the day is empty.
  const points = heatingRoomScenarioBuilder.getHoursAndTemperatures(day, 20);
  expect(points.map(({ hour, temperature }) => `${hour.slice(0, 5)} ${temperature}`).join(', ')).toBe(
    expected,
  );
});

test('warm times must not overlap, nor be as cool as the time in between', () => {
  const view = heatingRoomConverter.toView();
  view.timespans = heatingRoomConverter.getTimespans('Simple');
  const [day] = view.timespans;
  // From 8 to 10 at 22 fits in with the times that the plan begins with, so the view is still
  // valid.
  view.addNewOptionToTimespan(day!.id, getTimespanOptionValue(22, 8, 10));
  expect(view.isInvalid()).toBe(false);
  // From 9 to 11 it shares an hour with the time before. It is kept in a variable because its id
  // is needed to delete it again.
  const late = getTimespanOptionValue(22, 9, 11);
  view.addNewOptionToTimespan(day!.id, late);
  expect([view.haveOverlappingTimespans(), view.haveOverlappingTemperatures()]).toEqual([true, false]);
  view.deleteOptionFromTimespan(day!.id, late.id);
  // From 12 to 13 is free, but 20 is no warmer than the time in between. The two checks answer
  // separately, so each time just one of them is true.
  view.addNewOptionToTimespan(day!.id, getTimespanOptionValue(20, 12, 13));
  expect([view.haveOverlappingTimespans(), view.haveOverlappingTemperatures()]).toEqual([false, true]);
});
