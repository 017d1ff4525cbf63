import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BackKey } from '../backKey.ts';
import { Modal, warningLook } from './modal.tsx';
import { UnsavedForm } from './unsavedForm.ts';

export interface UnsavedChangesModalProps {
  show?: boolean;
  /** Only hides the dialog; also follows each choice. */
  onClose?: () => void;
  onSave?: () => void;
  onDiscard?: () => void;
  /**
   * To be given while something is unsaved: the phone's back key does this, as the button in the header does, and the side
   * menu asks before it leads away.
   */
  onBackKey?: false | (() => void);
}

export function UnsavedChangesModal(props: UnsavedChangesModalProps) {
  const { show, onClose, onSave, onDiscard, onBackKey } = props;
  return (
    <>
      {onBackKey && (
        <>
          <BackKey onPress={onBackKey} />
          <UnsavedForm />
        </>
      )}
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
    </>
  );
}
