import { mapValues } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type {
  CapabilityState,
  CapabilityStateEntry,
  Device,
  EntityState,
  StateMap,
  StateValue,
} from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getCapability } from '../domain/capabilityHelpers.ts';
import { getCapabilityStateByName, getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { isShcClassic } from '../domain/currentShc.ts';
import { getDeviceByCapabilityId } from '../domain/deviceHelpers.ts';
import { getIdFromLinkPath } from '../domain/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { postStateRequest } from '../transport/actionRecords.ts';
import { Credentials } from '../transport/credentials.ts';
import {
  getCapabilityState as fetchCapabilityState,
  getAllCapabilityStatesByDevice,
  postAction,
  postCapabilityState as postStateAction,
} from '../transport/homeOperations.ts';
import { actions, systemActions } from './actionSets.ts';

const { SHORT_TIMEOUT } = staticConfig.generalStatic;

function makeState(name: string, { value, lastChanged }: Partial<StateValue>): CapabilityState {
  const known = lastChanged && Math.trunc(Date.parse(lastChanged) / 1000) !== 0;
  return {
    pending: false,
    stateEntity: { [name]: known ? { value, lastChanged } : { value } },
    targetValue: value,
  };
}

const makeStates = (properties: StateMap): CapabilityState[] =>
  Object.entries(properties).map(([name, reported]) => makeState(name, reported));

/** The entries for the cache; capabilities that no device lists are left out. */
export function getCapabilityStates(listed: EntityState[]): CapabilityStateEntry[] {
  return listed.flatMap(({ id: capabilityId, state }) => {
    const device = getDeviceByCapabilityId(capabilityId);
    if (!device) return [];
    const capabilityType = getCapability(capabilityId)?.type;
    return [{ id: device.id, capabilityId, capabilityType, state: makeStates(state ?? {}) }];
  });
}

const isNewer = (reported: StateValue, loaded: StateValue): boolean =>
  Boolean(reported.lastChanged) &&
  !(loaded.lastChanged && Date.parse(reported.lastChanged!) <= Date.parse(loaded.lastChanged));

const newerOf = (loaded: StateValue, reported: StateValue | undefined): StateValue =>
  reported && isNewer(reported, loaded) ? reported : loaded;

const distanceToTarget = ({ targetValue }: CapabilityState, value: unknown): number =>
  Math.abs(Number(targetValue) - Number(value));

function isOnItsWay(known: CapabilityState, name: string, loaded: unknown): boolean {
  const left = distanceToTarget(known, loaded);
  return (
    typeof loaded === 'number' && left > 0 && left <= distanceToTarget(known, known.stateEntity[name]!.value)
  );
}

/**
 * What was reported or requested while the entry was being loaded is newer: it stays. A shutter on its way stays so,
 * until it was silent for too long: somebody may have stopped it in a pause.
 */
function keepNewerChanges({ capabilityId, state }: CapabilityStateEntry): void {
  const cached = entityCache.deviceStates.firstBy('capabilityId', capabilityId)?.state;
  if (!cached) return;
  for (const [position, loaded] of state.entries()) {
    const name = getPropertyStateName(loaded.stateEntity)!;
    const known = getCapabilityStateByName(cached, name);
    if (!known) continue;
    const reported = known.stateEntity[name]!;
    if (isNewer(reported, loaded.stateEntity[name]!)) {
      loaded.stateEntity = { [name]: { ...reported } };
      loaded.targetValue = reported.value;
    }
    // A lamp that was just tapped must not turn back for a moment. The record itself stays: its roll-back timer runs.
    if (known.pending && known.targetValue !== loaded.targetValue) {
      state[position] = Object.assign(known, { stateEntity: loaded.stateEntity });
    } else if (isOnItsWay(known, name, loaded.targetValue)) {
      clearTimeout(known.timeout);
      const timeout = setTimeout(cancelPending, SHORT_TIMEOUT, capabilityId, known);
      state[position] = Object.assign(known, { stateEntity: loaded.stateEntity, timeout });
    }
  }
}

/** Puts freshly loaded entries in place of all cached ones. */
export function replaceCapabilityStates(entries: CapabilityStateEntry[]): void {
  entries.forEach(keepNewerChanges);
  entityCache.deviceStates.set(entries);
}

/** The same for what the devices tell of themselves. */
export function replaceDeviceStates(listed: EntityState[]): void {
  const withNewerChanges = ({ id, state }: EntityState): EntityState => {
    const reported = entityCache.deviceConfigs.get(id);
    return { id, state: mapValues(state, (loaded, name) => newerOf(loaded, reported?.[name])) };
  };
  systemActions.setDeviceStates(listed.map(withNewerChanges));
}

/** The cached entry; made when a device lists the capability. */
function getOrMakeEntry(capabilityId: string): CapabilityStateEntry | undefined {
  let entry = entityCache.deviceStates.firstBy('capabilityId', capabilityId);
  if (!entry) {
    const device = getDeviceByCapabilityId(capabilityId);
    if (!device) return undefined;
    entry = { id: device.id, capabilityId, state: [] };
    entityCache.deviceStates.push(entry);
  }
  entry.state ??= [];
  entry.capabilityType ??= getCapability(capabilityId)?.type;
  return entry;
}

const warnOfUnknown = (capabilityId: string): void =>
  log.warn(`Cannot find capability in CapabilityList. CapabilityId: ${capabilityId}`);

/**
 * Applies reported properties. A requested target stays until the device has reached it, or no longer comes nearer:
 * a shutter can be stopped and turned by hand. The first report may be from before the request.
 */
export function setCapabilityState(
  capabilityId: string,
  properties: StateMap,
): CapabilityStateEntry | undefined {
  const entry = getOrMakeEntry(capabilityId);
  if (!entry) {
    warnOfUnknown(capabilityId);
    return undefined;
  }
  const reports = Object.entries(properties ?? {});
  if (!reports.length && isShcClassic()) {
    log.warn(`State properties should not be empty. CapabilityId: ${capabilityId}`);
  }
  for (const [name, { value, lastChanged }] of reports) {
    const state = getCapabilityStateByName(entry.state, name);
    if (!state) {
      entry.state.push(makeState(name, { value, lastChanged }));
      continue;
    }
    clearTimeout(state.timeout);
    delete state.timeout;
    const before = state.stateEntity[name]!.value;
    const hasStopped =
      !state.pending &&
      typeof value === 'number' &&
      !(distanceToTarget(state, value) < distanceToTarget(state, before));
    if (before === state.targetValue || hasStopped) state.targetValue = value;
    state.pending = false;
    state.stateEntity[name] = { value, lastChanged };
  }
  return entry;
}

/** Marks the cached state that the copy stands for, and rolls it back when no report comes. */
export function setPendingCapabilityState(
  copy: CapabilityState,
  targetValue: unknown,
): CapabilityState | undefined {
  const capabilityId = copy.capabilityId!;
  const entry = entityCache.deviceStates.firstBy('capabilityId', capabilityId);
  const name = getPropertyStateName(copy.stateEntity);
  const state = entry && name ? getCapabilityStateByName(entry.state, name) : undefined;
  if (!state) return undefined;
  clearTimeout(state.timeout);
  state.timeout = setTimeout(cancelPending, SHORT_TIMEOUT, capabilityId, state);
  state.pending = true;
  state.targetValue = targetValue;
  return state;
}

export function cancelPending(capabilityId: string, state: CapabilityState): void {
  clearTimeout(state.timeout);
  delete state.timeout;
  log.debug(
    `Cancelled pending state of capabilityId: ${capabilityId}, stateObject: ${JSON.stringify(state)}`,
  );
  state.pending = false;
  state.targetValue = Object.values(state.stateEntity)[0]?.value;
  actions.refreshCapabilityStates(capabilityId);
}

/** How often a change of each property was requested. */
const requestCounts = new Map<string, number>();

/** To be called for every request. The test that it returns tells whether a newer one has followed. */
function countRequest({ capabilityId, stateEntity }: CapabilityState): () => boolean {
  const property = `${capabilityId}/${getPropertyStateName(stateEntity)}`;
  const count = (requestCounts.get(property) ?? 0) + 1;
  requestCounts.set(property, count);
  return () => requestCounts.get(property) !== count;
}

/**
 * Rejects, never throws: without a central unit there is nothing to send to. A request that the unit has missed is
 * not repeated after a newer one, or a lamp that was switched off would turn itself on again.
 */
export async function postCapabilityState(state: CapabilityState, value: unknown) {
  const isOutdated = countRequest(state);
  const name = getPropertyStateName(state.stateEntity)!;
  return postStateAction(postStateRequest(state.capabilityId!, name, value), { isOutdated });
}

/** Requests whose command a plug-in is about to post, by capability. */
const pluginRequests = new Map<string, () => boolean>();

/** To be called for a request that a plug-in carries out: the action that it posts next belongs to it. */
export function expectPluginAction(state: CapabilityState): void {
  const capabilityId = state.capabilityId!;
  const isOutdated = countRequest(state);
  pluginRequests.set(capabilityId, isOutdated);
  // A plug-in that has posted before must not have its next action taken for this one.
  setTimeout(() => {
    if (pluginRequests.get(capabilityId) === isOutdated) pluginRequests.delete(capabilityId);
  });
}

/** Posts an action of a plug-in's own. A missed start is not repeated either: a stopped shutter would move again. */
export function postPluginAction(action: ActionDto) {
  const capabilityId = getIdFromLinkPath(action.target);
  const isOutdated = pluginRequests.get(capabilityId);
  pluginRequests.delete(capabilityId);
  return postAction(action, { isOutdated });
}

export const getAllDeviceStates = (deviceId: string): CapabilityStateEntry[] =>
  entityCache.deviceStates.filterBy('id', deviceId);

function copyOf(
  { capabilityId }: CapabilityStateEntry,
  state: CapabilityState,
  name: string,
): CapabilityState {
  const { pending, targetValue, stateEntity } = state;
  return { ...makeState(name, stateEntity[name]!), pending: Boolean(pending), targetValue, capabilityId };
}

/** A copy to show and to request changes with; a blank one when the device has states, but none like this. */
export function getCapabilityStateWithIdByName(
  deviceId: string,
  name: string,
  capabilityType?: string,
  capabilityId?: string,
): CapabilityState | undefined {
  const entries = getAllDeviceStates(deviceId);
  if (!entries.length) return undefined;
  for (const entry of entries) {
    const state = getCapabilityStateByName(entry.state, name);
    if (!state || (capabilityId && entry.capabilityId !== capabilityId)) continue;
    if (capabilityType) {
      entry.capabilityType ??= getCapability(entry.capabilityId)?.type;
      if (entry.capabilityType !== capabilityType) continue;
    }
    return copyOf(entry, state, name);
  }
  return makeState(name, {});
}

/** One copy for each capability of the device that has the property. */
export function getCapabilityStatesArrayWithIdByName(deviceId: string, name: string): CapabilityState[] {
  return getAllDeviceStates(deviceId).flatMap((entry) => {
    const state = getCapabilityStateByName(entry.state, name);
    return state ? [copyOf(entry, state, name)] : [];
  });
}

/** Fetches the states of one capability and renews the cached values. */
export async function getCapabilityState(capability: {
  capabilityId: string;
  type: string;
}): Promise<StateMap> {
  const { capabilityId, type } = capability;
  const answer = await fetchCapabilityState(capabilityId);
  const entry = entityCache.deviceStates.firstBy('capabilityId', capabilityId);
  if (!entry) return answer;
  entry.capabilityType = type;
  const loaded = { ...entry, state: makeStates(answer ?? {}) };
  keepNewerChanges(loaded);
  for (const { stateEntity } of loaded.state) {
    const state = getCapabilityStateByName(entry.state, getPropertyStateName(stateEntity)!);
    if (state) Object.assign(state.stateEntity, stateEntity);
  }
  return answer;
}

/** Fetches the states of all capabilities of a device. */
export async function updateCapabilityStatesForDevice(device?: Device): Promise<void> {
  if (!device) return;
  const isSameUser = Credentials.untilSignOut();
  const answer = await getAllCapabilityStatesByDevice(device.id);
  if (!isSameUser()) return;
  if (!answer) return log.warn('An error occurred when updating the capability states');
  for (const { id: capabilityId, type: capabilityType, state } of answer) {
    const entry = { id: device.id, capabilityId, capabilityType, state: makeStates(state ?? {}) };
    keepNewerChanges(entry);
    systemActions.updateCapabilityState(capabilityId, entry);
  }
}

interface QueuedStateChange {
  capabilityId: string;
  properties: StateMap;
  startTime: number;
}

/** Reported changes of capabilities that no device lists yet, by capability. */
const stateChangeQueue = new Map<string, QueuedStateChange[]>();
let queueTimer: ReturnType<typeof setInterval> | undefined;

export function pushQueue(change: QueuedStateChange): void {
  const waiting = stateChangeQueue.get(change.capabilityId);
  if (waiting) waiting.push(change);
  else stateChangeQueue.set(change.capabilityId, [change]);
}

export function startQueue(): void {
  queueTimer ??= setInterval(manageQueue, 500);
}

export function clearQueue(): void {
  stateChangeQueue.clear();
  clearInterval(queueTimer);
  queueTimer = undefined;
}

/** Publishes what waits for a capability, in order of arrival, once a device lists it. */
export function releaseQueued(capabilityId: string): void {
  const waiting = stateChangeQueue.get(capabilityId);
  if (!waiting || !getOrMakeEntry(capabilityId)) return;
  stateChangeQueue.delete(capabilityId);
  for (const { properties } of waiting) actions.capabilityStateChanged(capabilityId, properties);
}

export function manageQueue(): void {
  const oldest = Date.now() - staticConfig.generalStatic.EXTRA_LONG_TIMEOUT;
  for (const capabilityId of [...stateChangeQueue.keys()]) {
    releaseQueued(capabilityId);
    const waiting = stateChangeQueue.get(capabilityId)?.filter(({ startTime }) => startTime > oldest);
    if (waiting) warnOfUnknown(capabilityId);
    if (waiting?.length) stateChangeQueue.set(capabilityId, waiting);
    else stateChangeQueue.delete(capabilityId);
  }
  if (!stateChangeQueue.size) clearQueue();
}
