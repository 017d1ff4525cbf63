import { createContext, type PointerEvent, type ReactNode, use, useId, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { BackKey } from '../backKey.ts';
import { classes } from '../classes.ts';
import { SvgButton } from '../svgButton.tsx';
import { unbroken } from '../unbroken.tsx';
import './kitModal.css';

export interface KitModalProps {
  show?: boolean;
  /** The user asks to close; only the owner does it. */
  onHide?: () => void;
  /** "static": a tap outside does nothing. */
  backdrop?: 'static' | boolean;
  className?: string;
  children?: ReactNode;
}

interface SectionProps {
  className?: string;
  children?: ReactNode;
}

interface FrameParts {
  titleId?: string;
  bodyId?: string;
  /** The title ids of this dialog and of those around it. */
  path?: string;
  onHide?: () => void;
}

const Frame = createContext<FrameParts>({});

/** Set around the questions to the whole app: no dialog of a page may lie over them. */
export const OverAllPages = createContext(false);

/** Set around what begins anew with each return of its page: a dialog there has it stay. */
export const BeginsAnew = createContext(false);

export function KitModal({ show, ...others }: KitModalProps) {
  return show ? createPortal(<Dialog {...others} />, document.body) : null;
}

function open(dialog: HTMLDialogElement): void {
  dialog.showModal();
  // The dialog itself, so that no button looks chosen and the title is read first.
  dialog.focus({ preventScroll: true });
}

const emptyPage =
  '.main_page_wrapper:empty, .instead_of_page:empty, #app-wrapper:empty, .app_header:only-child';

/**
 * Marks the dialog while it stands in place of the page. Styles could tell by ":has", but from the first dialog on the browser
 * would restyle the whole page at each tap. Returns the function that ends it.
 */
function followPage(dialog: HTMLElement): () => void {
  const mark = () => dialog.toggleAttribute('data-is-page', document.querySelector(emptyPage) !== null);
  const observer = new MutationObserver(mark);
  observer.observe(document.body, { childList: true, subtree: true });
  mark();
  return () => observer.disconnect();
}

/**
 * Web views that don't know "closedby" yet may close a dialog at the second Escape, whatever its "cancel" event says: only the
 * key can be held back. The focus may be nowhere, as after a tap on a button that has gone. Dialogs of others close as they like.
 */
function holdBackEscape(): (() => void) | undefined {
  if ('closedBy' in HTMLDialogElement.prototype) return undefined;
  const holdBack = (event: KeyboardEvent) => {
    const isOfOthers = event.target instanceof Element && event.target.closest('dialog:not(.modal)');
    if (event.key === 'Escape' && !isOfOthers) event.preventDefault();
  };
  // Before a field that keeps the key to itself.
  document.addEventListener('keydown', holdBack, true);
  return () => document.removeEventListener('keydown', holdBack, true);
}

function Dialog({ onHide, backdrop, className, children }: Omit<KitModalProps, 'show'>) {
  const dialog = useRef<HTMLDialogElement>(null);
  const pressedOutside = useRef(false);
  const titleId = useId();
  const bodyId = useId();
  const { path: outer } = use(Frame);
  const isOverAll = use(OverAllPages);
  const keepsOwner = use(BeginsAnew);
  useLayoutEffect(() => followPage(dialog.current!), []);
  useLayoutEffect(holdBackEscape, []);
  useLayoutEffect(() => {
    const element = dialog.current!;
    open(element);
    // The one that was opened last lies on top. When their page comes back, those within this one are open before it.
    const above = [`[data-within~="${titleId}"]`, ...(isOverAll ? [] : ['.over_all_pages'])];
    for (const selector of above) {
      for (const other of document.querySelectorAll<HTMLDialogElement>(selector)) {
        other.close();
        open(other);
      }
    }
    // Closing gives the focus back to where it was.
    return () => element.close();
  }, [isOverAll, titleId]);

  const isOutside = (event: PointerEvent | React.MouseEvent) => event.target === dialog.current;
  return (
    <dialog
      ref={dialog}
      className={classes('modal', isOverAll && 'over_all_pages', keepsOwner && 'keeps_owner', className)}
      closedby="none"
      data-within={outer}
      tabIndex={-1}
      aria-labelledby={titleId}
      aria-describedby={bodyId}
      onCancel={(event) => event.preventDefault()}
      onKeyDown={(event) => {
        // A dialog opened from within this one bubbles here too.
        if (event.key === 'Escape' && dialog.current!.contains(event.target as Node)) onHide?.();
      }}
      onPointerDown={(event) => {
        pressedOutside.current = isOutside(event);
      }}
      onClick={(event) => {
        if (backdrop !== 'static' && pressedOutside.current && isOutside(event)) onHide?.();
      }}
    >
      {onHide && <BackKey onPress={onHide} />}
      <div className="modal-content">
        <Frame value={{ titleId, bodyId, path: `${outer ?? ''} ${titleId}`, onHide }}>{children}</Frame>
      </div>
    </dialog>
  );
}

function ModalHeader({ closeButton, className, children }: SectionProps & { closeButton?: boolean }) {
  const { onHide } = use(Frame);
  return (
    <div className={classes('modal-header', className)}>
      {closeButton && (
        <SvgButton
          icon="cancelSmall"
          alt="SvgAlt_ButtonCancel"
          className="close"
          onClick={() => onHide?.()}
        />
      )}
      {children}
    </div>
  );
}

function ModalTitle({ className, children }: SectionProps) {
  return (
    <h2 id={use(Frame).titleId} className={classes('modal-title', className)}>
      {unbroken(children)}
    </h2>
  );
}

function ModalBody({ className, children }: SectionProps) {
  return (
    <div id={use(Frame).bodyId} className={classes('modal-body', className)}>
      {children}
    </div>
  );
}

function ModalFooter({ className, children }: SectionProps) {
  return <div className={classes('modal-footer', className)}>{children}</div>;
}

KitModal.Header = ModalHeader;
KitModal.Title = ModalTitle;
KitModal.Body = ModalBody;
KitModal.Footer = ModalFooter;
