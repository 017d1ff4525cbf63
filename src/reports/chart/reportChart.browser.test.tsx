/*
 * Runs the report chart in a real browser and checks what a reader would see and do there. Small
 * builders make options with known numbers, a render helper mounts them, and a polling check on
 * the value table waits until the chart has settled. Then keys, drags or hand-made pointer events
 * change the reading or the window, and the result is taken from the table text, from the scales
 * of the chart or from single canvas pixels. Pixels and scales belong after such a wait, as they
 * are measured at once and without retrying.
 */
import { Chart } from 'chart.js';
import { chunk, sortBy } from 'es-toolkit';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, drag, draw } from '../../gallery/draw.tsx';
import type { ChartPoint } from '../../records/reportRecords.ts';
import { RestingPage } from '../../ui/pages/restingPage.tsx';
import { getEndDate, getPointRange } from '../reportPeriods.ts';
import { type ChartSeries, getSeries } from '../reportSeries.ts';
import { getTimeAxis } from '../timeAxis.ts';
import { ChartDrawing } from './chartDrawing.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { ChartReading } from './chartReading.ts';
import { ReportChart } from './reportChart.tsx';

const hour = 3_600_000;
const start = Date.UTC(2025, 2, 10);

/**
 * The day moves only the window, not the points, so a chart can show a day that its points don't
 * belong to. With buttonChart false there is no strip with a slider, and no value table until a
 * finger asks for it.
 */
function chart(points: ChartPoint[], day = 0, buttonChart = true): ReportChartOptions {
  const [from, to] = [start + day * 24 * hour, start + (day + 1) * 24 * hour];
  return {
    series: [getSeries('Warmth', 'area', undefined, points, 1, '°C', 0)],
    seriesNames: ['Warmth'],
    filter: '24hour',
    xAxisOptions: [getTimeAxis('24hour', from, to)],
    yAxisOptions: [{ Unit: '°C', opposite: true, enabled: true, findMin: true }],
    buttonChart,
  };
}
/** From 10 to 34 degrees, one for each hour. */
const day = (): ChartPoint[] => Array.from({ length: 25 }, (_, index) => [start + index * hour, 10 + index]);
/**
 * Retries until the table exists and its text matches. A plain string needs to be found just
 * somewhere in the text. Cells follow each other without a space, hence patterns such as
 * 'Warmth:34.00 °C'.
 */
const reads = (text: string | RegExp) =>
  expect.poll(() => document.querySelector('table')?.textContent).toMatch(text);

// One that comes later moves the chart, and the place where it is read.
beforeAll(() => document.fonts.load('1rem "Figtree Variable"'));

let redraws: ReturnType<typeof vi.spyOn>;
// The store has to be there before a chart is drawn. English and an offset of zero make the
// expected texts hold on any machine: the last point of the day reads as Mar 11, 2025 00:00.
beforeEach(() => {
  registerStore('application', new Store(() => ({ language: 'en', utcOffset: 0 })) as never);
  redraws = vi.spyOn(ChartDrawing.prototype, 'draw');
});
afterEach(clearDrawing);

test('the latest value shows at once, and others under the finger', async () => {
  draw(<ReportChart options={chart(day())} />);
  await reads('Mar 11, 2025 00:00');
  await reads('Warmth:34.00 °C');
  const picture = page.getByRole('img', { name: 'Mar 11, 2025 00:00; Warmth: 34.00 °C' }).element();
  await drag(picture, -1);
  // The values are ten more than the hour, so the back reference ties the two together: 11:00 goes
  // with 21.00, 12:00 with 22.00, 13:00 with 23.00. A value from a neighbouring hour would not
  // match.
  await reads(/1([123]):00.*2\1\.00 °C/);
  // Reading another value moves the marks above the canvas, but must not draw the chart again.
  expect(redraws).toHaveBeenCalledTimes(1);
  const [line, knob] = ['.chart_crosshair', '.chart_knob'].map((name) =>
    document.querySelector(name)!.getBoundingClientRect(),
  );
  expect(knob!.left + knob!.width / 2).toBeCloseTo(line!.left, 0);
});

