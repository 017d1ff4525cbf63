import { isEqual, isNil } from 'es-toolkit';
import { type ContextType, createRef } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { Coordinates } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { homeSetupModel } from '../homeSetupModel.ts';
import { MapControl } from '../map/mapControl.tsx';
import type { MapMarker } from '../map/mapView.ts';
import { StepContext } from './stepPage.tsx';
import './homeSetup.css';

interface State {
  address?: string;
  center?: Coordinates;
  zoom: number;
  markers: MapMarker[];
  /** The address is asked for where the marker was dropped. */
  isLookingUp: boolean;
  isUnknown: boolean;
}

/** The marker falls from above. */
const DROP = 2;

const hasPlace = (): boolean => {
  const { geoLocation } = getStore('welcomeScreen').state;
  return !isNil(geoLocation?.lat) && !isNil(geoLocation.lng);
};

/** The map on which the user shows where the home is. */
export class HomeLocationMap extends StoreConnectedPage<{}, State> {
  static override contextType = StepContext;
  declare context: ContextType<typeof StepContext>;
  readonly #key = newId();
  readonly #map = createRef<MapControl>();
  /** The place is the user's own choice. */
  #isChosen = hasPlace();

  constructor(props: {}) {
    super(props);
    this.state = { zoom: 4, markers: [], isLookingUp: false, isUnknown: false };
    this.observe('geoLocation', () => this.#show());
    this.observe('home', () => {
      const { location } = homeSetupModel.current;
      const isMoved = location && !isEqual(location, getStore('geoLocation').state.center);
      if (isMoved && !this.#isChosen) actions.loadUserLocation();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // An address that was typed, and not looked for, would be lost.
    this.context.holdBack = () => this.#map.current!.searchTyped();
    // The store tells what has come meanwhile.
    if (this.hasRested) return;
    // A place that was chosen before a step back stays.
    if (!this.#isChosen) actions.loadUserLocation();
    this.#show();
  }

  #show(): void {
    const { center, address, isUnknown } = getStore('geoLocation').state;
    const { postCode, country } = address;
    // Where the map begins is not where the home stands: until the user shows that, what is stored stays.
    const isPlace = center !== staticConfig.generalStatic.defaultMapCenter;
    if (isPlace) actions.updateWelcomeScreenData({ postCode, country, geoLocation: center });
    // A new record puts a dragged marker back where no address was found.
    const marker = { position: center, key: this.#key, defaultAnimation: DROP };
    this.setState({
      address: address.text,
      center,
      zoom: isPlace ? 16 : 4,
      markers: [marker],
      isLookingUp: false,
      isUnknown,
    });
  }

  /** Until the store has answered it holds the former place, which a save would take. */
  #lookUp = ({ position }: { position: Coordinates }) => {
    this.#isChosen = true;
    this.setState({ isLookingUp: true });
    actions.getLocationDetailsFromCoordinates(position);
  };

  override render() {
    const { isLookingUp, ...shown } = this.state;
    return (
      <div className="home_setup_map">
        <MapControl
          {...shown}
          ref={this.#map}
          placeholder={coreLocalise('WelcomeScreenAddressPlaceholder')}
          onPositionChanged={({ center, address }) => {
            this.#isChosen = true;
            actions.setLocationDetails(center, address);
          }}
          onMarkerClicked={this.#lookUp}
        />
        <PendingOverlay showOverlay={isLookingUp} pendingText="GettingLocationModalBody" />
      </div>
    );
  }
}
