import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Home } from './home.ts';
import { day } from './timeSpans.ts';
import { utcOffset } from './unitKinds.ts';

/** Milliseconds east of Greenwich where the home stands. */
export const offsetOf = ({ unitDevice }: Home, time = Date.now()): number =>
  utcOffset(String(unitDevice.config.timeZone), new Date(time)) * 60_000;

/** Tells the app how far the unit's clock is ahead of UTC now. */
export function tellOffset(home: Home): void {
  const unit = home.unitDevice;
  const offset = offsetOf(home) / 60_000;
  const name = unit.type === generalStatic.SHC_CLASSIC ? 'currentUTCOffset' : 'currentUtcOffset';
  // Only the oldest units have it among their settings.
  if (name in unit.config) {
    unit.config[name] = offset;
    home.configure({ devices: [unit] });
  }
  home.report(`/device/${unit.id}`, { [name]: offset });
}

export function followClockChanges(home: Home): void {
  home.onClock((from, to) => {
    if (offsetOf(home, from) !== offsetOf(home, to)) tellOffset(home);
  });
}

/** Of a time at home. Monday is the first bit of a mask of days. */
export const weekdayBit = (localTime: number): number => 1 << ((Math.floor(localTime / day) + 3) % 7);
