import { uniq } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device, StateMap } from '../../records/records.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getCapability, getDeviceCapabilityArray } from './capabilityHelpers.ts';
import { getUnderlyingDeviceIds, isVrcc } from './deviceHelpers.ts';
import { isUnread } from './unreadParts.ts';

const { capabilityConfigs, deviceConfigs } = entityCache;
const { InclusionState, Reachability } = staticConfig.generalStatic.DeviceReadyStates;

/** By record, for these are asked at each event, and a room may have many. */
const sourcesOf = new WeakMap<Device, { revision: number; ids: string[] }>();

/** A window sensor belongs to the room climate, too, but tells it no temperature. */
function findSourceIds(climate: Device): string[] {
  const owners = getDeviceCapabilityArray(climate.id)
    .flatMap(({ config }) => config?.underlyingCapabilityIds?.split(',') ?? [])
    .map((link) => getCapability(getIdFromLinkPath(link))?.id)
    .filter((id) => id !== undefined);
  return owners.length ? uniq(owners) : getUnderlyingDeviceIds(climate);
}

/** The devices that a room climate gets its values from. Any other device speaks for itself. */
function getSourceIds(device: Device): string[] {
  if (!isVrcc(device)) return [];
  const { revision } = capabilityConfigs;
  let found = sourcesOf.get(device);
  if (found?.revision !== revision) {
    found = { revision, ids: findSourceIds(device) };
    sourcesOf.set(device, found);
  }
  return found.ids;
}

export const getStatesBehind = (device: Device): (StateMap | undefined)[] =>
  getSourceIds(device).map((id) => deviceConfigs.get(id));

/** Whose state could not be read may well work, also when an event has told something else of it. */
const isWorking = (states: StateMap | undefined): boolean =>
  Boolean(states?.[Reachability.name]?.value ?? isUnread('deviceStates')) &&
  states?.[InclusionState.name]?.value !== 'FactoryReset';

/** A room climate that nobody tells anything. Before the first states have come, that is true of each. */
export const isWithoutSource = (device: Device): boolean =>
  isVrcc(device) && !getSourceIds(device).some((id) => isWorking(deviceConfigs.get(id)));

/** Its battery is empty, or somebody has cut it off at the wall. It keeps the states that it told last. */
export const isSilent = (device: Device): boolean =>
  deviceConfigs.get(device.id)?.[Reachability.name]?.value === false || isWithoutSource(device);
