/*
 * Finds a unit's hotspot over Bluetooth, connects to it, passes on the credentials of a Wi-Fi
 * network and takes leave again. Results reach the pages through btActions or a change of page,
 * hardly through return values. The usual order is initialize, which ends in a scan, then
 * selectShcHotspot with a find, isConnected to wait, and connectToWifiNetwork. A connection
 * carries its own flags hasEnded and hasFailed, which decide whether late failures still concern
 * the user. Starting again waits for a disconnection or a stopped scan that is still under way.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { type BluetoothFailure, type BluetoothLowEnergy, phone, type ScanResult } from '../../phone/phone.ts';
import { toBase64 } from '../../text/base64Text.ts';
import { leaveSetup, leaveSetupIfLost, logFailure } from './bluetoothFailures.ts';
import { HotspotConnection } from './hotspotConnection.ts';
import type { Hotspot } from './wifiBtSetupStore.ts';
import { sendCredentials } from './wifiCredentials.ts';

const { BLUETOOTH } = staticConfig.generalStatic;
/**
 * Four characters of beginning and blank, which hotspotOf cuts off, and twenty of serial number.
 */
const nameLength = 24;

/** Every unit asks who is talking to it. */
const phoneName = () => toBase64(phone().device.name || phone().device.model);

function hotspotOf({ address, name: deviceName, advertisement }: ScanResult): Hotspot | undefined {
  // A raw string has no localName to read, so the name of the device has to serve.
  const name = typeof advertisement === 'string' ? deviceName : advertisement?.localName;
  // Checked before the beginning of the name, so that a longer or shorter name with the same
  // beginning is refused. A missing name fails here too.
  if (name?.length !== nameLength) return undefined;
  const { serialNumber } = Credentials;
  // With a serial number in Credentials, the whole name has to match that unit; without one, the
  // beginning is enough.
  const isWanted = serialNumber
    ? name === `${BLUETOOTH.SH_HOTSPOT_NAME} ${serialNumber}`
    : name.startsWith(BLUETOOTH.SH_HOTSPOT_NAME);
  return isWanted ? { address, name, serialNumber: name.slice(4) } : undefined;
}

function reportError(): void {
  btActions.changeBtPendingState(false);
  btActions.requestError();
}

/** Speaks with the set-up hotspot of a central unit. Without Bluetooth, nothing happens. */
class HotspotClient {
  /** Stays after the end of the connection: the registration asks for it. */
  #serialNumber = '';
  /**
   * May still hold a connection that has ended; the getter below hides it, so methods that use the
   * getter treat it as none.
   */
  #connection: HotspotConnection | undefined;
  /** Whether the connection stands and the unit knows the phone. */
  #isReady: Promise<boolean> = Promise.resolve(false);
  #disconnecting: Promise<unknown> | undefined;
  #stopping: Promise<unknown> | undefined;
  /** Tells results of a scan from those of an earlier one. */
  #scan = 0;

  get connection(): HotspotConnection | undefined {
    return this.#connection?.hasEnded ? undefined : this.#connection;
  }

  getConnectionAddress(): string | undefined {
    return this.connection?.address;
  }

  getShcSerialNumber(): string {
    return this.#serialNumber;
  }

  /** Looks for a hotspot, or goes on with the one that is connected. */
  async initialize(): Promise<void> {
    // The end of a connection resets the store, with all that is found meanwhile.
    await this.#disconnecting;
    const { bluetooth } = phone();
    if (!bluetooth) return;
    try {
      if (!(await bluetooth.isInitialized())) await bluetooth.initialize(() => {});
    } catch (error) {
      this.#scanFailed(error);
      return;
    }
    const { connection } = this;
    if (connection?.hasFailed) {
      // Marked as ended before closing, so that errors from a link already known to be broken are
      // logged without opening a page.
      connection.hasEnded = true;
      await this.#close(connection);
    } else if (connection) {
      const { address } = connection;
      try {
        // If the link still stands, the search is skipped and the page for the network opens. If
        // it does not, a new scan follows.
        if (await bluetooth.isConnected(address)) {
          NavigationHistoryCache.goInto('/firstTimeUse/wlanConnection');
          return;
        }
      } catch (error) {
        // This kind is no failure here and leads on to the scan; other kinds end the attempt with
        // an error.
        if ((error as BluetoothFailure)?.error !== 'neverConnected') return reportError();
      }
    }
    await this.#scanAnew(bluetooth);
  }

