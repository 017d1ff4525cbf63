/*
 * Checks that the made-up past of a home is consistent: meter readings add up, a signal's list of
 * changes agrees with its value at a given time, and devices that belong together tell the same
 * story. Most tests take fixed spans from one midnight in UTC; the last asks for the history up to
 * now.
 */
import { expect, test } from 'vitest';
import { generalStatic } from '../../src/config/generalStatic.ts';
import { linkOfRoom } from '../data/household.ts';
import { Schedule } from '../server/schedule.ts';
import { kindOf } from './deviceKinds.ts';
import { includeDevice } from './inclusion.ts';
import { readings, samples } from './meters.ts';
import { makeHome } from './seeds.ts';
import { habit, occasions, sometimes, steady } from './signals.ts';
import { day, hour } from './timeSpans.ts';

/**
 * Months count from 0, so this is 10 June.
 */
const midnight = Date.UTC(2025, 5, 10);

test("a meter's days are those of its unit, and a window holds whole ones only", () => {
  const offset = 2 * hour;
  const change = midnight + 3 * day;
  // The clock goes back an hour during the fourth day, which therefore lasts 25 hours.
  const offsetAt = (time: number) => (time < change ? offset : hour);
  // From local midnight to local midnight, each by the offset then in force: exactly seven days.
  const span = { from: midnight - offset, to: midnight + 7 * day - hour };
  const days = readings('water', 'day', span, offsetAt).map(({ ti }) => Date.parse(ti));
  // Newest first. Day 3 still begins by the old offset, as the change comes two hours after its
  // start; days 4 to 6 begin by the new one.
  expect(days).toEqual(
    [6, 5, 4, 3, 2, 1, 0].map((number) => midnight + number * day - (number > 3 ? hour : offset)),
  );
});

test('a month is the sum of its days', () => {
  // From 1 June to 1 July, so both sums cover the same whole month.
  const span = { from: midnight - 9 * day, to: midnight + 21 * day };
  const sumOf = (aggregation: string) =>
    readings('water', aggregation, span, () => 0).reduce((sum, { vl }) => sum + vl, 0);
  expect(sumOf('month')).toBeCloseTo(sumOf('day'), 1);
});

test.each([midnight, Date.UTC(2025, 11, 10)])('the battery storage fills only by the sun', (from) => {
  const [sun, battery] = (['generation', 'charge'] as const).map((series) =>
    samples(series, { from, to: from + 7 * day }).map(({ vl }) => vl),
  );
  // Samples come newest first, so the level rose if it is above that of the next index. The oldest
  // has nothing to compare with and is left out.
  const filling = battery!.flatMap((level, index) => (level > (battery![index + 1] ?? level) ? [index] : []));
  // Without this, a battery that never fills would pass the next check.
  expect(filling.length).toBeGreaterThan(50);
  expect(filling.filter((index) => !sun![index])).toEqual([]);
});

/**
 * The key begins with the room's link, by which the heating plan and the airing of that room are
 * found.
 */
const inBedroom = (state: string) => {
  const { capabilities } = kindOf(`${generalStatic.deviceUIds.KLN}.1.0`)!;
  return capabilities.find(({ states }) => states[state])!.states[state]!(
    `${linkOfRoom('bedroom')}/${state}`,
  );
};

test.each([
  ['occasions', occasions({ perDay: 14, hours: [6, 23] })],
  ['exceptions', sometimes([31, 5])(habit({ perDay: 1, hours: [6, 22], minutes: 900, on: 21, off: 17 }))],
  ['exceptions from one value', sometimes(['Manu'])(steady('Auto'))],
  ['a room that is heated by a plan, and aired', () => inBedroom('pointTemperature')],
  ['its temperature', () => inBedroom('temperature')],
])('%s: every change is a new value, and lasts until the next', (_, kind) => {
  const signal = kind('any device');
  const changes = signal.changes(midnight, midnight + 30 * day);
  expect(new Set(changes.map(({ value }) => value)).size).toBeGreaterThan(1);
  for (const [index, { time, value }] of changes.entries()) {
    expect(signal.at(time)).toBe(value);
    // The last change has no successor, so it is checked at its own moment alone.
    const next = changes[index + 1]?.time ?? time + 1;
    expect(next).toBeGreaterThan(time);
    expect(signal.at(next - 1)).toBe(value);
  }
});

test('the front door is open for a moment only, and unlocked as long', () => {
  const home = makeHome('lived', '1', new Schedule());
  const [door, lock] = ['Front door', 'Front door lock'].map((name) => {
    const id = home.deviceNamed(name).capabilities![0]!.split('/')[2]!;
    return home.history(id, Object.keys(home.capabilityStates.get(id)!)[0]!, midnight, midnight + 7 * day);
  });
  expect(door!.length).toBeGreaterThan(10);
  expect(lock).toEqual(door!.map(({ time, value }) => ({ time, value: !value })));
  for (const [index, { time, value }] of door!.entries()) {
    // An opening must be followed by another change within the week, or there is no entry to read
    // the time from.
    if (value) expect(door![index + 1]!.time - time).toBeLessThan(2 * 60_000);
  }
});

test('a thermostat that has just been added tells nothing of before, nor does the climate control of its room', () => {
  const home = makeHome('lived', '1', new Schedule());
  const found = home.undiscovered.find(({ type }) => type === 'KLN2')!;
  includeDevice(home, { ...found, location: linkOfRoom('office') });
  for (const name of [found.id, 'Office']) {
    for (const link of home.deviceNamed(name).capabilities!) {
      const id = link.split('/')[2]!;
      // The name is compared along with the list, so that a failure shows which state had a past.
      for (const state of Object.keys(home.capabilityStates.get(id)!))
        expect([state, home.history(id, state, 0, Date.now())]).toEqual([state, []]);
    }
  }
});
