// Runs in the browser of the benchmark: the app's own data layer, without its screens.
import '../src/shell/startupWiring.ts';
import { chunk, keyBy } from 'es-toolkit';
import { staticConfig } from '../src/config/staticConfig.ts';
import { deInitialize } from '../src/data/domain/deInitialisation.ts';
import { processMessage } from '../src/data/events/eventSequencer.ts';
import { closeConnection } from '../src/data/events/webSocketConnection.ts';
import { getCapabilityStates } from '../src/data/homeStores/capabilityState.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { memoryKeyStore } from '../src/data/storage/memoryKeyStore.ts';
import { systemActions } from '../src/data/stores/actionSets.ts';
import { Store } from '../src/data/stores/store.ts';
import { getStore } from '../src/data/stores/storeRegistry.ts';
import { getToken } from '../src/data/transport/accountOperations.ts';
import { Credentials } from '../src/data/transport/credentials.ts';
import { AppInit } from '../src/load/appInit.ts';
import { createDevicePluginDictionary } from '../src/plugins/devicePluginDictionary.ts';
import { ScenarioCapabilityList } from '../src/rules/offer/scenarioCapabilityList.ts';
import { getDevices, getWhenCapabilities } from '../src/rules/offer/scenarioCapabilityQueries.ts';
import { getStoreScenario } from '../src/rules/scenarioService.ts';
import { createInteractionDTO } from '../src/rules/stored/scenarioWriter.ts';

export { drawBare, drawReport } from './benchChart.tsx';
export { fillCategories, openHomeScreen, switchLamps } from './benchHome.tsx';
export { changeStates, menuScreens, openGroup, openScreen } from './benchScreens.tsx';

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

// Loading a home

let asked: [address: string, options: RequestInit | undefined][] = [];
/**
 * Kept for fetchBare as well: its requests go past the recorder, so the list doesn't grow while it
 * is replayed.
 */
const bareFetch = window.fetch;
window.fetch = (address, options) => {
  // A request without a method is a GET. Others are passed on but not noted, as repeating them
  // could change something on the server.
  if (!options?.method || options.method === 'GET') asked.push([String(address), options]);
  return bareFetch(address, options);
};

/** A first start: nothing of the home is on the phone yet. Completes with all states. */
export async function enterHome(): Promise<void> {
  const signIn = { UserName: 'anna.berg', Password: 'any', Grant_Type: 'password' };
  const answer = await getToken('Basic', staticConfig.constants.encodedClient, JSON.stringify(signIn));
  const { access_token: access, expires_in: expires, refresh_token: refresh } = answer;
  systemActions.login({ access, expires, refresh: refresh! });
  // Emptied after the sign-in, so that fetchBare repeats what loading the home asks for and not
  // what came before.
  asked = [];
  await new AppInit().initializeAppData();
  if (!getStore('application').state.statesLoaded) throw new Error('The home could not be loaded');
}

/**
 * Leaves nothing of the home behind, so that each call is a first start again. After enterHome
 * alone the home stays open for other measurements.
 */
export async function loadHome(): Promise<void> {
  await enterHome();
  await forgetHome();
}

/** The same answers, fetched all at once and parsed. */
export async function fetchBare(): Promise<void> {
  await Promise.all(
    asked.map(async ([address, options]) => {
      // The app's own signals may have ended its requests.
      const text = await (await bareFetch(address, { ...options, signal: null })).text();
      // An answer may have no body, and JSON.parse throws on an empty text.
      if (text) JSON.parse(text);
    }),
  );
}

/**
 * The order counts: the account name is read before deInitialize runs, because destroy needs it
 * afterwards, and the connection is closed first, so that no event arrives in a home that is being
 * cleared.
 */
async function forgetHome(): Promise<void> {
  const { accountName } = Credentials;
  closeConnection('Benchmark');
  deInitialize();
  entityCache.slots.set({});
  // Waits for the writes under way too.
  await entityCache.destroy(accountName);
  await pause(100);
}

// Events

