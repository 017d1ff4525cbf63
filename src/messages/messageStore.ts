import { deleteAllMessages, markAllMessagesAsRead } from '../data/domain/shcCommands.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import { marksDevices, type MessageRecord } from '../records/messageRecord.ts';
import { isReadHere } from './readMarks.ts';

/**
 * Shows an unread message: across the whole screen or as a passing notice, as its template says. It is not in the store
 * yet; until the timer ends, the account may have signed out or the message been read.
 */
export function offerMessage(id: string, hasFailed?: boolean): void {
  setTimeout(() => {
    const record = getStore('message').state.messages.find(({ message }) => message.id === id);
    if (!record || record.message.read || isReadHere(id)) return;
    if (record.metaData.TakeOver) actions.newTakeOver({ type: 'Message', id, message: record, hasFailed });
    else actions.newNotification(record);
  });
}

export function withdrawMessage({ metaData, message }: MessageRecord): void {
  if (metaData.TakeOver) actions.deleteTakeOver(message.id);
  else actions.deleteNotification(message.id);
}

interface MessageState {
  messages: MessageRecord[];
  /** All messages are here. Before that, one that is missing may still come. */
  isLoaded: boolean;
}

export class MessageStore extends Store<MessageState> {
  constructor() {
    super(() => ({ messages: [], isLoaded: false }), actions, systemActions);
  }

  /** What comes meanwhile is read on return. */
  onPause(): void {
    this.setState({ isLoaded: false });
  }

  onLoadMessages(messages: MessageRecord[]): void {
    const loaded = new Map(messages.map((record) => [record.message.id, record]));
    for (const record of this.state.messages) {
      if (record.message.read) continue;
      const now = loaded.get(record.message.id);
      // What was taken for an alarm before its texts were here may be a mere notice.
      const isShownAsBefore = !now?.metaData.TakeOver === !record.metaData.TakeOver;
      if (!now || now.message.read || !isShownAsBefore) withdrawMessage(record);
    }
    this.setState({ messages, isLoaded: true });
  }

  onNewMessage(record: MessageRecord): void {
    const { messages } = this.state;
    if (messages.some(({ message }) => message.id === record.message.id)) return;
    this.setState({ messages: [...messages, record] });
  }

  onDeleteMessage(messageId: string): void {
    const record = this.state.messages.find(({ message }) => message.id === messageId);
    if (!record) return;
    withdrawMessage(record);
    if (marksDevices(record)) actions.deleteIndicator(record);
    this.setState({ messages: this.state.messages.filter((other) => other !== record) });
  }

  onDeleteAllMessages(): void {
    this.#forAll('deleteAllMessages', deleteAllMessages, () => {
      this.state.messages.filter(marksDevices).forEach((record) => actions.deleteIndicator(record));
      this.setState({ messages: [] });
    });
  }

  onMarkAllMessagesAsRead(): void {
    this.#forAll('markAllMessagesAsRead', markAllMessagesAsRead, () => {
      const messages = this.state.messages.map((record) => ({
        ...record,
        message: { ...record.message, read: true },
      }));
      this.setState({ messages });
      messages.filter(marksDevices).forEach((record) => actions.newIndicator(record));
    });
  }

  #forAll(name: string, send: () => Promise<unknown>, done: () => void): void {
    if (!this.state.messages.length) return;
    const current = this.untilReset();
    send().then(
      () => current() && done(),
      (error: unknown) => log.error(`${name} error`, error),
    );
  }

  onMarkMessageAsRead(messageId: string): void {
    const record = this.#setRead(messageId, true);
    if (record) withdrawMessage(record);
  }

  onMarkMessageAsUnread(messageId: string): void {
    if (this.#setRead(messageId, false)) offerMessage(messageId);
  }

  /** The changed record; nothing when the message is unknown or was so already. */
  #setRead(messageId: string, read: boolean): MessageRecord | undefined {
    const { messages } = this.state;
    const position = messages.findIndex(({ message }) => message.id === messageId && message.read !== read);
    if (position < 0) return undefined;
    const record = { ...messages[position]!, message: { ...messages[position]!.message, read } };
    this.setState({ messages: messages.with(position, record) });
    if (marksDevices(record)) actions.newIndicator(record);
    return record;
  }
}