test('arrow keys go from point to point, also past the edge of what is zoomed in', async () => {
  draw(<ReportChart options={chart(day())} />);
  const strip = page.getByRole('slider');
  await reads('34.00 °C');
  (strip.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  await reads('32.00 °C');
  await userEvent.keyboard('{Home}{ArrowRight}');
  await reads('11.00 °C');
  // Two presses of plus at the left end halve the window twice, from 24 hours to 12 and then 6.
  // End therefore reads 06:00 with 16 degrees, and the arrow key after it has to reach 07:00,
  // which is out of sight.
  await userEvent.keyboard('{Home}++{End}');
  await reads('16.00 °C');
  await userEvent.keyboard('{ArrowRight}');
  await reads('17.00 °C');
});

// The step curve says 20 from midnight and 21 from noon. Its last point lies one millisecond after
// that of the other curve, so the two never share this exact time and their dots must still stand
// together.
test('beside another curve, steps are read as they were then', async () => {
  const options = chart(day());
  const target = getSeries(
    'Target',
    'area',
    'True',
    [
      [start, 20],
      [start + 12 * hour, 21],
      // It goes on to the present, which is a moment later by now.
      [start + 24 * hour + 1, 21],
    ],
    1,
    '°C',
    0,
  );
  draw(
    <ReportChart
      options={{ ...options, series: [...options.series, target], seriesNames: ['Warmth', 'Target'] }}
    />,
  );
  await reads('Target:21.00 °C');
  const [warmth, held] = placesOfDots();
  expect(held).toBeCloseTo(warmth!, 0);
  (page.getByRole('slider').element() as HTMLElement).focus();
  // Fourteen steps back from 24:00 lead to 10:00. That is before the change at noon, so the target
  // still reads 20, although its nearest point in time is the one with 21.
  await userEvent.keyboard('{ArrowLeft>14/}');
  await reads(/Warmth:20.00 °C.*Target:20.00 °C/);
  // Also where the step lies out of sight.
  await userEvent.keyboard('{+}{+}{+}');
  // Three more halvings leave three hours around the reading, so the point at midnight that set
  // the 20 is out of sight and must still count.
  await reads(/10:00Warmth:20.00 °C.*Target:20.00 °C/);
});

const drawnChart = () => Chart.getChart(document.querySelector('canvas')!)!;

/**
 * The left edges of the dots in document order. They can stand for the places of the dots as long
 * as these are equally wide.
 */
const placesOfDots = () =>
  [...document.querySelectorAll('.chart_dot')].map((dot) => dot.getBoundingClientRect().left);

// Noise is 40 at 00:00 and at 06:00, then climbs to 50 at 18:00. At 02:00 the value still holds,
// so its dot stands right at the reading. At 10:00 the line has left 40, so the dot has to stay
// behind, more than 20 pixels to the left of the other one.
test('beside another curve, a dot lies on the line for as long as its value holds', async () => {
  const noise = [0, 6, 18].map((hours): ChartPoint => [start + hours * hour, hours < 18 ? 40 : 50]);
  const series = [...chart(day()).series, getSeries('Noise', 'area', undefined, noise, 1, '°C', 0)];
  draw(<ReportChart options={{ ...chart([]), series, seriesNames: ['Warmth', 'Noise'] }} />);
  await reads('34.00 °C');
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard('{Home}{ArrowRight>2/}');
  await reads(/02:00.*Noise:40.00 °C/);
  const [warmth, held] = placesOfDots();
  expect(held).toBeCloseTo(warmth!, 0);
  await userEvent.keyboard('{ArrowRight>8/}');
  await reads(/10:00.*Noise:40.00 °C/);
  const [later, told] = placesOfDots();
  expect(told).toBeLessThan(later! - 20);
});

/** Into the middle of what is shown, by half each time. */
async function zoomIn(times: number): Promise<void> {
  // The knob tells that there is a reading to move. The drag takes it to the middle, and the focus
  // lets the keys reach the slider. The focus stays there, so tests can send more keys right after
  // this. Each plus halves the window: two of them turn 24 hours into 6.
  await expect.poll(() => document.querySelector('.chart_knob')).not.toBeNull();
  await drag(document.querySelector('.chart_strip')!, -1);
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard(`{+>${times}/}`);
}

test.each([
  ['right', 1, '{End}{ArrowRight}'],
  ['left', -1, '{Home}{ArrowLeft}'],
] as const)(
  'an arrow key goes on past the %s edge where points lie close together',
  async (edge, side, keys) => {
    const ends: ChartPoint[] = [0, 24].map((hours) => [start + hours * hour, 10]);
    const show = draw(<ReportChart options={chart(ends)} />);
    await zoomIn(1);
    // The last one in sight, and one that is just out of it.
    const close = () =>
      [-0.2, 0.8].map((pixels, index): ChartPoint => {
        const { chartArea, scales } = drawnChart();
        return [scales.x0!.getValueForPixel(chartArea[edge] + side * pixels)!, 11 + index];
      });
    // Sorting by time is needed for the left edge, where the point outside is the earlier one
    // although it is made second.
    const showClose = () => show(<ReportChart options={chart(sortBy([...ends, ...close()], [0]))} />);
    showClose();
    // The figures of another scale may have left the chart another width.
    showClose();
    await userEvent.keyboard(keys);
    // A reading of 11 would mean that the key got stuck on the last point in sight. Both the point
    // just outside and the end of the day, with 10 degrees, are further on.
    await reads(/1[02].00 °C/);
  },
);

// The keys of each record are hours of the day. Two halvings leave about 09:00 to 15:00, where no
// row has a value of its own: 17 has to come from the point at midnight. It holds up to the next
// point, but not after the last one that was told, at 05:00, nor from the unknown value at 10:00
// on.
test.each<[string, Record<number, number>, 'True' | undefined, RegExp]>([
  ['what was set', { 0: 17, 20: 6 }, 'True', /Mar 10, 2025 1\d:\d\dWarmth:17.00 °C/],
  ['what was measured', { 0: 17, 20: 18 }, undefined, /Mar 10, 2025 1\d:\d\dWarmth:17.00 °C/],
  ['what may have changed since', { 0: 17, 5: 17 }, 'True', /^undefined$/],
  ['what became unknown', { 0: 17, 10: NaN, 20: 17 }, undefined, /^undefined$/],
])('where no change is in sight, %s before keeps the scale, and is read while it holds', async (...row) => {
  const [, values, steps, told] = row;
  const points = Object.entries(values).map(([time, value]): ChartPoint => [start + +time * hour, value]);
  const series = [getSeries('Warmth', 'area', steps, points, 1, '°C', 0)];
  draw(<ReportChart options={{ ...chart([]), series }} />);
  await zoomIn(2);
  // Without a reading there is no table, and String turns its missing text into 'undefined', which
  // the last two rows expect.
  await expect.poll(() => String(document.querySelector('table')?.textContent)).toMatch(told);
  // Even where nothing is read, the scale has to stay near the 17 from before the window, so that
  // the line would still fit.
  expect(drawnChart().scales.y0!.max).toBeGreaterThan(17);
  expect(drawnChart().scales.y0!.max).toBeLessThan(20);
  await userEvent.keyboard('{-}{-}{Home}');
  await reads('Mar 10, 2025 00:00Warmth:17.00 °C');
});

// Two points a minute apart span less than a thousandth of the day, so a line alone could hardly
// be seen. The pixel that is checked lies two pixels beside the value. After midnight that is to
// the left of the start of the window, where a mark must not be cut off.
test.each([
  ['at noon', 12, 0, 2],
  ['right after midnight', 0, 2, 0],
])('a value that has only just been told is seen, %s', async (_, hours, left, above) => {
  const told = start + hours * hour;
  draw(<ReportChart options={chart([0, 1].map((minutes) => [told + minutes * 60_000, 20]))} />);
  await reads('20.00 °C');
  const { x0, y0 } = drawnChart().scales;
  const value = y0!.getValueForPixel(y0!.getPixelForValue(20) - above)!;
  const time = x0!.getValueForPixel(x0!.getPixelForValue(told) - left)!;
  expect(pixelsAt(value, time)[0]![3]).toBeGreaterThan(128);
});

test.each([
  [undefined, 0, 0.4],
  ['blueTheme', 0.6, 1],
])('below a curve of the set %s the area is %d to %d opaque', async (themeType, least, most) => {
  draw(<ReportChart options={{ ...chart(day()), themeType }} />);
  await reads('34.00 °C');
  // At 20:00 the curve is at 30 degrees, so a pixel at 28 lies in the area just below it and not
  // on the line.
  const opacity = pixelsAt(28, start + 20 * hour)[0]![3]! / 255;
  expect(opacity).toBeGreaterThan(least);
  expect(opacity).toBeLessThanOrEqual(most);
});

// The expected ends fit a span of at least ten steps of the last digit. With one decimal, 21 and
// 21.1 get one degree around their middle of 21.05, thus 20.55 to 21.55. Without decimals, 3 and 4
// get ten: around 3.5 that would start at -1.5, but as no value is below zero it becomes 0 to 10.
test.each<[string, number, number[], number[]]>([
  ['changes by its last digit', 1, [21, 21.1], [20.55, 21.55]],
  ['does so around zero', 1, [-0.1, 0.1], [-0.5, 0.5]],
  ['never gets below zero', 0, [3, 4], [0, 10]],
  ['keeps its value', 0, [3, 3], [0, 10]],
  ['changes by much', 1, [20, 22], [19.6, 22.144]],
])('the axis of a curve that %s tells no more than the sensor can', async (_, digits, values, expected) => {
  const options = chart(values.map((value, index) => [start + index * 9 * hour, value]));
  const [axis] = options.yAxisOptions;
  draw(<ReportChart options={{ ...options, yAxisOptions: [{ ...axis, numberOfDecimals: digits }] }} />);
  await reads('°C');
  const { min, max, ticks } = drawnChart().scales.y0!;
  expect([min, max]).toEqual(expected.map((end) => expect.closeTo(end)));
  expect(ticks.length).toBeGreaterThan(2);
  // A tick must equal its own value rounded to the digits of the sensor, or its label would name a
  // finer value than can be measured.
  for (const { value } of ticks) expect(value).toBeCloseTo(Number(value.toFixed(digits)));
});

// The same slope is drawn from 25 points and from 721. The two pictures are compared number by
// number, four numbers for each pixel, which needs a canvas of the same size both times.
test('a slope is as smooth however often its sensor has told', async () => {
  const show = draw(null);
  const pictures: Uint8ClampedArray[] = [];
  for (const perHour of [1, 30]) {
    const points = Array.from({ length: 24 * perHour + 1 }, (_, index): ChartPoint => {
      const hours = index / perHour;
      return [start + hours * hour, 10 + hours];
    });
    // Another key mounts a new chart, so the second picture owes nothing to the first one.
    show(<ReportChart key={perHour} options={chart(points)} />);
    await reads('34.00 °C');
    const { canvas, ctx } = drawnChart();
    pictures.push(ctx.getImageData(0, 0, canvas.width, canvas.height).data);
  }
  const [seldom, often] = pictures;
  const changes = seldom!.filter((value, index) => Math.abs(value - often![index]!) > 40);
  // Teeth make hundreds.
  expect(changes.length).toBeLessThan(150);
});

test('only other points or another window are drawn anew', async () => {
  const show = draw(<ReportChart options={chart(day())} />);
  await expect.poll(() => redraws.mock.calls.length).toBe(1);
  // These points are a new array with the same numbers. They must be compared by content, or each
  // render of the page would draw the chart again.
  show(<ReportChart options={chart(day())} />);
  expect(redraws).toHaveBeenCalledTimes(1);
  show(<ReportChart options={chart([])} />);
  expect(redraws).toHaveBeenCalledTimes(2);
  await expect.element(page.getByText('No data')).toBeVisible();
  // Without this the axis would go on naming the day before.
  show(<ReportChart options={chart([], 1)} />);
  expect(redraws).toHaveBeenCalledTimes(3);
});

test('new values are read at once, also after a rest, unless the user reads another one', async () => {
  const show = draw(null);
  // Hides the imported page within this test. It renders the first hours of the day, so the latest
  // value is 9 more than their count: 5 hours end at 14 degrees. While away, the resting page
  // shows something else in place of the chart.
  const page = (hours: number, isAway = false) =>
    show(
      <RestingPage path="/report" instead={isAway && <p>Away</p>}>
        <ReportChart options={chart(day().slice(0, hours))} />
      </RestingPage>,
    );
  page(5);
  await reads('14.00 °C');
  page(6);
  await reads('15.00 °C');
  // The values from 7 to 10 hours arrive only on the way back from the rest, and the reading has
  // to catch up with all of them.
  page(6, true);
  page(10);
  await reads('19.00 °C');

  (document.querySelector('[role=slider]') as HTMLElement).focus();
  await userEvent.keyboard('{ArrowLeft}');
  await reads('18.00 °C');
  page(12);
  await reads('18.00 °C');
  page(12, true);
  page(14);
  await reads('18.00 °C');
  // Back at the latest one, the chart goes on with it.
  await userEvent.keyboard('{ArrowRight>5/}');
  await reads('23.00 °C');
  page(16);
  await reads('25.00 °C');
});

test('a finger that scrolls the page leaves the reading as it was', async () => {
  const show = draw(<ReportChart options={chart(day().slice(0, 16))} />);
  await reads('25.00 °C');
  // A drag straight up, as for scrolling. It starts on the canvas, so it might be taken for a
  // reading.
  const scroll = () => drag(document.querySelector('canvas')!, 0, -60);
  await scroll();
  await reads('25.00 °C');
  // It still follows the latest value.
  show(<ReportChart options={chart(day().slice(0, 17))} />);
  await reads('26.00 °C');
  await drag(document.querySelector('canvas')!, -60);
  await reads('18.00 °C');
  await scroll();
  await reads('18.00 °C');
  show(<ReportChart key="small" options={chart(day(), 0, false)} />);
  await expect.poll(drawnChart).toBeDefined();
  await scroll();
  // In a chart without a strip, a table here would mean that the scroll had been taken for a
  // finger that asks for values.
  expect(document.querySelector('table')).toBeNull();
});

/** At a part of the chart's width, and perhaps at a time that no busy machine delays. */
function touch(type: string, pointerId: number, part: number, timeStamp?: number): void {
  // Part 0 is the left edge of the plotted area and 1 the right one; 1.3 lies beyond it. The event
  // has to bubble to reach handlers that are bound further up than the canvas.
  const { canvas, chartArea } = drawnChart();
  const clientX = canvas.getBoundingClientRect().left + chartArea.left + part * chartArea.width;
  const event = new PointerEvent(type, { pointerId, clientX, bubbles: true });
  // The time of an event has no setter, so a property of its own covers the inherited one. Left
  // out, the real time stays.
  if (timeStamp) Object.defineProperty(event, 'timeStamp', { value: timeStamp });
  canvas.dispatchEvent(event);
}

test('two quick taps on a spot come closer there, and two more show all again', async () => {
  draw(<ReportChart options={chart(day())} />);
  await reads('34.00 °C');
  let now = 0;
  // Events follow each other by 90 ms, so the second tap of a call comes 270 ms after the first.
  // Another 300 ms pass before each call, which makes 570 ms from click to click: too long for
  // taps of two calls to count as a pair. The result is the window in hours since the start.
  const tapAt = (parts: number[], types = ['pointerdown', 'pointerup', 'click']) => {
    now += 300;
    for (const part of parts) for (const type of types) touch(type, 1, part, (now += 90));
    const { min, max } = drawnChart().scales.x0!;
    return [min, max].map((time) => (time - start) / hour);
  };
  const all = [0, 24];
  expect(tapAt([0.2, 0.5])).toEqual(all);
  expect(tapAt([0.5])).toEqual(all);
  // A screen reader needs no finger.
  expect(tapAt([0.5, 0.5], ['click'])).toEqual(all);
  // A quarter of the day, with the tapped noon in its middle: 12 hours less 3 and plus 3.
  const noon = [9, 15].map((hours) => expect.closeTo(hours));
  // The third one only reads.
  expect(tapAt([0.5, 0.5, 0.5])).toEqual(noon);
  await reads('12:00Warmth:22.00 °C');
  expect(tapAt([1])).toEqual(noon);
  expect(tapAt([1, 1])).toEqual(all);
  await reads('15:00Warmth:25.00 °C');
});

// The fingers start at 14.9 and 9.6 hours and move further apart than the chart is wide. With
// these times kept under them, about 9.4 to 13.6 hours stay in sight, so the latest value at 15:00
// is no longer seen and the next one, at 16:00, must not pull the reading along.
test('new values leave the reading alone where two fingers have zoomed in beside them', async () => {
  const show = draw(<ReportChart options={chart(day().slice(0, 16))} />);
  await reads('25.00 °C');
  touch('pointerdown', 1, 0.62);
  touch('pointerdown', 2, 0.4);
  touch('pointermove', 2, 0.05);
  touch('pointermove', 1, 1.3);
  await reads('22.00 °C');
  show(<ReportChart options={chart(day().slice(0, 17))} />);
  // One drawing for the mount and one for the added point. Zooming with the fingers takes none.
  expect(redraws).toHaveBeenCalledTimes(2);
  await reads('22.00 °C');
});

// The empty series comes first, so a look at just that one would announce that there is no data.
test('data in any series is data', async () => {
  const options = chart(day());
  const [full] = options.series;
  const series = [{ ...full!, name: 'Night', data: [] }, full!];
  draw(<ReportChart options={{ ...options, series, seriesNames: ['Night', 'Warmth'] }} />);
  await reads('Warmth:34.00 °C');
  expect(page.getByText('No data').elements()).toHaveLength(0);
});

test('two fingers that have zoomed in keep what they read, also if one of them goes on to scroll', async () => {
  draw(<ReportChart options={chart(day())} />);
  await reads('34.00 °C');
  touch('pointerdown', 1, 0.5);
  touch('pointerdown', 2, 0.25);
  touch('pointermove', 2, 0);
  await reads('22.00 °C');
  touch('pointerup', 2, 0);
  // The browser cancels a pointer when it takes it over for scrolling. After a mere scroll the
  // earlier reading stays, but here the fingers have already zoomed in, so what they read has to
  // remain.
  touch('pointercancel', 1, 0.5);
  // The table already shows 22, so the check after this would pass before a late change came.
  // Waiting for a frame gives such a change time to show.
  await new Promise(requestAnimationFrame);
  await reads('22.00 °C');
});

test('without a strip no values lie over the chart until a finger asks for them, also after a turn', async () => {
  const reading = vi.spyOn(ChartReading.prototype, 'pointsAt');
  draw(
    <div id="turned" style={{ width: 300 }}>
      <ReportChart options={chart(day(), 0, false)} />
    </div>,
  );
  const canvas = () => document.querySelector('canvas')!;
  await expect.poll(() => canvas().style.width).toBe('300px');
  document.getElementById('turned')!.style.width = '250px';
  await expect.poll(() => canvas().style.width).toBe('250px');
  // Neither the first drawing nor the new width may look up points, since there is no place yet to
  // show them. The drag below proves that a finger still can.
  expect(reading).not.toHaveBeenCalled();
  await drag(canvas(), -1);
  await reads('Warmth:');
});

test('each of four rows has its own colour', async () => {
  const options = chart(day());
  const seriesNames = ['Low', 'High', 'Weekend', 'Power'];
  const series = seriesNames.map((name) => ({ ...options.series[0]!, name }));
  draw(<ReportChart options={{ ...options, series, seriesNames }} />);
  await reads('Power:');
  const colours = [...document.querySelectorAll('td span')].map((cell) => getComputedStyle(cell).color);
  expect(new Set(colours).size).toBe(4);
});

/** Sums of days, from the first of March on; a meter that feeds in counts below zero. */
const columns = (name: string, sums: number[], xAxis = 0, stacking?: 'normal') => ({
  ...getSeries(
    name,
    'column',
    undefined,
    sums.map((sum, index): ChartPoint => [start + index * 24 * hour, sum]),
    24 * hour,
    'kWh',
    xAxis,
  ),
  stacking,
});
/**
 * The window covers 31 days from March 10, so its last whole day is April 9. The names are taken
 * from the series, whose order the rows of the table follow.
 */
const month = (series: ChartSeries[]): ReportChartOptions => ({
  ...chart([]),
  series,
  seriesNames: series.map(({ name }) => name),
  filter: 'month',
  xAxisOptions: [getTimeAxis('month', start, start + 31 * 24 * hour)],
});

test('hours stand over their moment, the names of days over the middle of these', async () => {
  const firstTick = () => Chart.getChart(document.querySelector('canvas')!)?.scales.x0!.ticks[0]!.value;
  const show = draw(<ReportChart options={chart(day())} />);
  await expect.poll(firstTick).toBe(start);
  show(<ReportChart options={month([columns('Use', [1])])} />);
  // A day is named below its middle, so its tick stands at noon, while the tick of an hour stands
  // at the hour itself.
  expect(firstTick()).toBe(start + 12 * hour);
  // A curve of sums, too, has each below the name of its day.
  show(<ReportChart options={month([{ ...columns('Use', [1, 2]), type: 'area' }])} />);
  const drawn = Chart.getChart(document.querySelector('canvas')!)!;
  expect(drawn.getDatasetMeta(0).data[0]!.x).toBeCloseTo(
    drawn.scales.x0!.getPixelForValue(start + 12 * hour),
  );
});

// Each column holds its position counted from one, so equal numbers mean the same day. Night ends
// after 28 of them. One step further its cell has to stay empty, rather than repeat the 28 of the
// day before.
test('a column tells nothing of the day beside it', async () => {
  const march = Array.from({ length: 31 }, (_, index) => index + 1);
  draw(<ReportChart options={month([columns('Night', march.slice(0, 28)), columns('Day', march)])} />);
  await reads(/Night:28.00 kWhDay:28.00 kWh/);
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}');
  await reads(/Night:Day:29.00 kWh/);
});

