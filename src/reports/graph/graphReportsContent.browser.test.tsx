/*
 * Draws GraphReportsContent in a browser and checks which periods it asks for, which answers it
 * accepts and what it then tells. In the basic setup each request for activities stays open until
 * the test settles it through answerTo, which makes late, failed and overtaken answers
 * reproducible. Tests that don't care about the order replace this with fixed answers. Clocks are
 * faked only as far as a test needs. Where the text doesn't show enough, a spy on ChartDrawing
 * gives the options that reached the chart.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { resetStores } from '../../data/stores/storeRegistry.ts';
import {
  getDeviceActivities,
  getUtilityActivities,
  getUtilityDataSurvey,
} from '../../data/transport/dataOperations.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import type { ReportDefinition, ReportPeriod } from '../../records/reportRecords.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { ChartDrawing } from '../chart/chartDrawing.ts';
import { furnishReports, thing } from '../reportFixtures.ts';
import { getGraphReportDateRangeText, getStartDate } from '../reportPeriods.ts';
import { GraphReportsContent, type GraphReportsContentProps } from './graphReportsContent.tsx';
import { getOverlayItems } from './reportOverlays.ts';

vi.mock('../../data/storage/localDatabase.ts');
// With spy the real functions stay in place but can be observed, and a test replaces just those it
// needs.
vi.mock('../../data/transport/dataOperations.ts', { spy: true });
storeRegistration();

const Periods: ReportPeriod[] = ['24hour', 'week'];
/**
 * The further properties are spread last, so a Type given there replaces the default area and list
 * entirely instead of adding to them.
 */
const report = (
  PropertyType: string,
  Unit: string,
  more: Partial<ReportDefinition> = {},
): ReportDefinition => ({
  PropertyType,
  Name: PropertyType,
  Type: [{ area: { Periods } }, { list: {} }],
  Unit,
  ...more,
});
/**
 * Each type gets one state named after it in lower case, so Warmth becomes { warmth: { value: 1 }
 * }.
 */
const states = Object.fromEntries(
  ['Warmth', 'Damp', 'Noise', 'Target'].map((type) => [type, { [type.toLowerCase()]: { value: 1 } }]),
);
/**
 * Four reports but three units: Warmth and Target share °C, which the test of further curves
 * relies on.
 */
const reports = [report('Warmth', '°C'), report('Damp', '%'), report('Noise', 'dB'), report('Target', '°C')];

const activities = vi.mocked(getDeviceActivities);
/** Answers that the test gives when it likes, by the start of the period that was asked for. */
let answers: Map<string, PromiseWithResolvers<any[]>[]>;
/**
 * Takes the oldest open request for that start and removes it, so two calls for the same day give
 * two different requests. The emptied list stays in the map, so answers.size counts the starts
 * asked for and not the open requests. Call it only once the request is known to have been made.
 */
const answerTo = (start: number) => answers.get(new Date(start).toISOString())!.shift()!;
const value = (dataValue: string, start: number) => [{ eventTime: new Date(start).toISOString(), dataValue }];
const today = () => getStartDate('24hour');
/**
 * A negative count looks ahead: daysAgo(-1) is the start of tomorrow.
 */
const daysAgo = (count: number) => today() - count * 86_400_000;

beforeEach(() => {
  resetStores();
  entityCache.utcOffset.set(0);
  furnishReports({ reports, states });
  answers = new Map();
  // A request without a start is filed under the empty string. Repeated requests for one start
  // queue up in the order they were made.
  activities.mockReset().mockImplementation(({ start = '' }) => {
    const answer = Promise.withResolvers<any[]>();
    answers.set(start, [...(answers.get(start) ?? []), answer]);
    return answer.promise;
  });
});
afterEach(clearDrawing);

/**
 * The change is spread last, so it can override any of the default properties.
 */
