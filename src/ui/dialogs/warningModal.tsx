import type { ReactNode } from 'react';
import { Button } from '../button.tsx';
import { KitModal } from './kitModal.tsx';
import { WarningIcon } from './warningIcon.tsx';

export interface WarningModalProps {
  show?: boolean;
  headerText?: ReactNode;
  bodyText?: ReactNode;
  bodyText2?: ReactNode;
  buttonText?: ReactNode;
  onContinue?: () => void;
  onClose?: () => void;
}

export function WarningModal(props: WarningModalProps) {
  return (
    <KitModal show={props.show} onHide={props.onClose} backdrop="static">
      {/* Where the button leads on, closing is another choice, and not every phone has a back key for it. */}
      <KitModal.Header closeButton={props.onClose !== props.onContinue}>
        <WarningIcon />
        <KitModal.Title>{props.headerText}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <p>{props.bodyText}</p>
        {props.bodyText2 && <p>{props.bodyText2}</p>}
      </KitModal.Body>
      <KitModal.Footer>
        <Button onClick={() => props.onContinue?.()}>{props.buttonText}</Button>
      </KitModal.Footer>
    </KitModal>
  );
}
