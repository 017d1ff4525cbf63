import { coreLocalise } from '../text/localisationHelpers.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';

export interface TextInfoModalProps {
  show?: boolean;
  onClose?: () => void;
  text?: string;
}

export function TextInfoModal({ show, onClose, text }: TextInfoModalProps) {
  return (
    <KitModal show={show} onHide={onClose}>
      <KitModal.Header closeButton />
      <KitModal.Body>{text}</KitModal.Body>
      <KitModal.Footer>
        <button type="button" className="button_square positive" onClick={onClose}>
          {coreLocalise('OkTag')}
        </button>
      </KitModal.Footer>
    </KitModal>
  );
}
