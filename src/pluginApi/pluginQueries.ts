/*
 * Answers yes-or-no questions about a product and the user's role, looked up afresh at each call.
 */
import { isFriend, isShcOwner } from '../data/domain/users.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getProduct, isSet } from '../plugins/productHelpers.ts';

export const pluginQueries = {
  isProductProvisioned: (type: string): boolean => isSet(getProduct(type)?.provisioned),
  isOwner: (): boolean => isShcOwner(),
  // Just the first relationship counts.
  isInvitedFriend: (): boolean => isFriend(entityCache.relationships.at(0)),
};
