/*
 * Draws the log of what one capability of a device has reported, for the last 30 days or a single
 * day. ActivityList owns the entries and loads them, while ListReportControl owns the chosen
 * period and the scrolling: it calls #loadData, gets back a count, and asks #renderRow for the
 * rows by index. The entries are kept in fields and not in state, so a change to them draws
 * nothing by itself. After a pause the list still has its entries, and newer ones are fetched on
 * top.
 */
import { createRef } from 'react';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { day, dayjs } from '../../data/domain/time.ts';
import { getDeviceActivities, getDeviceActivityDatesSurvey } from '../../data/transport/dataOperations.ts';
import { log } from '../../log/log.ts';
import {
  convertVRCCTemperatureDataValues,
  getAllReportTypes,
  getReportForSelectedCapability,
} from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import type { DeviceActivity } from '../../records/reportRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { useToday } from '../../ui/today.ts';
import { getNetworkDate, getStartDate, toCalendarTime, toWindowBound } from '../reportPeriods.ts';
import { canceled, discriminantOf, loadPages } from '../reportRequests.ts';
import { changeDataWithJsFunction, getAltTextForTypeIcon, getReportsTypeIconName } from '../reportTexts.ts';
import { ReportTypeSelection } from '../reportTypeSelection.tsx';
import { getReportedTime, LatestReportValueRow } from './latestReportValueRow.tsx';
import { ListReportControl } from './listReportControl.tsx';

/**
 * Cannot be mistaken for a day, since those are whole multiples of a day's milliseconds.
 */
const last30Days = -1;
const pageSize = 10;
const startOfToday = () => getStartDate('24hour');
const thirtyDaysAgo = () => getNetworkDate(startOfToday() - 30 * day, '24hour');

/** The home's day on which something happened. */
const dayOf = (time: string) => Math.floor(toCalendarTime(dayjs.utc(time).valueOf(), '24hour') / day) * day;

const dates = new WeakMap<DeviceActivity, string | undefined>();

/** Read once: each page of a long list draws all rows before it anew. */
function dateOf(entry: DeviceActivity): string | undefined {
  if (!dates.has(entry)) dates.set(entry, getReportedTime(entry)?.format('YYYY-MM-DD'));
  return dates.get(entry);
}

/** Of what there is to load by now: a day may be over. */
function endOf(filter: number): string {
  // The last millisecond of the chosen day, or now if that is earlier. For a day that is over the
  // result stays the same, which tells componentDidMount that there is nothing newer to load.
  const end = filter === last30Days ? Infinity : toWindowBound(filter + day, '24hour') - 1;
  return new Date(Math.min(Date.now(), end)).toISOString();
}

interface ActivityListReportProps {
  device: Device;
  selectedCapability: string;
  selectedStateName?: string;
  showModal: boolean;
  onReportTypeUpdateHandler: (kind: string) => void;
}

type TimelyProps = ActivityListReportProps & { today: number };

interface ActivityListReportState {
  language: string;
  showModal: boolean;
  availableDates?: number[];
  datesFailed: boolean;
}

class ActivityList extends StoreConnectedPage<TimelyProps, ActivityListReportState> {
  /** The beginning of a day in the calendar of the windows, or the marker. */
  #filter = last30Days;
  /** As loaded: they tell the number of the next page. */
  #raw: DeviceActivity[] = [];
  /**
   * What is drawn: the loaded entries after conversion and without those lacking a time, so there
   * can be fewer than in #raw. Newer entries after a pause go here alone.
   */
  #records: DeviceActivity[] = [];
  #hasMore = true;
  /** Stays while pages are loaded, or new activities would push old ones onto the next. */
  #end = '';
  /** What has happened since is loaded after a pause. */
  #newest = '';
  #isBack = false;
  readonly #list = createRef<ListReportControl>();

