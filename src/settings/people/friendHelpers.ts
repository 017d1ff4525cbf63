import { isEqual } from 'es-toolkit';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { askBriefly } from '../../data/domain/askAgain.ts';
import { assure, removeRecord } from '../../data/domain/assure.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { getFriends } from '../../data/transport/accountOperations.ts';
// oxlint-disable-next-line no-restricted-imports -- sent by `assure`
import { createFriend, deleteFriend, updateFriend } from '../../data/transport/accountOperations.ts';
import { log } from '../../log/log.ts';
import type { Friend } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

/** Never fails: the friends known so far stay. */
export async function loadFriends(): Promise<void> {
  try {
    systemActions.refreshFriends(await getFriends());
  } catch (error) {
    log.error('Getting friends failed!', error);
  }
}

const { entityNotFound, userAlreadyExist, tooManyEntitiesOfThisType } = staticConfig.errorCodes;

const findIn = (friends: readonly Friend[] | undefined, account: string): Friend | undefined =>
  friends?.find(({ accountName }) => accountName === account);

export const findGuest = (account: string) => findIn(getStore('user').state.friends, account);

/** Invites an account. The second try after a lost answer is refused, since the first one has worked. */
export async function saveFriend(accountName: string, permission: string): Promise<void> {
  try {
    await assure({
      send: () => createFriend(accountName, permission, ''),
      read: getFriends,
      isIn: (friends) => findIn(friends, accountName),
    });
  } catch (error: any) {
    if (error?.errorcode !== userAlreadyExist) throw error;
    await loadFriends();
    if (!findGuest(accountName)) throw error;
  }
}

/** Everything else stays as it is by now: the owner may have taken a right from the guest on another phone. */
export async function changeFriend(accountName: string, edits: Friend['config']): Promise<void> {
  await askBriefly(loadFriends());
  const friend = findGuest(accountName);
  if (!friend) throw { errorcode: entityNotFound, description: 'The guest has been removed meanwhile' };
  const { name = '', permission = '' } = { ...friend.config, ...edits };
  await assure({
    send: () => updateFriend(accountName, permission, name),
    read: getFriends,
    isIn: (stored) => {
      const config = findIn(stored, accountName)?.config;
      return isEqual(config, { ...config, ...edits });
    },
  });
}

/** Succeeds also when the guest is gone already. */
export const removeFriend = (accountName: string): Promise<void> =>
  removeRecord(
    () => deleteFriend(accountName),
    async () => findIn(await getFriends(), accountName),
  );

const invitationErrors: Record<number, TextTag> = {
  [entityNotFound]: 'UserDoesNotExistErrorTag',
  [userAlreadyExist]: 'UserAddedtoAnotherSystemErrorTag',
  [tooManyEntitiesOfThisType]: 'UsersAreToManyErrorTag',
};

/** Why an invitation failed, if there are words for it. */
export function checkErrorMessage(errorcode: number | undefined): string | undefined {
  const tag = invitationErrors[errorcode ?? 0];
  return tag && coreLocalise(tag);
}