test('columns upon each other are drawn to their end, also below zero', async () => {
  const sums = [1, -8, -6].map((sum, tariff) => columns(`Tariff ${tariff}`, [sum], 0, 'normal'));
  draw(<ReportChart options={month(sums)} />);
  await reads('Tariff 2');
  // The two negative sums pile up to -14, which neither of them reaches alone. An axis fitted to
  // single values would end near -8 and cut the pile.
  expect(Chart.getChart(document.querySelector('canvas')!)!.scales.y0!.min).toBeLessThanOrEqual(-14);
});

/** The pixels from one time to another at the height of a value, each with its red, green, blue and opacity. */
function pixelsAt(value: number, from: number, to = from): number[][] {
  const canvas = document.querySelector('canvas')!;
  const { scales, currentDevicePixelRatio: density } = Chart.getChart(canvas)!;
  // The scales count in CSS pixels, but the image data in those of the device, so the places are
  // multiplied by the density. The end is left out, and the width is at least 1, as reading an
  // area without width throws an error.
  const [left, right] = [from, to].map((time) => Math.round(scales.x0!.getPixelForValue(time) * density));
  const y = Math.round(scales.y0!.getPixelForValue(value) * density);
  const { data } = canvas.getContext('2d')!.getImageData(left!, y, Math.max(1, right! - left!), 1);
  return chunk([...data], 4);
}

