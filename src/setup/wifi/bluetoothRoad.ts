import { getStore } from '../../data/stores/storeRegistry.ts';
import { type BluetoothFailure, phone } from '../../phone/phone.ts';
import { isAndroid } from '../../signIn/environmentChecks.ts';
import { logFailure } from './bluetoothFailures.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';

/** An Android phone finds units over Bluetooth, but cannot tell them a network. */
export const canSetUpWifi = (): boolean => !isAndroid();

/** The next page on the way to a unit over Bluetooth. */
export async function nextBluetoothPage(): Promise<string> {
  await Promise.all([
    BluetoothHotspotClient.checkPermission(),
    BluetoothHotspotClient.checkLocationEnabled(),
  ]);
  if (!(await phone().bluetooth?.isEnabled())) return '/firstTimeUse/bluetoothInstructions';
  const { locationServicesPermission, scanningPermission } = getStore('wifiBtSetup').state;
  const mayScan = locationServicesPermission && scanningPermission;
  return isAndroid() && !mayScan
    ? '/firstTimeUse/geolocationServicesPermission'
    : '/firstTimeUse/connectingToCentralUnit';
}

/** Tells it at once, and again whenever Bluetooth is switched on or off. Without Bluetooth, never. */
export async function followBluetooth(tell: (page: string) => void): Promise<void> {
  const fail = (failure: BluetoothFailure) => logFailure('BT - the adapter is silent', failure);
  await phone()
    .bluetooth?.initialize(() => void nextBluetoothPage().then(tell, fail))
    .catch(fail);
}
