import type { Home } from './home.ts';
import { day } from './timeSpans.ts';
import { utcOffset } from './unitKinds.ts';

/** Milliseconds east of Greenwich where the home stands. */
export const offsetOf = ({ unitDevice }: Home, time = Date.now()): number =>
  utcOffset(String(unitDevice.config.timeZone), new Date(time)) * 60_000;

/** Of a time at home. Monday is the first bit of a mask of days. */
export const weekdayBit = (localTime: number): number => 1 << ((Math.floor(localTime / day) + 3) % 7);
