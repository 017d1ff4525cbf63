/*
 * Checks the dialogs in a real browser, since they rest on native modal dialogs, focus, hit
 * testing and styles. Most tests draw one, act as the user would and compare the recorded calls,
 * in which order and arguments count. The dialogs never close themselves, so one drawing can take
 * several taps in a row. Where the effect comes later than the tap, the check polls.
 */
import type { ReactNode } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, drawPage, tap } from '../../gallery/draw.tsx';
import { languageService } from '../../text/languageService.ts';
import { BlockingModal } from './blockingModal.tsx';
import { DeleteDeviceModal } from './deleteDeviceModal.tsx';
import { IntroVideoPlayer } from './introVideoPlayer.tsx';
import { KitModal } from './kitModal.tsx';
import { Modal, type ModalProps } from './modal.tsx';
import { UnsavedChangesModal } from './unsavedChangesModal.tsx';
import { WarningModal } from './warningModal.tsx';

// The tests find buttons by their English names, such as 'Close' or 'Remove', so the language is
// set before anything is drawn.
languageService.setLanguage('en');
afterEach(clearDrawing);

const press = (name: string) => tap(page.getByRole('button', { name, exact: true }).element());
/**
 * Limited to the footer, so the close button in the header doesn't count; the order is that of the
 * document.
 */
const buttons = () => [...document.querySelectorAll('.modal-footer button')] as HTMLButtonElement[];
const dialog = () => document.querySelector('dialog');

/** The order of all calls, each by its name and arguments. */
function recorder() {
  // Callers keep this very array, which grows as calls come in; polling it therefore sees the
  // later ones.
  const calls: unknown[][] = [];
  return {
    calls,
    // `as('trigger')` called with 'proceed' adds `['trigger', 'proceed']`; a call without
    // arguments leaves just the name.
    as:
      (name: string) =>
      (...args: unknown[]) =>
        void calls.push([name, ...args]),
  };
}

const drawModal = (props: ModalProps) => {
  const { calls, as } = recorder();
  draw(
    <Modal
      show
      modalTitle="Leave?"
      proceedMessage="Leave"
      cancelMessage="Stay"
      actionMessage="OK"
      triggerActions={as('trigger')}
      closeModal={as('close')}
      {...props}
    />,
  );
  return calls;
};

test('a fresh dialog answers no tap: it may be the second one on the button that has opened it', async () => {
  drawModal({ modalType: 'twoButton' });
  const [button] = buttons();
  // Measures anew at each call, because the button may still move while the dialog opens.
  const found = () => {
    const { left, top, width, height } = button!.getBoundingClientRect();
    return document.elementFromPoint(left + width / 2, top + height / 2);
  };
  // Must follow the drawing without any wait, else the time in which taps are not answered could
  // be over.
  expect(dialog()!.contains(found())).toBe(false);
  await expect.poll(found).toBe(button);
});

test('a dialog takes the place of the page for as long as there is none', async () => {
  // Without content `main` is empty, which is how a dialog recognises that it stands in place of
  // the page.
  const shown = (content?: string) => (
    <>
      <main className="main_page_wrapper">{content}</main>
      <KitModal show />
    </>
  );
  const redraw = draw(shown());
  const dims = () => getComputedStyle(dialog()!).boxShadow !== 'none';
  expect(dims()).toBe(false);
  // The first mark is set while the dialog opens, but later ones come from a `MutationObserver`,
  // which reports after the change: hence the polling from here on.
  redraw(shown('Page'));
  await expect.poll(dims).toBe(true);
  redraw(shown());
  await expect.poll(dims).toBe(false);
});

test.each<[string, ModalProps, string, unknown[][]]>([
  ['proceed', { modalType: 'twoButton' }, 'Leave', [['trigger', 'proceed'], ['close']]],
  ['halt', { modalType: 'twoButton' }, 'Stay', [['trigger', 'halt'], ['close']]],
  ['halt without closing', { modalType: 'twoButton', notHideModal: true }, 'Stay', [['trigger', 'halt']]],
  [
    'proceed, when halt does not close',
    { modalType: 'reverted', notHideModal: true },
    'Leave',
    [['trigger', 'proceed'], ['close']],
  ],
  ['done', { modalType: 'oneButton' }, 'OK', [['trigger', 'done']]],
  ['the close button', { modalType: 'twoButton' }, 'Close', [['close']]],
  ['a disabled button', { modalType: 'twoButton', proceedButtonDisabled: true }, 'Leave', []],
])('the modal reports: %s', async (_, props, name, expected) => {
  const calls = drawModal(props);
  await press(name);
  await expect.poll(() => calls).toEqual(expected);
});

