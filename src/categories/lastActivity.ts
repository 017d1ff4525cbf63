import { getCapability } from '../data/domain/capabilityHelpers.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { currentFormats, currentShcTime, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { getRecentTimeText } from '../data/domain/timeFormatting.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { CapabilityStateEntry, Device } from '../records/records.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { activitySetOf } from './activityPredicates.ts';
import { getDeviceList, isDeviceActive, isLock } from './deviceActivity.ts';
import { DeviceMemory } from './deviceMemory.ts';
import { fillIn, getCategoryStatusText, getLockText } from './statusTexts.ts';

interface LastChange {
  /** Milliseconds; 0 when nothing has changed yet. */
  lastActivity: number;
  lastActivityDeviceId?: string;
}

/** When and where a category has changed last, as its summary line tells it. */
export interface LastActivityData extends LastChange {
  actualDate: Dayjs;
  lastActivityDate: Dayjs;
  deviceName: string;
  locationName: string;
  status: string;
  timeFormat: string;
  language: string;
}

const motionDetectors = ['DYZ', 'DYZE'];

/** A motion detector also measures the light, all the time. */
const countsAsActivity = (deviceType: string, { capabilityId, capabilityType }: CapabilityStateEntry) =>
  !motionDetectors.includes(deviceType) ||
  (capabilityType ?? getCapability(capabilityId)?.type) === 'MotionDetectionSensor';

/** In milliseconds; 0 when nothing has changed yet. */
function getLastChange({ id, type }: Device, category: CategoryRecord): number {
  if (activitySetOf(category) === 'Opening' && !isDeviceActive(id, 'Opening').hasMatchingCapability) return 0;
  const times = getStatesForDevice(id)
    .filter((entry) => countsAsActivity(type, entry))
    .flatMap(({ state }) => state.flatMap(({ stateEntity }) => Object.values(stateEntity)))
    .map((state) => (state?.lastChanged ? Date.parse(state.lastChanged) : 0));
  return Math.max(0, ...times);
}

export function getLastActivityDeviceData(
  category: CategoryRecord,
  option: StatusOption = {},
  memory = new DeviceMemory(),
): LastChange | undefined {
  const list = getDeviceList(category.CategoryId, option);
  if (!list.length) return undefined;
  const latest: LastChange = { lastActivity: 0 };
  const times = memory.about('lastChange', list, (device) => getLastChange(device, category));
  for (const [index, time] of times.entries()) {
    if (time > latest.lastActivity)
      Object.assign(latest, { lastActivity: time, lastActivityDeviceId: list[index]!.id });
  }
  return latest;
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
  const device = id ? entityCache.devices.get(id) : undefined;
  const isOn = id ? isDeviceActive(id, activitySetOf(category)).isOn : false;
  return {
    ...latest,
    actualDate: currentShcTime(),
    lastActivityDate: toShcTime(lastActivity),
    deviceName: id ? getDeviceName(id) : '',
    locationName: (id && getLocationNameForDevice(id)) || '',
    status: device && isLock(category, device) ? getLockText(isOn) : getCategoryStatusText(category, isOn),
    timeFormat: currentFormats().hour,
    language: languageService.getCurrentLanguage(),
  };
}

export function getLastActivitySummary({ CategoryId }: CategoryRecord, data: LastActivityData): string {
  const { lastActivity, actualDate, lastActivityDate, deviceName, locationName, status } = data;
  if (!lastActivity) return coreLocalise('NoLastActivitySummaryTag');
  const time =
    getRecentTimeText(lastActivityDate, actualDate) ??
    lastActivityDate.format(currentFormats().timeWithoutAMPM);
  return fillIn(`${CategoryId}LastActivitySummaryTag`, { deviceName, locationName, time, status });
}
