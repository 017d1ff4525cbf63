import type { Scale, ScaleOptionsByType } from 'chart.js';
import { getLocalizedValue } from '../../text/localizedNumbers.ts';
import { getPointRange } from '../reportPeriods.ts';
import { type ChartSeries, getMinValue } from '../reportSeries.ts';
import { getAxisTicks, getNameTicks, getZoomedTicks } from '../timeAxis.ts';
import type { XAxisOptions, YAxisOptions } from './chartOptions.ts';

export type Axis = Partial<ScaleOptionsByType<'linear'>>;

interface LabelStyle {
  color: string;
  font: { family: string; size: number };
}

/** Between two times of the clock, so that they can be told apart, in heights of a letter. */
const clockDistance = 5;

/** At least, between two labels, in heights of a letter. On the narrowest phone a week still has all its days. */
const labelGap = 0.6;

export function timeAxis(options: XAxisOptions, period = '', labels: LabelStyle, hasSums: boolean) {
  const { min, max, end = max, tickInterval, categories, formatter, hidden } = options;
  const starts = getAxisTicks(min, end, tickInterval, period);
  const isClock = starts.at(-1) === end;
  // A time of the clock stands over its moment, the name of a day, month or year over the middle of it.
  const ticks = isClock ? starts : starts.map((start) => start + getPointRange(period) / 2);
  /** Of a window that is zoomed in so far that its own ticks have gone. */
  let finer: ReturnType<typeof getZoomedTicks> | undefined;
  const zoomedTicks = (axis: Scale): typeof finer =>
    hasSums
      ? {
          ticks: getNameTicks(min, end, period, [axis.min, axis.max]),
          format: (value) => formatter?.({ value, isLast: false }) ?? '',
        }
      : getZoomedTicks(axis.min, axis.max);
  return {
    type: 'linear',
    axis: 'x',
    position: 'top',
    offset: false,
    display: !hidden,
    border: { display: false },
    grid: { display: false, offset: false },
    ticks: {
      ...labels,
      maxRotation: 0,
      autoSkipPadding: labelGap * labels.font.size,
      callback: (value: number | string, index: number) => {
        if (finer) return finer.format(Number(value));
        return categories?.[index] ?? formatter?.({ value: Number(value), isLast: value === ticks.at(-1) });
      },
    },
    afterBuildTicks: (axis: Scale) => {
      const visible = ticks.filter((value) => value >= axis.min && value <= axis.max);
      const isZoomedIn = axis.max - axis.min < (max - min) * 0.99 && visible.length < 3;
      finer = isZoomedIn ? zoomedTicks(axis) : undefined;
      const isCrowded = isClock && axis.maxWidth < clockDistance * labels.font.size * (visible.length - 1);
      const roomy = isCrowded ? visible.filter((_, index) => index % 2 === 0) : visible;
      axis.ticks = (finer?.ticks ?? roomy).map((value) => ({ value }));
    },
  } as unknown as Axis;
}

/** Between two values, in heights of a letter. */
const tickDistance = 3.8;

/** Round numbers, not too close to each other. */
function roundTicks(min: number, max: number, most: number, leastStep: number): number[] {
  const rough = (max - min) / Math.max(1, most) || 1;
  const magnitude = 10 ** Math.floor(Math.log10(rough));
  const factor = [1, 2, 5, 10].find((each) => each * magnitude >= rough * 0.7) ?? 10;
  const step = Math.max(leastStep, factor * magnitude);
  const ticks: number[] = [];
  for (let count = Math.ceil(min / step); count * step <= max; count++) ticks.push(count * step);
  // A single one tells no scale.
  return ticks.length < 2 && most < 5 ? roundTicks(min, max, most + 1, leastStep) : ticks;
}

/** On the axis of a curve, or a change of the last digit would be a mountain. */
const leastSteps = 10;

/** Around the middle, but not to below zero for what never gets there. */
function widen(axis: Scale, middle: number, height: number): void {
  const start = Math.min(axis.min, middle - height / 2);
  axis.min = axis.min < 0 ? start : Math.max(0, start);
  axis.max = axis.min + height;
}

/** Nothing where the library finds it by itself. */
function lowerBound(
  { findMin, min }: YAxisOptions,
  series: readonly ChartSeries[],
  index: number,
): number | undefined {
  if (!findMin) return min || undefined;
  const onAxis = series.filter(({ yAxis = 0 }) => yAxis === index);
  const reaches = (test: (value: number) => boolean) =>
    onAxis.some(({ data }) => data.some((point) => test(point[1])));
  // What lies upon each other reaches lower than each of them.
  if (onAxis.some(({ stacking }) => stacking) && reaches((value) => value < 0)) return undefined;
  const bound = getMinValue(series, index);
  // No room below zero for what never gets there; and columns that don't stand on zero would lie.
  const stands = bound <= 0 || onAxis.some(({ type }) => type === 'column');
  if (stands && !reaches((value) => value < 0)) return 0;
  // Values that are all the same would lie on the edge.
  return reaches((value) => value > bound) ? bound : undefined;
}

export function valueAxis(
  options: YAxisOptions,
  series: readonly ChartSeries[],
  index: number,
  labels: LabelStyle,
  gridColour: string,
): Axis {
  const { Unit, formatter, opposite, enabled, max, allowDecimals = true, numberOfDecimals } = options;
  const hasColumns = series.some(({ type, yAxis = 0 }) => type === 'column' && yAxis === index);
  const highest = Unit === '%' ? 100 : max || undefined;
  const lowest = lowerBound(options, series, index);
  const isFree = numberOfDecimals === undefined || hasColumns || highest !== undefined;
  const leastStep = isFree ? 0 : 10 ** -numberOfDecimals;
  const text = (value: number) => {
    const number = Number(value.toFixed(6));
    return Unit ? `${getLocalizedValue(number, true)}${Unit}` : (formatter?.(number) ?? String(number));
  };
  return {
    type: 'linear',
    axis: 'y',
    position: opposite ? 'right' : 'left',
    bounds: 'data',
    beginAtZero: hasColumns,
    border: { display: false },
    grid: { display: !series[0]?.step, color: gridColour, lineWidth: 0.5, drawTicks: false },
    stacked: series.some(({ stacking }) => stacking),
    ticks: {
      ...labels,
      // Without data the numbers would mean nothing.
      display: enabled && series.some(({ data }) => data.length > 0),
      padding: 6,
      callback: (value: number | string) => text(Number(value)),
    },
    afterDataLimits: (axis: Scale) => {
      const middle = (axis.min + axis.max) / 2;
      axis.min = lowest ?? axis.min;
      axis.max = highest ?? axis.max + (axis.max - axis.min) * 0.06;
      if (axis.max - axis.min < leastSteps * leastStep) widen(axis, middle, leastSteps * leastStep);
    },
    afterBuildTicks: (axis: Scale) => {
      const most = Math.floor((axis.height || axis.maxHeight) / (tickDistance * labels.font.size));
      const ticks = roundTicks(axis.min, axis.max, most, allowDecimals ? leastStep : 1);
      axis.ticks = ticks.map((value) => ({ value }));
    },
  } as unknown as Axis;
}
