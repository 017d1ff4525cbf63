import type { InputHTMLAttributes } from 'react';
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
            onChange={(event) => onType(position, event.target.value)}
          />
        ))}
      </div>
    </Field>
  );
}
