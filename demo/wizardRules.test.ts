import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { generalStatic } from '../src/config/generalStatic.ts';
import { setCurrentShc } from '../src/data/domain/currentShc.ts';
import { dayjs } from '../src/data/domain/time.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import type { Message } from '../src/records/records.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import type { Scenario } from '../src/rules/scenario.ts';
import { getStoreScenario } from '../src/rules/scenarioService.ts';
import { createInteractionDTO } from '../src/rules/scenarioWriter.ts';
import { ecoOverwriteConverter } from '../src/templates/ecoOverwrite/ecoOverwriteConverter.ts';
import { mouldProtectionConverter } from '../src/templates/mouldProtection/mouldProtectionConverter.ts';
import { mouldProtectionHelpers } from '../src/templates/mouldProtection/mouldProtectionHelpers.ts';
import { virtualResidentConverter } from '../src/templates/virtualResident/virtualResidentConverter.ts';
import { virtualResidentHelpers } from '../src/templates/virtualResident/virtualResidentHelpers.ts';
import { timespan } from '../src/templates/virtualResident/virtualResidentViewModel.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { loadHome } from './testApp.ts';
import { TestClient } from './testClient.ts';

vi.mock('../src/data/storage/localDatabase.ts');

const { mouldConverterDeviceKeys, SHC_TYPE } = generalStatic;

let home: DemoHome;
let anna: TestClient;

beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
beforeEach(async () => {
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  Credentials.setCredentials({ accountName: 'Anna.Berg', permissions: '' } as any);
  home.reset();
  anna = await new TestClient(home.origin).signIn('anna.berg');
  await loadHome(anna);
  home.time(0);
});
afterAll(() => home.stop());

const eventually = (check: () => Promise<void>) => vi.waitFor(check, { timeout: 3000, interval: 10 });
/** A rule rests for a moment after each run. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 130));
const deviceNamed = (name: string) => entityCache.devices.first(({ config }) => config.name === name)!;
const named = <D extends { label: string }>(devices: D[], name: string): D =>
  devices.find(({ label }) => label === name)!;
const stateOf = async (device: string, state: string, capability = 0) =>
  (await anna.get(`${deviceNamed(device).capabilities![capability]!.slice(1)}/state`))[state].value;

/** Stores it, and opens it again as another phone would. */
async function save(scenario: Scenario): Promise<InteractionDto> {
  const record = createInteractionDTO(scenario);
  await anna.send('POST', 'interaction', record);
  return anna.get(`interaction/${record.id}`);
}

const storedNamed = (name: string) => entityCache.scenarios.first((scenario) => scenario.name === name)!;
const readMould = (stored: InteractionDto) =>
  mouldProtectionConverter.toViewModel(
    getStoreScenario(stored, { ignoreRules: true, tags: Object.values(mouldConverterDeviceKeys) }),
  );

function freshMouldView() {
  const view = mouldProtectionConverter.toViewModel();
  view.selectedInsideDevice = named(mouldProtectionHelpers.getInsideDevices(), 'Bathroom');
  [view.selectedOutsideDevice] = mouldProtectionHelpers.getOutsideDevices();
  return view;
}

test('the fan runs while the air inside is damp', async () => {
  const view = freshMouldView();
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
  home.operate('Fan', { onState: false });
  home.operate('Bathroom', { temperature: 22, humidity: 95 });
  await eventually(async () => expect(await stateOf('Fan', 'onState')).toBe(true));
  await rest();
  home.operate('Bathroom', { humidity: 5 });
  await eventually(async () => expect(await stateOf('Fan', 'onState')).toBe(false));
});

test('without a fan one notice comes when the air outside gets drier, not one for each reading', async () => {
  const view = freshMouldView();
  view.action.notification = mouldProtectionHelpers.getNotification();
  const { id } = deviceNamed('Drier air outside');
  [view.selectedVariableActuator] = mouldProtectionHelpers.getVariableActuators(id);
  const stored = await save(mouldProtectionConverter.toScenario(view));
  expect(readMould(stored)).toMatchObject({
    action: view.action,
    selectedVariableActuator: { id },
  });

  const notices = async () =>
    (await anna.get('message')).filter(({ type }: Message) => type.endsWith('RuleNotice')).length;
  const before = await notices();
  home.operate('Weather station', { temperature: 8, humidity: 70 });
  for (const humidity of [90, 91, 92]) {
    home.operate('Bathroom', { temperature: 22, humidity });
    await rest();
  }
  expect(await stateOf('Drier air outside', 'value')).toBe(true);
  expect(await notices()).toBe(before + 1);
});

