import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { isShcClassic21 } from './currentShc.ts';
import { getShcConfig, getShcUtcOffsetAsMinutes } from './shcDeviceHelpers.ts';
import { type Dayjs, dayjs, type TimeInput } from './time.ts';

const { timeFormat, languageFormat } = staticConfig.generalStatic;

/** The formats of the current language. */
export const currentFormats = () => languageFormat[languageService.getCurrentLanguage()]!;

/** Shown at the central unit's offset. Text without an offset counts as UTC. */
export const toShcTime = (time?: TimeInput): Dayjs => dayjs.utc(time).utcOffset(getShcUtcOffsetAsMinutes());

export const currentShcTime = (): Dayjs => toShcTime();

/** The zone of the home by its name; nothing if the phone doesn't know it. */
function getShcTimeZone(): string | undefined {
  const timeZone = getShcConfig()?.timeZone;
  try {
    return timeZone && new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone;
  } catch {
    log.warn('This is no time zone:', timeZone);
    return undefined;
  }
}

// A day of the calendar is a date-time value of the phone. At home it may begin at another moment, and a day in winter
// has another offset than the unit has in summer.

export const startOfDayAtHome = (day: Dayjs): Dayjs => dayjs.tz(day.format('YYYY-MM-DD'), getShcTimeZone());

export const getDayAtHome = (time: TimeInput): Dayjs =>
  dayjs(dayjs(time).tz(getShcTimeZone()).format('YYYY-MM-DD'));

export const toShcTimeString = (time: TimeInput): string => toShcTime(time).format(currentFormats().time);

export const createTimestamp = (): string => new Date().toISOString();

/** Reads "7", "7:30" and "07:30:00" alike; "24:00" is the coming midnight. */
function readTimeOfDay(text: string): Dayjs | undefined {
  const parts = /^\s*(\d{1,2})(?::(\d{1,2}))?(?::(\d{1,2}))?\s*$/.exec(text)?.slice(1) ?? [];
  const [hours = NaN, minutes = 0, seconds = 0] = parts.map((part) => (part ? Number(part) : 0));
  const time = hours * 3600 + minutes * 60 + seconds;
  if (time <= 24 * 3600 && minutes < 60 && seconds < 60)
    return dayjs.utc().startOf('day').add(time, 'second');
  log.warn('This is no time of day:', text);
  return undefined;
}

export const formatTime = (timeOfDay: string): string | undefined =>
  readTimeOfDay(timeOfDay)?.format(timeFormat);

/** The central unit's local time of day, today in UTC, as the UTC date and time. */
export const getUtcTimeFromShcTime = (timeOfDay: string): string | undefined =>
  readTimeOfDay(timeOfDay)?.subtract(getShcUtcOffsetAsMinutes(), 'minute').format('YYYY-MM-DD[T]HH:mm:ss[Z]');

export const getShcTimeFromUtcTime = (time: TimeInput, inLanguageFormat = false): string =>
  toShcTime(time).format(inLanguageFormat ? currentFormats().hour : timeFormat);

// Rules keep times of day in UTC on the oldest units, and as the unit's local time on all others.

export const getBackendTimeFromShcTime = (timeOfDay: string): string | undefined =>
  isShcClassic21() ? getUtcTimeFromShcTime(timeOfDay) : formatTime(timeOfDay);

export const getShcTimeFromBackendTime = (time: string): string | undefined =>
  isShcClassic21() ? getShcTimeFromUtcTime(time) : formatTime(time);

/** Sets or clears one bit of a weekday mask; a bit beyond the mask's digits (at least seven) changes nothing. */
export function getDayOfWeek(mask: number, change: { name: number; value: number }): number {
  const digits = Math.max(7, mask.toString(2).length);
  const bit = Number(change.name);
  if (!(bit >= 0 && bit < digits)) return mask;
  return Number(change.value) ? mask | (1 << bit) : mask & ~(1 << bit);
}
