/*
 * Checks at which figures the rating question falls due, and that minutes and troubles count only
 * while the store is enabled. The tests raise the shared actions and read the outcome from
 * `entityCache`, under a faked clock. Both cache entries are emptied before each test, because a
 * new store starts from what is cached.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../storage/entityCache.ts';
import { usageMetricsActions } from '../stores/actionSets.ts';
import { compareStats } from './appRating.ts';
import { UsageMetricsStore } from './usageMetricsStore.ts';

const { enable, disable, later, recordError, recordException } = usageMetricsActions;
const good = { time: 300, errors: 0, warnings: 0, exceptions: 0 };
const minute = 60_000;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-02T10:00:00Z') });
  entityCache.usage.set();
  entityCache.appRating.set();
});
afterEach(() => {
  // Clears the minute timer while the fake timers that made it are still in place.
  disable();
  vi.useRealTimers();
});

// Errors are weighed against time: 9 in 300 minutes (0.03 a minute) are too many, 11 in 400
// (0.0275) are not.
test.each([
  [{ ...good }, undefined, true],
  [{ ...good, time: 299 }, undefined, false],
  [{ ...good, errors: 8 }, undefined, true],
  [{ ...good, errors: 9 }, undefined, false],
  [{ ...good, time: 400, errors: 11 }, undefined, true],
  [{ ...good, warnings: 30 }, undefined, false],
  [{ ...good, exceptions: 3 }, undefined, false],
  [{ ...good }, 9999, false],
  [{ ...good }, 10_000, true],
])('%j, asked %s days ago: due %s', (usage, days, due) => {
  expect(compareStats(usage, days)).toBe(due);
});

test('minutes and troubles are counted while enabled, and stored with the next minute', () => {
  const store = new UsageMetricsStore();
  recordError();
  enable();
  // Must not start a second timer, or two minutes would count as four.
  enable();
  recordError();
  recordException();
  expect(entityCache.usage.get()).toBeUndefined();
  vi.advanceTimersByTime(2 * minute);
  expect(entityCache.usage.get()).toEqual({ time: 2, errors: 1, warnings: 0, exceptions: 1 });
  disable();
  vi.advanceTimersByTime(minute);
  expect(store.state.usage.time).toBe(2);
  expect(new UsageMetricsStore().state.usage).toEqual(store.state.usage);
});

test('the prompt is due once, and again after "later"', () => {
  entityCache.usage.set({ ...good });
  const store = new UsageMetricsStore();
  enable();
  expect(entityCache.appRating.get()).toEqual({ lastShown: '2027-01-02T10:00:00.000Z' });
  const again = () => {
    // Without this, `enable` would return early at the running timer and never look at the rating.
    disable();
    vi.setSystemTime(new Date('2027-01-03T10:00:00Z'));
    enable();
    return entityCache.appRating.get()?.lastShown;
  };
  expect(again()).toBe('2027-01-02T10:00:00.000Z');
  later();
  expect(again()).toBe('2027-01-03T10:00:00.000Z');
  expect(store.state.interval).toBeDefined();
});
