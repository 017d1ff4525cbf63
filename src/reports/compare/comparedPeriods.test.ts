/*
 * Fixes the clock at 31 March 2025, a day many months don't have, and checks how far back the list
 * of periods reaches and where each one starts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { latestPeriods } from './comparedPeriods.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2025, 2, 31, 10, 20) });
  return () => vi.useRealTimers();
});

const starts = (kind: string) =>
  latestPeriods(kind).map(({ start }) => new Date(start).toISOString().slice(0, 13));

test('months go back one by one, whatever their length', () => {
  expect(starts('month').slice(0, 3)).toEqual(['2025-03-01T00', '2025-02-01T00', '2025-01-01T00']);
  expect(starts('month')).toHaveLength(20);
});

test('days end with the first one beyond the limit', () => {
  vi.spyOn(staticConfig.generalStatic, 'MAX_REPORT_INTERVAL', 'get').mockReturnValue(2);
  // With a limit of 2 days, the oldest allowed start is the 30th less two days, the 28th, which is
  // still listed.
  expect(starts('24hour')).toEqual(['31', '30', '29', '28'].map((day) => `2025-03-${day}T00`));
  expect(latestPeriods('24hour', 40)).toHaveLength(4);
  expect(starts('week')).toHaveLength(20);
});