test('a part that is missing leaves no rule that looks alive', () => {
  const view = mouldProtectionConverter.toViewModel();
  view.action.notification = mouldProtectionHelpers.getNotification();
  const { rules } = createInteractionDTO(mouldProtectionConverter.toScenario(view));
  expect(rules.map(({ actions }) => actions)).toEqual([[]]);
  // The queries answer with all devices when no id is given.
  const untold = { ...storedNamed('Fresh air for the bathroom'), tags: {} };
  expect(readMould(untold)).toMatchObject({ action: {}, selectedInsideDevice: undefined });
});

test('a heating circuit follows the warmest wish, and goes back to its plan', async () => {
  const view = ecoOverwriteConverter.toViewModel();
  expect(new Set(view.roomClimates.map(({ circuitId }) => circuitId))).toEqual(new Set([1]));
  for (const room of view.getAssignedRoomClimates()) view.updateRoomClimateCircuit(room.id, 0);
  const [living, kitchen] = ['Living room', 'Kitchen'].map((name) => named(view.roomClimates, name).id);
  view.updateRoomClimateCircuit(living!, 2);
  view.updateRoomClimateCircuit(kitchen!, 2);
  const stored = await save(ecoOverwriteConverter.toScenario(view));
  const reopened = ecoOverwriteConverter.toViewModel(
    getStoreScenario(stored, { ignoreRules: true }),
    stored.rules,
  );
  expect(reopened.getRoomClimatesGroupedByCircuit()).toEqual(view.getRoomClimatesGroupedByCircuit());

  const heating = { clockSetpoint: 20, operationMode: 'Auto' };
  home.operate('Heating system', heating);
  home.operate('Kitchen', { pointTemperature: 18 });
  home.operate('Living room', { pointTemperature: 25 });
  await eventually(async () => expect(await stateOf('Heating system', 'pointTemperature', 1)).toBe(25));
  await rest();
  home.operate('Living room', { pointTemperature: 17 });
  await eventually(async () => expect(await stateOf('Heating system', 'pointTemperature', 1)).toBe(20));
});

test('lamps go on and off in their span, and the rule opens with the same answers', async () => {
  const view = virtualResidentConverter.toViewModel();
  const lights = virtualResidentHelpers.getLightDevices();
  view.addLights(['Floor lamp', 'Uplighter'].map((name) => named(lights, name)));
  view.morningTimespanEnabled = false;
  view.eveningTimespan = timespan(0, 24);
  view.datesEnabled = true;
  view.endDate = dayjs().add(1, 'day');
  view.maxSwitchCount = 10;
  const stored = await save(virtualResidentConverter.toScenario(view));

  const reopened = virtualResidentConverter.toViewModel(getStoreScenario(stored));
  const answers = ({ lights: lamps, startDate, endDate, ...others }: typeof view) => ({
    ...others,
    scenarioId: '',
    isInEditMode: true,
    lamps: lamps.map(({ id, action }) => [id, action]),
    days: [startDate, endDate].map((date) => date.format('YYYY-MM-DD')),
  });
  expect(answers(reopened)).toEqual(answers(view));

  const seen: unknown[] = [];
  home.operate('Floor lamp', { onState: false });
  home.time(0.00001);
  home.drift();
  await eventually(async () => {
    seen.push(await stateOf('Floor lamp', 'onState'));
    expect(seen).toContain(true);
    expect(seen.at(-1)).toBe(false);
  });
});

test('a lamp that goes on late on the last evening still goes off', () => {
  const view = virtualResidentConverter.toViewModel();
  view.addLights([named(virtualResidentHelpers.getLightDevices(), 'Floor lamp')]);
  view.datesEnabled = true;
  const lastMoments = () =>
    createInteractionDTO(virtualResidentConverter.toScenario(view)).rules.map(({ constraints }) =>
      dayjs(constraints![0]!.params!.leftOp!.params!.rightOp!.value).diff(
        view.endDate.startOf('day'),
        'minute',
      ),
    );
  expect(lastMoments()).toEqual([1439, 1439]);
  view.eveningTimespan = timespan(18, 24);
  expect(lastMoments()).toEqual([1439, 1470]);
});
