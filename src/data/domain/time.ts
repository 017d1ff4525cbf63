import dayjs, { type ConfigType, type Dayjs } from 'dayjs';
import 'dayjs/locale/de.js';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import duration from 'dayjs/plugin/duration.js';
import timezone from 'dayjs/plugin/timezone.js';
import utc from 'dayjs/plugin/utc.js';

// Plug-ins of dayjs change the shared function, so everybody takes it from here.
dayjs.extend(utc);
dayjs.extend(timezone);
dayjs.extend(customParseFormat);
dayjs.extend(duration);

/** In milliseconds. */
export const minute = 60_000;
export const hour = 60 * minute;
export const day = 24 * hour;

export { dayjs, type Dayjs };
/** A point in time: ISO text, date, milliseconds or a date-time value. */
export type TimeInput = ConfigType;