/**
 * The red, green and blue of each value in the table, in the order of its rows. Tests add 255 for
 * the opacity to compare them with a canvas pixel.
 */
const coloursOfValues = () =>
  [...document.querySelectorAll('td span')].map((cell) =>
    getComputedStyle(cell).color.match(/\d+/g)!.map(Number),
  );

test('the lower one of two columns stands in front, whichever series it belongs to', async () => {
  draw(<ReportChart options={month([columns('Night', [2, 8]), columns('Day', [8, 2])])} />);
  await reads(/Night:8.00 kWhDay:2.00 kWh/);
  const [night, day] = coloursOfValues();
  const [first, second] = [12, 36].map((hours) => start + hours * hour);
  // At 1.95 both columns cover the spot, one ending at 2 and the other at 8. The colour of the
  // lower one there proves that it is in front, on the first day Night and on the second Day.
  expect(pixelsAt(1.95, first!)).toEqual([[...night!, 255]]);
  expect(pixelsAt(1.95, second!)).toEqual([[...day!, 255]]);
});

test('of two sums one is solid, the other pale behind it, and the line at its end is seen in front', async () => {
  draw(<ReportChart options={month([columns('Now', [8, 2]), columns('Before', [4, 8, 0])])} />);
  await reads(/Now:.*Before:/);
  const [now, before] = coloursOfValues();
  const [first, second, third] = [12, 36, 60].map((hours) => start + hours * hour);
  expect(pixelsAt(7.95, first!)).toEqual([[...now!, 255]]);
  // The solid column reaches up to 8 here, so the end of the other one at 4 is seen only if its
  // line is drawn after it.
  expect(pixelsAt(3.95, first!)).toEqual([[...before!, 255]]);
  expect(pixelsAt(7.95, second!)).toEqual([[...before!, 255]]);
  // Above the 2 of the solid column and below the 8 of the pale one, there is just the pale
  // filling.
  expect(pixelsAt(5, second!)[0]![3]).toBeLessThan(80);
  // A sum of zero has no height, yet its line has to show that there is a value.
  expect(pixelsAt(0.05, third!)).toEqual([[...before!, 255]]);
});

