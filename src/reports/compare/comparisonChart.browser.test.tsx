/*
 * Draws the comparison chart in a real browser and answers its requests through a spied
 * `getDeviceActivities`, so the order of the queued answers decides which period gets which data.
 * Periods are loaded one after the other, the first one first, and a refresh continues in the same
 * queue. The outcome is read from the page's text, from the options handed to `ChartDrawing.draw`
 * or from the Chart.js scales. Tests that depend on the calendar fix the date and leave the timers
 * real, because polling needs them.
 */
import { Chart } from 'chart.js';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { resetStores } from '../../data/stores/storeRegistry.ts';
import { getDeviceActivities } from '../../data/transport/dataOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { ChartDrawing } from '../chart/chartDrawing.ts';
import { furnishReports } from '../reportFixtures.ts';
import { latestPeriods, type Period } from './comparedPeriods.ts';
import { ComparisonChart } from './comparisonChart.tsx';

vi.mock('../../data/storage/localDatabase.ts');
// With `spy`, the functions of the module stay as they are but can be given answers by each test.
vi.mock('../../data/transport/dataOperations.ts', { spy: true });
storeRegistration();

beforeEach(() => {
  resetStores();
  const Type = [{ area: { Periods: ['24hour' as const] } }];
  furnishReports({ reports: [{ PropertyType: 'Warmth', Name: 'Warmth', Type, Unit: '°C' }] });
});
afterEach(clearDrawing);

const chart = (
  periods: Period[] = latestPeriods('24hour').slice(0, 2),
  autoRefresh = false,
  timeFilter = '24hour',
) => (
  <ComparisonChart
    deviceId="thing"
    capabilityId="Warmth"
    reportType="area"
    timeFilter={timeFilter}
    periods={periods}
    autoRefresh={autoRefresh}
    silent={false}
  />
);
const text = () => document.body.textContent;
/** From the start on: nothing else is asked for. */
const answer = (dataValue: string, { start }: { start: number }, last = start) =>
  [last, start].map((time) => ({ eventTime: new Date(time).toISOString(), dataValue }));

test('a period that cannot be loaded leaves the other one, and both can be asked for again', async () => {
  const [, yesterday] = latestPeriods('24hour');
  // Two failures use up the first load, one for each period, so the notice replaces the chart.
  // After the retry the third failure hits the first period again and the second one gets its 20.
  vi.mocked(getDeviceActivities)
    .mockReset()
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockResolvedValue(answer('20', yesterday!));
  draw(chart());
  await expect.element(page.getByRole('heading', { name: 'The report could not be loaded' })).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(text).toContain('Second period:20.00 °C');
});

test('months of another length lie day on day', async () => {
  // Only `Date` is faked: `expect.poll` waits with real timers and would hang otherwise.
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 20, 12), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(getDeviceActivities).mockReset().mockResolvedValue([]);
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  // The slice leaves out March and takes February with 28 days and January with 31. Both axes must
  // span 31 days, and the labels belong to January, the longer month, so the first axis is hidden.
  draw(chart(latestPeriods('month').slice(1, 3), false, 'month'));
  await expect.poll(() => drawing.mock.calls.length).toBe(1);
  const { xAxisOptions } = drawing.mock.lastCall![0];
  expect(xAxisOptions.map(({ min, max, hidden }) => [(max - min) / 86_400_000, hidden])).toEqual([
    [31, true],
    [31, false],
  ]);
});

test('of two decades, the first one names its years', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 20, 12), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(getDeviceActivities).mockReset().mockResolvedValue([]);
  draw(chart(latestPeriods('decade').slice(0, 2), false, 'decade'));
  const scales = () => Chart.getChart(document.querySelector('canvas')!)?.scales;
  await expect.poll(() => scales()?.x0?.ticks.length).toBeGreaterThan(3);
  const years = scales()!.x0!.ticks.map(({ label }) => Number(label));
  // Here the length doesn't decide which axis is labelled: the second axis is hidden, and the
  // labels of the first run from 2017 to no later than 2026.
  expect([scales()!.x1!.options.display, years[0], Math.max(...years) <= 2026]).toEqual([false, 2017, true]);
});

test.each<[string, number, string, string]>([
  ['what is still to come', 0, '2026-03-19', '2026-02-27'],
  ['what comes after it', 1, '2026-02-27', '2026-01-31'],
])('beside a month that goes on, a curve does not tell %s', async (_, newest, first, second) => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 20, 12), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const periods = latestPeriods('month').slice(newest, newest + 2);
  // Each answer has two entries of the same value, the later one first: for the first row, March
  // has them on the 19th and the 1st, February on the 27th and the 1st.
  vi.mocked(getDeviceActivities)
    .mockReset()
    .mockResolvedValueOnce(answer('11', periods[0]!, Date.parse(first)))
    .mockResolvedValueOnce(answer('12', periods[1]!, Date.parse(second)));
  draw(chart(periods, false, 'month'));
  await expect.poll(text).toMatch(/First period:11/);
  (page.getByRole('slider').element() as HTMLElement).focus();
  // At the far end of the slider the first period must have no value, while the second still tells
  // its 12. A curve held beyond its own end, or beyond now, would put an 11 there.
  await userEvent.keyboard('{End}');
  await expect.poll(text).toMatch(/First period:Second period:12/);
});

test('a refresh that fails leaves the picture, and the next one is tried', async () => {
  // Refreshes have to follow within milliseconds for the test to see several of them.
  vi.spyOn(staticConfig.generalStatic, 'MEDIUM_TIMEOUT', 'get').mockReturnValue(5);
  const [today, yesterday] = latestPeriods('24hour');
  const next = Promise.withResolvers<any[]>();
  // In pairs: the first load gives 11 and 12, the first refresh fails for both periods, the second
  // gives 13 and 14. The last promise never settles, so a third refresh can't change the text any
  // more.
  vi.mocked(getDeviceActivities)
    .mockReset()
    .mockResolvedValueOnce(answer('11', today!))
    .mockResolvedValueOnce(answer('12', yesterday!))
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockReturnValueOnce(next.promise)
    .mockResolvedValueOnce(answer('14', yesterday!))
    .mockReturnValue(new Promise(() => {}));
  draw(chart(undefined, true));
  // The fifth request proves that the failed refresh was followed by another. It is held back by
  // `next`, so the text checked afterwards can only come from the first load.
  await expect.poll(() => vi.mocked(getDeviceActivities).mock.calls.length).toBe(5);
  await expect.poll(text).toMatch(/First period:11.*Second period:12/);
  next.resolve(answer('13', today!));
  await expect.poll(text).toMatch(/First period:13.*Second period:14/);
});

test('periods chosen anew are not drawn with the data of those before', async () => {
  const late = Promise.withResolvers<any[]>();
  const periods = latestPeriods('24hour');
  vi.mocked(getDeviceActivities)
    .mockReset()
    .mockReturnValueOnce(late.promise)
    .mockResolvedValueOnce(answer('11', periods[2]!))
    .mockResolvedValueOnce(answer('12', periods[3]!));
  const show = draw(chart());
  show(chart(periods.slice(2, 4)));
  await expect.poll(text).toMatch(/First period:11.*Second period:12/);
  // The answer to the first choice comes when the second is already drawn. The pause gives it time
  // to do damage, since polling can't prove that nothing changes.
  late.resolve(answer('99', periods[0]!));
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(text()).toMatch(/First period:11.*Second period:12/);
});
