import { staticConfig } from '../../config/staticConfig.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { createFriend, deleteFriend, getFriends } from '../../data/transport/accountOperations.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

export { updateFriend } from '../../data/transport/accountOperations.ts';

/** Never fails: the friends known so far stay. */
export async function loadFriends(): Promise<void> {
  try {
    systemActions.refreshFriends(await getFriends());
  } catch (error) {
    log.error('Getting friends failed!', error);
  }
}

const { entityNotFound, userAlreadyExist, tooManyEntitiesOfThisType } = staticConfig.errorCodes;

export const isGuest = (account: string): boolean =>
  Boolean(getStore('user').state.friends?.some(({ accountName }) => accountName === account));

/** Invites an account. The second try after a lost answer is refused, since the first one has worked. */
export async function saveFriend(accountName: string, permission: string, name: string): Promise<void> {
  try {
    await createFriend(accountName, permission, name);
  } catch (error: any) {
    if (error?.errorcode !== userAlreadyExist) throw error;
    await loadFriends();
    if (!isGuest(accountName)) throw error;
  }
}

/** Succeeds also when the guest is gone already, perhaps by a first try whose answer was lost. */
export async function removeFriend(accountName: string): Promise<void> {
  try {
    await deleteFriend(accountName);
  } catch (error) {
    await loadFriends();
    if (isGuest(accountName)) throw error;
  }
}

const invitationErrors: Record<number, string> = {
  [entityNotFound]: 'UserDoesNotExistErrorTag',
  [userAlreadyExist]: 'UserAddedtoAnotherSystemErrorTag',
  [tooManyEntitiesOfThisType]: 'UsersAreToManyErrorTag',
};

/** Why an invitation failed, if there are words for it. */
export function checkErrorMessage(errorcode: number | undefined): string | undefined {
  const tag = invitationErrors[errorcode ?? 0];
  return tag && coreLocalise(tag);
}