/**
 * More than half opaque, which tells a line from the pale filling below it.
 */
const isLine = ([, , , opacity]: number[]) => opacity! > 128;

// At the height of 5, the rise from 2 to 8 crosses the first two quarters as an upright line. The
// third is NaN: the line may neither fall into this gap nor climb out of it. From the fourth
// quarter on it must run through at 8 without a hole.
test('where columns are narrow, one line leads from end to end, up to a missing value', async () => {
  // Thirds of a pixel have rounding errors.
  const density = vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(3);
  onTestFinished(() => density.mockRestore());
  const quarter = hour / 4;
  const sums = [2, 8, NaN, ...Array<number>(60).fill(8)].map((sum, index): ChartPoint => [
    start + index * quarter,
    sum,
  ]);
  const series = ['Now', 'Before'].map((name) =>
    getSeries(name, 'column', undefined, name === 'Now' ? [] : sums, quarter, 'kWh', 0),
  );
  draw(<ReportChart options={{ ...chart([]), series, seriesNames: ['Now', 'Before'] }} />);
  await reads('8.00 kWh');
  expect(pixelsAt(5, start, start + 2 * quarter).some(isLine)).toBe(true);
  expect(pixelsAt(5, start + 2 * quarter, start + 4 * quarter).some(isLine)).toBe(false);
  expect(pixelsAt(7.95, start + 4 * quarter, start + 60 * quarter).every(isLine)).toBe(true);
});

