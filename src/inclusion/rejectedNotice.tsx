import { coreLocalise } from '../text/localisationHelpers.ts';
import { NoticePage } from '../ui/pages/noticePage.tsx';

/** The unit did not take what was entered, and there is no page of the plug-in in view that could say so. */
export function RejectedNotice({ onRetry }: { onRetry: () => void }) {
  return (
    <NoticePage
      warning
      title={coreLocalise('InclusionFailedTag')}
      text={coreLocalise('InclusionRejectedTag')}
    >
      <button type="button" className="button_square positive" onClick={onRetry}>
        {coreLocalise('CheckEntriesTag')}
      </button>
    </NoticePage>
  );
}
