import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getCapabilityStateWithIdByName } from '../data/stores/capabilityState.ts';
import type { CapabilityState } from '../records/records.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

/** The device's state of that name; nothing when no capability has it. */
export function getKnownState(
  deviceId: string,
  name: string,
  capabilityType?: string,
  capabilityId?: string,
): CapabilityState | undefined {
  const state = getCapabilityStateWithIdByName(deviceId, name, capabilityType, capabilityId);
  return state?.capabilityId ? state : undefined;
}

/** What a plug-in's control reports when the user has moved it. */
export interface StateChange {
  name: string;
  value: unknown;
  capabilityType?: string;
  capabilityId?: string;
}

export function requestStateChange(deviceId: string, change: StateChange): void {
  const state = getKnownState(deviceId, change.name, change.capabilityType, change.capabilityId);
  if (state) actions.capabilityStateChangeRequested(state, change.value);
}

/** Draws itself anew when a state of its device has changed, and for no other device. */
export abstract class DeviceStateFollower<P, S = {}> extends StoreConnectedPage<P, S> {
  constructor(props: P) {
    super(props);
    this.observe('capabilityState', ({ capabilityId }) => {
      if (!capabilityId || getDeviceByCapabilityId(capabilityId)?.id === this.deviceId) this.forceUpdate();
    });
  }

  protected abstract get deviceId(): string;
}
