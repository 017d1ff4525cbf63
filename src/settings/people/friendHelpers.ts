import { staticConfig } from '../../config/staticConfig.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { createFriend, getFriends } from '../../data/transport/accountOperations.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

export { deleteFriend, updateFriend } from '../../data/transport/accountOperations.ts';

/** Never fails: the friends known so far stay. */
export async function loadFriends(): Promise<void> {
  try {
    systemActions.refreshFriends(await getFriends());
  } catch (error) {
    log.error('Getting friends failed!', error);
  }
}

/** Invites an account. */
export const saveFriend = createFriend;

const { entityNotFound, userAlreadyExist, tooManyEntitiesOfThisType } = staticConfig.errorCodes;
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
