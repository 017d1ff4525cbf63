import { omit } from 'es-toolkit';
import type { ReactNode } from 'react';
import { CameraThumbnailStrip } from '../cameras/cameraThumbnailStrip.tsx';
import { staticConfig } from '../config/staticConfig.ts';
import {
  getCapabilityByDeviceIdAndCapabilityType,
  getDeviceCapabilityArray,
} from '../data/domain/capabilityHelpers.ts';
import { getDeviceCapabilityWithState } from '../data/domain/capabilityReportLookups.ts';
import { getCapabilityStateByName, getPropertyStateValue } from '../data/domain/capabilityStateHelpers.ts';
import { getShcConfig } from '../data/domain/shcDeviceHelpers.ts';
import { dayjs } from '../data/domain/time.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getDeviceActivities } from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import { getDefaultReportForDevice, getReportsForDevice } from '../plugins/deviceReports.ts';
import {
  convertVRCCTemperatureDataValues,
  findDefaultReportType,
  getDefaultPeriod,
  getReportTitle,
} from '../plugins/reportDefinitions.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type { DeviceActivity, ReportDefinition } from '../records/reportRecords.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Link } from '../ui/link.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { MainContentWithSides } from '../ui/pages/pageElements.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useToday } from '../ui/today.ts';
import { useSilence } from '../ui/useHome.tsx';
import type { ReportChartOptions } from './chart/chartOptions.ts';
import { ReportChart } from './chart/reportChart.tsx';
import { getGraphChartOptions, toDataItem } from './graph/graphChartOptions.ts';
import { LatestReportValueRow } from './list/latestReportValueRow.tsx';
import { getEndDate, getStartDate } from './reportPeriods.ts';
import { canceled, discriminantOf, loadReportRecords } from './reportRequests.ts';
import {
  cancelTimeout,
  changeDataWithJsFunction,
  convertLastActivityToReportData,
  setTimeoutForActivities,
  setTimeoutForRefresh,
} from './reportTexts.ts';
import './deviceReportPanel.css';

export interface DeviceReportPanelProps {
  deviceId: string;
  /** The device is a meter: its readings are shown in place of its activities. */
  useUtility?: boolean;
  isCamera?: boolean;
  /** Without heading and link, which the reports screen has itself. */
  inReportsPage?: boolean;
  themeType?: string;
  showTooltip?: boolean;
}

/** With the beginning of the present day, and whether the device is silent. */
type TimelyProps = DeviceReportPanelProps & { today: number; silent: boolean };

/** What the panel shows of a device. */
interface Subject {
  device: Device;
  report: ReportDefinition;
  capability: CapabilityConfig;
  kind: string;
}

interface DeviceReportPanelState {
  language: string;
  subject?: Subject;
  pending: boolean;
  /** Of a list: the latest entry, or none that counts. */
  latest?: DeviceActivity[];
  chart?: ReportChartOptions;
}

/** Neither the device nor the central unit may keep its activities to itself. */
function isReportEnabled(device: Device): boolean {
  const isLogged = getDeviceCapabilityArray(device.id).some(({ config }) => config?.activityLogActive);
  return isLogged && Boolean(getShcConfig()?.activityLogEnabled) && getReportsForDevice(device) !== undefined;
}

function subjectOf({ deviceId, useUtility }: DeviceReportPanelProps): Subject | undefined {
  const device = entityCache.devices.get(deviceId);
  const declared = device && isReportEnabled(device) ? getDefaultReportForDevice(device) : undefined;
  const report = declared && !useUtility ? omit(declared, ['DataSource']) : declared;
  const capability = report && getCapabilityByDeviceIdAndCapabilityType(deviceId, report.PropertyType);
  const kind = findDefaultReportType(report);
  return device && report && capability && kind ? { device, report, capability, kind } : undefined;
}

/** What the capability is worth now, if that is something to tell. */
function latestKnown({ device, report, capability }: Subject): DeviceActivity[] | undefined {
  const states = getDeviceCapabilityWithState(device.id, capability.capabilityId)?.state;
  const state = report.StateName
    ? getCapabilityStateByName(states, report.StateName)
    : states?.find(({ stateEntity }) => getPropertyStateValue(stateEntity)?.lastChanged);
  const activities = state && convertLastActivityToReportData(state, report, device);
  // A state that has never changed has no time. After a power cut, clocks begin in 1970. The log may know when it was.
  const dated = activities?.filter(({ eventTime }) => dayjs.utc(eventTime).year() > 1970);
  const known = dated && changeDataWithJsFunction(report, dated);
  return known?.length ? known : undefined;
}

