/*
 * Keeps a position and its free-form details as the state of one store, both undefined at first.
 * Loading the position asks the browser and fills the state later, while details are taken over at
 * once.
 */
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../log/log.ts';
import { currentPosition } from './currentPosition.ts';

interface GeoLocationState {
  location?: { lat: number; lng: number };
  details?: Record<string, unknown>;
}

/** Where the home stands on the map. */
export class GeoLocationStore extends Store<GeoLocationState> {
  constructor() {
    super(() => ({ location: undefined, details: undefined }), actions);
  }

  onLoadUserLocation(): void {
    currentPosition().then(
      (location) => this.setState({ location }),
      (error: unknown) => log.warn('The position is not known', error),
    );
  }

  onSetLocationDetails(details: Record<string, unknown>): void {
    this.setState({ details });
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    geoLocation: GeoLocationStore;
  }
}
