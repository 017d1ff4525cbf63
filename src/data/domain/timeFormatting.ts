import type { TextTag } from '../../config/laterTexts.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { twoDigits } from '../../text/localizedNumbers.ts';
import { currentFormats, currentShcTime, toShcTime } from './shcTimeHelpers.ts';
import { type Dayjs, dayjs, type TimeInput } from './time.ts';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** "01:02:05" */
export function convertNumberToTime(seconds: number): string {
  const parts = [seconds / HOUR, (seconds % HOUR) / MINUTE, seconds % MINUTE];
  return parts.map((part) => twoDigits(Math.floor(part))).join(':');
}

const inWords = (count: number, one: TextTag, many: TextTag): string =>
  count ? `${count} ${coreLocalise(count === 1 ? one : many)}` : '';

/** "1 hour 30 minutes". `manyDays`: the tag of their word, where the sentence wants another form. */
export function convertNumberToTimeValues(seconds: number, manyDays: TextTag = 'days'): string {
  const whole = Math.round(seconds);
  const parts = [
    inWords(Math.floor(whole / DAY), 'day', manyDays),
    inWords(Math.floor((whole % DAY) / HOUR), 'hour', 'hours'),
    inWords(Math.floor((whole % HOUR) / MINUTE), 'minute', 'minutes'),
    inWords(whole % MINUTE, 'second', 'seconds'),
  ];
  return parts.filter(Boolean).join(' ') || `0 ${coreLocalise('seconds')}`;
}

/** As it stands behind "after". */
export const getDelayText = (seconds: number): string => convertNumberToTimeValues(seconds, 'daysAfter');

const dayOf = (time: Dayjs): string => time.format('YYYY-MM-DD');

const daysByAge = ['TodayText', 'YesterdayText', 'DayBeforeYesterdayText'] as const;

/** By the days of the home's clock: what happened there after midnight was today. */
export function convertDateToShcDayText(date: TimeInput): string {
  const [time, now] = [toShcTime(date), currentShcTime()];
  // Days of UTC all have the same length.
  const recent = daysByAge[dayjs.utc(dayOf(now)).diff(dayjs.utc(dayOf(time)), 'day')];
  if (recent) return coreLocalise(recent);
  return time.locale(languageService.getCurrentLanguage()).format(currentFormats().day);
}

/** "Today, 08:15", of a time on the home's clock; nothing for what lies further back than yesterday. */
export function getRecentTimeText(time: Dayjs, now = currentShcTime()): string | undefined {
  const day = dayOf(time);
  if (day < dayOf(now.subtract(1, 'day'))) return undefined;
  const dayText = coreLocalise(day < dayOf(now) ? 'YesterdayText' : 'TodayText');
  return `${dayText}, ${time.format(currentFormats().hour)}`;
}

/** The same, or the date and the hour. */
export const getMomentText = (time: Dayjs): string =>
  getRecentTimeText(time) ?? time.format(currentFormats().time);
