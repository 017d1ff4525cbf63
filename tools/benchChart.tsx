// Runs in the browser of the benchmark: the app's chart beside the bare chart library.
import { Chart, Filler, LinearScale, LineController, LineElement, PointElement } from 'chart.js';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import type { ChartPoint } from '../src/records/reportRecords.ts';
import { ReportChart } from '../src/reports/chart/reportChart.tsx';
import { getEndDate, getStartDate } from '../src/reports/reportPeriods.ts';
import { getSeries } from '../src/reports/reportSeries.ts';
import { getTimeAxis } from '../src/reports/timeAxis.ts';

const count = 10_000;
/** Of a longer one only the days are drawn. */
const period = 'week';
/**
 * Counted by both charts, so neither gets the points of an earlier drawing, its own or the
 * other's.
 */
let draws = 0;

/** Other points each time, or nothing would be drawn. */
function newPoints(): ChartPoint[] {
  draws++;
  const [start, end] = [getStartDate(period), getEndDate(period)];
  // The times run evenly from the start to just short of the end; the values stay between 14 and
  // 26.
  return Array.from({ length: count }, (_, index) => [
    start + ((end - start) * index) / count,
    20 + 5 * Math.sin(index / 300) + Math.sin(index * draws),
  ]);
}

/**
 * Called once per chart, with the same size for both.
 */
function addHolder(): HTMLElement {
  const holder = document.body.appendChild(document.createElement('div'));
  holder.style.cssText = 'position: relative; width: 360px; height: 300px';
  return holder;
}

let root: Root | undefined;

export function drawReport(): void {
  const series = [getSeries('Warmth', 'area', undefined, newPoints(), 1, '°C', 0)];
  const options = {
    series,
    seriesNames: ['Warmth'],
    filter: period,
    xAxisOptions: [getTimeAxis(period, getStartDate(period), getEndDate(period))],
    yAxisOptions: [{ Unit: '°C', opposite: true, enabled: true, findMin: true }],
    buttonChart: true,
  };
  root ??= createRoot(addHolder());
  // React could otherwise put the drawing off until after the function has returned, and it might
  // fall outside what is measured.
  flushSync(() => root!.render(<ReportChart options={options} />));
}

// Chart.js draws only with registered parts, so this has to run before the first `new Chart`;
// `fill` needs `Filler`.
Chart.register(Filler, LinearScale, LineController, LineElement, PointElement);
let bare: Chart<'line', ChartPoint[]> | undefined;

export function drawBare(): void {
  const points = newPoints();
  bare ??= new Chart(addHolder().appendChild(document.createElement('canvas')), {
    type: 'line',
    data: { datasets: [{ data: [], fill: true, pointRadius: 0, borderWidth: 1.5 }] },
    options: {
      animation: false,
      maintainAspectRatio: false,
      normalized: true,
      scales: { x: { type: 'linear' } },
    },
  });
  // Later calls exchange the points in the same chart. `normalized` above promises Chart.js sorted
  // and unique times, which `newPoints` keeps to.
  bare.data.datasets[0]!.data = points;
  bare.update();
}
