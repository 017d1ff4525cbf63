import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { classes } from '../classes.ts';
import { SvgIcon } from '../svgIcon.tsx';
import './noticePage.css';

interface NoticePageProps {
  picture?: ReactNode;
  /** Something went wrong; has a picture of its own. */
  warning?: boolean;
  title: ReactNode;
  text?: ReactNode;
  /** Buttons. */
  children?: ReactNode;
}

/** A page that has one thing to say. */
export function NoticePage({
  warning,
  picture = warning && <SvgIcon iconName={staticConfig.generalStatic.System.OverlayError} />,
  title,
  text,
  children,
}: NoticePageProps) {
  return (
    <div className="notice_page">
      {picture && <div className={classes('notice_picture', warning && 'warning')}>{picture}</div>}
      {/* Whoever listens waits for it, as for the outcome of a task. */}
      <div className="notice_words" role="alert">
        <h2>{title}</h2>
        {text && <p>{text}</p>}
      </div>
      {children && <div className="notice_actions">{children}</div>}
    </div>
  );
}
