import { Field } from './field.tsx';

export interface TextAreaProps {
  id: string;
  /** Markup. */
  labelHtml: string;
  value: string;
  maximumLength?: number;
  onChange: (value: string) => void;
}

/** A text of several lines, as high as its text. */
export const TextArea = ({ id, labelHtml, value, maximumLength, onChange }: TextAreaProps) => (
  <Field id={id} label={labelHtml}>
    <textarea
      id={id}
      className="input"
      rows={1}
      value={value}
      maxLength={maximumLength}
      onChange={({ target }) => onChange(target.value)}
    />
  </Field>
);
