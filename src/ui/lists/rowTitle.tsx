import type { ReactNode } from 'react';
import { unbroken } from '../unbroken.tsx';

/**
 * The name of a row that is one link or button. It looks like a heading but is none: whoever goes from heading to
 * heading by ear would have to pass every row.
 */
export const RowTitle = ({ children }: { children?: ReactNode }) => (
  <h3 role="presentation">{unbroken(children)}</h3>
);
