import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Address, Coordinates } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { currentPosition, geocodeAddress, geocodePosition, type Place, PositionDenied } from './geocoding.ts';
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
  /** Tag of why no place was found. */
  failure?: TextTag;
}

const CLOSE = 19;
const notFound = 'PlaceNotFoundTag';

const findPhone = async (): Promise<Place> => geocodePosition(await currentPosition());

/** The web view's own handling of taps keeps away from what carries this mark. */
function letTapThrough({ target }: TouchEvent): void {
  if (target instanceof Element) target.classList.add('needsclick');
}

/** A map on which a place is picked. */
export class MapControl extends PromiseTrackingPage<MapControlProps, State> {
  /** The text was typed, and nobody has looked for it yet: it stays, whatever the owner learns meanwhile. */
  #isTyped = false;
  /** The last text for which no place was found. */
  #soughtInVain: string | undefined;

  constructor(props: MapControlProps) {
    super(props);
    this.state = {
      address: props.address ?? '',
      center: props.center ?? staticConfig.generalStatic.defaultMapCenter,
      zoom: typeof props.zoom === 'number' ? props.zoom : CLOSE,
      placeholder: props.placeholder ?? '',
      isLookingUp: false,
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
      address: this.#isTyped ? shown.address : (next.address ?? ''),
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
    try {
      const { address } = await this.whileHere(findPhone());
      if (!this.#isTyped) this.setState({ address: address.text });
    } catch (error) {
      log.warn('The address of this phone is not known', error);
    }
  }

  async #lookUp(search: Promise<Place>): Promise<void> {
    this.setState({ isLookingUp: true, failure: undefined });
    try {
      const { address, location } = await this.whileHere(search);
      this.#isTyped = false;
      this.props.onPositionChanged?.({ address, center: location });
      // A new record: the map goes there also when the user has only pushed it away.
      this.setState(({ center }) => ({ center: { ...center } }));
    } catch (error) {
      log.warn('The place was not found', error);
      this.setState({ failure: error instanceof PositionDenied ? 'PositionDeniedTag' : notFound });
    }
    this.setState({ isLookingUp: false });
  }

  #search = (address = this.state.address) => {
    this.setState({ address });
    const search = geocodeAddress(address);
    search.catch(() => {
      this.#soughtInVain = address;
    });
    void this.#lookUp(search);
  };

  /** Looks for what was typed. Tells whether there was anything that nobody has looked for yet. */
  searchTyped(): boolean {
    const { address } = this.state;
    const isOpen = this.#isTyped && address.trim() !== '' && address !== this.#soughtInVain;
    if (isOpen) this.#search();
    return isOpen;
  }

  #type = (address: string) => {
    this.#isTyped = true;
    this.setState({ address, failure: undefined });
  };

  #dropMarker: MapControlProps['onMarkerClicked'] = (change) => {
    this.#isTyped = false;
    this.props.onMarkerClicked?.(change);
  };

  override render() {
    const { markers, isUnknown, radii, onRadiusChanged, onZoomChanged } = this.props;
    const { isLookingUp, failure = isUnknown && notFound, ...shown } = this.state;
    return (
      <div className="map_control">
        <MarkerMap
          {...shown}
          markers={markers}
          radii={radii}
          handleChange={this.#type}
          handleSelect={this.#search}
          onMarkerDragged={this.#dropMarker}
          onRadiusChanged={onRadiusChanged}
          onZoomChanged={onZoomChanged}
          notice={failure && !isLookingUp && <ErrorBanner text={coreLocalise(failure)} />}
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
