/*
 * Shows one text in a dialog. Its footer button and the dialog's onHide call the same onClose, so
 * the caller alone holds the show state and decides when it closes.
 */
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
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
        <Button onClick={onClose}>{coreLocalise('OkTag')}</Button>
      </KitModal.Footer>
    </KitModal>
  );
}
