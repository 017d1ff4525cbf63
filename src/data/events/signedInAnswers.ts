import { log } from '../../log/log.ts';
import { Credentials } from '../transport/credentials.ts';

/** Applies an answer that nobody waits for; a failure is logged, an answer for a former account dropped. */
export async function applyAnswer<T>(
  request: Promise<T>,
  apply: (answer: T) => void,
  failure = 'The entity of an event cannot be fetched',
): Promise<void> {
  const account = Credentials.accountName;
  try {
    const answer = await request;
    if (account === Credentials.accountName) apply(answer);
  } catch (error) {
    log.error(failure, error);
  }
}
