/*
 * Draws the dialog that asks before the central unit is restarted; the restart itself is left to
 * the caller's onConfirm.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Modal } from '../../ui/dialogs/modal.tsx';

interface RestartShcModalProps {
  show: boolean;
  onConfirm: () => void;
  /** Also follows the confirmation. */
  onClose: () => void;
}

/**
 * Modal reports the user's choice to triggerActions, and a choice other than 'proceed' leaves
 * onConfirm uncalled. Closing has its own callback, so onConfirm need not hide the dialog.
 */
export function RestartShcModal({ show, onConfirm, onClose }: RestartShcModalProps) {
  return (
    <Modal
      show={show}
      modalType="reverted"
      iconRequired
      iconParentDivClass="warning"
      modalIconName={staticConfig.generalStatic.System.Tooltip}
      modalTitle={coreLocalise('ConfirmationScreenHeader')}
      messageBody={coreLocalise('ConfirmationScreenBody')}
      proceedMessage={coreLocalise('ConfirmationScreenYes')}
      cancelMessage={coreLocalise('ConfirmationScreenNo')}
      triggerActions={(choice) => choice === 'proceed' && onConfirm()}
      closeModal={onClose}
    />
  );
}
