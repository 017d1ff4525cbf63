/*
 * Checks how a permission text decides who is an owner or a configuring guest, and which users the
 * cached lists then show. The second test changes the cached relationship between calls, as the
 * list is worked out anew each time.
 */
import { expect, test, vi } from 'vitest';
import type { Friend } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getUserAndFriendsFromCache, isFriend, isShcOwner } from './users.ts';

vi.mock('../storage/localDatabase.ts');

// "DeviceFull" alone isn't enough for a guest who may configure; a second permission has to stand
// beside it.
test.each<[string | undefined, owner: boolean, friend: boolean]>([
  ['All', true, false],
  ['DeviceFull, InteractionFull', false, true],
  ['DeviceFull', false, false],
  ['DeviceControl', false, false],
  [undefined, false, false],
])('the permission "%s" makes an owner: %s, a guest who may configure: %s', (permission, owner, friend) => {
  const relationship = { config: { permission } };
  expect([isShcOwner(relationship), isFriend(relationship)]).toEqual([owner, friend]);
});

test('only the owner sees the others, himself first', () => {
  languageService.setLanguage('en');
  const friend: Friend = { accountName: 'ben', config: { name: 'Ben', permission: 'DeviceControl' } };
  entityCache.friends.set([friend]);
  entityCache.user.set({ accountName: 'anna' });
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  expect(getUserAndFriendsFromCache()).toEqual([
    { accountName: 'anna', friendlyName: 'Me', entity: { accountName: 'anna' } },
    { accountName: 'ben', friendlyName: 'Ben', entity: friend },
  ]);
  // Ben is still in the cache, but without "All" he is left out and only Anna's own row remains.
  void entityCache.relationships.set([{ config: { permission: 'DeviceControl' } }]);
  expect(getUserAndFriendsFromCache()).toHaveLength(1);
  // With no user there is no own row, and the relationship still hides the friends.
  entityCache.user.clear();
  expect(getUserAndFriendsFromCache()).toEqual([]);
});
