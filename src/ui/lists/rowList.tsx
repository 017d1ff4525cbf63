import { Children, type ReactNode } from 'react';

interface RowListProps {
  children?: ReactNode;
  /** When the last rows are still to come. */
  size?: number;
}

/** Rows that belong together: a screen reader says how many there are. */
export function RowList({ children, size }: RowListProps) {
  const rows = Children.map(
    children,
    (row, index) =>
      row && (
        <li aria-setsize={size} aria-posinset={size && index + 1}>
          {row}
        </li>
      ),
  );
  // Without the role, a list without bullets is none for some of them.
  return rows?.length ? <ul role="list">{rows}</ul> : null;
}
