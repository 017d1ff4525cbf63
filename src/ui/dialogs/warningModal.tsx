import type { ReactNode } from 'react';
import { Button } from '../button.tsx';
import { TextDialog } from './textDialog.tsx';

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
    <TextDialog
      show={props.show}
      onHide={props.onClose}
      // Where the button leads on, closing is another choice, and not every phone has a back key for it.
      closeButton={props.onClose !== props.onContinue}
      warning
      title={props.headerText}
      text={
        <>
          <p>{props.bodyText}</p>
          {props.bodyText2 && <p>{props.bodyText2}</p>}
        </>
      }
    >
      <Button onClick={() => props.onContinue?.()}>{props.buttonText}</Button>
    </TextDialog>
  );
}
