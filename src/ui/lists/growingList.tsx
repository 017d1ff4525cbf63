import { type ReactNode, useState } from 'react';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { InfiniteScroll } from './infiniteScroll.tsx';
import { RowList } from './rowList.tsx';

/** In pixels. */
const lowestRow = 56;
const rowsAtOnce = 15;

interface GrowingListProps<T> {
  items: readonly T[];
  row: (item: T) => ReactNode;
}

/** A thousand rows take their time: the later ones are drawn when their turn comes near. */
export function GrowingList<T>({ items, row }: GrowingListProps<T>) {
  // On the way back to a place far down, all above it must be there.
  const above = getStore('scrollState').state.position / lowestRow;
  const [count, setCount] = useState(() => Math.ceil(above) + rowsAtOnce);
  return (
    <InfiniteScroll hasMore={count < items.length} loadMore={() => setCount(count + rowsAtOnce)}>
      <RowList size={items.length}>{items.slice(0, count).map(row)}</RowList>
    </InfiniteScroll>
  );
}
