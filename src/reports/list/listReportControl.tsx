/*
 * Shows rows that the owner loads and draws, and lets the user choose their period. The control
 * keeps the period, a count and whether more is to come: it calls loadData for the first rows and
 * again for further ones, and renderRow for the indexes below the count. #loadFirst replaces the
 * list with a pending sign, loadMore lets it grow, and both hand their result to #show. If the
 * days cannot be loaded, the filter gives way to a retry notice.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { currentFormats } from '../../data/domain/shcTimeHelpers.ts';
import { day, dayjs } from '../../data/domain/time.ts';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InfiniteScroll } from '../../ui/lists/infiniteScroll.tsx';
import { ListItemMain, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { ChoiceOverlay } from '../choiceOverlay.tsx';
import { ReportFailedNotice } from '../reportFailedNotice.tsx';
import { usePresentStart } from '../reportPeriods.ts';
import { ListReportFilter } from './listReportFilter.tsx';
import '../reportFilter.css';

const { languageFormatForMessages, System } = staticConfig.generalStatic;

interface LoadedRows {
  /** All rows there are now. */
  currentCount: number;
  hasMore: boolean;
}

export interface ListReportControlProps {
  /** Loads the first rows of a date, or the next ones. Nothing after a failure. */
  loadData: (selectedDate: number) => Promise<LoadedRows | undefined>;
  renderRow: (index: number) => ReactNode;
  /** Beginnings of the home's days, as if its clock showed UTC. */
  availableDates?: number[];
  /** The days could not be loaded: asks for them again. */
  retryDates?: () => void;
  /**
   * The period to begin with, and a new one to load when it changes. What the user chooses is kept
   * in the state instead.
   */
  selectedDate: number;
  /** Stands for the last 30 days. */
  last30Days: number;
  /** Ends the row of the filter. */
  selection?: ReactNode;
  children?: ReactNode;
}

interface ListReportControlState {
  language: string;
  showFilter: boolean;
  pending: boolean;
  failed: boolean;
  count: number;
  hasMore: boolean;
  selectedDate: number;
}

/** The period of the rows. "The last 30 days" move on at midnight. */
function ShownPeriod({
  selectedDate,
  last30Days,
}: Pick<ListReportControlProps, 'selectedDate' | 'last30Days'>) {
  const today = usePresentStart('24hour');
  const language = languageService.getCurrentLanguage();
  // Days are given as if the home's clock showed UTC, so they are written in UTC; the browser's
  // own zone could move them to the day before.
  const write = (time: number, format: string) => dayjs.utc(time).locale(language).format(format);
  if (selectedDate !== last30Days) return write(selectedDate, languageFormatForMessages[language]!.date);
  // With today at December 26, 2026 this gives Nov 26 - Dec 26, 2026: the year stands once, at the
  // end.
  const { dateWithoutYear, date } = currentFormats();
  return `${write(today - 30 * day, dateWithoutYear)} - ${write(today, date)}`;
}

/** Rows that come page by page, of one day or of the last 30. */
export class ListReportControl extends StoreConnectedPage<ListReportControlProps, ListReportControlState> {
  #isLoadingMore = false;

