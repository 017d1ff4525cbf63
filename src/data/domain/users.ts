/*
 * Derives the rights of a user from the comma-separated permission text of a relationship, and
 * builds the list of users from the cache. The first cached relationship stands for the signed-in
 * account and is used where the caller gives none. Ownership then decides whether the friends get
 * into the list.
 */
import type { Friend, Relationship, User } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { Credentials } from '../transport/credentials.ts';

const accountRelationship = (): Relationship | undefined => entityCache.relationships.at(0);

/**
 * Never gives an empty list: without a permission the split leaves one empty text, so a count of
 * one doesn't mean that something is allowed.
 */
export const getUserPermissions = (
  relationship: Relationship | undefined = accountRelationship(),
): string[] => (relationship?.config?.permission ?? '').split(',').map((permission) => permission.trim());

export const isShcOwner = (relationship: Relationship | undefined = accountRelationship()): boolean =>
  getUserPermissions(relationship ?? {}).includes('All');

/** A guest who may also configure. */
export function isFriend(relationship: Relationship | undefined): boolean {
  // The empty record matters: undefined would bring in the default, and a missing relationship
  // would be judged by the account's own.
  const permissions = getUserPermissions(relationship ?? {});
  return permissions.length >= 2 && permissions.includes('DeviceFull');
}

/** By what the store "user" says. */
export const mayConfigure = ({ owner, friend }: { owner: boolean; friend: boolean }): boolean =>
  owner || friend;

/** A user of the central unit, as lists show them. */
export interface UserRow {
  accountName: string;
  friendlyName?: string;
  entity: User | Friend;
}

/** The signed-in user comes first. */
export function getAllUsers(user: User | undefined, friends: readonly Friend[]): UserRow[] {
  // Undefined as long as no user is known; the list then holds just the friends.
  const own = user && {
    accountName: user.accountName,
    friendlyName: coreLocalise('MyselfTag'),
    entity: user,
  };
  return [
    ...(own ? [own] : []),
    ...friends.map((friend) => ({
      accountName: friend.accountName,
      friendlyName: friend.config?.name,
      entity: friend,
    })),
  ];
}

/** Only an owner knows the others. */
export const getUserAndFriendsFromCache = (): UserRow[] =>
  getAllUsers(entityCache.user.get(), isShcOwner() ? entityCache.friends.all() : []);

/** @public */
export const getUserByAccountName = (
  accountName: string,
  list: readonly UserRow[],
): UserRow['entity'] | undefined => list.find((row) => row.accountName === accountName)?.entity;

/** Rules name accounts in lower case. */
export const getAccountNameForLoggedInUser = (): string => Credentials.accountName.toLowerCase();
