import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { BlockingModal } from '../../ui/dialogs/blockingModal.tsx';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { Markup } from '../../ui/markup.tsx';

export function BackendOfflineModal() {
  return (
    <BlockingModal
      show
      icon={staticConfig.generalStatic.System.ConnectionError}
      title={coreLocalise('BackendOfflineTitle')}
      description={coreLocalise('BackendOfflineDescription')}
    />
  );
}

/** A guest has opened a screen of the migration, which only the owner can do: the way out is to sign out. */
export function AccessWarningModal() {
  return (
    <TextDialog
      show
      warning
      title={coreLocalise('AccessWarningTitle')}
      text={<Markup text={coreLocalise('AccessWarningBody')} />}
    >
      <Button onClick={() => actions.logout()}>{coreLocalise('OkTag')}</Button>
    </TextDialog>
  );
}
