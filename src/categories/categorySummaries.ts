/*
 * Works out the line shown below a category's name, as markup with an optional tone.
 * getCategoryLine first settles the default and loading cases, then uses the type of the stored
 * status option to pick a function from the summaries table. These functions share one signature:
 * they take a Subject and return text, a toned line, or undefined to ask for the default line. The
 * optional DeviceMemory is only handed through to the status queries, while device lists and
 * states are looked up afresh from the option. Apart from deviceStatus, which may reset the
 * category's option, the functions here only read.
 */
import { isNil, uniq } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { currentFormats, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { isSilent } from '../data/domain/silentDevices.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryStatus } from '../data/storage/homepage.ts';
import { log } from '../log/log.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise, formatDecimal, metadataLocalise } from '../text/localisationHelpers.ts';
import { readingText } from '../text/localizedNumbers.ts';
import { type ActivitySet, activitySetOf } from './activityPredicates.ts';
import { setDefaultCategoryStatusOption } from './categoryOptionDefaults.ts';
import { getChosenDeviceSummary } from './chosenDeviceSummary.ts';
import {
  type CategoryDeviceStatus,
  type CurrentActivity,
  getStatusOfDevices,
  isDeviceActive,
  type OpeningGroup,
  openingGroupOf,
} from './deviceActivity.ts';
import { getDeviceList, getDevicesToWarnOf } from './deviceLists.ts';
import { DeviceMemory } from './deviceMemory.ts';
import { getLastActivitySummary, type LastActivityData } from './lastActivity.ts';
import { fillIn, getCategoryStatusText, getCategoryTag, nameAndRoom } from './statusTexts.ts';

const { internalStateId, internalStates, html } = staticConfig.generalStatic;

/** What a line is worked out from. The result is markup; nothing stands for the default line. */
interface Subject {
  category: CategoryRecord;
  /**
   * Has a type whenever a summary runs, because getCategoryLine picks the function by it. Which
   * other fields matter depends on that type.
   */
  option: StatusOption;
  status: CategoryStatus;
  lastActivityData?: LastActivityData;
  memory?: DeviceMemory;
}

/** As markup, with what an eye should catch without reading. */
export interface CategoryLine {
  /**
   * Several lines may be joined in here by a break element, so escaping the text would show the
   * tags.
   */
  text: string;
  /** Something is on or open, or needs a look. */
  tone?: 'active' | 'warning';
}
/**
 * Undefined makes getCategoryLine fall back to the device count. An empty string does not, so a
 * summary can leave the line blank on purpose.
 */
type Summary = (subject: Subject) => string | CategoryLine | undefined;

/** How many devices there are. */
export function getDefaultSummary({ CategoryId, EmptyState, localization }: CategoryRecord): string {
  // Asked with an empty option, so the count does not depend on the status option that is chosen.
  const deviceCount = getDeviceList(CategoryId, {}).length;
  if (!deviceCount) return metadataLocalise(localization, EmptyState?.Title);
  return fillIn(deviceCount === 1 ? 'SingleDeviceAvailableTag' : 'MultipleDevicesAvailableTag', {
    deviceCount,
  });
}

/**
 * An unknown state counts as something to tell, so it leads to a text of its own and not to the
 * default line.
 */
const hasNothingToTell = ({ activeDevices, inactiveDevices, isUnknown }: CategoryDeviceStatus): boolean =>
  !activeDevices.length && !inactiveDevices.length && !isUnknown;

const active = (text: string): CategoryLine => ({ text, tone: 'active' });

const loadingText = (): string => coreLocalise('categoryStatusStillLoadingTag') + html.ANIMATED_DOTS;

/** The one by its name, several by their number. */
const tellWhich = ([first, ...others]: readonly Device[], deviceTag: string, status: string): string =>
  others.length
    ? fillIn('MultipleDevicesActiveTag', { activeCount: others.length + 1, deviceTag, status })
    : fillIn('SingleDeviceActiveTag', { ...nameAndRoom(first!), status });

const activeDevices: Summary = ({ category, option, memory }) => {
  const list = getDeviceList(category.CategoryId, option);
  // Windows, doors and locks share this category and need a line per group, which the single
  // sentence below can't give.
  if (category.CategoryId === 'DoorsId') return openings(category, list, memory);
  const found = getStatusOfDevices(list, activitySetOf(category), memory);
  if (hasNothingToTell(found)) return undefined;
  const { activeDevices: on, inactiveDevices: off, isUnknown, hasOwnWords } = found;
  const status = getCategoryStatusText(category, on.length > 0);
  const deviceTag = coreLocalise(getCategoryTag(category, 'DevicesTag'));
  if (on.length) {
    // "All" is claimed only when nothing contradicts it. Three on and none off gives the "all"
    // text; three on and one off, or one unknown, gives the number 3. A single device is named
    // instead.
    const isAll = on.length > 1 && !off.length && !isUnknown && !hasOwnWords;
    return active(
      isAll ? fillIn('AllDevicesActiveTag', { deviceTag, status }) : tellWhich(on, deviceTag, status),
    );
  }
  // Reached only when none is on: one device known to be on outweighs others that are unknown.
  if (isUnknown) return coreLocalise('UnknownState');
  // With hasOwnWords, "none" would claim too much, so only the devices known to be off are told.
  // That list can't be empty here: nothing is on or unknown, and hasNothingToTell has already been
  // ruled out.
  return hasOwnWords
    ? tellWhich(off, deviceTag, status)
    : fillIn('NoDevicesActiveTag', { deviceTag, status });
};

/** One line for the windows and one for the doors. An unlocked lock takes the place of doors that are closed. */
function openings(
  category: CategoryRecord,
  list: readonly Device[],
  memory = new DeviceMemory(),
): CategoryLine | undefined {
  // Runs parallel to list: groups[i] belongs to list[i]. statusOf matches the two by index, so
  // list must keep its order and length.
  const groups = memory.about('group', list, (device) => openingGroupOf(category, device));
  const statusOf = (group: OpeningGroup, set?: ActivitySet) => {
    const members = new Set(list.filter((_, index) => groups[index] === group));
    const status = getStatusOfDevices(list, set ?? activitySetOf(category), memory, (device) =>
      members.has(device),
    );
    // Counts the whole group, including members that are neither active nor inactive. lineOf needs
    // it to tell whether "all closed" holds.
    return { ...status, count: members.size };
  };
  // Must be known before lineOf runs, since an unlocked lock changes what is said of the doors.
  const { activeDevices: unlocked } = statusOf('LocksDevicesTag', 'Unlocked');
  // Shared with lineOf, which raises it for anything open and never lowers it. Read it only after
  // the lines are built.
  let needsLook = unlocked.length > 0;
  const lineOf = (group: OpeningGroup): string[] => {
    const { activeDevices: open, inactiveDevices: closed, isUnknown, count } = statusOf(group);
    const deviceTag = coreLocalise(group);
    needsLook ||= open.length > 0;
    if (open.length) return [tellWhich(open, deviceTag, coreLocalise('Open'))];
    // Stands before the unknown check, so with a lock unlocked, doors in an unknown state are left
    // out as well as closed ones. Open doors have already returned above.
    if (group === 'DoorsDevicesTag' && unlocked.length) return [];
    if (isUnknown) return [coreLocalise('UnknownState')];
    // Covers an empty group and one where no member gave a state that is understood.
    if (!closed.length) return [];
    const status = coreLocalise('Closed');
    // One may speak in words that only its plug-in understands.
    if (closed.length < count) return [tellWhich(closed, deviceTag, status)];
    // Used for a single member too: one window that is closed gives closed.length 1 and count 1,
    // so it gets the "all" text.
    return [fillIn('AllDevicesActiveTag', { deviceTag, status })];
  };
  const lines = [...lineOf('WindowsDevicesTag'), ...lineOf('DoorsDevicesTag')];
  if (unlocked.length) {
    lines.push(tellWhich(unlocked, coreLocalise('LocksDevicesTag'), coreLocalise('unlocked')));
  }
  if (!lines.length) return undefined;
  // Windows and doors may both be unknown, which gives the same sentence twice; uniq keeps one.
  return { text: uniq(lines).join('<br/>'), tone: needsLook ? 'active' : undefined };
}

const warnings: Summary = ({ category, option, memory }) => {
  const list = getDevicesToWarnOf(category.CategoryId, option);
  let isUnknown = false;
  let canTell = false;
  // The order of warningList is the priority: the first set with an active device decides the
  // line, and later sets are not looked at. Without a list, canTell stays false and the default
  // line is shown.
  for (const set of option.warningList ?? []) {
    const found = getStatusOfDevices(list, set, memory);
    const [first] = found.activeDevices;
    if (first) {
      const { locationName } = nameAndRoom(first);
      return {
        text: fillIn('WarningTag', { warningType: coreLocalise(set), locationName }),
        tone: 'warning',
      };
    }
    // Gathered over the sets, so "all is good" needs every set to be known. A warning found in a
    // later set still beats an unknown one before it.
    isUnknown ||= found.isUnknown;
    canTell ||= !hasNothingToTell(found);
  }
  if (!canTell) return undefined;
  return coreLocalise(isUnknown ? 'UnknownState' : 'AllIsGoodTag');
};

/**
 * Serves its own option type and is also the last resort of deviceStatus, which passes its Subject
 * on unchanged.
 */
const lastActivity: Summary = ({ category, lastActivityData }) => {
  if (!lastActivityData) return undefined;
  // An event may have told how bright it is, and nothing of the last motion.
  const isUnknown = !lastActivityData.lastActivity && isUnread('capabilityStates');
  return isUnknown ? loadingText() : getLastActivitySummary(category, lastActivityData);
};

/** What the meters show together: some count up, others down. One that isn't known leaves no sum. */
const aggregate: Summary = ({ category, option }) => {
  const { capabilities: { positive = [], negative = [] } = {}, states = [], tag } = option;
  // Undefined means that no matching state was found, which is not the same as a sum of 0: the
  // first gives the default line, the second is shown as a value.
  let total: number | undefined;
  for (const device of getDeviceList(category.CategoryId, option)) {
    for (const { capabilityType = '', state: entries } of getStatesForDevice(device.id)) {
      // A type found in both lists counts as positive. With 500 from a positive capability and 200
      // from a negative one, the total is 300.
      const sign = positive.includes(capabilityType) ? 1 : negative.includes(capabilityType) ? -1 : 0;
      if (!sign) continue;
      for (const [name, state] of entries.flatMap(({ stateEntity }) => Object.entries(stateEntity))) {
        if (!states.includes(name)) continue;
        // A value may arrive as text.
        const share = isSilent(device) ? NaN : Number.parseFloat(state?.value);
        // NaN survives every later addition, so a single silent device or unreadable value makes
        // the whole total unknown, whatever the order.
        total = (total ?? 0) + sign * share;
      }
    }
  }
  if (total === undefined) return undefined;
  return Number.isNaN(total) ? coreLocalise('UnknownState') : fillIn(tag!, { value: formatDecimal(total) });
};

const sunEvent = (tag: string, { states, value }: CurrentActivity): string => {
  // By day the next event is the sunset. A missing isDay counts as night and gives the sunrise.
  const isDay = states?.some(({ stateEntity }) => stateEntity.isDay?.value);
  return fillIn(tag, {
    event: coreLocalise(isDay ? 'Sunset' : 'Sunrise'),
    time: toShcTime(value).format(currentFormats().hour),
  });
};

/** The devices whose state a category may show as its own. */
export const getCandidates = ({ CategoryId }: CategoryRecord, { device, service }: StatusOption) =>
  getDeviceList(CategoryId, { include: device === undefined ? [] : [device], service });

function firstReading(candidates: readonly Device[], set: string | undefined): CurrentActivity | undefined {
  for (const device of candidates) {
    const activity = isDeviceActive(device.id, set);
    // Unknown, unmatched and silent devices are passed over, so a later candidate can still supply
    // the reading. The first usable one in list order wins.
    if (!activity.isUnknown && activity.hasMatchingCapability && !isSilent(device)) return activity;
  }
  return undefined;
}

const deviceStatus: Summary = (subject) => {
  const { category, option, status } = subject;
  const { device, tag, service } = option;
  const candidates = getCandidates(category, option);
  const reading = firstReading(candidates, device);
  if (reading && device === 'OutdoorModule') return fillIn(tag!, { value: readingText(reading.value) });
  if (reading && device === 'SunriseSunsetSensor') return sunEvent(tag!, reading);
  // A reading of another kind has no wording here, so the default line takes over.
  if (reading) return undefined;
  if (!service || device === 'OutdoorModule') return coreLocalise('UnknownState');
  if (device !== 'SunriseSunsetSensor') return undefined;
  // Written only when it helps, for each write draws this line anew.
  if (!candidates.length && status.StatusOption !== category.StatusOptions?.Default) {
    setDefaultCategoryStatusOption(category);
  }
  // Only a sunrise sensor without a usable reading gets this far.
  return lastActivity(subject);
};

const chosenDevice: Summary = ({ category, status }) =>
  status.DeviceId ? getDeviceSummary(category, status.DeviceId) : undefined;

export function getDeviceSummary(category: CategoryRecord, deviceId: string): string {
  const device = entityCache.devices.get(deviceId);
  if (!device) {
    log.warn(
      `[getDeviceSummary] Device ${deviceId} not found. Getting Default Summary for category ${category.CategoryId}`,
    );
  }
  // A missing device and one with nothing to tell both end in the device count, so callers always
  // get a string.
  return (device && getChosenDeviceSummary(category, device)) ?? getDefaultSummary(category);
}

/** Whether the family is at home. */
const myStates: Summary = ({ category, option }) => {
  const homeAway = getDeviceList(category.CategoryId, option).find(
    ({ id, tags }) => tags?.[internalStateId] === internalStates.homeAway && getStatesForDevice(id).length,
  );
  // Blank on purpose: undefined would bring up the device count.
  if (!homeAway) return '';
  // The search above accepts only a device with at least one state, so index 0 exists. Its entries
  // may still be empty, which leaves value undefined.
  const [first] = getStatesForDevice(homeAway.id)[0]!.state;
  const value = first && Object.values(first.stateEntity)[0]?.value;
  // Tested before truthiness, because false is a real answer, "away", while null or undefined is
  // none.
  if (isNil(value)) return coreLocalise('UnknownState');
  return coreLocalise(value ? 'HomeStateTag' : 'AwayStateTag');
};

/**
 * The Record type demands an entry for each option type, so a new type won't compile until it has
 * a summary here.
 */
const summaries: Record<NonNullable<StatusOption['type']>, Summary> = {
  ActiveDevices: activeDevices,
  Warnings: warnings,
  LastActivity: lastActivity,
  Aggregate: aggregate,
  DeviceStatus: deviceStatus,
  Device: chosenDevice,
  MyStatesSummary: myStates,
};

/** The home was opened without its states, and no event has told one of these devices. After a pause the phone knows them. */
const isUntold = ({ CategoryId }: CategoryRecord): boolean =>
  isUnread('capabilityStates') &&
  !getDeviceList(CategoryId, {}).some(({ id }) => getStatesForDevice(id).length);

/** What stands below the name of a category. */
export function getCategoryLine(
  category: CategoryRecord,
  status: CategoryStatus | undefined,
  deviceCount: number,
  lastActivityData: LastActivityData | undefined,
  statesLoaded: boolean,
  memory?: DeviceMemory,
): CategoryLine {
  // Comes before the loading check, so a category without devices shows its empty text at once and
  // never the dots.
  if (!status || !deviceCount) return { text: getDefaultSummary(category) };
  if (!statesLoaded || isUntold(category)) return { text: loadingText() };
  // The stored name may match no option. The empty object then has no type, and the default line
  // is shown.
  const option: StatusOption = category.StatusOptions?.Options?.[status.StatusOption ?? ''] ?? {};
  const summary = option.type ? summaries[option.type] : undefined;
  const line =
    summary?.({ category, option, status, lastActivityData, memory }) ?? getDefaultSummary(category);
  return typeof line === 'string' ? { text: line } : line;
}

/** Its text alone. @public */
export const getCategorySummary = (...values: Parameters<typeof getCategoryLine>): string =>
  getCategoryLine(...values).text;
