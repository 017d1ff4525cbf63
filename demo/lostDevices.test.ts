/*
 * Runs the app's own rule code against a demo home and checks what becomes of rules when devices
 * disappear, and of a room whose heating a rule has turned down. The transport functions are
 * mocked, but their mocks pass requests on to the home through a signed-in test client, so tests
 * can count calls, refuse single ones and still read the real outcome. The phone's knowledge lives
 * in entityCache and the home's behind the client; helpers have to keep both in step, except where
 * a test wants them to differ.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { errorCodes } from '../src/config/errorCodes.ts';
import { generalStatic } from '../src/config/generalStatic.ts';
import { setCurrentShc } from '../src/data/domain/currentShc.ts';
import { deleteScenarioFromServer } from '../src/data/domain/scenarioQueries.ts';
import { switchScenario } from '../src/data/domain/scenarioSwitching.ts';
import { getCapabilityStates } from '../src/data/homeStores/capabilityState.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { registerStore } from '../src/data/stores/storeRegistry.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import * as homeOperations from '../src/data/transport/homeOperations.ts';
import { delay } from '../src/data/transport/promiseUtils.ts';
import { mendRules } from '../src/load/ruleMending.ts';
import { log } from '../src/log/log.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import type { Scenario } from '../src/rules/model/scenario.ts';
import { createScenarioDeviceModel } from '../src/rules/model/scenarioModelBuilders.ts';
import { saveScenario } from '../src/rules/scenarioService.ts';
import { createInteractionDTO } from '../src/rules/stored/scenarioWriter.ts';
import { ecoOverwriteConverter } from '../src/templates/ecoOverwrite/ecoOverwriteConverter.ts';
import { virtualResidentConverter } from '../src/templates/virtualResident/virtualResidentConverter.ts';
import { virtualResidentHelpers } from '../src/templates/virtualResident/virtualResidentHelpers.ts';
import { windowReductionConverter } from '../src/templates/windowReduction/windowReductionConverter.ts';
import { windowReductionHelpers } from '../src/templates/windowReduction/windowReductionHelpers.ts';
import { getIdFromLinkPath } from '../src/text/linkHelpers.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { loadHome } from './testApp.ts';
import { TestClient } from './testClient.ts';

vi.mock('../src/data/storage/localDatabase.ts');
vi.mock('../src/data/transport/homeOperations.ts');
vi.mock('../src/data/domain/eventWaiters.ts');
// With spy: true the real functions go on working and are merely watched, so delay really waits
// unless a test replaces a single call.
vi.mock('../src/data/transport/promiseUtils.ts', { spy: true });

registerStore('restart', { state: { checking: false } } as never);

let home: DemoHome;
let anna: TestClient;
/**
 * Replaces the cached relationships with a single one that holds this permission.
 */
const haveRights = (permission: string) =>
  entityCache.relationships.set([{ config: { permission } }] as never);

beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
afterAll(() => home.stop());

/** The app's requests reach the demo home. */
async function ask(method: string, path: string, body?: unknown): Promise<any> {
  const answer = await anna.send(method, path, body);
  // A refusal is thrown as its bare body, so callers get an object to look into and not an Error.
  if (answer.status >= 400) throw answer.body;
  return answer.body;
}
const { deleteScenario, fetchCapability, getScenarioById, postTriggerRule, putScenario } =
  vi.mocked(homeOperations);

beforeEach(async () => {
  // Clearing forgets the calls of the test before. The counts below, such as
  // toHaveBeenCalledTimes(1), rely on that.
  vi.clearAllMocks();
  fetchCapability.mockImplementation((id) => ask('GET', `capability/${id}`));
  getScenarioById.mockImplementation((id) => ask('GET', `interaction/${id}`));
  putScenario.mockImplementation((rule) => ask('PUT', `interaction/${rule.id}`, rule));
  deleteScenario.mockImplementation((id) => ask('DELETE', `interaction/${id}`));
  postTriggerRule.mockImplementation((action) => ask('POST', 'action', action));
  setCurrentShc('1.2', generalStatic.SHC_TYPE.QUOREL);
  // The order matters: the home is reset before the client signs in to it, loading needs that
  // client, and the rights are set last so that nothing loaded replaces them.
  home.reset();
  anna = await new TestClient(home.origin).signIn('anna.berg');
  await loadHome(anna);
  home.time(0);
  void haveRights('All');
});

