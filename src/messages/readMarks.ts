import { updateMessageReadStatus } from '../data/domain/shcCommands.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { log } from '../log/log.ts';
import type { Message } from '../records/records.ts';

const { readMessages } = entityCache;

/** Such a message counts as read, though the back end may still call it unread. */
export const isReadHere = (id: string): boolean => readMessages.all().includes(id);

const forget = (id: string): void => readMessages.removeAll((other) => other === id);

/**
 * The store follows when the back end has taken the mark. A refused one leaves the message unread; one that got lost is
 * sent again with the next look at the messages, perhaps after a new start.
 */
export async function markAsRead({ id }: Pick<Message, 'id'>): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  if (!isReadHere(id)) readMessages.push(id);
  let isSettled = true;
  try {
    await updateMessageReadStatus({ id }, true);
    actions.markMessageAsRead(id);
  } catch (error) {
    log.error('updateMessageReadStatus error', error);
    isSettled = failureOf(error) === 'refused';
  }
  if (isSettled && isSameUser()) forget(id);
}

/** Sends the marks again that the back end has missed. Takes all messages that there are. */
export function repeatLostMarks(messages: readonly Message[]): void {
  const unread = new Set(messages.filter(({ read }) => !read).map(({ id }) => id));
  for (const id of [...readMessages.all()]) {
    if (unread.has(id)) void markAsRead({ id });
    else forget(id);
  }
}
