import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot, currentSlot } from '../data/domain/accountSlot.ts';
import { insist } from '../data/domain/askAgain.ts';
import { assure, removeRecord } from '../data/domain/assure.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import {
  getAllSubscriptions,
  type PushSubscription,
  postSubscription,
  putSubscription,
  unsubscribeFromPushNotifications,
} from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { phone, type PushService } from '../phone/phone.ts';
import { parseFilters } from './pushNotificationFilters.ts';

export interface PushRegistration {
  service: PushService | undefined;
  /** Empty until the phone's push service has reported its registration. */
  id: string;
}

const defaultFilters = JSON.stringify(['DeviceLowBattery', 'Custom']);

/** This phone's subscription, as last read from the back end. */
let current: PushSubscription | undefined;
/** The back end was heard: without a current one there is none. */
let isKnown = false;

/** `onRegistration` hears every id that the phone's service reports, a changed one included. */
export function createService(
  options: { android: { senderID: string } },
  onRegistration?: () => void,
): PushRegistration {
  const record: PushRegistration = { service: undefined, id: '' };
  record.service = phone().push?.init(options, {
    registration: ({ registrationId }) => {
      record.id = registrationId;
      onRegistration?.();
    },
    notification: (notification) => {
      log.info('Notification:', notification.message);
      // Later: the phone may hand over the one that was tapped before `init` has returned.
      queueMicrotask(() => record.service?.finish());
    },
  });
  return record;
}

/** What the slot holds when all is switched off. */
const noFilters = 'None';

/** The slot holds the choice made on this phone: a filter text, or that there is none. */
const setChoice = (pushSubscriptionFilters: string | undefined): void =>
  changeSlot({ pushSubscriptionFilters });

/** A sign-out waits ten seconds: a try without an answer must leave time for the next one. */
const timeAtSignOut = 3000;

const isOf = (subscription: PushSubscription, deviceId: string, platform: string): boolean =>
  subscription.channelProperties?.deviceId === deviceId &&
  subscription.channelProperties.platform === platform;

/** When a connection breaks, the web view sends a request once more by itself: then each message comes twice. */
function removeDouble(id: string): void {
  unsubscribeFromPushNotifications(id).catch((error: unknown) =>
    log.warn('A second subscription stays until the next start', error),
  );
}

async function findSubscription(
  account: string,
  deviceId: string,
  platform: string,
  timeout?: number,
): Promise<PushSubscription | undefined> {
  const isSameUser = Credentials.untilSignOut();
  isKnown = false;
  const all: PushSubscription[] = await getAllSubscriptions(account, 'Push', timeout);
  if (!isSameUser()) return undefined;
  isKnown = true;
  const [own, ...doubles] = all.filter((subscription) => isOf(subscription, deviceId, platform));
  current = own;
  for (const { id } of doubles) removeDouble(id!);
  if (current) {
    entityCache.notificationInfo.set(parseFilters(current.filters.type));
  } else {
    // Another phone's copy of the app may have come here, with what that one gets.
    entityCache.notificationInfo.set(undefined);
    log.warn(
      `No Push Notification Subscription where found for this device and ${account} account. All Subscriptions for ${account}: `,
      all.map(({ id }) => id),
    );
  }
  return current;
}

/** Whoever replaces or ends the subscription waits for this first: it would arrive afterwards, and stay. */
let lastWrite: Promise<unknown> | undefined;

async function save(
  account: string,
  deviceId: string,
  platform: string,
  token: string,
  type: string,
  id?: string,
): Promise<void> {
  // What fails may have arrived all the same.
  isKnown = false;
  const read = () => findSubscription(account, deviceId, platform);
  lastWrite = assure({
    send: () =>
      id
        ? putSubscription(account, platform, deviceId, token, id, { type })
        : postSubscription(account, platform, deviceId, token, { type }),
    read,
    isIn: (stored) => stored?.filters.type === type && stored.channelProperties.token === token,
  });
  await lastWrite;
  try {
    await read();
  } catch (error) {
    log.warn('The stored subscription could not be read', error);
    entityCache.notificationInfo.set(parseFilters(type));
  }
}

/** Also the one that is only being made. */
async function findFormer(account: string, deviceId: string, platform: string): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  if (!current) await lastWrite?.catch(() => {});
  if (isSameUser()) await findSubscription(account, deviceId, platform);
}

/** Between two tries of an earlier one the phone may report another token, or the user sign out. */
let newestSetup: object | undefined;