const deviceNamed = (name: string) => entityCache.devices.first(({ config }) => config.name === name)!;
const eventually = (check: () => Promise<void>) => vi.waitFor(check, { timeout: 10_000, interval: 10 });
/**
 * The default parameter looks the device up at each call, in the cache as it is then. Its first
 * capability holds the set temperature, and slice(1) takes the leading slash off the link.
 */
const warmthIs = (wanted: number, [capability] = deviceNamed('Living room').capabilities!) =>
  eventually(async () =>
    expect((await anna.get(`${capability!.slice(1)}/state`)).pointTemperature.value).toBe(wanted),
  );

async function store(record: InteractionDto): Promise<InteractionDto> {
  // The home gets the rule first; if it refuses, ask throws and the cache is left alone.
  await ask('POST', 'interaction', record);
  entityCache.scenarios.define(record.id, record);
  return record;
}

/** Turns the heating of the living room down. */
function answerWindows(...windows: string[]): Scenario {
  // Goes the way of the form: an empty view model, the answers filled in, then the converter.
  // Rules made here thus have the shape that the app itself would save.
  const view = windowReductionConverter.toViewModel();
  const room = windowReductionHelpers.getLocations().find(({ label }) => label === 'Living room')!;
  view.setLocation(room.id, room.label);
  view.selectedTriggersDevices = createScenarioDeviceModel(windows.map(deviceNamed));
  view.selectedActionsDevices = view.allActionsDevices;
  return windowReductionConverter.toScenario(view);
}
const makeWindowRule = (...windows: string[]) => createInteractionDTO(answerWindows(...windows));

/** One of two windows is open. */
async function makeColdRoom(): Promise<InteractionDto> {
  // The rule has to be stored before the window opens, or nothing would react to it. 20.5 is set
  // beforehand as the temperature to come back to, and 6 is what the rule turns it down to. The
  // states are loaded at the end, so that the phone also knows of the open window.
  const rule = await store(makeWindowRule("Mia's window", 'Front door'));
  home.operate('Living room', { pointTemperature: 20.5 });
  home.operate('Front door', { isOpen: true });
  await warmthIs(6);
  entityCache.deviceStates.set(getCapabilityStates(await anna.get('capability/states')));
  return rule;
}

/** Saves the answers without that window. */
const takeOut = (window: string) => (id: string) => {
  const left = ["Mia's window", 'Front door'].filter((name) => name !== window);
  // Giving the new answers the old id makes this a change to the stored rule and not a second one.
  return saveScenario(Object.assign(answerWindows(...left), { id }));
};

function makeCircuitRule(rooms: Record<string, number>): InteractionDto {
  const view = ecoOverwriteConverter.toViewModel();
  // Rooms that are not named get circuit 0. With { Kitchen: 1, Bathroom: 2 } the living room has
  // 0.
  for (const room of view.roomClimates) room.circuitId = rooms[room.label] ?? 0;
  return createInteractionDTO(ecoOverwriteConverter.toScenario(view));
}

function makeLampRule(...lamps: string[]): InteractionDto {
  const view = virtualResidentConverter.toViewModel();
  // Labels that match no lamp are passed over silently, so a misspelt name gives a rule with fewer
  // lamps.
  view.addLights(virtualResidentHelpers.getLightDevices().filter(({ label }) => lamps.includes(label)));
  return createInteractionDTO(virtualResidentConverter.toScenario(view));
}

/** The phone learns of it as it does by an event, or by a load. Gives the links of what is gone. */
async function remove(...names: string[]): Promise<string[]> {
  // All devices are looked up before the first one goes, since deviceNamed can't find them in the
  // cache afterwards.
  const devices = names.map(deviceNamed);
  for (const { id } of devices) {
    await ask('DELETE', `device/${id}`);
    await entityCache.devices.undefine(id);
  }
  // The states are replaced as a whole, so those of the removed devices go from the cache too.
  entityCache.deviceStates.set(getCapabilityStates(await anna.get('capability/states')));
  return devices.flatMap(({ capabilities = [] }) => capabilities.map(getIdFromLinkPath));
}

/** Without the ids that each save makes anew. */
const contentOf = ({ rules }: InteractionDto): unknown =>
  JSON.parse(
    JSON.stringify(rules, (key, value) => (/^(id|tags|masterTriggerId)$/.test(key) ? undefined : value)),
  );

