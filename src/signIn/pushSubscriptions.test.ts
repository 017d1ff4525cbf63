/*
 * Checks how a phone's push subscription is made, changed and ended, against a back end faked as
 * the array `stored`. Before each test the array is emptied, the account is anna and the faked
 * operations work normally. A test then lets single calls fail, stall or overlap, and judges
 * mainly by the records left in `stored`, so the code is free in how it gets there.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { currentSlot } from '../data/domain/accountSlot.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import * as operations from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import type { PushHandlers } from '../phone/phone.ts';
import { getNotifications } from './pushNotificationFilters.ts';
import { pushNotifications } from './pushNotifications.ts';
import {
  createService,
  endSubscription,
  NoPushToken,
  setupSubscription,
  subscribe,
  unsubscribe,
} from './pushSubscriptions.ts';

// Vitest hoists these calls above the imports, so the modules under test already load the mocks.
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/accountOperations.ts');

/**
 * Taken as final: a call refused just once is not repeated within the same operation, whereas the
 * tests with `brokenPipe` expect another attempt.
 */
const refusal = { errorcode: staticConfig.errorCodes.accessNotAllowed };

/** The back end's subscriptions. */
let stored: any[] = [];
/**
 * Not reset between tests, so an id never comes up twice in the whole run.
 */
let nextId = 1;

beforeEach(() => {
  stored = [];
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  entityCache.slots.set({ anna: {} } as any);
  // Hands out copies, as a server would: code that changes a record it has read does not change
  // the back end.
  vi.mocked(operations.getAllSubscriptions).mockImplementation(async () => structuredClone(stored));
  // Serves both operations. A put brings an existing id and replaces that record, moving it to the
  // end; a post brings a new id and adds one. Two posts for one phone therefore leave two records,
  // which is how the tests notice doubles.
  const save = (
    account: string,
    platform: string,
    deviceId: string,
    token: string,
    id: string,
    filters: any,
  ) => {
    const record = { id, account, channelProperties: { platform, deviceId, token }, filters };
    stored = [...stored.filter((other) => other.id !== id), record];
    return Promise.resolve();
  };
  vi.mocked(operations.postSubscription).mockImplementation(
    (account, platform, deviceId, token, filters) =>
      save(account, platform, deviceId, token, `s${nextId++}`, filters) as any,
  );
  vi.mocked(operations.putSubscription).mockImplementation(save as any);
  vi.mocked(operations.unsubscribeFromPushNotifications).mockImplementation((async (id: string) => {
    stored = stored.filter((other) => other.id !== id);
  }) as any);
});

// `init` calls the handlers before it returns, so at that moment there is no service on which to
// call `finish`. Both notifications have to be kept until `createService` has it, hence two calls
// in the end. The token reported just as early must not be lost either.
test('notifications that the phone hands over while its service starts are finished once it is there', async () => {
  const finish = vi.fn();
  const init = (_options: unknown, handlers: PushHandlers) => {
    handlers.notification({ message: 'The tapped one' });
    handlers.notification({ message: 'Another one' });
    handlers.registration({ registrationId: 'token' });
    return { finish };
  };
  vi.stubGlobal('nativePhone', { push: { init } });
  expect(createService({ android: { senderID: '' } })).toEqual({ service: { finish }, id: 'token' });
  await vi.waitFor(() => expect(finish).toHaveBeenCalledTimes(2));
});

// Setting up twice with token-1 leaves one record, with the default choice of messages. With
// token-2 there is still one, now under the new token; a second record would show as two tokens in
// the last line.
test('one subscription for a phone: none without a token, and it follows a new token', async () => {
  await setupSubscription('phone', 'GCM', '');
  await expect(subscribe('phone', 'GCM', '', { type: '["Custom"]' })).rejects.toThrow(NoPushToken);
  expect(stored).toEqual([]);
  await setupSubscription('phone', 'GCM', 'token-1');
  await setupSubscription('phone', 'GCM', 'token-1');
  expect(stored).toHaveLength(1);
  expect(stored[0].filters.type).toBe('["DeviceLowBattery","Custom"]');
  await setupSubscription('phone', 'GCM', 'token-2');
  expect(stored.map(({ channelProperties }) => channelProperties.token)).toEqual(['token-2']);
});

// The cached list starts with a category from elsewhere, and no subscription comes about in either
// case. Set-up must empty the list, or the settings would show messages that this phone does not
// get.
test.each([
  ['that has no token', ''],
  ['that the back end refuses', 'token'],
])('a phone %s gets no messages, whatever another phone has left to it', async (_, token) => {
  entityCache.notificationInfo.set(['Custom']);
  vi.mocked(operations.postSubscription).mockRejectedValue(refusal);
  await setupSubscription('phone', 'GCM', token);
  expect(getNotifications()).toEqual([]);
});

