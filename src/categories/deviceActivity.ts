import { getCapability } from '../data/domain/capabilityHelpers.ts';
import { isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getUnderlyingDeviceIds } from '../data/domain/deviceHelpers.ts';
import { isSilent } from '../data/domain/silentDevices.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { CapabilityState, CapabilityStateEntry, Device, StateValue } from '../records/records.ts';
import { activitySetOf, isAboutOpenings, predicatesOf } from './activityPredicates.ts';
import { DeviceMemory } from './deviceMemory.ts';

export interface CurrentActivity {
  hasMatchingCapability: boolean;
  isOn: boolean;
  /** Of the last state looked at: the active one, if there is one. */
  value?: any;
  isUnknown: boolean;
  /** Its words may still be understood by another test. */
  hasOwnWords?: boolean;
  /** All states of the capability that the active state belongs to. */
  states?: CapabilityState[];
}

/** A device that groups others speaks by what it has in common with them, any other by its own capabilities. */
function speaksForDevice({ id, capabilityId }: CapabilityStateEntry): boolean {
  const capability = getCapability(capabilityId);
  const isCommon = Boolean(capability?.config?.underlyingCapabilityIds);
  return (
    capability !== undefined && isCommon === getUnderlyingDeviceIds(entityCache.devices.get(id)).length > 0
  );
}

const findState = (deviceId: string, name: string): StateValue | undefined =>
  getStatesForDevice(deviceId)
    .flatMap(({ state }) => state)
    .find(({ stateEntity }) => stateEntity[name])?.stateEntity[name];

const isWindow = ({ tags }: Device): boolean => tags?.typeCategory === 'TCWindowId';

/**
 * Known to be locked or not, and with nothing else to say. What can be open is a door, which speaks as a lock only while it
 * is closed and not locked. Few windows are ever locked.
 */
export function isLock(category: CategoryRecord, device: Device): boolean {
  const isLocked = findState(device.id, 'lockState')?.value;
  if (!isAboutOpenings(category) || typeof isLocked !== 'boolean') return false;
  const { isOn, isUnknown, hasMatchingCapability } = isDeviceActive(device.id, 'Opening');
  if (!isUnknown && !hasMatchingCapability) return true;
  return !isUnknown && !isOn && !isLocked && !isWindow(device);
}

/** The text for several of them. */
export type OpeningGroup = 'WindowsDevicesTag' | 'DoorsDevicesTag' | 'LocksDevicesTag';

/** Nothing for what is in the category without being one of them, such as a shutter, which is up all day. */
export function openingGroupOf(category: CategoryRecord, device: Device): OpeningGroup | undefined {
  if (isLock(category, device)) return 'LocksDevicesTag';
  if (isWindow(device)) return 'WindowsDevicesTag';
  if (findState(device.id, 'isOpen')) return 'DoorsDevicesTag';
  // A doorbell may be used as a door, but has nothing to open.
  if (isCameraDevice(device.id)) return undefined;
  if (device.tags?.typeCategory === 'TCDoorId') return 'DoorsDevicesTag';
  // Anything else may be a gate that tells in words of its own that it is open.
  const isMute = !getStatesForDevice(device.id).length;
  return isMute || findState(device.id, 'shutterLevel') ? undefined : 'DoorsDevicesTag';
}

export function isDeviceActive(deviceId: string, set = 'DeviceActive'): CurrentActivity {
  const activity: CurrentActivity = { hasMatchingCapability: false, isOn: false, isUnknown: false };
  const entries = getStatesForDevice(deviceId);
  if (!entries.length) return { ...activity, isUnknown: true };
  for (const tests of predicatesOf(set, deviceId)) {
    for (const entry of entries) {
      for (const [name, state] of entry.state.flatMap(({ stateEntity }) => Object.entries(stateEntity))) {
        if (!Object.hasOwn(tests, name) || !speaksForDevice(entry)) continue;
        const value = state?.value ?? undefined;
        const isOn = value !== undefined && tests[name]!(value, getCapability(entry.capabilityId)?.type);
        if (isOn === undefined) {
          activity.hasOwnWords = true;
          continue;
        }
        activity.hasMatchingCapability = value !== undefined;
        activity.value = value;
        activity.isUnknown ||= value === undefined;
        if (isOn) return { ...activity, isOn, states: entry.state };
      }
    }
    if (activity.hasMatchingCapability || activity.isUnknown) return activity;
  }
  return activity;
}

/** What a category says of one of its devices. */
export const getActivity = (category: CategoryRecord, device: Device): CurrentActivity =>
  isDeviceActive(device.id, isLock(category, device) ? 'Unlocked' : activitySetOf(category));

export interface CategoryDeviceStatus {
  activeDevices: Device[];
  /** Known to be off or closed. */
  inactiveDevices: Device[];
  /** Of any other device. */
  isUnknown: boolean;
  /** One says nothing that the app understands. */
  hasOwnWords: boolean;
}

/** Sets by which a device that doesn't answer is left out: somebody has cut off the lamp at the wall. */
const withoutSilent = ['DeviceActive', 'SwitchedOn'];

/**
 * `isCounted` picks the devices to look at; without it all count. A window that doesn't answer may be open by now, and a
 * room damp: only what it told last of these stands.
 */
export function getStatusOfDevices(
  list: readonly Device[],
  set = 'DeviceActive',
  memory = new DeviceMemory(),
  isCounted: (device: Device) => boolean = () => true,
): CategoryDeviceStatus {
  const status: CategoryDeviceStatus = {
    activeDevices: [],
    inactiveDevices: [],
    isUnknown: false,
    hasOwnWords: false,
  };
  const activities = memory.about(set, list, ({ id }) => isDeviceActive(id, set));
  for (const [index, { isOn, isUnknown, hasMatchingCapability, hasOwnWords }] of activities.entries()) {
    const device = list[index]!;
    if (!isCounted(device)) continue;
    const isLost = (isUnknown || hasMatchingCapability || hasOwnWords) && isSilent(device);
    if (isLost && withoutSilent.includes(set)) continue;
    if (isOn) status.activeDevices.push(device);
    else if (isUnknown || isLost) status.isUnknown = true;
    else if (hasMatchingCapability) status.inactiveDevices.push(device);
    else if (hasOwnWords) status.hasOwnWords = true;
  }
  return status;
}
