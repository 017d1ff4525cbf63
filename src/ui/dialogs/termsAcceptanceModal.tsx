import { staticConfig } from '../../config/staticConfig.ts';
import { replaceLinks } from '../../text/linkPlaceholders.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../button.tsx';
import { Markup } from '../markup.tsx';
import { KitModal } from './kitModal.tsx';
import { WarningIcon } from './warningIcon.tsx';

const { setupModalContents } = staticConfig.generalStatic;

export interface TermsAcceptanceModalProps {
  show?: boolean;
  /** Opens the terms. */
  onAccept?: () => void;
  onClose?: () => void;
}

/** Asks the user to read and accept the latest terms before he goes on. */
export function TermsAcceptanceModal({ show, onAccept, onClose }: TermsAcceptanceModalProps) {
  return (
    <KitModal show={show} onHide={onClose} backdrop="static">
      <KitModal.Header>
        <WarningIcon />
        <KitModal.Title>{coreLocalise(setupModalContents.TCDPModalTitle)}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <Markup as="p" text={replaceLinks(coreLocalise(setupModalContents.TCDPModalBody))} />
      </KitModal.Body>
      <KitModal.Footer>
        <Button onClick={() => onAccept?.()}>{coreLocalise('ViewAndAcceptButtonTag')}</Button>
        <Button look="secondary" onClick={() => onClose?.()}>
          {coreLocalise('IgnoreButtonTag')}
        </Button>
      </KitModal.Footer>
    </KitModal>
  );
}
