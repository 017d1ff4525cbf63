import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { WarningIcon } from '../ui/dialogs/warningIcon.tsx';

/** The room holds as many of these devices as it can. */
export function DeviceSaveErrorModal({ show, onClose }: { show?: boolean; onClose: () => void }) {
  return (
    <KitModal show={show} onHide={onClose}>
      <KitModal.Header closeButton>
        <WarningIcon />
        <KitModal.Title>{coreLocalise('DeviceSaveError')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>{coreLocalise('InclusionFailedMaximumDeviceTagInSameLocation')}</KitModal.Body>
      <KitModal.Footer>
        <Button onClick={onClose}>{coreLocalise('OkTag')}</Button>
      </KitModal.Footer>
    </KitModal>
  );
}
