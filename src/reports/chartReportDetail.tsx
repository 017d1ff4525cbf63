/*
 * Shows one report of a device as a chart and lets the user change its period and its kind. The
 * period lives in the state here, while the kind belongs to the parent: a new one goes up through
 * the handler and comes back as a prop. Each render looks up the report anew and derives from it
 * the period in force and those on offer. The choice is left in the view object on unmount, so a
 * later mount with the same view starts from it.
 */
import { Component } from 'react';
import {
  getDefaultPeriod,
  getReportDataWithType,
  getReportForSelectedCapability,
} from '../plugins/reportDefinitions.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { GraphReportsContent } from './graph/graphReportsContent.tsx';
import { GraphReportsFilter } from './graph/graphReportsFilter.tsx';
import { ReportTypeSelection } from './reportTypeSelection.tsx';
import type { ReportView } from './reportView.ts';

interface ChartReportDetailProps {
  device: Device;
  reportType: string;
  selectedBaseCapability: string;
  selectedStateName?: string;
  showModal: boolean;
  view: ReportView;
  onReportTypeUpdateHandler: (kind: string) => void;
}

interface ChartReportDetailState {
  /** Holds for its kind only. */
  chosen?: ReportView['chosenPeriod'];
  showFilter: boolean;
  showModal: boolean;
}

/** A report as a chart, with the choice of its period and kind. */
export class ChartReportDetail extends Component<ChartReportDetailProps, ChartReportDetailState> {
  /**
   * Taken from the props once, on creation; a different view passed in later doesn't replace the
   * choice.
   */
  override state: ChartReportDetailState = {
    chosen: this.props.view.chosenPeriod,
    showFilter: false,
    showModal: this.props.showModal,
  };

  override componentWillUnmount(): void {
    // This writes into the object the parent passed in, which causes no render. Without a choice
    // it stores undefined, and the next mount uses the default period.
    this.props.view.chosenPeriod = this.state.chosen;
  }

  /**
   * The new prop is compared with the former one, not with the state. So if the user closes the
   * chooser while the prop stays true, another render of the parent doesn't reopen it.
   */
  override UNSAFE_componentWillReceiveProps({ showModal }: ChartReportDetailProps): void {
    if (showModal !== this.props.showModal) this.setState({ showModal });
  }

  #openChooser = () => this.setState({ showModal: true });
  #closeChooser = () => this.setState({ showModal: false });
  #openFilter = () => this.setState({ showFilter: true, showModal: false });
  #closeFilter = () => this.setState({ showFilter: false });
  /**
   * A choice made for one kind is passed over under another, but holds again on return if no other
   * period was picked meanwhile.
   */
  #choosePeriod = (period: string) =>
    this.setState({ chosen: { kind: this.props.reportType, period }, showFilter: false });
  #chooseKind = (kind: string) => {
    this.#closeChooser();
    this.props.onReportTypeUpdateHandler(kind);
  };

  override render() {
    const { device, reportType, selectedBaseCapability, selectedStateName } = this.props;
    const { chosen, showFilter, showModal } = this.state;
    const report = getReportForSelectedCapability(device, selectedBaseCapability, selectedStateName);
    // Kind and period change in one redraw, or the chart would load a pair that doesn't fit first.
    const period = chosen?.kind === reportType ? chosen.period : getDefaultPeriod(report, reportType);
    // Without data for this kind the filter still gets a list, an empty one.
    const periods = getReportDataWithType(report, reportType)?.Periods ?? [];
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('ReportsDetailTitle')}</SectionHeaderSmall>
        <GraphReportsContent
          view={this.props.view}
          reportType={reportType}
          device={device}
          selectedFilterValue={period}
          selectedBaseCapability={selectedBaseCapability}
          selectedStateName={selectedStateName}
          setModalState={this.#openChooser}
          filterDateClick={this.#openFilter}
        />
        {showFilter && (
          <GraphReportsFilter
            filterDatelist={periods}
            selectedDate={period}
            onCloseHandler={this.#closeFilter}
            onFilterDateSelectedHandler={this.#choosePeriod}
          />
        )}
        <ReportTypeSelection
          device={device}
          selectedCapability={selectedBaseCapability}
          selectedStateName={selectedStateName}
          reportType={reportType}
          showModal={showModal}
          onReportTypeUpdateHandler={this.#chooseKind}
          updateShowModalHandler={this.#closeChooser}
        />
      </>
    );
  }
}
