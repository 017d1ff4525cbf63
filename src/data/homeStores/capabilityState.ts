import { isEqual, isNil, mapValues } from 'es-toolkit';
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
import { getCapability } from '../domain/capabilityHelpers.ts';
import { getCapabilityStateByName, getPropertyStateName } from '../domain/capabilityStateHelpers.ts';
import { isShcClassic } from '../domain/currentShc.ts';
import { getDeviceByCapabilityId } from '../domain/deviceHelpers.ts';
import { isConnectionOpen, replaceConnection } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { getCapabilityState, getAllCapabilityStatesByDevice } from '../transport/homeOperations.ts';
import { type Asked, isReportedSince, noteReport, withMoment } from './stateReports.ts';
import { getInput, hasOrdered } from './taps.ts';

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
function keepNewerChanges({ capabilityId, state }: CapabilityStateEntry, askedAt: number): void {
  const cached = entityCache.deviceStates.firstBy('capabilityId', capabilityId)?.state;
  if (!cached) return;
  for (const [position, loaded] of state.entries()) {
    const name = getPropertyStateName(loaded.stateEntity)!;
    const known = getCapabilityStateByName(cached, name);
    if (!known) continue;
    const reported = known.stateEntity[name]!;
    if (isReportedSince(askedAt, capabilityId, name)) {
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

let isNewsExpected = false;

/** What was switched while the event stream was closed is told by the next answer alone. */
export const expectNewStates = (): void => void (isNewsExpected = true);

/** Somebody may have switched a device while the phone could not hear of it. */
export const areStatesOld = (): boolean => isNewsExpected || !isConnectionOpen();

/** Puts freshly loaded entries in place of all cached ones. */
export function replaceCapabilityStates({ answer, askedAt }: Asked<EntityState[]>): void {
  isNewsExpected = false;
  const entries = getCapabilityStates(answer);
  for (const entry of entries) keepNewerChanges(entry, askedAt);
  entityCache.deviceStates.set(entries);
}

/** The same for what the devices tell of themselves. */
export function replaceDeviceStates({ answer, askedAt }: Asked<EntityState[]>): void {
  const withNewerChanges = ({ id, state }: EntityState): EntityState => {
    const known = entityCache.deviceConfigs.get(id);
    const newest = (loaded: StateValue, name: string) =>
      (isReportedSince(askedAt, id, name) && known?.[name]) || loaded;
    return { id, state: mapValues(state, newest) };
  };
  systemActions.setDeviceStates(answer.map(withNewerChanges));
}

/** The cached entry; made when a device lists the capability. */
export function getOrMakeEntry(capabilityId: string): CapabilityStateEntry | undefined {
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

export const warnOfUnknown = (capabilityId: string): void =>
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
  noteReport(capabilityId, properties ?? {});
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
    const before = state.stateEntity[name]!.value;
    // The answer to an earlier one of several taps: the last of them still waits.
    if (state.pending && value !== state.targetValue && state.askedBefore?.includes(value)) {
      state.stateEntity[name] = { value, lastChanged };
      continue;
    }
    const isOver =
      typeof value === 'number'
        ? !state.pending && !(distanceToTarget(state, value) < distanceToTarget(state, before))
        : !state.pending || value !== before;
    if (before === state.targetValue || isOver) state.targetValue = value;
    // A refusal may tell the old state once and no more. A shutter tells where it starts from, and is under way for longer.
    if (value === state.targetValue || typeof value === 'number') {
      clearTimeout(state.timeout);
      delete state.timeout;
    }
    state.pending = false;
    state.stateEntity[name] = { value, lastChanged };
  }
  return entry;
}

/**
 * Whether a field only tells what the home says. Until the device has obeyed, that is the old value, or the first of two that
 * were asked for: then only a new tap may mean it.
 */
export function isAlreadySo(capabilityId: string, wanted: Record<string, unknown>): boolean {
  const states = entityCache.deviceStates.firstBy('capabilityId', capabilityId)?.state;
  const input = getInput();
  const isNewTap = input !== undefined && !hasOrdered(input);
  return Object.entries(wanted).every(([name, value]) => {
    const known = getCapabilityStateByName(states, name);
    // A field has made a text of a number.
    return known && !(known.pending && isNewTap) && String(known.stateEntity[name]!.value) === String(value);
  });
}

/** For an order whose report may have been lost: asks the home what has become of it, or of the `named` state alone. */
export async function askForReport(capabilityId: string, named?: string): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  const asked = await withMoment(() => getCapabilityState(capabilityId)).catch(() => undefined);
  if (!asked?.answer || !isSameUser()) return;
  const states = entityCache.deviceStates.firstBy('capabilityId', capabilityId)?.state;
  const known = (name: string) => getCapabilityStateByName(states, name);
  const valueOf = (name: string): unknown => known(name)?.stateEntity[name]!.value;
  const missed = Object.entries(asked.answer).filter(
    ([name, { value }]) =>
      (!named || name === named) &&
      !known(name)?.pending &&
      !isEqual(value, valueOf(name)) &&
      !isReportedSince(asked.askedAt, capabilityId, name),
  );
  if (!missed.length) return;
  // A value that nobody had read yet may be an old one.
  const isReportLost = missed.some(([name]) => !isNil(valueOf(name)));
  actions.capabilityStateChanged(capabilityId, Object.fromEntries(missed));
  if (!isReportLost) return;
  log.warn('WS: A report was lost, opening another connection');
  if (isConnectionOpen()) replaceConnection();
}

/** Marks the cached state that the copy stands for, made if nobody has read it, and rolls it back when no report comes. */
export function setPendingCapabilityState(
  copy: CapabilityState,
  targetValue: unknown,
): CapabilityState | undefined {
  const capabilityId = copy.capabilityId!;
  const entry = getOrMakeEntry(capabilityId);
  const name = getPropertyStateName(copy.stateEntity);
  if (!entry || !name) return undefined;
  const known = getCapabilityStateByName(entry.state, name);
  const state = known ?? makeState(name, {});
  if (!known) entry.state.push(state);
  clearTimeout(state.timeout);
  state.timeout = setTimeout(() => {
    cancelPending(capabilityId, state);
    void askForReport(capabilityId, name);
  }, SHORT_TIMEOUT);
  state.askedBefore = state.pending ? [...(state.askedBefore ?? []), state.targetValue] : [];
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

export const getStatesForDevice = (deviceId: string): CapabilityStateEntry[] =>
  entityCache.deviceStates.filterBy('id', deviceId);

function copyOf(
  { capabilityId }: CapabilityStateEntry,
  state: CapabilityState,
  name: string,
): CapabilityState {
  const { pending, targetValue, stateEntity } = state;
  return { ...makeState(name, stateEntity[name]!), pending: Boolean(pending), targetValue, capabilityId };
}

const isOfType = (entry: CapabilityStateEntry, type: string | undefined): boolean =>
  !type || (entry.capabilityType ??= getCapability(entry.capabilityId)?.type) === type;

/** A copy to show and to request changes with; a blank one when the device has states, but none like this. */
export function getCapabilityStateWithIdByName(
  deviceId: string,
  name: string,
  capabilityType?: string,
  capabilityId?: string,
): CapabilityState | undefined {
  const entries = getStatesForDevice(deviceId);
  if (!entries.length) return undefined;
  for (const entry of entries) {
    const state = getCapabilityStateByName(entry.state, name);
    if (!state || (capabilityId && entry.capabilityId !== capabilityId)) continue;
    if (isOfType(entry, capabilityType)) return copyOf(entry, state, name);
  }
  return makeState(name, {});
}

/** One copy for each capability of the device that has the property. */
export function getCapabilityStatesArrayWithIdByName(deviceId: string, name: string): CapabilityState[] {
  return getStatesForDevice(deviceId).flatMap((entry) => {
    const state = getCapabilityStateByName(entry.state, name);
    return state ? [copyOf(entry, state, name)] : [];
  });
}

/** Fetches the states of one capability and renews the cached values. */
export async function renewCapabilityState(capability: {
  capabilityId: string;
  type: string;
}): Promise<StateMap> {
  const { capabilityId, type } = capability;
  const { answer, askedAt } = await withMoment(() => getCapabilityState(capabilityId));
  const entry = entityCache.deviceStates.firstBy('capabilityId', capabilityId);
  if (!entry) return answer;
  entry.capabilityType = type;
  const loaded = { ...entry, state: makeStates(answer ?? {}) };
  keepNewerChanges(loaded, askedAt);
  for (const newest of loaded.state) {
    const state = getCapabilityStateByName(entry.state, getPropertyStateName(newest.stateEntity)!);
    if (!state || state === newest) continue;
    Object.assign(state.stateEntity, newest.stateEntity);
    state.targetValue = newest.targetValue;
  }
  return answer;
}

/** Fetches the states of all capabilities of a device. */
export async function updateCapabilityStatesForDevice(device?: Device): Promise<void> {
  if (!device) return;
  const isSameUser = Credentials.untilSignOut();
  const { answer, askedAt } = await withMoment(() => getAllCapabilityStatesByDevice(device.id));
  if (!isSameUser()) return;
  if (!answer) return log.warn('An error occurred when updating the capability states');
  for (const { id: capabilityId, type: capabilityType, state } of answer) {
    const entry = { id: device.id, capabilityId, capabilityType, state: makeStates(state ?? {}) };
    keepNewerChanges(entry, askedAt);
    systemActions.updateCapabilityState(capabilityId, entry);
  }
}
