/*
 * Draws a list and its rows, where a row's state shows in its classes and its taps go through
 * tappable.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { tappable } from '../tappable.ts';
import './listItems.css';

export function ListGroup({ className, children }: { className?: string; children?: ReactNode }) {
  return <ul className={classes('list_group', className)}>{children}</ul>;
}

export interface ListGroupItemProps {
  id?: string;
  className?: string;
  /** The chosen row. */
  active?: boolean;
  disabled?: boolean;
  onClick?: (event: unknown) => void;
  children?: ReactNode;
}

/**
 * The look of a linked row depends on onClick alone, so a disabled row with a handler gets both
 * classes. A row that is not active has no aria-current at all, since false becomes undefined.
 */
export function ListGroupItem({ id, className, active, disabled, onClick, children }: ListGroupItemProps) {
  return (
    <li>
      <div
        id={id}
        className={classes(
          'list_item list_group_item',
          onClick && 'linked',
          active && 'active',
          disabled && 'disabled',
          className,
        )}
        aria-current={active || undefined}
        {...tappable(onClick, disabled)}
      >
        {children}
      </div>
    </li>
  );
}
