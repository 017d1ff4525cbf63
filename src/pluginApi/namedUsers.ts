import { getUsersFromServer } from '../signIn/userHelpers.ts';

/** As rules name people. */
interface NamedUser {
  accountName: string;
  friendlyName: string;
}

/** The user comes first, for the owner followed by the guests. */
export async function getUserWithFriends(): Promise<NamedUser[]> {
  const [{ accountName, data = {} }, friends] = await getUsersFromServer();
  const { firstName, lastName } = data;
  // The back end may hold null for a name.
  const own = firstName || lastName ? [firstName, lastName].join(' ') : accountName;
  return [
    { accountName, friendlyName: own },
    ...friends.map((friend) => ({
      accountName: friend.accountName,
      friendlyName: friend.config?.name || friend.accountName,
    })),
  ].map((user) => ({ ...user, accountName: user.accountName.toLowerCase() }));
}

/** The list holds the names in lower case. */
export const getNamedUser = async (accountName: string): Promise<NamedUser | undefined> =>
  (await getUserWithFriends()).find((user) => user.accountName === accountName);
