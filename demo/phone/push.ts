/*
 * Plays the phone's push service for the demo: `init` keeps the app's handlers in a module
 * variable, through which `reportRegistration` and `notify` reach the app. Before `init` both do
 * nothing.
 */
import type { PushHandlers, PushNotification, PushService } from '../../src/phone/phone.ts';
import { notes } from './notes.ts';
import { troubles, wait } from './troubles.ts';

let handlers: PushHandlers | undefined;

export function reportRegistration(registrationId: string): void {
  handlers?.registration({ registrationId });
}

export function notify(notification: PushNotification): void {
  handlers?.notification(notification);
}

/** `phoneId` makes the same registration at every start. */
export const createPush = (phoneId: string) => ({
  init(_options: unknown, given: PushHandlers): PushService {
    handlers = given;
    void wait(troubles.slow.push).then(() => {
      // Looked up after the wait, so a failure set in the meantime still holds the registration
      // back.
      if (!('push' in troubles.fail)) reportRegistration(`registration-${phoneId}`);
    });
    return {
      finish: () => {
        notes.finishedPushes++;
      },
    };
  },
});