  constructor(props: ListReportControlProps) {
    super(props);
    const { selectedDate } = props;
    Object.assign(this.state, {
      showFilter: false,
      pending: true,
      failed: false,
      count: 0,
      hasMore: true,
      selectedDate,
    });
    // render does not read the language, but the change of state draws the texts and the period
    // anew.
    this.connect('application', ({ language }) => ({ language }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { pending, failed, selectedDate } = this.state;
    // Rows that are there stay over a pause.
    if (pending || failed) void this.#loadFirst(selectedDate);
  }

  override componentDidUpdate(before: ListReportControlProps): void {
    const { selectedDate } = this.props;
    // Skips a date that is shown already, for instance because the user chose it before the owner
    // passed it.
    if (selectedDate !== before.selectedDate && selectedDate !== this.state.selectedDate) {
      void this.#loadFirst(selectedDate);
    }
  }

  async #loadFirst(selectedDate: number): Promise<void> {
    // Gives up the requests of the period before. The flag is cleared along with them, or loadMore
    // could do nothing for the new list.
    this.cancelAll();
    this.#isLoadingMore = false;
    this.setState({ selectedDate, pending: true, failed: false });
    try {
      const rows = await this.whileHere(this.props.loadData(selectedDate));
      if (rows) this.#show(rows);
      else this.setState({ pending: false, failed: true });
    } catch (error) {
      log.warn('The first rows of a list could not be loaded', error);
      this.setState({ pending: false, failed: true });
    }
  }

  #show({ currentCount, hasMore }: LoadedRows): void {
    this.setState({ pending: false, count: currentCount, hasMore });
  }

  /** A failure goes on to the list, which then waits for the next scroll. */
  loadMore = async (): Promise<void> => {
    // The scrolling list calls this, and so may the owner after a pause; a call during another one
    // ends without loading.
    if (this.#isLoadingMore) return;
    this.#isLoadingMore = true;
    try {
      const rows = await this.watch(this.props.loadData(this.state.selectedDate));
      if (!rows) throw new Error('There is no answer');
      this.#show(rows);
    } finally {
      this.#isLoadingMore = false;
    }
  };

  /**
   * This day is the beginning of a day or the marker, not the length imported above. Choosing the
   * same one again also loads, which serves as a retry after a failure.
   */
  #choose = ({ day }: { day: number }) => {
    this.setState({ showFilter: false });
    void this.#loadFirst(day);
  };

  #closeFilter = () => this.setState({ showFilter: false });

  #rows(): ReactNode {
    const { pending, failed, count, hasMore, selectedDate } = this.state;
    // The order counts: while pending or failed, count and hasMore still have the values of the
    // period before.
    if (pending) return <MainContentPendingAnimation />;
    if (failed) return <ReportFailedNotice onRetry={() => void this.#loadFirst(selectedDate)} />;
    // Everything may have been filtered out so far.
    if (count === 0 && !hasMore) return <ListItemMain title={coreLocalise('NoDataTag')} />;
    // A new period gets a list of its own through the key, so nothing of the old scrolling is
    // carried over. With a count of 0 the list has no rows yet but can still ask for the next
    // page.
    return (
      <InfiniteScroll
        key={selectedDate}
        hasMore={hasMore}
        loadMore={this.loadMore}
        loader={<ListItemPendingAnimation />}
      >
        {Array.from({ length: count }, (_, index) => this.props.renderRow(index))}
      </InfiniteScroll>
    );
  }

  override render() {
    const { availableDates, retryDates, last30Days, selection, children } = this.props;
    // showFilter stays true when retryDates goes away, so the open notice turns into the filter
    // without another click.
    const { showFilter, selectedDate } = this.state;
    return (
      <>
        <div className="report_filter">
          <span className="report_filter_name">{coreLocalise('ShowingText')}</span>
          <button type="button" className="report_period" onClick={() => this.setState({ showFilter: true })}>
            <ShownPeriod selectedDate={selectedDate} last30Days={last30Days} />
            <SvgIcon iconName={System.Next} />
          </button>
          {selection}
        </div>
        {this.#rows()}
        {showFilter && retryDates && (
          <ChoiceOverlay
            title={coreLocalise('ShowingText')}
            choices={[]}
            onClose={this.#closeFilter}
            around={() => <ReportFailedNotice onRetry={retryDates} />}
          />
        )}
        {showFilter && !retryDates && (
          <ListReportFilter
            dates={availableDates}
            selectedDate={selectedDate}
            last30Days={last30Days}
            onFiltered={this.#choose}
            onClosed={this.#closeFilter}
          />
        )}
        {children}
      </>
    );
  }
}
