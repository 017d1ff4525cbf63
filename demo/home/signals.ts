import { chance } from './chance.ts';
import { day, homeOffset, hour } from './timeSpans.ts';

export interface Change {
  time: number;
  value: any;
}

/** What a state is worth at any time, past or present: nothing of it is stored. */
export interface Signal {
  at(time: number): any;
  /** Oldest first. */
  changes(from: number, to: number): Change[];
}

/** Given a text of its own, each device gets its own signal of the kind. */
export type SignalKind = (key: string) => Signal;

const dayOf = (time: number) => Math.floor((time + homeOffset) / day);
const hourOf = (time: number) => ((((time + homeOffset) % day) + day) % day) / hour;

/** From -1 in the night to 1 at three in the afternoon. */
export const afternoon = (time: number): number => Math.cos(((hourOf(time) - 15) / 12) * Math.PI);
/** From -1 in January to 1 in July. */
export const summer = (time: number): number => Math.cos(((dayOf(time) - 200) / 182.6) * Math.PI);

/** Looked at now and then: a value lasts until the next look. */
export function sampled(valueAt: (time: number) => any, step: number): Signal {
  const at = (time: number) => valueAt(Math.floor(time / step) * step);
  return {
    at,
    changes(from, to) {
      const changes: Change[] = [];
      let time = Math.ceil(from / step) * step;
      for (let before = at(time - step); time <= to; time += step) {
        const value = at(time);
        if (value !== before) changes.push({ time, value });
        before = value;
      }
      return changes;
    },
  };
}

/** Worked out from others, it changes only when one of them does. */
export const derived = (sources: Signal[], at: Signal['at']): Signal => ({
  at,
  changes(from, to) {
    const times = sources.flatMap((source) => source.changes(from, to)).map(({ time }) => time);
    let before = at(from - 1);
    return times
      .toSorted((a, b) => a - b)
      .flatMap((time) => {
        const value = at(time);
        if (value === before) return [];
        before = value;
        return [{ time, value }];
      });
  },
});

/** Between two chance values, three hours apart. */
function wander(key: string, time: number): number {
  const place = time / (3 * hour);
  const from = Math.floor(place);
  const share = (1 - Math.cos((place - from) * Math.PI)) / 2;
  return (chance(`${key}${from}`) * (1 - share) + chance(`${key}${from + 1}`) * share) * 2 - 1;
}

interface Course {
  middle: number;
  /** How far the afternoon lies above the night. */
  daily?: number;
  /** How far July lies above January. */
  yearly?: number;
  wander: number;
  decimals?: number;
  min?: number;
}

/** Temperatures, humidity, noise: a calm curve over the day and the year. */
export const course =
  ({ middle, daily = 0, yearly = 0, wander: distance, decimals = 0, min = -Infinity }: Course): SignalKind =>
  (key) => {
    const own = (chance(key) - 0.5) * distance;
    return sampled((time) => {
      const usual = middle + own + (daily / 2) * afternoon(time) + (yearly / 2) * summer(time);
      return Math.max(min, Number((usual + distance * wander(key, time)).toFixed(decimals)));
    }, hour / 4);
  };

interface Habit {
  /** Likely times a day, between these hours. */
  perDay: number;
  hours: [number, number];
  minutes: number;
  on?: any;
  off?: any;
}

/** Windows, lamps, motion: on for a while, some times a day. */
export const habit =
  ({ perDay, hours: [first, last], minutes, on = true, off = false }: Habit): SignalKind =>
  (key) => {
    const spans = (number: number) => {
      const found: [number, number][] = [];
      const slot = ((last - first) * hour) / perDay;
      for (let index = 0; index < perDay; index++) {
        const luck = `${key}${number}/${index}`;
        if (chance(luck) > 0.75) continue;
        const length = Math.min(minutes * 60_000 * (0.4 + 1.2 * chance(`${luck}l`)), slot * 0.9);
        const start =
          number * day - homeOffset + first * hour + index * slot + (slot - length) * chance(`${luck}s`);
        found.push([Math.round(start), Math.round(start + length)]);
      }
      return found;
    };
    return {
      at: (time) => (spans(dayOf(time)).some(([start, end]) => start <= time && time < end) ? on : off),
      changes(from, to) {
        const changes: Change[] = [];
        for (let number = dayOf(from); number <= dayOf(to); number++) {
          for (const [start, end] of spans(number)) {
            changes.push({ time: start, value: on }, { time: end, value: off });
          }
        }
        return changes.filter(({ time }) => time >= from && time <= to);
      },
    };
  };

/** A sensor that counts what it sees, so many times a day at most. */
export const occasions =
  ({ perDay, hours }: Pick<Habit, 'perDay' | 'hours'>): SignalKind =>
  (key) => {
    const seen = habit({ perDay, hours, minutes: 1 })(key);
    const starts = (from: number, to: number) => seen.changes(from, to).filter(({ value }) => value);
    /** Higher than all before it. */
    const countOf = (time: number) => Math.floor((time % (1000 * day)) / 60_000);
    const counted = (from: number, to: number) =>
      starts(from, to).map(({ time }) => ({ time, value: countOf(time) }));
    return { at: (time) => counted(time - 2 * day, time).at(-1)?.value ?? 0, changes: counted };
  };

/** On some days before today it had another value at noon, together with the other states of its device. */
export const sometimes =
  (values: any[]) =>
  (usual: SignalKind): SignalKind =>
  (key) => {
    const signal = usual(key);
    const device = key.replace(/[^/]+$/, '');
    const exceptions = sampled((time) => {
      const luck = chance(`${device}${dayOf(time)}`);
      const isExceptional = dayOf(time) < dayOf(Date.now()) && hourOf(time) >= 12 && hourOf(time) < 14;
      return isExceptional && luck < 0.3 ? values[Math.floor((luck / 0.3) * values.length)] : undefined;
    }, hour);
    return derived([signal, exceptions], (time) => exceptions.at(time) ?? signal.at(time));
  };

/** What has not changed lately did so then. */
export const longAgo = 2 * day + 3 * hour;

/** One value until somebody changes it. */
export const steady =
  (value: any): SignalKind =>
  () => {
    const time = Date.now() - longAgo;
    return {
      at: () => value,
      changes: (from, to) => (time >= from && time <= to ? [{ time, value }] : []),
    };
  };

/** When the present value came; nothing older than two days is looked for. */
export function lastChange(signal: Signal, now: number): number {
  return signal.changes(now - 2 * day, now).at(-1)?.time ?? now - longAgo;
}
