import type { ReactNode } from 'react';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

export interface LinkProps {
  to: string;
  className?: string;
  id?: string;
  /** Said after its name. */
  'aria-description'?: string;
  /** Before the page is left. */
  onFollow?: () => void;
  children?: ReactNode;
}

/** Opens a path of the app as a new page. */
export function Link({ to, onFollow, ...others }: LinkProps) {
  return (
    <a
      {...others}
      href={`#${to}`}
      onClick={(event) => {
        event.preventDefault();
        onFollow?.();
        NavigationHistoryCache.goTo(to);
      }}
    />
  );
}
