import type { ReactNode } from 'react';
import { ListItemMain } from './listItems.tsx';
import './factRow.css';

interface FactRowProps {
  name: ReactNode;
  /** No section header stands above. */
  isTopLevel?: boolean;
  /** What it is. A text may have several lines. */
  children?: ReactNode;
}

/** A short fact that is only told. */
export const FactRow = ({ name, isTopLevel, children }: FactRowProps) => (
  <ListItemMain className="fact" title={name} isTopLevel={isTopLevel}>
    <p>{children}</p>
  </ListItemMain>
);
