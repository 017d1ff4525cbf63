import { type ChangeEvent, Component, type InputHTMLAttributes } from 'react';
import { getLocalizedValue } from '../../text/localizedNumbers.ts';

export interface LocalizedInputFieldProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value'> {
  value?: string | number;
  /** The content is no number: it is shown and reported as it stands. */
  ignoreLocalization?: boolean;
}

/**
 * After the event the browser puts the cursor behind a value that was set by script. What stood behind the cursor
 * still does, whether the owner took the typed text or kept the old one.
 */
function keepCursor(input: HTMLInputElement, typed: string, position: number | null): void {
  if (position === null) return;
  const behind = typed.length - position;
  queueMicrotask(() => {
    if (document.activeElement !== input) return;
    const kept = Math.max(0, input.value.length - behind);
    input.setSelectionRange(kept, kept);
  });
}

/**
 * The event with another text for its owner to read. Set in the input itself, it would end the word that a phone's
 * keyboard is composing, and the word would be there twice.
 */
function withText(event: ChangeEvent<HTMLInputElement>, text: string): ChangeEvent<HTMLInputElement> {
  const target = new Proxy(event.target, {
    get(input, name) {
      if (name === 'value') return text;
      const member: unknown = Reflect.get(input, name);
      return typeof member === 'function' ? member.bind(input) : member;
    },
    set: (input, name, value) => Reflect.set(input, name, value),
  });
  return Object.create(event, { target: { value: target }, currentTarget: { value: target } });
}

/** A bare input that shows numbers with the language's decimal separator; owners read and give ".". */
export class LocalizedInputField extends Component<LocalizedInputFieldProps> {
  #isConverted(): boolean {
    const { type, value, ignoreLocalization } = this.props;
    // The browser itself localises an input of type "number" and refuses a "," in its value.
    return !ignoreLocalization && type !== 'password' && type !== 'number' && value != null;
  }

  #onChange = (event: ChangeEvent<HTMLInputElement>) => {
    if (!this.#isConverted()) return this.props.onChange?.(event);
    const { value, selectionStart } = event.target;
    keepCursor(event.target, value, selectionStart);
    const read = getLocalizedValue(value);
    this.props.onChange?.(read === value ? event : withText(event, read));
  };

  override render() {
    const { value, placeholder, ignoreLocalization: _, ...others } = this.props;
    const isConverted = this.#isConverted();
    return (
      <input
        {...others}
        value={isConverted ? getLocalizedValue(value, true) : (value ?? undefined)}
        placeholder={isConverted && placeholder ? getLocalizedValue(placeholder, true) : placeholder}
        onChange={this.#onChange}
      />
    );
  }
}
