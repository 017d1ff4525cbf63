import { memoize } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { entityCache } from '../storage/entityCache.ts';
import { isShcClassic21 } from './currentShc.ts';
import { getShcConfig } from './shcDeviceHelpers.ts';
import { type Dayjs, day, dayjs, minute, type TimeInput } from './time.ts';

const quarter = 15 * minute;
const { timeFormat, languageFormat } = staticConfig.generalStatic;

/** The formats of the current language. */
export const currentFormats = () => languageFormat[languageService.getCurrentLanguage()]!;

/**
 * Tells by how many minutes the clocks of a zone are ahead of UTC at a moment; nothing if the phone doesn't know the zone.
 * A long list asks for each of its rows, and the browser takes its time. So each quarter of an hour is asked for once: no
 * clock changes in between.
 */
const offsetReaderOf = memoize((timeZone: string): ((instant: number) => number) | undefined => {
  try {
    const { format } = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
    const readQuarter = memoize((start: number): number => {
      // Such as "GMT-03:30".
      const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(format(start)) ?? [];
      return sign ? Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes)) : 0;
    });
    return (instant) => readQuarter(Math.floor(instant / quarter) * quarter);
  } catch {
    log.warn('This is no time zone:', timeZone);
    return undefined;
  }
});

/**
 * In minutes, as the home's clock had it at that moment: in winter not as in summer. The unit's own clock counts, so
 * its present offset holds for all times where its zone is unknown or says something else. Before the unit has told its
 * offset for the first time, there is the zone alone.
 */
function getOffsetAt(instant: number): number {
  const present = entityCache.utcOffset.get();
  const { timeZone } = getShcConfig() ?? {};
  const readOffset = timeZone ? offsetReaderOf(timeZone) : undefined;
  const isOfZone = readOffset && (present === undefined || readOffset(Date.now()) === present);
  return isOfZone && !Number.isNaN(instant) ? readOffset(instant) : (present ?? 0);
}

/** In minutes. */
export const getPresentOffset = (): number => getOffsetAt(Date.now());

/**
 * A moment as the home's clock showed it. Text without an offset counts as UTC. For other days than its own go by
 * `whenAtHome`: this one keeps its offset when it is moved.
 */
export function toShcTime(time?: TimeInput): Dayjs {
  const moment = dayjs.utc(time);
  return moment.utcOffset(getOffsetAt(moment.valueOf()));
}

export const currentShcTime = (): Dayjs => toShcTime();

/**
 * When the home's clock shows this date and time, which are given as if they were UTC. Of an hour that comes twice the
 * first one counts; one that is left out begins when the clock jumps.
 */
export function whenAtHome(clock: TimeInput): Dayjs {
  const shown = dayjs.utc(clock).valueOf();
  const moments = [shown - day, shown + day].map((near) => shown - getOffsetAt(near) * minute);
  return toShcTime(moments.find((each) => each + getOffsetAt(each) * minute === shown) ?? moments[0]);
}

/** The other way round: the date and time on the home's clock, as if they were UTC. To reckon in its calendar. */
export const clockAtHome = (instant: TimeInput): Dayjs => toShcTime(instant).utc(true);

/** The day is read from the date as it stands there: one of the phone's calendar, or a time on the home's clock. */
export const startOfDayAtHome = (date: Dayjs): Dayjs => whenAtHome(date.format('YYYY-MM-DD'));

/** As a day of the phone's calendar; today without a time. */
export const getDayAtHome = (time?: TimeInput): Dayjs => dayjs(toShcTime(time).format('YYYY-MM-DD'));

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
  readTimeOfDay(timeOfDay)?.subtract(getPresentOffset(), 'minute').format('YYYY-MM-DD[T]HH:mm:ss[Z]');

/** At the present offset: the date of a time of day says nothing. */
export const getShcTimeFromUtcTime = (time: TimeInput): string =>
  dayjs.utc(time).utcOffset(getPresentOffset()).format(timeFormat);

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
