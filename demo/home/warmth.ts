import { clamp } from 'es-toolkit';
import { afternoon, type Change, type SignalKind, summer } from './signals.ts';
import { day, hour } from './timeSpans.ts';

/** Degrees by which a room gets warmer or colder in an hour. */
const pace = 2;

/** Walls, neighbours and the sun keep a room as warm as this, also beside an open window. */
const unheated = (time: number): number => 19 + 3 * summer(time) + afternoon(time) / 2;

/** Heating is a little too much, then a little too little. */
const swing = (time: number): number => 0.12 * Math.sin((2 * time) / hour);

/** How warm a room is when it was so warm before, and set to this target since. */
export function warmthAfter(before: number, target: number, from: number, to: number): number {
  const reach = (pace * (to - from)) / hour;
  return clamp(Math.max(target, unheated(to)) + swing(to), before - reach, before + reach);
}

/** As thermostats tell it. */
export const inTenths = (warmth: number): number => Math.round(warmth * 10) / 10;

/** So often they have told it in the past. */
const step = hour / 10;

/** What the thermostats of a room have measured, by what it was set to. */
export const heatedBy =
  (targets: SignalKind): SignalKind =>
  (key) => {
    const target = targets(key.replace(/[^/]+$/, 'pointTemperature'));

    function measured(from: number, to: number): Change[] {
      const told: Change[] = [];
      // How warm it was a day before is forgotten.
      const begin = Math.ceil(from / step) * step - day;
      const settings = target.changes(begin + 1, to);
      let wanted = target.at(begin);
      let warmth = wanted;
      for (let time = begin + step, next = 0; time <= to; time += step) {
        warmth = warmthAfter(warmth, wanted, time - step, time);
        while (next < settings.length && settings[next]!.time <= time) wanted = settings[next++]!.value;
        if (time >= from) told.push({ time, value: inTenths(warmth) });
      }
      return told;
    }

    return {
      at: (time) => measured(time - step, time).at(-1)!.value,
      changes: (from, to) =>
        measured(from - step, to).filter(
          ({ value }, index, all) => index > 0 && value !== all[index - 1]!.value,
        ),
    };
  };
