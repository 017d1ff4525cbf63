import { actions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';

/** The unit is in its network. Returns the page that follows. */
export function endWifiSetup(): string {
  void BluetoothHotspotClient.disconnect();
  actions.setRegistrationData(undefined, BluetoothHotspotClient.getShcSerialNumber());
  return Credentials.serialNumber ? '/connectedToTheInternet' : '/firstTimeUse/powerAndConnected';
}
