/*
 * Checks which requests `loadReportRecords` makes for a day and what it returns, with
 * `getDeviceActivities` answering from a queue. The first answers are the pages of the window; a
 * further request may look back for the value that still held when it began. The cases settle when
 * that look back happens, how far it reaches and what its failure or a change of period does to
 * the result.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getDeviceActivities } from '../data/transport/dataOperations.ts';
import type { DeviceActivity, ReportDefinition } from '../records/reportRecords.ts';
import { thing } from './reportFixtures.ts';
import { canceled, loadReportRecords } from './reportRequests.ts';

vi.mock('../data/storage/localDatabase.ts');
// With `spy` the module keeps its own functions and records their calls; `getDeviceActivities`
// alone gets other answers here.
vi.mock('../data/transport/dataOperations.ts', { spy: true });

const activities = vi.mocked(getDeviceActivities);
beforeEach(() => {
  entityCache.utcOffset.set(60);
  // The reset also drops answers that a test queued but did not use.
  activities.mockReset().mockResolvedValue([]);
});

const at = (eventTime: string): DeviceActivity => ({ eventTime, dataValue: '20' });
/**
 * The defaults ask for a measured curve, whose look back is limited; a report with `ApplySteps`
 * counts as set and looks back without limit.
 */
const load = (report: Partial<ReportDefinition> = {}, kind = 'area', isWanted = () => true) => {
  const capability = {
    id: 'thing',
    capabilityId: 'Warmth',
    type: 'Warmth',
    device: '',
    config: { circuit: 0 },
  };
  // Midnights of the home's calendar. With the offset of 60 minutes they are asked for as 23:00
  // UTC of the day before.
  const [start, end] = [Date.UTC(2025, 2, 10), Date.UTC(2025, 2, 11)];
  const definition = { PropertyType: 'Warmth', Type: [{ area: {} }], ...report };
  const request = { device: thing, capability, report: definition, kind, period: '24hour', start, end };
  return loadReportRecords(request, isWanted);
};

const Type = [{ area: { ApplySteps: 'True' } }];
const midnight = '2025-03-09T23:00:00.000Z';
const dayBefore = '2025-03-08T23:00:00.000Z';
// A measured curve may begin late by a fiftieth of its window, 28.8 minutes for a day: 23:30 is
// too late after 23:00, 23:20 is not. A value that was set must be there from the first moment, so
// 23:20 calls for a look back, whose start is undefined.
test.each<[string, string | undefined, Partial<ReportDefinition>, string, (string | undefined)[]]>([
  ['without news', undefined, {}, 'area', [midnight, dayBefore]],
  ['with late news', '2025-03-09T23:30:00', {}, 'area', [midnight, dayBefore]],
  ['with news right after midnight', '2025-03-09T23:20:00', {}, 'area', [midnight]],
  ['that a plug-in may add up', undefined, { DataFunction: (list) => list }, 'area', [midnight]],
  ['of what somebody has set', '2025-03-09T23:20:00', { Type }, 'area', [midnight, undefined]],
  ['set at midnight', midnight, { Type }, 'area', [midnight]],
  ['of events', undefined, {}, 'event', [midnight]],
])('a day %s asks for what its curve needs', async (_, first, report, kind, starts) => {
  const former = at('2025-03-09T20:00:00');
  // The second answer is for the look back, so it may turn up in the records only where two
  // requests are expected.
  activities.mockResolvedValueOnce(first ? [at(first)] : []).mockResolvedValueOnce([former]);
  const records = await load(report, kind);
  expect(activities.mock.calls.map(([{ start }]) => start)).toEqual(starts);
  expect(records.includes(former)).toBe(starts.length === 2);
});

test('full pages tell enough of a day, and each is asked for once the one before is there', async () => {
  const { MAX_PAGE_SIZE: size } = staticConfig.generalStatic;
  let isBusy = false;
  // Only a page that is not full ends the loading, hence the last one with an entry less.
  for (const count of [size, size, size - 1]) {
    activities.mockImplementationOnce(async () => {
      // Would fail if a page were asked for while the one before is still pending; the `await`
      // below keeps it pending for a moment.
      expect(isBusy).toBe(false);
      isBusy = true;
      await Promise.resolve();
      isBusy = false;
      return Array.from({ length: count }, () => at('2025-03-10T12:00:00'));
    });
  }
  // The records begin 13 hours into the window, which would call for a look back if they were
  // fewer than a full page. A fourth request would show in the count.
  expect(await load({ Type })).toHaveLength(3 * size - 1);
  expect(activities).toHaveBeenCalledTimes(3);
});

test('a look back that fails leaves what there is, but does not say that there is nothing', async () => {
  const noon = at('2025-03-10T12:00:00');
  const failure = { errorcode: 1 };
  activities.mockResolvedValueOnce([noon]).mockRejectedValueOnce(failure);
  expect(await load()).toEqual([noon]);
  // Now the window itself is empty. Returning an empty list would claim that there is no data, so
  // the failure has to reach the caller.
  activities.mockResolvedValueOnce([]).mockRejectedValueOnce(failure);
  await expect(load()).rejects.toBe(failure);
});

test('a heating circuit may be the number 0', async () => {
  await load({ DiscriminantName: 'circuit' });
  expect(activities.mock.calls[0]![0].qualifier).toBe('0');
});

test('an answer that comes when another period is wanted changes nothing', async () => {
  // True after the page of the window, false once the look back has been asked for. Its answer
  // arrives too late, and the whole load is dropped.
  const isWanted = () => activities.mock.calls.length < 2;
  await expect(load({}, 'area', isWanted)).rejects.toBe(canceled);
});
