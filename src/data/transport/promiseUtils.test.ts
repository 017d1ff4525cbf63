/*
 * Checks on a fake clock when the promises of cancelable, timeout and interval settle, and with
 * what. A helper builds work of 100 ms, another advances the clock and reports the outcome so far;
 * time carries over from one call to the next within a test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cancelable, delay, interval, timeout } from './promiseUtils.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const work = (outcome: 'value' | 'failure') => {
  const { promise } = delay(100);
  return promise.then(() => (outcome === 'value' ? outcome : Promise.reject(outcome)));
};

/**
 * Yields 'pending' when nothing has settled by then. The async advance also lets promise callbacks
 * run, so 0 ms is enough to see a failure that came at once.
 */
const settled = async (promise: Promise<unknown>, milliseconds: number) => {
  let result: unknown = 'pending';
  promise.then(
    (value) => (result = { value }),
    (reason) => (result = { reason }),
  );
  await vi.advanceTimersByTimeAsync(milliseconds);
  return result;
};

test('work under way follows its own outcome, fails late after "cancel" and at once after "cancelAndStop"', async () => {
  expect(await settled(cancelable(work('value')).promise, 100)).toEqual({ value: 'value' });
  expect(await settled(cancelable(work('failure')).promise, 100)).toEqual({ reason: 'failure' });
  const abandoned = cancelable(work('value'));
  abandoned.cancel();
  expect(await settled(abandoned.promise, 99)).toBe('pending');
  expect(await settled(abandoned.promise, 1)).toEqual({ reason: { canceled: true } });
  const stopped = cancelable(work('value'));
  stopped.cancelAndStop();
  expect(await settled(stopped.promise, 0)).toEqual({ reason: { canceled: true } });
});

test('timers run until they are cancelled, and then fail at once', async () => {
  const once = vi.fn(() => 'done');
  const often = vi.fn();
  // Runs through the 350 ms of the next step, thus ticks at 100, 200 and 300: the three calls
  // expected at the end.
  const repeated = interval(often, 100);
  expect(await settled(timeout(once, 100).promise, 350)).toEqual({ value: 'done' });
  const cancelled = timeout(once, 100);
  cancelled.cancel();
  repeated.cancel();
  for (const { promise } of [cancelled, repeated]) {
    expect(await settled(promise, 0)).toEqual({ reason: { canceled: true } });
  }
  await vi.advanceTimersByTimeAsync(500);
  expect(once).toHaveBeenCalledTimes(1);
  expect(often).toHaveBeenCalledTimes(3);
});
