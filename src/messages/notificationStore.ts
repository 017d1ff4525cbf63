import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { MessageRecord } from '../records/messageRecord.ts';

interface NotificationState {
  /** Oldest first. */
  notifications: MessageRecord[];
  /** The current route allows the banner. */
  visible: boolean;
}

/** Messages of the back end that don't take the whole screen. */
export class NotificationStore extends Store<NotificationState> {
  constructor() {
    super(() => ({ notifications: [], visible: false }), actions);
  }

  /** A message that is known already takes the place of its former record. */
  onNewNotification(message?: MessageRecord | MessageRecord[]): void {
    if (!message) return;
    const all = this.state.notifications.concat(message);
    this.setState({ notifications: [...new Map(all.map((record) => [record.message.id, record])).values()] });
  }

  onDeleteNotification(messageId?: string): void {
    if (!messageId) return;
    this.setState({
      notifications: this.state.notifications.filter(({ message }) => message.id !== messageId),
    });
  }

  onClearNotifications(): void {
    if (this.state.notifications.length) this.setState({ notifications: [] });
  }

  onRouteChanged({ pathname }: { pathname: string }): void {
    const routes: readonly string[] = staticConfig.generalStatic.EnableInAppNotification;
    const visible = routes.includes(pathname.split('/')[1] ?? '');
    if (visible !== this.state.visible) this.setState({ visible });
  }
}
