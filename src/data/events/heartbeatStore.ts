import { log } from '../../log/log.ts';
import { socketActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { replaceConnection } from './webSocketConnection.ts';

const LONGEST_SILENCE = 180;
const nowInSeconds = () => Math.trunc(Date.now() / 1000);

/**
 * Notes when the back end's heartbeat last came, and replaces a stream that has fallen silent. Some back ends never send
 * one: their streams are left alone.
 */
export class HeartbeatStore extends Store<{ heartbeat: number }> {
  #isEverSent = false;

  constructor() {
    super(() => ({ heartbeat: 0 }), socketActions);
  }

  onHeartbeat(): void {
    this.#isEverSent = true;
    this.setState({ heartbeat: nowInSeconds() });
  }

  onResetHeartbeat(): void {
    log.info('WS: Heartbeat reset due to new connection');
    this.setState({ heartbeat: this.#isEverSent ? nowInSeconds() : 0 });
  }

  onPing(): void {
    const { heartbeat } = this.state;
    const silence = nowInSeconds() - heartbeat;
    if (heartbeat === 0 || silence <= LONGEST_SILENCE) return;
    log.warn(`WS: Heartbeat not received for ${silence}s, opening another connection`);
    replaceConnection();
  }
}
