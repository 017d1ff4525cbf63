/*
 * Builds the options of a small area chart that shows over one day when lamps may be on. The spans
 * become data points of value 1 on a base of 0, and the vertical axis turns these two numbers into
 * words.
 */
import type { ReportChartOptions } from '../../reports/chart/chartOptions.ts';
import { getPointRange } from '../../reports/reportPeriods.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { generatePreviewData, getDayAxis, getPreviewOffset } from '../dayProfile.ts';
import type { Timespan } from './virtualResidentViewModel.ts';

/** When lamps may be on, over one day. */
export function getPreviewOptions(spans: readonly Timespan[]): ReportChartOptions {
  // Data and day axis must get the same offset, or the spans would stand at the wrong hours.
  const offset = getPreviewOffset();
  const data = generatePreviewData({
    baseValue: 0,
    offset,
    items: spans.filter(({ length }) => length > 0),
    // Takes the bounds by place, so min has to come first. Empty spans are filtered out above
    // because they have no bounds to read.
    mapper: ([min, max]) => ({ min: min!.value, max: max!.value, value: 1 }),
  });
  const labels = (['Off', 'On'] as const).map((state) =>
    coreLocalise(`AbstractScenarioVirtualResident_TimespanGraph${state}`),
  );
  return {
    themeType: 'virtualResidentTheme',
    chart: { height: 150 },
    hideTooltip: true,
    filter: '24hour',
    seriesNames: [''],
    series: [
      {
        name: '',
        type: 'area',
        step: false,
        data,
        pointRange: getPointRange('24hour'),
        xAxis: 0,
        tooltip: { valueSuffix: '' },
      },
    ],
    xAxisOptions: [getDayAxis(offset)],
    yAxisOptions: [
      {
        opposite: true,
        enabled: true,
        min: 0,
        max: 2,
        allowDecimals: false,
        // The value is the index into the labels: 0 gives the first, 1 the second, and 2, the top
        // of the axis, stays blank.
        formatter: (value) => labels[value] ?? '',
      },
    ],
  };
}
