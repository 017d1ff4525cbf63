/*
 * Draws a switch whose state belongs to the owner, either in a labelled row or alone. While a
 * change is pending, a progress animation stands in its place under the same id.
 */
import type { ReactNode } from 'react';
import { InlinePendingAnimation } from '../pages/progress.tsx';
import { Switch, SwitchRow } from './switch.tsx';

export interface SwitchSelectBoxProps<V = any> {
  /** Tells the switch from its neighbours. */
  value: V;
  checked?: boolean;
  disabled?: boolean;
  pending?: boolean;
  label?: ReactNode;
  description?: ReactNode;
  className?: string;
  showOnlySelectBox?: boolean;
  onChange?: (change: { value: V; status: boolean }) => void;
}

/** Keeps no state: the owner passes the new `checked`. A disabled switch always shows off. */
export function SwitchSelectBox<V>(props: SwitchSelectBoxProps<V>) {
  const { value, checked = false, disabled, pending, label, className, showOnlySelectBox, onChange } = props;
  const id = `Id_${value}`;
  // A toggle reports the opposite of the checked prop, not the state of the input. The label
  // becomes the accessible name only where no row shows it, and only if it is plain text.
  const control = pending ? (
    <span id={id}>
      <InlinePendingAnimation />
    </span>
  ) : (
    <Switch
      id={id}
      name={showOnlySelectBox && typeof label === 'string' ? label : undefined}
      checked={checked && !disabled}
      disabled={disabled}
      onToggle={() => onChange?.({ value, status: !checked })}
    />
  );
  if (showOnlySelectBox) return control;
  return (
    <SwitchRow label={label} description={props.description} className={className}>
      {control}
    </SwitchRow>
  );
}
