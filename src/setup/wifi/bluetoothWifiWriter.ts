/*
 * Sends a typed-in network name and password to the unit and listens for what becomes of it.
 * Subscribing remembers the connection of that moment, and both the sending and the unsubscribing
 * work on that one, even if the client has moved on to another unit. The unit's status and any
 * write error go to the connectToWifi actions, not to the caller.
 */
import type { BluetoothFailure } from '../../phone/phone.ts';
import { leaveSetupIfLost, logFailure } from './bluetoothFailures.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import type { HotspotConnection } from './hotspotConnection.ts';
import { connectToWifiActions } from './wifiActions.ts';
import { sendCredentials } from './wifiCredentials.ts';

/** Sends the unit into a network that was typed in. */
class WifiWriter {
  /** The one at the time of the subscription. */
  #connection: HotspotConnection | undefined;

  async subscribe(): Promise<void> {
    this.#connection = BluetoothHotspotClient.connection;
    try {
      await this.#connection?.subscribe(connectToWifiActions.updateSubscribeStatus);
    } catch (error) {
      logFailure('BT - subscribe failed', error as BluetoothFailure);
    }
  }

  async unsubscribe(): Promise<void> {
    // The field is emptied before the wait, so a subscription that begins meanwhile keeps the
    // connection it has set.
    const connection = this.#connection;
    this.#connection = undefined;
    try {
      await connection?.unsubscribe();
    } catch (error) {
      // Only a call on an existing connection can throw here, so it is surely set.
      this.#fail(connection!, error);
    }
  }

  #fail(connection: HotspotConnection, error: unknown): void {
    logFailure('BT - the unit did not answer', error as BluetoothFailure);
    if (!connection.hasEnded) leaveSetupIfLost(error as BluetoothFailure);
  }

  async connectToWifiNetwork(ssid: string, password?: string, encryptionMethod?: string): Promise<void> {
    // An earlier subscription may have failed, and nobody would hear whether the unit gets there.
    void this.subscribe();
    // subscribe() sets the field before its first await, so it is already up to date here although
    // nobody waited for the call.
    const connection = this.#connection;
    if (!connection) return connectToWifiActions.btHasWriteError();
    await sendCredentials(
      connection,
      { ssid, password, encryptionMethod },
      {
        notWritten: connectToWifiActions.btHasWriteError,
        // The write error is reported for every other failure too, which lets the page end its
        // waiting; setup is left only if the connection is lost.
        otherwise: (failure) => {
          connectToWifiActions.btHasWriteError();
          this.#fail(connection, failure);
        },
      },
    );
  }
}

export const BluetoothWifiWriter = new WifiWriter();
