import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { Markup } from '../ui/markup.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

type Answer = (modalTitle?: string) => void;

/** All texts are tags. */
export interface ModalParameters {
  /** The page shows nothing but the modal. */
  hideTransparency?: boolean;
  modalTitle?: string;
  modalBody?: string;
  icon?: string;
  isSuccessModal?: boolean;
  buttons?: { continueButtonText?: string; cancelButtonText?: string };
  actions?: { continue?: Answer; cancel?: Answer };
}

interface SetupResultModalProps {
  modalParameters?: ModalParameters;
  closeModal?: () => void;
}

/** How a registration has ended, and what to do now. */
export function SetupResultModal({ modalParameters, closeModal }: SetupResultModalProps) {
  if (!modalParameters) return null;
  const { modalTitle, modalBody, icon, isSuccessModal, buttons, actions } = modalParameters;
  const button = (className: string, text?: string, answer?: Answer) =>
    text &&
    answer && (
      <button type="button" className={`button_square ${className}`} onClick={() => answer(modalTitle)}>
        {coreLocalise(text)}
      </button>
    );
  return (
    <KitModal show backdrop="static" onHide={closeModal}>
      <KitModal.Header>
        {isSuccessModal ? (
          <SuccessTick />
        ) : (
          <div className="warning">
            <SvgIcon iconName={icon} />
          </div>
        )}
        <KitModal.Title>{coreLocalise(modalTitle)}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <Markup text={replaceLinks(coreLocalise(modalBody))} />
      </KitModal.Body>
      <KitModal.Footer>
        {button('positive', buttons?.continueButtonText, actions?.continue)}
        {button('positive secondary', buttons?.cancelButtonText, actions?.cancel)}
      </KitModal.Footer>
    </KitModal>
  );
}
