import {
  BarElement,
  Chart,
  type ChartDataset,
  Decimation,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  type Scale,
} from 'chart.js';
import { minBy } from 'es-toolkit';
import { day } from '../../data/domain/time.ts';
import type { ChartPoint } from '../../records/reportRecords.ts';
import type { ChartSet } from '../../styles/chartTheme.ts';
import type { ChartSeries } from '../reportSeries.ts';
import { type Axis, timeAxis, valueAxis } from './chartAxes.ts';
import { ColumnController, columnEnd, columnGradient, type ColumnOptions } from './chartColumns.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { edgeValues, heightAt, pointsAround } from './chartPoints.ts';

Chart.register(
  BarElement,
  ColumnController,
  Decimation,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
);

// A computed colour is "rgb(…)". Many a canvas knows no `color-mix()`.
const withOpacity = (colour: string, opacity: number): string => colour.replace(')', `, ${opacity})`);

/** Strong at the top and pale at zero; below zero it is the other way round. */
function fading(
  { ctx, chartArea }: Chart,
  axis: Scale,
  colour: string,
  { fadesFrom, fadesTo }: ChartSet,
): CanvasGradient {
  const { top, bottom } = chartArea;
  const zero = Math.min(1, Math.max(0, (axis.getPixelForValue(0) - top) / (bottom - top || 1)));
  const gradient = ctx.createLinearGradient(0, top, 0, bottom);
  const strong = withOpacity(colour, fadesFrom);
  gradient.addColorStop(Math.min(0.1, zero), strong);
  gradient.addColorStop(zero, withOpacity(colour, fadesTo));
  if (zero < 1) gradient.addColorStop(Math.max(0.9, zero), strong);
  return gradient;
}

export interface ChartPlace {
  /** What is read there. */
  point: ChartPoint;
  x: number;
  y: number;
}