// At 200 pixels for 31 days, columns are less than 7 pixels wide. Still no upright line may join
// the 2 of the first day to the 8 of the second, unlike with quarters of an hour.
test('each day has a line of its own, however narrow', async () => {
  draw(
    <div style={{ width: 200 }}>
      <ReportChart options={month([columns('Now', []), columns('Before', [2, 8])])} />
    </div>,
  );
  await reads('8.00 kWh');
  expect(pixelsAt(7.95, start + 36 * hour).every(isLine)).toBe(true);
  expect(pixelsAt(5, start, start + 48 * hour).some(isLine)).toBe(false);
});

test('events are solid, whichever series they belong to', async () => {
  const series = [6, 18].map((hours) =>
    getSeries(`At ${hours}`, 'event', undefined, [[start + hours * hour, 1]], 1, '', 0),
  );
  draw(<ReportChart options={{ ...chart([]), series, seriesNames: ['At 6', 'At 18'] }} />);
  await reads('At 18');
  const opacities = [6, 18].map((hours) => pixelsAt(0.5, start + hours * hour)[0]![3]);
  expect(opacities[0]).toBeGreaterThan(128);
  // Of two series of columns the second is pale, but of events it has to look just like the first.
  expect(opacities[1]).toBe(opacities[0]);
});

test('only the first of several curves is filled, below the lines of all', async () => {
  const flat = (name: string, value: number) => ({
    ...chart(day().map(([time]) => [time, value])).series[0]!,
    name,
  });
  const series = [flat('Warmth', 20), flat('Target', 10), flat('Outside', 30)];
  const seriesNames = series.map(({ name }) => name);
  draw(<ReportChart options={{ ...chart([]), series, seriesNames }} />);
  await reads('Outside:30.00 °C');
  const noon = start + 12 * hour;
  // A stretch of two hours, and one matching pixel in it is enough, since the second line is
  // dashed and a single spot could be a gap.
  expect(pixelsAt(10, noon, noon + 2 * hour)).toContainEqual([...coloursOfValues()[1]!, 255]);
  expect(pixelsAt(13, noon)[0]![3]).toBeGreaterThan(0);
  // Between the curves at 20 and 30 there is nothing. Any colour here would be a filling of the
  // uppermost curve.
  expect(pixelsAt(23, noon)[0]![3]).toBe(0);
});

test('every other line is dashed, and so is its mark, but no area and no column', async () => {
  const names = ['Warmth', 'Target', 'Damp', 'Noise'];
  const series = names.map((name, index) => ({
    ...chart(day().map(([time]) => [time, 20 - index])).series[0]!,
    name,
  }));
  const dashedMarks = () =>
    [...document.querySelectorAll('.report_table tr:has(.dashed)')].map((row) => row.textContent);
  const show = draw(<ReportChart options={{ ...chart([]), series, seriesNames: names }} />);
  await reads('Noise:17.00 °C');
  const [from, to] = [start + 2 * hour, start + 10 * hour];
  // The least opaque pixel along eight hours of a line tells of a gap. The limit of 200 still lets
  // the pale area of the first curve shine through the gaps of the others.
  const hasGaps = series.map((_, index) => {
    const opacities = pixelsAt(20 - index, from, to).map(([, , , opacity]) => opacity!);
    return Math.min(...opacities) < 200;
  });
  expect(hasGaps).toEqual([false, true, false, true]);
  expect(dashedMarks()).toEqual(['Target:19.00 °C', 'Noise:17.00 °C']);
  show(<ReportChart options={month([columns('Now', [8]), columns('Before', [4])])} />);
  await reads('Before:4.00 kWh');
  expect(dashedMarks()).toEqual([]);
});

/** Four degrees warmer from noon on, each day of a month. */
const curve = (name: string, low: number, steps?: 'True') => {
  // Twelve hours at the low value and twelve at four more make a mean of two more: 18 gives 20 for
  // the day, in a band from 18 to 22. One point is added for the end of the last day.
  const points = Array.from({ length: 31 * 24 + 1 }, (_, index): ChartPoint => [
    start + index * hour,
    index % 24 < 12 ? low : low + 4,
  ]);
  return getSeries(name, 'area', steps, points, 1, '°C', 0);
};

