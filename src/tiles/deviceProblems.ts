import { isNil } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import type { StateValue } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';

const { DeviceReadyStates, CapabilityReadyStates } = staticConfig.generalStatic;

/** State name → its value when all is well; a number is the highest bad one. */
const goodValues = new Map<string, unknown>(
  [
    DeviceReadyStates.InclusionState,
    DeviceReadyStates.ConfigurationState,
    DeviceReadyStates.Reachability,
    DeviceReadyStates.BatteryStatus,
    CapabilityReadyStates.BatteryStatus,
  ].map(({ name, value }) => [name, value]),
);

export interface DeviceProblem {
  /** Of the state. */
  name: string;
  time: number;
}

const timeOf = (text: string | undefined): number => (text ? Date.parse(text) : Date.now());

const hasValue = (state: StateValue | undefined): state is StateValue => !isNil(state?.value);

const isBad = (value: unknown, good: unknown): boolean =>
  typeof good === 'number' ? Number(value) <= good : value !== good;

/** A state of the device itself hides those of its capabilities with the same name. */
function statesNamed(deviceId: string, name: string): StateValue[] {
  const own = entityCache.deviceConfigs.get(deviceId)?.[name];
  if (hasValue(own)) return [own];
  return getStatesForDevice(deviceId)
    .flatMap(({ state }) => state.map(({ stateEntity }) => stateEntity[name]))
    .filter(hasValue);
}

const latest = <T>(list: T[], timeIn: (entry: T) => number): T | undefined =>
  list.reduce<T | undefined>(
    (best, entry) => (best && timeIn(best) >= timeIn(entry) ? best : entry),
    undefined,
  );

const getNewestProblem = (deviceId: string): DeviceProblem | undefined =>
  latest(
    [...goodValues].flatMap(([name, good]) =>
      statesNamed(deviceId, name)
        .filter(({ value }) => isBad(value, good))
        .map(({ lastChanged }) => ({ name, time: timeOf(lastChanged) })),
    ),
    ({ time }) => time,
  );

/** What a tile says below its device: its newest problem, or the message that marks it. */
export function getNotice(
  deviceId: string,
  indicators: MessageRecord[] | undefined,
): { problem?: DeviceProblem; message?: MessageRecord } {
  const problem = getNewestProblem(deviceId);
  const message = latest(indicators ?? [], (record) => timeOf(record.message.timestamp));
  if (!message) return { problem };
  // The message says the same in better words.
  const isSaid =
    problem?.name === DeviceReadyStates.Reachability.name &&
    getIdFromLinkPath(message.message.type) === 'DeviceUnreachable';
  const isNewer = problem && !isSaid && problem.time > timeOf(message.message.timestamp);
  // Once somebody has seen to an alarm, it says nothing of how the device is now.
  const isForced = message.metaData.ForceIndicator && !message.message.read;
  return isNewer && !isForced ? { problem } : { message };
}
