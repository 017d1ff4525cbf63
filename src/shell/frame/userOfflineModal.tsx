import { coreLocalise } from '../../text/localisationHelpers.ts';
import { KitModal } from '../../ui/dialogs/kitModal.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';

/** Also stands before the sign-in: so without the means for texts with markup. */
export function UserOfflineModal() {
  return (
    <KitModal show backdrop="static">
      <KitModal.Header>
        <div className="warning">
          <InlinePendingAnimation />
        </div>
        <KitModal.Title>{coreLocalise('UserOfflineTitle')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>{coreLocalise('UserOfflineDescription')}</KitModal.Body>
    </KitModal>
  );
}
