import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import * as operations from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { getNotifications } from './pushNotificationFilters.ts';
import { setup, subscribe, unsubscribe } from './pushSubscriptions.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/accountOperations.ts');

/** The back end's subscriptions. */
let stored: any[] = [];
let nextId = 1;

beforeEach(() => {
  stored = [];
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('anna');
  entityCache.slots.set({ anna: {} } as any);
  vi.mocked(operations.getAllSubscriptions).mockImplementation(async () => structuredClone(stored));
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

test('one subscription for a phone: none without a token, and it follows a new token', async () => {
  await setup('phone', 'GCM', '');
  expect(stored).toEqual([]);
  await setup('phone', 'GCM', 'token-1');
  await setup('phone', 'GCM', 'token-1');
  expect(stored).toHaveLength(1);
  expect(stored[0].filters.type).toBe('["DeviceLowBattery","Custom"]');
  await setup('phone', 'GCM', 'token-2');
  expect(stored.map(({ channelProperties }) => channelProperties.token)).toEqual(['token-2']);
});

test('a new choice of messages, made before the phone knows its token, keeps the one that works', async () => {
  await setup('phone', 'GCM', 'token');
  await subscribe('phone', 'GCM', '', { type: '["Custom"]' });
  expect(stored).toMatchObject([{ channelProperties: { token: 'token' }, filters: { type: '["Custom"]' } }]);
});

test('who switched all messages off stays without, until the next sign-in', async () => {
  await setup('phone', 'GCM', 'token');
  await unsubscribe('phone', 'GCM');
  await setup('phone', 'GCM', 'token');
  expect(stored).toEqual([]);
  await unsubscribe('phone', 'GCM', true);
  await setup('phone', 'GCM', 'token');
  expect(stored).toHaveLength(1);
});

test('all switched off stays so, even if the back end did not hear it at first', async () => {
  await setup('phone', 'GCM', 'token');
  vi.mocked(operations.unsubscribeFromPushNotifications).mockRejectedValueOnce({ errorcode: 1 });
  await expect(unsubscribe('phone', 'GCM')).rejects.toEqual({ errorcode: 1 });
  // A category that is switched on again must not come by a second subscription.
  await subscribe('phone', 'GCM', 'token', { type: '["Custom"]' });
  expect(stored).toHaveLength(1);
  expect(getNotifications()).toEqual([{ id: 'Scenarios', status: true }]);

  vi.mocked(operations.unsubscribeFromPushNotifications).mockRejectedValueOnce({ errorcode: 1 });
  await unsubscribe('phone', 'GCM').catch(() => {});
  await setup('phone', 'GCM', 'token');
  expect([stored, getNotifications()]).toEqual([[], []]);
  await unsubscribe('phone', 'GCM');
  await setup('phone', 'GCM', 'token');
  expect(stored).toEqual([]);
});

test('a sign-out looks for the subscription that the sign-in could not read', async () => {
  await setup('phone', 'GCM', 'token');
  const left = stored;
  await unsubscribe('phone', 'GCM', true);
  stored = left;
  vi.mocked(operations.getAllSubscriptions).mockRejectedValueOnce({ errorcode: 1 });
  await setup('phone', 'GCM', 'token');
  await unsubscribe('phone', 'GCM', true);
  expect(stored).toEqual([]);
});
