import { Component, createRef, type KeyboardEvent, type ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../button.tsx';
import { classes } from '../classes.ts';
import { PendingOverlay } from '../dialogs/pendingOverlay.tsx';
import '../lists/listItems.css';
import './inputForm.css';

export interface InputFormProps {
  onSave?: () => void;
  /** With it there is a delete button. */
  onDelete?: () => void;
  disabled?: boolean;
  noButton?: boolean;
  saveText?: ReactNode;
  deleteText?: ReactNode;
  noListItem?: boolean;
  borderless?: boolean;
  className?: string;
  /** Stands between the buttons. */
  intermediate?: ReactNode;
  pending?: boolean;
  /** Shown as it is. */
  pendingText?: string;
  /** Used without `pendingText`. */
  pendingTag?: string;
  children?: ReactNode;
}

const enter = 13;
/** What does something of its own on Enter. */
const ownAnswer = 'textarea, button, a[href], summary, [role="button"], [role="link"]';

/** A page to fill in: its buttons, saving by Enter, and the overlay while the work is under way. */
export class InputForm extends Component<InputFormProps> {
  readonly #wrapper = createRef<HTMLDivElement>();

  /** What went wrong stands far below the field in which somebody has pressed Enter. */
  override componentDidUpdate({ pending }: InputFormProps): void {
    if (pending && !this.props.pending)
      this.#wrapper.current!.querySelector<HTMLElement>('.error_banner')?.focus();
  }

  #save = () => {
    const { disabled, pending, onSave } = this.props;
    if (!disabled && !pending) onSave?.();
  };

  #delete = () => {
    if (!this.props.pending) this.props.onDelete?.();
  };

  #onKeyDown = (event: KeyboardEvent) => {
    const target = event.target as Element;
    // Keys pressed in a dialog that the form has opened arrive here too.
    if (event.keyCode !== enter || !this.#wrapper.current!.contains(target) || target.closest(ownAnswer))
      return;
    event.preventDefault();
    event.stopPropagation();
    this.#save();
  };

  #buttons(): ReactNode {
    const { disabled, saveText, onDelete, deleteText, noListItem, borderless, intermediate } = this.props;
    return (
      <div className={classes('form_buttons', !noListItem && 'list_item', borderless && 'borderless')}>
        <Button disabled={disabled} onClick={this.#save}>
          {saveText ?? coreLocalise('OkTag')}
        </Button>
        {intermediate}
        {onDelete && (
          <Button look="negative" onClick={this.#delete}>
            {deleteText}
          </Button>
        )}
      </div>
    );
  }

  override render() {
    const { className = 'page_wrapper', noButton, pending, pendingText, pendingTag, children } = this.props;
    return (
      <div className={className} ref={this.#wrapper} onKeyDown={this.#onKeyDown}>
        {children}
        {!noButton && this.#buttons()}
        <PendingOverlay
          showOverlay={pending}
          pendingText={pendingText ?? pendingTag}
          dontUseLocalisation={pendingText !== undefined}
        />
      </div>
    );
  }
}
