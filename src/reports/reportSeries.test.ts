/*
 * Checks how readings and activities become chart series: summing tariffs, ordering points,
 * extending a curve to the edges of its window, and naming series with their units and costs. The
 * data come newest first and are drawn oldest first. Names, units and second values are separate
 * lists matched by position, so several cases compare their order and length.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { ChartPoint, ReportDefinition, UtilityReading } from '../records/reportRecords.ts';
import { languageService } from '../text/languageService.ts';
import {
  type ChartSeries,
  getActivityDataFormatted,
  getExtraData,
  getExtraDataForMultipleCapability,
  getExtraDataUnit,
  getMinValue,
  getSeriesForStackingColumn,
  getSeriesNamesList,
  getSumActivityList,
  getValueFromData,
  holdValues,
  pointRangeOf,
  type ReportDataItem,
} from './reportSeries.ts';

vi.mock('../data/storage/localDatabase.ts');
beforeEach(() => languageService.setLanguage('en'));

const noon = Date.UTC(2025, 2, 10, 12);
const hour = 3_600_000;
/**
 * `cv` is a tenth of `vl` unless given, so the expected costs can be read off the values.
 */
const reading = (time: number, tt: number, vl: number, cv = vl / 10): UtilityReading => ({
  ti: new Date(time).toISOString(),
  vl,
  cv,
  tt,
});
/** Newest first, as the back end sends them. */
const readings = [
  ...[1, 2, 3].map((vl, tt) => reading(noon + hour, tt, vl)),
  ...[4, 5, 6].map((vl, tt) => reading(noon, tt, vl)),
];

test('the tariffs of one time are summed, as often as one asks', () => {
  // Asked twice, because sums written into the readings themselves would make the second answer
  // larger.
  expect(getSumActivityList(readings).map(({ vl }) => vl)).toEqual([6, 15]);
  expect(getSumActivityList(readings).map(({ vl }) => vl)).toEqual([6, 15]);
  // A further reading of noon with `tt` 0 does not join the finished sum of 15 but begins one of
  // its own.
  expect(getSumActivityList([...readings, reading(noon, 0, 7)]).map(({ vl }) => vl)).toEqual([6, 15, 7]);
});

test('points come oldest first; grouped columns are drawn from the readings', () => {
  expect(getActivityDataFormatted(readings, true, true, 'area')).toEqual([
    [noon, 15],
    [noon + hour, 6],
  ]);
  // The very same array, neither summed nor reversed: splitting it into tariffs needs the single
  // readings.
  expect(getActivityDataFormatted(readings, true, true, 'column')).toBe(readings);
  // The time names no zone and has to be read as UTC, not as the time of the machine.
  const activities = [{ eventTime: '2025-03-10T12:00:00', dataValue: 'TRUE' }];
  expect(getActivityDataFormatted(activities, false)).toEqual([[noon, 1]]);
});

// What has no place becomes NaN. An empty text must not turn into 0, as `Number` would have it,
// nor an unknown word into the index -1.
test.each([
  ['TRUE', {}, 1],
  ['21.5', {}, 21.5],
  ['', {}, NaN],
  ['Manu', { DisplayValues: {}, IndexOfValues: ['Auto', 'Manu'] }, 1],
  ['Gone', { DisplayValues: {}, IndexOfValues: ['Auto', 'Manu'] }, NaN],
])('the value "%s" is drawn at its place', (text, report, value) => {
  expect(getValueFromData(text, { PropertyType: 'P', ...report })).toBe(value);
});

const series = (values: number[], valueSuffix = '', yAxis?: number): ChartSeries => ({
  name: '',
  type: 'area',
  data: values.map((value, index) => [index, value]),
  step: false,
  pointRange: 1,
  xAxis: 0,
  yAxis,
  tooltip: { valueSuffix },
});

// Values from 10 to 20 give 8, and 50 to 60 give 48, each 2 below the least. NaN is passed over,
// and no values at all give 0 rather than Infinity. A series without `yAxis` belongs to axis 0,
// and one percentage is enough to bring its axis down to 0.
test('an axis has room below its values, and percentages begin at 0', () => {
  expect(getMinValue([series([10, NaN, 20])], 0)).toBe(8);
  expect(getMinValue([series([10, 20]), series([50], '%')], 0)).toBe(0);
  expect(getMinValue([series([10, 20]), series([50, 60], '', 1)], 1)).toBe(48);
  expect(getMinValue([series([])], 0)).toBe(0);
});

const steps = [{ area: { ApplySteps: 'True' } }];

test('a sum stands for its whole day, what a meter measures for its moment', () => {
  const rangeOf = (Data: string, kind: string) =>
    pointRangeOf({ PropertyType: 'P', DataSource: { Data } }, kind, 'week');
  expect([rangeOf('energy', 'column'), rangeOf('water', 'area')]).toEqual([24 * hour, 24 * hour]);
  // The week's summing by days does not apply to these: a curve of "storage" has points of width
  // 1, a column of "power" a quarter of an hour.
  expect([rangeOf('storage', 'area'), rangeOf('power', 'column')]).toEqual([1, hour / 4]);
});