  get #report() {
    const { device, selectedCapability, selectedStateName } = this.props;
    return getReportForSelectedCapability(device, selectedCapability, selectedStateName);
  }
  get #history() {
    const { device, selectedCapability, selectedStateName } = this.props;
    const capability = getCapability(selectedCapability);
    return {
      device,
      capabilityType: capability?.type,
      qualifier: discriminantOf(capability, this.#report),
      dataName: selectedStateName,
    };
  }

  constructor(props: TimelyProps) {
    super(props);
    Object.assign(this.state, { showModal: props.showModal, datesFailed: false });
    this.connect('application', ({ language }) => ({ language }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.#findDays();
    // Without rows but with more to come, the control and its list ask for the pages by
    // themselves.
    const isOnItsWay = this.#records.length === 0 && this.#hasMore;
    if (!this.hasRested || this.#newest === endOf(this.#filter) || isOnItsWay) return;
    // With rows, #loadNewer gets the entries since #newest. Without any, the flag stays false and
    // #loadPage begins anew. The ref is set by now because children mount first, and a failed load
    // has been logged in #loadData.
    this.#isBack = this.#records.length > 0;
    void this.#list.current!.loadMore().catch(() => {});
  }

  override componentDidUpdate({ showModal }: TimelyProps): void {
    if (showModal !== this.props.showModal) this.setState({ showModal: this.props.showModal });
  }

  #findDays = async (): Promise<void> => {
    this.setState({ datesFailed: false });
    try {
      const { records } = await this.whileHere(
        getDeviceActivityDatesSurvey({ ...this.#history, start: thirtyDaysAgo(), includeData: true }),
      );
      // With a home 300 minutes behind UTC, 2026-12-26T04:30Z becomes the beginning of December
      // 25. Several entries of one day give the same number repeatedly.
      this.setState({ availableDates: records.map(dayOf) });
    } catch (error) {
      log.debug('The days of an activity log are unknown', error);
      this.setState({ datesFailed: true });
    }
  };

  #begin(filter: number): void {
    this.#filter = filter;
    // A new array, not an emptied one: running requests hold the old one and see by comparing that
    // they are outdated.
    this.#raw = [];
    this.#records = [];
    this.#hasMore = true;
    this.#end = endOf(filter);
    this.#newest = this.#end;
    this.#isBack = false;
  }

  #request = (start: string, end: string, page: number): Promise<DeviceActivity[]> =>
    getDeviceActivities({ ...this.#history, start, end, page, pagesize: pageSize });

  #shown(activities: DeviceActivity[]): DeviceActivity[] {
    const { selectedCapability } = this.props;
    // Entries without a time are taken out here because LatestReportValueRow would draw nothing
    // for them, and the row after one would be compared with a day that nobody sees.
    const converted = convertVRCCTemperatureDataValues(activities, selectedCapability, this.#report);
    return changeDataWithJsFunction(this.#report, converted).filter(getReportedTime);
  }

  async #loadNewer(): Promise<void> {
    this.#isBack = false;
    const raw = this.#raw;
    const now = endOf(this.#filter);
    const isWanted = () => raw === this.#raw;
    const newer = await this.watch(
      loadPages(pageSize, async (page) => (await this.#request(this.#newest, now, page)) ?? [], isWanted),
    );
    // Moved on only after success, so after a failure the next pause starts from the same moment.
    // #raw is left alone: with 20 entries page 3 is next, and 10 newer ones in it would make that
    // page 4 and skip a page of the old range.
    this.#newest = now;
    this.#records.unshift(...this.#shown(newer));
  }

  async #loadPage(filter: number): Promise<void> {
    // #end is empty until the first #begin, which makes the very first call new even though the
    // filter already matches.
    const isNew = filter !== this.#filter || !this.#end;
    if (!isNew && this.#isBack) return this.#loadNewer();
    // Everything is loaded, and the control gets the present count without a request. If there are
    // no rows at all, the next line begins anew with a fresh end, so that a list without data can
    // still fill up.
    if (!isNew && !this.#hasMore && this.#records.length > 0) return;
    if (isNew || !this.#hasMore) this.#begin(filter);
    const start = filter === last30Days ? thirtyDaysAgo() : getNetworkDate(filter, '24hour');
    const raw = this.#raw;
    // 20 loaded entries give page 3. Full pages alone come before, as a shorter one ends the list;
    // if the last page is exactly full, one more request brings an empty one.
    const number = Math.floor(raw.length / pageSize) + 1;
    const page = (await this.watch(this.#request(start, this.#end, number))) ?? [];
    // Another day was chosen meanwhile.
    if (raw !== this.#raw) throw canceled;
    this.#hasMore = page.length === pageSize;
    raw.push(...page);
    this.#records.push(...this.#shown(page));
  }

  #loadData = async (filter: number) => {
    // The wait comes before #loadPage reads the length of #raw: two calls reading the same length
    // would ask for the same page twice.
    await this.whenAll();
    try {
      await this.#loadPage(filter);
      return { hasMore: this.#hasMore, currentCount: this.#records.length };
    } catch (error: any) {
      if (!error?.canceled) log.warn('Activities could not be loaded', error);
      return undefined;
    }
  };

  #renderRow = (index: number) => {
    const { device, today, selectedCapability, selectedStateName } = this.props;
    const [before, record] = [this.#records[index - 1], this.#records[index]];
    if (!record) return null;
    return (
      <LatestReportValueRow
        key={index}
        reportData={record}
        beginsDay={!before || dateOf(before) !== dateOf(record)}
        device={device}
        today={today}
        language={this.state.language}
        selectedCapability={selectedCapability}
        selectedStateName={selectedStateName}
      />
    );
  };

  #openChooser = () => this.setState({ showModal: true });
  #closeChooser = () => this.setState({ showModal: false });
  #chooseKind = (kind: string) => {
    this.#closeChooser();
    this.props.onReportTypeUpdateHandler(kind);
  };

  /**
   * The selectedDate given to the control is a constant, just the period to begin with. The chosen
   * one lives in the control, and drawing again does not set it back.
   */
  override render() {
    const { device, selectedCapability, selectedStateName } = this.props;
    const kinds = getAllReportTypes(device, selectedCapability, selectedStateName) ?? [];
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('ReportsDetailTitle')}</SectionHeaderSmall>
        <ListReportControl
          ref={this.#list}
          selectedDate={last30Days}
          last30Days={last30Days}
          availableDates={this.state.availableDates}
          retryDates={this.state.datesFailed ? this.#findDays : undefined}
          loadData={this.#loadData}
          renderRow={this.#renderRow}
          selection={
            kinds.length > 0 && (
              <button type="button" className="button_icon" onClick={this.#openChooser}>
                <SvgIcon iconName={getReportsTypeIconName('list')} altText={getAltTextForTypeIcon('list')} />
              </button>
            )
          }
        >
          <ReportTypeSelection
            device={device}
            selectedCapability={selectedCapability}
            selectedStateName={selectedStateName}
            reportType="list"
            showModal={this.state.showModal}
            onReportTypeUpdateHandler={this.#chooseKind}
            updateShowModalHandler={this.#closeChooser}
          />
        </ListReportControl>
      </>
    );
  }
}

/** The activity log of one capability, newest first. */
export const ActivityListReport = (props: ActivityListReportProps) => (
  <ActivityList {...props} today={useToday()} />
);
