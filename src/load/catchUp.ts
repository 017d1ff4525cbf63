import { configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { untilAnswered } from '../data/events/untilAnswered.ts';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import {
  getCapabilityStates,
  replaceCapabilityStates,
  replaceDeviceStates,
} from '../data/stores/capabilityState.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getAllMembers, getHome, getHomeState, getMemberState } from '../data/transport/accountOperations.ts';
import {
  type ControllerStatus,
  getAllCapabilityStates,
  getAllDeviceStates,
  getControllerStatus,
} from '../data/transport/homeOperations.ts';
import { askMessages, takeMessages } from '../messages/messageProcessing.ts';
import { askProducts, takeProducts } from '../plugins/productsStore.ts';
import type { Member } from '../records/records.ts';
import { andTellPlugins } from './missedChanges.ts';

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

/** Reads again what events tell. Changes by an event or a tap are newer than an answer under way, and stay. */
function readHome(): void {
  void untilAnswered('states', askStates, andTellPlugins(takeStates));
  void untilAnswered('status', getControllerStatus, takeStatus);
  void untilAnswered('messages', askMessages, takeMessages);
  void untilAnswered('products', askProducts, takeProducts);
  systemActions.refreshUserStorage();
}

function readHousehold(): void {
  void untilAnswered('household', getHome, systemActions.setHome);
  void untilAnswered('members', getAllMembers, andTellPlugins(takeMembers));
  readHomeState();
}

/** For an event stream that has opened. While a load runs there is nothing to do: it ends with `catchUpWithLoad`. */
export function catchUp(): void {
  if (!getStore('application').state.statesLoaded) return;
  uncheckedVersion ??= currentSlot().config;
  readHome();
  const members = entityCache.homeMembers.all();
  // The load may have failed to get the household.
  if (!entityCache.home.get() || members.length === 0) return readHousehold();
  readHomeState();
  for (const { id } of members) readMemberState(id);
}

/** Reads what changed while the home was being loaded. If the event stream isn't open yet, `catchUp` does it later. */
export function catchUpWithLoad(configVersion: number | undefined): void {
  uncheckedVersion = configVersion;
  if (isConnectionOpen()) readHome();
  readHousehold();
}

export const readHomeState = (): void =>
  void untilAnswered('home state', getHomeState, systemActions.updateHomeState);

export const readMemberState = (id: string): void =>
  void untilAnswered(
    `state of member ${id}`,
    () => getMemberState(id),
    (state) => systemActions.updateMemberState(id, state),
  );

function takeMembers(members: Member[]): void {
  const hasLeft = ({ id }: Member) => !members.some((member) => member.id === id);
  systemActions.removeMembers(entityCache.homeMembers.filter(hasLeft).map(({ id }) => id));
  for (const member of members) {
    systemActions.changeMember(member);
    readMemberState(member.id);
  }
}

const askStates = () => Promise.all([getAllDeviceStates(), getAllCapabilityStates()]);

function takeStates([devices, capabilities]: Awaited<ReturnType<typeof askStates>>): void {
  replaceDeviceStates(devices);
  replaceCapabilityStates(getCapabilityStates(capabilities));
  actions.refreshCapabilityStates();
  actions.deleteTakeOver(statesQuestion);
}

function takeStatus(status: ControllerStatus): void {
  if (!status.gateway.connected) return systemActions.shcDisconnected();
  const isCurrent = configVersionOf(status) === uncheckedVersion;
  if (isCurrent) uncheckedVersion = undefined;
  if (!isCurrent || !getStore('shc').state.connected) actions.checkShc();
}
