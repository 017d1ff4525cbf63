import { chance } from './chance.ts';
import { sampled, type SignalKind } from './signals.ts';
import { sunTimes } from './sun.ts';
import { day, homeOffset } from './timeSpans.ts';

const quarter = 900_000;

export interface Reading {
  /** Time, value, cost (0 for none) and tariff. */
  ti: string;
  vl: number;
  cv: number;
  tt: number;
}

/** What a kWh costs at night, by day and in the evening. */
export const threeTariffs = [0.24, 0.32, 0.39];
export const oneTariff = [0.31];
const tariffAt = (time: number) => {
  const hour = ((time + homeOffset) % day) / 3_600_000;
  return hour < 6 || hour >= 22 ? 0 : hour < 17 ? 1 : 2;
};

const summer = (time: number) => Math.cos((((time / day) % 365.25) - 172) * ((2 * Math.PI) / 365.25));

/** Some days more, some less. */
const luck = (key: string, time: number) => 0.6 + 0.8 * chance(`${key}${Math.floor(time / day)}`);

/** How a quarter of an hour goes, in the unit of each series. */
const courses = {
  /** kWh: breakfast, evening, a little at night, more in winter. */
  consumption: (time) => {
    const hour = ((time + homeOffset) % day) / 3_600_000;
    const meals = Math.exp(-((hour - 7.5) ** 2) / 2) + 1.8 * Math.exp(-((hour - 19) ** 2) / 6);
    return (0.04 + 0.11 * meals) * (1 - 0.18 * summer(time)) * luck('use', time);
  },
  /** kWh: follows the sun, and some days are grey. */
  generation: (time) => {
    const [rise, set] = sunTimes(time);
    if (time <= rise || time >= set) return 0;
    const height = Math.sin(((time - rise) / (set - rise)) * Math.PI);
    return 0.8 * height * (0.65 + 0.35 * summer(time)) * luck('sun', time);
  },
  /** m³ */
  water: (time) => {
    const hour = ((time + homeOffset) % day) / 3_600_000;
    return hour < 5.5 ? 0 : 0.0042 * luck('water', time) * (hour < 9 || hour > 18 ? 1.6 : 0.6);
  },
  /** Percent: filled by the sun, and empty again some hours after sunset. */
  charge: (time) => {
    const [rise, set] = sunTimes(time);
    const end = Math.ceil(time / day) * day;
    const level =
      time < set
        ? ((time - rise) / (set - rise)) * 180 * luck('sun', time)
        : ((end - time) / (end - set)) * 100;
    return Math.min(100, Math.max(4, level));
  },
} satisfies Record<string, (time: number) => number>;

export type Series = keyof typeof courses;

const startOfQuarter = (time: Date) => Math.floor(time.getTime() / quarter) * quarter;

/** Of local time; all else is counted by the quarter of an hour. */
const starts: Record<string, (time: Date) => number> = {
  day: (time) => Date.UTC(time.getUTCFullYear(), time.getUTCMonth(), time.getUTCDate()),
  month: (time) => Date.UTC(time.getUTCFullYear(), time.getUTCMonth()),
  year: (time) => Date.UTC(time.getUTCFullYear(), 0),
};

interface Span {
  from: number;
  /** No longer part of it. */
  to: number;
}

const round = (value: number) => Math.round(value * 1000) / 1000;

/**
 * Sums per span and tariff, newest first. Days begin at the unit's midnight, whose clock is so far ahead of UTC then.
 * Without prices it costs nothing.
 */
export function readings(
  series: Series,
  aggregation: string,
  { from, to }: Span,
  offsetAt: (time: number) => number,
  prices: readonly number[] = [],
): Reading[] {
  const course = courses[series];
  const startOf = starts[aggregation] ?? startOfQuarter;
  const sums = new Map<number, number[]>();
  for (let time = Math.ceil(from / quarter) * quarter; time < to; time += quarter) {
    const offset = offsetAt(time);
    const shown = startOf(new Date(time + offset));
    // The clock may have changed since.
    const start = shown - offsetAt(shown - offset);
    const sum = sums.get(start) ?? Array.from({ length: prices.length || 1 }, () => 0);
    sums.set(start, sum);
    sum[prices.length > 1 ? tariffAt(time) : 0]! += course(time);
  }
  return [...sums].toReversed().flatMap(([time, values]) => {
    const ti = new Date(time).toISOString();
    return values.map((value, tt) => ({ ti, vl: round(value), cv: round(value * (prices[tt] ?? 0)), tt }));
  });
}

/** Power in W, or a level. */
const momentary = (series: Series, time: number) =>
  Math.round(courses[series](time) * (series === 'charge' ? 1 : 4000));

/** A meter shows what its report ends with. */
export const metered = (series: Series): SignalKind => {
  const signal = sampled((time) => momentary(series, time), quarter);
  return () => signal;
};

/** Percent, by the sun that the solar panels have. To an eye, a little light does much. */
export const ambientLight = (share: number): SignalKind => {
  const signal = sampled((time) => Math.round(84 * share * Math.sqrt(courses.generation(time))), quarter);
  return () => signal;
};

/** Momentary values, newest first. */
export function samples(series: Series, { from, to }: Span): Reading[] {
  const all: Reading[] = [];
  for (let time = Math.ceil(to / quarter) * quarter - quarter; time >= from; time -= quarter) {
    all.push({
      ti: new Date(time).toISOString(),
      vl: momentary(series, time),
      cv: 0,
      tt: 0,
    });
  }
  return all;
}
