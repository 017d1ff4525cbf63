/*
 * Lays out a notice from what its caller hands in: a heading that is always there, with picture,
 * text and buttons around it.
 */
import type { ReactNode } from 'react';
import './noticePage.css';

interface NoticePageProps {
  picture?: ReactNode;
  title: ReactNode;
  text?: ReactNode;
  /** Buttons. */
  children?: ReactNode;
}

/** A page that has one thing to say. */
export function NoticePage({ picture, title, text, children }: NoticePageProps) {
  // Without a picture, text or children their wrappers are left out too, so no empty element takes
  // up room.
  return (
    <div className="notice_page">
      {picture && <div className="notice_picture">{picture}</div>}
      <h2>{title}</h2>
      {text && <p>{text}</p>}
      {children && <div className="notice_actions">{children}</div>}
    </div>
  );
}
