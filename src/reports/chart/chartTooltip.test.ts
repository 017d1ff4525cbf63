/*
 * Checks the texts of the tooltip's rows for one point of each series. Each case names only the
 * options that matter to it; these are completed, turned into rows and joined into one string for
 * each row, name first. An empty part still leaves the blank behind the colon, as the case with
 * NaN expects.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { languageService } from '../../text/languageService.ts';
import type { ChartSeries } from '../reportSeries.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { getTooltipRows } from './chartTooltip.tsx';

vi.mock('../../data/storage/localDatabase.ts');
// The decimal comma and the wording under "de" that the cases expect both hang on this language.
beforeEach(() => languageService.setLanguage('de'));

const series = (name: string, value: number, valueSuffix = 'kWh'): ChartSeries => ({
  name,
  type: 'area',
  data: [[1, value]],
  step: false,
  pointRange: 1,
  xAxis: 0,
  tooltip: { valueSuffix },
});
/**
 * The time is that of the one point in a series above, since a cost is found by equal time.
 */
const costs = (cv: number) => [{ ti: 1, cv }];

function rowsOf(change: Partial<ReportChartOptions> & { series: ChartSeries[] }): string[] {
  // The change is spread last, so a case may replace any default.
  const options = {
    xAxisOptions: [],
    yAxisOptions: [],
    seriesNames: change.series.map(({ name }) => name),
    ...change,
  };
  const points = change.series.map(({ data }, index) => ({ series: index, point: data[0]! }));
  return getTooltipRows(options, points).map(({ name, parts }) => [name, ...parts].join(' '));
}

const use = [series('Use', 1.5)];
/**
 * Positions give the values 0, 1 and 2 and the costs 0, 0.1 and 0.2; the first cost is zero, so
 * its row expects none.
 */
const tariffs = ['(Night)', '(Day)', '(Evening)'];

test.each<[Parameters<typeof rowsOf>[0], string[]]>([
  [{ series: use, extraData: [costs(0.42)], extraDataUnit: ['€'] }, ['Use: 1,50 kWh 0,42 €']],
  [{ series: use, extraData: [costs(0)], extraDataUnit: ['€'] }, ['Use: 1,50 kWh']],
  [{ series: use, numberOfDecimals: 3 }, ['Use: 1,500 kWh']],
  [{ series: [series('Use', NaN)] }, ['Use: ']],
  [
    {
      series: [...use, series('Use', 931, 'W')],
      extraData: [costs(0.42), undefined],
      extraDataUnit: ['€', ''],
    },
    ['Use: 1,50 kWh 0,42 €', 'Use: 931,00 W'],
  ],
  [{ series: [series('Name', 3, '')] }, ['Name: 3,00']],
  [
    { series: [series('Door', 1)], display: ['Opened'], deviceLocalisation: { de: { Opened: 'Geöffnet' } } },
    ['Door: Geöffnet'],
  ],
  [
    {
      series: [series('Mode', 1, '')],
      displayValues: [{ Auto: 'A', Manu: 'M' }],
      sequenceOfValues: [['Auto', 'Manu']],
      deviceLocalisation: { de: { A: 'Nach Plan', M: 'Von Hand' } },
    },
    ['Mode: Von Hand'],
  ],
  [
    {
      series: tariffs.map((tariff, index) => series(`Use${tariff}`, index)),
      groupedProperties: true,
      extraData: tariffs.map((_, index) => costs(index / 10)),
      extraDataUnit: ['€', '€', '€'],
    },
    ['Use(Night): 0,00 kWh', 'Use(Day): 1,00 kWh 0,10 €', 'Use(Evening): 2,00 kWh 0,20 €'],
  ],
])('%# reads %2$j', (options, rows) => {
  expect(rowsOf(options)).toEqual(rows);
});
