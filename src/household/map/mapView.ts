/*
 * Draws a Leaflet map from plain records and reports through handlers what the user has changed on
 * it. `show` takes the whole content and compares it with what was shown last, so unchanged parts
 * are left alone. Pins and the handles of circles share one helper that makes a drag and an arrow
 * key look alike to their listeners. The owner builds the view once, calls `show` for new content,
 * and `remove` at the end.
 */
import { isEqual } from 'es-toolkit';
import { Circle, Control, DivIcon, Map, Marker, TileLayer } from 'leaflet';
import type { Coordinates } from '../../records/records.ts';
import { wantsLessMotion } from '../../ui/pages/scrollArea.ts';
import { tileAddress } from './geocoding.ts';
import './mapView.css';

export interface MapMarker {
  position: Coordinates;
  /**
   * Ties a record to its pin from one drawing to the next. Two records with the same key share one
   * pin, which ends at the later position.
   */
  key: string;
  /** Any makes the marker drop onto the map. */
  defaultAnimation?: number;
}
export interface MapRadius {
  /** In metres. */
  range: number;
  active?: boolean;
}
export interface MapContent {
  center: Coordinates;
  zoom: number;
  markers?: MapMarker[];
  radii?: MapRadius[];
}
/**
 * Moves of markers and circles are reported when they end, not on the way. A zoom is reported also
 * when `show` caused it.
 */
export interface MapHandlers {
  onZoomChanged(change: { position: Coordinates; zoom: number }): void;
  onMarkerDragged(change: { position: Coordinates }): void;
  onRadiusChanged(change: { position: Coordinates; radius: number }): void;
}

/** What a screen reader calls the things that can be moved or pressed. */
export interface MapNames {
  marker: string;
  center: string;
  edge: string;
  zoomIn: string;
  zoomOut: string;
}

/**
 * The tip of the drawing is at 16, 43, the same point as the icon's anchor, so it touches the
 * place exactly. Change both together.
 */
const pin =
  '<svg viewBox="0 0 32 44"><path d="M16 1a15 15 0 0 1 15 15c0 10-11 17-15 27C12 33 1 26 1 16A15 15 0 0 1 16 1z"/><circle cx="16" cy="16" r="5.5"/></svg>';
/**
 * An animation of 0 counts as none, just like a missing one.
 */
const iconOf = (defaultAnimation?: number) =>
  new DivIcon({
    className: defaultAnimation ? 'map_pin dropping' : 'map_pin',
    html: pin,
    iconSize: [32, 44],
    iconAnchor: [16, 43],
  });
/**
 * Without an anchor Leaflet centres an icon of known size on its place, as a round handle needs.
 */
const handle = new DivIcon({ className: 'map_handle', iconSize: [44, 44] });

/** In screen pixels; the map counts downwards. */
const arrows: Record<string, [number, number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};
/**
 * In screen pixels, so one press covers fewer metres the closer the map is zoomed in.
 */
const STRIDE = 16;

const placeOf = ({ lat, lng }: Coordinates): Coordinates => ({ lat, lng });

/** Something on the map that fingers drag and arrow keys push. */
function movable(map: Map, position: Coordinates, icon: DivIcon, name: string, onEnd: () => void): Marker {
  // The element exists only once the marker is on the map, hence `addTo` before `getElement`.
  const marker = new Marker(position, { icon, draggable: true, alt: name, autoPan: true }).addTo(map);
  const element = marker.getElement()!;
  element.ariaLabel = name;
  let isPushed = false;
  element.addEventListener('keydown', (event) => {
    const way = arrows[event.key];
    if (!way) return;
    // The map would move, too.
    event.preventDefault();
    event.stopPropagation();
    const { x, y } = map.project(marker.getLatLng());
    marker.setLatLng(map.unproject([x + way[0] * STRIDE, y + way[1] * STRIDE]));
    // Setting a position by code fires no 'drag', but the circles listen for it to follow their
    // handles.
    marker.fire('drag');
    isPushed = true;
  });
  // A key held down pushes many times and is reported once, on release. Losing the focus ends the
  // push as well, and the flag keeps that from reporting twice.
  const end = () => {
    if (isPushed) onEnd();
    isPushed = false;
  };
  element.addEventListener('keyup', end);
  element.addEventListener('blur', end);
  return marker.on('dragend', onEnd);
}

const looks = {
  active: { color: '#508CFF', weight: 6, fillColor: '#FFF', fillOpacity: 0.5 },
  inactive: { color: '#C0121A', weight: 3, fillOpacity: 0 },
};

/** A circle around the map's centre. An active one is moved by its middle and widened by its edge. */
class RadiusCircle {
  readonly active: boolean;
  readonly #circle: Circle;
  readonly #middle?: Marker;
  readonly #edge?: Marker;

