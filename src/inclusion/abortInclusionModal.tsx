/*
 * Asks, with the look of a warning, whether to break off an inclusion; staying is the cancel
 * button and the highlighted one.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Modal, warningLook } from '../ui/dialogs/modal.tsx';

interface AbortInclusionModalProps {
  show: boolean;
  /** Tags of the two buttons. */
  stayTag: TextTag;
  leaveTag: TextTag;
  /**
   * Called for the choice 'proceed' alone; any other choice does nothing beyond what onClose does.
   */
  onLeave: () => void;
  onClose: () => void;
}

export function AbortInclusionModal({ show, stayTag, leaveTag, onLeave, onClose }: AbortInclusionModalProps) {
  return (
    <Modal
      show={show}
      modalType="twoButton"
      modalTitle={coreLocalise('AbortInclusionTag')}
      messageBody={coreLocalise('AbortInclusionDescriptionTag')}
      {...warningLook}
      setCancelButtonPrimary
      cancelMessage={coreLocalise(stayTag)}
      proceedMessage={coreLocalise(leaveTag)}
      triggerActions={(choice) => choice === 'proceed' && onLeave()}
      closeModal={onClose}
    />
  );
}