const graph = (change: Partial<GraphReportsContentProps> = {}) => (
  <GraphReportsContent
    device={thing}
    reportType="area"
    selectedFilterValue="24hour"
    selectedBaseCapability="Warmth"
    setModalState={() => {}}
    filterDateClick={() => {}}
    {...change}
  />
);
const text = () => document.body.textContent;
const button = (name: string) => page.getByRole('button', { name });
const heading = (start: number) => getGraphReportDateRangeText('24hour', start, start + 86_400_000);
/**
 * Gives unwanted answers time to arrive and be drawn. A check that something did not change would
 * otherwise pass before anything could go wrong.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

/**
 * Common beginning of many tests: it leaves today's chart drawn with 20 and no request for today
 * open, so that a later one can be told apart.
 */
async function showToday(): Promise<void> {
  draw(graph());
  await expect.poll(() => answers.size).toBe(1);
  answerTo(today()).resolve(value('20', today()));
  await expect.poll(text).toContain('20.00 °C');
}

test('each press leads one day on, also while the day before is on its way', async () => {
  await showToday();
  const isAsked = (start: number) => () => answers.get(new Date(start).toISOString())?.length;
  await button('Earlier').click();
  await button('Earlier').click();
  // The second press has to count from the day that was asked for, not from the one still drawn;
  // otherwise yesterday would be requested twice here.
  await expect.poll(isAsked(daysAgo(2))).toBe(1);
  await button('Later').click();
  await expect.poll(isAsked(daysAgo(1))).toBe(2);
  // Yesterday was asked for twice, by the first press and by the way back. The elements are
  // evaluated from left to right, so the older request comes out first.
  const [overtaken, last] = [answerTo(daysAgo(1)), answerTo(daysAgo(1))];
  last.resolve(value('11', daysAgo(1)));
  await expect.poll(text).toContain('11.00 °C');
  // Both answers that are no longer wanted carry 99, so the text would give it away if either were
  // drawn.
  overtaken.resolve(value('99', daysAgo(1)));
  answerTo(daysAgo(2)).resolve(value('99', daysAgo(2)));
  await settle();
  expect(text()).toContain('11.00 °C');
  expect(text()).toContain(heading(daysAgo(1)));
});

test('after a failure the shown period is the one to go on from, without a veil', async () => {
  await showToday();
  await expect.element(button('Later')).toBeDisabled();
  await button('Earlier').click();
  await expect.element(button('Later')).toBeEnabled();
  // The veil lies over the old chart while the new day is loading.
  expect(document.querySelector('.chart_container.loading')).not.toBeNull();
  answerTo(daysAgo(1)).reject({ errorcode: 1 });
  // Later is disabled again because the view has fallen back to today, after which there is no
  // further day.
  await expect.element(button('Later')).toBeDisabled();
  expect(document.querySelector('.chart_container.loading')).toBeNull();
  expect(text()).toContain(heading(today()));
  expect(text()).toContain('20.00 °C');
  await button('Try again').click();
  // Trying again asks for the day that failed, not for the one on display. The first request for
  // it was used up by the rejection, so this is the new one.
  answerTo(daysAgo(1)).resolve(value('11', daysAgo(1)));
  await expect.poll(text).toContain('11.00 °C');
  await expect.element(button('Try again')).not.toBeInTheDocument();
});

test('over midnight the present day gives way to the new one, and a chosen day stays', async () => {
  // Two minutes before midnight, as month 11 is December. setTimeout stays real, so that pending
  // work in the browser still runs.
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 31, 23, 58), toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await showToday();
  // 23:58 plus three minutes is 00:01 on the first of January, and from here on today() means the
  // new day.
  vi.advanceTimersByTime(3 * 60_000);
  await expect.poll(() => answers.has('2027-01-01T00:00:00.000Z')).toBe(true);
  answerTo(today()).resolve(value('21', today()));
  await expect.poll(text).toContain('21.00 °C');
  await button('Earlier').click();
  answerTo(daysAgo(1)).resolve(value('20', daysAgo(1)));
  await expect.poll(text).toContain('20.00 °C');
  // A full day passes while the view stands on the 31st, which was chosen by hand. The chart must
  // keep its 20 and not ask for the second of January.
  vi.advanceTimersByTime(24 * 3_600_000);
  await expect.poll(() => today()).toBe(Date.UTC(2027, 0, 2));
  expect(text()).toContain('20.00 °C');
  expect(answers.has('2027-01-02T00:00:00.000Z')).toBe(false);
});

