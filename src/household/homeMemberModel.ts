/*
 * Builds views of the household's members from the cached records, anew at each reading, so a view
 * that is kept does not follow later changes of its record's fields. A view joins the copied
 * fields with a phone and a state object made for the same member id, and fetches presence history
 * on request.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { getMemberPresenceData } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { Member } from '../records/records.ts';
import { MemberState } from './memberState.ts';
import { getData, getTransition, type Transition } from './presenceHelpers.ts';
import { PresencePhone } from './presencePhone.ts';

interface MemberPresence {
  time: string;
  active: boolean;
  position: { location: number; transition?: Transition };
}

/** A member of the household. */
export class MemberView {
  readonly id: string;
  readonly account: string | undefined;
  /** The signed-in user. */
  readonly current: boolean;
  readonly role: string | undefined;
  readonly name: string | undefined;
  readonly device: PresencePhone;
  readonly state: MemberState;

  constructor({ id, config: { accountName, role, name, presenceDeviceId } }: Member) {
    this.id = id;
    this.account = accountName;
    // Account names are compared without regard to case. A member with no account is never the
    // current one; without the first check, a missing name would throw here.
    this.current =
      Boolean(accountName) && accountName!.toLowerCase() === Credentials.accountName.toLowerCase();
    this.role = role;
    this.name = name;
    this.device = new PresencePhone({ id, current: this.current, presenceDeviceId });
    this.state = new MemberState(id);
  }

  fetchData(page: number, pageSize: number, start: string, end: string): Promise<MemberPresence[]> {
    return getData(
      page,
      pageSize,
      start,
      end,
      (query) => getMemberPresenceData(this.id, query),
      ({ timestamp, active, location, direction }) => ({
        time: timestamp,
        active,
        position: { location, transition: getTransition(direction) },
      }),
    );
  }
}

export const homeMemberModel = {
  get all(): MemberView[] {
    return entityCache.homeMembers.all().map((member) => new MemberView(member));
  },
  get(id: string): MemberView | undefined {
    const member = entityCache.homeMembers.first((each) => each.id === id);
    return member && new MemberView(member);
  },
  get self(): MemberView | undefined {
    // Undefined when no member has the signed-in account.
    return homeMemberModel.all.find(({ current }) => current);
  },
  // Does not look the member up, so it also returns an object for an id the cache lacks.
  stateOf: (id: string): MemberState => new MemberState(id),
};
