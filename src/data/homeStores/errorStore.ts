import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { Store } from '../stores/store.ts';
import { getStore } from '../stores/storeRegistry.ts';

/** The messages that mean that a device cannot be operated. */
const problems = new Set([
  'DeviceUnreachable',
  'DeviceFactoryReset',
  'MsgUnreachable',
  'DeviceInclusionPending',
  'GlowLampUnreachable',
  'GlowBridgeUnreachable',
]);

/** Which devices have a problem, by device id. False: the device has indicators, but none of a problem. */
export class ErrorStore extends Store<{ data: Record<string, boolean> }> {
  constructor() {
    super(() => ({ data: {} }));
    const indicator = getStore('indicator');
    indicator.subscribe(() => {
      const devices = Object.entries(indicator.state.indicators).map(
        ([deviceId, records]) =>
          [deviceId, records.some(({ message }) => problems.has(getIdFromLinkPath(message?.type)))] as const,
      );
      this.setState({ data: Object.fromEntries(devices) });
    });
  }
}
