/*
 * Draws one period of a device's report as a chart and lets the user step to other periods, add
 * curves or open the comparison. A load goes from a window of time through the selected reports to
 * records, chart items and chart options, after which the shown start and end change together with
 * the chart. Meanwhile the window asked for waits in `coming`; if it fails, it moves to `failed`
 * for a retry. Loads and searches for the first date hold token objects, so that an outdated
 * answer is dropped. On unmounting, the chosen window and the curves go into `view.chart`, from
 * which the next instance restores them.
 */
import { isEqual, omit } from 'es-toolkit';
import { createRef } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getLocalisationMetaData } from '../../data/domain/deviceMetadataHelpers.ts';
import { day } from '../../data/domain/time.ts';
import { log } from '../../log/log.ts';
import {
  getAllReportTypes,
  getReportDataWithType,
  getReportForSelectedCapability,
  getReportTitle,
} from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import type { DeviceActivity, ReportDefinition, UtilityReading } from '../../records/reportRecords.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { useSilence } from '../../ui/useHome.tsx';
import type { ReportChartOptions } from '../chart/chartOptions.ts';
import { ReportChart } from '../chart/reportChart.tsx';
import { ReportFailedBanner, ReportFailedNotice } from '../reportFailedNotice.tsx';
import {
  getEndDate,
  getGraphReportDateRangeText,
  getNetworkDate,
  getStartDate,
  isShort,
  usePresentStart,
} from '../reportPeriods.ts';
import { canceled, discriminantOf, findFirstDate, loadPages, loadReportRecords } from '../reportRequests.ts';
import type { ReportDataItem } from '../reportSeries.ts';
import {
  cancelTimeout,
  getAltTextForTypeIcon,
  getReportsTypeIconName,
  setTimeoutForActivities,
  setTimeoutForRefresh,
} from '../reportTexts.ts';
import type { ReportView } from '../reportView.ts';
import { getGraphChartOptions, toDataItem } from './graphChartOptions.ts';
import { getOverlayItems, type Selection, selectionOf } from './reportOverlays.ts';
import '../reportFilter.css';
import './graphReports.css';

/**
 * `MAX_REPORT_INTERVAL` counts days, as `#isFirst` multiplies it by `day`.
 */
const { MAX_PAGE_SIZE, MAX_REPORT_INTERVAL, System } = staticConfig.generalStatic;

type Records = (DeviceActivity | UtilityReading)[];

export interface GraphReportsContentProps {
  device: Device;
  /** "area", "column" or "event" */
  reportType: string;
  selectedFilterValue: string;
  selectedBaseCapability: string;
  selectedStateName?: string;
  setModalState: () => void;
  filterDateClick: () => void;
  /** A plug-in's own source of the pages. It gets the times as the back end does. */
  getCustomActivities?: (
    capabilityId: string,
    start: string,
    end: string,
    page: number,
    before: Records,
    pageSize: number,
  ) => Promise<unknown>;
  /**
   * Where this is missing or gives undefined, the page counts as empty.
   */
  parseCustomActivities?: (answer: any) => Records | undefined;
  /** Of the page around it. */
  view?: ReportView;
}

/** With the start of the present period, and whether the device is silent. */
type TimelyProps = GraphReportsContentProps & { present: number; silent: boolean };

/**
 * Neighbouring windows share a bound: the end of one is the start of the next, as `#goToPrevious`
 * and `#goToNext` build them.
 */
interface Window {
  start: number;
  end: number;
}

interface GraphReportsContentState extends Window {
  owner: boolean;
  /**
   * True from a restart until the first load ends or times out. Stepping to another window leaves
   * it false, so the old chart stays on screen with its own loading sign.
   */
  pending: boolean;
  /** The window on its way, to take the place of the one shown. */
  coming?: Window;
  /** The window to try once more: it, or the way to those before it, could not be loaded. */
  failed?: Window;
  options?: ReportChartOptions;
  /** The first data there is; `null` where it is unknown. */
  minDate?: number | null;
}

/**
 * Names left out of the comparison in `componentDidUpdate`. A changed function needs no restart,
 * as the methods read it from `this.props` at the time of the call.
 */
const callbacks = [
  'setModalState',
  'filterDateClick',
  'getCustomActivities',
  'parseCustomActivities',
] as const;
/** Plug-ins pass new functions at every redraw. */
const inputsOf = (props: TimelyProps) => omit(props, ['present', 'silent', ...callbacks]);

