import { type ChangeEvent, Component, type InputHTMLAttributes } from 'react';
import { numberSeparator } from '../../text/localisationHelpers.ts';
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

/** A bare input that shows numbers with the language's decimal separator; owners read and give ".". */
export class LocalizedInputField extends Component<LocalizedInputFieldProps> {
  #isConverted(): boolean {
    const { type, value, ignoreLocalization } = this.props;
    // The browser itself localises an input of type "number" and refuses a "," in its value.
    return !ignoreLocalization && type !== 'password' && type !== 'number' && value != null;
  }

  #onChange = (event: ChangeEvent<HTMLInputElement>) => {
    const input = event.target;
    if (this.#isConverted()) {
      const { value, selectionStart } = input;
      if (numberSeparator() !== '.') input.value = value.replace(numberSeparator(), '.');
      keepCursor(input, value, selectionStart);
    }
    this.props.onChange?.(event);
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
