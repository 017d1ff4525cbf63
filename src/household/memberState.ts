/*
 * Copies three states of one member out of the entity cache and answers reads from that copy. A
 * setter changes the copy at once and then queues a request for that one value, so a reader sees
 * the new value before the back end has it.
 */
import { retryOnce } from '../data/domain/askAgain.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { putMemberState } from '../data/transport/accountOperations.ts';
import { log } from '../log/log.ts';
import { getDirection, getStateValue, getTransition, item, type Transition } from './presenceHelpers.ts';

/** Where a member is, as it was when this was made. What is set here goes to the back end after the running task. */
export class MemberState {
  readonly id: string;
  #active: boolean | undefined;
  #location: number | undefined;
  #direction: string | undefined;

  constructor(id: string) {
    const states = entityCache.memberStates.get(id);
    this.id = id;
    this.#active = getStateValue(states, 'active');
    this.#location = getStateValue(states, 'memberLocation');
    this.#direction = getStateValue(states, 'direction');
  }

  get active(): boolean | undefined {
    return this.#active;
  }
  set active(active: boolean) {
    this.#active = active;
    this.#send('active', active);
  }

  get location(): number | undefined {
    return this.#location;
  }
  set location(location: number) {
    this.#location = location;
    this.#send('memberLocation', location);
  }

  get direction(): Transition | undefined {
    // The field holds the back end's word, and one that matches neither transition reads as
    // undefined.
    return getTransition(this.#direction);
  }
  set direction(transition: Transition) {
    this.#direction = getDirection(transition);
    this.#send('direction', this.#direction);
  }

  toggle(): void {
    // Goes through the setter and is therefore sent; an unknown state, undefined, becomes true.
    this.active = !this.active;
  }

  #send(name: string, value: unknown): void {
    queueMicrotask(() => {
      // A failure is only logged: the copy keeps the value that was not stored.
      retryOnce(putMemberState(this.id, item(name, value))).catch((error: unknown) =>
        log.warn(`The state ${name} of a member was not stored`, error),
      );
    });
  }
}
