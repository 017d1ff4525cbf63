import { replaceConnection } from '../data/events/webSocketConnection.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';

/**
 * Ends with the event stream of the new home. After a refusal for the sake of the terms these are shown first; it stands
 * while the user has not read them to their end.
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
