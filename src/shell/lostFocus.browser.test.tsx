/*
 * Draws small pages in a real browser while `lostFocus.ts`, imported for its effect, watches the
 * document. The cases are an element that goes for good, one that changes for a while, and a focus
 * that the user has given up.
 */
import { type ReactNode, useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { PageHeader } from '../ui/pages/pageElements.tsx';
import './lostFocus.ts';

afterEach(clearDrawing);

const drawPage = (content: ReactNode) =>
  draw(
    <>
      <PageHeader title="Plan" />
      {content}
    </>,
  );

/**
 * Removes itself by its own click, and so takes the focus with it.
 */
function Removable() {
  const [isThere, setThere] = useState(true);
  return isThere ? <button onClick={() => setThere(false)}>Delete</button> : null;
}

test('when the element with the focus goes, the heading has it', async () => {
  drawPage(<Removable />);
  await userEvent.click(page.getByRole('button', { name: 'Delete' }));
  await expect.element(page.getByRole('heading', { name: 'Plan' })).toHaveFocus();
});

function Active() {
  const [checked, setChecked] = useState(false);
  const [pending, setPending] = useState(false);
  // Pending for 300 ms, with the new value only at the end, like a switch whose answer takes time.
  const change = () => {
    setPending(true);
    setTimeout(() => {
      setChecked(!checked);
      setPending(false);
    }, 300);
  };
  return <SwitchSelectBox value="rule" label="Active" {...{ checked, pending }} onChange={change} />;
}

test('a switch has it again after its change', async () => {
  drawPage(<Active />);
  const control = page.getByRole('switch', { name: 'Active' });
  (control.element() as HTMLElement).focus();
  await userEvent.keyboard(' ');
  await expect.element(control).toBeChecked();
  await expect.element(control).toHaveFocus();
});

test('who taps beside everything has taken the focus away', async () => {
  drawPage(<button>Stay</button>);
  const stay = page.getByRole('button').element() as HTMLElement;
  stay.focus();
  // The button is still there and enabled after this click, so the focus was given up, not lost,
  // and must not be brought back.
  await userEvent.click(document.documentElement, { position: { x: 300, y: 300 } });
  draw(<p>New</p>);
  // Twice the grace of 100 ms: a focus moved by mistake would show by now.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(document.activeElement).toBe(document.body);
});
