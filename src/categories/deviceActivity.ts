import { isNil } from 'es-toolkit';
import { getCapability } from '../data/domain/capabilityHelpers.ts';
import { getDevicesForCategory } from '../data/domain/deviceCategoryHelpers.ts';
import { getUnderlyingDeviceIds } from '../data/domain/deviceHelpers.ts';
import { isSilent } from '../data/domain/silentDevices.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { CapabilityState, CapabilityStateEntry, Device, StateValue } from '../records/records.ts';
import { activitySetOf, predicatesOf } from './activityPredicates.ts';
import { DeviceMemory } from './deviceMemory.ts';

const { devices, devicePluginByDeviceId } = entityCache;

/** Made anew when a device or its plug-in has changed: each state event asks for the devices of each category. */
let lists = new Map<string, readonly Device[]>();
let madeOf = '';
onDeInitialize(() => lists.clear());

function keptList(key: string, make: () => readonly Device[]): readonly Device[] {
  const present = `${devices.revision} ${devicePluginByDeviceId.revision}`;
  if (present !== madeOf) {
    lists = new Map();
    madeOf = present;
  }
  let list = lists.get(key);
  if (!list) lists.set(key, (list = make()));
  return list;
}

const devicesOf = (categoryId: string): readonly Device[] =>
  keptList(categoryId, () => getDevicesForCategory(devices.getAll(), categoryId));

/** Whether a change of the device may change what the category says of itself. */
export const isOfCategory = (device: Device, categoryId: string): boolean =>
  devicesOf(categoryId).includes(device);

/** The devices that an option looks at. */
export function getDeviceList(
  categoryId: string,
  { service, include, exclude }: StatusOption,
): readonly Device[] {
  const all = () => (service ? keptList('', () => devices.getAll()) : devicesOf(categoryId));
  if (!include && (service || !exclude)) return all();
  const isWanted = ({ type }: Device) =>
    (!include || include.includes(type)) && (service || !exclude?.includes(type));
  const key = JSON.stringify([!service && categoryId, include, !service && exclude]);
  return keptList(key, () => all().filter(isWanted));
}

export interface CurrentActivity {
  hasMatchingCapability: boolean;
  isOn: boolean;
  /** Of the last state looked at: the active one, if there is one. */
  value?: any;
  isUnknown: boolean;
  /** All states of the capability that the active state belongs to. */
  states?: CapabilityState[];
}

/** A device that groups others speaks by what it has in common with them, any other by its own capabilities. */
function speaksForDevice({ id, capabilityId }: CapabilityStateEntry): boolean {
  const capability = getCapability(capabilityId);
  const isCommon = Boolean(capability?.config?.underlyingCapabilityIds);
  return capability !== undefined && isCommon === getUnderlyingDeviceIds(devices.get(id)).length > 0;
}

const findState = (deviceId: string, name: string): StateValue | undefined =>
  getStatesForDevice(deviceId)
    .flatMap(({ state }) => state)
    .find(({ stateEntity }) => stateEntity[name])?.stateEntity[name];

/** Known to be locked or not. What can be open is a door, and in other categories children may be locked out. */
export const isLock = (category: CategoryRecord, { id }: Device): boolean =>
  activitySetOf(category) === 'Opening' &&
  !isNil(findState(id, 'lockState')?.value) &&
  !findState(id, 'isOpen');

const switches = ['onState', 'onOff', 'isOn'];
const levels = ['dimLevel', 'brightness'];

/** A lamp that is off keeps the level that it had, and will have again. */
function isSwitchedOff(entries: readonly CapabilityStateEntry[]): boolean {
  const values = entries
    .flatMap(({ state }) => state)
    .flatMap(({ stateEntity }) => switches.map((name) => stateEntity[name]?.value))
    .filter((value) => value !== undefined);
  return values.length > 0 && values.every((value) => value === false);
}

export function isDeviceActive(deviceId: string, set = 'DeviceActive'): CurrentActivity {
  const activity: CurrentActivity = { hasMatchingCapability: false, isOn: false, isUnknown: false };
  const entries = getStatesForDevice(deviceId);
  if (!entries.length) return { ...activity, isUnknown: true };
  const tests = predicatesOf(set);
  for (const entry of entries) {
    for (const { stateEntity } of entry.state) {
      for (const [name, state] of Object.entries(stateEntity)) {
        const test = Object.hasOwn(tests, name) && tests[name]!;
        if (!test || !speaksForDevice(entry)) continue;
        if (name === 'lockState' && findState(deviceId, 'isOpen')) continue;
        const value = state?.value ?? undefined;
        activity.hasMatchingCapability = value !== undefined;
        activity.value = value;
        if (value === undefined) activity.isUnknown = true;
        else if (levels.includes(name) && isSwitchedOff(entries)) continue;
        else if (test(value)) return { ...activity, isOn: true, states: entry.state };
      }
    }
  }
  return activity;
}

export interface CategoryDeviceStatus {
  /** How many have something to tell, or should have. */
  telling: number;
  activeDevices: Device[];
  /** Of any device. */
  isUnknown: boolean;
  hasMatchingCapability: boolean;
}

/**
 * `isCounted` picks the devices to look at; without it all count. A lamp that doesn't answer is left out. A window may be
 * open by now, and a room damp: only what it told last of these stands.
 */
export function getStatusOfDevices(
  list: readonly Device[],
  set = 'DeviceActive',
  memory = new DeviceMemory(),
  isCounted: (device: Device) => boolean = () => true,
): CategoryDeviceStatus {
  const status: CategoryDeviceStatus = {
    telling: 0,
    activeDevices: [],
    isUnknown: false,
    hasMatchingCapability: false,
  };
  const activities = memory.about(set, list, ({ id }) => isDeviceActive(id, set));
  for (const [index, { isOn, isUnknown, hasMatchingCapability }] of activities.entries()) {
    const device = list[index]!;
    if (!isCounted(device)) continue;
    const isTelling = isUnknown || hasMatchingCapability;
    const isLost = isTelling && isSilent(device);
    if (isLost && set === 'DeviceActive') continue;
    if (isTelling) status.telling++;
    if (isOn) status.activeDevices.push(device);
    status.isUnknown ||= isUnknown || (isLost && !isOn);
    status.hasMatchingCapability ||= hasMatchingCapability;
  }
  return status;
}

export const getCategoryDeviceStatus = (
  { CategoryId }: CategoryRecord,
  set = 'DeviceActive',
  option: StatusOption = {},
  memory?: DeviceMemory,
): CategoryDeviceStatus => getStatusOfDevices(getDeviceList(CategoryId, option), set, memory);
