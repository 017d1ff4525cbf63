import type { Chart } from 'chart.js';
import { minBy } from 'es-toolkit';
import type { ChartPoint } from '../../records/reportRecords.ts';
import type { ChartSeries } from '../reportSeries.ts';
import { columnEnd } from './chartColumns.ts';
import { type CurveDay, middleOfDay } from './chartDays.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { heightAt, isOnCurve, middleOf, pointsAround, shiftOf } from './chartPoints.ts';

export interface ChartPlace {
  /** What is read there. */
  point: ChartPoint;
  x: number;
  y: number;
  /** Of its dot, if that lies elsewhere: where the value still holds. */
  dotX?: number;
  /** That the point stands for. */
  day?: CurveDay;
}

/** As it is drawn: perhaps through the middle of its days. */
interface DrawnSeries extends ChartSeries {
  days?: readonly CurveDay[];
}

const asDrawn = (series: ChartSeries, days?: readonly CurveDay[]): DrawnSeries =>
  days ? { ...series, days, data: days.map((each) => [middleOfDay(each), each.mean]) } : series;

/** Pixels between events that belong together. */
const sameTime = 12;

const closestTo = (x: number, places: (ChartPlace | undefined)[]): ChartPlace | undefined =>
  minBy(
    places.filter((place) => place !== undefined),
    (place) => Math.abs(place.x - x),
  );

/** What is read where a finger lies on a chart, or the arrow keys have led. Places are pixels of its canvas. */
export class ChartReading {
  readonly #chart: Chart<'line' | 'column'>;
  readonly #options: Pick<ReportChartOptions, 'xAxisOptions'> & { series: DrawnSeries[] };

  /** The days are those of each curve that is drawn by them. */
  constructor(
    chart: Chart<'line' | 'column'>,
    options: Pick<ReportChartOptions, 'series' | 'xAxisOptions'>,
    days: readonly (readonly CurveDay[] | undefined)[] = [],
  ) {
    this.#chart = chart;
    this.#options = { ...options, series: options.series.map((each, index) => asDrawn(each, days[index])) };
  }

  #placeOf(series: DrawnSeries, index: number): ChartPlace | undefined {
    const point = series.data[index];
    if (!point || Number.isNaN(point[1])) return undefined;
    const { left, right } = this.#chart.chartArea;
    const { [`x${series.xAxis}`]: xAxis, [`y${series.yAxis ?? 0}`]: yAxis } = this.#chart.scales;
    const x = xAxis!.getPixelForValue(point[0] + middleOf(series, this.#options.series));
    // From any further out of sight, an arrow key would fall back to the point that it came from.
    if (x < left - 0.25 || x > right + 0.25) return undefined;
    return { point, x, y: yAxis!.getPixelForValue(point[1]), day: series.days?.[index] };
  }

  /** The day to which a place belongs, as the first of these curves tells it that knows any. */
  #dayAt(x: number, curves = this.#options.series): ChartPlace | undefined {
    for (const series of curves) {
      const time = this.#chart.scales[`x${series.xAxis}`]!.getValueForPixel(x)!;
      const index = series.days?.findLastIndex(({ from, to }) => from <= time && time <= to) ?? -1;
      const place = this.#placeOf(series, index);
      if (place) return place;
    }
    return undefined;
  }

  /** What is drawn at a place though its own point lies out of sight. There it is read, and not at the edge. */
  #drawnAt(series: DrawnSeries, x: number): ChartPlace | undefined {
    const { data, type, pointRange, xAxis, yAxis = 0 } = series;
    const moment = this.#chart.scales[`x${xAxis}`]!.getValueForPixel(x)!;
    // A sum belongs to all of its time, also before the middle of it.
    const [own] = pointsAround(data, moment);
    const point = data[own];
    if (!point || series.days || this.#placeOf(series, own)) return undefined;
    const time = moment - shiftOf(series, this.#options.series);
    const [, next] = pointsAround(data, time);
    const { max, end = max } = this.#options.xAxisOptions[xAxis]!;
    const isDrawn =
      type === 'column'
        ? time < columnEnd(point[0], data[next]?.[0] ?? end, pointRange)
        : isOnCurve(data, time);
    if (!isDrawn) return undefined;
    const y = this.#chart.scales[`y${yAxis}`]!.getPixelForValue(heightAt(series, time)!);
    return { point: pointRange > 1 ? point : [time, point[1]], x, y };
  }

  /** The nearest points on both sides of a place. */
  #neighbours(series: DrawnSeries, x: number): (ChartPlace | undefined)[] {
    const time =
      this.#chart.scales[`x${series.xAxis}`]!.getValueForPixel(x)! - middleOf(series, this.#options.series);
    return pointsAround(series.data, time).map((index) => this.#placeOf(series, index));
  }

  /** The point to read from a place. None for a curve that is read at the place itself. */
  #nearestTo(series: DrawnSeries, x: number): ChartPlace | undefined {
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
    const nearest = closest?.x ?? x;
    const at = this.#dayAt(nearest)?.x ?? nearest;
    const isSameAxis = ({ xAxis }: ChartSeries) => xAxis === series[places.indexOf(closest)]?.xAxis;
    return places.map((place, index) => {
      const each = series[index]!;
      if (each.days) return this.#dayAt(at, [each]);
      // A column tells only of its own time.
      if (each.type === 'column') {
        return place && Math.abs(place.x - at) < this.#reachOf(each) ? place : undefined;
      }
      // The next step has not been taken yet. Curves that go on to the present end a moment apart.
      const isBefore = !place || (each.step && place.x > at + 1);
      const read = isBefore ? (this.#neighbours(each, at)[0] ?? this.#drawnAt(each, at)) : place;
      const isPast = read && read.x < at - 1;
      if (!read || (isPast && !isSameAxis(each) && this.#isOver(each, at))) return undefined;
      return this.#isLevel(each, read, at) ? { ...read, dotX: at } : read;
    });
  }

  /** From the point that is read to a place beside it. */
  #isLevel(series: ChartSeries, { point }: ChartPlace, x: number): boolean {
    const moment = this.#chart.scales[`x${series.xAxis}`]!.getValueForPixel(x)!;
    const time = moment - shiftOf(series, this.#options.series);
    return isOnCurve(series.data, time) && heightAt(series, time) === point[1];
  }

  /** Half the width of a column, in pixels. An event has none. */
  #reachOf({ xAxis, pointRange }: Pick<ChartSeries, 'xAxis' | 'pointRange'>): number {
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
      if (place) return this.#dayAt(place.x)?.x ?? place.x;
    }
    return undefined;
  }

  /** The place of the next point in sight, of whichever series. All of a day has been read with it. */
  nextPoint(x: number, direction: 1 | -1): number | undefined {
    const { x: middle = x, day } = this.#dayAt(x) ?? {};
    // Points that are closer can't be told apart, but a new day is narrow.
    const reach = day ? this.#reachOf({ xAxis: 0, pointRange: day.to - day.from }) + 0.01 : 0.5;
    const end = middle + direction * reach;
    const places = this.#options.series
      .map((series) => this.#neighbours(series, end)[direction > 0 ? 1 : 0]?.x)
      .filter((place) => place !== undefined);
    return minBy(places, (place) => Math.abs(place - x));
  }
}
