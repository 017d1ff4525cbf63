import { type KeyboardEvent, useEffect, useRef } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { focusPageTitle } from '../pages/pageTitle.tsx';
import { PendingAnimation } from '../pages/pendingAnimation.tsx';
import type { ProgressProps } from '../pages/progress.tsx';

export interface PendingOverlayProps extends ProgressProps {
  showOverlay?: boolean;
  /** Tag or text, as markup. */
  pendingText?: string;
  /** The text is shown as it is. */
  dontUseLocalisation?: boolean;
}

export function PendingOverlay({ showOverlay, ...others }: PendingOverlayProps) {
  return showOverlay ? <Overlay {...others} /> : null;
}

const swallow = (event: KeyboardEvent) => {
  event.preventDefault();
  event.stopPropagation();
};

function Overlay({ pendingText, dontUseLocalisation, ...progress }: PendingOverlayProps) {
  const holder = useRef<HTMLDivElement>(null);
  // With the focus in here no key reaches what lies below.
  useEffect(() => {
    const before = document.activeElement as HTMLElement | null;
    holder.current!.focus({ preventScroll: true });
    return () => {
      if (document.activeElement !== document.body) return;
      if (before?.isConnected && before !== document.body) before.focus({ preventScroll: true });
      // What had it may be gone, switched off, or be nothing in particular.
      if (document.activeElement === document.body) focusPageTitle();
    };
  }, []);
  const text = dontUseLocalisation || !pendingText ? pendingText : coreLocalise(pendingText, true);
  return (
    <div className="pending_overlay" ref={holder} tabIndex={-1} role="alert" aria-busy onKeyDown={swallow}>
      <PendingAnimation show overlay text={text} {...progress} />
    </div>
  );
}
