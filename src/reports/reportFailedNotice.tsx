import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';

/** In place of a report that could not be loaded. */
export const ReportFailedNotice = ({ onRetry }: { onRetry: () => void }) => (
  <NoticePage warning title={coreLocalise('ReportFailedTag')}>
    <Button look="plain" onClick={onRetry}>
      {coreLocalise('RetryingText')}
    </Button>
  </NoticePage>
);

/** Below a report of which only a part is there. */
export const ReportFailedBanner = ({ onRetry }: { onRetry: () => void }) => (
  <>
    <ErrorBanner text={coreLocalise('ReportPartlyFailedTag')} />
    <Button look="secondary" onClick={onRetry}>
      {coreLocalise('RetryingText')}
    </Button>
  </>
);
