/*
 * Checks the line that generatePreviewData draws for one day, and the conversion between hours and
 * clock text in both directions. The clock is frozen because the line starts at today's midnight.
 * Points are compared as short texts of day, time and value.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { generatePreviewData } from './dayProfile.ts';
import { getPointInTime, getTimeAndHour } from './hoursOfDay.ts';

beforeEach(() => vi.useFakeTimers({ now: Date.parse('2026-03-10T21:00:00Z') }));
afterEach(() => vi.useRealTimers());

/** By the clock at home, which is two hours ahead. */
function profileOf(items: [min: number, max: number, value: number][]): string[] {
  const offset = -2 * 3_600_000;
  const mapper = ([min, max, value]: (typeof items)[number]) => ({ min, max, value });
  // Taking the offset away again makes toISOString print the time at home: midnight there is 22:00
  // UTC on the 9th, and reads as 10T00:00.
  return generatePreviewData({ baseValue: 20, offset, items, mapper }).map(
    ([time, value]) => `${new Date(time - offset).toISOString().slice(8, 16)} ${value}`,
  );
}

test.each<[string, [number, number, number][], string]>([
  [
    'in any order',
    [
      [18, 22, 21],
      [6, 8, 22],
    ],
    '00:00 20, 05:59 20, 06:00 22, 08:00 22, 08:01 20, 17:59 20, 18:00 21, 22:00 21, 22:01 20, 23:59 20',
  ],
  [
    'one after the other',
    [
      [0, 6, 18],
      [6, 8, 22],
    ],
    '00:00 18, 06:00 18, 06:01 22, 08:00 22, 08:01 20, 23:59 20',
  ],
  ['until midnight', [[22, 24, 21]], '00:00 20, 21:59 20, 22:00 21, 23:59 21'],
  ['none', [], '00:00 20, 23:59 20'],
])('the line of a day with periods %s', (_name, periods, expected) => {
  const points = expected.split(', ').map((point) => `10T${point}`);
  expect(profileOf(periods)).toEqual(points);
});

test.each([
  [6, '06:00'],
  [6 + 1 / 3, '06:20'],
  [6.5, '06:30'],
  [22.75, '22:45'],
  [23 + 59 / 60, '23:59'],
  [24, '24:00'],
])('%s hours are %s', (hours, time) => {
  expect(getTimeAndHour(hours)).toBe(time);
  // toBe wants the very same number: 06:20 must give exactly 6 + 1 / 3, and 24:00 must stay 24
  // instead of becoming 0.
  expect(getPointInTime(time)).toBe(hours);
});
