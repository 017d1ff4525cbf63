import { staticConfig } from '../config/staticConfig.ts';
import { clearUserStorage } from '../data/domain/storageReset.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { createRelationship, createVShcRelationship } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { log } from '../log/log.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';

/** Only a new token names the account's new unit: without one the user has to sign in again. */
async function renewToken(): Promise<true> {
  const isRenewed = await platformAdapter.refreshToken().catch(() => false);
  if (isRenewed) return true;
  actions.logout();
  throw new Error('The token could not be renewed after the registration');
}

const { registrationFailure } = staticConfig.errorCodes;

/**
 * An answer can get lost on its way, and the next try is refused then: the unit belongs to this very account. The
 * token knows.
 */
async function bind(request: Promise<unknown>, isBound: () => boolean): Promise<void> {
  try {
    await request;
  } catch (error: any) {
    if (failureOf(error) === 'refused' && error?.errorcode !== registrationFailure) throw error;
    const isRenewed = await platformAdapter.refreshToken().catch(() => false);
    if (!isRenewed || !isBound()) throw error;
  }
}

export async function registerShc(serialNumber: string, pin: string, restore: boolean): Promise<true> {
  getStore('variableActuator').reset();
  await bind(
    createRelationship(Credentials.accountName, serialNumber, pin, restore),
    () => Credentials.serialNumber === serialNumber,
  );
  if (!restore) {
    await clearUserStorage(true).catch((error: unknown) => {
      log.error('The settings of the former unit could not be cleared', error);
    });
  }
  return renewToken();
}

export async function registerVshc(): Promise<true> {
  await bind(createVShcRelationship(), () => Boolean(Credentials.serialNumber));
  return renewToken();
}
