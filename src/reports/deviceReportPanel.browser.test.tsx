/*
 * Draws the small report panel for one furnished device and checks what it shows when log, meter
 * readings and present state disagree, come late or fail. Requests go to two spies, `activities`
 * for the log and `readings` for meters, which answer with empty lists unless a test queues
 * something else. A list first takes the present state if that counts and asks the log only
 * otherwise, so most tests of lists start from a closed door, which doesn't count. Changes are
 * sent through the store's actions, as they arrive in the running program.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { resetStores } from '../data/stores/storeRegistry.ts';
import { getDeviceActivities, getUtilityActivities } from '../data/transport/dataOperations.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import type { DeviceActivity, ReportDefinition } from '../records/reportRecords.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { ChartDrawing } from './chart/chartDrawing.ts';
import { DeviceReportPanel } from './deviceReportPanel.tsx';
import { furnishReports } from './reportFixtures.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/dataOperations.ts', { spy: true });
storeRegistration();

/**
 * `Display` makes this a report of openings alone: entries of `false` are passed over, and the
 * others show its text in place of their value.
 */
const door: ReportDefinition = {
  PropertyType: 'Door',
  StateName: 'isOpen',
  Name: 'Openings',
  Type: [{ list: {} }],
  Display: 'Opened',
};
/**
 * `DataSource` takes effect only with `useUtility`; without it the panel drops the field and reads
 * activities.
 */
const meter: ReportDefinition = {
  PropertyType: 'Meter',
  Name: 'Use',
  Type: [{ column: { Periods: ['24hour'] } }],
  DataSource: { Data: 'energy', Type: 'consumption' },
  Legend: [{ PropertyName: 'vl', Unit: 'kWh' }],
};
const closed = { Door: { isOpen: { value: false, lastChanged: '2025-03-10T10:00:00Z' } } };
/**
 * All entries share one time, a day before that of the closed state, so the date on the page tells
 * whether an entry came from the log or from the state.
 */
const entries = (count: number, dataValue: string) =>
  Array.from({ length: count }, () => ({ eventTime: '2025-03-09T10:00:00Z', dataValue }));

const text = () => document.body.textContent.trim();
const activities = vi.mocked(getDeviceActivities);
const readings = vi.mocked(getUtilityActivities);

beforeEach(() => {
  // The stores and the spies outlive a test, so both are emptied here; `mockReset` also drops
  // queued answers that a test didn't use.
  resetStores();
  activities.mockReset().mockResolvedValue([]);
  readings.mockReset().mockResolvedValue([]);
});
afterEach(clearDrawing);

test('ends of events fill no page of the log: the last event is searched behind them', async () => {
  furnishReports({ reports: [door], states: closed });
  // A page has 10 entries when `Display` is set. The first one is full but has no opening, so page
  // 2 is asked for; its third entry counts and ends the search, although the page is short.
  activities
    .mockResolvedValueOnce(entries(10, 'false'))
    .mockResolvedValueOnce([...entries(2, 'false'), ...entries(1, 'true')]);
  draw(<DeviceReportPanel deviceId="thing" />);
  await expect.poll(text).toContain('Mar 9, 2025 10:00Opened');
  expect(activities.mock.calls.map(([{ page: number }]) => number)).toEqual([1, 2]);
});

test('what the plug-in leaves out is not the latest', async () => {
  const DataFunction = (list: DeviceActivity[]) => list.filter(({ dataValue }) => dataValue !== 'idle');
  const mode = { ...door, Display: undefined, DataFunction };
  const isOpen = { value: 'idle', lastChanged: '2025-03-10T10:00:00Z' };
  // The present state is `idle` as well and has to pass through the same `DataFunction`. If it
  // didn't, it would be shown at once and the log never asked.
  furnishReports({ reports: [mode], states: { Door: { isOpen } } });
  activities.mockResolvedValueOnce([...entries(2, 'idle'), ...entries(1, 'busy')]);
  draw(<DeviceReportPanel deviceId="thing" />);
  await expect.poll(text).toContain('Mar 9, 2025 10:00busy');
});

// The last value is the final second of 1970: the whole year counts as unknown, not just its first
// moment.
test.each([undefined, '1970-01-01T00:00:00Z', '1970-12-31T23:59:59Z'])(
  'a state whose time nobody knows (%s) leaves the answer to the log',
  async (lastChanged) => {
    furnishReports({
      reports: [{ ...door, Display: undefined }],
      states: { Door: { isOpen: { value: 'shut', lastChanged } } },
    });
    // Without `Display` and `DataFunction` a page has a single entry, and the first one found is
    // the answer.
    activities.mockResolvedValueOnce(entries(1, 'shut'));
    draw(<DeviceReportPanel deviceId="thing" />);
    await expect.poll(text).toContain('Mar 9, 2025 10:00shut');
  },
);

test('a log without any event says so', async () => {
  furnishReports({ reports: [door], states: closed });
  // Three entries are fewer than the 10 asked for, so the log ends here and no second page is
  // requested. The question mark stands where a time would be.
  activities.mockResolvedValueOnce(entries(3, 'false'));
  draw(<DeviceReportPanel deviceId="thing" />);
  await expect.poll(text).toContain('No data?');
});

test.each([
  ['list', door, {}],
  ['chart', meter, { useUtility: true }],
])('a %s that cannot be loaded says so, and the way to the full report stays', async (_, report, options) => {
  furnishReports({ reports: [report], states: closed });
  // Both spies fail once, but each row uses only one of them: the door asks for activities, the
  // meter for readings.
  activities.mockRejectedValueOnce({ errorcode: 1 });
  readings.mockRejectedValueOnce({ errorcode: 1 });
  draw(<DeviceReportPanel deviceId="thing" {...options} />);
  // Looked for by the name of the link, which proves that the message lies inside the way to the
  // full report.
  await expect.element(page.getByRole('link', { name: /could not be loaded/ })).toBeVisible();
});

