import type { InputEvent, InputHTMLAttributes } from 'react';
import { classes } from '../classes.ts';
import { Field } from './field.tsx';
import './addressFields.css';

export interface AddressProps {
  hasError?: boolean;
  errorMessage?: string;
  /** Markup. */
  labelHtml?: string;
}

interface AddressFieldsProps extends AddressProps {
  id: string;
  values: string[];
  /** Attributes that all inputs share. */
  input: InputHTMLAttributes<HTMLInputElement>;
  onType: (position: number, text: string) => void;
}

/** Whoever types an address as it is written goes on to its next part with these. */
function followSeparator(event: InputEvent<HTMLInputElement>): void {
  if (!/^[.,:]$/.test(event.data)) return;
  event.preventDefault();
  const { value, nextElementSibling } = event.currentTarget;
  if (!value || !(nextElementSibling instanceof HTMLInputElement)) return;
  nextElementSibling.focus();
  nextElementSibling.select();
}

/** An address, one input for each of its parts. */
export function AddressFields(props: AddressFieldsProps) {
  const { id, values, input, hasError, errorMessage, labelHtml, onType } = props;
  return (
    <Field id={id} label={labelHtml} message={hasError ? errorMessage : undefined} group>
      <div className="address">
        {values.map((value, position) => (
          <input
            {...input}
            // The parts have no identity but their place.
            key={position}
            className={classes('input', hasError && 'error')}
            aria-label={`${position + 1} / ${values.length}`}
            aria-invalid={hasError || undefined}
            value={value}
            onBeforeInput={followSeparator}
            onChange={(event) => onType(position, event.target.value)}
          />
        ))}
      </div>
    </Field>
  );
}
