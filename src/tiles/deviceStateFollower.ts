import type { Component } from 'react';
import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { getCapabilityStateWithIdByName } from '../data/homeStores/capabilityState.ts';
import type { CapabilityStateStore } from '../data/homeStores/capabilityStateStore.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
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

type Followers = Map<string, Set<Component>>;

const followersOf = new WeakMap<CapabilityStateStore, Followers>();

/**
 * The components in view, by device. One subscription serves them all: a home has hundreds of tiles, and an event is
 * about one.
 */
function getFollowers(): Followers {
  const store = getStore('capabilityState');
  let followers = followersOf.get(store);
  if (!followers) {
    const made: Followers = new Map();
    store.subscribe(({ capabilityId }) => {
      const id = capabilityId && getDeviceByCapabilityId(capabilityId)?.id;
      const concerned = capabilityId ? [made.get(id ?? '') ?? []] : [...made.values()];
      for (const follower of concerned.flatMap((some) => [...some])) follower.forceUpdate();
    });
    followersOf.set(store, (followers = made));
  }
  return followers;
}

/** Draws itself anew when a state of its device has changed, and for no other device. */
export abstract class DeviceStateFollower<P, S = {}> extends StoreConnectedPage<P, S> {
  readonly #seen = getStore('capabilityState').state;
  #stopFollowing = () => {};
  #followed?: string;

  protected abstract get deviceId(): string;

  override componentDidMount(): void {
    super.componentDidMount();
    this.#follow();
    if (getStore('capabilityState').state !== this.#seen) this.forceUpdate();
  }

  override componentDidUpdate(): void {
    if (this.deviceId !== this.#followed) this.#follow();
  }

  override componentWillUnmount(): void {
    this.#stopFollowing();
    super.componentWillUnmount();
  }

  #follow(): void {
    this.#stopFollowing();
    const id = this.deviceId;
    const followers = getFollowers();
    const same = followers.get(id) ?? new Set();
    followers.set(id, same.add(this));
    this.#followed = id;
    this.#stopFollowing = () => {
      same.delete(this);
      if (!same.size && followers.get(id) === same) followers.delete(id);
    };
  }
}
