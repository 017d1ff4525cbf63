import { Store } from '../../data/stores/store.ts';
import { connectToWifiActions } from './wifiActions.ts';

interface ConnectToWifiState {
  /** The unit has not got the network's name and password. */
  btHasWriteError: boolean;
  /** The unit's last word on its connection. */
  connectedStatus?: number;
}

/** The central unit on its way into a network that was typed in. */
export class ConnectToWifiStore extends Store<ConnectToWifiState> {
  constructor() {
    super(() => ({ btHasWriteError: false, connectedStatus: undefined }), connectToWifiActions);
  }

  onBtHasWriteError(): void {
    this.setState({ btHasWriteError: true });
  }

  onUpdateSubscribeStatus(connectedStatus: number): void {
    this.setState({ connectedStatus });
  }

  onResetStore(): void {
    this.reset();
  }
}
