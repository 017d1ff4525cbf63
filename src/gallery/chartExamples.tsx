/*
 * Draws sample charts from computed values, so no measured data is needed. An entry of `charts`
 * gives just the options that set it apart; `optionsOf` adds the day's time axis, one value axis
 * for each unit and the defaults, and `Chart` hands the result to `ReportChart`. Times count from
 * the start of the current day, so the entries are functions that run when a chart is drawn, not
 * when the module loads.
 */
import type { ChartPoint, UtilityReading } from '../records/reportRecords.ts';
import type { ReportChartOptions } from '../reports/chart/chartOptions.ts';
import { ReportChart } from '../reports/chart/reportChart.tsx';
import { getEndDate, getStartDate } from '../reports/reportPeriods.ts';
import { getExtraData, getSeries, getSeriesForStackingColumn } from '../reports/reportSeries.ts';
import { getTimeAxis } from '../reports/timeAxis.ts';
import { useStore } from '../ui/useHome.tsx';
import type { Examples } from './example.tsx';

const quarter = 900_000;
const today = () => getTimeAxis('24hour', getStartDate('24hour'), getEndDate('24hour'));

/** One value for each quarter of an hour, until the evening. */
const points = (value: (hour: number) => number): ChartPoint[] =>
  Array.from({ length: 80 }, (_, index) => [today().min + index * quarter, value(index / 4)]);

const curve = (name: string, unit: string, value: (hour: number) => number) =>
  getSeries(name, 'area', undefined, points(value), 1, unit, 0);
const temperature = () => curve('Temperature', '°C', (hour) => 20 + 2 * Math.sin((hour - 9) / 4));

/**
 * Newest first, with three records for each time, one per tariff; the tariff in force carries the
 * amount, the other two carry zero. At 18:00 `vl` is 0.1 + 0.4 = 0.5 and `cv` a third of it, both
 * under tariff 2.
 */
function readings(): UtilityReading[] {
  return points((hour) => 0.1 + 0.4 * Math.exp(-((hour - 18) ** 2) / 6))
    .toReversed()
    .flatMap(([time, vl]) => {
      const hour = (time - today().min) / (4 * quarter);
      // The upper bounds are excluded: 5:45 is tariff 0, 6:00 is 1 and 17:00 is 2.
      const tariff = hour < 6 ? 0 : hour < 17 ? 1 : 2;
      const ti = new Date(time).toISOString();
      return [0, 1, 2].map((tt) => ({ ti, tt, ...(tt === tariff ? { vl, cv: vl / 3 } : { vl: 0, cv: 0 }) }));
    });
}

const charts: Record<string, () => Partial<ReportChartOptions>> = {
  'Chart: a curve': () => ({ series: [temperature()], seriesNames: ['Temperature'] }),
  'Chart: two units': () => ({
    series: [temperature(), { ...curve('Humidity', '%', (hour) => 45 + hour / 3), yAxis: 1 }],
    seriesNames: ['Temperature', 'Humidity'],
  }),
  'Chart: steps': () => {
    const { data } = temperature();
    // Positions among the 80 quarter-hours: 0:00, 6:00, 15:00 and 19:00. They must stay below 80
    // for the `!` to hold.
    const changes = [0, 24, 60, 76].map((index) => data[index]!);
    return {
      series: [getSeries('Target', 'area', 'True', changes, 1, '°C', 0)],
      seriesNames: ['Target'],
    };
  },
  'Chart: tariffs': () => {
    const series = getSeriesForStackingColumn('Use', 'column', undefined, readings(), quarter, 'kWh');
    return {
      series,
      seriesNames: series.map(({ name }) => name),
      groupedProperties: true,
      extraData: [0, 1, 2].map((tariff) =>
        getExtraData(
          readings().filter(({ tt }) => tt === tariff),
          true,
        ),
      ),
      extraDataUnit: ['€', '€', '€'],
    };
  },
  'Chart: two rows of sums': () => {
    // Keeps the points at 0:00, 4:00, 8:00, 12:00 and 16:00; `first` shifts the wave so that the
    // two rows differ.
    const everyFourHours = (name: string, first: number) => {
      const data = points((hour) => 3 + 2 * Math.sin(hour + first)).filter((_, index) => index % 16 === 0);
      return getSeries(name, 'column', undefined, data, 16 * quarter, 'kWh', 0);
    };
    return {
      series: [everyFourHours('Today', 0), everyFourHours('Before', 2)],
      seriesNames: ['Today', 'Before'],
    };
  },
  'Chart: small': () => ({
    series: [temperature()],
    seriesNames: ['Temperature'],
    chart: { height: 150 },
    buttonChart: false,
  }),
  'Chart: nothing to draw': () => ({}),
};

function optionsOf(make: () => Partial<ReportChartOptions>): ReportChartOptions {
  const { series = [], seriesNames = [], ...others } = make();
  // First use decides the axis number: °C becomes 0 and % becomes 1, which the `yAxis: 1` of the
  // humidity curve relies on. Series with the same unit share an axis.
  const units = [...new Set(series.map(({ tooltip }) => tooltip.valueSuffix))];
  return {
    series,
    seriesNames,
    filter: '24hour',
    xAxisOptions: [today()],
    yAxisOptions: units.map((Unit, index) => ({ Unit, opposite: index === 0, enabled: true, findMin: true })),
    buttonChart: true,
    ...others,
  };
}

/** Today begins when the home's time is known. */
function Chart({ make }: { make: () => Partial<ReportChartOptions> }) {
  // The result is dropped on purpose: following the offset is what draws the chart again with a
  // new start of the day.
  useStore('application', ({ utcOffset }) => utcOffset);
  return <ReportChart options={optionsOf(make)} />;
}

export const chartExamples: Examples = Object.fromEntries(
  Object.entries(charts).map(([name, make]) => [name, () => <Chart make={make} />]),
);
