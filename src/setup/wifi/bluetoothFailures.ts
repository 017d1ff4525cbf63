import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { BluetoothFailure } from '../../phone/phone.ts';

/** Kind and message alone: what was written may be a password. */
export function logFailure(text: string, failure?: Partial<BluetoothFailure>): void {
  log.warn(text, failure?.error, failure?.message);
}

const isOff = (failure?: Partial<BluetoothFailure>) => failure?.error === 'enable';

/** Nothing can go on from here: a step back to this page would only lead on again. */
export function leaveSetup(failure?: Partial<BluetoothFailure>): void {
  const page = isOff(failure) ? 'bluetoothInstructions' : 'shcScanTimeout';
  NavigationHistoryCache.goInto(`/firstTimeUse/${page}`);
}

/** A single request that fails may be bad luck. */
export function leaveSetupIfLost(failure?: Partial<BluetoothFailure>): void {
  if (isOff(failure) || failure?.error === 'service') leaveSetup(failure);
}
