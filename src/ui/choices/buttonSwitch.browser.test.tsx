/*
 * Draws the switch in a real browser and checks two things apart: what it reports to its owner as
 * buttons are pressed, and how it marks and lays out its buttons.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { ButtonSwitch } from './buttonSwitch.tsx';

afterEach(clearDrawing);

const text = (content: string) => page.getByText(content, { exact: true }).element();

test('day buttons report each press and whether any day is left', async () => {
  const [onChange, onValidation] = [vi.fn(), vi.fn()];
  const days = ['Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa', 'Su'].map((value, index) => ({ index, value }));
  draw(<ButtonSwitch showCircleButtons items={days} deviceId="d1" {...{ onChange, onValidation }} />);
  // Validity is reported on mounting, before any tap, and false since no day is pressed.
  expect(onValidation.mock.calls).toEqual([[false, 'd1']]);
  await tap(text('We'));
  // The reported name is the item's index, counted from 0 here, so the third day gives 2.
  await expect.poll(() => onChange.mock.calls).toEqual([[{ name: 2, value: 1, type: 'button' }]]);
  await tap(text('We'));
  await expect.poll(() => onChange.mock.lastCall).toEqual([{ name: 2, value: 0, type: 'button' }]);
  expect(onValidation.mock.calls.map(([isValid]) => isValid)).toEqual([false, true, false]);
});

test('buttons stand two by two, or one below the other when there are two', () => {
  const buttons = (count: number) => {
    // Without this the query below would also find the buttons of the former call.
    clearDrawing();
    const list = Array.from({ length: count }, (_, index) => ({ index, value: `Button ${index}` }));
    draw(<ButtonSwitch items={list} changedValues={{ 1: true }} />);
    return [...document.querySelectorAll('button')];
  };
  const rows = (list: Element[]) => new Set(list.map((one) => one.getBoundingClientRect().top)).size;
  expect(buttons(3).map((one) => `${one.className} ${one.dataset.pressed}`)).toEqual([
    'state_off 0',
    'state_on 1',
    'state_off 0',
  ]);
  // Three buttons stand as 2 + 1, two as 1 + 1.
  expect([rows(buttons(3)), rows(buttons(2))]).toEqual([2, 2]);
});
