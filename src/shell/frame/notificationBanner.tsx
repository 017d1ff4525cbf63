/*
 * Shows the notifications of the 'notification' store as one banner and clears them after a
 * timeout. The store drives both halves: connect copies its state for rendering, and observe
 * restarts the timer. Closing, opening and the buttons of a message all end in clearNotifications,
 * which empties the banner through the same store.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { doAction, getLocalisedString } from '../../messages/messageHelpers.ts';
import { getMessageText } from '../../messages/messageText.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import type { MessageRecord } from '../../records/messageRecord.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { classes } from '../../ui/classes.ts';
import { Markup } from '../../ui/markup.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { Banner } from './banner.tsx';

interface BannerState {
  visible: boolean;
  notifications: MessageRecord[];
}

/** News that doesn't take the whole screen. It leaves by itself some time after the last change. */
export class NotificationBanner extends StoreConnectedPage<{ path: string }, BannerState> {
  constructor(props: { path: string }) {
    super(props);
    this.connect('notification', ({ visible, notifications }) => ({ visible, notifications }));
    this.observe('notification', () => this.#wait());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Notifications may already be in the store before this mounts, and no change would then start
    // the timer.
    this.#wait();
  }

  /**
   * Each change drops the running timer before a new one starts, so the full timeout counts from
   * the last change. It reads the store itself, so it doesn't depend on this.state being up to
   * date.
   */
  #wait(): void {
    const { visible, notifications } = getStore('notification').state;
    // On a page without banners they wait for the next one that allows them.
    this.cancelAll();
    if (!visible || notifications.length === 0) return;
    this.defer(() => actions.clearNotifications(), staticConfig.generalStatic.SHORT_TIMEOUT);
  }

  /**
   * Clears the whole list, not just the message on show.
   */
  #close = () => {
    this.cancelAll();
    actions.clearNotifications();
  };

  #open = () => {
    this.#close();
    this.goTo('/messages');
  };

  override render() {
    const { visible, notifications } = this.state;
    // An empty list leaves first undefined, and nothing is drawn. One record is shown in full;
    // with three, others holds two and the summary's title starts with 3, since it counts the
    // whole list.
    const [first, ...others] = notifications;
    if (!visible || !first) return null;
    if (others.length > 0) {
      return (
        <Banner
          className="summary"
          icon={staticConfig.generalStatic.System.Message}
          title={`${notifications.length} ${coreLocalise('InAppNotificationNewNotification')}`}
          onOpen={this.#open}
          onClose={this.#close}
        />
      );
    }
    // The key gives each message a boundary of its own, so a state kept for one doesn't carry over
    // to the next.
    return (
      <PluginBoundary key={first.message.id}>
        <MessageBanner record={first} onOpen={this.#open} onClose={this.#close} />
      </PluginBoundary>
    );
  }
}

interface MessageBannerProps {
  record: MessageRecord;
  onOpen: () => void;
  onClose: () => void;
}

function MessageBanner({ record, onOpen, onClose }: MessageBannerProps) {
  // Every class other than MESSAGE gets the warning look and the error icon.
  const isNews = record.message.class === staticConfig.generalStatic.messageClasses.MESSAGE;
  return (
    <Banner
      className={classes(!isNews && 'warning')}
      icon={`GR_Icons_System_${isNews ? 'message' : 'general_error'}`}
      title={<Markup as="span" text={getMessageText(record, 'Title')} />}
      text={getMessageText(record, 'Body')}
      onOpen={onOpen}
      onClose={onClose}
    >
      {record.metaData.Actions?.map((action, index) => (
        <Button
          key={action.Name}
          look={index > 0 ? 'secondary' : 'main'}
          onClick={(event) => {
            // Keeps the click from bubbling to handlers around the button, which could otherwise
            // treat it as a click on the banner.
            event.stopPropagation();
            // The banner goes before the action runs; record is still at hand here, as it came in
            // as a prop.
            onClose();
            doAction(action, record);
          }}
        >
          {getLocalisedString(record, action.Name)}
        </Button>
      ))}
    </Banner>
  );
}
