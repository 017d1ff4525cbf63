import { changeSlot, currentSlot } from '../data/domain/accountSlot.ts';
import { endQuestion, type Send, untilAnswered } from '../data/domain/askAgain.ts';
import { loadCapabilitiesConfig } from '../data/domain/capabilityHelpers.ts';
import { getShcType } from '../data/domain/currentShc.ts';
import { noteUnread, type PartName } from '../data/domain/unreadParts.ts';
import { replaceCapabilityStates, replaceDeviceStates } from '../data/homeStores/capabilityState.ts';
import { withMoment } from '../data/homeStores/stateReports.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { memoryKeyStore } from '../data/storage/memoryKeyStore.ts';
import { loadActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import {
  getAllMembers,
  getHome,
  getHomeSetup,
  getHomeState,
  getMemberState,
  getRelationship,
} from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getPluginHash, getPluginMetadata } from '../data/transport/dataOperations.ts';
import {
  getAllCapabilityStates,
  getAllDevices,
  getAllDeviceStates,
  getAllLocations,
  getAllScenarios,
  getAvailableProducts,
  getProductHash,
} from '../data/transport/homeOperations.ts';
import { completeDevice } from '../devices/deviceArrival.ts';
import { log } from '../log/log.ts';
import { askMessages, takeMessages } from '../messages/messageProcessing.ts';
import { isWhole } from '../records/readRecords.ts';
import { endsLoad } from './errorHandlers.ts';
import type { LoadGate } from './loadGate.ts';
import { andTellPlugins } from './missedChanges.ts';
import { askBundles, takeBundles } from './pluginBundles.ts';
import { filterInvalidPluginMetadata } from './startupChecks.ts';

export interface HomePart<T> {
  /** Hands all its requests but the first to `send`, which throws if nobody wants the answer any more. */
  ask(send: Send): Promise<T>;
  take(answer: T): void;
  /**
   * The home cannot be drawn without it: the load waits for it, or takes what the phone knows. All others may come later.
   */
  readonly isNeeded?: boolean;
  /** Its step in the progress of the load. */
  step?: 'devices' | 'capabilityConfigs' | 'locations' | 'scenarios' | 'products' | 'home' | 'relationship';
  /** Beside the home it is asked for again after that many milliseconds at the latest. */
  longestWait?: number;
  /** It is large: on a slow line the first tries would be cut off. */
  hasUsualTime?: boolean;
  /** What the phone keeps of it. */
  stored?: { key: string; fromDb: boolean; load(): Promise<void> };
}

/** For what lies over the home or names its things: one service may be down alone, and nobody else tells that it is back. */
export const LONGEST_WAIT = 120_000;

const part = <T>(given: HomePart<T>): HomePart<T> => given;

const idOf = ({ id }: { id: string }): string => id;

interface HashedList<T> {
  step?: HomePart<T>['step'];
  hash: 'productHash' | 'pluginMetadataHash';
  isKnown(): boolean;
  askHash(): Promise<{ hash: string }>;
  ask(): Promise<T>;
  store(list: T): Promise<boolean>;
}

/** A list that is only fetched when its hash has changed. The hash counts once the list is stored. */
const hashed = <T extends object>(
  list: HashedList<T>,
): HomePart<{ told?: string; content: T } | undefined> => ({
  step: list.step,
  get isNeeded() {
    return !list.isKnown();
  },
  async ask(send) {
    const hash = list.askHash().then((answer) => answer.hash);
    hash.catch(() => {});
    await entityCache.opened();
    if (list.isKnown() && (await hash) === currentSlot()[list.hash]) return undefined;
    // What is missing is fetched whatever becomes of its hash.
    const told = await inTime(hash, list.hash).catch(() => undefined);
    return { told, content: await send(list.ask) };
  },
  take(answer) {
    if (!answer) return;
    const isSameUser = Credentials.untilSignOut();
    void list.store(answer.content).then((isWritten) => {
      if (isWritten && isWhole(answer.content) && isSameUser()) changeSlot({ [list.hash]: answer.told });
    });
  },
});

async function askProducts() {
  const known = getStore('products').state.products;
  const products = await getAvailableProducts();
  // The list may be older than that.
  if (getStore('products').state.products !== known) throw new Error('A product has changed meanwhile');
  return products;
}

const {
  capabilityConfigs,
  devices,
  homeMembers,
  homeSetup,
  locations,
  pluginMetadata,
  products,
  rawPlugins,
  relationships,
  scenarios,
} = entityCache;

