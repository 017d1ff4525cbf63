/*
 * Checks how a month of points is condensed into days and how a line is laid through them. The
 * builders below produce points or a series over one October in Berlin, `daysOf` passes them to
 * `readDays`, and its days are compared directly or after `lineThrough`. The table at the end
 * covers only the choice between days and single values.
 */
import { expect, test, vi } from 'vitest';
import { day, hour } from '../../data/domain/time.ts';
import { standIn } from '../../data/domain/timeZoneFixture.ts';
import type { ChartPoint } from '../../records/reportRecords.ts';
import { type ChartSeries, getSeries } from '../reportSeries.ts';
import { lineThrough, readDays } from './chartDays.ts';

vi.mock('../../data/storage/localDatabase.ts');

/** In Berlin: the clocks change on the 25th. */
const [min, max] = [Date.parse('2026-10-01T00:00+02:00'), Date.parse('2026-11-01T00:00+01:00')];
standIn('Europe/Berlin', undefined);

/**
 * `value` gets the time since `min`, not the timestamp. Rounding up counts the extra hour of the
 * month: daily steps give 32 points, hourly ones 745.
 */
const every = (step: number, value: (time: number) => number): ChartPoint[] =>
  Array.from({ length: Math.ceil((max - min) / step) }, (_, index) => [
    min + index * step,
    value(index * step),
  ]);
const curve = (data: ChartPoint[], change: Partial<ChartSeries> = {}): ChartSeries => ({
  ...getSeries('Warmth', 'area', undefined, data, 1, '°C', 0),
  ...change,
});
const daysOf = (data: ChartPoint[]) => readDays(curve(data), { min, max }, 'month')!;

test('a value counts for as long as it held, in the days of the home', () => {
  const changes = Array.from({ length: 31 }, (_, index): ChartPoint[] => {
    const date = `2026-10-${String(index + 1).padStart(2, '0')}`;
    const offset = index < 24 ? '+02:00' : '+01:00';
    return [
      [Date.parse(`${date}T06:00${offset}`), 21],
      [Date.parse(`${date}T12:00${offset}`), 17],
    ];
  }).flat();
  const days = daysOf([[min, 17], ...changes, [max - 1, 17]]);
  expect(days).toHaveLength(31);
  expect(days[0]).toEqual({ from: min, to: min + day, mean: 18, lowest: 17, highest: 21 });
  expect(days[24]!.to - days[24]!.from).toBe(25 * hour);
  // Midnight to six lasts seven hours here, so 17 holds for 7 + 12 = 19 hours.
  expect(days[24]!.mean).toBeCloseTo((6 * 21 + 19 * 17) / 25);
  // Only close to 18, as the last point ends the day a millisecond early.
  expect(days[30]!.mean).toBeCloseTo(18);
});

test('a line goes as far as something is known: to the present, and not over a gap', () => {
  const data = every(hour, (time) => (time >= 2.5 * day && time < 4 * day ? NaN : Math.floor(time / day)));
  // The last point holds for no time, so day 5 ends at 5.25 and has its middle at 5.125.
  const known = data.filter(([time]) => time <= min + 5.25 * day);
  const line = lineThrough(daysOf(known), 'mean').map(({ x, y }) => [(x - min) / day, y]);
  expect(line).toEqual([
    [0, NaN],
    [0, 0],
    [0.5, 0],
    [1.5, 1],
    [2.25, 2],
    [2.5, 2],
    [4, NaN],
    [4, 4],
    [4.5, 4],
    [5.125, 5],
    [5.25, 5],
  ]);
});

const often = every(hour, (time) => Math.sin(time));

// Few means at most 1.25 inner points a day: over the month about 38.8, so 61 are condensed and 32
// are not. Eight days are just enough.
test.each<[string, ChartSeries, number, boolean]>([
  ['many values a day', curve(often), max, true],
  ['the same in eight days', curve(often), min + 8 * day, true],
  ['the same in a week', curve(often), min + 7 * day, false],
  ['two values a day', curve(every(day / 2, () => 20)), max, true],
  ['a value a day', curve([[min, 20], ...every(day, () => 20), [max - 1, 20]]), max, false],
  ['what has only just been told', curve(often.slice(0, 2)), max, false],
  ['nothing', curve([]), max, false],
  ['states', curve(often, { tooltip: { valueSuffix: '' } }), max, false],
  ['columns', curve(often, { type: 'column' }), max, false],
])('%s: by days %3$s', (_, series, end, expected) => {
  expect(readDays(series, { min, max: end }, 'month') !== undefined).toBe(expected);
});
