/*
 * Checks the windows of report periods and what is built on them: the bounds sent to the back end,
 * the headings and the axis ticks. The clock is frozen and the home's offset set before each test,
 * so that expected dates can be written out. Window bounds are the home's clock time written as
 * UTC, while network dates and chart ticks are real instants; the cases keep to the hours around
 * midnight and clock changes, where the two are easily confused.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { standIn } from '../data/domain/timeZoneFixture.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { languageService } from '../text/languageService.ts';
import {
  getEndDate,
  getGraphReportDateRangeText,
  getNetworkDate,
  getPeriodLabel,
  getStartDate,
  toWindowBound,
} from './reportPeriods.ts';
import { formatChartTime, getAxisTicks, getTimeAxis, getZoomedTicks } from './timeAxis.ts';

/**
 * Shortens whole minutes only. A bound that is off by seconds keeps its tail and so fails the
 * comparison.
 */
const iso = (time: number) => new Date(time).toISOString().replace(':00.000Z', '');
const at = (text: string) => Date.parse(`${text}Z`);

// Vitest lifts this above the imports, so the cache already gets the mocked database when it is
// loaded.
vi.mock('../data/storage/localDatabase.ts');

beforeEach(() => {
  // With the offset of 60 minutes below, the home's clock shows 11:20 on a Monday.
  vi.useFakeTimers({ now: at('2025-03-10T10:20') });
  languageService.setLanguage('de');
  entityCache.utcOffset.set(60);
  // Vitest calls the returned function after each test, so neither the frozen clock nor the device
  // `unit` reaches the next one.
  return () => {
    vi.useRealTimers();
    void entityCache.devices.undefine('unit');
  };
});

// Columns are period, start, end, start of the window before and end of the one after. For
// "4hour", 10:20 less three hours is 07:20, hence 07:00; the window before ends there, so one
// second less and another three hours give 03:59:59, hence 03:00.
test.each([
  ['1hour', '2025-03-10T10:00', '2025-03-10T11:00', '2025-03-10T09:00', '2025-03-10T12:00'],
  ['4hour', '2025-03-10T07:00', '2025-03-10T11:00', '2025-03-10T03:00', '2025-03-10T15:00'],
  ['24hour', '2025-03-10T00:00', '2025-03-11T00:00', '2025-03-09T00:00', '2025-03-12T00:00'],
  ['week', '2025-03-10T00:00', '2025-03-17T00:00', '2025-03-03T00:00', '2025-03-24T00:00'],
  ['month', '2025-03-01T00:00', '2025-04-01T00:00', '2025-02-01T00:00', '2025-05-01T00:00'],
  ['year', '2025-01-01T00:00', '2026-01-01T00:00', '2024-01-01T00:00', '2027-01-01T00:00'],
  ['decade', '2016-01-01T00:00', '2026-01-01T00:00', '2006-01-01T00:00', '2036-01-01T00:00'],
])('"%s" has its window, one before and one after', (period, start, end, before, after) => {
  expect([getStartDate(period), getEndDate(period)].map(iso)).toEqual([start, end]);
  expect([getStartDate(period, at(start)), getEndDate(period, at(end))].map(iso)).toEqual([before, after]);
});

test('a week begins on Monday, also for those who look on a Sunday', () => {
  // At home it is 23:59 on Sunday, the last minute of the week. Sunday is day 0, and (0 + 6) % 7
  // goes back six days to 3 March.
  vi.setSystemTime(at('2025-03-09T22:59'));
  expect([getStartDate('week'), getEndDate('week')].map(iso)).toEqual([
    '2025-03-03T00:00',
    '2025-03-10T00:00',
  ]);
});

test('an unknown period is the present instant', () => {
  // The frozen clock makes the instants equal. The start of 0 is ignored, since an unknown period
  // has no length to add to it.
  expect([getStartDate('None'), getEndDate('None', 0)]).toEqual([Date.now(), Date.now()]);
  expect(getPeriodLabel('None')).toBeUndefined();
});

/**
 * The window as the back end gets it: instants in UTC, cut to the minute.
 */
const bounds = (period: string) =>
  [getStartDate(period), getEndDate(period)].map((time) => getNetworkDate(time, period).slice(0, 16));

// Columns are zone, present offset in minutes, time now in UTC, period, start and end. The present
// offset alone would not do for the last two rows: Berlin's 29 March begins one hour ahead of UTC
// and ends two ahead, so it runs from 23:00 to 22:00 and has 23 hours.
test.each([
  // While UTC still has the day before, or already the next one.
  ['Europe/Berlin', 60, '2026-12-31T23:10', '24hour', '2026-12-31T23:00', '2027-01-01T23:00'],
  ['America/New_York', -300, '2026-12-27T01:10', '24hour', '2026-12-26T05:00', '2026-12-27T05:00'],
  ['Asia/Tokyo', 540, '2026-12-31T15:10', 'year', '2026-12-31T15:00', '2027-12-31T15:00'],
  // Over a clock change.
  ['Europe/Berlin', 120, '2026-03-29T12:00', '24hour', '2026-03-28T23:00', '2026-03-29T22:00'],
  ['Europe/Berlin', 60, '2026-10-25T12:00', 'month', '2026-09-30T22:00', '2026-10-31T23:00'],
])(
  'in %s, %s minutes ahead, at %s the present "%s" is that of the home',
  (zone, offset, now, period, ...at) => {
    vi.setSystemTime(`${now}Z`);
    standIn(zone, offset);
    expect(bounds(period)).toEqual(at);
  },
);

