/*
 * Draws the pending ring inside a list item, followed by the children, and hands the ring its own
 * props unchanged.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { InlinePendingAnimation, type ProgressProps } from './progress.tsx';
import '../lists/listItems.css';
import './pendingAnimation.css';

export interface PendingVeilProps extends ProgressProps {
  /** Covers the page. */
  overlay?: boolean;
  /** Stacking order. */
  deferZindex?: number;
  children?: ReactNode;
}

export function PendingVeil({ overlay, deferZindex, children, ...progress }: PendingVeilProps) {
  // Without `deferZindex` no inline z-index is set, and the stylesheets decide the order.
  return (
    <div className={classes('pending_animation', overlay && 'overlay')} style={{ zIndex: deferZindex }}>
      <div className="list_item detecting">
        <InlinePendingAnimation {...progress} />
        {children}
      </div>
    </div>
  );
}