const perDevice = 3;
/**
 * Set by fillHome and read by applyEvents and editRule, which therefore need a call of fillHome
 * before them.
 */
let capabilityIds: string[] = [];

/** Puts a home into the working copies alone; nothing is stored. */
export function fillHome(capabilities: number): void {
  capabilityIds = Array.from({ length: capabilities }, (_, index) => `capability${index}`);
  // Has to agree with the chunks below: capability7 gives 7 / 3, rounded down to device2, and the
  // third chunk holds capabilities 6 to 8.
  const deviceOf = (index: number) => `device${Math.floor(index / perDevice)}`;
  const links = chunk(
    capabilityIds.map((id) => `/capability/${id}`),
    perDevice,
  );
  const device = { type: 'KLN', product: 'P', version: '1.0', config: {} };
  memoryKeyStore.set(
    entityCache.devices.key,
    keyBy(
      links.map((capabilities, index) => ({ ...device, id: `device${index}`, capabilities })),
      ({ id }) => id,
    ),
  );
  // Unlike the devices, which are keyed by id, these are stored as a list. The type repeats within
  // each device as T0, T1, T2; the rules build on T0.
  memoryKeyStore.set(
    entityCache.capabilityConfigs.key,
    capabilityIds.map((capabilityId, index) => ({
      id: deviceOf(index),
      capabilityId,
      type: `T${index % perDevice}`,
      config: {},
    })),
  );
  const lastChanged = new Date().toISOString();
  const listed = capabilityIds.map((id) => ({ id, state: { temperature: { value: 20, lastChanged } } }));
  entityCache.deviceStates.set(getCapabilityStates(listed));
}

const eventsPerTurn = 100;
/**
 * The number of capabilities must be a multiple of this, or idAt would compute a fractional index
 * and find nothing. With 3000 the step is 30: event 0 goes to capability0, event 1 to
 * capability30, event 99 to capability2970, and event 100 to capability0 again.
 */
const reporting = 100;

/** What the app puts off until after an event counts too, so the events come in many turns. */
export async function applyEvents(count: number): Promise<void> {
  const timestamp = new Date().toISOString();
  // In every home as many capabilities report, from all over the list: how much memory the processor has at hand
  // is not what is measured.
  const idAt = (index: number) => capabilityIds[(index % reporting) * (capabilityIds.length / reporting)]!;
  // As the stream brings them.
  const frames = Array.from({ length: count }, (_, index) =>
    JSON.stringify({
      type: 'StateChanged',
      source: `/capability/${idAt(index)}`,
      timestamp,
      properties: { temperature: index },
    }),
  );
  // The frames are made beforehand, but parsed in here, since the app has to parse what it
  // receives too.
  for (const [index, frame] of frames.entries()) {
    processMessage(JSON.parse(frame));
    // Waiting for an empty task ends the turn and lets postponed work run. This happens after
    // events 0, 100, 200 and so on.
    if (index % eventsPerTurn === 0) await scheduler.postTask(() => {});
  }
  // Each event carries its own index as temperature, so the last one must have left count - 1.
  // With 1000 events, capability number 99 of the reporting ones ends at 999.
  const entry = entityCache.deviceStates.firstBy('capabilityId', idAt(count - 1));
  if (entry?.state[0]?.stateEntity.temperature?.value !== count - 1) {
    throw new Error('An event was not applied');
  }
}

// Notifications

/** A million calls of listeners. */
export function notifyListeners(listeners: number): void {
  // The number of listeners must divide this evenly. With 1000 listeners there are 1000 changes;
  // with 3 the loop would run 333,334 times, make 1,000,002 calls and fail the check below.
  const calls = 1_000_000;
  const store = new Store(() => ({ value: 0 }));
  let heard = 0;
  for (let index = 0; index < listeners; index++) store.subscribe(() => (heard += 1));
  // The first round sets 0, the value that is there already, in a new object. The total is right
  // only if listeners are told of that as well.
  for (let value = 0; value < calls / listeners; value++) store.setState({ value });
  if (heard !== calls) throw new Error('A listener was not told');
}

