import { getCapability } from '../data/domain/capabilityHelpers.ts';
import { getDeviceName, getDeviceType } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { currentFormats, currentShcTime, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { getAllDeviceStates } from '../data/stores/capabilityState.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { CapabilityStateEntry } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { languageService } from '../text/languageService.ts';
import { getDeviceList, isDeviceActive, type StatusOption } from './deviceActivity.ts';
import { fillIn, getCategoryStatusText, getDeviceStatusText } from './statusTexts.ts';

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

export function getLastActivityDeviceData(
  { CategoryId }: PluginRecord,
  option: StatusOption = {},
): LastChange | undefined {
  const list = getDeviceList(CategoryId, option);
  if (!list.length) return undefined;
  const latest: LastChange = { lastActivity: 0 };
  for (const { id, type } of list) {
    for (const entry of getAllDeviceStates(id)) {
      if (!countsAsActivity(type, entry)) continue;
      for (const { stateEntity } of entry.state) {
        for (const state of Object.values(stateEntity)) {
          const time = state?.lastChanged ? Date.parse(state.lastChanged) : 0;
          if (time > latest.lastActivity)
            Object.assign(latest, { lastActivity: time, lastActivityDeviceId: id });
        }
      }
    }
  }
  return latest;
}

/** Nothing when the category's line looks at no device. */
export function buildLastActivityData(
  category: PluginRecord,
  option: StatusOption = {},
): LastActivityData | undefined {
  const latest = getLastActivityDeviceData(category, option);
  if (!latest) return undefined;
  const { lastActivity, lastActivityDeviceId: id } = latest;
  const type = id ? getDeviceType(id) : '';
  const activity = id ? isDeviceActive(id) : undefined;
  return {
    ...latest,
    actualDate: currentShcTime(),
    lastActivityDate: toShcTime(lastActivity),
    deviceName: id ? getDeviceName(id) : '',
    locationName: (id && getLocationNameForDevice(id)) || '',
    status:
      // "On" is no word for a lock.
      activity && type === 'ENTR'
        ? getDeviceStatusText(type, activity)
        : getCategoryStatusText(category, Boolean(activity?.isOn)),
    timeFormat: currentFormats().hour,
    language: languageService.getCurrentLanguage(),
  };
}

const dayOf = (time: Dayjs): string => time.format('YYYY-MM-DD');

export function getLastActivitySummary({ CategoryId }: PluginRecord, data: LastActivityData): string {
  const { lastActivity, actualDate, lastActivityDate, timeFormat, deviceName, locationName, status } = data;
  if (!lastActivity) return coreLocalise('NoLastActivitySummaryTag');
  const day = dayOf(lastActivityDate);
  const isYesterday = day === dayOf(actualDate.subtract(1, 'day'));
  const dayTag = day === dayOf(actualDate) ? 'TodayText' : isYesterday && 'YesterdayText';
  const time = dayTag
    ? `${coreLocalise(dayTag)}, ${lastActivityDate.format(timeFormat)}`
    : lastActivityDate.format(currentFormats().timeWithoutAMPM);
  return fillIn(`${CategoryId}LastActivitySummaryTag`, { deviceName, locationName, time, status });
}
