import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { TakeOverName } from '../../records/takeOver.ts';
import { actions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';

/**
 * Tells the user when the home has not done it, wherever they are by then: who has left the page believes that it is done.
 * Gives whether it is.
 */
export async function tellIfRefused(work: Promise<unknown>, notice: TakeOverName): Promise<boolean> {
  const isSameUser = Credentials.untilSignOut();
  try {
    await work;
    return true;
  } catch (error: any) {
    log.warn(notice, error);
    // Whoever may no longer configure the home need not try again.
    const isForbidden = error?.errorcode === staticConfig.errorCodes.accessNotAllowed;
    if (isSameUser()) actions.newTakeOver(isForbidden ? 'ConfigureRightMissing' : notice);
    return false;
  }
}
