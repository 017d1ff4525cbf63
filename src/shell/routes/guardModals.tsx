import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { BlockingModal } from '../../ui/dialogs/blockingModal.tsx';
import { KitModal } from '../../ui/dialogs/kitModal.tsx';
import { Markup } from '../../ui/markup.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';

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
    <KitModal show>
      <KitModal.Header>
        <div className="warning failure">
          <SvgIcon iconName={staticConfig.generalStatic.System.OverlayError} />
        </div>
        <KitModal.Title>{coreLocalise('AccessWarningTitle')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <Markup text={coreLocalise('AccessWarningBody')} />
      </KitModal.Body>
      <KitModal.Footer>
        <Button onClick={() => actions.logout()}>{coreLocalise('OkTag')}</Button>
      </KitModal.Footer>
    </KitModal>
  );
}
