import { classes } from '../classes.ts';
import { Markup } from '../markup.tsx';
import { InlinePendingAnimation, type ProgressProps } from './progress.tsx';
import '../lists/listItems.css';
import './pendingAnimation.css';

export interface PendingAnimationProps extends ProgressProps {
  show?: boolean;
  /** Covers the page. */
  overlay?: boolean;
  /** Markup: foreign text in it goes through `escapeMarkup`. */
  text?: string;
  /** Stacking order. */
  deferZindex?: number;
}

export function PendingAnimation(props: PendingAnimationProps) {
  const { show, overlay, text, progressValue, progressThickness, deferZindex } = props;
  if (!show) return null;
  return (
    <div className={classes('pending_animation', overlay && 'overlay')} style={{ zIndex: deferZindex }}>
      <div className="list_item detecting">
        <InlinePendingAnimation progressValue={progressValue} progressThickness={progressThickness} />
        <Markup as="p" text={text} />
      </div>
    </div>
  );
}