// Each row gives the rule to store, the rule that should be left, and the name of the lost device.
// The rules are functions because the home is loaded only when the test runs.
test.each<[string, () => InteractionDto, () => InteractionDto, string]>([
  [
    'windows',
    () => makeWindowRule("Mia's window", 'Front door'),
    () => makeWindowRule("Mia's window"),
    'Front door',
  ],
  [
    'rooms of a heating circuit',
    () => makeCircuitRule({ Kitchen: 1, Bathroom: 1, 'Living room': 1 }),
    () => makeCircuitRule({ Kitchen: 1, 'Living room': 1 }),
    'Bathroom',
  ],
  [
    'heating circuits',
    () => makeCircuitRule({ Kitchen: 1, Bathroom: 2 }),
    () => makeCircuitRule({ Kitchen: 1 }),
    'Bathroom',
  ],
  ['lamps', () => makeLampRule('Floor lamp', 'Uplighter'), () => makeLampRule('Uplighter'), 'Floor lamp'],
])('a rule for several %s goes on without one of them', async (_what, make, makeWithout, lost) => {
  // Made while the device still exists, so the expected rule comes from the same complete home as
  // the stored one.
  const expected = contentOf(makeWithout());
  const { id } = await store(make());
  await remove(lost);
  await mendRules();
  expect(contentOf(await anna.get(`interaction/${id}`))).toEqual(expected);
  // Other phones come to the same, and have nothing to do.
  const saves = putScenario.mock.calls.length;
  // Mending again must find nothing to change, or phones would keep saving over each other.
  await mendRules();
  expect(putScenario).toHaveBeenCalledTimes(saves);
});

test('a rule stays as it is where nothing would be left, or only the phone misses the device', async () => {
  const stored = await store(makeWindowRule('Front door'));
  // Missing from the cache alone: the home still has this lamp, so no rule may lose it.
  await entityCache.devices.undefine(deviceNamed('Uplighter').id);
  // This was the one window of the rule, so taking it out would leave a rule without a trigger.
  await remove('Front door');
  await mendRules();
  expect(putScenario).not.toHaveBeenCalled();
  // Another rule may heat the room now, and somebody have turned it down.
  expect(postTriggerRule).not.toHaveBeenCalled();
  expect(contentOf(await anna.get(`interaction/${stored.id}`))).toEqual(contentOf(stored));
});

test("a condition of a user's own rule goes on without one of its devices, but not without all", async () => {
  const { rules, ...made } = makeWindowRule("Mia's window", 'Front door');
  // Picks the part that has a condition for each of the two windows.
  const rule = rules.find(({ constraints }) => constraints?.length === 2)!;
  // The shared group tag binds both constraints into one condition, which may shrink but not
  // vanish.
  const tags = { [generalStatic.GROUP_ID_TAG]: 'all closed' };
  const constraints = rule.constraints!.map((constraint) => ({ ...constraint, tags }));
  // Empty tags remove the mark of the template, so the rule counts as the user's own.
  const { id } = await store({ ...made, tags: {}, rules: [{ ...rule, constraints }] });
  // Read before any removal, because the link is still needed when the window itself is gone.
  const [left] = deviceNamed("Mia's window").capabilities!;
  for (const lost of ['Front door', "Mia's window"]) {
    await remove(lost);
    await mendRules();
    const [mended] = (await anna.get(`interaction/${id}`)).rules;
    // Both rounds expect the same. The first loss shrinks the condition to Mia's window; the
    // second would empty it, so the constraint stays although its device is gone.
    expect(JSON.stringify(mended.constraints)).toContain(left);
    expect(mended).toMatchObject({ triggers: rule.triggers, constraints: { length: 1 } });
  }
});

test('a guest who may not configure leaves the rules to others', async () => {
  await store(makeWindowRule("Mia's window", 'Front door'));
  await remove('Front door');
  // The rights change after the setting up, which itself needs a user who may store rules and
  // delete devices.
  void haveRights('Device');
  await mendRules();
  // Mending stops before it even asks the home whether a capability still exists.
  expect(fetchCapability).not.toHaveBeenCalled();
});

test('a save that is refused is made up for later', async () => {
  const { id } = await store(makeWindowRule("Mia's window", 'Front door'));
  await remove('Front door');
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // Just the next save is refused; after that the mock passes requests to the home again.
  putScenario.mockRejectedValueOnce({ errorcode: errorCodes.configurationLocked });
  await mendRules();
  expect(postTriggerRule).not.toHaveBeenCalled();
  await mendRules();
  // The second run has saved the rule, and of its two triggers one is left.
  expect((await anna.get(`interaction/${id}`)).rules[0].triggers).toHaveLength(1);
});

