import { LineController } from 'chart.js';
import { day } from '../../data/domain/time.ts';
import type { ChartPoint } from '../../records/reportRecords.ts';
import type { ChartSeries } from '../reportSeries.ts';
import { getAxisTicks } from '../timeAxis.ts';
import type { XAxisOptions } from './chartOptions.ts';
import { firstFrom } from './chartPoints.ts';

/** A day at home, as far as a curve knows it. */
export interface CurveDay {
  from: number;
  to: number;
  /** In which each value counts for as long as it held. */
  mean: number;
  lowest: number;
  highest: number;
}

export type DayPart = 'mean' | 'lowest' | 'highest';

/** From so many on, the values of a day are too close together to be drawn one by one. */
const leastDays = 8;

/** Who tells a value a day now and then tells another one. */
const fewPerDay = 1.25;

export const showsDays = (from: number, to: number): boolean => to - from >= leastDays * day;

function areFew(data: readonly ChartPoint[]): boolean {
  // Both ends tell a value that is known already.
  const count = data.length - 2;
  return count < 2 || count <= (fewPerDay * (data.at(-1)![0] - data[0]![0])) / day;
}

function readDay(data: readonly ChartPoint[], start: number, end: number): CurveDay | undefined {
  let [from, to, lowest, highest] = [Infinity, -Infinity, Infinity, -Infinity];
  let [sum, known] = [0, 0];
  const first = firstFrom(data, start);
  // The last value of the day before still holds.
  const isHeld = first > 0 && first < data.length && data[first]![0] > start;
  for (let index = isHeld ? first - 1 : first; index < data.length && data[index]![0] < end; index++) {
    const time = data[index]![0];
    const value = data[index]![1];
    if (Number.isNaN(value)) continue;
    const begin = Math.max(time, start);
    to = Math.min(data[index + 1]?.[0] ?? time, end);
    from = Math.min(from, begin);
    sum += value * (to - begin);
    known += to - begin;
    lowest = Math.min(lowest, value);
    highest = Math.max(highest, value);
  }
  return known > 0 ? { from, to, mean: sum / known, lowest, highest } : undefined;
}

/** Nothing for what is drawn value by value however much is shown: columns, states, and what changes once a day or less. */
export function readDays(
  { type, data, tooltip }: ChartSeries,
  { min, max }: XAxisOptions,
  period?: string,
): CurveDay[] | undefined {
  const hasWords = !tooltip.valueSuffix;
  if (type === 'column' || hasWords || !showsDays(min, max) || areFew(data)) return undefined;
  const starts = getAxisTicks(min, max, undefined, period, [1, 'day']);
  return starts
    .map((start, index) => readDay(data, start, starts[index + 1] ?? max))
    .filter((each) => each !== undefined);
}

export const middleOfDay = ({ from, to }: CurveDay): number => (from + to) / 2;

/** Through the middle of each day, level to both ends, and broken where nothing is known. */
export const lineThrough = (days: readonly CurveDay[], part: DayPart): { x: number; y: number }[] =>
  days.flatMap((each, index) => {
    const { from, to, [part]: y } = each;
    const points = [{ x: middleOfDay(each), y }];
    if (days[index - 1]?.to !== from) points.unshift({ x: from, y: NaN }, { x: from, y });
    if (days[index + 1]?.from !== to) points.push({ x: to, y });
    return points;
  });

/** Draws a line of days on the axis that all `values` need: it would jump where zooming in brings them back. */
export class DayController extends LineController {
  static override id = 'days';

  override getMinMax(): { min: number; max: number } {
    const { values } = this.getDataset() as unknown as { values: readonly ChartPoint[] };
    const { min: from, max: to } = this._cachedMeta.xScale!.getUserBounds();
    let [min, max] = [Infinity, -Infinity];
    for (let index = firstFrom(values, from); index < values.length && values[index]![0] <= to; index++) {
      const value = values[index]![1];
      // Comparisons leave out points without a value.
      if (value < min) min = value;
      if (value > max) max = value;
    }
    return { min, max };
  }
}