test.each<[ModalProps, string[]]>([
  [{ modalType: 'twoButton' }, ['Stay secondary', 'Leave']],
  [{ modalType: 'reverted' }, ['Leave', 'Stay secondary']],
  [
    { modalType: 'twoButton', setCancelButtonPrimary: true, setCancelButtonBottom: true },
    ['Leave secondary', 'Stay'],
  ],
  [{ modalType: 'twoButton', proceedDiscards: true }, ['Stay secondary', 'Leave danger']],
  [
    { modalType: 'twoButton', proceedDiscards: true, setCancelButtonPrimary: true },
    ['Stay', 'Leave secondary'],
  ],
])('order and look of the buttons: %o', (props, expected) => {
  drawModal(props);
  // Drops the classes common to all, so 'button_square positive secondary' on "Stay" reads 'Stay
  // secondary', and a button of the main look is left with its text alone.
  const looks = buttons().map(
    ({ textContent, className }) => textContent + className.replace('button_square positive', ''),
  );
  expect(looks).toEqual(expected);
});

test('a modal of unknown kind shows nothing', () => {
  drawModal({ modalType: 'three' });
  expect(dialog()).toBeNull();
});

test('texts of a modal are markup, and a warning in the page colours its body', () => {
  drawModal({
    modalType: 'twoButton',
    messageBody: 'All <b>changes</b>',
    iconRequired: true,
    modalIconName: 'w',
    iconParentDivClass: 'warning',
  });
  // The `b` is found as an element, so the text was read as markup; `warning_page` comes from the
  // icon's wrapper, which has the class 'warning'.
  expect(document.querySelector('.modal-body.warning_page p b')!.textContent).toBe('changes');
  expect(page.getByRole('dialog', { name: 'Leave?' }).element()).toBe(dialog());
});

function PlainModal({ backdrop, onHide }: { backdrop?: 'static'; onHide: () => void }): ReactNode {
  return (
    <KitModal show backdrop={backdrop} onHide={onHide}>
      <KitModal.Header closeButton>
        <KitModal.Title>Plain</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>Content</KitModal.Body>
    </KitModal>
  );
}

test('a dialog asks its owner to close it, and never closes itself', async () => {
  const onHide = vi.fn();
  const redraw = draw(<PlainModal onHide={onHide} />);
  await press('Close');
  await userEvent.keyboard('{Escape}');
  await userEvent.keyboard('{Escape}');
  await tap(document.querySelector('.modal-body')!);
  // One call from the close button and two from Escape; the tap on the body adds none.
  await expect.poll(() => onHide.mock.calls.length).toBe(3);
  // A point 40 pixels above the box lies on the backdrop, which the browser counts as the dialog
  // itself.
  const { x, y } = dialog()!.getBoundingClientRect();
  expect(document.elementFromPoint(x, y - 40)).toBe(dialog());
  await userEvent.click(dialog()!, { position: { x: 50, y: -40 }, force: true });
  expect(onHide).toHaveBeenCalledTimes(4);
  // The same tap again, now with a static backdrop: the count has to stay at four.
  redraw(<PlainModal backdrop="static" onHide={onHide} />);
  await userEvent.click(dialog()!, { position: { x: 50, y: -40 }, force: true });
  expect(onHide).toHaveBeenCalledTimes(4);
  expect(dialog()!.open).toBe(true);
});

test('the time that is chosen in a dialog still lies on top of it when their page comes back', () => {
  const rest = drawPage(
    <KitModal show className="plan">
      <KitModal.Body>
        <KitModal show className="time">
          <KitModal.Body>07:30</KitModal.Body>
        </KitModal>
      </KitModal.Body>
    </KitModal>,
  );
  // Whatever lies below can't have the focus.
  const onTop = () => document.activeElement!.className;
  expect(onTop()).toContain('time');
  // Effects of inner components run first, so on return the inner dialog opens before the outer
  // one. It is on top again only because the outer one closes and reopens those within it.
  rest(true);
  rest(false);
  expect(onTop()).toContain('time');
});

test('a closed dialog gives the focus back', () => {
  const redraw = draw(<button>Open</button>);
  // The browser remembers the focused element when a modal dialog opens, so the button needs the
  // focus before that.
  document.querySelector('button')!.focus();
  redraw(
    <>
      <button>Open</button>
      <PlainModal onHide={() => {}} />
    </>,
  );
  // The dialog itself has the focus, not its close button.
  expect(document.activeElement).toBe(dialog());
  redraw(<button>Open</button>);
  expect(document.activeElement!.textContent).toBe('Open');
});

test('a blocking modal stays whatever the user does', async () => {
  const redraw = draw(<BlockingModal show title="Offline" description="<b>Wait</b>" />);
  // Twice, since some web views let a page hold back the first Escape but close at the second.
  await userEvent.keyboard('{Escape}');
  await userEvent.keyboard('{Escape}');
  expect(dialog()!.open).toBe(true);
  expect(document.querySelector('dialog [role=progressbar]')).not.toBeNull();
  expect(document.querySelectorAll('dialog button')).toHaveLength(0);
  const onClick = vi.fn();
  redraw(<BlockingModal show icon="w" title="Offline" button="Settings" onClick={onClick} />);
  expect(document.querySelector('dialog [role=progressbar]')).toBeNull();
  await press('Settings');
  await expect.poll(() => onClick.mock.calls.length).toBe(1);
});

