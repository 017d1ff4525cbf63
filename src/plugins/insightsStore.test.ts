/*
 * Tests how the insights store loads subscriptions and their results, with both requests mocked.
 * One test goes through a first load with a gap, a full one, failing ones and a reset, and each
 * step builds on the state before.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { systemActions } from '../data/stores/actionSets.ts';
import { getInsightSubscriptions, getInsightsResults } from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import { InsightsStore } from './insightsStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/dataOperations.ts', { spy: true });

const insights = new InsightsStore();
/**
 * The timer fires after the chain of already settled promises has run, so a load is over by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
});

test('insights come with their results in order; what was read stays until all of it is read anew', async () => {
  const subscriptions = [
    { id: '1', insight: 'standby' },
    { id: '2', insight: 'fridge' },
  ];
  const request = vi.mocked(getInsightSubscriptions).mockResolvedValue(subscriptions);
  const result = vi.mocked(getInsightsResults).mockImplementation(async (insight) => insight);
  // Only the first call fails, the one for "standby"; its place stays undefined and "fridge" keeps
  // the second.
  result.mockRejectedValueOnce({ errorcode: 1 });
  systemActions.updateInsightSubscriptions();
  // Comes while the first load is running and is ignored, hence the single request below.
  systemActions.updateInsightSubscriptions();
  expect(insights.state.loading).toBe(true);
  await settle();
  expect(request).toHaveBeenCalledOnce();
  expect(insights.state).toMatchObject({ available: false, loading: false, results: [undefined, 'fridge'] });

  const read = { available: true, loading: false, results: ['standby', 'fridge'] };
  // The first round fails nowhere and makes `available` true; the other two must leave that state
  // untouched.
  for (const failing of [undefined, result, request]) {
    failing?.mockRejectedValueOnce({ errorcode: 1 });
    systemActions.updateInsightSubscriptions();
    await settle();
    expect(insights.state).toMatchObject(read);
  }
  systemActions.updateInsightSubscriptions();
  // The answers arrive after the reset and must not be written into the emptied state.
  insights.reset();
  await settle();
  expect(insights.state).toMatchObject({ available: false, loading: false, results: [] });
});
