import { uniq } from 'es-toolkit';
import { clockAtHome, toShcTime, whenAtHome } from '../data/domain/shcTimeHelpers.ts';
import { day, dayjs, hour, minute } from '../data/domain/time.ts';
import { languageService } from '../text/languageService.ts';
import {
  getCategory,
  getPointRange,
  getTickStep,
  getTimeInterval,
  isOfHours,
  toCalendarTime,
  toWindowBound,
} from './reportPeriods.ts';

/** Where the period is known, ticks are steps of the home's calendar: months are no 30 days. */
export function getAxisTicks(
  min: number,
  max: number,
  interval = max - min || 1,
  period = '',
  step = getTickStep(period),
): number[] {
  const first = dayjs.utc(toCalendarTime(min, period));
  const tickAt = (index: number) =>
    step ? toWindowBound(first.add(index * step[0], step[1]).valueOf(), period) : min + index * interval;
  // From "week" on the end has no tick: its label would repeat the first. A day may end a minute early.
  const last = (getTimeInterval(period) ?? 0) < day ? max + Math.min(minute, interval / 2) : max - 1;
  const ticks: number[] = [];
  for (let index = 0; ; index++) {
    const tick = tickAt(index);
    if (!(tick <= last)) return ticks;
    ticks.push(Math.min(tick, max));
  }
}

/** For the names of all days, months or years in sight: each over its middle, or over that of what one sees of it. */
export function getNameTicks(
  min: number,
  max: number,
  period: string,
  [from, to]: readonly [number, number],
): number[] {
  // The ticks of a month are weeks apart.
  const unit = getTickStep(period)?.[1];
  const starts = getAxisTicks(min, max, undefined, period, unit && [1, unit]);
  return starts.flatMap((start, index) => {
    const middle = start + getPointRange(period) / 2;
    if (middle >= from && middle <= to) return [middle];
    const [left, right] = [Math.max(start, from), Math.min(starts[index + 1] ?? max, to)];
    return left < right ? [(left + right) / 2] : [];
  });
}

const dayjsFormats: Record<string, string> = {
  '%H': 'HH',
  '%M': 'mm',
  '%a': 'ddd',
  '%e': 'D',
  '%b': 'MMM',
  '%Y': 'YYYY',
};

/** A time of the home, in the notation of `strftime`. */
export const formatChartTime = (pattern: string, time: number): string =>
  toShcTime(time)
    .locale(languageService.getCurrentLanguage())
    .format(pattern.replace(/%\w/g, (part) => dayjsFormats[part] ?? part))
    // "Sept." is long enough.
    .replace(/\.$/, '');

/** Of the labels where the period has no format of its own. */
const tickFormats = { minute: '%H:%M', hour: '%H:%M', day: '%e', month: '%b', year: '%Y' };

/** One window of a period: bounds, ticks and their labels. */
export function getTimeAxis(period: string, start: number, end: number) {
  const [, unit = 'minute'] = getTickStep(period) ?? [];
  const pattern = getCategory(period) ?? tickFormats[unit];
  const endsAtMidnight = unit === 'hour' && !isOfHours(period);
  return {
    type: 'datetime' as const,
    min: toWindowBound(start, period),
    max: toWindowBound(end, period),
    tickInterval: getTimeInterval(period),
    formatter: ({ value, isLast }: { value: number; isLast: boolean }) =>
      isLast && endsAtMidnight ? '24:00' : formatChartTime(pattern, value),
  };
}

const zoomSteps = [
  minute,
  5 * minute,
  15 * minute,
  hour,
  3 * hour,
  6 * hour,
  12 * hour,
  day,
  2 * day,
  7 * day,
  30 * day,
  365 * day,
];

/** For a part of a window in which its own ticks are too far apart. */
export function getZoomedTicks(
  min: number,
  max: number,
): { ticks: number[]; format: (time: number) => string } {
  const step = zoomSteps.find((each) => each >= (max - min) / 5) ?? zoomSteps.at(-1)!;
  // A date stands over the middle of its day.
  const middle = step < day ? 0 : day / 2;
  const [first, last] = [min, max].map((time) => clockAtHome(time).valueOf() - middle) as [number, number];
  const ticks: number[] = [];
  for (let tick = Math.ceil(first / step) * step; tick <= last; tick += step)
    ticks.push(whenAtHome(tick + middle).valueOf());
  return {
    // An hour that a clock change leaves out begins with the next one.
    ticks: uniq(ticks),
    format: (time) => formatChartTime(step < day ? '%H:%M' : '%e %b', time),
  };
}
