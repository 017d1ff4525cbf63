import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';

/** Also stands before the sign-in: so without the means for texts with markup. */
export function UserOfflineModal() {
  return (
    <TextDialog
      show
      warning
      picture={<InlinePendingAnimation />}
      title={coreLocalise('UserOfflineTitle')}
      text={coreLocalise('UserOfflineDescription')}
    />
  );
}
