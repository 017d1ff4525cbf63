import type { ReactNode } from 'react';
import { classes } from '../ui/classes.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import '../ui/lists/listItems.css';
import './editorRow.css';

export interface EditorRowProps {
  /** Symbol of the sprite. */
  icon: string;
  className?: string;
  onClick: () => void;
  children?: ReactNode;
}

/** A row between the blocks of a rule, which adds a part or changes a time. */
export const EditorRow = ({ icon, className, onClick, children }: EditorRowProps) => (
  <button type="button" className={classes('list_item linked editor_row', className)} onClick={onClick}>
    <SvgIcon iconName={icon} />
    <span>{children}</span>
  </button>
);
