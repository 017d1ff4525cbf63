/*
 * Checks how durations, days and times of day are put into words and converted between the home's
 * clock and UTC. The clock stands still at noon UTC of 10 March 2026, so "today" and the present
 * offset are fixed. The tests place the home either by `utcOffset` alone or by `standIn`, which
 * also defines a unit with a zone. Both live in the shared cache and have to be undone after each
 * test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { entityCache } from '../storage/entityCache.ts';
import { resetCurrentShc, setCurrentShc } from './currentShc.ts';
import {
  formatTime,
  getBackendTimeFromShcTime,
  getDayOfWeek,
  getShcTimeFromBackendTime,
  getPresentOffset,
  getShcTimeFromUtcTime,
  getUtcTimeFromShcTime,
  startOfDayAtHome,
  toShcTimeString,
  whenAtHome,
} from './shcTimeHelpers.ts';
import { dayjs } from './time.ts';
import {
  convertDateToShcDayText,
  convertNumberToTime,
  convertNumberToTimeValues,
  getDelayText,
} from './timeFormatting.ts';
import { standIn } from './timeZoneFixture.ts';

vi.mock('../storage/localDatabase.ts');

const { SHC_TYPE, SHC_VERSIONS } = staticConfig.generalStatic;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') });
  languageService.setLanguage('en');
});
// An offset, a unit or a current type left behind would move the times that the next test expects.
afterEach(() => {
  vi.useRealTimers();
  resetCurrentShc();
  entityCache.utcOffset.set(0);
  void entityCache.devices.undefine('unit');
});

// Parts that are zero are left out, except when nothing else remains. 180061 is 2 days (172800), 2
// hours (7200), 1 minute and 1 second.
test.each([
  [1, '1 second'],
  [59, '59 seconds'],
  [60, '1 minute'],
  [90, '1 minute 30 seconds'],
  [120, '2 minutes'],
  [3600, '1 hour'],
  [5400, '1 hour 30 minutes'],
  [7200, '2 hours'],
  [86400, '1 day'],
  [180_061, '2 days 2 hours 1 minute 1 second'],
  [0, '0 seconds'],
])('%s s are "%s"', (seconds, text) => {
  expect(convertNumberToTimeValues(seconds)).toBe(text);
});

test('durations as clock, and behind "after"', () => {
  // Hours aren't carried over into days: 360000 seconds are 100 hours, so the first part may have
  // three digits.
  expect([3725, 0, 360_000].map(convertNumberToTime)).toEqual(['01:02:05', '00:00:00', '100:00:00']);
  languageService.setLanguage('de');
  // Both are two days, but German wants another plural behind "after", which only getDelayText
  // asks for.
  expect([convertNumberToTimeValues(172_800), getDelayText(172_800)]).toEqual(['2 Tage', '2 Tagen']);
});

test('days are those of the home, in the language of the app', () => {
  entityCache.utcOffset.set(60);
  // An hour ahead of UTC, 23:30Z of 9 March is already 00:30 of the 10th, hence today, while
  // 22:30Z is 23:30 of the 9th. The last one lies three days back and gets its date.
  const days = ['2026-03-09T23:30Z', '2026-03-09T22:30Z', '2026-03-07T23:30Z', '2026-03-07T12:00:00'];
  expect(days.map(convertDateToShcDayText)).toEqual([
    'Today',
    'Yesterday',
    'The day before yesterday',
    'Saturday, March 7',
  ]);
  languageService.setLanguage('de');
  expect(convertDateToShcDayText('2026-03-07')).toBe('Samstag, 7. März');
});

test('each language that the app offers has names of its own for days and months', () => {
  const codes = languageService.languages.map(({ Code }) => Code);
  // Asked for a locale that isn't loaded, dayjs keeps the one it had, so a language without an
  // import would show up here as a different code.
  expect(codes.map((code) => dayjs().locale(code).locale())).toEqual(codes);
});

// `utcOffset` is the one that holds in March. New York has -240 then, as in July, but -300 in
// January, so noon of UTC becomes 08:00 and 07:00.
test.each([
  ['Europe/Berlin', 60, 'Jul 1, 2025 14:00', 'Jan 1, 2026 13:00'],
  ['Europe/Berlin', undefined, 'Jul 1, 2025 14:00', 'Jan 1, 2026 13:00'],
  ['America/New_York', -240, 'Jul 1, 2025 08:00', 'Jan 1, 2026 07:00'],
  ['Asia/Tokyo', 540, 'Jul 1, 2025 21:00', 'Jan 1, 2026 21:00'],
  ['Asia/Kolkata', 330, 'Jul 1, 2025 17:30', 'Jan 1, 2026 17:30'],
  // The unit's own clock counts where its zone says something else, or nothing.
  ['Europe/Berlin', 120, 'Jul 1, 2025 14:00', 'Jan 1, 2026 14:00'],
  ['Home/Sweet', 60, 'Jul 1, 2025 13:00', 'Jan 1, 2026 13:00'],
])('in %s, %s minutes ahead in March, noon of UTC is %s and %s', (timeZone, utcOffset, summer, winter) => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  standIn(timeZone, utcOffset);
  expect(['2025-07-01T12:00Z', '2026-01-01T12:00Z'].map(toShcTimeString)).toEqual([summer, winter]);
  expect(toShcTimeString('soon')).toBe('Invalid Date');
  // In March, as the clock of these tests says.
  expect(getPresentOffset()).toBe(utcOffset ?? 60);
});

// A day at home needn't have 24 hours: Berlin's 29 March has 23 and its 25 October has 25. The end
// is therefore the start of the next date, not the start plus a fixed length.
test.each([
  ['Europe/Berlin', 60, '2026-03-29', '2026-03-28T23:00', '2026-03-29T22:00'],
  ['Europe/Berlin', 60, '2026-10-25', '2026-10-24T22:00', '2026-10-25T23:00'],
  ['America/New_York', -240, '2026-03-08', '2026-03-08T05:00', '2026-03-09T04:00'],
  ['Asia/Tokyo', 540, '2027-01-01', '2026-12-31T15:00', '2027-01-01T15:00'],
  // There the clock jumps at midnight, so that the day begins at one.
  ['America/Santiago', -180, '2026-09-06', '2026-09-06T04:00', '2026-09-07T03:00'],
])('in %s, %s minutes ahead in March, %s lasts from %s to %s', (timeZone, utcOffset, date, ...bounds) => {
  standIn(timeZone, utcOffset);
  // dayjs takes a bare date as midnight in the machine's own zone, whereas the expected bounds are
  // midnights at home.
  const day = dayjs(date);
  const begins = [day, day.add(1, 'day')].map((each) => startOfDayAtHome(each).toISOString());
  expect(begins).toEqual(bounds.map((time) => `${time}:00.000Z`));
});

test('an hour that comes twice is the first one', () => {
  standIn('Europe/Berlin', 60);
  // The clock goes back from three to two that night, so 02:30 exists at 00:30Z and at 01:30Z. The
  // earlier is expected, and 03:30 is already an hour behind UTC's summer distance, at 02:30Z.
  const clock = ['2026-10-25T01:30', '2026-10-25T02:30', '2026-10-25T03:30'];
  expect(clock.map((time) => whenAtHome(time).toISOString().slice(11, 16))).toEqual([
    '23:30',
    '00:30',
    '02:30',
  ]);
});

test('times of day go to the back end as UTC on the oldest units, else as the local time', () => {
  // Two hours ahead, 07:30 at home is 05:30Z. After the change to the other type below, the same
  // offset no longer plays a part.
  entityCache.utcOffset.set(120);
  setCurrentShc(SHC_VERSIONS.CLASSIC21, SHC_TYPE.CLASSIC);
  expect(getBackendTimeFromShcTime('07:30')).toBe('2026-03-10T05:30:00Z');
  expect(getShcTimeFromBackendTime('2026-03-10T05:30:00Z')).toBe('07:30:00');
  setCurrentShc(SHC_VERSIONS.QUOREL, SHC_TYPE.QUOREL);
  expect(getBackendTimeFromShcTime('7:30')).toBe('07:30:00');
  expect(getShcTimeFromBackendTime('07:30:00')).toBe('07:30:00');
});

test('conversions over midnight, negative offsets and unreadable texts', () => {
  // 01:00:30 less five and a half hours falls on the evening before, so the date changes along
  // with the time.
  entityCache.utcOffset.set(330);
  expect(getUtcTimeFromShcTime('01:00:30')).toBe('2026-03-09T19:30:30Z');
  entityCache.utcOffset.set(-90);
  expect(getUtcTimeFromShcTime('23:00')).toBe('2026-03-11T00:30:00Z');
  // Text without an offset is UTC, whatever the phone's own time zone.
  expect(getShcTimeFromUtcTime('2026-03-10T05:30:00')).toBe('04:00:00');
  // The date of a time of day is that on which the rule was written, perhaps in summer.
  standIn('Europe/Berlin', 60);
  // By Berlin's summer time this would be 07:30. The present offset of 60 minutes counts instead,
  // which gives 06:30.
  expect(getShcTimeFromUtcTime('2025-07-10T05:30:00Z')).toBe('06:30:00');
  // The unit still names Berlin, but its clock now contradicts that zone and wins: 00:30Z less 90
  // minutes is 23:00 of the day before.
  entityCache.utcOffset.set(-90);
  expect(toShcTimeString('2026-03-10T00:30:00Z')).toBe('Mar 9, 2026 23:00');
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  // Each of these gives undefined and one warning. A full timestamp is refused as well, since only
  // a time of day is expected.
  const unreadable = ['soon', '24:01', '', '2026-03-10T05:30:00Z'];
  expect(unreadable.map(getUtcTimeFromShcTime)).toEqual(unreadable.map(() => undefined));
  expect(warn).toHaveBeenCalledTimes(4);
  expect(formatTime('7')).toBe('07:00:00');
  expect(formatTime('24:00')).toBe('00:00:00');
  // Unlike in formatTime, 24:00 isn't folded back to the start of the day here: it is midnight at
  // the end of 10 March, and 90 minutes later in UTC.
  expect(getUtcTimeFromShcTime('24:00')).toBe('2026-03-11T01:30:00Z');
});

// `name` is the number of the bit and `value` sets or clears it: 127 without bit 6 (64) is 63. A 7
// changes nothing, while a bit above the week that is already set survives, as 128 becomes 129.
test.each([
  [0, { name: 0, value: 1 }, 1],
  [127, { name: 6, value: 0 }, 63],
  [5, { name: 7, value: 1 }, 5],
  [128, { name: 0, value: 1 }, 129],
])('weekday mask %s with %o is %s', (mask, change, expected) => {
  expect(getDayOfWeek(mask, change)).toBe(expected);
});
