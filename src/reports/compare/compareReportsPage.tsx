/*
 * Compares two periods of the same report in one chart and lets the user replace either of them.
 * The exported wrapper supplies the start of the present period and builds its key from the
 * parameters, so other parameters create a fresh page with nothing chosen. The device comes from
 * the store; without it, or without a report for the capability, a line saying there is no data
 * takes the place of the chart. A tap on one of the two periods opens the picker for that slot,
 * and the choice closes it again.
 */
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { isSilent } from '../../data/domain/silentDevices.ts';
import { phone } from '../../phone/phone.ts';
import { getReportForSelectedCapability } from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemLinkContent, ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { tappable } from '../../ui/tappable.ts';
import { getGraphReportDateRangeText, usePresentStart } from '../reportPeriods.ts';
import { batchSize, latestPeriods, type Period } from './comparedPeriods.ts';
import { ComparePeriodPicker } from './comparePeriodPicker.tsx';
import { ComparisonChart } from './comparisonChart.tsx';
import './compareReports.css';

interface CompareReportsPageProps {
  params: { capabilityId?: string; reportType?: string; filter?: string; stateName?: string };
}

/** With the start of the present period. */
type TimelyProps = CompareReportsPageProps & { present: number };

interface CompareReportsPageState {
  /**
   * Undefined as long as the store yields no device for the capability.
   */
  device?: Device;
  /** How many there are to choose from. */
  offered: number;
  /** Until then it is the present period, and the one before it. */
  chosen: (Period | undefined)[];
  /** Which of the two is being chosen, else -1. */
  replaced: number;
}

/**
 * The index into this list is also the index into chosen and compared, and the value of replaced,
 * so all of them must keep the same order.
 */
const titles = ['ComparePeriod1', 'ComparePeriod2'] as const;

/** Today and yesterday, this month and the same of last year, in one chart. */
class CompareReports extends StoreConnectedPage<TimelyProps, CompareReportsPageState> {
  /**
   * The initial values are added to the state object that the base class has set up, not put in
   * its place. The capability is read once for the store connection, which suffices because other
   * parameters create a new instance.
   */
  constructor(props: TimelyProps) {
    super(props);
    const { capabilityId = '' } = props.params;
    Object.assign(this.state, { offered: batchSize, chosen: [undefined, undefined], replaced: -1 });
    this.connect('devices', () => ({ device: getDeviceByCapabilityId(capabilityId) }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Two periods read best on the long side.
    phone().screenOrientation?.unlock();
  }

  /**
   * The wrapper derives the present start from the same parameter with the same fallback, so both
   * speak of one kind of period.
   */
  get #kind(): string {
    return this.props.params.filter ?? '';
  }

  /**
   * Builds on the pending state, so two calls before a render add two batches.
   */
  #loadMore = () => this.setState(({ offered }) => ({ offered: offered + batchSize }));

  #close = () => this.setState({ replaced: -1 });

  /**
   * The slot is taken from the state, so this must run while a picker is open: with -1, the array
   * method would count from the end and overwrite the second period. It returns a copy, leaving
   * the former state untouched, and the same update closes the picker.
   */
  #choose(period: Period): void {
    this.setState(({ chosen, replaced }) => ({ chosen: chosen.with(replaced, period), replaced: -1 }));
  }

  /**
   * The report must ask for refreshing, by the text 'True', and one of the two periods must start
   * exactly at the present start. Two past periods are therefore not refreshed.
   */
  #refreshes(device: Device, compared: Period[]): boolean {
    const { capabilityId = '', stateName } = this.props.params;
    const report = getReportForSelectedCapability(device, capabilityId, stateName);
    const { present } = this.props;
    return report?.AutoRefresh === 'True' && compared.some(({ start }) => start === present);
  }

  /**
   * Slots without a choice are filled by position on each render: [undefined, P] becomes the first
   * of the latest periods and P. The defaults can thus move on with time, while a chosen period
   * stays. More periods are taken to exist as long as the list is as long as requested: if 40 are
   * offered and 33 come back, scrolling ends.
   */
  #content(device: Device) {
    const { capabilityId = '', reportType = '', stateName } = this.props.params;
    const { offered, chosen, replaced } = this.state;
    const periods = latestPeriods(this.#kind, offered);
    const compared = chosen.map((period, index) => period ?? periods[index]!);
    const textOf = ({ start, end }: Period) => getGraphReportDateRangeText(this.#kind, start, end);
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('ReportsComparisonTitle')}</SectionHeaderSmall>
        <div className="compared_reports">
          <ComparisonChart
            deviceId={device.id}
            periods={compared}
            timeFilter={this.#kind}
            reportType={reportType}
            capabilityId={capabilityId}
            stateName={stateName}
            autoRefresh={this.#refreshes(device, compared)}
            silent={isSilent(device)}
          />
        </div>
        {compared.map((period, index) => (
          <div key={titles[index]} {...tappable(() => this.setState({ replaced: index }))}>
            <ListItemLinkContent title={coreLocalise(titles[index])} description={textOf(period)} />
          </div>
        ))}
        {replaced >= 0 && (
          <ComparePeriodPicker
            title={coreLocalise(titles[replaced])}
            periods={periods.map((period) => ({
              id: period.start,
              label: textOf(period),
              active: period.start === compared[replaced]!.start,
              onChoose: () => this.#choose(period),
            }))}
            hasMore={periods.length === offered}
            loadMore={this.#loadMore}
            onClose={this.#close}
          />
        )}
      </>
    );
  }

  /**
   * A report is looked up only once there is a device, so finding one also proves that the device
   * can be passed on. The header shows the name of the device even if it has no such report.
   */
  override render() {
    const { capabilityId = '', stateName } = this.props.params;
    const { device } = this.state;
    const report = device && getReportForSelectedCapability(device, capabilityId, stateName);
    return (
      <>
        <Header localisedTitle={device?.config?.name} />
        <MainContentFrame>
          {report ? this.#content(device) : <ListItemMain title={coreLocalise('NoDataTag')} />}
        </MainContentFrame>
      </>
    );
  }
}

/** Another report has other periods. */
export const CompareReportsPage = (props: CompareReportsPageProps) => (
  <CompareReports
    key={Object.values(props.params).join('/')}
    {...props}
    present={usePresentStart(props.params.filter ?? '')}
  />
);
