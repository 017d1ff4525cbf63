import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import '../lists/listItems.css';
import '../pages/pageElements.css';
import './switch.css';

interface SwitchProps {
  id?: string;
  /** For a switch without a row. */
  name?: string;
  checked: boolean;
  disabled?: boolean;
  onToggle: () => void;
}

/** A check box that looks like a light: lit when it is on. */
export function Switch({ id, name, checked, disabled, onToggle }: SwitchProps) {
  return (
    <input
      type="checkbox"
      role="switch"
      className="switch"
      id={id}
      aria-label={name}
      checked={checked}
      disabled={disabled}
      onChange={onToggle}
    />
  );
}

interface SwitchRowProps {
  label?: ReactNode;
  description?: ReactNode;
  /** The control stands before a plain label. */
  controlFirst?: boolean;
  className?: string;
  id?: string;
  children?: ReactNode;
}

/** A list row that belongs to its switch, check box or radio input as a whole. */
export function SwitchRow({ label, description, controlFirst, className, id, children }: SwitchRowProps) {
  return (
    <label id={id} className={classes('list_item linked content_with_sides', className)}>
      {controlFirst && children}
      <span className="content_main">
        <span className={controlFirst ? undefined : 'heading'}>{label}</span>
        {description && <span className="description">{description}</span>}
      </span>
      {!controlFirst && children}
    </label>
  );
}
