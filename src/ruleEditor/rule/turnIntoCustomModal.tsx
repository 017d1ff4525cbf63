/*
 * Asks whether a predefined scenario is to become a custom one, in the warning look and without a
 * close button. Only the choice `proceed` runs `onConfirm`; any other choice does nothing in
 * `triggerActions`, and `closeModal` is wired to `onCancel`.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Modal, warningLook } from '../../ui/dialogs/modal.tsx';

export interface TurnIntoCustomModalProps {
  show?: boolean;
  onConfirm: () => void;
  onCancel: () => void;
}

export const TurnIntoCustomModal = ({ show, onConfirm, onCancel }: TurnIntoCustomModalProps) => (
  <Modal
    show={show}
    modalType="reverted"
    modalTitle={coreLocalise('PredefinedScenario_TurnIntoCustomTitle')}
    messageBody={coreLocalise('PredefinedScenario_ModalText')}
    proceedMessage={coreLocalise('PredefinedScenario_TurnIntoCustomButton')}
    cancelMessage={coreLocalise('PredefinedScenario_DoNotTurnIntoCustom')}
    {...warningLook}
    hideCloseButton
    triggerActions={(choice) => choice === 'proceed' && onConfirm()}
    closeModal={onCancel}
  />
);