test('a report that rested over midnight goes on to the new day', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 31, 22), toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const rest = drawPage(graph());
  await expect.poll(() => answers.size).toBe(1);
  answerTo(today()).resolve(value('20', today()));
  await expect.poll(text).toContain('20.00 °C');
  rest(true);
  // Setting the time moves the date without running the faked intervals, so the new day has to be
  // noticed on waking and not by a tick.
  vi.setSystemTime(Date.UTC(2027, 0, 1, 8));
  rest(false);
  await expect.poll(() => answers.has('2027-01-01T00:00:00.000Z')).toBe(true);
  answerTo(today()).resolve(value('21', today()));
  await expect.poll(text).toContain('21.00 °C');
  expect(text()).toContain(heading(today()));
});

test('on a screen that stays on, a report grows with the day', async () => {
  // Fixed answers take the place of the open requests, so answerTo has nothing to give in this
  // test.
  activities.mockReset().mockResolvedValue([]);
  // Only the timeouts are faked. The date stays real, so the quarter of an hour below brings a
  // repeated request and not a new day.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  draw(graph());
  await expect.element(page.getByText('No data')).toBeVisible();
  activities.mockResolvedValue(value('20', today()));
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  await expect.poll(text).toContain('20.00 °C');
});

test('another report never shows the data of the one before', async () => {
  const show = draw(graph());
  await expect.poll(() => answers.size).toBe(1);
  // Taken out before the switch, because both reports ask for the same start and share one queue.
  const old = answerTo(today());
  show(graph({ selectedBaseCapability: 'Damp' }));
  await expect.poll(() => activities.mock.calls.length).toBe(2);
  // The old answer comes first, so it would be drawn before the new one if it were still accepted.
  old.resolve(value('20', today()));
  answerTo(today()).resolve(value('40', today()));
  await expect.poll(text).toContain('Damp:40.00 %');
  expect(text()).not.toContain('20.00');
});

test('further curves share two units, and stay over another period', async () => {
  await showToday();
  await page.getByText('Damp').click();
  // Adding a curve loads the base again, and the added report follows only after that answer: 20
  // goes to Warmth and 40 to Damp.
  await expect.poll(() => activities.mock.calls.length).toBe(2);
  answerTo(today()).resolve(value('20', today()));
  await expect.poll(() => activities.mock.calls.length).toBe(3);
  answerTo(today()).resolve(value('40', today()));
  await expect.poll(text).toContain('Damp:40.00 %');
  // The focus has to survive the redrawing, or someone using the keyboard would lose their place
  // in the list.
  expect(document.activeElement).toBe(page.getByRole('checkbox', { name: 'Damp' }).element());
  // A third unit has no axis.
  expect(page.getByText('Noise').elements()).toHaveLength(0);
  // Target is still on offer because it shares °C with the base and needs no third axis.
  await expect.element(page.getByText('Target')).toBeVisible();
});

test('the axis of each unit has the decimals that its own report declares', async () => {
  const written = (NumberOfDecimals: number) => ({ CustomUnits: [{ NumberOfDecimals }] });
  furnishReports({
    reports: [report('Noise', 'dB', written(0)), report('Warmth', '°C', written(1))],
    states,
  });
  activities.mockResolvedValue(value('20', today()));
  // The spy lets the real drawing go on and records the options passed to it.
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  draw(graph({ selectedBaseCapability: 'Noise' }));
  await page.getByText('Warmth').click();
  const decimals = () =>
    drawing.mock.lastCall?.[0].yAxisOptions.map(({ numberOfDecimals }) => numberOfDecimals);
  // Noise is the base and comes first with 0 decimals, Warmth second with 1. The 0 must arrive as
  // a number and not be taken for a missing value.
  await expect.poll(decimals).toEqual([0, 1]);
});

