import { Children, type ReactNode } from 'react';

interface RowListProps {
  children?: ReactNode;
}

/** Rows that belong together: a screen reader says how many there are. */
export function RowList({ children }: RowListProps) {
  const rows = Children.map(children, (row) => row && <li>{row}</li>);
  // Without the role, a list without bullets is none for some of them.
  return rows?.length ? <ul role="list">{rows}</ul> : null;
}
