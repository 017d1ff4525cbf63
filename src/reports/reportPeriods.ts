import type { ManipulateType } from 'dayjs';
import { getShcUtcOffsetAsMinutes } from '../data/domain/shcDeviceHelpers.ts';
import { currentFormats, toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { type Dayjs, dayjs, type TimeInput, day, hour, minute } from '../data/domain/time.ts';
import { languageService } from '../text/languageService.ts';

export type CalendarUnit = 'hour' | 'day' | 'week' | 'month' | 'year';
interface Period {
  unit: CalendarUnit;
  count: number;
  /** Between two ticks of the time axis. */
  interval: number;
  /** How wide one point is. */
  pointRange: number;
  /** How the back end sums a meter's readings. */
  aggregation?: string;
  /** Of the axis labels, in the notation of `strftime`. */
  category?: string;
}

const periods: Record<string, Period> = {
  '1hour': { unit: 'hour', count: 1, interval: 15 * minute, pointRange: 1 },
  '4hour': { unit: 'hour', count: 4, interval: hour, pointRange: 1 },
  '24hour': {
    unit: 'day',
    count: 1,
    interval: 6 * hour,
    pointRange: 15 * minute,
    aggregation: 'fifteenminutes',
    category: '%H:%M',
  },
  week: { unit: 'week', count: 1, interval: day, pointRange: day, aggregation: 'day', category: '%a' },
  month: { unit: 'month', count: 1, interval: 7 * day, pointRange: day, aggregation: 'day' },
  year: {
    unit: 'year',
    count: 1,
    interval: 30 * day,
    pointRange: 30 * day,
    aggregation: 'month',
    category: '%b',
  },
  decade: {
    unit: 'year',
    count: 10,
    interval: 360 * day,
    pointRange: 360 * day,
    aggregation: 'year',
    category: '%Y',
  },
};
const periodOf = (name: string): Period | undefined =>
  Object.hasOwn(periods, name) ? periods[name] : undefined;

export function getPeriodLabel(period: string, singular: true): CalendarUnit | undefined;
export function getPeriodLabel(period: string, singular?: boolean): ManipulateType | undefined;
export function getPeriodLabel(period: string, singular = false): ManipulateType | undefined {
  const unit = periodOf(period)?.unit;
  return unit && (singular ? unit : `${unit}s`);
}
export const getPeriodTime = (period: string): number => periodOf(period)?.count ?? 1;
export const getTimeInterval = (period: string): number | undefined => periodOf(period)?.interval;
export const getPointRange = (period: string): number => periodOf(period)?.pointRange ?? 1;
export const getAggregationLevel = (period: string): string | undefined => periodOf(period)?.aggregation;
export const getCategory = (period: string): string | undefined => periodOf(period)?.category;

/** A week begins on Monday, whatever the language. */
export const startOfUnit = (time: Dayjs, unit: CalendarUnit): Dayjs =>
  unit === 'week' ? time.startOf('day').subtract((time.day() + 6) % 7, 'day') : time.startOf(unit);

// Windows are those of the UTC calendar.

/** Of the present window, or of the one that ends at the given time. */
export function getStartDate(period: string, end?: TimeInput): number {
  const found = periodOf(period);
  if (!found) return Date.now();
  const { unit, count } = found;
  const within = end === undefined ? dayjs.utc() : dayjs.utc(end).subtract(1, 'second');
  return startOfUnit(within.subtract(count - 1, unit), unit).valueOf();
}

/** Of the present window, or of the one that begins at the given time. */
export function getEndDate(period: string, start?: TimeInput): number {
  const found = periodOf(period);
  if (!found) return Date.now();
  const { unit, count } = found;
  const within = start === undefined ? dayjs.utc().add(1, unit) : dayjs.utc(start).add(count, unit);
  return startOfUnit(within, unit).valueOf();
}

// The home's time

export const getTZDifference = (): number => getShcUtcOffsetAsMinutes() * minute;

const isOfHours = (period: string): boolean => period === '1hour' || period === '4hour';

/** When the home's calendar reaches a bound of the UTC calendar. Windows of some hours are the same everywhere. */
export const toWindowBound = (time: number, period: string): number =>
  isOfHours(period) ? time : time - getTZDifference();

/** The other way round: where an instant stands in the calendar of the windows. */
export const toCalendarTime = (instant: number, period: string): number => instant - toWindowBound(0, period);

/** For the back end. */
export const getNetworkDate = (time: number, period?: string): string =>
  new Date(period ? toWindowBound(time, period) : time).toISOString();

/** The heading over what is shown. */
export function getGraphReportDateRangeText(period: string, start?: number, end?: number): string {
  const isPresent = start === undefined || end === undefined;
  const [from, to] = isPresent ? [getStartDate(period), getEndDate(period)] : [start, end];
  const formats = currentFormats();
  if (isOfHours(period)) {
    const date = isPresent ? dayjs.utc() : toShcTime(from);
    const [first, last] = [from, to].map((time) => toShcTime(time).format(formats.hour));
    return `${date.format(formats.date)} ${first} - ${last}`;
  }
  // The other bounds are days of the calendar: moved to the home's time, they would be the day before in the west.
  const write = (time: number, format: string) =>
    dayjs.utc(time).locale(languageService.getCurrentLanguage()).format(format);
  if (period === 'week') return `${write(from, formats.date)} - ${write(to, formats.date)}`;
  if (period === 'month') return write(from, formats.month);
  if (period === 'year') return write(from, 'YYYY');
  if (period === 'decade') return `${write(from, 'YYYY')} - ${write(to, 'YYYY')}`;
  return write(isPresent ? Date.now() : from, formats.date);
}
