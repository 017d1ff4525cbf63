import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Modal } from './modal.tsx';
import { warningLook } from './warningIcon.tsx';

export interface UnsavedChangesModalProps {
  show?: boolean;
  /** Only hides the dialog; also follows each choice. */
  onClose?: () => void;
  onSave?: () => void;
  onDiscard?: () => void;
}

export function UnsavedChangesModal({ show, onClose, onSave, onDiscard }: UnsavedChangesModalProps) {
  return (
    <Modal
      show={show}
      modalType="twoButton"
      modalTitle={coreLocalise('UnsavedChangesWarning')}
      messageBody={coreLocalise('ChangesWillBeLostWarning')}
      {...warningLook}
      setCancelButtonPrimary
      cancelMessage={coreLocalise('SaveChangesButtonCaption')}
      proceedMessage={coreLocalise('DiscardChangesButtonCaption')}
      triggerActions={(choice) => (choice === 'halt' ? onSave?.() : onDiscard?.())}
      closeModal={onClose}
    />
  );
}
