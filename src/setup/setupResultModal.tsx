/*
 * Draws the outcome of a registration as a dialog with up to two buttons. The caller supplies tags
 * and callbacks; the tags are localised here, and links are put into the body before it is drawn
 * as markup. The dialog keeps no state, so it stays until the caller passes no parameters.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { TextDialog } from '../ui/dialogs/textDialog.tsx';
import { Markup } from '../ui/markup.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

/**
 * Receives the tag of the title, not its localised text, so one callback can serve several modals.
 */
type Answer = (modalTitle?: string) => void;

/** All texts are tags. */
export interface ModalParameters {
  /** The page shows nothing but the modal. */
  hideTransparency?: boolean;
  modalTitle?: TextTag;
  modalBody?: TextTag;
  icon?: string;
  isSuccessModal?: boolean;
  buttons?: { continueButtonText?: TextTag; cancelButtonText?: TextTag };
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
  // A button needs both its text and its answer; if either is missing, nothing is drawn in its
  // place.
  const button = (look: 'main' | 'secondary', text?: TextTag, answer?: Answer) =>
    text &&
    answer && (
      <Button look={look} onClick={() => answer(modalTitle)}>
        {coreLocalise(text)}
      </Button>
    );
  return (
    <TextDialog
      show
      onHide={closeModal}
      warning={!isSuccessModal}
      picture={isSuccessModal ? <SuccessTick /> : <SvgIcon iconName={icon} />}
      title={coreLocalise(modalTitle)}
      text={<Markup text={replaceLinks(coreLocalise(modalBody))} />}
    >
      {button('main', buttons?.continueButtonText, actions?.continue)}
      {button('secondary', buttons?.cancelButtonText, actions?.cancel)}
    </TextDialog>
  );
}
