/*
 * Reads the Wi-Fi networks a unit sees over Bluetooth and puts them into the wifi list store. A
 * full read first asks the unit to scan, then reads twenty slots side by side; each slot's
 * characteristic leads to three descriptors, and each answer goes through prepareResultForStore
 * into the list under the current scan id. Rescanning on its own only sends the request and reads
 * nothing back. The connection is taken once per call and handed down, so a read never switches to
 * another unit halfway.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { type BluetoothFailure, phone } from '../../phone/phone.ts';
import { fromBase64 } from '../../text/base64Text.ts';
import { leaveSetup, leaveSetupIfLost, logFailure } from './bluetoothFailures.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { byteToBase64, type HotspotConnection, uuidOf } from './hotspotConnection.ts';
import { wifiListActions } from './wifiActions.ts';

const { RESCAN } = staticConfig.generalStatic.BLUETOOTH;

/** Each holds one network. */
const slots = Array.from({ length: 20 }, (_, index) => 101 + index);
/** Name, signal strength and security. */
const kinds = ['2', '4', '5'];
const signalKind = '4';
const signalPerLevel = 25;

const askForScan = (connection: HotspotConnection) => connection.write(RESCAN, byteToBase64(1));

/** Makes the unit look around anew. */
export async function rescan(): Promise<void> {
  const { connection } = BluetoothHotspotClient;
  try {
    if (connection) await askForScan(connection);
  } catch (error) {
    // A failure is only logged, so a caller that repeats this can go on with its next round.
    logFailure('The periodicly rescan has an error', error as BluetoothFailure);
  }
}

/** All bytes are one number, the highest first. */
function levelOf(value: string): number {
  // Each byte becomes two hex digits, and the padding keeps a small byte from losing its zero. The
  // bytes 0x00 and 0x4B give "004b", which is 75, and 75 / 25 makes level 3; 74 is still level 2.
  const digits = Array.from(atob(value), (byte) => byte.charCodeAt(0).toString(16).padStart(2, '0'));
  return Math.floor(Number.parseInt(digits.join(''), 16) / signalPerLevel);
}

interface DescriptorResult {
  characteristic: string;
  value: string;
}

export function prepareResultForStore(
  { characteristic, value }: DescriptorResult,
  slot: number,
  kind: string,
  scanId: string,
): void {
  let fact: string | number | undefined;
  if (kind === signalKind) fact = levelOf(value);
  else {
    // Zero bytes are dropped wherever they stand in the text, not only at its end.
    fact = fromBase64(value)?.replaceAll('\0', '');
    if (fact === undefined) log.info(`cannot decode characteristic ${characteristic}`);
  }
  // Text that could not be decoded is still passed on, as an empty string.
  wifiListActions.addWifiToList(scanId, slot, kind, fact ?? '');
}

/** Reads which Wi-Fi networks the unit sees. */
class WifiScanner {
  #scanId = '';

  async getWifiNetworks(scanId: string): Promise<void> {
    this.#scanId = scanId;
    const { connection } = BluetoothHotspotClient;
    if (!connection) return;
    let failure: BluetoothFailure | undefined;
    try {
      await askForScan(connection);
    } catch (error) {
      failure = error as BluetoothFailure;
      logFailure('An error occurs in scan process ', failure);
    }
    // The slots are read even when the request failed, since one readable slot is enough to stay
    // in setup. #readSlot turns its failures into false, so this waits for all twenty.
    const isRead = await Promise.all(slots.map((slot) => this.#readSlot(connection, slot)));
    // Not a word from the unit: the list would wait for ever.
    if (failure && !isRead.includes(true) && !connection.hasEnded) leaveSetup(failure);
  }

  async #readSlot(connection: HotspotConnection, slot: number): Promise<boolean> {
    const { bluetooth } = phone();
    if (!bluetooth || connection.hasEnded) return false;
    try {
      // Slot 101 is asked for as "0101" and slot 120 as "0120". The descriptors are then looked up
      // with the id from the answer, not with the one sent.
      const { characteristic } = await bluetooth.read(connection.place(uuidOf(`0${slot}`)));
      await Promise.all(kinds.map((kind) => this.#readFact(connection, characteristic, slot, kind)));
      return true;
    } catch (error) {
      logFailure('Can not read this network', error as BluetoothFailure);
      return false;
    }
  }

  async #readFact(
    connection: HotspotConnection,
    characteristic: string,
    slot: number,
    kind: string,
  ): Promise<void> {
    const place = connection.place(characteristic);
    // The two characters at positions 6 and 7 of the characteristic's id tie the descriptor to its
    // slot: kind "4" with "17" there gives "0417".
    const descriptor = uuidOf(`0${kind}${characteristic.slice(6, 8)}`);
    try {
      const answer = await phone().bluetooth?.readDescriptor({ ...place, descriptor });
      if (answer) prepareResultForStore({ characteristic, ...answer }, slot, kind, this.#scanId);
    } catch (error) {
      // Caught here, a missing fact does not spoil the other two, and the slot still counts as
      // read.
      logFailure('An error occurs with the BT request', error as BluetoothFailure);
      if (!connection.hasEnded) leaveSetupIfLost(error as BluetoothFailure);
    }
  }
}

export const BluetoothWifiScanner = new WifiScanner();
