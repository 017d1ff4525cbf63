import { Field } from './field.tsx';

export interface TextAreaProps {
  id: string;
  /** Markup. */
  labelHtml: string;
  value: string;
  maximumLength?: number;
  /** Only tells. */
  readOnly?: boolean;
  onChange?: (value: string) => void;
}

/** A text of several lines, as high as its text. */
export const TextArea = ({ id, labelHtml, value, maximumLength, readOnly, onChange }: TextAreaProps) => (
  <Field id={id} label={labelHtml}>
    <textarea
      id={id}
      className="input"
      rows={1}
      value={value}
      maxLength={maximumLength}
      readOnly={readOnly}
      onChange={({ target }) => onChange?.(target.value)}
    />
  </Field>
);
