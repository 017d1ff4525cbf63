import { replaceConnection } from '../data/events/webSocketConnection.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import type { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';

const questionPeriod = 3000;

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

/**
 * Asks again and again whether the new unit is connected, as long as the page is there. What it tells while the event
 * stream is being replaced, or the app is paused, reaches nobody.
 */
export function askForUnit(page: PromiseTrackingPage, tell: () => void): void {
  const ask = async () => {
    const status = await page.watch(getControllerStatus()).catch(() => undefined);
    if (status?.gateway.connected) tell();
  };
  void ask();
  page.repeat(() => void ask(), questionPeriod);
}
