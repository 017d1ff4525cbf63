import type { ManipulateType } from 'dayjs';
import { dayjs, type Dayjs, type TimeInput } from '../data/domain/time.ts';
import { twoDigits } from '../text/localizedNumbers.ts';

/** In UTC whatever the phone's zone, so that a day has 24 hours. A text without an offset is UTC, too. */
const read = (time: TimeInput): Dayjs => dayjs.utc(time);

/** The JSON form; null for what is no time. */
const write = (time: Dayjs): string | null => time.toJSON();

/** Minutes of the day as a clock shows them. */
function clock(minutes: number, hasTwelveHours = false): string {
  const hours = Math.trunc(minutes / 60);
  const rest = twoDigits(minutes - 60 * hours);
  if (!hasTwelveHours) return `${twoDigits(hours)}:${rest}`;
  // Minute 1440, the end of a day, is midnight again.
  return `${hours % 12 || 12}:${rest} ${hours % 24 > 11 ? 'PM' : 'AM'}`;
}

export const pluginDate = {
  now: () => write(dayjs.utc()),
  at: (time: TimeInput) => write(read(time)),
  from: (time: TimeInput) => write(read(time)),
  add: (time: TimeInput, amount: number, unit?: ManipulateType) => write(read(time).add(amount, unit)),
  subtract: (time: TimeInput, amount: number, unit?: ManipulateType) =>
    write(read(time).subtract(amount, unit)),
  valueOf(time: TimeInput): number | null {
    const point = read(time);
    return point.isValid() ? point.valueOf() : null;
  },
  clock,
};
