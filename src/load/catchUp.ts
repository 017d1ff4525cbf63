import { isEqual, once } from 'es-toolkit';
import { changeSlot, configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { untilAnswered } from '../data/domain/askAgain.ts';
import { getUnreadParts, isUnread, noteUnread, type PartName } from '../data/domain/unreadParts.ts';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { expectNewStates } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { memoryKeyStore } from '../data/storage/memoryKeyStore.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { type ControllerStatus, getControllerStatus } from '../data/transport/homeOperations.ts';
import { LONGEST_WAIT, readMemberState, readPart } from './homeParts.ts';
import { expectStates, loadStates, stateKinds } from './missingStates.ts';

/**
 * The version of the configuration that the home was loaded with, until the back end has confirmed that there is no newer
 * one. The account's slot doesn't tell: an event may have noted a newer version there. "none" equals no version: the last
 * load has failed, so the home is loaded again whatever the back end says.
 */
let uncheckedVersion: number | 'none' | undefined;

export function homeNotLoaded(): void {
  uncheckedVersion = 'none';
}

/** The rest of the home is built on these: it is loaded again when one has changed since the phone stored it. */
const lists = ['devices', 'capabilityConfigs', 'locations', 'scenarios'] as const;

async function readList(name: (typeof lists)[number]): Promise<void> {
  const { key } = entityCache[name];
  const known = memoryKeyStore.get(key);
  const revision = memoryKeyStore.revision(key);
  if (!(await readPart(name))) return;
  // An event that has changed it meanwhile may be newer than the answer, which has undone it then.
  const isAlone = memoryKeyStore.revision(key) === revision + 1;
  if (isAlone && isEqual(memoryKeyStore.get(key), known)) return;
  // If the phone was put away, nobody loads it now: `catchUp` does on its return.
  homeNotLoaded();
  actions.checkShc();
}

/** The load has fetched what the former index names. */
export async function readPluginIndex(): Promise<void> {
  const known = entityCache.pluginMetadata.get();
  // A pause may cut that off, and what follows.
  noteUnread('pluginIndex', true);
  if (!(await readPart('pluginIndex')) || entityCache.pluginMetadata.get() === known) return;
  noteUnread('bundles', true);
  void readPart('bundles');
}

function read(name: PartName): void {
  const stateKind = stateKinds.find((kind) => kind === name);
  const list = lists.find((each) => each === name);
  if (stateKind) void loadStates(stateKind);
  else if (name === 'pluginIndex') void readPluginIndex();
  else void (list ? readList(list) : readPart(name));
}

/** What the home was opened without. */
export const readUnread = (): void => getUnreadParts().forEach(read);

/** What can wait until the back end is heard again. */
function readRest(): void {
  systemActions.refreshUserStorage();
  const names = new Set<PartName>([...getUnreadParts(), 'products', 'homeState']);
  for (const kind of stateKinds) names.delete(kind);
  names.forEach(read);
  if (!names.has('members')) for (const { id } of entityCache.homeMembers.all()) readMemberState(id);
}

/**
 * Reads again what events tell, and what the load has missed. Changes by an event or a tap are newer than an answer under
 * way, and stay.
 */
function readHome(): void {
  expectNewStates();
  stateKinds.forEach(read);
  // One service may be down for hours.
  const status = untilAnswered('status', () => getControllerStatus(), takeStatus, {
    longestWait: LONGEST_WAIT,
  });
  const answers = [readPart('messages'), status];
  const goOn = once(readRest);
  for (const answer of answers) void answer.then((isHeard) => isHeard && goOn());
}

/** For an event stream that has opened. While a load runs there is nothing to do: it ends with `catchUpWithLoad`. */
export function catchUp(): void {
  // During a move the account has no home for a while.
  if (!getStore('application').state.statesLoaded || !Credentials.serialNumber) return;
  uncheckedVersion ??= currentSlot().config;
  readHome();
}

/**
 * Reads what changed while the home was being loaded. If the event stream isn't open yet, `catchUp` does it later. Without a
 * version the back end has been silent.
 */
export function catchUpWithLoad(configVersion: number | undefined): void {
  uncheckedVersion = configVersion ?? currentSlot().config;
  expectStates();
  if (isConnectionOpen()) readHome();
  else if (configVersion !== undefined) readUnread();
}

function takeStatus(status: ControllerStatus): void {
  if (!status.gateway.connected) return systemActions.shcDisconnected();
  const version = configVersionOf(status);
  const isSame = version === uncheckedVersion;
  if (!isSame) changeSlot({ config: version });
  // While none of the lists is read yet, they tell themselves whether they have changed.
  const isCurrent = isSame || (uncheckedVersion !== 'none' && lists.every(isUnread));
  if (isCurrent) uncheckedVersion = undefined;
  if (!isCurrent || !getStore('shc').state.connected) actions.checkShc();
}