test('with a report per state, others offer that state alone', () => {
  const perState = [
    report('Warmth', '°C', { StateName: 'now' }),
    report('Damp', '°C', { StateName: 'now' }),
    report('Noise', '°C', { StateName: 'loud' }),
  ];
  const now = { now: { value: 1 } };
  furnishReports({ reports: perState, states: { Warmth: now, Damp: now, Noise: { loud: { value: 1 } } } });
  const selections = [{ capabilityId: 'Warmth', stateName: 'now' }];
  // Noise has the same unit but another state, so it is left out, and Warmth is already selected.
  expect(getOverlayItems(thing, selections, 'area', 'week')).toEqual([
    { id: 'Damp-now', title: 'Damp', checked: false },
  ]);
  // The reports declare only area and list, so there is nothing to lay over a column chart.
  expect(getOverlayItems(thing, selections, 'column', 'week')).toEqual([]);
});

test.each([
  { utcOffset: 60, hours: 1 },
  // Three in the morning in Greenwich is still the evening before.
  { utcOffset: -300, hours: 27 },
])('a meter goes back to the first day with data, and no further: %o', async ({ utcOffset, hours }) => {
  entityCache.utcOffset.set(utcOffset);
  const DataSource = { Data: 'energy', Type: 'consumption' };
  furnishReports({
    reports: [report('Meter', '', { DataSource, Legend: [{ PropertyName: 'vl', Unit: 'kWh' }] })],
  });
  vi.mocked(getUtilityActivities).mockReset().mockResolvedValue([]);
  // Both cases put the first reading on the evening or night of yesterday by local time. With +60
  // minutes, 01:00 in Greenwich is 02:00 yesterday; with -300, 27 hours after yesterday's start is
  // 03:00 today in Greenwich, but 22:00 yesterday.
  vi.mocked(getUtilityDataSurvey)
    .mockReset()
    .mockResolvedValue({ minDate: new Date(daysAgo(1) + hours * 3_600_000).toISOString() });
  draw(graph({ selectedBaseCapability: 'Meter' }));
  await expect.element(button('Earlier')).toBeEnabled();
  await button('Earlier').click();
  // Yesterday holds the first reading, so the way back ends here although the day itself came back
  // empty.
  await expect.element(button('Earlier')).toBeDisabled();
  await expect.poll(text).toContain(heading(daysAgo(1)));
  await expect.element(page.getByText('No data')).toBeVisible();
});

test.each([
  [[0], 'Meter:3.00 kWh'],
  [[2, 1, 0], 'Meter (Night):3.00 kWh'],
])('readings of the tariffs %j are told as "%s"', async (tariffs, told) => {
  const DataSource = { Data: 'energy', Type: 'consumption' };
  const Type = [{ column: { Periods } }];
  const meter = report('Meter', '', { DataSource, Type, Legend: [{ PropertyName: 'vl', Unit: 'kWh' }] });
  furnishReports({ reports: [meter], perTariff: ['Meter'] });
  const ti = new Date(today()).toISOString();
  // The readings share one time and the value 3. For three tariffs the text must therefore tell
  // 3.00 with the name of one of them, and not the sum of 9.
  const data = tariffs.map((tt) => ({ ti, vl: 3, tt }));
  vi.mocked(getUtilityActivities).mockReset().mockResolvedValue([{ data }]);
  // No first day is given here, as this test doesn't move between periods.
  vi.mocked(getUtilityDataSurvey).mockReset().mockResolvedValue({});
  draw(graph({ selectedBaseCapability: 'Meter', reportType: 'column' }));
  await expect.poll(text).toContain(told);
});

