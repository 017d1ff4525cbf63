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
import { day } from '../../data/domain/time.ts';
import type { ChartSet } from '../../styles/chartTheme.ts';
import type { ChartSeries } from '../reportSeries.ts';
import { type Axis, timeAxis, valueAxis } from './chartAxes.ts';
import { ColumnController, columnGradient, type ColumnOptions } from './chartColumns.ts';
import { type CurveDay, DayController, type DayPart, lineThrough, readDays, showsDays } from './chartDays.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { edgeValues, isDashed, isSolid, shiftOf } from './chartPoints.ts';
import { ChartReading } from './chartReading.ts';

Chart.register(
  BarElement,
  ColumnController,
  DayController,
  Decimation,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
);

/** In pixels: a dash, and the gap behind it. */
const dashes = [6, 4];

/** How opaque the band is that reaches from the lowest to the highest value of each day. */
const bandOpacity = 0.24;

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

/** With its axes, columns, days and reading, the one place that knows the chart library. What follows the finger lies above it and costs no redraw. */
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
  /** Of each curve that is drawn by its days where many are shown. */
  #days: (CurveDay[] | undefined)[] = [];
  /** Whether that is how they are drawn now. */
  #areDays?: boolean;
  /** Of what is drawn now. */
  reading: ChartReading;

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
        plugins: {
          // A phone has fewer pixels than a month has readings.
          decimation: { enabled: true, algorithm: 'min-max' },
          // Below all lines.
          filler: { drawTime: 'beforeDatasetsDraw' },
        },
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
    this.reading = new ChartReading(this.#chart, this.#options);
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
    this.#days = series.map((each) => readDays(each, xAxisOptions[each.xAxis]!, filter));
    this.#areDays = undefined;
    this.showRange(range);
  }

  showRange([from, to]: readonly [from: number, to: number]): void {
    let areDays = false;
    for (const [index, { min, max }] of this.#options.xAxisOptions.entries()) {
      const axis = this.#chart.options.scales![`x${index}`] as Axis;
      axis.min = min + (max - min) * from;
      axis.max = min + (max - min) * to;
      areDays = showsDays(axis.min, axis.max);
    }
    const wereDays = this.#areDays;
    if (areDays !== wereDays) {
      this.#areDays = areDays;
      this.#chart.data.datasets = this.#datasets();
      this.reading = new ChartReading(this.#chart, this.#options, areDays ? this.#days : []);
    }
    const edgesOf = (series: ChartSeries): [from: number, to: number] => {
      const { min, max } = this.#chart.options.scales![`x${series.xAxis}`] as { min: number; max: number };
      const shift = shiftOf(series, this.#options.series);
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
    // How much room lines take is known only now: the axes would move a little as the zoom goes on.
    if (wereDays === !areDays) this.#chart.update('none');
  }

  #colourOf(index: number): string {
    return this.#colours[index % this.#colours.length]!;
  }

  #dashesOf(series: ChartSeries): number[] {
    return isDashed(series, this.#options.series) ? dashes : [];
  }

  #datasets(): ChartDataset<'line' | 'column'>[] {
    const { series } = this.#options;
    const isStacked = series.some(({ stacking }) => stacking);
    const days = this.#areDays ? this.#days : [];
    const datasets = series.map((each, index) =>
      days[index] ? this.#dayLine(index, days[index], 'mean') : this.#dataset(each, index, isStacked),
    );
    // A band for each curve would turn all to mud.
    const band = days[0] ? [this.#dayLine(0, days[0], 'highest'), this.#dayLine(0, days[0], 'lowest')] : [];
    return [...datasets, ...band];
  }

  /** Means are a line, the others the edges of a band. */
  #dayLine(index: number, days: readonly CurveDay[], part: DayPart): ChartDataset<'line'> {
    const series = this.#options.series[index]!;
    const { data: values, xAxis, yAxis = 0 } = series;
    const colour = this.#colourOf(index);
    return {
      type: 'days',
      values,
      data: lineThrough(days, part),
      xAxisID: `x${xAxis}`,
      yAxisID: `y${yAxis}`,
      cubicInterpolationMode: 'monotone',
      // Down to the lower edge, which comes next.
      fill: part === 'highest' && '+1',
      backgroundColor: withOpacity(colour, bandOpacity),
      borderColor: colour,
      borderWidth: part === 'mean' ? this.#theme.lineWidth : 0,
      borderDash: this.#dashesOf(series),
      pointRadius: 0,
    } as unknown as ChartDataset<'line'>;
  }

  #dataset(series: ChartSeries, index: number, isStacked: boolean): ChartDataset<'line' | 'column'> {
    const shift = shiftOf(series, this.#options.series);
    const shared = {
      // By index: taking each pair apart takes as long as drawing it.
      data: series.data.map((point) => ({ x: point[0] + shift, y: point[1] })),
      xAxisID: `x${series.xAxis}`,
      yAxisID: `y${series.yAxis ?? 0}`,
      // Stacking costs much, so it is named only where it is wanted.
      ...(isStacked && { stack: series.stacking ?? `${index}` }),
    };
    const colour = this.#colourOf(index);
    const solid = isSolid(series, this.#options.series);
    if (series.type === 'column') {
      const { min, max, end = max } = this.#options.xAxisOptions[series.xAxis]!;
      const { pointRange } = series;
      // Days, months and years take turns, or they grow into one block.
      const fills = (pointRange >= day ? [0.6, 0.4] : [0.5]).map((palest) =>
        columnGradient(this.#chart.ctx, colour, withOpacity(colour, palest)),
      );
      const lineColour = solid ? undefined : colour;
      const own: ColumnOptions = { pointRange, start: min, end, fills, lineColour };
      return { ...shared, ...own, type: 'column', grouped: false } as unknown as ChartDataset<'column'>;
    }
    return {
      ...shared,
      type: 'line',
      // Without any, the library puts points that lie close together on whole pixels: a slope grew teeth.
      tension: 1e-9,
      stepped: series.step,
      fill: series.type === 'area' && solid && 'origin',
      borderColor: colour,
      // A wider line would fill what lies between so many.
      borderWidth: series.data.length > 1000 ? 1 : this.#theme.lineWidth,
      borderDash: this.#dashesOf(series),
      pointRadius: 0,
      // Of its two ends only the latest, and whole also at the edge.
      ...(this.#isDot(series) && { pointRadius: [0, 3].slice(-series.data.length), clip: 4 }),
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

  destroy(): void {
    this.#chart.destroy();
  }

  /** A canvas knows no design tokens. */
  #colour(token: string): string {
    this.#canvas.style.color = `var(${token})`;
    return getComputedStyle(this.#canvas).color;
  }
}
