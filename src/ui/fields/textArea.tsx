/*
 * Shows a labelled text area that grows and shrinks with its text. Where the browser can't do this
 * by style, the height is measured anew after each change of the value and each resize of the
 * window.
 */
import { useLayoutEffect, useRef } from 'react';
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

function fitToText(area: HTMLTextAreaElement): void {
  // Without this the old height would be the least that scrollHeight tells, and the area would
  // never shrink.
  area.style.height = '0';
  // Adds the borders, which scrollHeight leaves out: 60 with borders of 1 above and below gives
  // 62px.
  area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
}

/** A text of several lines, as high as its text. */
export function TextArea({ id, labelHtml, value, maximumLength, readOnly, onChange }: TextAreaProps) {
  const area = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    // Since iOS 26.2 the style sheet does it.
    if (CSS.supports('field-sizing', 'content')) return;
    const fit = () => fitToText(area.current!);
    fit();
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, [value]);
  return (
    <Field id={id} label={labelHtml}>
      <textarea
        ref={area}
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
}