// `logout` derives the device id from the uuid 'abc' through `deviceUuidHash`, while the set-up is
// handed the finished digest. The record is found only if both agree, so this fixes the form of
// the id: changing the hash would orphan existing subscriptions.
test('a phone finds what an earlier release of the app has subscribed: else each message would come twice', async () => {
  vi.stubGlobal('nativePhone', { device: { uuid: 'abc' } });
  await setupSubscription('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad', 'GCM', 'token');
  await pushNotifications.logout();
  expect(stored).toEqual([]);
});

// The empty token must not overwrite the stored one: only the filters change, and the record keeps
// 'token'.
test('a new choice of messages, made before the phone knows its token, keeps the one that works', async () => {
  await setupSubscription('phone', 'GCM', 'token');
  await subscribe('phone', 'GCM', '', { type: '["Custom"]' });
  expect(stored).toMatchObject([{ channelProperties: { token: 'token' }, filters: { type: '["Custom"]' } }]);
});

// The choice of none has to be remembered, as the back end then holds no record that could tell it
// from a new phone. `endSubscription` forgets it, so the set-up after that subscribes again.
test('who switched all messages off stays without, until the next sign-in', async () => {
  await setupSubscription('phone', 'GCM', 'token');
  await unsubscribe('phone', 'GCM');
  await setupSubscription('phone', 'GCM', 'token');
  expect(stored).toEqual([]);
  await endSubscription('phone', 'GCM');
  await setupSubscription('phone', 'GCM', 'token');
  expect(stored).toHaveLength(1);
});

test('a choice that the back end refuses is none: it is told, and the next start does not bring it back', async () => {
  await setupSubscription('phone', 'GCM', 'token');
  // Reads the choice in both places that hold it, the back end and the account's slot. Neither may
  // keep a refused choice, or the next set-up would send it after all.
  const chosen = () => [stored[0]?.filters.type, currentSlot().pushSubscriptionFilters];
  const before = chosen();
  vi.mocked(operations.putSubscription).mockRejectedValueOnce(refusal);
  await expect(subscribe('phone', 'GCM', 'token', { type: '["Custom"]' })).rejects.toBe(refusal);
  vi.mocked(operations.unsubscribeFromPushNotifications).mockRejectedValueOnce(refusal);
  await expect(unsubscribe('phone', 'GCM')).rejects.toBe(refusal);
  await setupSubscription('phone', 'GCM', 'token');
  expect(chosen()).toEqual(before);
});

test('a choice counts also when only the answer was lost, and does not come twice', async () => {
  const { postSubscription, unsubscribeFromPushNotifications } = operations;
  // Does the work and then fails, so the caller cannot tell whether it was done. The working
  // implementation is fetched before the one-time one is put in front of it.
  const losesAnswer = (operation: (...values: any[]) => Promise<unknown>) => {
    const carryOut = vi.mocked(operation).getMockImplementation()!;
    vi.mocked(operation).mockImplementationOnce(async (...values) => {
      await carryOut(...values);
      throw { errorcode: staticConfig.errorCodes.brokenPipe };
    });
  };
  await setupSubscription('phone', 'GCM', 'token');
  losesAnswer(unsubscribeFromPushNotifications);
  await unsubscribe('phone', 'GCM');
  expect(getNotifications()).toEqual([]);
  losesAnswer(postSubscription);
  await subscribe('phone', 'GCM', 'token', { type: '["Custom"]' });
  expect(stored).toHaveLength(1);
  expect(getNotifications()).toEqual([{ id: 'Scenarios', status: true }]);
});

test('a sign-out looks for the subscription that the sign-in could not read', async () => {
  await setupSubscription('phone', 'GCM', 'token');
  // The fake removes a record by building a new array, so this one still holds it after the
  // sign-out and can be put back as a leftover.
  const left = stored;
  await endSubscription('phone', 'GCM');
  stored = left;
  vi.mocked(operations.getAllSubscriptions).mockRejectedValueOnce(refusal);
  await setupSubscription('phone', 'GCM', 'token');
  await endSubscription('phone', 'GCM');
  expect(stored).toEqual([]);
});

const { brokenPipe, serviceTimeout } = staticConfig.errorCodes;

const { getAllSubscriptions, postSubscription } = operations;

