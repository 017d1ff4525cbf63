/*
 * Draws a ring for work under way, measured or turning, alone or as a page's main content, and a
 * tick for success.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SvgIcon } from '../svgIcon.tsx';
import './pageElements.css';
import './progress.css';

export interface ProgressProps {
  /** In percent; without it the ring turns. */
  progressValue?: number;
  /** Of the ring, in hundredths of its width. */
  progressThickness?: number;
}

export function InlinePendingAnimation({ progressValue, progressThickness = 10 }: ProgressProps) {
  // A stroke lies half on each side of its circle: a thickness of 10 gives radius 45, and 45 + 5
  // just reaches the edge.
  const radius = 50 - progressThickness / 2;
  // With a path length of 100, dashes count in percent: a value of 40 draws "40 100", and the long
  // gap keeps a second dash away.
  const ring = { cx: 50, cy: 50, r: radius, strokeWidth: progressThickness, pathLength: 100 };
  return (
    <svg
      className={progressValue === undefined ? 'pending_ring' : 'pending_ring measured'}
      viewBox="0 0 100 100"
      role="progressbar"
      aria-label={coreLocalise('PendingAltText')}
      aria-valuenow={progressValue}
    >
      <circle className="pending_ring_track" {...ring} />
      <circle className="pending_ring_value" {...ring} strokeDasharray={`${progressValue ?? 28} 100`} />
    </svg>
  );
}

export function MainContentPendingAnimation() {
  return (
    <div className="main_content pending">
      <InlinePendingAnimation />
    </div>
  );
}

export function SuccessTick() {
  return (
    <div className="success_tick">
      <SvgIcon iconName={staticConfig.generalStatic.System.Check} altText="SuccessAltText" />
    </div>
  );
}
