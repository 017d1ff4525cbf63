/*
 * Keeps the entity cache and the published state of the capabilities in step. Each handler of a
 * system action changes the cached lists first and then publishes them through `setState`, so
 * listeners find the change already in the cache.
 */
import type { CapabilityConfig, CapabilityStateEntry } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

interface CapabilitiesState {
  capabilities: CapabilityConfig[];
  states: CapabilityStateEntry[];
}

/** The configurations and the states of all capabilities: the cached lists themselves, since every event publishes them. */
export class CapabilitiesStore extends Store<CapabilitiesState> {
  constructor() {
    super(() => ({ capabilities: [], states: [] }), systemActions);
  }

  /**
   * The lists belong to the cache, so resetting the state alone would leave the former entries
   * there to be published again.
   */
  override reset(): void {
    entityCache.capabilityConfigs.unload();
    entityCache.deviceStates.clear();
    super.reset();
  }

  onInitialized(): void {
    this.setState({
      capabilities: entityCache.capabilityConfigs.all(),
      states: entityCache.deviceStates.all(),
    });
  }

  onAddCapability(capability: CapabilityConfig): void {
    this.onChangeCapability(capability);
  }

  onChangeCapability(capability: CapabilityConfig): void {
    // Matched by `capabilityId`, as one device can have several capabilities; an unknown one is
    // appended, which is why adding takes the same path.
    entityCache.capabilityConfigs.replaceOrPush(
      capability,
      ({ capabilityId }) => capabilityId === capability.capabilityId,
    );
    this.onInitialized();
  }

  onRemoveCapabilities(capabilityIds: string[]): void {
    const removed = new Set(capabilityIds);
    entityCache.capabilityConfigs.removeAll(({ capabilityId }) => removed.has(capabilityId));
    entityCache.deviceStates.removeAll(({ capabilityId }) => removed.has(capabilityId));
    this.onInitialized();
  }

  onUpdateCapabilityState(_capabilityId: string, entry: CapabilityStateEntry): void {
    // The configurations are untouched, so only `states` is published.
    entityCache.deviceStates.replaceOrPushBy('capabilityId', entry);
    this.setState({ states: entityCache.deviceStates.all() });
  }
}
