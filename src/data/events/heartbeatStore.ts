import { log } from '../../log/log.ts';
import { socketActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { replaceConnection } from './webSocketConnection.ts';

const LONGEST_SILENCE = 180;
const nowInSeconds = () => Math.trunc(Date.now() / 1000);

/** Notes when the back end's heartbeat last came, and replaces a stream that has fallen silent. */
export class HeartbeatStore extends Store<{ heartbeat: number }> {
  constructor() {
    super(() => ({ heartbeat: 0 }), socketActions);
  }

  onHeartbeat(): void {
    this.setState({ heartbeat: nowInSeconds() });
  }

  onResetHeartbeat(): void {
    log.info('WS: Heartbeat reset due to new connection');
    this.setState({ heartbeat: 0 });
  }

  onPing(): void {
    const { heartbeat } = this.state;
    const silence = nowInSeconds() - heartbeat;
    if (heartbeat === 0 || silence <= LONGEST_SILENCE) return;
    log.warn(`WS: Heartbeat not received for ${silence}s, opening another connection`);
    replaceConnection();
  }
}

declare module '../stores/storeRegistry.ts' {
  interface NamedStores {
    heartbeat: HeartbeatStore;
  }
}
