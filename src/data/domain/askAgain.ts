// Usually nobody has to do anything: the error handlers send again what the back end puts off, each code as it needs
// (`load/errorHandlers.ts`), and while the phone has no network, the offline queue keeps what fails
// (`data/transport/offlineQueue.ts`). A lost answer is another matter: the request fails, and may have been carried out all
// the same. Where it isn't enough to tell the user so, take the first of these that fits:
// - `assure`, beside this: for an order whose answer or event may get lost. It looks at what the home has stored.
// - `untilAnswered`: for what nobody waits for, beside the open home. A load waits only for what the home cannot be drawn
//   without (`load/homeParts.ts`).
// - `insist`: for what has to be done now, and by nobody later, such as at the sign-out.
// - `askBriefly`: for what a save should know first, but can do without.
// - `retryOnce`: for a write that is worth another try when the error handlers have given up.
// What goes out by `askOnce` neither handlers nor queue repeat (`data/transport/requestLayer.ts`): its callers do.
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { isConnectionOpen } from '../events/webSocketConnection.ts';
import { Credentials } from '../transport/credentials.ts';
import { failureOf } from '../transport/failureOf.ts';
import { delay, growingWait } from '../transport/promiseUtils.ts';
import { askOnce } from '../transport/requestLayer.ts';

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

/** For what has to be done now, and by nobody later: anything but a refusal has it sent again, 1 s and 3 s later. */
export async function insist<T>(send: () => Promise<T>): Promise<T> {
  for (const wait of [1000, 3000]) {
    try {
      return await askOnce(send);
    } catch (error) {
      if (failureOf(error) === 'refused') throw error;
    }
    await delay(wait).promise;
  }
  return send();
}

/**
 * For what a save has to ask the home, such as what others have changed in a record: right after a pause the app doesn't
 * know it yet. Gives nothing when the request fails, or isn't answered soon: the user waits for the save, which can take its
 * own time then.
 */
export function askBriefly<T>(request: Promise<T>): Promise<T | undefined> {
  const tooLate = delay(MEDIUM_TIMEOUT).promise.then(() => undefined);
  return Promise.race([request.catch(() => undefined), tooLate]);
}

/** Sends a failed request once more, where its failure offers that. */
export async function retryOnce<T>(request: Promise<T>): Promise<T> {
  try {
    return await request;
  } catch (error) {
    const { retry, errorcode } = error as Partial<ErrorRecord>;
    if (!retry) throw error;
    return (await retry(errorcode!)) as T;
  }
}
