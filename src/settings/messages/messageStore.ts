/*
 * Keeps the list of messages and brings take-overs, notices and device indicators into line with
 * it. Changes to a single message take effect in the list at once, whereas the two bulk operations
 * wait for the server to agree. State is replaced by new arrays and records, never altered in
 * place.
 */
import { actions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { deleteAllMessages, markAllMessagesAsRead } from '../../data/transport/shcCommands.ts';
import { log } from '../../shell/log/log.ts';
import { marksDevices, type MessageRecord } from './messageRecord.ts';

/** Shows an unread message: across the whole screen or as a passing notice, as its template says. */
export function offerMessage(record: MessageRecord): void {
  const { id } = record.message;
  if (record.metaData.TakeOver) actions.newTakeOver({ type: 'Message', id, message: record });
  else actions.newNotification(record);
}

/**
 * Has to test the same flag as offerMessage, or a message would be withdrawn from the wrong place
 * and stay on screen.
 */
function withdrawMessage({ metaData, message }: MessageRecord): void {
  if (metaData.TakeOver) actions.deleteTakeOver(message.id);
  else actions.deleteNotification(message.id);
}

export class MessageStore extends Store<{ messages: MessageRecord[] }> {
  /** Answers that arrive after a sign-out belong to nobody. */
  #resets = 0;

  constructor() {
    super(() => ({ messages: [] }), actions);
  }

  override reset(): void {
    // Makes answers still under way stale: a request sent at count 0 finds 1 on its return and
    // changes nothing.
    this.#resets++;
    super.reset();
  }

  onLoadMessages(messages: MessageRecord[]): void {
    this.setState({ messages });
  }

  onNewMessage(record: MessageRecord): void {
    const { messages } = this.state;
    // A repeated id is ignored and the record already held stays, which keeps ids unique for the
    // lookups below.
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
      // Indicators go first, because the records that name them are gone once the list is empty.
      this.state.messages.filter(marksDevices).forEach((record) => actions.deleteIndicator(record));
      this.setState({ messages: [] });
    });
  }

  onMarkAllMessagesAsRead(): void {
    this.#forAll('markAllMessagesAsRead', markAllMessagesAsRead, () =>
      this.setState({
        messages: this.state.messages.map((record) => ({
          ...record,
          message: { ...record.message, read: true },
        })),
      }),
    );
  }

  /**
   * An empty list sends nothing. On failure the list stays as it was and the error is only logged.
   */
  #forAll(name: string, send: () => Promise<unknown>, done: () => void): void {
    if (!this.state.messages.length) return;
    const asked = this.#resets;
    send().then(
      () => asked === this.#resets && done(),
      (error: unknown) => log.error(`${name} error`, error),
    );
  }

  onMarkMessageAsRead(messageId: string): void {
    // Withdrawing depends on a real change, so marking a read message again has no effect.
    const record = this.#setRead(messageId, true);
    if (record) withdrawMessage(record);
  }

  onMarkMessageAsUnread(messageId: string): void {
    const record = this.#setRead(messageId, false);
    if (record) offerMessage(record);
  }

  /** The changed record; nothing when the message is unknown or was so already. */
  #setRead(messageId: string, read: boolean): MessageRecord | undefined {
    const { messages } = this.state;
    // Position 0 is a valid hit, hence the comparison with zero rather than a test for truth.
    const position = messages.findIndex(({ message }) => message.id === messageId && message.read !== read);
    if (position < 0) return undefined;
    const record = { ...messages[position]!, message: { ...messages[position]!.message, read } };
    this.setState({ messages: messages.with(position, record) });
    return record;
  }
}

declare module '../../data/stores/storeRegistry.ts' {
  interface NamedStores {
    message: MessageStore;
  }
}
