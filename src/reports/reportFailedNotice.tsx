import { coreLocalise } from '../text/localisationHelpers.ts';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';

/** In place of a report that could not be loaded. */
export const ReportFailedNotice = ({ onRetry }: { onRetry: () => void }) => (
  <NoticePage warning title={coreLocalise('ReportFailedTag')}>
    <button type="button" className="button_square" onClick={onRetry}>
      {coreLocalise('RetryingText')}
    </button>
  </NoticePage>
);

/** Below a report of which only a part is there. */
export const ReportFailedBanner = ({ onRetry }: { onRetry: () => void }) => (
  <>
    <ErrorBanner text={coreLocalise('ReportPartlyFailedTag')} />
    <button type="button" className="button_square secondary" onClick={onRetry}>
      {coreLocalise('RetryingText')}
    </button>
  </>
);
