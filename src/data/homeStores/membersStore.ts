/*
 * Keeps the member list and the presence states, both backed by entityCache. A change is written
 * to the cache, and then a fresh copy of just the part concerned is published. After loading,
 * onInitialized publishes both parts at once.
 */
import type { Member, StateMap } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

interface MembersState {
  members: Member[];
  /** Presence, by member id. */
  states: Record<string, StateMap>;
}

/** The members of the household. */
export class MembersStore extends Store<MembersState> {
  constructor() {
    super(() => ({ members: [], states: {} }), systemActions);
  }

  override reset(): void {
    entityCache.homeMembers.unload();
    entityCache.memberStates.clear();
    super.reset();
  }

  #publishMembers(): void {
    this.setState({ members: [...entityCache.homeMembers.all()] });
  }

  onInitialized(): void {
    this.setState({
      members: [...entityCache.homeMembers.all()],
      states: { ...entityCache.memberStates.value() },
    });
  }

  onAddMember(member: Member): void {
    this.onChangeMember(member);
  }

  onChangeMember(member: Member): void {
    // Matched by id: a known member is replaced, an unknown one is appended, so adding twice
    // leaves one.
    entityCache.homeMembers.replaceOrPush(member, ({ id }) => id === member.id);
    this.#publishMembers();
  }

  onRemoveMembers(memberIds: string[]): void {
    // The presence of these members in `states` is left as it is.
    entityCache.homeMembers.removeAll(({ id }) => memberIds.includes(id));
    this.#publishMembers();
  }

  onUpdateMemberState(memberId: string, state: StateMap): void {
    entityCache.memberStates.define(memberId, state);
    this.setState({ states: { ...entityCache.memberStates.value() } });
  }
}