// The number is the temperature wanted in the end: 20.5 where the reduction has to be ended, 6
// where the front door is still open and still belongs to the rule.
test.each<[string, (id: string) => Promise<unknown>, number]>([
  ['its open window has lost the sensor', () => remove('Front door').then(mendRules), 20.5],
  ['all its windows have', () => remove('Front door', "Mia's window").then(mendRules), 20.5],
  ['a closed one has', () => remove("Mia's window").then(mendRules), 6],
  ['it is switched off', (id) => switchScenario(id, false), 20.5],
  ['it is deleted', deleteScenarioFromServer, 20.5],
  ['its open window is taken out', takeOut('Front door'), 20.5],
  ['a closed one is', takeOut("Mia's window"), 6],
])('a rule has turned the heating down, and %s', async (_what, act, wanted) => {
  const { id } = await makeColdRoom();
  await act(id);
  // At 6 no order may be sent; otherwise it is exactly one, also when both windows are lost
  // together.
  expect(postTriggerRule).toHaveBeenCalledTimes(wanted === 6 ? 0 : 1);
  await warmthIs(wanted);
});

test.each<[string, (id: string) => Promise<unknown>]>([
  ['switched off', (id) => switchScenario(id, false)],
  ['deleted', deleteScenarioFromServer],
  ['saved without its open window', takeOut('Front door')],
])('a rule is not %s before the home has brought the temperature back', async (_what, act) => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const { id } = await makeColdRoom();
  const before = await anna.get(`interaction/${id}`);
  // Makes the next orders fail as if the connection broke. The first two waits are replaced by a
  // resolved promise, so the retries follow at once.
  const loseOrders = (count: number) => {
    for (let order = 0; order < count; order++) {
      postTriggerRule.mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
      if (order < 2) vi.mocked(delay).mockReturnValueOnce({ promise: Promise.resolve() });
    }
  };
  // Three lost orders use up the attempts, and the rule has to be unchanged. With two lost, the
  // third attempt gets through and the change is made.
  loseOrders(3);
  // The failure itself doesn't matter here; what counts is the rule as the home has it.
  await act(id).catch(() => {});
  expect(await anna.get(`interaction/${id}`)).toEqual(before);
  loseOrders(2);
  await act(id);
  expect(await anna.get(`interaction/${id}`)).not.toEqual(before);
  await warmthIs(20.5);
});

test('a sign-out ends the deletion of a rule that still waits: the next user has not asked for it', async () => {
  const { id } = await makeColdRoom();
  // The user is signed out in the middle of the order, between the request to delete and the
  // deletion itself.
  postTriggerRule.mockImplementationOnce(async () => Credentials.setCredentials() as never);
  await expect(deleteScenarioFromServer(id)).rejects.toThrow('not signed in');
  expect(deleteScenario).not.toHaveBeenCalled();
});

test('the temperature comes back also when another phone has just saved the rule', async () => {
  const { id, ...rule } = await makeColdRoom();
  // Not every app stores them in the same order.
  const rules = rule.rules.map((part) => ({ ...part, id: `${part.id}-anew` })).toReversed();
  // Sent by the client directly, past the mocks and the cache: the phone still holds the rule with
  // its old part ids and order when it switches it off.
  await anna.send('PUT', `interaction/${id}`, { ...rule, id, rules });
  await switchScenario(id, false);
  await warmthIs(20.5);
});

test('a home that refuses to bring the temperature back does not keep the rule for good', async () => {
  const { id } = await makeColdRoom();
  // Unlike a broken connection, this answer would be the same at each attempt, so the deletion
  // goes ahead without the temperature.
  postTriggerRule.mockRejectedValueOnce({ errorcode: errorCodes.invalidParameter });
  await deleteScenarioFromServer(id);
  expect(deleteScenario).toHaveBeenCalledOnce();
});

test('a rule that was off ends nothing when it is deleted', async () => {
  // The validity ends at the moment it begins, long ago, which is how a rule that is switched off
  // looks.
  const off = { validFrom: '2000-01-01T00:00:00Z', validTo: '2000-01-01T00:00:00Z' };
  const { id } = await store({ ...makeWindowRule('Front door'), ...off });
  await deleteScenarioFromServer(id);
  expect(postTriggerRule).not.toHaveBeenCalled();
});