test('a month is a line through its days, with a band behind the first one, until one comes closer', async () => {
  draw(<ReportChart options={month([curve('Inside', 18), curve('Outside', 8)])} />);
  await reads(/Inside:20.00 °COutside:10.00 °C/);
  // This is 18:00 on March 25, when the values themselves are at their higher level. The month
  // shows the mean of 20 there, and the closer view the 22 of that hour.
  const evening = start + 15.75 * 24 * hour;
  const [inside, outside] = coloursOfValues();
  expect(pixelsAt(20, evening)).toEqual([[...inside!, 255]]);
  expect(pixelsAt(10, evening, evening + 48 * hour)).toContainEqual([...outside!, 255]);
  // The first spot lies in the band of 18 to 22 and the second just below it. The third lies
  // between 8 and 12, where the other curve would have a band if it got one.
  const [within, below, beside] = [21.5, 17, 11.5].map((value) => pixelsAt(value, evening)[0]![3]!);
  expect(within).toBeGreaterThan(40);
  expect(within).toBeLessThan(90);
  expect([below, beside]).toEqual([0, 0]);
  const { min, max } = drawnChart().scales.y0!;
  await zoomIn(2);
  expect(pixelsAt(22, evening)).toEqual([[...inside!, 255]]);
  // The scale stays as it was, so the curve doesn't jump up or down while days give way to hours.
  expect(drawnChart().scales.y0).toMatchObject({ min, max });
});

test.each([
  ['what was measured', undefined],
  ['what was set', 'True'],
] as const)('in a month, %s is read by its days: what their line and band show', async (_, steps) => {
  draw(<ReportChart options={month([curve('Warmth', 18, steps)])} />);
  await reads('Apr 9, 2025Warmth:20.00 °C 18.00 – 22.00 °C');
  const strip = page.getByRole('slider').element() as HTMLElement;
  strip.focus();
  await userEvent.keyboard('{ArrowLeft}');
  await reads('Apr 8, 2025Warmth:20.00 °C 18.00 – 22.00 °C');
  expect(strip.ariaValueText).toBe('Apr 8, 2025; Warmth: 20.00 °C 18.00 – 22.00 °C');
  const dot = document.querySelector('.chart_dot')!.getBoundingClientRect();
  const { canvas, scales } = drawnChart();
  // The dot belongs on the line of the days at 20, and not at 18 or 22, where the values
  // themselves lie.
  const line = canvas.getBoundingClientRect().top + scales.y0!.getPixelForValue(20);
  expect(dot.top + dot.height / 2).toBeCloseTo(line, 0);
  // Three halvings leave less than four days, and the reading turns from a day with its range into
  // a single hour with one value.
  await userEvent.keyboard('{+}{+}{+}');
  await reads(/Apr 8, 2025 \d\d:00Warmth:(18|22).00 °C$/);
});

test('where the edge cuts a day before its middle is seen, the next one is read', async () => {
  draw(<ReportChart options={month([curve('Warmth', 18)])} />);
  await reads('Apr 9, 2025');
  // The fingers spread 0.02 to 0.29 of the 31 days over the whole width, which leaves about day
  // 0.6 to day 9. The noon of March 10, at day 0.5, is then just out of sight, so the finger at
  // the left edge reads March 11.
  touch('pointerdown', 1, 0.02);
  touch('pointerdown', 2, 0.29);
  touch('pointermove', 2, 1);
  touch('pointermove', 1, 0);
  touch('pointerup', 2, 1);
  touch('pointermove', 1, 0);
  await reads('Mar 11, 2025Warmth:20.00 °C');
});

test('beside days, a seldom change is read with its day, and by itself where no day is known', async () => {
  const at = (days: number) => start + days * 24 * hour;
  const warmth = curve('Warmth', 18);
  const known = warmth.data.filter(([time]) => time <= at(3) || time >= at(6));
  // The NaN at the start of the fourth day ends the values there. Without it the last one before
  // the gap could seem to hold until the seventh day.
  const withGap = known.map(([time, value]): ChartPoint => [time, time === at(3) ? NaN : value]);
  const changes = [0, 1.75, 4.25, 31].map((days, index): ChartPoint => [at(days), 10 + index]);
  const target = getSeries('Target', 'area', 'True', changes, 1, '°C', 0);
  draw(<ReportChart options={month([target, { ...warmth, data: withGap }])} />);
  await reads('Apr 9, 2025Target:12.00 °CWarmth:20.00 °C');
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard('{Home}');
  await reads('Mar 10, 2025Target:10.00 °CWarmth:20.00 °C');
  // The target changes on March 11 at 18:00, after the middle of that day, so the day still reads
  // 10 and the next one 11. The change on March 14 at 06:00 falls into the gap and is read with
  // its own time. March 13 and 15 have neither a mean nor a change and are passed over.
  for (const told of [
    'Mar 11, 2025Target:10.00 °CWarmth:20.00 °C',
    'Mar 12, 2025Target:11.00 °CWarmth:20.00 °C',
    'Mar 14, 2025 06:00Target:12.00 °CWarmth:',
    'Mar 16, 2025Target:12.00 °CWarmth:20.00 °C',
  ]) {
    await userEvent.keyboard('{ArrowRight}');
    await reads(told);
  }
});

test('columns upon each other hide no end of one that is lower than they are together', async () => {
  const tariffs = ['Night', 'Day'].map((name) => columns(name, [4], 0, 'normal'));
  draw(<ReportChart options={month([...tariffs, columns('Sun', [6])])} />);
  await reads('Sun:6.00 kWh');
  const middle = start + 12 * hour;
  // The pile reaches 8 and would cover the 6 beside it, but the line at the end of the lower one
  // has to lie in front.
  expect(pixelsAt(5.95, middle)).toEqual([[...coloursOfValues()[2]!, 255]]);
});

test('days take turns in how pale their columns are, also beside one without data', async () => {
  const series = columns('Use', [4, 4, 4, 4]);
  // Without the third day, the fourth one is third in the list. Were the shade chosen by place in
  // the list, it would match the first day; chosen by date, it matches the second.
  draw(<ReportChart options={month([{ ...series, data: series.data.toSpliced(2, 1) }])} />);
  await reads('Use:4.00 kWh');
  const [first, second, fourth] = [0, 1, 3].map(
    (days) => pixelsAt(0.2, start + (days + 0.5) * 24 * hour)[0]![3]!,
  );
  expect(first! - second!).toBeGreaterThan(25);
  expect(fourth).toBe(second);
});

