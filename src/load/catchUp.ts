import { configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { getUnreadParts, isUnread, noteUnread } from '../data/domain/unreadParts.ts';
import { untilAnswered } from '../data/events/untilAnswered.ts';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { type ControllerStatus, getControllerStatus } from '../data/transport/homeOperations.ts';
import { homeParts, type PartName, readMemberState, readPart } from './homeParts.ts';

/** The takeover that asks what to do without the states. */
export const statesQuestion = 'StatesQuestion';

/**
 * The version of the configuration that the home was loaded with, until the back end has confirmed that there is no newer
 * one. The account's slot doesn't tell: an event may have noted a newer version there. "incomplete" equals no version: the
 * last load has failed, so the home is loaded again whatever the back end says.
 */
let uncheckedVersion: number | 'incomplete' | undefined;

export function homeNotLoaded(): void {
  uncheckedVersion = 'incomplete';
}

/** The rest of the home is built on these: it is loaded again as a whole. */
const isNeeded = (name: string): boolean => Boolean(homeParts[name as PartName].isNeeded);

const isIncomplete = (): boolean => getUnreadParts().some(isNeeded);

/** Read just before a load. When they take too long for that, it has opened the home with them all the same. */
let readAhead: string[] = [];

export const stateKinds = ['deviceStates', 'capabilityStates'] as const;
export type StateKind = (typeof stateKinds)[number];
const toldByEvents: readonly string[] = [...stateKinds, 'messages', 'products'];

async function readStates(): Promise<void> {
  const read = async (kind: StateKind) => {
    await readPart(kind);
    actions.refreshCapabilityStates();
  };
  await Promise.all(stateKinds.map(read));
  if (!stateKinds.some(isUnread)) actions.deleteTakeOver(statesQuestion);
}

/**
 * Reads again what events tell, and what the load has missed. Changes by an event or a tap are newer than an answer under
 * way, and stay.
 */
function readHome(): void {
  void readStates();
  void untilAnswered('status', getControllerStatus, takeStatus);
  void readPart('messages');
  void readPart('products');
  systemActions.refreshUserStorage();
  for (const name of getUnreadParts()) {
    if (!isNeeded(name) && !toldByEvents.includes(name)) void readPart(name as PartName);
  }
}

function readHousehold(): void {
  for (const name of ['household', 'members', 'homeState'] as const) void readPart(name);
}

/** For an event stream that has opened. While a load runs there is nothing to do: it ends with `catchUpWithLoad`. */
export function catchUp(): void {
  readAhead = [];
  // During a move the account has no home for a while.
  if (!getStore('application').state.statesLoaded || !Credentials.serialNumber) return;
  uncheckedVersion ??= currentSlot().config;
  readHome();
  const members = entityCache.homeMembers.all();
  // The load may have failed to get the household.
  if (!entityCache.home.get() || members.length === 0) return readHousehold();
  void readPart('homeState');
  for (const { id } of members) readMemberState(id);
}

/** Reads what changed while the home was being loaded. If the event stream isn't open yet, `catchUp` does it later. */
export function catchUpWithLoad(configVersion: number | undefined): void {
  for (const name of readAhead.splice(0)) noteUnread(name, false);
  uncheckedVersion = configVersion === undefined || isIncomplete() ? 'incomplete' : configVersion;
  if (isConnectionOpen()) readHome();
  readHousehold();
}

function takeStatus(status: ControllerStatus): void {
  if (!status.gateway.connected) return systemActions.shcDisconnected();
  const isCurrent = configVersionOf(status) === uncheckedVersion;
  if (isCurrent) uncheckedVersion = undefined;
  if (!isCurrent || !getStore('shc').state.connected) void loadAgain();
}

/** While one of the parts that it needs cannot be read, another load would end like the last one. */
async function loadAgain(): Promise<void> {
  const missing = getUnreadParts().filter(isNeeded);
  await Promise.all(missing.map((name) => readPart(name as PartName)));
  if (isIncomplete()) return;
  readAhead = missing;
  actions.checkShc();
}
