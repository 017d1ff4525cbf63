/*
 * Turns the error code of a failed registration into the parameters that SetupResultModal draws.
 * failureModal chooses texts and buttons, and the shared builder adds the icon and hides the page
 * behind the modal. Nothing is stored here: trying again and the terms are callbacks of the
 * caller, and only signing out is done directly.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { ModalParameters } from './setupResultModal.tsx';

const { errorCodes, generalStatic } = staticConfig;
const { setupModalContents: texts, System } = generalStatic;

type Button = [tag: TextTag, press: () => void];

/**
 * The modal hands its title to the pressed answer; this wrapper keeps it from reaching logout.
 */
const signOut = () => actions.logout();

/**
 * Without a second button its text and action stay undefined, and SetupResultModal then leaves it
 * out.
 */
const failure = (
  modalTitle: TextTag,
  modalBody: TextTag,
  [continueButtonText, goOn]: Button,
  [cancelButtonText, cancel]: Partial<Button> = [],
): ModalParameters => ({
  hideTransparency: true,
  modalTitle,
  modalBody,
  icon: System.OverlayError,
  buttons: { continueButtonText, cancelButtonText },
  actions: { continue: goOn, cancel },
});

interface Answers {
  tryAgain: () => void;
  readTerms: () => void;
  /** The user doesn't want to read them. */
  ignoreTerms: () => void;
}

/** The modal that answers an error code. */
export function failureModal(code: number | undefined, answers: Answers): ModalParameters {
  const { tryAgain, readTerms, ignoreTerms } = answers;
  const orSignOut: Button = ['RegistrationLogoutButtonTag', signOut];
  switch (code) {
    case errorCodes.accessNotAllowed:
      return failure(texts.FailedRegistrationTitle, texts.FailedRegistrationBody, ['OkTag', signOut]);
    case errorCodes.wrongTenant:
      return failure(texts.InvalidTenantTitle, texts.InvalidTenantBody, ['OkTag', signOut]);
    case errorCodes.termsAndConditions:
      return failure(
        texts.TCDPModalTitle,
        texts.TCDPModalBody,
        ['ViewAndAcceptButtonTag', readTerms],
        ['IgnoreButtonTag', ignoreTerms],
      );
    // Has the same title as accessNotAllowed, but here another try is possible.
    case errorCodes.registrationFailure:
      return failure(
        texts.FailedRegistrationTitle,
        texts.ShcAlreadyRegistered,
        ['TryRegistrationTag', tryAgain],
        orSignOut,
      );
    // An error without a code ends here too.
    default:
      return failure(
        texts.RegistrationErrorTitle,
        texts.RegistrationErrorBody,
        ['TryRegistrationTag', tryAgain],
        orSignOut,
      );
  }
}

/** Without the terms there is no registration. Shown over the page. */
export const termsRefusedModal = (): ModalParameters => ({
  ...failure(texts.TaCErrorTitle, texts.TaCErrorBody, ['BackToLandingScreenTag', signOut]),
  hideTransparency: false,
});