/** Finds or makes this phone's subscription. One with an empty token would never deliver: none is made. */
export async function setupSubscription(deviceId: string, platform: string, token: string): Promise<void> {
  const account = Credentials.accountName;
  if (!account) return;
  const isSameUser = Credentials.untilSignOut();
  const isWanted = () => newestSetup === setUp && isSameUser();
  const setUp = async () => {
    if (!isWanted()) return;
    await findFormer(account, deviceId, platform);
    if (!isWanted()) return;
    const choice = currentSlot().pushSubscriptionFilters;
    if (choice === noFilters) {
      // An earlier version of the app noted the choice also when the deletion had failed.
      if (current) await removeCurrent();
      return;
    }
    if (!token) return;
    if (current) {
      if (current.channelProperties.token !== token) {
        await save(account, deviceId, platform, token, current.filters.type, current.id);
      }
      return;
    }
    if (!choice) {
      log.info(
        `No Push Notification Subscriptions where are for ${account} on this device. Setting default Push Notification Subscriptions for this device now!`,
      );
      setChoice(defaultFilters);
    }
    await save(account, deviceId, platform, token, choice ?? defaultFilters);
  };
  newestSetup = setUp;
  try {
    await insist(setUp);
  } catch (error) {
    log.warn('loadSubscriptions error', error);
  }
}

/** Some phones report none until the app may show notifications. */
export class NoPushToken extends Error {}

/** Fails when the back end has not taken the choice over, or the phone gets no messages: then it is none. */
export async function subscribe(
  deviceId: string,
  platform: string,
  token: string,
  filters: { type: string },
): Promise<void> {
  const account = Credentials.accountName;
  if (!account) return;
  const isSameUser = Credentials.untilSignOut();
  // One that was never heard of would stay beside the new one.
  if (!isKnown) await findFormer(account, deviceId, platform);
  if (!isSameUser()) return;
  const known = current && isOf(current, deviceId, platform) ? current : undefined;
  // The phone may not have reported its token yet: the one that works stays.
  const lastToken = token || known?.channelProperties.token;
  if (!lastToken) throw new NoPushToken('This phone has no token for notifications');
  await save(account, deviceId, platform, lastToken, filters.type, known?.id);
  if (isSameUser()) setChoice(filters.type);
}

function forgetCurrent(): void {
  current = undefined;
  entityCache.notificationInfo.set(undefined);
}

/** It is known until it is gone: so long, the phone goes on getting messages. */
async function removeCurrent(): Promise<void> {
  const removed = current!;
  const { accountName } = Credentials;
  const { deviceId, platform } = removed.channelProperties;
  // As in `save`.
  isKnown = false;
  await removeRecord(
    () => unsubscribeFromPushNotifications(removed.id!),
    () => findSubscription(accountName, deviceId, platform),
  );
  isKnown = true;
  if (current === removed) forgetCurrent();
}

/** Fails when the back end has not heard that all is switched off. */
export async function unsubscribe(deviceId: string, platform: string): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  if (!isKnown) await findFormer(Credentials.accountName, deviceId, platform);
  if (!isSameUser()) return;
  if (current) await removeCurrent();
  if (isSameUser()) setChoice(noFilters);
}

/** The phone gets nothing more for the account that leaves. */
export async function endSubscription(deviceId: string, platform: string): Promise<void> {
  newestSetup = undefined;
  if (current && !isOf(current, deviceId, platform)) throw new Error('Subscription not properly deleted');
  setChoice(undefined);
  const account = Credentials.accountName;
  const isSameUser = Credentials.untilSignOut();
  try {
    await Promise.race([lastWrite?.catch(() => {}), delay(timeAtSignOut).promise]);
    // The sign-in could not read it: the phone would go on getting this account's messages.
    if (!current && !isKnown && account) {
      await insist(() => findSubscription(account, deviceId, platform, timeAtSignOut));
    }
    if (!current || !isSameUser()) return;
    const { id } = current;
    forgetCurrent();
    // Afterwards nobody has a token for it.
    await insist(async () => isSameUser() && unsubscribeFromPushNotifications(id!, timeAtSignOut));
  } catch (error) {
    const { userHasNoShc, invalidTokenRequest } = staticConfig.errorCodes;
    if ((error as { errorcode?: number }).errorcode !== userHasNoShc) throw error;
    actions.deleteTakeOver(String(invalidTokenRequest));
  } finally {
    // Nothing is known of the next account.
    isKnown = false;
    lastWrite = undefined;
  }
}
