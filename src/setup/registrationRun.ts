import { replaceConnection } from '../data/events/webSocketConnection.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';

/**
 * Registers a unit, and opens the event stream of its home. With the `refusal` of a try that failed because of the terms,
 * these are shown first; a user who does not read them to their end gets the same refusal again.
 */
export async function runRegistration<T>(register: () => Promise<T>, refusal?: unknown): Promise<T> {
  if (refusal) {
    await redirectToTermsAndCondition().catch(() => {
      throw refusal;
    });
  }
  const result = await register();
  // One that is open listens to the account's former unit, or to none.
  replaceConnection();
  return result;
}