// The 14th day holds 4 and 4 upon each other, the others 1 and 1. Three halvings around the middle
// leave about day 13.6 to 17.4, so just the right part of March 23 is seen. The axis must still
// reach 8 for it, and Home must find it.
test('a column that the left edge cuts is whole in height, and can be read', async () => {
  const sums = Array.from({ length: 31 }, (_, index) => (index === 13 ? 4 : 1));
  draw(<ReportChart options={month(['Night', 'Day'].map((name) => columns(name, sums, 0, 'normal')))} />);
  await zoomIn(3);
  expect(drawnChart().scales.y0!.max).toBeGreaterThan(8);
  await userEvent.keyboard('{Home}');
  await reads(/Mar 23, 2025Night:4.00 kWhDay:4.00 kWh/);
});

test('also in a curve, a sum is read in all of its day', async () => {
  const sums = Array.from({ length: 31 }, (_, index) => index + 1);
  draw(<ReportChart options={month([{ ...columns('Use', sums), type: 'area' }])} />);
  // With the further plus, seven halvings leave about 5.8 hours of the 31 days. Home reads at the
  // left end of these, where the sum of the whole day, 16 on March 25, still has to be found.
  await zoomIn(6);
  await userEvent.keyboard('{+}{Home}');
  await reads('Mar 25, 2025Use:16.00 kWh');
});

test('beside moments, a sum is read with their time', async () => {
  const use = { ...columns('Use', [5]), type: 'area' };
  const series = [use, ...chart(day()).series];
  draw(<ReportChart options={{ ...chart([]), series, seriesNames: ['Use', 'Warmth'] }} />);
  // The sum is read at the midnight its day starts with, where the other curve has its 10 degrees,
  // and not at noon or with a mere date.
  await reads('Mar 10, 2025 00:00Use:5.00 kWhWarmth:10.00 °C');
});

test.each([20.8, 21.6, 22.4, 24, 29])(
  'from 19.3 to %d degrees, a low chart names two values or more',
  async (highest) => {
    const options = chart([
      [start, 19.3],
      [start + hour, highest],
    ]);
    draw(<ReportChart options={{ ...options, chart: { height: 150 } }} />);
    await reads(/°C/);
    expect(drawnChart().scales.y0!.ticks.length).toBeGreaterThan(1);
  },
);

test('each arrow key leads to another column, also where the scale takes more of the width', async () => {
  // The high columns end two days left of the middle. On the way there the scale changes from 1 to
  // 10,000, its labels grow wider and the plotted area narrower, which must not make a key stay on
  // its column.
  const sums = Array.from({ length: 31 }, (_, index) => (index < 14 ? 10_000 : 1));
  draw(<ReportChart options={month([columns('Use', sums)])} />);
  await zoomIn(4);
  const seen = new Set<string | null>();
  for (let count = 1; count <= 6; count++) {
    await userEvent.keyboard('{ArrowLeft}');
    // Adding the same text again leaves the set as it is, so polling does no harm. A key that
    // stays on its column never reaches the count, and one that shows two new texts goes past it.
    await expect.poll(() => seen.add(document.querySelector('table')!.textContent).size).toBe(count);
  }
});

// A name has to stay even when the middle of its period is out of sight. Six halvings of a year
// leave less than six days around the start of July, yet both Jun and Jul are named. Six of a week
// leave under three hours around Thursday noon, with one name.
test.each([
  ['decade', '2025-01-01', 5, ['2029', '2030'], '2025'],
  ['year', '2025-01-01', 3, ['Jun', 'Jul'], 'January 2025'],
  ['year', '2025-01-01', 6, ['Jun', 'Jul'], 'January 2025'],
  ['month', '2025-03-01', 3, ['14', '15', '16', '17', '18'], 'Mar 1, 2025'],
  ['week', '2025-03-10', 6, ['Thu'], 'Mar 10, 2025'],
])('the sums of the %s from %s on keep their names, zoomed in %d times', async (...row) => {
  const [period, first, times, names, heading] = row;
  const begin = Date.parse(first);
  const series = [
    { ...columns('Use', []), data: [[begin, 5] as ChartPoint], pointRange: getPointRange(period) },
  ];
  const xAxisOptions = [getTimeAxis(period, begin, getEndDate(period, begin))];
  draw(<ReportChart options={{ ...month(series), filter: period, xAxisOptions }} />);
  await reads(`${heading}Use:5.00 kWh`);
  await expect.element(page.getByRole('img', { name: `${heading}; Use: 5.00 kWh` })).toBeVisible();
  await zoomIn(times);
  expect(drawnChart().scales.x0!.ticks.map(({ label }) => label)).toEqual(names);
});

test('the columns of months touch, however many days these have', async () => {
  // The 13th entry is the start of the next year, since a month index of 12 runs over into
  // January. It serves as the end of the axis and gets no column.
  const months = Array.from({ length: 13 }, (_, index) => Date.UTC(2025, index));
  const points = months.slice(0, 12).map((time): ChartPoint => [time, 5]);
  const series = [getSeries('Use', 'column', undefined, points, getPointRange('year'), 'kWh', 0)];
  const xAxisOptions = [getTimeAxis('year', months[0]!, months[12]!)];
  draw(
    <ReportChart options={{ ...month([]), series, seriesNames: ['Use'], filter: 'year', xAxisOptions }} />,
  );
  await reads('Use:5.00 kWh');
  // A row of pixels through the whole year, at a quarter of the height of the columns. One range
  // stands for months of 28 to 31 days, and a gap between two columns would show as a pixel that
  // is nearly clear.
  const opacities = pixelsAt(1.25, months[0]!, months[12]).map(([, , , opacity]) => opacity!);
  expect(Math.min(...opacities)).toBeGreaterThan(128);
});
