import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { deleteSlot } from '../data/domain/accountSlot.ts';
import { removeRecord } from '../data/domain/assure.ts';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import {
  deleteRelationship,
  deleteUser,
  getFriends,
  getRelationship,
  getUser,
} from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { log } from '../log/log.ts';
import type { Friend, User } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { redirectToTermsAndCondition } from './accountRedirects.ts';
import { clearSignIn } from './authentication.ts';
import { refreshSignIn } from './tokenRefresh.ts';

/** Only the owner may read the friends. */
export const getUsersFromServer = (): Promise<[User, Friend[]]> =>
  Promise.all([getUser(), isShcOwner() ? getFriends() : Promise.resolve([])]);

/** An answer for a former account is dropped. */
export async function loadUser(): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  const user = await getUser();
  if (isSameUser()) systemActions.setUser(user);
}

let isReadingRights = false;

/** For a guest whose rights the owner may have changed. One who was removed altogether hears of it from the next load. */
export async function readRightsAnew(): Promise<void> {
  // A refusal asks for this, and this request can be refused as well.
  if (isReadingRights) return;
  isReadingRights = true;
  const isSameUser = Credentials.untilSignOut();
  try {
    const relationships = await getRelationship();
    if (relationships.length === 0 || !isSameUser()) return;
    const [former, present] = [entityCache.relationships.at(0), relationships[0]!];
    // The token names them, too: with the former one a screen that shows now would be refused.
    if (former && former.config?.permission !== present.config?.permission) {
      await succeeds(refreshSignIn(), 'The token goes on naming the former rights. ');
    }
    if (isSameUser()) systemActions.setRelationship(relationships);
  } catch (error) {
    log.info('The rights could not be read', error);
  } finally {
    isReadingRights = false;
  }
}

/** Never fails: tells whether the server has done it. */
async function succeeds(request: Promise<unknown>, failure: string): Promise<boolean> {
  try {
    await request;
    return true;
  } catch (error) {
    log.debug(failure, error);
    return false;
  }
}

let deletedAccount: string | undefined;

/** Whoever is deleted gets no new token: that tells when the answer was lost. */
async function deleteSurely(): Promise<void> {
  try {
    await deleteUser();
  } catch (error) {
    // An exception comes from a token that was refused before: then the account may be there still.
    const isLost = !(error instanceof Error) && failureOf(error) === 'unheard';
    if (!isLost || (await refreshSignIn())) throw error;
  }
}

/** With the sign-out that has to follow, the phone forgets the account, too. */
export async function removeUser(): Promise<boolean> {
  const { accountName } = Credentials;
  const isDeleted = await succeeds(deleteSurely(), 'Server error while deleting the user. ');
  if (isDeleted) deletedAccount = accountName;
  return isDeleted;
}

/** The account leaves its central unit. */
export const leaveUnit = (): Promise<void> =>
  removeRecord(deleteRelationship, async () => (await getRelationship())[0]);

export const deleteUserFromShc = (): Promise<boolean> =>
  succeeds(leaveUnit(), 'Server error while leaving the central unit. ');

/** Declines the questions for the terms that have no answer yet, by the id of their overlay. */
const unanswered = new Map<string, () => void>();

// An overlay can also be closed without a button. The terms then count as declined, or the caller would wait for ever.
listenTo(
  {
    onDeleteTakeOver: (id: string) => unanswered.get(id)?.(),
    onClearTakeOvers: () => unanswered.forEach((decline) => decline()),
  },
  actions,
);

/** Resolves when the terms page was walked to its end, rejects when the user declines. */
export function acceptTerms(id: string, rejectTag: TextTag): Promise<unknown> {
  const { System, setupModalContents } = staticConfig.generalStatic;
  return new Promise((resolve, reject) => {
    unanswered.set(id, reject);
    actions.newTakeOver({
      id,
      type: 'GenericOverlay',
      iconName: System.OverlayError,
      title: coreLocalise(setupModalContents.TCDPModalTitle),
      message: coreLocalise(setupModalContents.TCDPModalBody),
      buttonTitle: coreLocalise('ViewAndAcceptButtonTag'),
      confirmAction: () => {
        unanswered.delete(id);
        redirectToTermsAndCondition().then(resolve, reject);
      },
      rejectButtonTitle: coreLocalise(rejectTag),
      rejectAction: () => reject(),
    });
  });
}

/** Shows new terms at once, or asks before when there is another way to offer. */
export async function checkTerms(rejectTag?: TextTag): Promise<void> {
  const user = await getUser();
  if (user.data?.latestTaCAccepted === true) return;
  await (rejectTag ? acceptTerms('TermsAndConditions', rejectTag) : redirectToTermsAndCondition());
}

export function logout(): void {
  log.info('LOGOUT: Terminating session.');
  clearSignIn();
  deInitialize();
  if (deletedAccount === undefined) return;
  deleteSlot(deletedAccount);
  void entityCache.destroy(deletedAccount);
  deletedAccount = undefined;
}
