import type { OtherEdit } from '../../rules/stored/editedRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Modal, warningLook } from '../../ui/dialogs/modal.tsx';

interface OtherEditModalProps {
  found: OtherEdit | undefined;
  /** The save that waits for the answer. Without one nothing is asked. */
  save: (() => void) | undefined;
  onClose: () => void;
}

/** Asks before a save replaces what somebody else has made of the rule since it was opened. */
export function OtherEditModal({ found, save, onClose }: OtherEditModalProps) {
  const isDeleted = found === 'deleted';
  return (
    <Modal
      show={save !== undefined}
      modalType="reverted"
      modalTitle={coreLocalise(isDeleted ? 'RuleDeletedMeanwhileTitle' : 'RuleChangedMeanwhileTitle')}
      messageBody={coreLocalise(isDeleted ? 'RuleDeletedMeanwhileBody' : 'RuleChangedMeanwhileBody')}
      proceedMessage={coreLocalise(isDeleted ? 'CustomScenario_Save' : 'RuleChangedMeanwhileReplace')}
      cancelMessage={coreLocalise('CancelTag')}
      {...warningLook}
      hideCloseButton
      proceedDiscards={!isDeleted}
      triggerActions={(choice) => choice === 'proceed' && save?.()}
      closeModal={onClose}
    />
  );
}