test('an older web view gets no Escape to close a dialog with, wherever the focus is, but keeps it for those of others', () => {
  const { prototype } = HTMLDialogElement;
  const closedBy = Object.getOwnPropertyDescriptor(prototype, 'closedBy');
  // Has to happen before the drawing: each dialog looks for the property as it opens, and holds
  // back the key only where it is lacking.
  Reflect.deleteProperty(prototype, 'closedBy');
  // Puts the property back even if an expectation fails, so that later tests meet the browser as
  // it was.
  onTestFinished(() => {
    if (closedBy) Object.defineProperty(prototype, 'closedBy', closedBy);
  });
  /** Whether the web view may act on it. */
  const press = (target: Element) =>
    target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));
  const onHide = vi.fn();
  const redraw = draw(
    <KitModal show onHide={onHide}>
      <input onKeyDown={(event) => event.stopPropagation()} />
      <dialog className="of_plugin" />
    </KitModal>,
  );
  // `dispatchEvent` gives false once the default is prevented. The field stops the event on its
  // way up, so `onHide` hears nothing, but the listener on the document has caught it on the way
  // down.
  expect(press(document.querySelector('input')!)).toBe(false);
  expect(onHide).not.toHaveBeenCalled();
  expect(press(dialog()!)).toBe(false);
  expect(onHide).toHaveBeenCalledOnce();
  // A dialog without the class 'modal' is left to close by its own rules, even inside one of ours.
  expect(press(document.querySelector('.of_plugin')!)).toBe(true);
  redraw(<BlockingModal show title="Offline" />);
  // The body stands for a focus that is nowhere; the event never passes through the dialog.
  expect(press(document.body)).toBe(false);
  redraw(null);
  // With the last dialog gone its listener must be gone too, or the page would go on losing the
  // key.
  expect(press(document.body)).toBe(true);
});

test('a warning shows its texts as they are', async () => {
  const { calls, as } = recorder();
  draw(
    <WarningModal
      show
      headerText="Failed"
      bodyText="<b>x</b>"
      buttonText="OK"
      onContinue={as('go')}
      onClose={as('close')}
    />,
  );
  // The tags are still there as characters, so this text was not read as markup.
  expect([...document.querySelectorAll('.modal-body p')].map((p) => p.textContent)).toEqual(['<b>x</b>']);
  await press('OK');
  await userEvent.keyboard('{Escape}');
  expect(calls).toEqual([['go'], ['close']]);
});

test('unsaved changes: the choice first, then the dialog goes', async () => {
  const { calls, as } = recorder();
  draw(<UnsavedChangesModal show onClose={as('close')} onSave={as('save')} onDiscard={as('discard')} />);
  expect(buttons().map((one) => one.textContent)).toEqual(['Save', 'Discard changes']);
  await press('Save');
  await press('Discard changes');
  await press('Close');
  // Saving and discarding are each followed by a close; the close button brings the last one, with
  // no choice before it.
  await expect.poll(() => calls).toEqual([['save'], ['close'], ['discard'], ['close'], ['close']]);
});

test('deleting a device: a plug-in may use its own words for some of the texts', async () => {
  const { calls, as } = recorder();
  const redraw = draw(
    <DeleteDeviceModal show customText="Gone for good" onCancel={as('cancel')} onDelete={as('delete')} />,
  );
  expect(document.querySelector('.modal-body')!.textContent).toBe('Gone for good');
  expect(buttons()[0]!.textContent).toBe('Remove');
  redraw(
    <DeleteDeviceModal
      show
      customText={{ proceed: 'Away' }}
      onCancel={as('cancel')}
      onDelete={as('delete')}
    />,
  );
  await press('Away');
  await press('Cancel');
  await press('Close');
  // The close button counts as cancelling, hence the second 'cancel'; nothing is passed on to
  // either callback.
  await expect.poll(() => calls).toEqual([['delete'], ['cancel'], ['cancel']]);
});

test.each([
  ['its end', () => document.querySelector('video')!.dispatchEvent(new Event('ended'))],
  ['its button', () => document.getElementById('video-controls')!.click()],
  ['a tap beside it', () => document.querySelector<HTMLElement>('.video_container')!.click()],
  ['the page that goes', clearDrawing],
])('a film falls silent at %s', async (_what, end) => {
  draw(<IntroVideoPlayer videoUrl="none.mp4" />);
  await press('Watch the film');
  const film = document.querySelector('video')!;
  // The spy is set before the film ends and keeps hold of the element, so it can be asked after
  // the dialog has gone.
  const pause = vi.spyOn(film, 'pause');
  // A tap on the film itself must not end it: the user may be at its controls.
  film.click();
  expect(dialog()).not.toBeNull();
  end();
  await expect.poll(dialog).toBeNull();
  expect(pause).toHaveBeenCalled();
});