// Columns are the change to the report, whether the device is silent, the end of the window, the
// points told and the points drawn, in hours after midnight; now is 12. A measured value is
// trusted for a day: from -16 to 9 are 25 hours, so it is dropped, while the one at -2 moves to
// the window's start at 0. A past window ends one millisecond before its bound, since the bound
// belongs to the next.
test.each<[string, Partial<ReportDefinition>, boolean, number, number[], number[]]>([
  ['holds until now', {}, false, 24, [6, 9], [6, 9, 12]],
  ['holds to the last moment of a past window', {}, false, 10, [6, 9], [6, 9, (10 * hour - 1) / hour]],
  ['of a silent device may have changed', {}, true, 24, [6, 9], [6, 9]],
  ['that a meter has counted is over', { DataSource: { Data: 'energy' } }, false, 24, [6, 9], [6, 9]],
  ['from before begins the curve', {}, false, 24, [-2, 9], [0, 9, 12]],
  ['from before begins it while nothing is new', {}, false, 24, [-2], [0, 12]],
  ['from before does so until the device fell silent', {}, true, 24, [-2, 9], [0, 9]],
  ['from before a silent device tells nothing', {}, true, 24, [-2], []],
  ['from more than a day before the next is too old', {}, false, 24, [-16, 9], [9, 12]],
  ['from more than a day before now is too old', {}, false, 24, [-13], []],
  ['that somebody has set holds for ever', { Type: steps }, true, 24, [-99], [0, 12]],
])('a value %s', (_, change, isSilent, end, told, drawn) => {
  vi.useFakeTimers({ now: noon });
  // Runs even when the expectation fails, so the frozen clock does not leak into other tests.
  onTestFinished(() => void vi.useRealTimers());
  const midnight = noon - 12 * hour;
  const points = told.map((hours): ChartPoint => [midnight + hours * hour, 20]);
  const report = { PropertyType: 'P', Type: [{ area: {} }], ...change };
  const window = { min: midnight, max: midnight + end * hour };
  const held = holdValues(points, report, 'area', window, isSilent);
  expect(held.map(([time]) => (time - midnight) / hour)).toEqual(drawn);
});

const Legend = [
  { PropertyName: 'vl', Unit: 'kWh' },
  { PropertyName: 'cv', Unit: '€' },
];
const item = (seriesName: string, change: Partial<ReportDataItem> = {}): ReportDataItem => ({
  capabilityId: seriesName,
  seriesName,
  data: [],
  allData: readings,
  report: { PropertyType: 'P', Legend } as ReportDefinition,
  ...change,
});
/**
 * One item that splits into tariffs and one without data or legend, which must still keep its
 * place in each list.
 */
const items = [
  item('Use', { groupedProperties: true }),
  item('Power', { allData: [], report: { PropertyType: 'Q' } }),
];

test('tariffs are three series, with names, second values and units to match', () => {
  const names = ['Use(Night)', 'Use(Day)', 'Use(Evening)'];
  expect(getSeriesNamesList(items, 'column')).toEqual([...names, 'Power']);
  // "Use" yields its unit three times and "Power" an empty one, so the fourth unit still meets the
  // fourth name.
  expect(getExtraDataUnit(items, 'column')).toEqual(['€', '€', '€', '']);
  const stacked = getSeriesForStackingColumn('Use', 'column', undefined, readings, 1, 'kWh');
  expect(stacked.map(({ name, data }) => [name, data.map(([, value]) => value)])).toEqual([
    [names[0], [4, 1]],
    [names[1], [5, 2]],
    [names[2], [6, 3]],
  ]);
  // Each tariff has its own costs, oldest first: 4 and 1 for the night cost 0.4 and 0.1.
  const extra = getExtraDataForMultipleCapability(items, true, 'column');
  expect(extra.map((costs) => costs?.map(({ cv }) => cv))).toEqual([
    [0.4, 0.1],
    [0.5, 0.2],
    [0.6, 0.3],
    undefined,
  ]);
});

test('as a curve they are one, and the units keep in step', () => {
  expect(getSeriesNamesList(items, 'area')).toEqual(['Use', 'Power']);
  expect(getExtraDataUnit(items, 'area')).toEqual(['€', '']);
  const [use, power] = getExtraDataForMultipleCapability(items, true, 'area');
  // Noon costs 0.4 + 0.5 + 0.6 = 1.5. The later sum, 0.1 + 0.2 + 0.3, is not exactly 0.6 in
  // floating point.
  expect(use?.map(({ cv }) => cv)).toEqual([1.5, expect.closeTo(0.6)]);
  expect(power).toBeUndefined();
});

test('a time that cost nothing takes the costs from no other', () => {
  // The later reading cost 0 and must keep its entry; left out, it would shift the costs against
  // the points. Only when nothing cost anything is there no list.
  const extra = getExtraData([reading(noon + hour, 0, 1, 0), reading(noon, 0, 1)], true);
  expect(extra?.map(({ cv }) => cv)).toEqual([0.1, 0]);
  expect(getExtraData([reading(noon, 0, 1, 0)], true)).toBeUndefined();
  expect(getExtraData(readings, false)).toBeUndefined();
});
