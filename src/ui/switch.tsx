import type { ReactNode } from 'react';
import { classes } from './classes.ts';
import './switch.css';

interface SwitchProps {
  id?: string;
  checked: boolean;
  disabled?: boolean;
  onToggle: () => void;
}

/** A check box that looks like a light: lit when it is on. */
export function Switch({ id, checked, disabled, onToggle }: SwitchProps) {
  return (
    <input
      type="checkbox"
      role="switch"
      className="switch"
      id={id}
      checked={checked}
      disabled={disabled}
      onChange={onToggle}
    />
  );
}

interface SwitchRowProps {
  label?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/** A list row that belongs to its switch as a whole. */
export function SwitchRow({ label, className, children }: SwitchRowProps) {
  return (
    <label className={classes('list_item linked content_with_sides', className)}>
      <span className="content_main heading">{label}</span>
      {children}
    </label>
  );
}
