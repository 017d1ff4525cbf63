import { omit } from 'es-toolkit';
import { Store } from '../../data/stores/store.ts';
import { wifiListActions } from './wifiActions.ts';

/** As far as the unit has told it. */
export interface WifiNetwork {
  ssid?: string;
  frequency?: string;
  /** Level 0 to 4, or more. */
  signalStrength?: number;
  security?: string;
  active?: string;
}

/** By the kind under which the unit tells them. */
const facts: Record<string, keyof WifiNetwork> = {
  2: 'ssid',
  3: 'frequency',
  4: 'signalStrength',
  5: 'security',
  6: 'active',
};

/** Wi-Fi networks that the central unit sees: by scan, then by slot. */
export class WifiListStore extends Store<{
  detectedWifiNetworks: Record<string, Record<string, WifiNetwork>>;
}> {
  constructor() {
    super(() => ({ detectedWifiNetworks: {} }), wifiListActions);
  }

  onAddWifiToList(scanId: string, slot: number, kind: string, value: string | number): void {
    const { detectedWifiNetworks } = this.state;
    const scan = detectedWifiNetworks[scanId];
    const network = { ...scan?.[slot], [facts[kind]!]: value };
    this.setState({
      detectedWifiNetworks: { ...detectedWifiNetworks, [scanId]: { ...scan, [slot]: network } },
    });
  }

  onRemoveWifiNetworks(scanId: string): void {
    this.setState({ detectedWifiNetworks: omit(this.state.detectedWifiNetworks, [scanId]) });
  }
}
