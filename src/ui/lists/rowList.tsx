import { Children, type ReactNode } from 'react';

/** Rows that belong together: a screen reader says how many there are. */
export function RowList({ children }: { children?: ReactNode }) {
  const rows = Children.map(children, (row) => row && <li>{row}</li>);
  // Without the role, a list without bullets is none for some of them.
  return rows?.length ? <ul role="list">{rows}</ul> : null;
}
