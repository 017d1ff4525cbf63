/*
 * Answers what the app asks about an account: its user data, its tie to a home and the others with
 * the same serial number. The handlers work from the account and the world that come with the
 * request.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { isOwner } from '../home/accounts.ts';
import { idOf } from '../home/chance.ts';
import type { UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const paths = endpoints.accountManagementEndPoint;

const relationshipsOf = ({ account, world }: UserRequest) => {
  // An account without a serial number or without a home gets an empty list, not a refusal.
  if (!account.serialNumber || !world.homeOf(account.accountName)) return [];
  const { accountName, serialNumber, permission } = account;
  const name = String(account.user.data?.firstName ?? accountName);
  return [
    { id: idOf(`relationship ${accountName}`), accountName, serialNumber, config: { permission, name } },
  ];
};

export const accountApi: Record<string, Handler<UserRequest>> = {
  [`GET ${paths.USER_PATH}`]: ({ account }) => account.user,
  [`GET ${paths.RELATIONSHIP_PATH}`]: relationshipsOf,
  // Owners are left out, but the asking account is not: unless it is an owner, it finds itself in
  // the list.
  [`GET ${paths.FRIENDS_PATH}`]: ({ account, world }) =>
    [...world.accounts.values()]
      .filter((other) => other.serialNumber === account.serialNumber && !isOwner(other))
      .map(({ accountName, permission, user }) => ({
        accountName,
        config: { name: `${user.data?.firstName} ${user.data?.lastName}`, permission },
      })),
  // Refuses each time, so the app has to go on without a stored configuration.
  [`GET ${paths.SHC_CONFIG_PATH}`]: () => {
    throw new Refusal('noStoredConfiguration', 'No configuration of an earlier unit is stored');
  },
};
