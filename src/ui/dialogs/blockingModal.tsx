import type { ReactNode } from 'react';
import { Button } from '../button.tsx';
import { Markup } from '../markup.tsx';
import { InlinePendingAnimation } from '../pages/progress.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { TextDialog } from './textDialog.tsx';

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
    <TextDialog
      show={show}
      warning
      picture={icon ? <SvgIcon iconName={icon} /> : <InlinePendingAnimation />}
      title={title}
      text={<Markup text={description} />}
    >
      {button && <Button onClick={() => onClick?.()}>{button}</Button>}
    </TextDialog>
  );
}
