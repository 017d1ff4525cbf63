/*
 * Approximates the sun's course with a cosine over the year and turns it into signals: a value at
 * any time, and the changes within a span. Both rest on sunTimes, so a signal's changes fall
 * exactly on the rises and sets.
 */
import type { Signal } from './signals.ts';
import { day } from './timeSpans.ts';

/** Solar noon in Berlin, in UTC. */
const noon = 11.1 * 3_600_000;

/** Sunrise and sunset of the UTC day that holds the time. */
export function sunTimes(time: number): [number, number] {
  const midnight = Math.floor(time / day) * day;
  const dayOfYear = (midnight / day) % 365.25;
  // Half the length of daylight. On day 172 the cosine is 1, which gives 8.3 hours: sunrise at
  // 02:48 and sunset at 19:24 UTC.
  const half = (6.1 + 2.2 * Math.cos(((dayOfYear - 172) / 365.25) * 2 * Math.PI)) * 3_600_000;
  return [Math.round(midnight + noon - half), Math.round(midnight + noon + half)];
}

function eventsBetween(from: number, to: number): number[] {
  const events: number[] = [];
  for (let time = from - day; time <= to + day; time += day) events.push(...sunTimes(time));
  return events.filter((time) => time >= from && time <= to);
}

const isDay = (time: number) => {
  const [rise, set] = sunTimes(time);
  return time >= rise && time < set;
};
/**
 * Starting at time + 1 skips an event that happens right now.
 */
const next = (time: number) => new Date(eventsBetween(time + 1, time + day * 2)[0]!).toISOString();

function atSunEvents(at: (time: number) => unknown): Signal {
  return {
    at,
    changes: (from, to) => eventsBetween(from, to).map((time) => ({ time, value: at(time) })),
  };
}

export const daylight = atSunEvents(isDay);
export const nextSunEvent = atSunEvents(next);
/** As the family's rule moves the shutters. */
export const shutterBySun = atSunEvents((time) => (isDay(time) ? 100 : 0));
