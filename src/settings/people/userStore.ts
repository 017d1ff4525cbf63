import { getAllUsers, isFriend, isShcOwner, type UserRow } from '../../data/domain/users.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { loadActions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { log } from '../../log/log.ts';
import type { Friend, Relationship, User } from '../../records/records.ts';
import { getUsersFromServer } from '../../signIn/userHelpers.ts';

interface UserState {
  user?: User;
  /** The central unit's other users. */
  friends?: Friend[];
  /** Rows for lists: the user first. */
  allUsers: UserRow[];
  /** The users were not read yet, or the last reading has failed: there may be others. */
  isIncomplete: boolean;
  relationships: Relationship[];
  owner: boolean;
  /** A guest who may configure. */
  friend: boolean;
}

/** The signed-in user, the other users, and the account's rights on its central unit. */
export class UserStore extends Store<UserState> {
  #updating = false;

  constructor() {
    super(
      () => ({
        user: undefined,
        friends: undefined,
        allUsers: [],
        isIncomplete: true,
        relationships: [],
        owner: false,
        friend: false,
      }),
      systemActions,
      loadActions,
    );
  }

  override reset(): void {
    this.#updating = false;
    entityCache.user.clear();
    entityCache.friends.clear();
    entityCache.relationships.unload();
    super.reset();
  }

  #refreshUsers(): void {
    const user = entityCache.user.get();
    const friends = [...entityCache.friends.all()];
    this.setState({ user, friends, allUsers: user ? getAllUsers(user, friends) : [] });
  }

  #refreshRelationship(): void {
    const relationships = entityCache.relationships.all();
    // Without an argument these tests read the cache themselves.
    const first = relationships[0] ?? {};
    const owner = isShcOwner(first);
    this.setState({ relationships, owner, friend: !owner && isFriend(first) });
  }

  onInitialized(): void {
    this.#refreshUsers();
    this.#refreshRelationship();
  }

  /** The load has ended early, as it does while the unit is away: the rights of the last one hold. */
  onError(): void {
    if (entityCache.relationships.length() > 0) this.#refreshRelationship();
  }

  onUpdateUserInfos(): void {
    if (this.#updating) return;
    this.#updating = true;
    void this.#updateUserInfos();
  }

  async #updateUserInfos(): Promise<void> {
    const current = this.untilReset();
    const known = entityCache.user.get();
    const { revision } = entityCache.friends;
    // Only an owner is told of guests: who doesn't know their rights yet may have some.
    const isIncomplete = Credentials.serialNumber !== '' && entityCache.relationships.length() === 0;
    try {
      const [user, friends] = await getUsersFromServer();
      if (!current()) return;
      // What was saved or read meanwhile is newer.
      if (entityCache.user.get() === known) entityCache.user.set(user);
      if (entityCache.friends.revision === revision) entityCache.friends.set(friends);
      this.#refreshUsers();
      this.setState({ isIncomplete });
    } catch (error) {
      log.warn('UpdateUserInfo error', error);
      if (current()) this.setState({ isIncomplete: true });
    } finally {
      if (current()) this.#updating = false;
    }
  }

  onSetUser(user: User): void {
    entityCache.user.set(user);
    this.#refreshUsers();
  }

  onAddFriend(friend: Friend): void {
    this.onChangeFriend(friend);
  }

  onChangeFriend(friend: Friend): void {
    entityCache.friends.replaceOrPush(friend, ({ accountName }) => accountName === friend.accountName);
    this.#refreshUsers();
  }

  onRefreshFriends(friends: Friend[]): void {
    entityCache.friends.set(friends);
    this.#refreshUsers();
    this.setState({ isIncomplete: false });
  }

  onSetOwnerStatus(owner: boolean): void {
    this.setState({ owner });
  }

  onSetRelationship(relationships: Relationship[]): void {
    void entityCache.relationships.set(relationships);
    this.#refreshRelationship();
  }
}