class ReportPanel extends StoreConnectedPage<TimelyProps, DeviceReportPanelState> {
  #slowTimer?: ReturnType<typeof setTimeout>;
  #refreshTimer?: ReturnType<typeof setTimeout>;
  /** What was begun last; answers to earlier requests change nothing any more. */
  #run?: object;

  constructor(props: TimelyProps) {
    super(props);
    Object.assign(this.state, this.#beginning());
    this.connect('application', ({ language }) => ({ language }));
    this.observe('capabilityState', ({ capabilityId }) => {
      const { subject } = this.state;
      // Without an id, any may have changed.
      const isConcerned = !capabilityId || capabilityId === subject?.capability.capabilityId;
      if (subject?.kind === 'list' && isConcerned) this.#start();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#start();
  }

  override componentDidUpdate({ deviceId, today, silent }: TimelyProps): void {
    if (deviceId !== this.props.deviceId) this.setState(this.#beginning(), () => this.#start());
    // The chart of another day, or one that goes on to the present.
    else if (today !== this.props.today || silent !== this.props.silent) this.#start();
  }

  override componentWillUnmount(): void {
    this.#stop();
    super.componentWillUnmount();
  }

  #beginning(): Omit<DeviceReportPanelState, 'language'> {
    const subject = subjectOf(this.props);
    const latest = subject?.kind === 'list' ? latestKnown(subject) : undefined;
    const pending = subject !== undefined && subject.kind !== 'gallery' && !latest;
    return { subject, latest, pending, chart: undefined };
  }

  #stop(): void {
    this.#run = undefined;
    cancelTimeout(this.#slowTimer);
    cancelTimeout(this.#refreshTimer);
  }

  /** What is shown stays until there is something newer. */
  #start(): void {
    this.#stop();
    const subject = subjectOf(this.props);
    this.setState({ subject });
    if (!subject || subject.kind === 'gallery') return;
    this.#slowTimer = setTimeoutForActivities(() => {
      this.setStateIfMounted({ pending: false });
      log.error("Getting activity request takes too long to process, it's timed out.");
    });
    void (subject.kind === 'list' ? this.#loadLatest(subject) : this.#loadChart(subject));
  }

  async #loadLatest(subject: Subject): Promise<void> {
    const known = latestKnown(subject);
    if (known) this.#show({ latest: known });
    else await this.#load((isWanted) => this.#findLatest(subject, isWanted));
  }

  /** Shows what the work gives, unless it was overtaken. */
  async #load(
    work: (isWanted: () => boolean) => Promise<Pick<DeviceReportPanelState, 'latest' | 'chart'>>,
  ): Promise<void> {
    const run = (this.#run = {});
    const isWanted = () => this.#run === run;
    try {
      const shown = await this.watch(work(isWanted));
      if (isWanted()) this.#show(shown);
    } catch (error: any) {
      if (!isWanted() || error?.canceled) return;
      log.debug('The report of a device could not be loaded', error);
      this.#show({});
    }
  }

  #show(shown: Pick<DeviceReportPanelState, 'latest' | 'chart'>): void {
    cancelTimeout(this.#slowTimer);
    this.setState({ ...shown, pending: false });
  }

  /** Searches the log for the last entry that counts. */
  async #findLatest(
    { device, report, capability }: Subject,
    isWanted: () => boolean,
  ): Promise<{ latest: DeviceActivity[] }> {
    // Some entries may be left out, by their value or by the plug-in.
    const pagesize = report.Display || report.DataFunction ? 10 : 1;
    const qualifier = discriminantOf(capability, report);
    for (let page = 1; ; page++) {
      const answer = await getDeviceActivities({
        device,
        capabilityType: capability.type,
        qualifier,
        dataName: report.StateName,
        page,
        pagesize,
      });
      if (!isWanted()) throw canceled;
      const entries: DeviceActivity[] = changeDataWithJsFunction(report, answer ?? []);
      const found = entries.find(({ dataValue }) => dataValue || !report.Display);
      // Whether the log goes on is told by the answer itself.
      if (found || (answer?.length ?? 0) < pagesize) return { latest: found ? [found] : [] };
    }
  }

