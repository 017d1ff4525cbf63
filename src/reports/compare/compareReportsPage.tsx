import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { phone } from '../../phone/phone.ts';
import { getReportForSelectedCapability } from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemLinkContent, ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { tappable } from '../../ui/tappable.ts';
import { getGraphReportDateRangeText, getStartDate } from '../reportPeriods.ts';
import { batchSize, type Period, periodsFrom, presentPeriod } from './comparedPeriods.ts';
import { ComparePeriodPicker } from './comparePeriodPicker.tsx';
import { ComparisonChart } from './comparisonChart.tsx';
import './compareReports.css';

interface CompareReportsPageProps {
  params: { capabilityId?: string; reportType?: string; filter?: string; stateName?: string };
}

interface CompareReportsPageState {
  /** On offer, newest first. */
  periods: Period[];
  chosen: Period[];
  hasMore: boolean;
  /** Which of the two is being chosen, else -1. */
  replaced: number;
}

const titles = ['ComparePeriod1', 'ComparePeriod2'];

/** Today and yesterday, this month and the same of last year, in one chart. */
class CompareReports extends PromiseTrackingPage<CompareReportsPageProps, CompareReportsPageState> {
  constructor(props: CompareReportsPageProps) {
    super(props);
    const periods = periodsFrom(this.#kind, presentPeriod(this.#kind));
    this.state = {
      periods,
      chosen: periods.slice(0, 2),
      hasMore: periods.length === batchSize,
      replaced: -1,
    };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Two periods read best on the long side.
    phone().screenOrientation?.unlock();
  }

  get #kind(): string {
    return this.props.params.filter ?? '';
  }

  #loadMore = () =>
    this.setState(({ periods }) => {
      const more = periodsFrom(this.#kind, periods.at(-1)!);
      return { periods: [...periods.slice(0, -1), ...more], hasMore: more.length === batchSize };
    });

  #close = () => this.setState({ replaced: -1 });

  #choose(period: Period): void {
    this.setState(({ chosen, replaced }) => ({ chosen: chosen.with(replaced, period), replaced: -1 }));
  }

  #refreshes(device: Device): boolean {
    const { capabilityId = '', stateName } = this.props.params;
    const report = getReportForSelectedCapability(device, capabilityId, stateName);
    const present = getStartDate(this.#kind);
    return report?.AutoRefresh === 'True' && this.state.chosen.some(({ start }) => start === present);
  }

  #content(device: Device) {
    const { capabilityId = '', reportType = '', stateName } = this.props.params;
    const { periods, chosen, hasMore, replaced } = this.state;
    const textOf = ({ start, end }: Period) => getGraphReportDateRangeText(this.#kind, start, end);
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('ReportsComparisonTitle')}</SectionHeaderSmall>
        <div className="compared_reports">
          <ComparisonChart
            deviceId={device.id}
            periods={chosen}
            timeFilter={this.#kind}
            reportType={reportType}
            capabilityId={capabilityId}
            stateName={stateName}
            autoRefresh={this.#refreshes(device)}
          />
        </div>
        {chosen.map((period, index) => (
          <div key={titles[index]} {...tappable(() => this.setState({ replaced: index }))}>
            <ListItemLinkContent title={coreLocalise(titles[index])} description={textOf(period)} />
          </div>
        ))}
        {replaced >= 0 && periods.length > 0 && (
          <ComparePeriodPicker
            title={coreLocalise(titles[replaced])}
            periods={periods.map((period) => ({
              id: period.start,
              label: textOf(period),
              active: period.start === chosen[replaced]!.start,
              onChoose: () => this.#choose(period),
            }))}
            hasMore={hasMore}
            loadMore={this.#loadMore}
            onClose={this.#close}
          />
        )}
      </>
    );
  }

  override render() {
    const { capabilityId = '', stateName } = this.props.params;
    const device = getDeviceByCapabilityId(capabilityId);
    const report = device && getReportForSelectedCapability(device, capabilityId, stateName);
    return (
      <>
        <PageHeader title={device?.config?.name}>
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />
        </PageHeader>
        <MainContentFrame>
          {report ? this.#content(device) : <ListItemMain title={coreLocalise('NoDataTag')} />}
        </MainContentFrame>
      </>
    );
  }
}

/** Another report has other periods. */
export const CompareReportsPage = (props: CompareReportsPageProps) => (
  <CompareReports key={Object.values(props.params).join('/')} {...props} />
);
