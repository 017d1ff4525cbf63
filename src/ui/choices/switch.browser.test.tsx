/*
 * Checks two switches that differ in who holds the state. SwitchSelectBox shows what its owner
 * passes and reports the opposite, while SimpleSwitch flips by itself and then reports. Taps go to
 * the label text, since the whole row is a label around its input.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { SimpleSwitch } from './simpleSwitch.tsx';
import { SwitchSelectBox } from './switchSelectBox.tsx';

afterEach(clearDrawing);

const control = (id: string) => document.getElementById(id) as HTMLInputElement;
const text = (content: string) => page.getByText(content, { exact: true }).element();

test('a tap anywhere on the row reports the opposite of what the owner shows, once', async () => {
  const onChange = vi.fn();
  const redraw = draw(<SwitchSelectBox value="lamp" label="Floor lamp" checked onChange={onChange} />);
  await tap(text('Floor lamp'));
  await expect.poll(() => onChange.mock.calls).toEqual([[{ value: 'lamp', status: false }]]);
  // Still on, because the owner has not passed a new value.
  expect(control('Id_lamp').checked).toBe(true);
  // Without the row the label is not drawn, but it still names the input for assistive technology,
  // and that is how the switch is found below.
  redraw(<SwitchSelectBox value="lamp" label="Floor lamp" showOnlySelectBox onChange={onChange} />);
  expect(document.body.textContent).not.toContain('Floor lamp');
  (page.getByRole('switch', { name: 'Floor lamp' }).element() as HTMLElement).focus();
  await userEvent.keyboard(' ');
  expect(onChange.mock.lastCall).toEqual([{ value: 'lamp', status: true }]);
});

test('a disabled switch shows off, a pending one no switch at all', () => {
  const redraw = draw(<SwitchSelectBox value="a" checked disabled />);
  expect([control('Id_a').checked, control('Id_a').disabled]).toEqual([false, true]);
  redraw(<SwitchSelectBox value="a" checked pending />);
  expect(document.querySelector('input')).toBeNull();
  // The placeholder takes over the id of the switch, so the same lookup finds it.
  expect(control('Id_a').querySelector('[role=progressbar]')).not.toBeNull();
});

test('the simple switch keeps its own state and reports its start only when asked', async () => {
  const onChange = vi.fn();
  const redraw = draw(<SimpleSwitch id="a" label="Quiet" checked onChange={onChange} />);
  expect(onChange).not.toHaveBeenCalled();
  // The new start value is ignored: the switch stays on, and the tap below turns it off.
  redraw(<SimpleSwitch id="a" label="Quiet" checked={false} onChange={onChange} />);
  expect(control('id_a').checked).toBe(true);
  await tap(text('Quiet'));
  await expect.poll(() => onChange.mock.calls).toEqual([[{ id: 'a', checked: false }]]);
  // Reported on mounting, without any tap.
  draw(<SimpleSwitch id="b" checked propagateDefaultEvent onChange={onChange} />);
  expect(onChange.mock.lastCall).toEqual([{ id: 'b', checked: true }]);
});
