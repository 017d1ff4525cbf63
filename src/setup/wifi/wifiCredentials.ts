import { staticConfig } from '../../config/staticConfig.ts';
import { delay } from '../../data/transport/promiseUtils.ts';
import type { BluetoothFailure } from '../../phone/phone.ts';
import { toBase64 } from '../../text/base64Text.ts';
import { logFailure } from './bluetoothFailures.ts';
import { byteToBase64, type HotspotConnection } from './hotspotConnection.ts';

export interface WifiCredentials {
  ssid: string;
  password?: string;
  /** "wep", "wpa" or "wpa2"; means nothing without a password. */
  encryptionMethod?: string;
}

interface FailureHandlers {
  /** The unit has not got the network, its password or the command to join it. */
  notWritten: () => void;
  /** The unit itself makes trouble. */
  otherwise: (failure: BluetoothFailure) => void;
}

const { CONNECT, PASSWORD, SECURITY, SSID } = staticConfig.generalStatic.BLUETOOTH;

/** The unit needs it to leave the network that it is in. */
const leavingTime = 1000;

type Step = [characteristic: string, value: string, failed: (failure: BluetoothFailure) => void];

function stepsFor(network: WifiCredentials, { notWritten, otherwise }: FailureHandlers): Step[] {
  const { ssid, password, encryptionMethod } = network;
  const steps: Step[] = [[SSID, toBase64(ssid), notWritten]];
  if (password) {
    steps.push([PASSWORD, toBase64(password.trim()), notWritten]);
    if (encryptionMethod) steps.push([SECURITY, toBase64(encryptionMethod), otherwise]);
  }
  return [...steps, [CONNECT, byteToBase64(1), notWritten]];
}

/** Sends the unit into a network. Whether it has got there, it tells by its status. */
export async function sendCredentials(
  connection: HotspotConnection,
  network: WifiCredentials,
  handlers: FailureHandlers,
): Promise<void> {
  const write = async ([characteristic, value, failed]: Step): Promise<boolean> => {
    if (connection.hasEnded) return false;
    try {
      await connection.write(characteristic, value);
      return true;
    } catch (error) {
      const failure = error as BluetoothFailure;
      logFailure('BT - the network was not written', failure);
      if (!connection.hasEnded) failed(failure);
      return false;
    }
  };
  if (!(await write([CONNECT, byteToBase64(0), handlers.otherwise]))) return;
  await delay(leavingTime).promise;
  for (const step of stepsFor(network, handlers)) if (!(await write(step))) return;
}
