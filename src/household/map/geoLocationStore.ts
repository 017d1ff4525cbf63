import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { log } from '../../log/log.ts';
import type { Address, Coordinates } from '../../records/records.ts';
import { homeSetupModel } from '../homeSetupModel.ts';
import { currentPosition, geocodePosition } from './geocoding.ts';

interface GeoLocationState {
  center: Coordinates;
  address: Address;
  /** There is no address where the user has put the marker. */
  isUnknown: boolean;
}

function storedPlace(): GeoLocationState {
  const { location, address } = homeSetupModel.current;
  return {
    center: (location as Coordinates) ?? staticConfig.generalStatic.defaultMapCenter,
    address,
    isUnknown: false,
  };
}

/** Where the home stands on the map. Of several questions to phone and map service only the latest is answered. */
export class GeoLocationStore extends Store<GeoLocationState> {
  #latest = 0;
  /** Whoever has refused to tell the phone's position is not asked again before the next start. */
  #mayAskPhone = true;

  constructor() {
    super(storedPlace, actions);
  }

  override reset(): void {
    this.#latest++;
    super.reset();
  }

  onLoadUserLocation(): void {
    const isLatest = this.#begin();
    const stored = storedPlace();
    // Also when nothing is stored: the former place was removed, or is that of another account.
    this.setState(stored);
    if (homeSetupModel.current.location) {
      void this.#lookUp(stored.center, isLatest);
    } else if (this.#mayAskPhone) {
      void this.#goToPhone(isLatest);
    }
  }

  onGetLocationDetailsFromCoordinates(position: Coordinates): void {
    void this.#lookUp(position, this.#begin(), true);
  }

  onSetLocationDetails(center: Coordinates, address: Address): void {
    this.#begin();
    this.setState({ center, address, isUnknown: false });
  }

  #begin(): () => boolean {
    const turn = ++this.#latest;
    return () => turn === this.#latest;
  }

  async #goToPhone(isLatest: () => boolean): Promise<void> {
    try {
      const position = await currentPosition();
      if (isLatest()) await this.#lookUp(position, isLatest);
    } catch (error) {
      this.#mayAskPhone = false;
      log.warn('The position of this phone is not known', error);
    }
  }

  async #lookUp(position: Coordinates, isLatest: () => boolean, isUsersChoice = false): Promise<void> {
    try {
      const { location: center, address } = await geocodePosition(position);
      if (isLatest()) this.setState({ center, address, isUnknown: false });
    } catch (error) {
      log.error('The address of a place was not found', error);
      // A marker that was dragged there goes back.
      if (isLatest()) this.setState({ isUnknown: isUsersChoice });
    }
  }
}
