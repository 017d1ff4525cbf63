/*
 * Lists a user's messages, marks them read or unread and deletes them, then tells the home about
 * changes through home.send. Both ways of deleting go through remove, so each deleted message gets
 * its own event.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { findIn, type Home } from '../home/home.ts';
import type { UserRequest } from '../home/world.ts';
import type { Handler } from '../server/routes.ts';

const path = endpoints.serviceApiEndPoint.MESSAGE_PATH;

function remove(home: Home, id: string): void {
  home.messages.delete(id);
  home.send({ type: 'MessageDeleted', data: { id } });
}

export const messageApi: Record<string, Handler<UserRequest>> = {
  // Comparing b with a puts the latest timestamp first.
  [`GET ${path}`]: ({ home, account }) =>
    home.messagesFor(account.accountName).toSorted((a, b) => b.timestamp.localeCompare(a.timestamp)),
  [`DELETE ${path}`]: ({ home }) => {
    for (const id of [...home.messages.keys()]) remove(home, id);
  },
  [`PUT ${path}/:id`]: ({ home, params, body }) => {
    const message = findIn(home.messages, params.id, 'message');
    // Only a body whose read is exactly true marks the message as read; a missing body or another
    // value marks it unread.
    message.read = body?.read === true;
    home.send({ type: 'MessageUpdated', data: { id: message.id, read: message.read } });
  },
  [`DELETE ${path}/:id`]: ({ home, params }) => {
    findIn(home.messages, params.id, 'message');
    remove(home, params.id);
  },
};
