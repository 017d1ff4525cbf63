/*
 * Drives a real `UserStore` through the system and load actions and checks its state and the cache
 * behind it. The request for the users is answered by each test, at the moment and in the order
 * that the test needs. One store serves all tests and is reset before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { loadActions, systemActions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { log } from '../../log/log.ts';
import type { Friend, Relationship, User } from '../../records/records.ts';
import { getUsersFromServer } from '../../signIn/userHelpers.ts';
import { UserStore } from './userStore.ts';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../signIn/userHelpers.ts', { spy: true });

const user = new UserStore();
/**
 * A timer runs after the promise callbacks that are already due, so the store has worked through a
 * settled answer by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  user.reset();
});

test.each<[string, Relationship[], boolean, boolean]>([
  ['none', [], false, false],
  ['all rights', [{ config: { permission: 'All,DeviceFull' } }], true, false],
  ['an invited friend', [{ config: { permission: 'DeviceFull,Read' } }], false, true],
  ['a reader', [{ config: { permission: 'Read' } }], false, false],
])('rights of an account with the relationship: %s', (_, relationships, owner, friend) => {
  // Only the first relationship counts, and an owner is never a friend as well, even if the
  // permission would allow both.
  systemActions.setRelationship(relationships);
  expect(user.state).toMatchObject({ relationships, owner, friend });
});

test('an owner is known as one also when the load ends early, as it does while the unit is away', () => {
  // Written straight to the cache, so the state knows nothing of it until the error makes the
  // store read it.
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  const unitIsAway = { errorcode: staticConfig.errorCodes.controllerOffline };
  loadActions.error(unitIsAway);
  expect(user.state.owner).toBe(true);
  user.reset();
  // With no relationships cached, the error must leave the state alone. Working the rights out
  // from nothing would make the owner a stranger.
  void entityCache.relationships.set([]);
  systemActions.setOwnerStatus(true);
  loadActions.error(unitIsAway);
  expect(user.state.owner).toBe(true);
});

test('an account with a home may have guests until its rights are known', async () => {
  vi.mocked(getUsersFromServer).mockResolvedValue([{ accountName: 'anna' }, []]);
  // A serial number without relationships means that the rights are not known yet, so even a
  // successful answer leaves the list incomplete.
  const serialNumber = vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('1');
  const isIncomplete = async () => {
    systemActions.updateUserInfos();
    await settle();
    return user.state.isIncomplete;
  };
  expect(await isIncomplete()).toBe(true);
  systemActions.setRelationship([{ config: { permission: 'All' } }]);
  expect(await isIncomplete()).toBe(false);
  systemActions.setRelationship([]);
  // Without a serial number there are no rights to wait for, so the empty relationships no longer
  // matter.
  serialNumber.mockReturnValue('');
  expect(await isIncomplete()).toBe(false);
});

test('the users are fetched once at a time; an answer for the account before is dropped', async () => {
  const request = vi.mocked(getUsersFromServer);
  const [first, second] = [Promise.withResolvers<[User, []]>(), Promise.withResolvers<[User, []]>()];
  request.mockReturnValueOnce(first.promise).mockReturnValueOnce(second.promise);
  systemActions.updateUserInfos();
  // Ignored, since the first request is still out.
  systemActions.updateUserInfos();
  expect(request).toHaveBeenCalledOnce();
  // Lets a new request start at once and makes the answer to the first one worthless.
  user.reset();
  systemActions.updateUserInfos();
  expect(user.state.isIncomplete).toBe(true);
  // The newer request is answered first, so the old answer comes last and would win if it were not
  // dropped.
  second.resolve([{ accountName: 'new' }, []]);
  await settle();
  first.resolve([{ accountName: 'old' }, []]);
  await settle();
  expect(user.state.user).toEqual({ accountName: 'new' });
  expect(user.state.allUsers).toHaveLength(1);
  expect(entityCache.user.get()).toEqual({ accountName: 'new' });

  // A failure must also free the way for the next request, or the store would stay incomplete for
  // good.
  request.mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValueOnce([{ accountName: 'newer' }, []]);
  systemActions.updateUserInfos();
  await settle();
  expect(user.state.isIncomplete).toBe(true);
  systemActions.updateUserInfos();
  await settle();
  expect(user.state).toMatchObject({ user: { accountName: 'newer' }, isIncomplete: false });

  const slow = Promise.withResolvers<[User, Friend[]]>();
  request.mockReturnValueOnce(slow.promise);
  systemActions.updateUserInfos();
  // The friends are replaced while the request is out, so its older list must not bring the
  // removed guest back.
  systemActions.refreshFriends([]);
  slow.resolve([{ accountName: 'newer' }, [{ accountName: 'removed meanwhile' } as Friend]]);
  await settle();
  expect(user.state.friends).toEqual([]);
});
