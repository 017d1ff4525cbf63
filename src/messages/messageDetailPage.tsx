/*
 * Shows a single message, found in the message store by the id in the page's address, with its
 * text and its buttons. Every mount and update passes through #takeIn, which marks the message as
 * read or, if it turns out not to exist, gives way to the list. If a message that was shown leaves
 * the store, the page goes back. A press on a button is handed to doAction.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { Markup } from '../ui/markup.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { MainContentPendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { doAction, getLocalisedString, getTimeLabel } from './messageHelpers.ts';
import { getMessageText } from './messageText.ts';
import { markAsRead } from './readMarks.ts';
import './messageDetailPage.css';

interface MessageDetailPageProps {
  params: { messageId?: string };
}

/**
 * A missing message means "not here yet" while isLoaded is false, and "does not exist" once it is
 * true.
 */
interface State {
  message?: MessageRecord;
  isLoaded: boolean;
  language: string;
}

const { languageFormatForMessages, MEDIUM_TIMEOUT } = staticConfig.generalStatic;

/** One message with what can be done about it. */
export class MessageDetailPage extends StoreConnectedPage<MessageDetailPageProps, State> {
  #wasShown = false;

  constructor(props: MessageDetailPageProps) {
    super(props);
    this.connect('message', ({ messages, isLoaded }) => ({
      isLoaded,
      message: messages.find(({ message }) => message.id === props.params.messageId),
    }));
    this.connect('application', ({ language }) => ({ language }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#takeIn();
    // Nobody may ever tell whether it is there.
    this.defer(() => this.setState({ isLoaded: true }), MEDIUM_TIMEOUT);
  }

  override componentDidUpdate(_props: unknown, before: State): void {
    // Only a record that was here before and is gone now leads back. If there was none before
    // either, the page may still be waiting, and #takeIn decides.
    if (before.message && !this.state.message) this.goBack();
    else this.#takeIn();
  }

  /** Marks the message as read as soon as its record is here, and only once: the mark itself changes the record. */
  #takeIn(): void {
    const { message, isLoaded } = this.state;
    // Without a record this waits for isLoaded, which comes from the store or from the timeout set
    // on mounting.
    if (this.#wasShown || (!message && !isLoaded)) return;
    // Set before the mark, since the changed record brings another update and leads here again.
    this.#wasShown = true;
    if (message) void markAsRead(message.message);
    // An old address: its message was deleted. A pause in this very moment must not leave the page empty.
    else setTimeout(() => NavigationHistoryCache.giveWayTo('/messages'));
  }

  override render() {
    const { message: record, isLoaded, language } = this.state;
    const back = <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />;
    if (!record) {
      return (
        <>
          <PageHeader title={coreLocalise('MessagesTag')}>{back}</PageHeader>
          {!isLoaded && <MainContentPendingAnimation />}
        </>
      );
    }
    // Only an explicit false hides a button; one that says nothing about it is shown. A message
    // without actions gets an empty list and no button area.
    const buttons = (record.metaData.Actions ?? []).filter(
      ({ ShowActionInMessageCentre }) => ShowActionInMessageCentre !== false,
    );
    return (
      <>
        <PageHeader title={<Markup as="span" text={getMessageText(record, 'Title')} />}>{back}</PageHeader>
        <MainContentFrame>
          <SectionHeaderSmall>
            {getTimeLabel(record.message.timestamp, languageFormatForMessages[language]!.dateHour)}
          </SectionHeaderSmall>
          <ListItemMain>
            <Markup className="message_text" text={getMessageText(record, 'Body')} />
          </ListItemMain>
          {buttons.length > 0 && (
            <div className="message_actions">
              {buttons.map((button, index) => (
                <Button
                  key={index}
                  look={index > 0 ? 'secondary' : 'main'}
                  onClick={(event) => {
                    event.stopPropagation();
                    // The true reaches the button's OnAction as its second argument, telling it
                    // that the press came from the message pages.
                    doAction(button, record, true);
                  }}
                >
                  {getLocalisedString(record, button.Name)}
                </Button>
              ))}
            </div>
          )}
        </MainContentFrame>
      </>
    );
  }
}
