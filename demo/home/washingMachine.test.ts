/*
 * Follows one washing machine through a run, its end and the start of the next, by moving a fake
 * clock and letting the home drift. The expected values rest on a program of 108 minutes that
 * began an hour before the home was made.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { Schedule } from '../server/schedule.ts';
import { makeHome } from './seeds.ts';

test('the washing machine counts down, ends with a message, and runs again some days later', () => {
  vi.useFakeTimers({ now: Date.parse('2026-06-05T08:00:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const home = makeHome('lived', '1', new Schedule());
  // A link reads "/capability/id", so the third part of the split is the id.
  const [program, timer] = home
    .deviceNamed('Washing machine')
    .capabilities!.map((link) => link.split('/')[2]!);
  const messagesBefore = home.messages.size;
  const look = (time: string) => {
    vi.setSystemTime(time);
    home.drift();
    const { state, isOn } = home.capabilityStates.get(program!)!;
    const { remaining } = home.capabilityStates.get(timer!)!;
    return [state!.value, isOn!.value, remaining!.value, home.messages.size - messagesBefore];
  };
  // 108 - 60 = 48 minutes are left at the start.
  expect(look('2026-06-05T08:00:00Z')).toEqual(['Active', true, 48, 0]);
  expect(look('2026-06-05T08:30:00Z')).toEqual(['Active', true, 18, 0]);
  expect(look('2026-06-05T08:48:00Z')).toEqual(['Inactive', false, 0, 1]);
  expect(look('2026-06-05T20:00:00Z')).toEqual(['Inactive', false, 0, 1]);
  // The next run began two days after the first, at 07:00, so 108 - 18 = 90 minutes are left.
  expect(look('2026-06-07T07:18:00Z')).toEqual(['Active', true, 90, 1]);

  const told = home.history(program!, 'state', 0, Date.parse('2026-06-06T00:00:00Z')).slice(-4);
  expect(told.map(({ time, value }) => [new Date(time).toISOString(), value])).toEqual([
    ['2026-06-04T03:12:00.000Z', 'Active'],
    ['2026-06-04T05:00:00.000Z', 'Inactive'],
    ['2026-06-05T07:00:00.000Z', 'Active'],
    ['2026-06-05T08:48:00.000Z', 'Inactive'],
  ]);
});
