import type { ReactNode } from 'react';
import { Button } from '../button.tsx';
import { Markup } from '../markup.tsx';
import { InlinePendingAnimation } from '../pages/progress.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { KitModal } from './kitModal.tsx';

export interface BlockingModalProps {
  show?: boolean;
  /** Symbol of the sprite; without it a pending animation shows. */
  icon?: string;
  title?: ReactNode;
  /** Markup: foreign text in it goes through `escapeMarkup`. */
  description?: string;
  button?: ReactNode;
  onClick?: () => void;
}

/** Stays until its owner takes it away. */
export function BlockingModal({ show, icon, title, description, button, onClick }: BlockingModalProps) {
  return (
    <KitModal show={show} backdrop="static">
      <KitModal.Header>
        <div className="warning">{icon ? <SvgIcon iconName={icon} /> : <InlinePendingAnimation />}</div>
        <KitModal.Title>{title}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <Markup text={description} />
      </KitModal.Body>
      <KitModal.Footer>{button && <Button onClick={() => onClick?.()}>{button}</Button>}</KitModal.Footer>
    </KitModal>
  );
}
