import type { ReactNode } from 'react';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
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
      {children}
      <TakeoverOverlay path={path} />
      <GlobalPendingOverlay />
    </>
  );
}

interface PendingState {
  show: boolean;
  text?: string;
  progressValue?: number;
}

/** On its own, so that a step of the progress redraws no screen. */
class GlobalPendingOverlay extends StoreConnectedPage<{}, PendingState> {
  constructor(props: {}) {
    super(props);
    this.connect(
      'application',
      ({ pending, pageTransition }) =>
        pageTransition
          ? { show: true, text: undefined }
          : { show: pending?.active === true, text: pending?.text },
      (next, current) => next.show !== current.show || next.text !== current.text,
    );
    this.connect(
      'appInitialization',
      ({ progressValue }) => ({
        progressValue: progressValue > 0 && progressValue < 100 ? progressValue : undefined,
      }),
      (next, current) => next.progressValue !== current.progressValue,
    );
  }

  override render() {
    const { show, text, progressValue } = this.state;
    return (
      <PendingOverlay
        showOverlay={show}
        // It comes from the store in the user's language.
        dontUseLocalisation
        pendingText={text}
        progressValue={progressValue}
        progressThickness={8}
      />
    );
  }
}
