/*
 * Runs setTimeZone against a stubbed fetch whose reads give the zone in `stored`, while fake
 * timers carry the waiting to its end.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { setTimeZone } from './shcTimeZone.ts';

const unit = {
  id: 'u',
  product: 'core.ORX',
  type: 'SHC',
  version: '1',
  config: { timeZone: 'Europe/Berlin' },
};
vi.mock('./shcDeviceHelpers.ts', () => ({ getShc: () => unit }));

afterEach(() => vi.useRealTimers());

test('without the event that tells of a new time zone, the unit is asked for it', async () => {
  vi.useFakeTimers();
  let stored = 'Europe/London';
  vi.stubGlobal('fetch', async (_url: string, { method }: RequestInit) =>
    Response.json(method === 'GET' ? { ...unit, config: { timeZone: stored } } : {}),
  );
  const saved = expect(setTimeZone('Europe/London')).resolves.toBeUndefined();
  await vi.runAllTimersAsync();
  await saved;

  stored = 'Europe/Berlin';
  // The expectation is attached before the timers run, or the rejection would arrive with nobody
  // handling it.
  const lost = expect(setTimeZone('Europe/London')).rejects.toHaveProperty('errorcode');
  await vi.runAllTimersAsync();
  await lost;
});
