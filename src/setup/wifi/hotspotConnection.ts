import { staticConfig } from '../../config/staticConfig.ts';
import { type BluetoothLowEnergy, type CharacteristicPlace, phone } from '../../phone/phone.ts';

const { BLUETOOTH } = staticConfig.generalStatic;

export const uuidOf = (middle: string): string => BLUETOOTH.UUID_PREFIX + middle + BLUETOOTH.UUID;

export const byteToBase64 = (byte: number): string => btoa(String.fromCharCode(byte));

/** The second byte; nothing for 0, which says nothing, and for the answer that confirms a subscription. */
const statusOf = (value: string | undefined): number | undefined =>
  (value && atob(value).charCodeAt(1)) || undefined;

/** One connection to a unit's hotspot. Whoever works on it keeps it, so that nothing reaches the next unit. */
export class HotspotConnection {
  address: string;
  /** It is being given up: whatever fails from now on troubles nobody. */
  hasEnded = false;
  /** It stands, but the unit does not know the phone. */
  hasFailed = false;
  isSubscribed = false;
  #told: (status: number) => void = () => {};
  /** Ending a subscription takes its time, and one that begins meanwhile would be lost. */
  #lastStep: Promise<unknown> = Promise.resolve();

  constructor(address: string) {
    this.address = address;
  }

  place(characteristic: string): CharacteristicPlace {
    return { address: this.address, service: uuidOf(BLUETOOTH.SERVICE), characteristic };
  }

  async write(characteristic: string, value: string): Promise<void> {
    await phone().bluetooth?.write({ ...this.place(uuidOf(characteristic)), value });
  }

  /** Hears what becomes of the unit's own connection. There is one listener, the last. */
  subscribe(told: (status: number) => void): Promise<void> {
    this.#told = told;
    return this.#inTurn(async (bluetooth, place) => {
      if (this.isSubscribed || this.hasEnded) return;
      await bluetooth.subscribe(place, ({ value }) => {
        const status = statusOf(value);
        if (status && !this.hasEnded) this.#told(status);
      });
      this.isSubscribed = true;
    });
  }

  /** True: there was a subscription, and it has ended. */
  unsubscribe(): Promise<boolean> {
    return this.#inTurn(async (bluetooth, place) => {
      if (!this.isSubscribed) return false;
      this.isSubscribed = false;
      await bluetooth.unsubscribe(place);
      return true;
    });
  }

  #inTurn<T>(step: (bluetooth: BluetoothLowEnergy, place: CharacteristicPlace) => Promise<T>): Promise<T> {
    const next = this.#lastStep.then(() => {
      const { bluetooth } = phone();
      return bluetooth && step(bluetooth, this.place(uuidOf(BLUETOOTH.CONNECTION_STATUS)));
    });
    this.#lastStep = next.catch(() => {});
    return next as Promise<T>;
  }
}
