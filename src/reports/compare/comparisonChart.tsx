/*
 * Loads the periods one after the other, turns their records into chart options and draws them as
 * curves over a shared length of time. Mounting, new props and a retry go through `#begin`, which
 * shows the pending animation until `#loadPeriods` has finished; a refresh calls `#loadPeriods`
 * directly, so the old picture stays meanwhile. Records are kept by the start of their period, and
 * a failed request falls back on them. A token made anew for each load tells an overtaken one to
 * stop, and the order of `periods` ties items, names and axes together by index.
 */
import { isEqual } from 'es-toolkit';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getLocalisationMetaData } from '../../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import {
  getCustomUnitData,
  getReportDataWithType,
  getReportForSelectedCapability,
} from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import type { ReportDefinition } from '../../records/reportRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import type { ReportChartOptions } from '../chart/chartOptions.ts';
import { ReportChart } from '../chart/reportChart.tsx';
import { getValueAxis, getValueTexts, toDataItem } from '../graph/graphChartOptions.ts';
import { ReportFailedBanner, ReportFailedNotice } from '../reportFailedNotice.tsx';
import { getPeriodTime, getStartDate, toWindowBound } from '../reportPeriods.ts';
import { loadReportRecords } from '../reportRequests.ts';
import {
  getExtraDataForMultipleCapability,
  getExtraDataUnit,
  getSeries,
  holdValues,
  pointRangeOf,
  type ReportDataItem,
} from '../reportSeries.ts';
import { cancelTimeout, getUnit, setTimeoutForActivities } from '../reportTexts.ts';
import { getTimeAxis } from '../timeAxis.ts';
import type { Period } from './comparedPeriods.ts';

interface ComparisonChartProps {
  deviceId: string;
  periods: Period[];
  timeFilter: string;
  reportType: string;
  capabilityId: string;
  stateName?: string;
  autoRefresh: boolean;
  /** The device. */
  silent: boolean;
}

interface ComparisonChartState {
  options?: ReportChartOptions;
  /** How many periods could not be loaded. */
  missing: number;
}

/** Two periods of one report over each other. */
export class ComparisonChart extends PromiseTrackingPage<ComparisonChartProps, ComparisonChartState> {
  override state: ComparisonChartState = { missing: 0 };
  /** What was begun last; answers to earlier loads change nothing. */
  #load?: object;
  /**
   * This timer does no more than log that a load takes too long; the load itself goes on.
   */
  #loadingTimer?: ReturnType<typeof setTimeout>;
  #refreshTimer?: ReturnType<typeof setTimeout>;
  /** By the start of their period: they stay when a refresh fails. */
  readonly #records = new Map<number, ReportDataItem['allData']>();

  override componentDidMount(): void {
    super.componentDidMount();
    this.#begin();
  }

