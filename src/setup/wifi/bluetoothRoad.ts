import { useEffect, useState } from 'react';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { type BluetoothFailure, phone } from '../../phone/phone.ts';
import { isAndroid } from '../../signIn/environmentChecks.ts';
import { logFailure } from './bluetoothFailures.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';

/** An Android phone finds units over Bluetooth, but cannot tell them a network. */
export const canSetUpWifi = (): boolean => !isAndroid();

export const bluetoothInstructions = '/firstTimeUse/bluetoothInstructions';

/** The next page on the way to a unit over Bluetooth. */
export async function nextBluetoothPage(): Promise<string> {
  await Promise.all([
    BluetoothHotspotClient.checkPermission(),
    BluetoothHotspotClient.checkLocationEnabled(),
  ]);
  if (!(await phone().bluetooth?.isEnabled())) return bluetoothInstructions;
  const { locationServicesPermission, scanningPermission } = getStore('wifiBtSetup').state;
  const mayScan = locationServicesPermission && scanningPermission;
  return isAndroid() && !mayScan
    ? '/firstTimeUse/geolocationServicesPermission'
    : '/firstTimeUse/connectingToCentralUnit';
}

/**
 * Tells the next page at once, and again whenever Bluetooth is switched on or off. One that does not answer counts as
 * switched off. A phone without Bluetooth is told nothing.
 */
export async function followBluetooth(tell: (page: string) => void): Promise<void> {
  const fail = (failure: BluetoothFailure) => {
    logFailure('BT - the adapter is silent', failure);
    tell(bluetoothInstructions);
  };
  await phone()
    .bluetooth?.initialize(() => void nextBluetoothPage().then(tell, fail))
    .catch(fail);
}

/** The next page, nothing until it is known. A phone without Bluetooth takes `otherRoad`. */
export function useBluetoothPage(otherRoad: string): string | undefined {
  const [page, setPage] = useState(phone().bluetooth ? undefined : otherRoad);
  useEffect(() => void followBluetooth(setPage), []);
  return page;
}
