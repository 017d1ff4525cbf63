/*
 * Plays the search for a device that joins the Wi-Fi: a timer answers with a fixed device or the
 * trouble set by then, and a new start replaces a pending answer.
 */
import type { EspTouch } from '../../src/phone/phone.ts';
import { notes } from './notes.ts';
import { troubles } from './troubles.ts';

const passwordPlace = 5;
let answer: ReturnType<typeof setTimeout> | undefined;

export const espTouch: EspTouch = {
  start(network, found, failed) {
    // `with` copies, so the caller keeps the password; fewer than six entries throw.
    notes.espTouch.push(network.with(passwordPlace, '***'));
    clearTimeout(answer);
    answer = setTimeout(() => {
      if ('espTouch' in troubles.fail) failed?.(troubles.fail.espTouch);
      else found({ bssid: '5c:cf:7f:10:20:30', ip: '192.168.1.44' });
    }, troubles.slow.espTouch ?? 2000);
  },
  stop: async () => clearTimeout(answer),
};
