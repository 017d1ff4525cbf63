/*
 * Shows a one-button warning while the caller sets `show`; it keeps no state, and both the button
 * and the modal's own closing call `onClose`, where the caller has to take `show` back.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Modal, warningLook } from '../../ui/dialogs/modal.tsx';

interface NotificationErrorModalProps {
  show: boolean;
  onClose: () => void;
}

export function NotificationErrorModal({ show, onClose }: NotificationErrorModalProps) {
  return (
    <Modal
      show={show}
      modalType="oneButton"
      hideCloseButton
      {...warningLook}
      modalTitle={coreLocalise('CustomScenario_NotificationErrorModalTitle')}
      messageBody={coreLocalise('CustomScenario_NotificationErrorModalBody')}
      oneButtonType="button_square positive"
      actionMessage={coreLocalise('CustomScenario_CloseButtonTag')}
      triggerActions={onClose}
      closeModal={onClose}
    />
  );
}