/** What the home consists of. The load reads these parts, and so does `catchUp`. */
export const homeParts = {
  devices: part({
    step: 'devices',
    isNeeded: true,
    stored: devices,
    ask: getAllDevices,
    take: (list) => devices.setWith(list.map(completeDevice), idOf),
  }),
  capabilityConfigs: part({
    step: 'capabilityConfigs',
    isNeeded: true,
    stored: capabilityConfigs,
    ask: loadCapabilitiesConfig,
    take: (list) => void capabilityConfigs.set(list),
  }),
  locations: part({
    step: 'locations',
    isNeeded: true,
    stored: locations,
    ask: getAllLocations,
    take: (list) => locations.setWith(list, idOf),
  }),
  scenarios: part({
    step: 'scenarios',
    isNeeded: true,
    stored: scenarios,
    ask: getAllScenarios,
    take: (list) => scenarios.setWith(list, idOf),
  }),
  products: hashed({
    step: 'products',
    hash: 'productHash',
    isKnown: () => products.length() > 0,
    askHash: getProductHash,
    ask: askProducts,
    store(list) {
      const stored = products.set(list);
      systemActions.refreshProducts();
      return stored;
    },
  }),
  pluginIndex: hashed({
    hash: 'pluginMetadataHash',
    isKnown: () => rawPlugins.length() > 0 && Object.keys(pluginMetadata.get() ?? {}).length > 0,
    askHash: getPluginHash,
    ask: () => getPluginMetadata(getShcType()),
    store: (index) => pluginMetadata.set(filterInvalidPluginMetadata(index)),
  }),
  /** The plug-ins that the phone lacks, once the home is there. */
  bundles: part({
    hasUsualTime: true,
    ask: askBundles,
    take: (fetched) => void takeBundles(fetched),
  }),
  homeSetup: part({
    step: 'home',
    stored: homeSetup,
    ask: getHomeSetup,
    take: (setup) => systemActions.setSetup(setup ?? undefined),
  }),
  relationship: part({
    step: 'relationship',
    stored: relationships,
    ask: () => getRelationship(),
    take: systemActions.setRelationship,
  }),

  // Told by events
  deviceStates: part({
    ask: () => withMoment(getAllDeviceStates),
    take: replaceDeviceStates,
    longestWait: LONGEST_WAIT,
  }),
  capabilityStates: part({
    ask: () => withMoment(() => getAllCapabilityStates()),
    take: replaceCapabilityStates,
    longestWait: LONGEST_WAIT,
  }),
  // There may be an alarm.
  messages: part({ ask: askMessages, take: takeMessages, longestWait: 20_000 }),
  household: part({ ask: getHome, take: systemActions.setHome }),
  members: part({
    ask: getAllMembers,
    take: (list) => {
      const hasLeft = ({ id }: { id: string }) => !list.some((member) => member.id === id);
      systemActions.removeMembers(homeMembers.filter(hasLeft).map(idOf));
      for (const member of list) {
        systemActions.changeMember(member);
        readMemberState(member.id);
      }
    },
  }),
  homeState: part({ ask: getHomeState, take: systemActions.updateHomeState }),
} satisfies Record<PartName, HomePart<any>>;

/** Reads a part beside the home, until the back end has answered. `failures`: of the questions before this one. */
export function readPart(name: PartName, failures?: number): Promise<boolean> {
  const { ask, take, longestWait, hasUsualTime }: HomePart<any> = homeParts[name];
  const takeAll = (answer: unknown) => {
    take(answer);
    noteUnread(name, false);
  };
  return untilAnswered(name, ask, andTellPlugins(takeAll), {
    longestWait,
    hasUsualTime,
    failures,
  });
}

export const readMemberState = (id: string): void =>
  void untilAnswered(
    `state of member ${id}`,
    () => getMemberState(id),
    (state) => systemActions.updateMemberState(id, state),
  );

const isInMemory = ({ key }: { key: string }): boolean =>
  Object.keys(memoryKeyStore.get(key) ?? {}).length > 0;

/** The copy that the phone keeps is read only now that it is needed. */
async function isKnown({ stored }: Pick<HomePart<any>, 'stored'>): Promise<boolean> {
  if (!stored) return false;
  if (!isInMemory(stored)) await stored.load();
  return isInMemory(stored) || stored.fromDb;
}

/**
 * For the load. It waits only for what the home needs and the phone doesn't know: that is asked for again, and then as the
 * error handlers see fit. All else gets ten seconds. Gives nothing if the home is to be opened without it.
 */
export async function askInTime<T>(
  name: string,
  given: Pick<HomePart<T>, 'ask' | 'isNeeded' | 'stored'>,
  gate: LoadGate,
): Promise<{ answer: T } | undefined> {
  const ask = (how: Send) => {
    const send: Send = (request) => gate.run(name, () => how(request));
    return send(() => given.ask(send));
  };
  const pending = ask(gate.askUnlessSilent);
  let told: { answer: T } | undefined;
  try {
    told = { answer: await inTime(pending, name) };
  } catch (error) {
    gate.check(name, error);
    if (endsLoad(error)) throw error;
    await entityCache.opened();
    const isStored = await isKnown(given);
    if (given.isNeeded && !isStored) {
      const again = ask((request) => request());
      // What hangs may come all the same.
      told = { answer: await Promise.race([again, pending.catch(() => again)]) };
    } else log.warn(`The home is opened without its ${name}`, error);
  }
  // An answer that comes too late is dropped, not stored.
  gate.check(name);
  return told;
}

/** The answer is taken once the home is `ready` for it. */
export async function loadPart(name: PartName, gate: LoadGate, ready?: Promise<void>): Promise<void> {
  const given: HomePart<any> = homeParts[name];
  const told = await askInTime(name, given, gate);
  await ready;
  gate.check(name);
  if (told) {
    given.take(told.answer);
    endQuestion(name);
  }
  noteUnread(name, !told);
  if (given.step) loadActions[given.step]();
}
