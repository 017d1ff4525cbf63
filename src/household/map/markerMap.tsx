/*
 * Draws the search field, the map's frame and an empty element, and lets a MapView that is loaded
 * on demand fill that element. The search is drawn at once, whether or not the map ever comes.
 * Props reach the view in two ways: its constructor takes those of the moment it is made, and
 * later ones go through show. What the user does on the map comes back through the optional
 * handlers.
 */
import { Component, createRef, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { lateFile } from '../../data/transport/lateFile.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Markup } from '../../ui/markup.tsx';
import { whenGone } from '../../ui/pages/restingPage.tsx';
import type { MapContent, MapHandlers, MapView } from './mapView.ts';
import { PlacesSearchBox, type PlacesSearchBoxProps } from './placesSearchBox.tsx';

export interface MarkerMapProps extends MapContent, Partial<MapHandlers>, PlacesSearchBoxProps {
  /** Buttons beside the search. */
  children?: ReactNode;
  /** Between the search and the map. */
  notice?: ReactNode;
}

/** The map with all that lies on it, and the field that searches it. */
export class MarkerMap extends Component<MarkerMapProps> {
  readonly #holder = createRef<HTMLDivElement>();
  #view?: MapView;

  override componentDidMount(): void {
    // A view that outlived an unmount only needs the current props; loading again would put a
    // second map into the same element.
    if (this.#view) this.#view.show(this.props);
    else void this.#begin();
  }

  override componentDidUpdate(): void {
    // Until the view is made this does nothing, and nothing is lost by it, as the constructor
    // reads the latest props.
    this.#view?.show(this.props);
  }

  override componentWillUnmount(): void {
    // What the user has moved on it stays.
    whenGone(this, () => this.#view?.remove());
  }

  async #begin(): Promise<void> {
    try {
      const { MapView } = await lateFile(() => import('./mapView.ts'), {
        isWanted: () => Boolean(this.#holder.current),
        isPatient: true,
      });
      // Gone meanwhile, or back before the library came.
      if (!this.#holder.current || this.#view) return;
      const names = {
        marker: coreLocalise('MapMarkerTag'),
        center: coreLocalise('MapCircleCenterTag'),
        edge: coreLocalise('MapCircleEdgeTag'),
        zoomIn: coreLocalise('MapZoomInTag'),
        zoomOut: coreLocalise('MapZoomOutTag'),
      };
      this.#view = new MapView(this.#holder.current, this.props, names, {
        // Each handler is looked up in the props when the event comes, so a parent may exchange
        // its handlers without a new view.
        onZoomChanged: (change) => this.props.onZoomChanged?.(change),
        onMarkerDragged: (change) => this.props.onMarkerDragged?.(change),
        onRadiusChanged: (change) => this.props.onRadiusChanged?.(change),
      });
    } catch (error) {
      log.error('The map cannot be shown', error);
    }
  }

  override render() {
    const { address, placeholder, handleChange, handleSelect, children, notice } = this.props;
    const { mapNotice } = staticConfig.constants;
    return (
      <>
        <div className="map_search">
          <PlacesSearchBox {...{ address, placeholder, handleChange, handleSelect }} />
          {children}
        </div>
        {notice}
        <div className="map_frame">
          <div className="map_view" ref={this.#holder} role="region" aria-label={coreLocalise('MapTag')} />
          {mapNotice && <Markup className="map_owner" text={mapNotice} />}
        </div>
      </>
    );
  }
}
