import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { KitModal, type KitModalProps } from './kitModal.tsx';

interface TextDialogProps extends Pick<KitModalProps, 'show' | 'onHide'> {
  closeButton?: boolean;
  /** A tap outside counts as the way back. */
  closedOutside?: boolean;
  picture?: ReactNode;
  /** Asks for care, or for patience: frames the picture, and has one of its own. */
  warning?: boolean;
  title?: ReactNode;
  text?: ReactNode;
  /** Buttons. */
  children?: ReactNode;
}

/** Says one thing and offers buttons, as `NoticePage` does on a page. */
export function TextDialog({
  show,
  onHide,
  closeButton,
  closedOutside,
  warning,
  picture = warning && <SvgIcon iconName={staticConfig.generalStatic.System.OverlayError} />,
  title,
  text,
  children,
}: TextDialogProps) {
  return (
    <KitModal show={show} onHide={onHide} backdrop={closedOutside || 'static'}>
      <KitModal.Header closeButton={closeButton}>
        {warning ? <div className="warning">{picture}</div> : picture}
        <KitModal.Title>{title}</KitModal.Title>
      </KitModal.Header>
      {text && <KitModal.Body>{text}</KitModal.Body>}
      <KitModal.Footer>{children}</KitModal.Footer>
    </KitModal>
  );
}
