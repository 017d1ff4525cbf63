/*
 * Publishes the rooms that entityCache holds. Each change goes to the cache first, and
 * onInitialized then publishes the whole map again. Adding is the same as changing, so a known id
 * is replaced.
 */
import type { Location } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

/** The rooms, by id. */
export class LocationsStore extends Store<{ locations: Record<string, Location> }> {
  constructor() {
    super(() => ({ locations: {} }), systemActions);
  }

  override reset(): void {
    entityCache.locations.unload();
    super.reset();
  }

  onInitialized(): void {
    // Copied, so that subscribers get a new object after each change.
    this.setState({ locations: { ...entityCache.locations.value() } });
  }

  onAddLocation(location: Location): void {
    this.onChangeLocation(location);
  }

  onChangeLocation(location: Location): void {
    entityCache.locations.define(location.id, location);
    this.onInitialized();
  }

  onRemoveLocation(locationId: string): void {
    void entityCache.locations.undefine(locationId);
    this.onInitialized();
  }
}
