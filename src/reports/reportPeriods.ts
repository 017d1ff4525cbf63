import type { ManipulateType } from 'dayjs';
import {
  clockAtHome,
  currentFormats,
  getPresentOffset,
  toShcTime,
  whenAtHome,
} from '../data/domain/shcTimeHelpers.ts';
import { type Dayjs, dayjs, type TimeInput, day, hour, minute } from '../data/domain/time.ts';
import type { ReportPeriod } from '../records/reportRecords.ts';
import { languageService } from '../text/languageService.ts';
import { useTimely } from '../ui/today.ts';

export type CalendarUnit = 'hour' | 'day' | 'week' | 'month' | 'year';
interface Period {
  unit: CalendarUnit;
  count: number;
  /** From one tick of the time axis to the next. */
  ticks: readonly [count: number, unit: 'minute' | 'hour' | 'day' | 'month' | 'year'];
  /** How the back end sums a meter's readings; one point is as wide. */
  aggregation?: 'fifteenminutes' | 'day' | 'month' | 'year';
  /** Of the axis labels, in the notation of `strftime`. */
  category?: string;
}

const periods: Record<ReportPeriod, Period> = {
  '1hour': { unit: 'hour', count: 1, ticks: [15, 'minute'] },
  '4hour': { unit: 'hour', count: 4, ticks: [1, 'hour'] },
  '24hour': { unit: 'day', count: 1, ticks: [6, 'hour'], aggregation: 'fifteenminutes', category: '%H:%M' },
  week: { unit: 'week', count: 1, ticks: [1, 'day'], aggregation: 'day', category: '%a' },
  month: { unit: 'month', count: 1, ticks: [7, 'day'], aggregation: 'day' },
  year: { unit: 'year', count: 1, ticks: [1, 'month'], aggregation: 'month', category: '%b' },
  decade: { unit: 'year', count: 10, ticks: [1, 'year'], aggregation: 'year', category: '%Y' },
};

/** In milliseconds, whatever the calendar says. */
const lengths = { minute, fifteenminutes: 15 * minute, hour, day, month: 30 * day, year: 360 * day };

const periodOf = (name: string): Period | undefined =>
  Object.hasOwn(periods, name) ? periods[name as ReportPeriod] : undefined;

export function getPeriodLabel(period: string, singular: true): CalendarUnit | undefined;
export function getPeriodLabel(period: string, singular?: boolean): ManipulateType | undefined;
export function getPeriodLabel(period: string, singular = false): ManipulateType | undefined {
  const unit = periodOf(period)?.unit;
  return unit && (singular ? unit : `${unit}s`);
}
export const getPeriodTime = (period: string): number => periodOf(period)?.count ?? 1;
export const getTickStep = (period: string): Period['ticks'] | undefined => periodOf(period)?.ticks;
export function getTimeInterval(period: string): number | undefined {
  const step = getTickStep(period);
  return step && step[0] * lengths[step[1]];
}
export function getPointRange(period: string): number {
  const sums = periodOf(period)?.aggregation;
  return sums ? lengths[sums] : 1;
}
export const getAggregationLevel = (period: string): string | undefined => periodOf(period)?.aggregation;
export const getCategory = (period: string): string | undefined => periodOf(period)?.category;

/** A week begins on Monday, whatever the language. */
export const startOfUnit = (time: Dayjs, unit: CalendarUnit): Dayjs =>
  unit === 'week' ? time.startOf('day').subtract((time.day() + 6) % 7, 'day') : time.startOf(unit);

export const isOfHours = (period: string): boolean => periodOf(period)?.unit === 'hour';

/** Up to a day: there are too many of them to go back for ever. */
export const isShort = (period: string): boolean => isOfHours(period) || periodOf(period)?.unit === 'day';

// Windows are those of the home's calendar. Their bounds are the date and time that its clock shows, as if these were
// UTC: no clock change disturbs what is reckoned with them. Windows of some hours are the same everywhere.

/** When the home's clock reaches a bound. */
export const toWindowBound = (time: number, period: string): number =>
  isOfHours(period) ? time : whenAtHome(time).valueOf();

/** The other way round: where an instant stands in the calendar of the windows. */
export const toCalendarTime = (instant: number, period: string): number =>
  isOfHours(period) ? instant : clockAtHome(instant).valueOf();

/** Of the present window, or of the one that ends at the given time. */
export function getStartDate(period: string, end?: TimeInput): number {
  const found = periodOf(period);
  if (!found) return Date.now();
  const { unit, count } = found;
  const within =
    end === undefined ? dayjs.utc(toCalendarTime(Date.now(), period)) : dayjs.utc(end).subtract(1, 'second');
  return startOfUnit(within.subtract(count - 1, unit), unit).valueOf();
}

/** Of the present window, or of the one that begins at the given time. */
export function getEndDate(period: string, start?: TimeInput): number {
  const found = periodOf(period);
  if (!found) return Date.now();
  const { unit, count } = found;
  const within =
    start === undefined
      ? dayjs.utc(toCalendarTime(Date.now(), period)).add(1, unit)
      : dayjs.utc(start).add(count, unit);
  return startOfUnit(within, unit).valueOf();
}

/** Draws its component anew once another window is the present one. */
export const usePresentStart = (period: string): number =>
  // An unknown period would be another one at every look.
  useTimely(() => (periodOf(period) ? getStartDate(period) : 0));

/** Of the present, in milliseconds. */
export const getTZDifference = (): number => getPresentOffset() * minute;

/** For the back end. */
export const getNetworkDate = (time: number, period?: string): string =>
  new Date(period ? toWindowBound(time, period) : time).toISOString();

/** When a point of a chart was, or the day, month or year that its sum stands for. */
export function getPointTimeText(time: number, pointRange: number): string {
  const { date, month, timeWithoutAMPM } = currentFormats();
  const formats: [number, string][] = [
    [lengths.year, 'YYYY'],
    [lengths.month, month],
    [lengths.day, date],
  ];
  const [, format] = formats.find(([length]) => pointRange >= length) ?? [0, timeWithoutAMPM];
  return toShcTime(time).locale(languageService.getCurrentLanguage()).format(format);
}

/** The heading over what is shown. */
export function getGraphReportDateRangeText(
  period: string,
  start = getStartDate(period),
  end = getEndDate(period),
): string {
  const formats = currentFormats();
  if (isOfHours(period)) {
    const [first, last] = [start, end].map((time) => toShcTime(time));
    return `${first!.format(formats.date)} ${first!.format(formats.hour)} - ${last!.format(formats.hour)}`;
  }
  const unit = getPeriodLabel(period, true);
  const format = unit === 'year' ? 'YYYY' : unit === 'month' ? formats.month : formats.date;
  // An unknown period is a moment.
  const [first, last] = [start, Math.max(start, end - 1)].map((time) =>
    dayjs.utc(time).locale(languageService.getCurrentLanguage()).format(format),
  );
  return first === last ? first! : `${first} - ${last}`;
}
