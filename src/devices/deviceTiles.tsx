import { useState } from 'react';
import { getStore } from '../data/stores/storeRegistry.ts';
import type { Device } from '../records/records.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { InfiniteScroll } from '../ui/lists/infiniteScroll.tsx';
import { RowList } from '../ui/lists/rowList.tsx';

/** In pixels. */
const lowestTile = 56;
const tilesAtOnce = 15;

/** A thousand tiles take their time: the later ones are drawn when their turn comes near. */
export function DeviceTiles({ devices, locationHidden }: { devices: Device[]; locationHidden?: boolean }) {
  // On the way back to a place far down, all above it must be there.
  const above = getStore('scrollState').state.position / lowestTile;
  const [count, setCount] = useState(() => Math.ceil(above) + tilesAtOnce);
  return (
    <InfiniteScroll hasMore={count < devices.length} loadMore={() => setCount(count + tilesAtOnce)}>
      <RowList>
        {devices.slice(0, count).map((device) => (
          <DeviceListItem
            key={device.id}
            device={device}
            extendedViewTag="False"
            locationHidden={locationHidden}
          />
        ))}
      </RowList>
    </InfiniteScroll>
  );
}
