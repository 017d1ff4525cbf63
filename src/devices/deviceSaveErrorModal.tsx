import { coreLocalise } from '../text/localisationHelpers.ts';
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
        <button type="button" className="button_square positive" onClick={onClose}>
          {coreLocalise('OkTag')}
        </button>
      </KitModal.Footer>
    </KitModal>
  );
}
