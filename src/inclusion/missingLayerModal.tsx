import { staticConfig } from '../config/staticConfig.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Modal } from '../ui/dialogs/modal.tsx';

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
      iconRequired
      modalIconName={staticConfig.generalStatic.System.OverlayError}
      iconParentDivClass="warning"
      actionMessage={coreLocalise('GoBackTag')}
      triggerActions={onGoBack}
      closeModal={onHide}
    />
  );
}
