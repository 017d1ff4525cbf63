/*
 * Takes requested and reported changes from the actions, writes them to the entity cache through
 * the capabilityState functions and then publishes which capability changed. The cache is always
 * written first, because subscribers read the new state from there. Reports that no entry takes
 * wait in a queue outside the store.
 */
import { log } from '../../log/log.ts';
import type { CapabilityState, StateMap } from '../../records/records.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { setCapabilityState, setPendingCapabilityState } from './capabilityState.ts';
import { noteChangeByPlugin } from './orders.ts';
import { changeCapabilityState } from './sendOrder.ts';
import { clearQueue, pushQueue, releaseQueued, startQueue } from './stateQueue.ts';

interface CapabilityStateChange {
  /** Whose state changed last; none: any may have changed. */
  capabilityId?: string;
  /**
   * Set by a report only; a request or a refresh leaves it out.
   */
  properties?: StateMap;
}

/** Carries requested and reported state changes, and tells the screens which capability changed. */
export class CapabilityStateStore extends Store<CapabilityStateChange> {
  constructor() {
    super(() => ({ capabilityId: undefined, properties: undefined }), actions);
  }

  override reset(): void {
    // The queue is not part of the store's state, so super.reset would leave its reports and timer
    // behind.
    clearQueue();
    super.reset();
  }

  onCapabilityStateChangeRequested(
    state: CapabilityState | undefined,
    value: unknown,
    postStateHandledInPlugin = false,
  ): void {
    if (!state?.capabilityId) {
      return log.warn(
        'A state change was requested for a property that no capability has',
        state?.stateEntity,
      );
    }
    setPendingCapabilityState(state, value);
    this.setState({ capabilityId: state.capabilityId });
    if (postStateHandledInPlugin) noteChangeByPlugin(state);
    // Failures are the request layer's; the user sees the value roll back.
    else changeCapabilityState(state, value).catch(() => {});
  }

  onCapabilityStateChanged(capabilityId: string, properties: StateMap): void {
    // Older reports go first, or they would later overwrite this one.
    releaseQueued(capabilityId);
    const entry = setCapabilityState(capabilityId, properties);
    if (entry) {
      systemActions.updateCapabilityState(capabilityId, entry);
      this.setState({ capabilityId, properties });
    } else {
      startQueue();
      // The arrival time lets the queue drop a report that waits too long.
      pushQueue({ capabilityId, properties, startTime: Date.now() });
    }
  }

  onRefreshCapabilityStates(capabilityId?: string): void {
    this.setState({ capabilityId });
  }
}
