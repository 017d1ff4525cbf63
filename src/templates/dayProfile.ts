import { sortBy } from 'es-toolkit';
import { dayjs, hour, minute } from '../data/domain/time.ts';
import type { ChartPoint } from '../records/reportRecords.ts';
import type { XAxisOptions } from '../reports/chart/chartOptions.ts';
import { getTZDifference } from '../reports/reportPeriods.ts';

/** 23:59: a chart's day ends here. */
const lastMinute = 24 * hour - minute;

/** From one hour of the day to another. */
export interface ProfilePeriod {
  min: number;
  max: number;
  value: number;
}

interface PreviewSpec<Item> {
  /** Outside of the periods. */
  baseValue: number;
  /** Milliseconds from midnight in UTC to midnight at home. */
  offset: number;
  items: readonly Item[];
  mapper: (item: Item) => ProfilePeriod;
}

const todayInUtc = (): number => dayjs.utc().startOf('day').valueOf();

export const getPreviewOffset = (): number => -getTZDifference();

/** The line of one day: level, with steep sides. */
export function generatePreviewData<Item>({
  baseValue,
  offset,
  items,
  mapper,
}: PreviewSpec<Item>): ChartPoint[] {
  const start = todayInUtc() + offset;
  const points: ChartPoint[] = [[start, baseValue]];
  for (const { min, max, value } of sortBy(items.map(mapper), ['min'])) {
    const [from, to] = [start + min * hour, start + max * hour];
    const [last] = points.at(-1)!;
    const period: ChartPoint[] = [
      [Math.max(last, from), value],
      [to, value],
      [to + minute, baseValue],
    ];
    if (last < from) points.push([from - minute, baseValue], ...period);
    else if (last < to) points.splice(-1, 1, ...period);
  }
  const end = start + lastMinute;
  const shown = points.filter(([time]) => time <= end);
  if (shown.at(-1)![0] < end) shown.push([end, points[shown.length]?.[1] ?? baseValue]);
  return shown;
}

/** Today at home, every six hours. */
export function getDayAxis(offset: number): XAxisOptions {
  const min = todayInUtc() + offset;
  return {
    type: 'datetime',
    min,
    max: min + lastMinute,
    tickInterval: 6 * hour,
    // Counted from midnight: today's own clock may skip or repeat an hour, a plan has all 24.
    formatter: ({ value, isLast }) => (isLast ? '24:00' : dayjs.utc(value - min).format('HH:mm')),
  };
}
