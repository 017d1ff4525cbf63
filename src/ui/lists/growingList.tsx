import { memo, type ReactNode, startTransition, useState } from 'react';
import { wayBack } from '../pages/formerPlace.ts';
import { InfiniteScroll } from './infiniteScroll.tsx';

/** In pixels. Tiles stand side by side where they have room. */
const lowestRow = 56;
const narrowestColumn = 320;
/** Few, so that the finger that opens or moves the list isn't kept waiting. */
const rowsAtOnce = 10;
/** In pixels: so early that a swift finger doesn't come to the end. */
const reserve = 1000;

function rowsAtFirst(): number {
  const position = wayBack();
  if (!position) return rowsAtOnce;
  const { innerWidth, innerHeight } = window;
  const columns = Math.max(1, Math.floor(innerWidth / narrowestColumn));
  return Math.ceil((position + innerHeight) / lowestRow) * columns;
}

interface GrowingListProps<T> {
  items: readonly T[];
  row: (item: T) => ReactNode;
  className?: string;
  /** The elements of the list bear the ids of its items. */
  withIds?: boolean;
}

interface RowProps {
  item: any;
  row: (item: any) => ReactNode;
  id?: string;
  position: number;
  size: number;
}

/** The list grows without drawing anew what it shows already. */
const Row = memo(function Row({ item, row, id, position, size }: RowProps) {
  return (
    <li id={id} aria-setsize={size} aria-posinset={position}>
      {row(item)}
    </li>
  );
});

/** A thousand rows take their time: the later ones are drawn when their turn comes near. */
export function GrowingList<T extends { id: string }>(props: GrowingListProps<T>) {
  const { items, row, className, withIds } = props;
  const [count, setCount] = useState(rowsAtFirst);
  const loadMore = () => startTransition(() => setCount(count + rowsAtOnce));
  return (
    <InfiniteScroll hasMore={count < items.length} loadMore={loadMore} reserve={reserve}>
      {items.length > 0 && (
        <ul role="list" className={className}>
          {items.slice(0, count).map((item, index) => (
            <Row
              key={item.id}
              item={item}
              row={row}
              id={withIds ? item.id : undefined}
              position={index + 1}
              size={items.length}
            />
          ))}
        </ul>
      )}
    </InfiniteScroll>
  );
}
