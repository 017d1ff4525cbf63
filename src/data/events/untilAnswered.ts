import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { Credentials } from '../transport/credentials.ts';
import { failureOf } from '../transport/failureOf.ts';
import { growingWait } from '../transport/promiseUtils.ts';
import { askOnce } from '../transport/requestLayer.ts';
import { isConnectionOpen } from './webSocketConnection.ts';

const { SHORT_TIMEOUT, MEDIUM_TIMEOUT } = staticConfig.generalStatic;

/** A lost answer is missed soon, then one of a busy server gets its usual time. */
const firstTimeouts = [SHORT_TIMEOUT, MEDIUM_TIMEOUT];

/** The newest call for each subject. */
const calls = new Map<string, object>();

/** Ends each wait for the next try. */
const wakers = new Set<() => void>();

/** What waits for its next try is asked for now. */
export const askAgainNow = (): void => wakers.forEach((wake) => wake());

const rest = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => {
    const wake = () => {
      clearTimeout(timer);
      wakers.delete(wake);
      resolve();
    };
    const timer = setTimeout(wake, milliseconds);
    wakers.add(wake);
  });

/** Somebody else has got the answer. */
export const endQuestion = (subject: string): void => void calls.delete(subject);

/** Sends a request in the manner of the one who asks. */
export type Send = <T>(request: () => Promise<T>) => Promise<T>;

interface Patience {
  /** From one try to the next, in milliseconds. One that takes longer is followed at once. */
  longestWait?: number;
  /** No try is cut off early. */
  hasUsualTime?: boolean;
  /** Of the calls before this one. */
  failures?: number;
}

/**
 * Asks for something that nobody waits for, and takes the answer; after any failure but a refusal it is asked again, while the
 * event stream is open: when it opens anew, everything is read again. A later call for the same subject takes the place
 * of this one, whose answer is older. An answer for a former account or home is dropped. `ask` hands all its requests but the
 * first to `send`. Tells whether there was an answer.
 */
export async function untilAnswered<T>(
  subject: string,
  ask: (send: Send) => Promise<T>,
  take: (answer: T) => void,
  { longestWait = Infinity, hasUsualTime = false, failures = 0 }: Patience = {},
): Promise<boolean> {
  const { serialNumber } = Credentials;
  const isSameUser = Credentials.untilSignOut();
  const call = {};
  calls.set(subject, call);
  const isWanted = () =>
    calls.get(subject) === call && isSameUser() && Credentials.serialNumber === serialNumber;
  for (let attempt = failures; isWanted() && (attempt === failures || isConnectionOpen()); attempt++) {
    const send: Send = (request) => askOnce(request, hasUsualTime ? undefined : firstTimeouts[attempt]);
    const begun = Date.now();
    let answer: T;
    try {
      answer = await send(() => ask(send));
    } catch (error) {
      log.warn(`The ${subject} could not be read`, error);
      if (failureOf(error) === 'refused') return false;
      if (isConnectionOpen()) await rest(Math.min(growingWait(attempt), begun + longestWait - Date.now()));
      continue;
    }
    // The outage is over.
    if (attempt > 0) askAgainNow();
    if (!isWanted()) return false;
    try {
      take(answer);
    } catch (error) {
      // Another answer would meet the same fault of the app.
      log.error(`The ${subject} could not be taken over`, error);
    }
    return true;
  }
  return false;
}
