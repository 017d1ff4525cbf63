import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';

/** The unit did not take what was entered, and there is no page of the plug-in in view that could say so. */
export function RejectedNotice({ onRetry }: { onRetry: () => void }) {
  return (
    <NoticePage
      warning
      title={coreLocalise('InclusionFailedTag')}
      text={coreLocalise('InclusionRejectedTag')}
    >
      <Button onClick={onRetry}>{coreLocalise('CheckEntriesTag')}</Button>
    </NoticePage>
  );
}
