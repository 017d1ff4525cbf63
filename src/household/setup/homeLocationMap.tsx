import { isNil } from 'es-toolkit';
import { newId } from '../../data/domain/uniqueId.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { Coordinates } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { MapControl } from '../map/mapControl.tsx';
import type { MapMarker } from '../map/mapView.ts';
import './homeSetup.css';

interface State {
  address?: string;
  center?: Coordinates;
  zoom: number;
  markers: MapMarker[];
}

/** The marker falls from above. */
const DROP = 2;

const hasPlace = (): boolean => {
  const { geoLocation } = getStore('welcomeScreen').state;
  return !isNil(geoLocation?.lat) && !isNil(geoLocation.lng);
};

/** The map on which the user shows where his home is. */
export class HomeLocationMap extends StoreConnectedPage<{}, State> {
  readonly #key = newId();

  constructor(props: {}) {
    super(props);
    this.state = { zoom: 4, markers: [] };
    this.observe('geoLocation', () => this.#show());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A place that was chosen before a pause or a step back stays.
    if (!hasPlace()) actions.loadUserLocation();
    this.#show();
  }

  #show(): void {
    const { center, address } = getStore('geoLocation').state;
    const { postCode, country } = address;
    actions.updateWelcomeScreenData({ postCode, country, geoLocation: center });
    // A new record puts a dragged marker back where no address was found.
    const marker = { position: center, key: this.#key, defaultAnimation: DROP };
    this.setState({ address: address.text, center, zoom: 16, markers: [marker] });
  }

  override render() {
    return (
      <div className="home_setup_map">
        <MapControl
          {...this.state}
          placeholder={coreLocalise('WelcomeScreenAddressPlaceholder')}
          onPositionChanged={({ center, address }) => actions.setLocationDetails(center, address)}
          onMarkerClicked={({ position }) => actions.getLocationDetailsFromCoordinates(position)}
        />
      </div>
    );
  }
}
