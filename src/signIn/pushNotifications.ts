import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { staticConfig } from '../config/staticConfig.ts';
import { phone } from '../phone/phone.ts';
import {
  createService,
  endSubscription,
  type PushRegistration,
  setupSubscription,
  subscribe,
  unsubscribe,
} from './pushSubscriptions.ts';

const platform = 'GCM';

/** The id under which this phone's subscription is filed; the same at every start. */
export const deviceUuidHash = (uuid: string): string => bytesToHex(sha256(utf8ToBytes(uuid)));

const deviceId = () => deviceUuidHash(phone().device.uuid);

let service: PushRegistration | undefined;
let signedIn = false;

const signOn = () => setupSubscription(deviceId(), platform, service?.id ?? '');

/** The phone may report its id after the sign-in, or a new one at any time: the subscription follows. */
export function createPushService(): void {
  service = createService({ android: { senderID: staticConfig.constants.senderId } }, () => {
    if (signedIn) void signOn();
  });
}

export const pushNotifications = {
  login(): Promise<void> {
    signedIn = true;
    return signOn();
  },
  logout(): Promise<void> {
    signedIn = false;
    return endSubscription(deviceId(), platform);
  },
  register: (filters: { type: string }): Promise<void> =>
    subscribe(deviceId(), platform, service?.id ?? '', filters),
  unregister: (): Promise<void> => unsubscribe(deviceId(), platform),
};