test('a late answer about the past leaves what has happened since', async () => {
  furnishReports({ reports: [door], states: closed });
  const late = Promise.withResolvers<any[]>();
  activities.mockReturnValueOnce(late.promise);
  draw(<DeviceReportPanel deviceId="thing" />);
  // The request has to be under way before the state changes, or there would be no late answer to
  // ignore.
  await expect.poll(() => activities.mock.calls.length).toBe(1);
  actions.capabilityStateChanged('Door', { isOpen: { value: true, lastChanged: '2025-03-10T11:00:00Z' } });
  await expect.poll(text).toContain('Mar 10, 2025 11:00Opened');
  late.resolve(entries(1, 'true'));
  await late.promise;
  // Gives the late answer time to be drawn if it were wrongly accepted; its entry is from 9 March
  // and would replace the 11:00 of the 10th.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(text()).toContain('Mar 10, 2025 11:00Opened');
});

test('what was caught up after a pause is shown at once', async () => {
  furnishReports({ reports: [door], states: closed });
  draw(<DeviceReportPanel deviceId="thing" />);
  await expect.poll(text).toContain('No data');
  // Written straight into the cache, which tells nobody. The action after it names no capability,
  // so the panel must look again at its own.
  entityCache.deviceStates.firstBy('capabilityId', 'Door')!.state[0]!.stateEntity = {
    isOpen: { value: true, lastChanged: '2025-03-10T11:00:00Z' },
  };
  actions.refreshCapabilityStates();
  await expect.poll(text).toContain('Mar 10, 2025 11:00Opened');
});

test.each([{ isLogged: false }, { config: { activityLogActive: false } }])(
  'without a log there is no panel: %o',
  async (setting) => {
    furnishReports({ reports: [door], states: closed, ...setting });
    draw(<DeviceReportPanel deviceId="thing" />);
    // An absence can't be polled for: the text is empty at the beginning in any case.
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(text()).toBe('');
    expect(activities).not.toHaveBeenCalled();
  },
);

test('the small chart names its values also when the full report hides them', async () => {
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  // The panel removes `DisableYAxis` from the report before it makes the options.
  furnishReports({ reports: [{ ...meter, DisableYAxis: true }] });
  draw(<DeviceReportPanel deviceId="thing" useUtility />);
  await expect.poll(() => drawing.mock.lastCall?.[0].yAxisOptions[0]!.enabled).toBe(true);
});

test('the small chart shows what the plug-in makes of the values, as the full report does', async () => {
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  const DataFunction = (list: DeviceActivity[]) =>
    list.map((each) => ({ ...each, dataValue: String(Number(each.dataValue) * 3.6) }));
  const wind = { PropertyType: 'Wind', Type: [{ area: { Periods: ['24hour' as const] } }], DataFunction };
  furnishReports({ reports: [wind] });
  // The value goes through the plug-in's function on its way to the series: 10 times 3.6 is 36.
  activities.mockResolvedValueOnce([{ eventTime: new Date().toISOString(), dataValue: '10' }]);
  draw(<DeviceReportPanel deviceId="thing" />);
  await expect.poll(() => drawing.mock.lastCall?.[0].series[0]!.data[0]?.[1]).toBe(36);
});

test('full pages are followed by another, and a failed refresh by the next', async () => {
  const { MAX_PAGE_SIZE_FOR_UTILITY: size } = staticConfig.generalStatic;
  // Any value counts here.
  furnishReports({ reports: [{ ...meter, AutoRefresh: 'False' }] });
  const answer = (count: number) => [
    { data: Array.from({ length: count }, () => ({ ti: new Date().toISOString(), vl: 1 })) },
  ];
  // `Date` stays real, so that the readings, which are stamped with the present time, fall into
  // the period asked for.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    // Two full pages call for a third, which is one short and ends the load. The failure then
    // meets the first refresh, and the second gets the empty list from `beforeEach`.
    readings
      .mockResolvedValueOnce(answer(size))
      .mockResolvedValueOnce(answer(size))
      .mockResolvedValueOnce(answer(size - 1))
      .mockRejectedValueOnce({ errorcode: 1 });
    draw(<DeviceReportPanel deviceId="thing" useUtility />);
    await vi.waitFor(() => expect(document.querySelector('canvas')).not.toBeNull());
    expect(readings).toHaveBeenCalledTimes(3);
    // Two separate steps, because the timer of the second refresh is set only after the first has
    // failed: three requests become four, then five.
    await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.MEDIUM_TIMEOUT);
    await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.MEDIUM_TIMEOUT);
    expect(readings).toHaveBeenCalledTimes(5);
    expect(document.querySelector('canvas')).not.toBeNull();
  } finally {
    // Also after a failed expectation, or the tests that follow would wait on timers that never
    // run.
    vi.useRealTimers();
  }
});

test('on a screen that stays on, any small chart grows with the day', async () => {
  // Unlike in the test before, the report has no `AutoRefresh` at all, and still it has to be
  // loaded again within a quarter of an hour.
  furnishReports({ reports: [meter] });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  draw(<DeviceReportPanel deviceId="thing" useUtility />);
  await expect.element(page.getByText('No data')).toBeVisible();
  // Set after the empty chart is seen, so the reading can only arrive with a later load.
  readings.mockResolvedValue([{ data: [{ ti: new Date().toISOString(), vl: 1 }] }]);
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  await expect.element(page.getByText('No data')).not.toBeInTheDocument();
});
