import type { ReactNode } from 'react';
import { classes } from '../../ui/classes.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import '../../ui/lists/listItems.css';
import './editorRow.css';

export interface EditorRowProps {
  /** Symbol of the sprite. */
  icon: string;
  className?: string;
  /** Without it the row is only read. */
  onClick?: () => void;
  children?: ReactNode;
}

/** A row between the blocks of a rule, which adds a part or tells a time. */
export function EditorRow({ icon, className, onClick, children }: EditorRowProps) {
  const content = (
    <>
      <SvgIcon iconName={icon} />
      <span>{children}</span>
    </>
  );
  const look = classes('list_item editor_row', onClick && 'linked', className);
  if (!onClick) return <div className={look}>{content}</div>;
  return (
    <button type="button" className={look} onClick={onClick}>
      {content}
    </button>
  );
}