/** With its axes and columns, the one place that knows the chart library. What follows the finger lies above it and costs no redraw. */
export class ChartDrawing {
  readonly #canvas: HTMLCanvasElement;
  readonly #theme: ChartSet;
  readonly #chart: Chart<'line' | 'column'>;
  #options: Pick<ReportChartOptions, 'series' | 'xAxisOptions' | 'yAxisOptions'> = {
    series: [],
    xAxisOptions: [],
    yAxisOptions: [],
  };
  #colours: string[] = [];

  constructor(canvas: HTMLCanvasElement, theme: ChartSet, onLaidOut: () => void) {
    this.#canvas = canvas;
    this.#theme = theme;
    this.#chart = new Chart<'line' | 'column'>(canvas, {
      type: 'line',
      data: { datasets: [] },
      options: {
        animation: false,
        events: [],
        maintainAspectRatio: false,
        normalized: true,
        parsing: false,
        // A phone has fewer pixels than a month has readings.
        plugins: { decimation: { enabled: true, algorithm: 'min-max' } },
      },
      plugins: [
        {
          id: 'own',
          beforeDatasetsUpdate: (chart) => this.#fillCurves(chart as Chart),
          afterUpdate: (_, { mode }) => {
            if (mode === 'resize' || mode === 'none') onLaidOut();
          },
        },
      ],
    });
  }

  /** The range is the part of the window that is shown, from 0 to 1. */
  draw(options: ReportChartOptions, range: readonly [from: number, to: number]): void {
    const { series, xAxisOptions, yAxisOptions, filter, chart: { marginBottom = 0 } = {} } = options;
    const { fontFamily: family, fontSize } = getComputedStyle(this.#canvas);
    const font = { family, size: Number.parseFloat(fontSize) };
    const labels = { color: this.#colour(this.#theme.labels), font };
    const grid = this.#colour(this.#theme.grid);
    const hasSums = series.some(({ pointRange }) => pointRange >= day);
    this.#options = options;
    this.#colours = this.#theme.colours.map((token) => this.#colour(token));
    this.#chart.options.scales = Object.fromEntries([
      ...xAxisOptions.map((axis, index) => [`x${index}`, timeAxis(axis, filter, labels, hasSums)] as const),
      ...yAxisOptions.map(
        (axis, index) => [`y${index}`, valueAxis(axis, series, index, labels, grid)] as const,
      ),
    ]);
    this.#chart.options.layout = { padding: { bottom: marginBottom } };
    const isStacked = series.some(({ stacking }) => stacking);
    this.#chart.data.datasets = series.map((each, index) => this.#dataset(each, index, isStacked));
    this.showRange(range);
  }

  showRange([from, to]: readonly [from: number, to: number]): void {
    for (const [index, { min, max }] of this.#options.xAxisOptions.entries()) {
      const axis = this.#chart.options.scales![`x${index}`] as Axis;
      axis.min = min + (max - min) * from;
      axis.max = min + (max - min) * to;
    }
    const edgesOf = (series: ChartSeries): [from: number, to: number] => {
      const { min, max } = this.#chart.options.scales![`x${series.xAxis}`] as { min: number; max: number };
      const shift = this.#shiftOf(series);
      return [min - shift, max - shift];
    };
    for (const index of this.#options.yAxisOptions.keys()) {
      const onAxis = this.#options.series.filter(({ yAxis = 0 }) => yAxis === index);
      const values = edgeValues(onAxis, edgesOf);
      const axis = this.#chart.options.scales![`y${index}`] as Axis;
      axis.suggestedMin = Math.min(...values);
      axis.suggestedMax = Math.max(...values);
    }
    this.#chart.update('none');
  }

  /**
   * From a point's time to where it stands. A sum stands in the middle of its days, as their names do. Beside a curve of
   * moments it keeps to its time, which is read for both.
   */
  #middleOf({ type, pointRange }: ChartSeries): number {
    const areSums = this.#options.series.every((each) => each.pointRange >= day);
    return type === 'column' || areSums ? pointRange / 2 : 0;
  }

  /** The same for the library, where a column begins at its time. */
  #shiftOf(series: ChartSeries): number {
    return series.type === 'column' ? 0 : this.#middleOf(series);
  }

  #colourOf(index: number): string {
    return this.#colours[index % this.#colours.length]!;
  }

  #dataset(series: ChartSeries, index: number, isStacked: boolean): ChartDataset<'line' | 'column'> {
    const shift = this.#shiftOf(series);
    const shared = {
      // By index: taking each pair apart takes as long as drawing it.
      data: series.data.map((point) => ({ x: point[0] + shift, y: point[1] })),
      xAxisID: `x${series.xAxis}`,
      yAxisID: `y${series.yAxis ?? 0}`,
      // Stacking costs much, so it is named only where it is wanted.
      ...(isStacked && { stack: series.stacking ?? `${index}` }),
    };
    const colour = this.#colourOf(index);
    if (series.type === 'column') {
      const { min, max, end = max } = this.#options.xAxisOptions[series.xAxis]!;
      const { pointRange } = series;
      // Days, months and years take turns, or they grow into one block.
      const fills = (pointRange >= day ? [0.6, 0.4] : [0.5]).map((palest) =>
        columnGradient(this.#chart.ctx, colour, withOpacity(colour, palest)),
      );
      const own: ColumnOptions = { pointRange, start: min, end, fills };
      return { ...shared, ...own, type: 'column', grouped: false } as unknown as ChartDataset<'column'>;
    }
    return {
      ...shared,
      type: 'line',
      stepped: series.step,
      fill: series.type === 'area' && 'origin',
      borderColor: colour,
      // A wider line would fill what lies between so many.
      borderWidth: series.data.length > 1000 ? 1 : this.#theme.lineWidth,
      pointRadius: this.#isDot(series) ? 3 : 0,
      pointBackgroundColor: colour,
    };
  }

  /** One point makes no line, nor does a value that has held for a moment only. */
  #isDot({ data: [first, second = first, third], xAxis }: ChartSeries): boolean {
    const { min, max } = this.#options.xAxisOptions[xAxis]!;
    return !third && first !== undefined && second![0] - first[0] < (max - min) / 50;
  }

  /** Between layout and drawing: the gradient of a curve needs to know where zero lies. */
  #fillCurves(chart: Chart): void {
    for (const [index, dataset] of chart.data.datasets.entries()) {
      if (dataset.type !== 'line') continue;
      const axis = chart.scales[dataset.yAxisID!]!;
      dataset.backgroundColor = fading(chart, axis, this.#colourOf(index), this.#theme);
    }
  }

  /** The part of the canvas between the axes, in pixels. */
  get area(): { left: number; right: number; top: number; bottom: number } {
    return this.#chart.chartArea;
  }

  #placeOf(series: ChartSeries, index: number): ChartPlace | undefined {
    const point = series.data[index];
    if (!point || Number.isNaN(point[1])) return undefined;
    const { left, right } = this.area;
    const { [`x${series.xAxis}`]: xAxis, [`y${series.yAxis ?? 0}`]: yAxis } = this.#chart.scales;
    const x = xAxis!.getPixelForValue(point[0] + this.#middleOf(series));
    return x >= left - 1 && x <= right + 1 ? { point, x, y: yAxis!.getPixelForValue(point[1]) } : undefined;
  }

  /** What is drawn at a place though its own point lies out of sight. There it is read, and not at the edge. */
  #drawnAt(series: ChartSeries, x: number): ChartPlace | undefined {
    const { data, type, pointRange, xAxis, yAxis = 0 } = series;
    const moment = this.#chart.scales[`x${xAxis}`]!.getValueForPixel(x)!;
    // A sum belongs to all of its time, also before the middle of it.
    const [own] = pointsAround(data, moment);
    const point = data[own];
    if (!point || this.#placeOf(series, own)) return undefined;
    const time = moment - this.#shiftOf(series);
    const [before, next] = pointsAround(data, time);
    const { max, end = max } = this.#options.xAxisOptions[xAxis]!;
    const isDrawn =
      type === 'column'
        ? time < columnEnd(point[0], data[next]?.[0] ?? end, pointRange)
        : // Not over a gap, nor before the first point or after the last one.
          next === before + 1 && data[before] && data[next];
    if (!isDrawn) return undefined;
    const y = this.#chart.scales[`y${yAxis}`]!.getPixelForValue(heightAt(series, time)!);
    return { point: pointRange > 1 ? point : [time, point[1]], x, y };
  }

  /** The nearest points on both sides of a place. */
  #neighbours(series: ChartSeries, x: number): (ChartPlace | undefined)[] {
    const time = this.#chart.scales[`x${series.xAxis}`]!.getValueForPixel(x)! - this.#middleOf(series);
    return pointsAround(series.data, time).map((index) => this.#placeOf(series, index));
  }

  /** The point to read from a place. None for a curve that is read at the place itself. */
  #nearestTo(series: ChartSeries, x: number): ChartPlace | undefined {
    const drawn = this.#drawnAt(series, x);
    const nearest = closestTo(x, this.#neighbours(series, x));
    if (series.type === 'column') return drawn ?? nearest;
    return drawn && !(nearest && Math.abs(nearest.x - x) < sameTime) ? undefined : nearest;
  }

  /** Of each series the point nearest to a place, none for a series without any in sight. */
  pointsAt(x: number): (ChartPlace | undefined)[] {
    const { series } = this.#options;
    const places = series.map((each) => this.#nearestTo(each, x));
    const closest = closestTo(x, places);
    const at = closest?.x ?? x;
    const isSameAxis = ({ xAxis }: ChartSeries) => xAxis === series[places.indexOf(closest)]?.xAxis;
    return places.map((place, index) => {
      const each = series[index]!;
      // A column tells only of its own time.
      if (each.type === 'column') {
        return place && Math.abs(place.x - at) < this.#reachOf(each) ? place : undefined;
      }
      // The next step has not been taken yet. Curves that go on to the present end a moment apart.
      const isBefore = !place || (each.step && place.x > at + 1);
      const read = isBefore ? (this.#neighbours(each, at)[0] ?? this.#drawnAt(each, at)) : place;
      const isPast = read && read.x < at - 1;
      return isPast && !isSameAxis(each) && this.#isOver(each, at) ? undefined : read;
    });
  }

  /** Half the width of a column, in pixels. An event has none. */
  #reachOf({ xAxis, pointRange }: ChartSeries): number {
    const axis = this.#chart.scales[`x${xAxis}`]!;
    return pointRange > 1
      ? (axis.getPixelForValue(axis.min + pointRange) - axis.getPixelForValue(axis.min)) / 2
      : sameTime;
  }

  /** Whether a place lies beyond the series' period, or is still to come there. */
  #isOver({ xAxis }: ChartSeries, x: number): boolean {
    const { end = Infinity } = this.#options.xAxisOptions[xAxis]!;
    return this.#chart.scales[`x${xAxis}`]!.getValueForPixel(x)! >= Math.min(end, Date.now());
  }

  /** Where the latest value stands: of the first series that has any. */
  get latest(): number | undefined {
    for (const series of this.#options.series) {
      const index = series.data.findLastIndex((point) => !Number.isNaN(point[1]));
      const place = this.#placeOf(series, index);
      if (place) return place.x;
    }
    return undefined;
  }

  /** The place of the next point in sight, of whichever series. Closer ones can't be told apart. */
  nextPoint(x: number, direction: 1 | -1): number | undefined {
    const places = this.#options.series
      .map((series) => this.#neighbours(series, x + direction / 2)[direction > 0 ? 1 : 0]?.x)
      .filter((place) => place !== undefined);
    return minBy(places, (place) => Math.abs(place - x));
  }

  destroy(): void {
    this.#chart.destroy();
  }

  /** A canvas knows no design tokens. */
  #colour(token: string): string {
    this.#canvas.style.color = `var(${token})`;
    return getComputedStyle(this.#canvas).color;
  }
}

/** Pixels between events that belong together. */
const sameTime = 12;

const closestTo = (x: number, places: (ChartPlace | undefined)[]): ChartPlace | undefined =>
  minBy(
    places.filter((place) => place !== undefined),
    (place) => Math.abs(place.x - x),
  );
