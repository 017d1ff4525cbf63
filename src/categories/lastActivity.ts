/*
 * Finds the latest change among the devices of a home category and turns it into the category's
 * summary line. The times of the listed devices are reduced to the latest one with its device;
 * buildLastActivityData adds the names, the status word, the clock and the language to it, and
 * getLastActivitySummary makes the text from that data without looking up the device again. Times
 * are in milliseconds, and 0 stands for "no change yet" throughout. An undefined result means
 * something else: there was no device to look at.
 */
import { getCapability, getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { currentFormats, currentShcTime, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { getRecentTimeText } from '../data/domain/timeFormatting.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { activitySetOf, isAboutOpenings, predicatesOf } from './activityPredicates.ts';
import { getActivity, isLock } from './deviceActivity.ts';
import { getDeviceList } from './deviceLists.ts';
import { DeviceMemory } from './deviceMemory.ts';
import { fillIn, getCategoryStatusText, getCategoryTag, getLockText } from './statusTexts.ts';

interface LastChange {
  /** Milliseconds; 0 when nothing has changed yet. */
  lastActivity: number;
  /**
   * Set together with a time above 0, so it is missing as long as lastActivity is 0.
   */
  lastActivityDeviceId?: string;
}

/** When and where a category has changed last, as its summary line tells it. */
export interface LastActivityData extends LastChange {
  /**
   * Taken when the data is built; how recent the change is gets judged against this moment, not
   * against the time of drawing.
   */
  actualDate: Dayjs;
  /**
   * Converted from 0 as well when nothing has changed, so look at lastActivity before showing it.
   */
  lastActivityDate: Dayjs;
  deviceName: string;
  locationName: string;
  /**
   * Empty for a device whose state is known but has nothing to do with the category.
   */
  status: string;
  timeFormat: string;
  language: string;
}

const motionSensor = 'MotionDetectionSensor';

/** In milliseconds; 0 when nothing has changed yet. */
function getLastChange(device: Device, category: CategoryRecord): number {
  const { id } = device;
  // Such a device counts as unchanged, whatever its other states say, so it can't become the
  // category's latest.
  if (isAboutOpenings(category) && !getActivity(category, device).hasMatchingCapability) return 0;
  const set = activitySetOf(category);
  // With an empty list here, a device with a motion sensor counts by the states of that sensor
  // alone.
  const said = set === 'DeviceActive' ? [] : predicatesOf(set, id);
  // These change all the time, whatever happens.
  const readings = category.CategoryId === 'ClimateId' ? [] : ['temperature', 'humidity'];
  // Asked of the whole device, because the stricter rule below then applies to all its
  // capabilities, not just to the sensor's.
  const isDetector = Boolean(getCapabilityByDeviceIdAndCapabilityType(id, motionSensor));
  const times = getStatesForDevice(id).flatMap(({ capabilityId, state }) => {
    // A motion detector also measures the light, all the time. It may be part of a lamp.
    const isActivity = (name: string) =>
      !readings.includes(name) &&
      (!isDetector ||
        getCapability(capabilityId)?.type === motionSensor ||
        said.some((tests) => Object.hasOwn(tests, name)));
    // Each property yields a number, and 0 if it doesn't count. Outside the climate category, a
    // lamp without a motion sensor whose temperature changed at 2000 and whose switch changed at
    // 1000 gives 0 and 1000, so 1000 wins.
    return state
      .flatMap(({ stateEntity }) => Object.entries(stateEntity))
      .map(([name, told]) => (told?.lastChanged && isActivity(name) ? Date.parse(told.lastChanged) : 0));
  });
  // The leading 0 covers a device without states: Math.max of nothing would be -Infinity.
  return Math.max(0, ...times);
}

/**
 * An empty device list gives undefined, a list in which nothing has changed gives lastActivity 0
 * without an id. Callers tell the two apart. Without a memory from the caller, a new one serves
 * this call alone.
 */
export function getLastActivityDeviceData(
  category: CategoryRecord,
  option: StatusOption = {},
  memory = new DeviceMemory(),
): LastChange | undefined {
  const list = getDeviceList(category.CategoryId, option);
  if (!list.length) return undefined;
  const latest: LastChange = { lastActivity: 0 };
  const times = memory.about('lastChange', list, (device) => getLastChange(device, category));
  // The index leads from a time back to its device, so the times must keep the order of the list.
  // As the comparison is strict, the first of equal times wins: 0, 500, 500 picks the second
  // device.
  for (const [index, time] of times.entries()) {
    if (time > latest.lastActivity)
      Object.assign(latest, { lastActivity: time, lastActivityDeviceId: list[index]!.id });
  }
  return latest;
}

/** Nothing of a device that is neither on nor off, nor open or closed. */
function getStatusText(category: CategoryRecord, device: Device | undefined): string {
  // Nothing has changed, or the device is no longer in the cache: the line then takes the word for
  // inactive, "Closed" for openings and "Off" otherwise.
  if (!device) return getCategoryStatusText(category, false);
  const { isOn, isUnknown, hasMatchingCapability } = getActivity(category, device);
  // An unknown device passes this test and still gets a word, the one that its isOn stands for.
  if (!isUnknown && !hasMatchingCapability) return '';
  return isLock(category, device) ? getLockText(isOn) : getCategoryStatusText(category, isOn);
}

/** Nothing when the category's line looks at no device. */
export function buildLastActivityData(
  category: CategoryRecord,
  option: StatusOption = {},
  memory?: DeviceMemory,
): LastActivityData | undefined {
  const latest = getLastActivityDeviceData(category, option, memory);
  if (!latest) return undefined;
  const { lastActivity, lastActivityDeviceId: id } = latest;
  // The id may be set while the cache has no such device. The names are then still asked for by
  // id, but the status falls back to the inactive word.
  const device = id ? entityCache.devices.get(id) : undefined;
  return {
    ...latest,
    actualDate: currentShcTime(),
    lastActivityDate: toShcTime(lastActivity),
    deviceName: id ? getDeviceName(id) : '',
    locationName: (id && getLocationNameForDevice(id)) || '',
    status: getStatusText(category, device),
    timeFormat: currentFormats().hour,
    language: languageService.getCurrentLanguage(),
  };
}

export function getLastActivitySummary(category: CategoryRecord, data: LastActivityData): string {
  const { lastActivity, actualDate, lastActivityDate, deviceName, locationName, status } = data;
  // Has to come first: the date would otherwise be that of millisecond 0.
  if (!lastActivity) return coreLocalise('NoLastActivitySummaryTag');
  const time =
    getRecentTimeText(lastActivityDate, actualDate) ??
    lastActivityDate.format(currentFormats().timeWithoutAMPM);
  // The tag is built from the category, such as "DoorsIdLastActivitySummaryTag", and a category
  // outside the default ones uses that of "ClimateId". fillIn escapes the names and lowers the
  // first letter of the status, so "Open" reads "open" in the line.
  return fillIn(getCategoryTag(category, 'LastActivitySummaryTag'), {
    deviceName,
    locationName,
    time,
    status,
  });
}
