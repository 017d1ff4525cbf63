/*
 * Lists the messages of the home, newest first, and grows in steps while the user scrolls. The
 * message store supplies the records, the page sorts them and cuts them to count, and each row
 * draws itself from one record. Rows are memoised, so what changes without a new record, such as
 * the day or names in the home, has to reach them through their hooks. Leaving the page clears the
 * waiting notifications.
 */
import { sortBy } from 'es-toolkit';
import { memo } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { dayjs } from '../data/domain/time.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Link } from '../ui/link.tsx';
import { InfiniteScroll } from '../ui/lists/infiniteScroll.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { Markup } from '../ui/markup.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { MainContentPendingAnimation } from '../ui/pages/progress.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useToday } from '../ui/today.ts';
import { useHome } from '../ui/useHome.tsx';
import { getTimeLabel } from './messageHelpers.ts';
import { getMessageText } from './messageText.ts';
import './messageListPage.css';

interface State {
  /** Newest first. */
  messages: MessageRecord[];
  /** So many of them are shown. */
  count: number;
  /**
   * Once true it stays true for the life of the page, even if the store reports false again.
   */
  isLoaded: boolean;
  language: string;
}

const { languageFormatForMessages, messageClasses, System } = staticConfig.generalStatic;
/**
 * With 25 messages count goes from 0 to 10, 20 and 30; the slice then gives all 25, and hasMore
 * turns false.
 */
const step = 10;

/** Text without an offset counts as UTC, whatever form the sender has chosen. */
const momentOf = ({ message }: MessageRecord) => dayjs.utc(message.timestamp);

/** The hour is enough for what came today. */
function timeOf(record: MessageRecord, today: number): string | undefined {
  const { hour, date } = languageFormatForMessages[languageService.getCurrentLanguage()]!;
  // A message from exactly the start of today still counts as today's and shows its hour.
  const isOfToday = !momentOf(record).isBefore(today);
  return getTimeLabel(record.message.timestamp, isOfToday ? hour : date);
}

/** Drawn once a day in each language, and when a name in the home has changed: the list grows without drawing anew what it shows already. */
const MessageRow = memo(function MessageRow({ record }: { record: MessageRecord }) {
  const { id, read, class: messageClass } = record.message;
  const today = useToday();
  useHome();
  // The alert look goes with the unread state: once read, an alert is drawn like any other
  // message.
  const isAlert = !read && messageClass === messageClasses.ALERT;
  const marks = [
    coreLocalise(read ? 'Accessibility_Message_Read' : 'Accessibility_Message_Unread'),
    ...(isAlert ? [coreLocalise('Accessibility_Message_Alert')] : []),
  ];
  return (
    <Link to={`/messages/${id}`} className="list_item_tap">
      <div className={classes('list_item linked message_row', read ? 'read' : 'unread', isAlert && 'alert')}>
        <div className="message_title">
          {isAlert && <SvgIcon iconName={System.Error} />}
          <RowTitle>
            <Markup as="span" text={getMessageText(record, 'Title')} withoutLinks />
          </RowTitle>
          <time>{timeOf(record, today)}</time>
        </div>
        <Markup as="p" text={getMessageText(record, 'Body')} withoutLinks />
        <span className="only_heard">{marks.join(' ')}</span>
      </div>
    </Link>
  );
});

/** What the home had to say. */
export class MessageListPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    // Has to come before the connection to the messages, whose selector reads count: an undefined
    // count would make Math.min give NaN.
    Object.assign(this.state, { count: 0 });
    // Sorting makes a new array and leaves the store's own order alone; messages of the same
    // moment keep the order they have there. The count is cut to the number of messages, so after
    // deletions it can't run ahead: 30 with 12 left becomes 12, and later arrivals are added by
    // scrolling.
    this.connect('message', ({ messages, isLoaded }) => ({
      // "No messages" stands over a pause, until there is one.
      isLoaded: isLoaded || this.state.isLoaded,
      messages: sortBy(messages, [(record) => -momentOf(record).valueOf()]),
      count: Math.min(this.state.count, messages.length),
    }));
    this.connect('application', ({ language }) => ({ language }), ifChanged);
  }

  /** What waits to be announced has been seen here. What comes while the page rests has not. */
  override componentWillUnmount(): void {
    actions.clearNotifications();
    super.componentWillUnmount();
  }

  /**
   * Counts from the state at the time of the update, so two calls in quick succession add two
   * steps.
   */
  #showMore = () => this.setState(({ count }) => ({ count: count + step }));

  override render() {
    const { messages, count, isLoaded, language } = this.state;
    // Used only while there are no messages. Records that are here before loading has finished are
    // listed at once.
    const nothing = isLoaded ? (
      <NoticePage picture={<SvgIcon iconName={System.Message} />} title={coreLocalise('NoMessages')} />
    ) : (
      <MainContentPendingAnimation />
    );
    // The language is the key of the row list, so a change of language mounts all rows anew. Their
    // records stay the same, and memo alone would give them no reason to draw their texts again.
    return (
      <>
        <PageHeader title={coreLocalise('MessagesTag')}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          {messages.length > 0 ? (
            <InfiniteScroll hasMore={count < messages.length} loadMore={this.#showMore}>
              <RowList key={language}>
                {messages.slice(0, count).map((record) => (
                  <MessageRow key={record.message.id} record={record} />
                ))}
              </RowList>
            </InfiniteScroll>
          ) : (
            nothing
          )}
        </MainContentFrame>
      </>
    );
  }
}