  async #loadChart(subject: Subject): Promise<void> {
    await this.#load((isWanted) => this.#makeChart(subject, isWanted));
    const { report } = subject;
    if (!this.#run || this.state.subject !== subject) return;
    const refresh = () => void this.#loadChart(subject);
    // Here any value counts, "False" too.
    this.#refreshTimer = setTimeoutForRefresh(refresh, Boolean(report.AutoRefresh), this.#refreshTimer);
  }

  async #makeChart(
    { device, report, capability, kind }: Subject,
    isWanted: () => boolean,
  ): Promise<{ chart?: ReportChartOptions }> {
    const period = getDefaultPeriod(report, kind);
    const [start, end] = [getStartDate(period), getEndDate(period)];
    const request = { device, capability, report, kind, period, start, end };
    const records = await loadReportRecords(request, isWanted);
    const selection = { capabilityId: capability.capabilityId, stateName: report.StateName };
    const item = toDataItem(device, selection, report, records, getReportTitle(report, device), kind);
    const options = getGraphChartOptions({
      device,
      // The full report may hide the values at its side: it has a strip to read them.
      items: [{ ...item, report: omit(report, ['DisableYAxis']) }],
      selections: [selection],
      kind,
      period,
      start,
      end,
    });
    const { themeType, showTooltip } = this.props;
    return {
      chart: options && {
        ...options,
        chart: { ...options.chart, height: 150 },
        buttonChart: false,
        hideTooltip: !showTooltip,
        themeType,
      },
    };
  }

  /** The heading and the way to the full report, which the reports screen has itself. */
  #framed(content: ReactNode) {
    const { deviceId, inReportsPage } = this.props;
    const { subject } = this.state;
    if (inReportsPage || !subject) return content;
    const isGallery = subject.kind === 'gallery';
    const title = isGallery
      ? coreLocalise('ImageArchiveTag')
      : getReportTitle(subject.report, subject.device);
    return (
      <section>
        <SectionHeaderSmall>{coreLocalise('ReportsTag')}</SectionHeaderSmall>
        <Link to={`/deviceReport/${deviceId}`} className="list_item_tap">
          <div className="list_item linked device_report">
            <MainContentWithSides action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}>
              <RowTitle>{title}</RowTitle>
            </MainContentWithSides>
            {!isGallery && content}
          </div>
        </Link>
        {isGallery && content}
      </section>
    );
  }

  override render() {
    const { deviceId, isCamera, inReportsPage, today } = this.props;
    const { subject, pending, latest, chart } = this.state;
    if (!subject) return null;
    if (pending) {
      // Window sensors answer at once.
      if (subject.device.type.toLowerCase().includes('dzl')) return null;
      return this.#framed(
        <div className={classes('report_pending', subject.kind !== 'list' && 'chart')}>
          <InlinePendingAnimation />
        </div>,
      );
    }
    if (subject.kind === 'gallery') {
      return isCamera
        ? this.#framed(<CameraThumbnailStrip deviceId={deviceId} inReportsPage={inReportsPage} />)
        : null;
    }
    if (latest)
      return this.#framed(<DeviceReportListSummary subject={subject} latest={latest} today={today} />);
    return this.#framed(
      chart ? (
        <div className="graph_report">
          <ReportChart options={chart} />
        </div>
      ) : (
        // The way to the full report stays: there it can be asked for again.
        <MainContentWithSides>{coreLocalise('ReportFailedTag')}</MainContentWithSides>
      ),
    );
  }
}

/** The default report of a device in a small space: its latest value, a chart of the present or pictures. */
export const DeviceReportPanel = (props: DeviceReportPanelProps) => (
  <ReportPanel {...props} today={useToday()} silent={useSilence(props.deviceId)} />
);

/** The latest value of a list. */
function DeviceReportListSummary({
  subject: { device, report, capability },
  latest,
  today,
}: {
  subject: Subject;
  latest: DeviceActivity[];
  today: number;
}) {
  const { capabilityId } = capability;
  const [entry] = convertVRCCTemperatureDataValues(latest, capabilityId, report);
  if (!entry) return <MainContentWithSides action="?">{coreLocalise('NoDataTag')}</MainContentWithSides>;
  return (
    <LatestReportValueRow
      reportData={entry}
      device={device}
      today={today}
      selectedCapability={capabilityId}
      selectedStateName={report.StateName}
      inReportSummary
    />
  );
}