  constructor(
    map: Map,
    center: Coordinates,
    { range, active }: MapRadius,
    names: MapNames,
    onEnd: () => void,
  ) {
    this.active = Boolean(active);
    // Must be on the map before the handles are made: the edge takes its place from the circle's
    // bounds, which Leaflet can only work out with a map.
    this.#circle = new Circle(center, {
      ...(active ? looks.active : looks.inactive),
      radius: range,
      interactive: false,
    }).addTo(map);
    if (!active) return;
    const middle = movable(map, center, handle, names.center, onEnd);
    // The edge may be dragged in any direction, as only its distance from the middle counts.
    // Afterwards it returns to the eastern rim: pulled 800 metres north, it ends 800 metres east.
    const edge = movable(map, this.#east, handle, names.edge, () => {
      edge.setLatLng(this.#east);
      onEnd();
    });
    middle.on('drag', () => this.show(placeOf(middle.getLatLng()), this.range));
    edge.on('drag', () => this.#circle.setRadius(map.distance(middle.getLatLng(), edge.getLatLng())));
    this.#middle = middle;
    this.#edge = edge;
  }

  get center(): Coordinates {
    return placeOf(this.#circle.getLatLng());
  }
  get range(): number {
    return this.#circle.getRadius();
  }
  get #east(): Coordinates {
    return { lat: this.center.lat, lng: this.#circle.getBounds().getEast() };
  }

  /**
   * The circle changes first, because the edge's new place is read from it.
   */
  show(center: Coordinates, range: number): void {
    this.#circle.setLatLng(center).setRadius(range);
    this.#middle?.setLatLng(center);
    this.#edge?.setLatLng(this.#east);
  }

  remove(): void {
    for (const layer of [this.#circle, this.#middle, this.#edge]) layer?.remove();
  }
}

/** The one place that knows the map library; it comes with the first map that is drawn. */
export class MapView {
  readonly #map: Map;
  readonly #handlers: MapHandlers;
  readonly #names: MapNames;
  readonly #sizes: ResizeObserver;
  /**
   * The global Map has to be named in full, since the plain name is Leaflet's map here. The record
   * kept is the one last shown, for comparison by identity.
   */
  readonly #markers = new globalThis.Map<string, { record: MapMarker; marker: Marker }>();
  /** In the order of the radii. */
  #circles: RadiusCircle[] = [];
  #shown: MapContent;

  constructor(element: HTMLElement, content: MapContent, names: MapNames, handlers: MapHandlers) {
    this.#handlers = handlers;
    this.#names = names;
    this.#map = new Map(element, {
      attributionControl: false,
      zoomControl: false,
      zoomAnimation: !wantsLessMotion(),
    });
    // Comes before the zoom listener, so the first view is not reported as a change by the user.
    this.#map.setView(content.center, content.zoom);
    new Control.Zoom({ zoomInTitle: names.zoomIn, zoomOutTitle: names.zoomOut }).addTo(this.#map);
    new TileLayer(tileAddress(), { maxZoom: 19 }).addTo(this.#map);
    this.#map.on('zoomend', () =>
      handlers.onZoomChanged({ position: placeOf(this.#map.getCenter()), zoom: this.#map.getZoom() }),
    );
    this.#sizes = new ResizeObserver(() => this.#map.invalidateSize());
    this.#sizes.observe(element);
    // Centre and zoom count as shown already, so the call below leaves the view alone and adds
    // only markers and circles.
    this.#shown = { center: content.center, zoom: content.zoom };
    this.show(content);
  }

  /** Each thing moves only when it has a new record: what the user has moved meanwhile stays. */
  show(content: MapContent): void {
    const { center, zoom, markers = [], radii } = content;
    const before = this.#shown;
    this.#shown = content;
    // Compared by identity: a copy of the same centre brings back a map that was pushed away.
    if (center !== before.center || zoom !== before.zoom) {
      // With only a new centre the user's zoom stays: given 12 and zoomed to 15 by hand, the map
      // moves at 15.
      this.#map.setView(center, zoom === before.zoom ? this.#map.getZoom() : zoom);
    }
    this.#showMarkers(markers);
    // Compared by value, so an owner may build its radii anew for each drawing without undoing
    // what the user has changed.
    if (!isEqual(radii, before.radii) || !isEqual(center, before.center)) this.#showRadii(center, radii);
  }

  #showMarkers(markers: MapMarker[]): void {
    const keys = new Set(markers.map(({ key }) => key));
    for (const [key, { marker }] of this.#markers) {
      if (keys.has(key)) continue;
      marker.remove();
      this.#markers.delete(key);
    }
    for (const record of markers) {
      const shown = this.#markers.get(record.key);
      if (shown && shown.record !== record) shown.marker.setLatLng(record.position);
      const marker = shown?.marker ?? this.#addMarker(record);
      this.#markers.set(record.key, { record, marker });
    }
  }

  #addMarker({ position, defaultAnimation }: MapMarker): Marker {
    const marker: Marker = movable(this.#map, position, iconOf(defaultAnimation), this.#names.marker, () =>
      this.#handlers.onMarkerDragged({ position: placeOf(marker.getLatLng()) }),
    );
    return marker;
  }

  #showRadii(center: Coordinates, radii: MapRadius[] = []): void {
    // Handles are made only in the constructor, so a circle that becomes active or inactive must
    // be built anew, as must all when their number changes.
    const isSameKind =
      radii.length === this.#circles.length &&
      radii.every(({ active }, position) => Boolean(active) === this.#circles[position]!.active);
    if (isSameKind) {
      // In place: what is being moved keeps the focus.
      for (const [position, { range }] of radii.entries()) this.#circles[position]!.show(center, range);
      return;
    }
    for (const circle of this.#circles) circle.remove();
    // What comes later lies on top, and the first one shall.
    const circles = radii.toReversed().map((radius) => {
      const circle: RadiusCircle = new RadiusCircle(this.#map, center, radius, this.#names, () =>
        this.#handlers.onRadiusChanged({ position: circle.center, radius: circle.range }),
      );
      return circle;
    });
    // Back in the order of the radii, because the update in place pairs circle and radius by
    // position.
    this.#circles = circles.toReversed();
  }

  remove(): void {
    // Comes first, so that no late change of size reaches a map already removed.
    this.#sizes.disconnect();
    // The library lets a zoom under way go on, and stumbles over the map that is gone.
    Object.assign(this.#map, { _animatingZoom: false });
    this.#map.remove();
  }
}