// Rules

const kinds = Array.from({ length: 10 }, (_, index) => `Kind${index}`);
/**
 * Shared by trigger and action. T0 and temperature are the type and state that fillHome gives to
 * the first capability of each device.
 */
const level = {
  CapabilityClass: 'Level',
  CapabilityType: 'T0',
  StateName: 'temperature',
  Action: 'temperature',
};

/** Lets rules use the devices that `fillHome` has put there. */
export function fillRules(): void {
  // One entry for each of the ten kinds, named by product, kind and version as in the device
  // records.
  const SupportedDevices = kinds.map((kind) => ({
    DeviceUid: `P.${kind}.1.0`,
    InteractionCapabilities: [{ ...level, Triggers: [{ Id: 'Rises', Operator: 'Greater' }] }],
    ActionMapping: [{ ...level, Actions: [{ Id: 'Set', ActionUrl: 'SetState' }] }],
  }));
  const texts = { Level: 'Level', Rises: 'Rises', Set: 'Set' };
  const localization = { en: texts, de: texts };
  const plugin = { id: 'Levels', version: '1', type: 'device', content: '', localization, SupportedDevices };
  entityCache.plugins.set([plugin]);
  // Kinds are dealt out in turn: devices 0, 10 and 20 are Kind0. With ten devices or more each
  // kind is in use.
  const devices = entityCache.devices.getAll().map((device, index) => ({
    ...device,
    type: kinds[index % kinds.length]!,
  }));
  memoryKeyStore.set(entityCache.devices.key, Object.fromEntries(devices.map((each) => [each.id, each])));
  // Comes after plug-ins and devices are in place, so that the dictionary is made for the new
  // kinds.
  createDevicePluginDictionary();
  ScenarioCapabilityList.clearPlugins();
}

/** Opens a rule, looks what it could use, changes each of its parts and writes it. */
export function editRule(): void {
  // Takes the first capability of each of the first 30 devices: capability0, capability3, up to
  // capability87. All are of type T0, the only one that the plug-in describes. A smaller home
  // gives fewer, and the checks below compare with the actual number.
  const ids = capabilityIds.filter((_, index) => index % perDevice === 0).slice(0, 30);
  const links = ids.map((id) => `/capability/${id}`);
  const constant = (value: unknown) => ({ type: 'Constant' as const, value });
  const leftOp = { type: 'GetEventProperty', params: { eventPropertyName: constant('temperature') } };
  // Every trigger shares this condition: the temperature in the event is greater than 20.
  const conditions = [{ type: 'Greater', params: { leftOp, rightOp: constant(20) } }];
  const record = {
    id: 'set',
    name: 'Set',
    rules: [
      {
        id: 'rule',
        triggers: links.map((source) => ({
          type: staticConfig.generalStatic.TRIGGER_TYPE.EVENT,
          eventType: staticConfig.generalStatic.EVENT_TYPE_STATE_TYPE,
          source,
          conditions,
        })),
        actions: links.map((target) => ({ type: 'SetState', target, params: { temperature: constant(21) } })),
      },
    ],
  };
  // Each round reads the same stored record anew, so changes made to the scenario must not reach
  // the record.
  for (let round = 0; round < 10; round++) {
    const scenario = getStoreScenario(record);
    const [capability] = getWhenCapabilities([]);
    if (getDevices(capability).length < links.length) throw new Error('Devices are missing');
    const [rule] = scenario.rules;
    // Each part is handed back as a copy, as after an edit, and should take the place of its
    // original.
    for (const part of rule!.interactions) rule!.addOrUpdateInteraction(part.getCopy());
    const [written] = createInteractionDTO(scenario).rules;
    // With 30 links, 30 triggers and 30 actions must come out. A lost part shows here, and so does
    // a copy that was added beside its original.
    if (written?.triggers?.length !== links.length || written.actions?.length !== links.length) {
      throw new Error('The rule was not written whole');
    }
  }
}
