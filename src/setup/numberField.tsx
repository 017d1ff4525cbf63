import { type ChangeEvent, type HTMLAttributes, useId } from 'react';
import { classes } from '../ui/classes.ts';
import { Field, messageId } from '../ui/fields/field.tsx';

interface NumberFieldProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
  /** What is longer is refused. */
  length: number;
  /** Else digits only. */
  anyCharacter?: boolean;
  /** Shown in blocks of so many characters, with a blank between them. */
  block?: number;
  hasError?: boolean;
  errorMessage?: string;
  placeholder?: string;
}

/** A number from a sticker. `value`, and what `onChange` gets, are without the blanks. */
export function NumberField(props: NumberFieldProps) {
  const { label, value, onChange, length, anyCharacter, block = length, hasError, errorMessage } = props;
  const id = useId();
  const plain = (text: string) => (anyCharacter ? text.trim() : text.replace(/\D/g, ''));
  const inBlocks = (text: string) => text.replace(new RegExp(`.{${block}}(?=.)`, 'g'), '$& ');

  const onType = ({ target }: ChangeEvent<HTMLInputElement>) => {
    const typed = plain(target.value);
    const isTaken = typed.length <= length;
    const behind = plain(target.value.slice(target.selectionStart ?? undefined)).length;
    if (isTaken) onChange(typed);
    // The browser puts the cursor behind a text that was set by script.
    queueMicrotask(() => {
      if (document.activeElement !== target) return;
      const shown = isTaken ? typed : value;
      const position = inBlocks(shown.slice(0, Math.max(0, shown.length - behind))).length;
      target.setSelectionRange(position, position);
    });
  };

  const keyboard: HTMLAttributes<HTMLInputElement> = anyCharacter
    ? { autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false }
    : { inputMode: 'numeric' };
  return (
    <Field id={id} label={label} message={hasError ? errorMessage : undefined}>
      <input
        {...keyboard}
        id={id}
        className={classes('input', hasError && 'error')}
        type={anyCharacter ? 'text' : 'tel'}
        autoComplete="off"
        placeholder={props.placeholder}
        value={inBlocks(value)}
        aria-invalid={hasError || undefined}
        aria-describedby={hasError && errorMessage ? messageId(id) : undefined}
        onChange={onType}
      />
    </Field>
  );
}
