import { staticConfig } from '../config/staticConfig.ts';
import { clearUserStorage } from '../data/domain/storageReset.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { createRelationship, createVShcRelationship } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { renewOrSignOut, renewToken } from '../signIn/signInEnd.ts';

const { registrationFailure } = staticConfig.errorCodes;
const { LONG_TIMEOUT } = staticConfig.generalStatic;

/** The user stands before the new unit, with which nothing is wrong: an outage of a minute only lets them wait. */
async function renewPatiently(): ReturnType<typeof renewToken> {
  const end = Date.now() + LONG_TIMEOUT;
  for (;;) {
    const outcome = await renewToken();
    if (outcome !== 'unreachable' || Date.now() > end) return outcome;
    await delay(5000).promise;
  }
}

/**
 * An answer can get lost on its way, and the next try is refused then: the unit belongs to this very account. The
 * token knows.
 */
async function bind(register: () => Promise<unknown>, isBound: () => boolean): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  // It may have run out while the user was thinking, and no error handler renews it for a registration.
  const isReachable = (await renewPatiently()) !== 'unreachable';
  if (!isReachable || !isSameUser()) throw new Error('No new token could name the new unit');
  try {
    await register();
  } catch (error: any) {
    if (failureOf(error) === 'refused' && error?.errorcode !== registrationFailure) throw error;
    if (!(await renewOrSignOut(renewPatiently)) || !isBound()) throw error;
  }
  // "Get started" has begun it, and not every road from there ends it.
  actions.endShcPolling();
}

/** Only a new token names the account's new unit. */
async function enterUnit(): Promise<true> {
  if (await renewOrSignOut(renewPatiently)) return true;
  throw new Error('The token could not be renewed after the registration');
}

export async function registerShc(serialNumber: string, pin: string, restore: boolean): Promise<true> {
  getStore('variableActuator').reset();
  await bind(
    () => createRelationship(Credentials.accountName, serialNumber, pin, restore),
    () => Credentials.serialNumber === serialNumber,
  );
  if (!restore) {
    await clearUserStorage(true).catch((error: unknown) => {
      log.error('The settings of the former unit could not be cleared', error);
    });
  }
  return enterUnit();
}

export async function registerVshc(): Promise<true> {
  await bind(createVShcRelationship, () => Boolean(Credentials.serialNumber));
  return enterUnit();
}