  override componentDidUpdate(before: ComparisonChartProps): void {
    // React calls this after a change of state too, so without the comparison each finished load
    // would begin another. It is a deep one, since a parent may build an equal `periods` array
    // anew for each drawing.
    if (isEqual(before, this.props)) return;
    // Another device or report may have periods with the same starts, and its curves must not fall
    // back on these records.
    this.#records.clear();
    this.setState({ options: undefined }, () => this.#begin());
  }

  override componentWillUnmount(): void {
    // Without a token no running load is wanted any more, so none of them sets state or a timer
    // after the unmounting.
    this.#load = undefined;
    cancelTimeout(this.#loadingTimer);
    cancelTimeout(this.#refreshTimer);
    super.componentWillUnmount();
  }

  /**
   * The records stay here, unlike after a change of props: a period that fails again is still
   * drawn with what it had.
   */
  #retry = () => this.setState({ options: undefined }, () => this.#begin());

  #begin(): void {
    // A refresh still waiting would start a second load beside this one and take its token away.
    cancelTimeout(this.#refreshTimer);
    this.#loadingTimer = setTimeoutForActivities(
      () => log.error("Getting activity request takes too long process, it's timed out."),
      this.#loadingTimer,
    );
    void this.#loadPeriods();
  }

  async #loadPeriods(): Promise<void> {
    const load = (this.#load = {});
    const isWanted = () => this.#load === load;
    const { deviceId, capabilityId, stateName, periods, autoRefresh } = this.props;
    const device = entityCache.devices.get(deviceId);
    const report = device && getReportForSelectedCapability(device, capabilityId, stateName);
    if (!device || !report) return;
    const items: ReportDataItem[] = [];
    for (const period of periods) {
      // Waiting for each period in turn keeps `items` in the order of `periods`. A failure doesn't
      // end the loop, because `#loadPeriod` catches it and gives an item all the same.
      items.push(await this.#loadPeriod(device, report, period, isWanted));
      // Checked after each wait, since props may have changed in the meantime; the load that took
      // over sets the state and the timers.
      if (!isWanted()) return;
    }
    cancelTimeout(this.#loadingTimer);
    // Counts periods without any records, not failed requests. If both were loaded once and a
    // refresh fails for both, this is 0 and the chart stays without a banner.
    const missing = periods.filter(({ start }) => !this.#records.has(start)).length;
    this.setState({ options: this.#optionsOf(device, report, items), missing });
    // Set only when the load is done, also after failures, so refreshes don't overlap and one
    // failure doesn't end them.
    if (autoRefresh) this.#refreshTimer = setTimeoutForActivities(this.#refresh, this.#refreshTimer);
  }

  /** A period that cannot be loaded is drawn with what there was of it before, if anything. */
  async #loadPeriod(
    device: Device,
    report: ReportDefinition,
    { start, end }: Period,
    isWanted: () => boolean,
  ): Promise<ReportDataItem> {
    const { capabilityId, stateName, timeFilter: period, reportType: kind } = this.props;
    const capability = getCapability(capabilityId)!;
    const request = { device, capability, report, kind, period, start, end };
    try {
      // `set` runs after the request has succeeded; when it throws, the former records of this
      // period remain.
      this.#records.set(start, await loadReportRecords(request, isWanted));
    } catch (error: any) {
      if (!error?.canceled) log.warn('A period could not be loaded', error);
    }
    // Without records the item is built from an empty list, so the periods after it keep their
    // index.
    return toDataItem(device, { capabilityId, stateName }, report, this.#records.get(start) ?? [], '');
  }

  /** Only while one of the two can still grow. */
  #refresh = () => {
    const { periods, timeFilter } = this.props;
    const present = getStartDate(timeFilter);
    // If no period starts where the present one does, nothing is loaded and no timer is set again,
    // which ends the refreshing.
    if (periods.some(({ start }) => start === present)) void this.#loadPeriods();
  };

  #optionsOf(device: Device, report: ReportDefinition, items: ReportDataItem[]): ReportChartOptions {
    const { periods, timeFilter: period, reportType: kind, silent } = this.props;
    const wording = getLocalisationMetaData(device);
    const unit = getUnit(device, report, wording);
    // Two names for two periods: a third one would have none.
    const seriesNames = (['ComparePeriod1', 'ComparePeriod2'] as const).map((tag) => coreLocalise(tag));
    const named = items.map((item, index) => ({ ...item, seriesName: seriesNames[index]! }));
    const steps = getReportDataWithType(report, kind)?.ApplySteps;
    const lengths = periods.map(({ start, end }) => end - start);
    // February beside January gives 28 and 31 days, so both axes get 31.
    const longest = Math.max(...lengths);
    return {
      chart: { height: 300, marginBottom: report.DisplayValues ? 15 : 0 },
      series: named.map(({ seriesName, data }, index) => {
        const { start, end } = periods[index]!;
        // Values are held along the period's own time, not along the longest one: February's last
        // value must not run on to a 31st day.
        const points = holdValues(data, report, kind, getTimeAxis(period, start, end), silent);
        return getSeries(seriesName, kind, steps, points, pointRangeOf(report, kind, period), unit, index);
      }),
      filter: period,
      ...getValueTexts(periods.map(() => report)),
      // Day lies on day, so both axes are as long as the longer period, which has the labels. Ten years are not
      // named like the ten before: of several units, it is the first.
      xAxisOptions: periods.map(({ start, end }, index) => ({
        ...getTimeAxis(period, start, start + longest),
        end: toWindowBound(end, period),
        hidden: index !== (getPeriodTime(period) > 1 ? 0 : lengths.indexOf(longest)),
      })),
      yAxisOptions: [getValueAxis(device, report)],
      deviceLocalisation: wording,
      // The tariffs of one time are one value here, whatever the kind.
      extraData: getExtraDataForMultipleCapability(named, report.DataSource !== undefined),
      extraDataUnit: getExtraDataUnit(named, 'area'),
      seriesNames,
      buttonChart: true,
      numberOfDecimals: getCustomUnitData(device, report)?.NumberOfDecimals,
    };
  }

  override render() {
    const { options, missing } = this.state;
    if (!options) return <InlinePendingAnimation />;
    // With nothing to draw, the notice takes the place of the chart. If only some are missing, the
    // chart is shown with a banner below it, and both offer the same retry.
    if (missing === this.props.periods.length) return <ReportFailedNotice onRetry={this.#retry} />;
    return (
      <>
        <ReportChart options={options} />
        {missing > 0 && <ReportFailedBanner onRetry={this.#retry} />}
      </>
    );
  }
}
