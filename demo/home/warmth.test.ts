/*
 * Checks the simulated warmth of rooms against the heating plan, the set temperature and the
 * recorded history. Each test sets a fake clock, makes a home at that moment and moves it on with
 * drift, so results depend on the given times and not on the real ones. Temperatures are compared
 * with toBeCloseTo at 0 digits, which allows less than half a degree of difference and so covers
 * the small swing of the heating.
 */
import { mapValues } from 'es-toolkit';
import { beforeEach, expect, test, vi } from 'vitest';
import { Schedule } from '../server/schedule.ts';
import { type Home, idOfLink } from './home.ts';
import { makeHome } from './seeds.ts';
import type { Change } from './signals.ts';
import { day, hour } from './timeSpans.ts';

beforeEach(() => {
  // The function returned from beforeEach is run by Vitest after the test as its clean-up.
  vi.useFakeTimers();
  return () => void vi.useRealTimers();
});

function begin(time: string, seed = 'lived'): Home {
  // The clock has to be set first, since the home is made as of the current time.
  vi.setSystemTime(time);
  return makeHome(seed, '1', new Schedule());
}

const measured = (home: Home, device: string) => {
  // Relies on the thermometer being the second capability of the device.
  const [, thermometer] = home.deviceNamed(device).capabilities!;
  return home.capabilityStates.get(idOfLink(thermometer!))!.temperature!.value;
};

test('a room goes to what it is set to, and all its thermostats measure that', () => {
  const home = begin('2026-12-16T10:00Z');
  let now = Date.now();
  const after = (hours: number) => {
    now += hours * hour;
    home.drift(now);
    const names = ['Living room', 'Living room thermostat', 'Radiator by the sofa'];
    // The Set drops equal values, so others is empty exactly when all three devices measure the
    // same.
    const [all, ...others] = new Set(names.map((name) => measured(home, name)));
    expect(others).toEqual([]);
    return all;
  };
  home.operate('Radiator by the sofa', { pointTemperature: 23 });
  // Two degrees an hour: from 18 to 20 after the first hour. While disconnected the home still
  // shows 20, but the room warms on, so 22 appears right after the connection is back.
  expect(after(1)).toBeCloseTo(20, 0);
  home.setConnected(false);
  expect(after(1)).toBeCloseTo(20, 0);
  home.setConnected(true);
  expect(after(0.01)).toBeCloseTo(22, 0);
  expect(after(3)).toBeCloseTo(23, 0);

  // As the rule for an open window does.
  home.operate('Living room', { pointTemperature: 6 });
  // The room doesn't fall to 6, because an unheated room keeps the warmth that its surroundings
  // give it.
  expect(after(12)).toBeCloseTo(16, 0);
});

test.each([
  ['2026-12-16T04:50Z', 18],
  ['2026-12-16T06:00Z', 20],
  ['2026-12-16T10:00Z', 18],
  ['2026-12-16T20:00Z', 21.5],
])('at %s the living room is as warm as its heating plan has made it', (time, expected) => {
  expect(measured(begin(time), 'Living room')).toBeCloseTo(expected, 0);
});

test.each([
  ['lived', '2026-12-16T05:17:40Z'],
  ['lived', '2027-07-09T19:08:20Z'],
  ['classic21', '2027-02-03T11:52:10Z'],
])('in the home "%s", at %s, all that is shown is the latest of its history', (seed, time) => {
  const home = begin(time, seed);
  for (const [id, states] of home.capabilityStates) {
    const { type } = home.capabilities.get(id)!;
    const latest = (name: string) => home.history(id, name, Date.now() - 2 * day, Date.now()).at(-1)?.value;
    const shown = mapValues(states, ({ value }) => value);
    // A state without any history in the last two days is compared with itself and passes.
    const told = mapValues(shown, (value, name) => latest(name) ?? value);
    // The type is included so that a failure names the capability.
    expect([type, shown]).toEqual([type, told]);
  }
});

test('after a restart the home tells of the last day what it had recorded', async () => {
  const minute = hour / 60;
  const before = begin('2026-12-15T22:30Z');
  for (let minutes = 0; minutes < 24 * 60; minutes++) {
    await vi.advanceTimersByTimeAsync(minute);
    before.drift();
  }
  // The second home is made at the same fake time but shares no records with the first, so its
  // history is made up afresh.
  const after = makeHome('lived', '1', new Schedule());
  for (const room of ['Living room', 'Bedroom', 'Kitchen']) {
    const id = idOfLink(after.deviceNamed(room).capabilities![0]!);
    const [recorded, told] = [before, after].map((home) =>
      home.history(id, 'pointTemperature', Date.now() - 23 * hour, Date.now()),
    ) as [Change[], Change[]];
    expect(told.length).toBeGreaterThan(0);
    expect(told.map(({ value }) => value)).toEqual(recorded.map(({ value }) => value));
    // The first home notices a change at its next drift, up to a minute late; hence the small
    // delay allowed here.
    const delays = recorded.map(({ time }, index) => time - told[index]!.time);
    expect(Math.max(...delays)).toBeLessThan(2 * minute);
    expect(measured(after, room)).toBeCloseTo(measured(before, room), 0);
  }
});
