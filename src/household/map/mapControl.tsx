import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Address, Coordinates } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { currentPosition, geocodeAddress, geocodePosition, type Place } from './geocoding.ts';
import type { MapHandlers, MapMarker, MapRadius } from './mapView.ts';
import { MarkerMap } from './markerMap.tsx';
import './mapControl.css';

export interface MapControlProps {
  address?: string;
  center?: Coordinates;
  zoom?: number;
  placeholder?: string;
  markers?: MapMarker[];
  /** The owner has found no address where the marker was dropped. */
  isUnknown?: boolean;
  /** Circles around the centre. */
  radii?: MapRadius[];
  /** Begin with the address of the phone's position. */
  prefillAddress?: boolean;
  /** The user has picked a place by its address or by the phone's position. */
  onPositionChanged?: (change: { address: Address; center: Coordinates }) => void;
  /** The user has dropped a marker. */
  onMarkerClicked?: (change: { position: Coordinates }) => void;
  onRadiusChanged?: MapHandlers['onRadiusChanged'];
  onZoomChanged?: MapHandlers['onZoomChanged'];
}

interface State {
  address: string;
  center: Coordinates;
  zoom: number;
  placeholder: string;
  isLookingUp: boolean;
  isNotFound: boolean;
}

const CLOSE = 19;

const findPhone = async (): Promise<Place> => geocodePosition(await currentPosition());

/** The web view's own handling of taps keeps away from what carries this mark. */
function letTapThrough({ target }: TouchEvent): void {
  if (target instanceof Element) target.classList.add('needsclick');
}

/** A map on which a place is picked. */
export class MapControl extends PromiseTrackingPage<MapControlProps, State> {
  constructor(props: MapControlProps) {
    super(props);
    this.state = {
      address: props.address ?? '',
      center: props.center ?? staticConfig.generalStatic.defaultMapCenter,
      zoom: typeof props.zoom === 'number' ? props.zoom : CLOSE,
      placeholder: props.placeholder ?? '',
      isLookingUp: false,
      isNotFound: false,
    };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    document.addEventListener('touchstart', letTapThrough, { passive: true });
    if (this.props.prefillAddress && !this.hasRested) void this.#prefill();
  }

  override UNSAFE_componentWillReceiveProps(next: MapControlProps): void {
    const { address, center, zoom, placeholder } = this.props;
    const isSame =
      next.address === address &&
      next.center?.lat === center?.lat &&
      next.center?.lng === center?.lng &&
      next.zoom === zoom &&
      next.placeholder === placeholder;
    if (isSame) return;
    this.setState((shown) => ({
      address: next.address ?? '',
      center: next.center ?? shown.center,
      zoom: next.zoom ?? shown.zoom,
      placeholder: next.placeholder ?? '',
    }));
  }

  override componentWillUnmount(): void {
    document.removeEventListener('touchstart', letTapThrough);
    super.componentWillUnmount();
  }

  async #prefill(): Promise<void> {
    const before = this.state.address;
    try {
      const { address } = await this.watch(findPhone());
      this.setState((shown) => (shown.address === before ? { address: address.text } : null));
    } catch (error) {
      if (this.componentIsMounted()) log.warn('The address of this phone is not known', error);
    }
  }

  async #lookUp(search: Promise<Place>): Promise<void> {
    this.setState({ isLookingUp: true, isNotFound: false });
    try {
      const { address, location } = await this.watch(search);
      this.props.onPositionChanged?.({ address, center: location });
      // A new record: the map goes there also when the user has only pushed it away.
      this.setState(({ center }) => ({ center: { ...center } }));
    } catch (error) {
      if (!this.componentIsMounted()) return;
      log.warn('The place was not found', error);
      this.setState({ isNotFound: true });
    }
    this.setState({ isLookingUp: false });
  }

  #search = (address = this.state.address) => {
    this.setState({ address });
    void this.#lookUp(geocodeAddress(address));
  };

  override render() {
    const { markers, isUnknown, radii, onMarkerClicked, onRadiusChanged, onZoomChanged } = this.props;
    const { isLookingUp, isNotFound, ...shown } = this.state;
    return (
      <div className="map_control">
        <MarkerMap
          {...shown}
          markers={markers}
          radii={radii}
          handleChange={(address) => this.setState({ address, isNotFound: false })}
          handleSelect={this.#search}
          onMarkerDragged={onMarkerClicked}
          onRadiusChanged={onRadiusChanged}
          onZoomChanged={onZoomChanged}
          notice={
            (isNotFound || isUnknown) &&
            !isLookingUp && <ErrorBanner text={coreLocalise('PlaceNotFoundTag')} />
          }
        >
          <SvgButton icon="search" alt="SvgAlt_ButtonSearch" onClick={() => this.#search()} />
          <SvgButton
            icon="locationPin"
            alt="SvgAlt_ButtonPinLocation"
            onClick={() => void this.#lookUp(findPhone())}
          />
        </MarkerMap>
        <p className="map_notice">{coreLocalise('LegalFTUTextTag')}</p>
        <PendingOverlay showOverlay={isLookingUp} pendingText="GettingLocationModalBody" />
      </div>
    );
  }
}