  async #scanAnew(bluetooth: BluetoothLowEnergy): Promise<void> {
    try {
      if (await bluetooth.isScanning()) await bluetooth.stopScan();
    } catch (error) {
      logFailure('BT - stop scan after checking failed', error as BluetoothFailure);
      btActions.requestError();
      return;
    }
    await this.startScanning();
  }

  #scanFailed(error: unknown): void {
    logFailure('BT - scan devices failed: ', error as BluetoothFailure);
    reportError();
  }

  /** The first match ends the scan, unless all are wanted. */
  async startScanning(takeAll = false): Promise<void> {
    // Without this wait, a stop still under way could end the scan that is about to start.
    await this.#stopping;
    const { bluetooth } = phone();
    const scan = ++this.#scan;
    let isFound = false;
    const take = async (result: ScanResult) => {
      const hotspot = hotspotOf(result);
      // After a newer scan has begun or scanning was stopped, the numbers differ and late results
      // are dropped.
      if (!hotspot || isFound || scan !== this.#scan) return;
      if (takeAll) return btActions.addDetectedShcDevice(hotspot);
      // Set before the wait, because further results can arrive while the scan is being stopped.
      // If stopping fails twice, it turns false again and the next match gets its chance.
      isFound = true;
      isFound = await this.#endScan(bluetooth!);
      // Compared again, since scanning may have been stopped or restarted during the wait.
      if (isFound && scan === this.#scan) btActions.addDetectedShcDevice(hotspot);
    };
    try {
      await bluetooth?.startScan((result) => void take(result));
    } catch (error) {
      this.#scanFailed(error);
    }
  }

  async #endScan(bluetooth: BluetoothLowEnergy): Promise<boolean> {
    // Two attempts, each with its own text for the log; the first success returns at once.
    for (const failure of ['BT - stop scan failed: ', 'BT - the second stop scan fail: ']) {
      try {
        await bluetooth.stopScan();
        return true;
      } catch (error) {
        logFailure(failure, error as BluetoothFailure);
      }
    }
    return false;
  }

  async stopBtScanning(): Promise<void> {
    // Raised before the request, so that results are ignored from now on even if the phone fails
    // to stop.
    this.#scan += 1;
    // The catch keeps this promise from rejecting, so startScanning can wait for it without
    // handling an error.
    this.#stopping = phone()
      .bluetooth?.stopScan()
      .catch((error: BluetoothFailure) => logFailure('BT - stop scan failed:', error));
    await this.#stopping;
  }

  /** Whether it works out, `isConnected` tells. */
  selectShcHotspot({ address, serialNumber }: Pick<Hotspot, 'address' | 'serialNumber'>): void {
    const former = this.#connection;
    this.#serialNumber = serialNumber;
    this.#connection = new HotspotConnection(address);
    if (former && !former.hasEnded) {
      former.hasEnded = true;
      // For the same address the link is left open, because closing it would cut off the new
      // connection as well.
      if (former.address !== address) void this.#close(former);
    }
    // Not awaited: the caller gets control back at once and learns the outcome from isConnected.
    this.#isReady = this.#connect(this.#connection);
  }

  /** Resolves when the connection that was begun last stands, or has failed. */
  isConnected(): Promise<boolean> {
    return this.connection?.hasFailed ? Promise.resolve(false) : this.#isReady;
  }

  async #connect(connection: HotspotConnection): Promise<boolean> {
    const { bluetooth } = phone();
    if (!bluetooth) return false;
    if (!(await this.#open(bluetooth, connection))) return false;
    try {
      if (!(await bluetooth.isDiscovered(connection.address))) {
        try {
          await bluetooth.discover(connection.address);
        } catch (error) {
          // Marks the connection, so that initialize closes it at the next try instead of going on
          // with it.
          connection.hasFailed = true;
          logFailure('BT - the services were not discovered', error as BluetoothFailure);
          if (!connection.hasEnded) reportError();
          return false;
        }
      }
      await connection.write(BLUETOOTH.CLIENT_NAME, phoneName());
    } catch (error) {
      // With this flag, isConnected answers false for the current connection, although the promise
      // returned below stays pending.
      connection.hasFailed = true;
      this.#fail(connection, error);
      // The failure has opened a page of its own.
      return new Promise(() => {});
    }
    // Another unit may have been chosen, or the connection ended, while this ran; the store must
    // then hear nothing of it.
    if (connection.hasEnded) return false;
    btActions.resetWifiNetworks();
    btActions.connectToShcSucceed();
    return true;
  }

  async #open(bluetooth: BluetoothLowEnergy, connection: HotspotConnection): Promise<boolean> {
    const { address } = connection;
    // A failed query counts as not open, and connecting is tried.
    const isOpen = await bluetooth.isConnected(address).catch(() => false);
    if (isOpen) return true;
    try {
      const answer = await bluetooth.connect(address).catch((error: BluetoothFailure) => {
        // Other kinds go to the outer catch, which also ends the pending state; a failed reconnect
        // is logged here and turned into undefined.
        if (error?.error !== 'connect') throw error;
        return bluetooth.reconnect(address).catch((cause: BluetoothFailure) => {
          logFailure('BT - reconnect failed', cause);
          return undefined;
        });
      });
      // The phone's answer decides which address the later requests use.
      if (answer) connection.address = answer.address;
      else if (!connection.hasEnded) btActions.requestError();
      return answer !== undefined;
    } catch (error) {
      logFailure('BT - connect failed', error as BluetoothFailure);
      if (!connection.hasEnded) reportError();
      return false;
    }
  }

  #fail(connection: HotspotConnection, error: unknown): void {
    logFailure('BT - an error has encounter', error as BluetoothFailure);
    // After the end of a connection its failures are logged and nothing more, which lets #close
    // run into errors quietly.
    if (!connection.hasEnded) leaveSetup(error as BluetoothFailure);
  }

  async subscribe(): Promise<void> {
    try {
      await this.connection?.subscribe((status) => {
        btActions.connectedStatus(status);
        // On FAILED the waiting ends here; other statuses leave the pending state as it is.
        if (status === BLUETOOTH.SUBSCRIBE_STATUS.FAILED) btActions.changeBtPendingState(false);
      });
    } catch (error) {
      logFailure('BT - subscribe failed', error as BluetoothFailure);
    }
  }

  async unsubscribe(): Promise<void> {
    const { connection } = this;
    if (connection) await this.#unsubscribe(connection);
  }

  async #unsubscribe(connection: HotspotConnection): Promise<void> {
    try {
      // Status 0 is raised only when the connection reports that it really ended a subscription.
      if (await connection.unsubscribe()) btActions.connectedStatus(0);
    } catch (error) {
      this.#fail(connection, error);
    }
  }

  async connectToWifiNetwork(ssid: string, password?: string, encryptionMethod?: string): Promise<void> {
    const { connection } = this;
    // Checked before the pending state is set, so that a call without a connection does not leave
    // the page waiting.
    if (!connection || !phone().bluetooth) return;
    btActions.changeBtPendingState(true);
    // An earlier subscription may have failed, and nobody would hear whether the unit gets there.
    void this.subscribe();
    // Ends the waiting in both failure cases; otherwise also opens a help page if the link itself
    // seems to be lost.
    const notWritten = () => btActions.changeBtPendingState(false);
    await sendCredentials(
      connection,
      { ssid, password, encryptionMethod },
      {
        notWritten,
        otherwise: (failure) => {
          notWritten();
          leaveSetupIfLost(failure);
        },
      },
    );
  }

  /** Takes leave of the unit. In the end the address is forgotten, whatever the unit answers. */
  async disconnect(): Promise<void> {
    // The part of #end up to its first wait runs right here, so the connection counts as ended
    // before this method gives up control.
    const end = this.#end(this.#connection);
    // Joined with an earlier disconnection, so that initialize waits for both and not just for the
    // later one.
    this.#disconnecting = Promise.all([this.#disconnecting, end]);
    await end;
  }

  async #end(connection: HotspotConnection | undefined): Promise<void> {
    if (connection && !connection.hasEnded) {
      connection.hasEnded = true;
      await this.#close(connection, true);
    }
    // If another unit was chosen while this one was being closed, that newer connection must stay.
    if (this.#connection === connection) this.#connection = undefined;
    btActions.reset();
  }

  async #close(connection: HotspotConnection, sayGoodbye = false): Promise<void> {
    const { bluetooth } = phone();
    if (!bluetooth) return;
    const { address } = connection;
    // The order counts: ending the subscription and saying goodbye need the link that the last two
    // steps take down.
    const steps = [
      () => connection.unsubscribe(),
      () => sayGoodbye && connection.write(BLUETOOTH.BLUETOOTH_DISCONNECT, phoneName()),
      () => bluetooth.disconnect(address),
      () => bluetooth.close(address),
    ];
    for (const step of steps) {
      // Each step has its own try, so that the address is closed even when the unit no longer
      // answers the steps before.
      try {
        await step();
      } catch (error) {
        this.#fail(connection, error);
      }
    }
  }

  // What Android asks for before it scans

  async checkPermission(): Promise<void> {
    await this.#ask((bluetooth) => bluetooth.hasPermission(), btActions.setScanningPermission);
  }

  async checkLocationEnabled(): Promise<void> {
    await this.#ask((bluetooth) => bluetooth.isLocationEnabled(), btActions.setLocationServicesPermission);
  }

  async requestPermission(): Promise<void> {
    await this.#ask(
      (bluetooth) => bluetooth.requestPermission(),
      (isGranted) => {
        // A refusal leaves the store as it was; only checkPermission stores a negative answer.
        if (isGranted) btActions.setScanningPermission(true);
      },
    );
  }

  async #ask(
    question: (bluetooth: BluetoothLowEnergy) => Promise<boolean>,
    take: (answer: boolean) => void,
  ): Promise<void> {
    const { bluetooth } = phone();
    if (!bluetooth) return;
    try {
      // A question that fails does not reach take, so the store keeps its last known answer.
      take(await question(bluetooth));
    } catch (error) {
      log.warn('BT - a permission is not known', error);
    }
  }

  /** The next account must not go on with the unit of this one. */
  forget(): void {
    // Cleared here because disconnect leaves it in place for the registration.
    this.#serialNumber = '';
    if (this.#connection) void this.disconnect();
  }
}

export const BluetoothHotspotClient = new HotspotClient();

// Ties the shared client to the general clean-up, which runs forget without waiting for the
// disconnection.
onDeInitialize(() => BluetoothHotspotClient.forget());
