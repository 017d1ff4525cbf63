/*
 * Checks the activity log in a browser, with the requests for activities and days replaced by
 * queued answers. The stores and both mocks are reset before each test, so a test queues just the
 * pages it needs, and an empty page answers whatever comes after them. Then show draws the report,
 * while rows and pages tell how many rows are drawn and which page numbers were asked for. As
 * loading is asynchronous, the tests poll for the rows they wait for.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../../data/storage/entityCache.ts';
import { resetStores } from '../../data/stores/storeRegistry.ts';
import { getDeviceActivities, getDeviceActivityDatesSurvey } from '../../data/transport/dataOperations.ts';
import { clearDrawing, drawPage } from '../../gallery/draw.tsx';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { furnishReports, thing } from '../reportFixtures.ts';
import { getStartDate } from '../reportPeriods.ts';
import { ActivityListReport } from './activityListReport.tsx';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/transport/dataOperations.ts', { spy: true });
storeRegistration();

const activities = vi.mocked(getDeviceActivities);
const yesterday = getStartDate('24hour') - 86_400_000;
/** Ten make a full page. */
const entries = (count: number, dataValue: string) =>
  Array.from({ length: count }, () => ({ eventTime: '2025-03-09T10:00:00', dataValue }));
const rows = () => document.querySelectorAll('.report_value').length;
const pages = () => activities.mock.calls.map(([{ page: number }]) => number);

// mockReset also drops queued answers that a test has left over. Both dates lie in yesterday, at
// 1:00 and 2:00, so the report gets the same day twice.
beforeEach(() => {
  resetStores();
  furnishReports({ reports: [{ PropertyType: 'Warmth', Name: 'Warmth', Type: [{ list: {} }], Unit: '°C' }] });
  activities.mockReset().mockResolvedValue([]);
  vi.mocked(getDeviceActivityDatesSurvey)
    .mockReset()
    .mockResolvedValue({
      records: [1, 2].map((hour) => new Date(yesterday + hour * 3_600_000).toISOString()),
    });
});
afterEach(clearDrawing);

const show = () =>
  drawPage(
    <ActivityListReport
      device={thing}
      selectedCapability="Warmth"
      showModal={false}
      onReportTypeUpdateHandler={() => {}}
    />,
  );

test('pages follow until one is not full, all up to the same moment', async () => {
  // Ten entries fill page 1, so page 2 follows; its three are fewer than ten and end the list at
  // 13 rows.
  activities.mockResolvedValueOnce(entries(10, '21.5')).mockResolvedValueOnce(entries(3, '20'));
  show();
  await expect.poll(rows).toBe(13);
  expect(pages()).toEqual([1, 2]);
  expect(new Set(activities.mock.calls.map(([{ end }]) => end)).size).toBe(1);
  await expect.element(page.getByText('Mar 9, 2025 10:00').first()).toBeVisible();
  await expect.element(page.getByText('21.5 °C').first()).toBeVisible();
});

test('a page of which nothing is shown is not the end of the list', async () => {
  const Display = 'Opened';
  furnishReports({ reports: [{ PropertyType: 'Warmth', Type: [{ list: {} }], Display }] });
  // The ten false entries leave no row, yet they count as loaded: 10 / 10 + 1 asks for page 2.
  // Counted by rows it would be page 1 again.
  activities.mockResolvedValueOnce(entries(10, 'false')).mockResolvedValueOnce(entries(1, 'true'));
  show();
  await expect.poll(rows).toBe(1);
  expect(page.getByText('No data').elements()).toHaveLength(0);
});

test("a card begins with each of the home's days, also behind an entry without a time", async () => {
  entityCache.utcOffset.set(-300);
  onTestFinished(() => entityCache.utcOffset.set(0));
  // At 300 minutes behind UTC these are 00:30 on March 10, no time, 23:30 on March 9 and 07:00 on
  // March 9. The second gets no row, and the first and third begin a day. Time and value stand in
  // neighbouring spans, hence 00:307 in the text.
  const times = ['2025-03-10T05:30:00', '', '2025-03-10T04:30:00', '2025-03-09T12:00:00'];
  activities.mockResolvedValueOnce(times.map((eventTime) => ({ eventTime, dataValue: '7' })));
  show();
  await expect.poll(rows).toBe(3);
  const first = [...document.querySelectorAll('.report_value.first')].map((row) => row.textContent);
  expect(first).toEqual(['Mar 10, 2025 00:307 °C', 'Mar 9, 2025 23:307 °C']);
});