// Each row gives the operation that fails first, what happens 500 ms later, and the tokens that
// must be left at the end. A repeat must use the newest token, and after a sign-out it must make
// nothing.
test.each<[string, (...values: any[]) => Promise<unknown>, () => unknown, string[]]>([
  ['could not ask for its subscription', getAllSubscriptions, () => {}, ['token']],
  ['could not make one', postSubscription, () => {}, ['token']],
  [
    'reports another token meanwhile',
    getAllSubscriptions,
    () => setupSubscription('phone', 'GCM', 'new'),
    ['new'],
  ],
  ['is signed out meanwhile', getAllSubscriptions, () => endSubscription('phone', 'GCM'), []],
])('a new phone tries again to get messages: one that %s', async (_, failing, meanwhile, tokens) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(failing).mockRejectedValueOnce({ errorcode: brokenPipe });
  // Not awaited yet: a wait before the next attempt runs on the fake clock, which moves only in
  // the steps below.
  const isSetUp = setupSubscription('phone', 'GCM', 'token');
  await vi.advanceTimersByTimeAsync(500);
  await meanwhile();
  await vi.advanceTimersByTimeAsync(60_000);
  await isSetUp;
  expect(stored.map(({ channelProperties }) => channelProperties.token)).toEqual(tokens);
});

test.each<[string, () => Promise<void>, string[]]>([
  ['a sign-out', () => endSubscription('phone', 'GCM'), []],
  ['a choice', () => subscribe('phone', 'GCM', 'token', { type: '["Custom"]' }), ['["Custom"]']],
  ['the choice of none', () => unsubscribe('phone', 'GCM'), []],
])(
  '%s replaces also the subscription that is only being made: it came afterwards',
  async (_, replace, left) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // Fetched before the mock is replaced; otherwise the slow version would call itself.
    const make = vi.mocked(postSubscription).getMockImplementation()!;
    vi.mocked(postSubscription).mockImplementation(async (...subscription) => {
      await delay(2000).promise;
      return make(...subscription);
    });
    const ends = [setupSubscription('phone', 'GCM', 'token')];
    // The post needs 2000 ms, so the replacement comes with 1500 ms still to go, when there is no
    // record yet to find. What the post makes later must be removed or take on the new choice.
    await vi.advanceTimersByTimeAsync(500);
    ends.push(replace());
    await vi.advanceTimersByTimeAsync(60_000);
    await Promise.all(ends);
    expect(stored.map(({ filters }) => filters.type)).toEqual(left);
  },
);

test.each<[string, () => Promise<void>]>([
  ['a choice', () => subscribe('phone', 'GCM', 'token', { type: '["Custom"]' })],
  ['the choice of none', () => unsubscribe('phone', 'GCM')],
])('%s that still waits at a sign-out changes nothing for the next user', async (_, choose) => {
  await endSubscription('phone', 'GCM');
  // While anna's choice waits for this answer, ben signs in and is set up. His own query gets the
  // normal implementation, since this one is used up. The choice cannot go on until his set-up is
  // done, so a set-up that waited for the choice would hang here.
  vi.mocked(getAllSubscriptions).mockImplementationOnce(async () => {
    vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('ben');
    await setupSubscription('phone', 'GCM', 'token');
    return [];
  });
  await choose();
  expect(stored).toMatchObject([{ account: 'ben', filters: { type: '["DeviceLowBattery","Custom"]' } }]);
});

// The second row fails only after the timeout that it is handed. The sign-out must therefore pass
// one short enough to leave room for another request within SHORT_TIMEOUT, and that second request
// reaches the working fake.
test.each<[string, (id: string, timeout?: number) => Promise<never>]>([
  ['meets a gateway’s error', () => Promise.reject({ errorcode: brokenPipe })],
  [
    'gets no answer',
    (_id, timeout = 60_000) =>
      new Promise((_resolve, reject) => setTimeout(reject, timeout, { errorcode: serviceTimeout })),
  ],
])(
  'a sign-out that %s asks again while it has the time: afterwards nobody could end the messages',
  async (_, fail) => {
    vi.useFakeTimers();
    await setupSubscription('phone', 'GCM', 'token');
    vi.mocked(operations.unsubscribeFromPushNotifications).mockImplementationOnce(fail);
    const ended = endSubscription('phone', 'GCM');
    await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.SHORT_TIMEOUT);
    expect(stored).toEqual([]);
    await ended;
    vi.useRealTimers();
  },
);

test('a subscription that was made twice is removed, at the next start if need be', async () => {
  await setupSubscription('phone', 'GCM', 'token');
  const [own] = stored;
  const otherPhone = {
    ...own,
    id: 'other',
    channelProperties: { ...own.channelProperties, deviceId: 'pad' },
  };
  // The double shares account, phone and token with `own` and differs only in its id; the pad's
  // record differs in its device and must survive. The first removal is refused, so three records
  // remain without the set-up failing, and the next one clears the double.
  stored.push({ ...own, id: 'double' }, otherPhone);
  vi.mocked(operations.unsubscribeFromPushNotifications).mockRejectedValueOnce(refusal);
  await setupSubscription('phone', 'GCM', 'token');
  expect(stored).toHaveLength(3);
  await setupSubscription('phone', 'GCM', 'token');
  // The order counts too: saving `own` again would have moved it behind the pad's record.
  expect(stored).toEqual([own, otherPhone]);
});