test('in winter the reports of summer have their own hours and months', () => {
  vi.setSystemTime(at('2025-12-10T10:20'));
  standIn('Europe/Berlin', 60);
  // Ticks are reckoned in instants, so the calendar bounds are converted first. The fourth month
  // begins in summer time, at 22:00 UTC, although the present offset is that of winter.
  const [min, max] = [getStartDate('year'), getEndDate('year')].map((time) => toWindowBound(time, 'year'));
  const months = getAxisTicks(min!, max!, 1, 'year');
  expect(months[3]).toBe(at('2025-03-31T22:00'));
  expect(formatChartTime('%e %b %H:%M', months[3]!)).toBe('1 Apr. 00:00');
  // Takes day and time in October 2025 as the home's clock shows them.
  const zoomedTo = (...bounds: [string, string]) => {
    const [from, to] = bounds.map((time) => toWindowBound(at(`2025-10-${time}`), '24hour'));
    return getZoomedTicks(from!, to!);
  };
  // The clock goes back in this night, so these six hours on the clock last seven. The first two
  // ticks are four real hours apart, the next two three.
  const hours = zoomedTo('26T00:00', '26T06:00');
  expect(hours.ticks.map(hours.format)).toEqual(['00:00', '03:00', '06:00']);
  // Dates stand over the middle of their day.
  const days = zoomedTo('24T13:00', '27T18:00').ticks;
  // The window opens at 13:00 on the 24th, after that day's noon, so the 24th has no date.
  expect(days.map((day) => formatChartTime('%e %H:%M', day))).toEqual(['25 12:00', '26 12:00', '27 12:00']);
});

test("the back end is asked for the home's days, and for hours as they are", () => {
  expect(bounds('24hour')).toEqual(['2025-03-09T23:00', '2025-03-10T23:00']);
  expect(bounds('1hour')).toEqual(['2025-03-10T10:00', '2025-03-10T11:00']);
  // The home's clock now shows 05:20, still 10 March, and its day began at 05:00 UTC.
  entityCache.utcOffset.set(-300);
  expect(bounds('24hour')).toEqual(['2025-03-10T05:00', '2025-03-11T05:00']);
  // Without a period the time is taken for an instant and not converted.
  expect(getNetworkDate(getStartDate('24hour'))).toBe('2025-03-10T00:00:00.000Z');
});

// The end bound is the first moment after the window. Headings of days and longer therefore look
// one millisecond before it, and a week that ends on 17 March at 00:00 reads 16.03.
test.each([
  ['1hour', '10.03.2025 11:00 - 12:00'],
  ['24hour', '10.03.2025'],
  ['week', '10.03.2025 - 16.03.2025'],
  ['month', 'März 2025'],
  ['year', '2025'],
  ['decade', '2016 - 2025'],
])('the heading of "%s" is %s, with or without bounds', (period, text) => {
  expect(getGraphReportDateRangeText(period, getStartDate(period), getEndDate(period))).toBe(text);
  // The heading of hours follows the home's clock and would change with the offset. The others
  // stay, because it is 10 March at both offsets.
  if (period !== '1hour') entityCache.utcOffset.set(-300);
  expect(getGraphReportDateRangeText(period, getStartDate(period), getEndDate(period))).toBe(text);
  expect(getGraphReportDateRangeText(period)).toBe(text);
});

function labelsOf(period: string): string {
  // `isLast` distinguishes the two midnights of a day: the first reads 00:00, the last 24:00.
  const { min, max, tickInterval, formatter } = getTimeAxis(period, getStartDate(period), getEndDate(period));
  const ticks = getAxisTicks(min, max, tickInterval, period);
  return ticks.map((value) => formatter({ value, isLast: value === max })).join(' ');
}

test.each([
  ['24hour', '00:00 06:00 12:00 18:00 24:00'],
  ['week', 'Mo Di Mi Do Fr Sa So'],
  ['month', '1 8 15 22 29'],
  ['year', 'Jan Feb März Apr Mai Juni Juli Aug Sept Okt Nov Dez'],
  ['decade', '2016 2017 2018 2019 2020 2021 2022 2023 2024 2025'],
])('the ticks of "%s" follow the home\'s calendar', (period, labels) => {
  // One offset ahead of UTC and one behind, so that a shift in either direction would show in the
  // labels.
  for (const offset of [120, -300]) {
    entityCache.utcOffset.set(offset);
    expect(labelsOf(period)).toBe(labels);
  }
});

test('an hour that comes twice has its tick each time', () => {
  // It is 02:20 for the second time that night. The window runs from 22:00 to 02:00 UTC, and both
  // 00:00 and 01:00 UTC read 02:00 at home.
  vi.setSystemTime(at('2025-10-26T01:20'));
  standIn('Europe/Berlin', 60);
  expect(labelsOf('4hour')).toBe('00:00 01:00 02:00 02:00 03:00');
  expect(labelsOf('1hour')).toBe('02:00 02:15 02:30 02:45 03:00');
});

test('a day that ends a minute early has its last tick at the end', () => {
  const [min, max] = [at('2025-03-10T00:00'), at('2025-03-10T23:59')];
  expect(getAxisTicks(min, max, undefined, '24hour').at(-1)).toBe(max);
  // Steps of six hours reach 18:00 with four ticks; the fifth is for the end of the window.
  expect(getAxisTicks(min, max, 6 * 3_600_000)).toHaveLength(5);
  // Of a report without periods, the window is a moment.
  expect(getAxisTicks(min, min)).toEqual([min]);
});
