/*
 * Drives the reports page and the page of a single device in a browser, finding things by text,
 * role and ARIA attribute. Each test starts from reset stores, one device in the room `hall` with
 * a single list report, and fresh answers for the requests. A test that needs other reports or
 * answers replaces them before it draws. What is drawn is cleared after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import {
  getDeviceActivities,
  getInsightsResults,
  getInsightSubscriptions,
} from '../data/transport/dataOperations.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { followingHome } from '../ui/useHome.tsx';
import { DeviceReportPage } from './deviceReportPage.tsx';
import { furnishReports, thing } from './reportFixtures.ts';
import { ReportsPage as ReportsScreen } from './reportsPage.tsx';

vi.mock('../data/storage/localDatabase.ts');
// With `spy` the module keeps its real functions and merely records their calls, so a request is
// answered by the test only where a mock answer is set below.
vi.mock('../data/transport/dataOperations.ts', { spy: true });
storeRegistration();

/** As its route draws it. */
const ReportsPage = followingHome(ReportsScreen);

const activities = vi.mocked(getDeviceActivities);
const subscriptions = vi.mocked(getInsightSubscriptions);
/**
 * That no further request follows cannot be polled for, so a test waits this long and then counts.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 30));

beforeEach(() => {
  resetStores();
  furnishReports({
    reports: [{ PropertyType: 'Warmth', Name: 'Warmth', Type: [{ list: {} }], DefaultType: 'list' }],
  });
  entityCache.devices.define(thing.id, { ...thing, location: '/location/hall' });
  // Only `hall` holds the device; `attic` stays empty to show that such a room is left out.
  for (const [id, name] of Object.entries({ hall: 'Hall', attic: 'Attic' })) {
    entityCache.locations.define(id, { id, config: { name } });
  }
  systemActions.initialized();
  // The reset also clears the recorded calls, so the counts in each test begin at zero.
  activities.mockReset().mockResolvedValue([{ eventTime: '2025-03-09T10:00:00Z', dataValue: '21' }]);
  subscriptions.mockReset().mockResolvedValue([]);
  // One subscription gets one empty result, which the page words as an insight that is still
  // gathering data.
  vi.mocked(getInsightsResults).mockReset().mockResolvedValue([null]);
});
afterEach(clearDrawing);

test('a room fetches its reports when it is opened; one without any takes no place', async () => {
  draw(<ReportsPage />);
  await expect.element(page.getByText('Hall')).toBeVisible();
  expect(page.getByText('Attic').elements()).toHaveLength(0);
  // This has to stand before the click: it shows that drawing the closed room requests nothing.
  expect(activities).not.toHaveBeenCalled();
  await page.getByText('Hall').click();
  await expect.element(page.getByText('The thing')).toBeVisible();
  await expect.element(page.getByText('Mar 9, 2025 10:00')).toBeVisible();
  // The room is open by now, so the new name must reach a row that is already drawn.
  systemActions.addOrUpdateDevice({ ...thing, location: '/location/hall', config: { name: 'Sensor' } });
  await expect.element(page.getByText('Sensor')).toBeVisible();
});

test('a room that was opened and closed again here stays as it is in the list of devices', async () => {
  draw(<ReportsPage />);
  const hall = page.getByRole('button', { name: 'Hall' });
  // Waiting for the attribute after each click keeps the second click from arriving before the
  // first has taken effect.
  for (const expanded of [true, false]) {
    await hall.click();
    await expect.element(hall).toHaveAttribute('aria-expanded', String(expanded));
  }
  const { categoryStatues } = getStore('scrollState').state;
  expect(categoryStatues.map(({ categoryId }) => categoryId)).not.toContain('hall');
});

test('what is in no room comes last', async () => {
  draw(<ReportsPage />);
  await expect.element(page.getByText('Hall')).toBeVisible();
  // The device leaves its room only after the page has been drawn, so the grouping must follow the
  // store.
  systemActions.addOrUpdateDevice({ ...thing, location: undefined });
  await page.getByText('No room').click();
  await expect.element(page.getByText('The thing')).toBeVisible();
});

test('a home in which nothing is recorded yet says so', async () => {
  furnishReports({ reports: [] });
  draw(<ReportsPage />);
  await expect.element(page.getByText('No history yet')).toBeVisible();
});

test('insights that cannot be read are asked for once, and again at the next visit', async () => {
  // Every call is rejected, not just the first, so the second visit fails like the one before.
  subscriptions.mockRejectedValue({ errorcode: 1 });
  for (const visit of [1, 2]) {
    draw(<ReportsPage />);
    // The poll succeeds as soon as the count is reached, so the count is checked again after the
    // pause to catch a repeated request. Calls add up over the visits: 1 after the first, 2 after
    // the second.
    await expect.poll(() => subscriptions).toHaveBeenCalledTimes(visit);
    await settle();
    expect(subscriptions).toHaveBeenCalledTimes(visit);
    clearDrawing();
  }
});

test('results that cannot be read are no missing insights', async () => {
  subscriptions.mockResolvedValue([{ id: '1', insight: 'Use' }]);
  // Only the first request for results fails. The one made by "Try again" falls back to the
  // `[null]` set before each test, hence the text about gathering data.
  vi.mocked(getInsightsResults).mockRejectedValueOnce({ errorcode: 1 });
  draw(<ReportsPage />);
  await page.getByRole('tab', { name: 'Insights' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('This insight is still gathering data')).toBeVisible();
});

test('tabs that come late leave the open rooms as they are', async () => {
  // Held back until the room is open and has made its one request; the tab is looked for only
  // after the answer is released.
  const late = Promise.withResolvers<{ id: string; insight: string }[]>();
  subscriptions.mockReturnValue(late.promise);
  draw(<ReportsPage />);
  await page.getByText('Hall').click();
  await expect.poll(() => activities.mock.calls.length).toBe(1);
  late.resolve([{ id: '1', insight: 'Use' }]);
  await page.getByRole('tab', { name: 'Insights' }).click();
  // Still one call: had the room been built anew when the tabs came, it would have fetched its
  // activities again.
  expect(activities).toHaveBeenCalledTimes(1);
  await expect.element(page.getByText('This insight is still gathering data')).toBeVisible();
});

test('the report of a device that is removed meanwhile gives way to the others', async () => {
  // The page is drawn directly, without its route, so the address is set by hand; the later change
  // to `#/reports` then comes from the removal.
  NavigationHistoryCache.goTo(`/deviceReport/${thing.id}`);
  draw(<DeviceReportPage params={{ deviceID: thing.id }} />);
  await expect.element(page.getByText('Mar 9, 2025 10:00')).toBeVisible();
  systemActions.removeDevice(thing.id);
  await expect.poll(() => location.hash).toBe('#/reports');
});

test("a report that opens before the home's states are there shows its own state alone", async () => {
  const report = { PropertyType: 'Mode', StateName: 'mode', Type: [{ list: {} }] };
  // `Mode` is furnished without any states, so the name in the request has to come from the
  // report's own `StateName`.
  furnishReports({ reports: [report], states: { Mode: {} } });
  draw(<DeviceReportPage params={{ deviceID: thing.id }} />);
  await expect.poll(() => activities.mock.lastCall?.[0].dataName).toBe('mode');
});

test('"Show as" tells which kind is shown now', async () => {
  furnishReports({
    reports: [
      { PropertyType: 'Warmth', Name: 'Warmth', Type: [{ list: {} }, { area: {} }], DefaultType: 'list' },
    ],
  });
  draw(<DeviceReportPage params={{ deviceID: thing.id }} />);
  // The second round starts from the kind chosen in the first: list to curve, then curve back to
  // list.
  for (const [present, other] of [
    ['List', 'Curve'],
    ['Curve', 'List'],
  ] as const) {
    await page.getByRole('button', { name: present }).click();
    // The search is limited to the dialog because the button that opens it bears the name of the
    // present kind too.
    const choice = (name: string) => page.getByRole('dialog').getByRole('button', { name });
    await expect.element(choice(present)).toHaveAttribute('aria-current', 'true');
    await expect.element(choice(other)).not.toHaveAttribute('aria-current');
    await choice(other).click();
  }
});