test('a failed page is asked for again at the next scroll, not in a loop', async () => {
  activities.mockResolvedValueOnce(entries(10, '1')).mockRejectedValueOnce({ errorcode: 1 });
  show();
  await expect.poll(rows).toBe(10);
  await expect.poll(pages).toEqual([1, 2]);
  // Gives a loop the time to show itself: a repeated request would add another 2 to the pages.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(pages()).toEqual([1, 2]);
  activities.mockResolvedValueOnce(entries(1, '2'));
  window.dispatchEvent(new Event('scroll'));
  await expect.poll(rows).toBe(11);
  expect(pages()).toEqual([1, 2, 2]);
});

test('a failed first page says so and can be asked for again', async () => {
  activities.mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValueOnce(entries(2, '7'));
  show();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(rows).toBe(2);
});

test('over a pause the rows stay, and what has happened since comes on top', async () => {
  activities.mockResolvedValueOnce(entries(2, '7')).mockResolvedValueOnce(entries(1, '8'));
  const rest = show();
  await expect.poll(rows).toBe(2);
  rest(true);
  rest(false);
  // The two old rows must be there before the request after the pause is answered, hence the check
  // without poll. The new entry follows later.
  expect(rows()).toBe(2);
  await expect.poll(rows).toBe(3);
  expect(document.querySelector('.report_value')!.textContent).toContain('8 °C');
  expect(activities.mock.lastCall![0].start).toBe(activities.mock.calls[0]![0].end);
});

test('what happens first during a pause ends "No data"', async () => {
  const rest = show();
  await expect.element(page.getByText('No data')).toBeVisible();
  // Queued after the first answer was empty, so it is the load after the pause that gets it. That
  // one begins the list anew instead of looking for newer entries.
  activities.mockResolvedValueOnce(entries(1, '8'));
  rest(true);
  rest(false);
  await expect.poll(rows).toBe(1);
});

test('days that could not be loaded are asked for again, and are those of the home', async () => {
  entityCache.utcOffset.set(-300);
  // Month 11 is December. At 300 minutes behind UTC it is December 26, 20:00 at home, so 00:30Z on
  // the 27th is today (19:30) and 04:30Z on the 26th is yesterday (23:30 on the 25th). Today
  // begins at 05:00Z.
  const now = Date.UTC(2026, 11, 27, 1);
  vi.useFakeTimers({ now, toFake: ['Date'] });
  onTestFinished(() => {
    vi.useRealTimers();
    entityCache.utcOffset.set(0);
  });
  vi.mocked(getDeviceActivityDatesSurvey)
    .mockReset()
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockResolvedValue({ records: ['2026-12-27T00:30:00Z', '2026-12-26T04:30:00Z'] });
  show();
  await page.getByRole('button', { name: 'Nov 26 - Dec 26, 2026' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByRole('dialog').getByText('Yesterday')).toBeVisible();
  await page.getByRole('dialog').getByText('Today').click();
  await expect.poll(() => activities.mock.lastCall?.[0].start).toBe('2026-12-26T05:00:00.000Z');
});

test('a chosen day shows its own rows only, also when it failed at first', async () => {
  // Holds back the first page of the 30 days until another day has been chosen. Its five entries
  // must not show up among those of that day.
  const late = Promise.withResolvers<any[]>();
  activities.mockReturnValueOnce(late.promise);
  show();
  const choose = async (name: string) => {
    await page.getByRole('button', { name: /\d/ }).click();
    await page.getByRole('dialog').getByText(name).click();
  };
  await expect.poll(() => vi.mocked(getDeviceActivityDatesSurvey).mock.settledResults.length).toBe(1);
  await choose('Yesterday');
  activities.mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValueOnce(entries(2, '7'));
  late.resolve(entries(5, '99'));
  await expect.poll(() => activities.mock.calls.length).toBe(2);
  // The first attempt at this day has failed; choosing the same day again loads it again.
  await choose('Yesterday');
  await expect.poll(rows).toBe(2);
  const [{ start, end }] = activities.mock.lastCall!;
  expect([start, end]).toEqual(
    [yesterday, yesterday + 86_399_999].map((time) => new Date(time).toISOString()),
  );
});
