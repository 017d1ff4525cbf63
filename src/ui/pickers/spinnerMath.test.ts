/*
 * Checks the arithmetic behind the date and time spinners on plain values, without drawing
 * anything. Dates are written as text and turned into day, month and year, so that a row of a
 * table reads as "from, part, step, to". The times go through a full circle: from 24 hours to what
 * the spinners show, and back again.
 */
import { expect, test } from 'vitest';
import { dateFormatFor, daySuffix, formatDay } from './dateFormats.ts';
import { dateSteps } from './dateSpinnerMath.ts';
import { timeSpinnerMath } from './timeSpinnerMath.ts';

const written = (text: string) => {
  const [year, month, day] = text.split('-').map(Number) as [number, number, number];
  return { day, month, year };
};

// A part turns around within itself and carries nothing over: December plus a month is January of
// the same year. The last day of a month stays the last, so 29 February 2024 leads to 31 March,
// while 28 February 2024, not the last, leads to the 28th.
test.each([
  ['2023-02-28', 'day', 1, '2023-02-01'],
  ['2024-02-28', 'day', 1, '2024-02-29'],
  ['2024-03-01', 'day', -1, '2024-03-31'],
  ['2024-01-31', 'month', 1, '2024-02-29'],
  ['2024-03-31', 'month', -1, '2024-02-29'],
  ['2023-03-30', 'month', -1, '2023-02-28'],
  ['2024-02-28', 'month', 1, '2024-03-28'],
  ['2024-02-29', 'month', 1, '2024-03-31'],
  ['2024-04-30', 'month', 1, '2024-05-31'],
  ['2024-01-01', 'month', -1, '2024-12-01'],
  ['2024-12-15', 'month', 1, '2024-01-15'],
  ['2024-02-29', 'year', 1, '2025-02-28'],
  ['2025-02-28', 'year', -1, '2024-02-29'],
  ['2024-02-28', 'year', 1, '2025-02-28'],
  ['1900-02-28', 'year', -1, '1899-02-28'],
  ['1999-02-28', 'year', 1, '2000-02-29'],
] as const)('from %s the %s moves by %i to %s', (from, part, step, to) => {
  expect(dateSteps[part](written(from), step)).toEqual(written(to));
});

test.each([
  ['MM-DD-YYYY', '03-05-2024'],
  ['DD.MM.YYYY', '05.03.2024'],
  ['DD-MM-YYYY', '05-03-2024'],
  ['JJ.MM.AAAA', '05.03.2024'],
  ['something else', '03-05-2024'],
])('the format "%s" shows %s', (format, text) => {
  expect(formatDay(written('2024-03-05'), dateFormatFor(format))).toBe(text);
});

test('only five days carry a suffix', () => {
  // 11 and 12 must stay out of both lists, although they end like 1 and 2.
  const days = Array.from({ length: 31 }, (_, index) => index + 1);
  expect(days.filter((day) => daySuffix(day) === 'ST')).toEqual([1, 21, 31]);
  expect(days.filter((day) => daySuffix(day) === 'ND')).toEqual([2, 22]);
});

/** 24-hour time → as a 12-hour clock shows it → after one hour up. */
test.each([
  [0, [12, 0], 1],
  [11, [11, 0], 0],
  [12, [12, 1], 13],
  [13, [1, 1], 14],
  [23, [11, 1], 12],
])('%i o’clock on a 12-hour clock', (hour, shown, next) => {
  const time = timeSpinnerMath.outsideTime({ hour, minute: 15, fullClock: false });
  expect([time.hour, time.meridiem]).toEqual(shown);
  expect(timeSpinnerMath.userTime(time)).toEqual({ hour, minute: 15 });
  // The half of the day stays as it is, so 11 PM goes to 12 PM: 23 becomes 12, not 0.
  const later = { ...time, hour: timeSpinnerMath.hour(false).next(time.hour) };
  expect(timeSpinnerMath.userTime(later).hour).toBe(next);
});

test('hours, minutes and halves of the day turn around', () => {
  const { hour, minute, meridiem } = timeSpinnerMath;
  expect([hour(true).next(23), hour(true).previous(0)]).toEqual([0, 23]);
  expect([hour(false).next(12), hour(false).previous(1)]).toEqual([1, 12]);
  expect([minute.next(59), minute.previous(0)]).toEqual([0, 59]);
  expect([meridiem.next(1), meridiem.previous(0)]).toEqual([0, 1]);
});
