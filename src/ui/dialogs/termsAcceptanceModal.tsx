/*
 * A warning dialog with two ways on: one button leads to the terms, the other leaves them for now.
 * It keeps no state. The owner decides through `show`, and both the second button and the hiding
 * of the dialog itself end in the same `onClose`.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { replaceLinks } from '../../text/linkPlaceholders.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../button.tsx';
import { Markup } from '../markup.tsx';
import { TextDialog } from './textDialog.tsx';

const { setupModalContents } = staticConfig.generalStatic;

export interface TermsAcceptanceModalProps {
  show?: boolean;
  /** Opens the terms. */
  onAccept?: () => void;
  onClose?: () => void;
}

/** Asks the user to read and accept the latest terms before going on. */
export function TermsAcceptanceModal({ show, onAccept, onClose }: TermsAcceptanceModalProps) {
  // Neither `closedOutside` nor `closeButton` is given, so the backdrop is 'static' and no close
  // button is asked for.
  return (
    <TextDialog
      show={show}
      onHide={onClose}
      warning
      title={coreLocalise(setupModalContents.TCDPModalTitle)}
      text={<Markup as="p" text={replaceLinks(coreLocalise(setupModalContents.TCDPModalBody))} />}
    >
      <Button onClick={() => onAccept?.()}>{coreLocalise('ViewAndAcceptButtonTag')}</Button>
      <Button look="secondary" onClick={() => onClose?.()}>
        {coreLocalise('IgnoreButtonTag')}
      </Button>
    </TextDialog>
  );
}
