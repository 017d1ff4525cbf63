import { btActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import type { WifiNetwork } from './wifiListStore.ts';

/** A central unit that offers its set-up over Bluetooth. */
export interface Hotspot {
  address: string;
  name: string;
  serialNumber: string;
}

interface WifiBtSetupState {
  detectedShcDevices: Hotspot[];
  /** Something is under way. */
  loading: boolean;
  scanTimeout: boolean;
  /** The one that the user has picked. */
  selectedWifiNetwork?: WifiNetwork;
  /** The unit's last word on its connection, 0 after the end of the subscription. */
  connectedStatus?: number;
  locationServicesPermission?: boolean;
  scanningPermission?: boolean;
  hasError: boolean;
  /** The unit knows who is talking to it. */
  connectToShcSucceed: boolean;
}

/** The Wi-Fi set-up over Bluetooth. */
export class WifiBtSetupStore extends Store<WifiBtSetupState> {
  constructor() {
    super(
      () => ({
        detectedShcDevices: [],
        loading: true,
        scanTimeout: false,
        selectedWifiNetwork: undefined,
        connectedStatus: undefined,
        locationServicesPermission: undefined,
        scanningPermission: undefined,
        hasError: false,
        connectToShcSucceed: false,
      }),
      btActions,
    );
  }

  onReset(): void {
    this.reset();
  }

  onResetWifiNetworks(): void {
    this.setState({ selectedWifiNetwork: undefined });
  }

  onAddDetectedShcDevice(hotspot: Hotspot): void {
    const { detectedShcDevices } = this.state;
    if (detectedShcDevices.some(({ address }) => address === hotspot.address)) return;
    this.setState({ detectedShcDevices: [...detectedShcDevices, hotspot] });
  }

  onShcScanningTimeout(scanTimeout: boolean): void {
    this.setState({ scanTimeout });
  }

  onSelectWifiBtNetwork(selectedWifiNetwork: WifiNetwork): void {
    this.setState({ selectedWifiNetwork });
  }

  onConnectedStatus(connectedStatus: number): void {
    this.setState({ connectedStatus });
  }

  onChangeBtPendingState(loading: boolean): void {
    this.setState({ loading });
  }

  onSetLocationServicesPermission(locationServicesPermission: boolean): void {
    this.setState({ locationServicesPermission });
  }

  onSetScanningPermission(scanningPermission: boolean): void {
    this.setState({ scanningPermission });
  }

  onRequestError(): void {
    this.setState({ hasError: true });
  }

  onConnectToShcSucceed(): void {
    this.setState({ connectToShcSucceed: true });
  }
}