test('what was set before the day holds until now', async () => {
  const Type = [{ area: { Periods, ApplySteps: 'True' } }];
  furnishReports({ reports: [report('Target', '°C', { Type })], states });
  // The day itself is empty. Only the request without a start, for what came before, brings the 17
  // from two days ago.
  activities.mockImplementation(async ({ start }) => (start ? [] : value('17', daysAgo(2))));
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  draw(graph({ selectedBaseCapability: 'Target' }));
  await expect.poll(text).toContain('17.00 °C');
  // The old value is drawn from the start of today, not from its own time, and a second point
  // carries it on.
  const [from, to] = drawing.mock.lastCall![0].series[0]!.data;
  expect(from).toEqual([today(), 17]);
  expect(to![0]).toBeGreaterThan(today());
});

test('a curve goes on to the present, but only while its device answers', async () => {
  // The store of device configurations is changed below and has to be empty again for the tests
  // that follow.
  onTestFinished(() => entityCache.deviceConfigs.set({}));
  const drawing = vi.spyOn(ChartDrawing.prototype, 'draw');
  const points = () => drawing.mock.lastCall![0].series[0]!.data.length;
  await showToday();
  // One reading gives two points: its own and one that holds the value up to the present.
  expect(points()).toBe(2);
  for (const [isReachable, expected] of [
    [false, 1],
    [true, 2],
  ] as const) {
    systemActions.updateDeviceState('thing', { isReachable: { value: isReachable } });
    // showToday and each round leave the queue for today empty, so a length of 1 proves that the
    // change of state led to a new request.
    await expect.poll(() => answers.get(new Date(today()).toISOString())!.length).toBe(1);
    answerTo(today()).resolve(value('20', today()));
    await expect.poll(points).toBe(expected);
  }
});

test('of the events of a week the latest is told, and each takes but a moment', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 27, 20), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  furnishReports({ reports: [report('Warmth', '°C', { Type: [{ event: { Periods } }] })], states });
  // Has to come after the faking of the clock: 20:00 less an hour gives the 19:00 expected below.
  const last = Date.now() - 3_600_000;
  // The latest event stands first in the answer, so taking the last element would tell the one
  // from two days ago.
  activities.mockResolvedValue([...value('2', last), ...value('1', daysAgo(2))]);
  draw(graph({ reportType: 'event', selectedFilterValue: 'week' }));
  await expect.poll(text).toContain('Dec 27, 2026 19:00');
});

test('a meter whose first day is unknown says so, and asks again', async () => {
  const DataSource = { Data: 'energy', Type: 'consumption' };
  furnishReports({ reports: [report('Meter', '', { DataSource })] });
  // The readings succeed, so the offer to try again can only come from the failed survey.
  vi.mocked(getUtilityActivities).mockReset().mockResolvedValue([]);
  vi.mocked(getUtilityDataSurvey)
    .mockReset()
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockResolvedValue({ minDate: new Date(daysAgo(3)).toISOString() });
  draw(graph({ selectedBaseCapability: 'Meter' }));
  await button('Try again').click();
  await expect.element(button('Earlier')).toBeEnabled();
});

test("a plug-in's own source gets the times as the back end does", async () => {
  entityCache.utcOffset.set(60);
  // The source answers with a plain string, which parseCustomActivities has to turn into
  // activities before anything can be drawn.
  const getCustomActivities = vi.fn(() => Promise.resolve('20'));
  const parseCustomActivities = (answer: string) => value(answer, today());
  draw(graph({ getCustomActivities, parseCustomActivities }));
  await expect.poll(text).toContain('20.00 °C');
  // At an offset of 60 minutes the local day starts at 23:00 of the day before in Greenwich, so
  // both ends of the period move back by an hour.
  const [from, to] = [today(), daysAgo(-1)].map((time) => new Date(time - 3_600_000).toISOString());
  expect(getCustomActivities).toHaveBeenCalledExactlyOnceWith('Warmth', from, to, 1, expect.any(Array), 500);
});
