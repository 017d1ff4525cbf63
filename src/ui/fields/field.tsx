import type { MouseEvent, ReactNode } from 'react';
import { Markup } from '../markup.tsx';
import './field.css';

export interface FieldProps {
  /** Of the input that the label belongs to; the ids of label and message begin with it. */
  id: string;
  /** Markup. */
  label?: string;
  /** Says what is wrong, in words; absent while all is well. */
  message?: string;
  /** The field consists of several inputs. */
  group?: boolean;
  children: ReactNode;
}

const labelId = (id: string): string => `${id}_label`;
export const messageId = (id: string): string => `${id}_message`;

/** The unit stands within the frame of its input, so a tap on it means the input. */
function focusInput({ target, currentTarget }: MouseEvent): void {
  if ((target as Element).matches('.field_side')) currentTarget.querySelector('input')?.focus();
}

/** An input with its label above and its error below. */
export function Field({ id, label, message, group, children }: FieldProps) {
  const text = label && <Markup as="span" id={labelId(id)} text={label} />;
  return (
    <div
      className="field"
      {...(group && {
        role: 'group',
        'aria-labelledby': label ? labelId(id) : undefined,
        'aria-describedby': message ? messageId(id) : undefined,
      })}
    >
      {text &&
        (group ? (
          <div className="field_label">{text}</div>
        ) : (
          <label className="field_label" htmlFor={id}>
            {text}
          </label>
        ))}
      <div className="field_content" onClick={focusInput}>
        {children}
      </div>
      {message && (
        <p className="field_message" id={messageId(id)} role="alert">
          {message}
        </p>
      )}
    </div>
  );
}
