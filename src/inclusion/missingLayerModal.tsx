/*
 * Fills the shared modal with fixed warning texts and a single button; the caller decides through
 * `show` when it is seen, and what going back and closing do.
 */
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Modal, warningLook } from '../ui/dialogs/modal.tsx';

interface MissingLayerModalProps {
  show: boolean;
  onGoBack: () => void;
  onHide: () => void;
}

/** The unit lacks the radio that the device speaks. */
export function MissingLayerModal({ show, onGoBack, onHide }: MissingLayerModalProps) {
  return (
    <Modal
      show={show}
      modalType="oneButton"
      oneButtonType="button_square positive"
      modalTitle={coreLocalise('MissingLayerTag')}
      messageBody={coreLocalise('MissingLayerDesc')}
      {...warningLook}
      actionMessage={coreLocalise('GoBackTag')}
      triggerActions={onGoBack}
      closeModal={onHide}
    />
  );
}
