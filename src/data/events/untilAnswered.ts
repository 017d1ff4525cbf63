import { log } from '../../log/log.ts';
import { Credentials } from '../transport/credentials.ts';
import { failureOf } from '../transport/failureOf.ts';
import { delay, growingWait } from '../transport/promiseUtils.ts';
import { isConnectionOpen } from './webSocketConnection.ts';

/** The newest call for each subject. */
const calls = new Map<string, object>();

/**
 * Asks for something that nobody waits for, and takes the answer; after any failure but a refusal it is asked again, while the
 * event stream is open: when it opens anew, everything is read again. A later call for the same subject takes the place
 * of this one, whose answer is older. An answer for a former account or home is dropped.
 */
export async function untilAnswered<T>(
  subject: string,
  ask: () => Promise<T>,
  take: (answer: T) => void,
): Promise<void> {
  const { serialNumber } = Credentials;
  const isSameUser = Credentials.untilSignOut();
  const call = {};
  calls.set(subject, call);
  const isWanted = () =>
    calls.get(subject) === call && isSameUser() && Credentials.serialNumber === serialNumber;
  for (let attempt = 0; isWanted() && (attempt === 0 || isConnectionOpen()); attempt++) {
    let answer: T;
    try {
      answer = await ask();
    } catch (error) {
      log.warn(`The ${subject} could not be read`, error);
      if (failureOf(error) === 'refused') return;
      await delay(growingWait(attempt)).promise;
      continue;
    }
    try {
      if (isWanted()) take(answer);
    } catch (error) {
      // Another answer would meet the same fault of the app.
      log.error(`The ${subject} could not be taken over`, error);
    }
    return;
  }
}