class GraphReports extends StoreConnectedPage<TimelyProps, GraphReportsContentState> {
  readonly #chart = createRef<ReportChart>();
  /**
   * The base selection stays at index 0, where `getOverlayItems` expects it.
   */
  #selections: Selection[] = [this.#baseSelection()];
  #loadingTimer?: ReturnType<typeof setTimeout>;
  #refreshTimer?: ReturnType<typeof setTimeout>;
  /** What was begun last; earlier loads and surveys change nothing any more. */
  #load?: object;
  #survey?: object;
  /** Where the present period began when this was drawn last, perhaps before a rest. */
  #present = this.props.present;

  constructor(props: TimelyProps) {
    super(props);
    const { view, reportType, selectedFilterValue } = props;
    const former = view?.chart;
    // Curves and window are taken over only for the same kind and period, as a window of one
    // period's length would not suit another.
    const isFormer = former?.kind === reportType && former.period === selectedFilterValue;
    if (isFormer) this.#selections = former.selections;
    // `Object.assign` skips `false` and `undefined`, so without a chosen window the present period
    // from `#beginning` stands.
    Object.assign(this.state, this.#beginning(), isFormer && former.chosen);
    this.connect('user', ({ owner }) => ({ owner }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.#followPresent()) this.#loadShown();
  }

  override componentDidUpdate(before: TimelyProps): void {
    // State changes come through here too, with equal props. They begin no load, since
    // `#followPresent` finds the present start unchanged.
    if (isEqual(inputsOf(before), inputsOf(this.props))) {
      const isFollowing = this.#followPresent();
      // Only the curve of a device that answers goes on to the present.
      if (!isFollowing && before.silent !== this.props.silent) void this.#loadPeriod(this.#window);
      return;
    }
    const isSameBase =
      before.device.id === this.props.device.id &&
      before.selectedBaseCapability === this.props.selectedBaseCapability &&
      before.selectedStateName === this.props.selectedStateName;
    // Further curves outlive another period or kind.
    if (!isSameBase) this.#selections = [this.#baseSelection()];
    this.#restart();
  }

  /** A chart of the present period goes on to the new one; a period that somebody has chosen stays. */
  #followPresent(): boolean {
    const { present, selectedFilterValue: period } = this.props;
    const before = this.#present;
    // Stored before any return, so that the state change in `#goTo`, which leads back to
    // `componentDidUpdate`, does not begin the same move again.
    this.#present = present;
    // If the present start moves from Monday to Tuesday, a window that starts on Monday moves
    // along, while one that starts on Sunday stays.
    if (present === before || this.#window.start !== before) return false;
    this.#loadAnew({ start: present, end: getEndDate(period) });
    return true;
  }

  override componentWillUnmount(): void {
    const { view, reportType: kind, selectedFilterValue: period, present } = this.props;
    const { start, end } = this.#window;
    // A chart on the present period is kept without a window, so that it opens later on whatever
    // period is present then.
    const chosen = start === present ? undefined : { start, end };
    if (view) view.chart = { kind, period, chosen, selections: this.#selections };
    // Without the tokens, whatever is still on its way counts as outdated, so no answer sets state
    // or starts a refresh timer after unmounting.
    this.#load = undefined;
    this.#survey = undefined;
    cancelTimeout(this.#loadingTimer);
    cancelTimeout(this.#refreshTimer);
    super.componentWillUnmount();
  }

  #baseSelection(): Selection {
    const { selectedBaseCapability, selectedStateName } = this.props;
    return { capabilityId: selectedBaseCapability, stateName: selectedStateName };
  }

  /** The present period, without data. */
  #beginning() {
    const { selectedFilterValue: period } = this.props;
    return {
      pending: true,
      options: undefined,
      minDate: undefined,
      coming: undefined,
      failed: undefined,
      start: getStartDate(period),
      end: getEndDate(period),
    };
  }

  #restart(): void {
    this.#present = this.props.present;
    cancelTimeout(this.#refreshTimer);
    // The load waits for the callback because `#window` reads the state, which would still hold
    // the old window before the change is applied.
    this.setState(this.#beginning(), () => this.#loadShown());
  }

  /** That which the user has asked for last. */
  get #window(): Window {
    return this.state.coming ?? this.state;
  }

  #loadShown(): void {
    // This ends only the waiting: with no options yet, the failure notice appears. The load keeps
    // its token, so a late answer still puts the chart in the notice's place.
    this.#loadingTimer = setTimeoutForActivities(() => {
      this.setStateIfMounted({ pending: false });
      log.error("Getting activity request takes too long process, it's timed out.");
    }, this.#loadingTimer);
    void this.#loadPeriod(this.#window);
    void this.#findFirstDate();
  }

  // Data

  #selectedReports(): { selection: Selection; report: ReportDefinition }[] {
    // A selection without a report is passed over, so one curve that no longer exists does not
    // fail the whole load.
    return this.#selections.flatMap((selection) => {
      const { capabilityId, stateName } = selection;
      const report = getReportForSelectedCapability(this.props.device, capabilityId, stateName);
      return report ? [{ selection, report }] : [];
    });
  }

  async #loadPeriod({ start, end }: Window): Promise<void> {
    // Each call makes a new object, and identity tells whether it is still the latest. If B begins
    // while A waits, A finds B's token in `#load` and ends without touching the state.
    const load = (this.#load = {});
    const isCurrent = () => this.#load === load;
    // A refresh that came due now would begin a load of the shown window and so outdate this one.
    cancelTimeout(this.#refreshTimer);
    try {
      const items: ReportDataItem[] = [];
      for (const { selection, report } of this.#selectedReports()) {
        // Series are loaded one after the other, and the chart changes only when all are there; a
        // single failure discards the items gathered so far.
        for (const [typeIndex, name] of this.#seriesOf(report).entries()) {
          const records = await this.#loadRecords(selection, report, start, end, typeIndex, isCurrent);
          items.push(this.#itemOf(selection, report, records, name));
        }
      }
      if (!isCurrent()) return;
      cancelTimeout(this.#loadingTimer);
      this.setState({ start, end, options: this.#optionsOf(items, start, end) });
      this.#end(items.some(({ report }) => report.AutoRefresh === 'True'));
    } catch (error: any) {
      // An outdated load must not reach `#end`, which would clear the `coming` of a newer one.
      if (!isCurrent() || error?.canceled) return;
      const isMeter = this.#selectedReports()[0]?.report.DataSource;
      log.error(isMeter ? 'Failed getting utility request' : 'Failed getting activity request', error);
      // A refresh is tried again by itself.
      if (this.state.coming) this.setState({ failed: this.state.coming });
      // For a report with `AutoRefresh` the timer is set after a failure too, so one lost answer
      // does not stop the updates.
      this.#end(this.#selectedReports().some(({ report }) => report.AutoRefresh === 'True'));
    }
  }

  /** Well or not, the period that is shown is the one to go on from. */
  #end(isLive: boolean): void {
    // Without `coming`, `#window` falls back to the shown start and end: after a success that is
    // the new window, after a failure the old one.
    this.setState({ pending: false, coming: undefined });
    this.#chart.current?.hideLoading();
    this.#refreshTimer = setTimeoutForRefresh(this.#refresh, isLive, this.#refreshTimer);
  }

  /**
   * An arrow function, since the timer gets it detached from the instance. It loads only while the
   * shown window is the present one; past periods are not refreshed.
   */
  #refresh = () => {
    const { start, end } = this.state;
    if (start === this.props.present) void this.#loadPeriod({ start, end });
  };

  /** Tags of the names of a meter's series; one entry without a tag for all others. */
  #seriesOf({ DataSource }: ReportDefinition): (string | undefined)[] {
    if (!Array.isArray(DataSource?.Type)) return [undefined];
    const names = DataSource.Type.map(({ Name }) => Name);
    // With two types, A and B, a column chart loads both, at type index 0 and 1, while an area
    // chart loads A alone.
    return this.props.reportType === 'area' ? names.slice(0, 1) : names;
  }

  async #loadRecords(
    { capabilityId }: Selection,
    report: ReportDefinition,
    start: number,
    end: number,
    typeIndex: number,
    isCurrent: () => boolean,
  ): Promise<Records> {
    const { device, reportType: kind, selectedFilterValue: period } = this.props;
    const { getCustomActivities, parseCustomActivities } = this.props;
    // A custom source takes the place of the usual request altogether, so the capability is not
    // even looked up.
    if (getCustomActivities) {
      const [from, to] = [getNetworkDate(start, period), getNetworkDate(end, period)];
      const load = async (page: number, before: Records) => {
        const answer = await getCustomActivities(capabilityId, from, to, page, before, MAX_PAGE_SIZE);
        return parseCustomActivities?.(answer) ?? [];
      };
      return this.watch(loadPages(MAX_PAGE_SIZE, load, isCurrent));
    }
    const capability = getCapability(capabilityId);
    // Throwing, rather than giving no records, stops the load of all curves, since `#loadPeriod`
    // awaits them within one try block.
    if (!capability) throw canceled;
    const request = { device, capability, report, kind, period, start, end, typeIndex };
    return this.watch(loadReportRecords(request, isCurrent));
  }

  #itemOf(selection: Selection, report: ReportDefinition, records: Records, name?: string): ReportDataItem {
    const { device, reportType } = this.props;
    const title = name
      ? metadataLocalise(getLocalisationMetaData(device), name)
      : getReportTitle(report, device);
    // The qualifier tells apart curves whose titles are the same: "Temperature" with the qualifier
    // "Indoor" becomes "Temperature Indoor".
    const qualifier = discriminantOf(getCapability(selection.capabilityId), report);
    const seriesName = qualifier ? `${title} ${qualifier}` : title;
    return toDataItem(device, selection, report, records, seriesName, reportType);
  }

  #optionsOf(items: ReportDataItem[], start: number, end: number): ReportChartOptions | undefined {
    const { device, reportType: kind, selectedFilterValue: period } = this.props;
    // The selections are read only after loading, yet match the items: whoever replaces them also
    // begins a new load, and the old one never gets this far.
    return getGraphChartOptions({ device, items, selections: this.#selections, kind, period, start, end });
  }

  // Ways to other periods

  async #findFirstDate(): Promise<void> {
    // This search has a token of its own, so stepping to another period, which outdates the
    // running load, does not end it.
    const survey = (this.#survey = {});
    const { device, selectedFilterValue: period } = this.props;
    const reports = this.#selectedReports().map(({ report }) => report);
    try {
      const minDate = await this.watch(findFirstDate(device, reports, period));
      if (this.#survey === survey) this.setState({ minDate });
    } catch (error: any) {
      if (error?.canceled || this.#survey !== survey) return;
      log.debug('The first date of a meter is unknown', error);
      // Offers a retry even if the chart itself was loaded: while `minDate` is undefined the way
      // back is shut, and `#loadAnew` searches again.
      this.setState({ failed: this.#window });
    }
  }

  /**
   * Tells whether the way back ends here. It does as long as the search for the first date has
   * given no answer; a known date is compared with the start. Where the date is null, short
   * periods reach back `MAX_REPORT_INTERVAL` days from the present one, and others have no limit.
   */
  #isFirst(start: number): boolean {
    const { minDate } = this.state;
    const period = this.props.selectedFilterValue;
    if (minDate === undefined) return true;
    if (minDate !== null) return start <= minDate;
    return isShort(period) && start <= getStartDate(period) - MAX_REPORT_INTERVAL * day;
  }

  /**
   * Leaves `start`, `end` and `options` alone, so the old chart and its range stay until the new
   * data are complete. Before the first chart is drawn the ref is null, hence the optional call.
   */
  #goTo(coming: Window): void {
    this.setState({ coming, failed: undefined });
    this.#chart.current?.showLoading();
    void this.#loadPeriod(coming);
  }

  #goToPrevious = () => {
    // Counting from `#window` lets quick clicks add up: with day 10 shown and day 9 on its way,
    // the next click asks for day 8, and the load of day 9 is dropped.
    const { start } = this.#window;
    this.#goTo({ start: getStartDate(this.props.selectedFilterValue, start), end: start });
  };

  #goToNext = () => {
    const { end } = this.#window;
    this.#goTo({ start: end, end: getEndDate(this.props.selectedFilterValue, end) });
  };

  /**
   * Searches for the first date as well, since that depends on the selected reports; mere steps
   * between periods use `#goTo` alone.
   */
  #loadAnew(window: Window): void {
    this.#goTo(window);
    void this.#findFirstDate();
  }

  #chooseOverlays = ({ selectedIds }: { selectedIds: string[] }) => {
    // The list of overlays leaves out the base capability, so the base selection has to be put
    // back in front.
    this.#selections = [this.#baseSelection(), ...selectedIds.map(selectionOf)];
    this.#loadAnew(this.#window);
  };

  #compare = () => {
    const { selectedBaseCapability, reportType, selectedFilterValue, selectedStateName } = this.props;
    // An event chart is compared as columns: capability `c1` and period `p1` give
    // `/compareReports/c1/column/p1`, with the state name as a last part where there is one.
    const kind = reportType === 'event' ? 'column' : reportType;
    const path = ['/compareReports', selectedBaseCapability, kind, selectedFilterValue];
    this.goTo([...path, ...(selectedStateName ? [selectedStateName] : [])].join('/'));
  };

  // Drawing

  #filterRow() {
    const { device, reportType, selectedFilterValue: period, view, ...props } = this.props;
    const { selectedBaseCapability, selectedStateName } = this.props;
    const report = getReportForSelectedCapability(device, selectedBaseCapability, selectedStateName);
    // Without a report of this type the list is empty, and a page with a `view` then shows the
    // period as plain text instead of a button.
    const periods = getReportDataWithType(report, reportType)?.Periods ?? [];
    const kinds = getAllReportTypes(device, selectedBaseCapability, selectedStateName) ?? [];
    const name = period === 'None' ? '' : coreLocalise(period);
    return (
      <div className="report_filter">
        {/* A plug-in's page has a list of its own. */}
        {!view || periods.length > 1 ? (
          <button type="button" className="report_period" onClick={() => props.filterDateClick()}>
            {name}
            <SvgIcon iconName={System.Next} />
          </button>
        ) : (
          <span>{name}</span>
        )}
        {kinds.length > 1 && (
          <button type="button" className="button_icon" onClick={() => props.setModalState()}>
            <SvgIcon
              key={reportType}
              iconName={getReportsTypeIconName(reportType)}
              altText={getAltTextForTypeIcon(reportType)}
            />
          </button>
        )}
      </div>
    );
  }

  override render() {
    const { device, reportType, selectedFilterValue: period, selectedBaseCapability, present } = this.props;
    const { pending, options, owner, start, end, failed } = this.state;
    const overlays = getOverlayItems(device, this.#selections, reportType, period);
    // The buttons go by the window asked for, the range text by the one loaded, so the two may
    // differ while a load runs.
    const shownStart = this.#window.start;
    const isReady = !pending && options;
    return (
      <>
        {this.#filterRow()}
        <div className="report_periods">
          {isReady && (
            <button type="button" disabled={this.#isFirst(shownStart)} onClick={this.#goToPrevious}>
              <SvgIcon iconName={System.Next} />
              {coreLocalise('PreviousButtonTag')}
            </button>
          )}
          <span className="report_range" aria-live="polite">
            {getGraphReportDateRangeText(period, start, end)}
          </span>
          {isReady && (
            <button type="button" disabled={shownStart >= present} onClick={this.#goToNext}>
              {coreLocalise('NextButtonTag')}
              <SvgIcon iconName={System.Next} />
            </button>
          )}
        </div>
        {pending && (
          <div className="report_picture pending">
            <InlinePendingAnimation />
          </div>
        )}
        {isReady && (
          <>
            <div className="report_picture">
              <ReportChart ref={this.#chart} options={options} />
            </div>
            {failed && <ReportFailedBanner onRetry={() => this.#loadAnew(failed)} />}
            {overlays.length > 0 && (
              <CheckBoxPanel
                items={overlays}
                headerName={coreLocalise('ReportsOverlayReportsTitle')}
                defaultExpanded
                isSelectAllHide
                multipleSelection
                onChange={this.#chooseOverlays}
              />
            )}
          </>
        )}
        {!pending && !options && <ReportFailedNotice onRetry={() => this.#restart()} />}
        {owner && selectedBaseCapability && (
          <Button look="secondary" onClick={this.#compare}>
            {coreLocalise('CompareButtonTag')}
          </Button>
        )}
      </>
    );
  }
}

/** One period of a report as a chart, with the ways to other periods and further curves. */
export const GraphReportsContent = (props: GraphReportsContentProps) => (
  <GraphReports
    {...props}
    present={usePresentStart(props.selectedFilterValue)}
    silent={useSilence(props.device.id)}
  />
);
