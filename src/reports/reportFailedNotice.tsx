import { coreLocalise } from '../text/localisationHelpers.ts';
import { NoticePage } from '../ui/pages/noticePage.tsx';

/** In place of a report that could not be loaded. */
export const ReportFailedNotice = ({ onRetry }: { onRetry: () => void }) => (
  <NoticePage warning title={coreLocalise('ReportFailedTag')}>
    <button type="button" className="button_square" onClick={onRetry}>
      {coreLocalise('RetryingText')}
    </button>
  </NoticePage>
);
