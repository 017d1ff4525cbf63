import { partition, sum } from 'es-toolkit';
import { day } from '../../data/domain/time.ts';
import type { ChartPoint } from '../../records/reportRecords.ts';
import type { ChartSeries } from '../reportSeries.ts';

/**
 * From a point's time to where it stands. A sum stands in the middle of its days, as their names do. Beside a curve of
 * moments it keeps to its time, which is read for both.
 */
export function middleOf({ type, pointRange }: ChartSeries, all: readonly ChartSeries[]): number {
  const areSums = all.every((each) => each.pointRange >= day);
  return type === 'column' || areSums ? pointRange / 2 : 0;
}

/** The same for the library, where a column begins at its time. */
export const shiftOf = (series: ChartSeries, all: readonly ChartSeries[]): number =>
  series.type === 'column' ? 0 : middleOf(series, all);

/**
 * Whether a series has solid columns, or an area below its curve. Two of them would hide each other, or look like one
 * sum, so only the first has. The parts of a sum all are solid, and so are events, which are narrow.
 */
export function isSolid(series: ChartSeries, all: readonly ChartSeries[]): boolean {
  const first = all.find(({ stacking }) => stacking) ?? all[0];
  const isEvent = series.type === 'column' && series.pointRange === 1;
  return series === first || series.stacking !== undefined || isEvent;
}

/** Whether a line is dashed. Every other one is: two that have neither column nor area differ in more than their colour. */
export const isDashed = (series: ChartSeries, all: readonly ChartSeries[]): boolean =>
  series.type !== 'column' && all.indexOf(series) % 2 === 1;

/** The first point at or after a time. */
export function firstFrom(data: readonly ChartPoint[], time: number): number {
  let low = 0;
  let high = data.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (data[middle]![0] < time) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** The closest points with a value on both sides of a time; beyond the last one there is none. */
export function pointsAround(data: readonly ChartPoint[], time: number): [before: number, next: number] {
  let next = firstFrom(data, time);
  let before = next - 1;
  while (Number.isNaN(data[before]?.[1])) before--;
  while (Number.isNaN(data[next]?.[1])) next++;
  return [before, next];
}

/** Not over a gap, nor before the first point or after the last one. */
export function isOnCurve(data: readonly ChartPoint[], time: number): boolean {
  const [before, next] = pointsAround(data, time);
  return next === before + 1 && data[before] !== undefined && data[next] !== undefined;
}

/** How high a series stands at a time, also between its points and after the last one. */
export function heightAt({ data, type, step }: ChartSeries, time: number): number | undefined {
  const [before, next] = pointsAround(data, time).map((index) => data[index]);
  if (!before || !next || step || type === 'column') return before?.[1];
  const part = (time - before[0]) / (next[0] - before[0]);
  return before[1] + part * (next[1] - before[1]);
}

/** What reaches into the visible part from beside it: the chart library knows only the points within. */
export function edgeValues(
  series: readonly ChartSeries[],
  edgesOf: (series: ChartSeries) => [from: number, to: number],
): number[] {
  const valuesOf = (each: ChartSeries) => {
    const [from, to] = edgesOf(each);
    // A column at the right edge has begun within.
    const edges = each.type === 'column' ? [from] : [from, to];
    return edges.map((time) => heightAt(each, time)).filter((value) => value !== undefined);
  };
  const [stacked, single] = partition(series, ({ stacking }) => stacking !== undefined);
  const parts = stacked.flatMap(valuesOf);
  const ends = [1, -1].map((side) => sum(parts.filter((value) => value * side > 0)));
  return [...single.flatMap(valuesOf), ...(parts.length > 0 ? ends : [])];
}
