import type { ReactNode } from 'react';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { DeviceTooltipBanner } from './deviceTooltipBanner.tsx';
import { NotificationBanner } from './notificationBanner.tsx';
import { TakeoverOverlay } from './takeoverOverlay.tsx';

/** What lies over the page of both shells: banners above it, questions and the pending overlay over all. */
export function PageLayers({ path, children }: { path: string; children: ReactNode }) {
  return (
    <>
      {/* Always there: screen readers tell of what comes into it, not of what comes with it. */}
      <div className="banners" role="status">
        <NotificationBanner path={path} />
        <DeviceTooltipBanner />
      </div>
      {/* Before the page, so that styles can find both. */}
      <GlobalPendingOverlay />
      {children}
      <TakeoverOverlay path={path} />
    </>
  );
}

/** On its own, so that a step of the progress redraws no screen. */
function GlobalPendingOverlay() {
  const pending = useStore('application', (state) => state.pending);
  const pageTransition = useStore('application', (state) => state.pageTransition);
  const progress = useStore('appInitialization', ({ progressValue }) => progressValue);
  return (
    <PendingOverlay
      showOverlay={pageTransition || pending?.active === true}
      // It comes from the store in the user's language.
      dontUseLocalisation
      pendingText={pageTransition ? undefined : pending?.text}
      progressValue={progress > 0 && progress < 100 ? progress : undefined}
      progressThickness={8}
    />
  );
}
