import { memo, type ReactNode, startTransition, useState } from 'react';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { InfiniteScroll } from './infiniteScroll.tsx';

/** In pixels. */
const lowestRow = 56;
const rowsAtFirst = 15;
/** Few, so that the finger that moves the list isn't kept waiting. */
const rowsAtOnce = 5;
/** In pixels: so early that a swift finger doesn't come to the end. */
const reserve = 1000;

interface GrowingListProps<T> {
  items: readonly T[];
  row: (item: T) => ReactNode;
}

interface RowProps extends Omit<GrowingListProps<any>, 'items'> {
  item: unknown;
  position: number;
  size: number;
}

/** The list grows without drawing anew what it shows already. */
const Row = memo(function Row({ item, row, position, size }: RowProps) {
  return (
    <li aria-setsize={size} aria-posinset={position}>
      {row(item)}
    </li>
  );
});

/** A thousand rows take their time: the later ones are drawn when their turn comes near. */
export function GrowingList<T extends { id: string }>({ items, row }: GrowingListProps<T>) {
  // On the way back to a place far down, all above it must be there.
  const above = getStore('scrollState').state.position / lowestRow;
  const [count, setCount] = useState(() => Math.ceil(above) + rowsAtFirst);
  const loadMore = () => startTransition(() => setCount(count + rowsAtOnce));
  return (
    <InfiniteScroll hasMore={count < items.length} loadMore={loadMore} reserve={reserve}>
      {items.length > 0 && (
        <ul role="list">
          {items.slice(0, count).map((item, index) => (
            <Row key={item.id} item={item} row={row} position={index + 1} size={items.length} />
          ))}
        </ul>
      )}
    </InfiniteScroll>
  );
}
