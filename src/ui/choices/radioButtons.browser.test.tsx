/*
 * Checks RadioButtons in a real browser: what it reports on taps and arrow keys, which row it
 * shows as checked or pending, and what disables it. Example stores are registered before each
 * test, because the component takes device errors from a store, and the drawing is cleared
 * afterwards. The tests draw through one helper, whose redraw stands for an owner passing new
 * props. A tap alone changes no prop, so between redraws the component depends on its own memory
 * of the last report.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { listenTo } from '../../data/stores/actionSet.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { brokenDevice, registerExampleStores } from '../../gallery/exampleStores.ts';
import { RadioButtons, type RadioButtonsProps } from './radioButtons.tsx';

beforeEach(registerExampleStores);
afterEach(clearDrawing);

const text = (content: string) => page.getByText(content, { exact: true }).element();

/**
 * Values are text although the property holds a boolean: 'true' and 'false' are reported as
 * booleans, and 'seven' as the 7 of its selectableValue.
 */
const items = [
  { label: 'Yes', value: 'true' },
  { label: 'No', value: 'false' },
  { label: 'Never', value: 'never', disabled: true },
  { label: 'Seven', value: 'seven', selectableValue: 7 },
];

/**
 * Each redraw starts from the first props, not from those of the redraw before, so a prop passed
 * to one redraw is gone at the next unless it is given again.
 */
const drawRadios = (props: Partial<RadioButtonsProps> = {}) => {
  const onChange = vi.fn();
  const all = { propertyName: 'auto', capabilityId: 'c1', items, title: 'Automatic', onChange, ...props };
  const redraw = draw(<RadioButtons {...all} />);
  return {
    onChange,
    redraw: (next: Partial<RadioButtonsProps>) => redraw(<RadioButtons {...all} {...next} />),
  };
};
const radio = (name: string) => page.getByRole('radio', { name, exact: true }).element() as HTMLInputElement;
/**
 * A record in its nested form: auto is true, and the entry adds pending and targetValue beside it.
 */
const state = (entry: object) => [
  { capabilityId: 'c1', state: [{ stateEntity: { auto: { value: true } }, ...entry }] },
];

test('radio buttons report each new choice once, as the property’s own kind of value', async () => {
  const bound = { dataObject: state({ pending: false }), capabilityType: 'Auto' };
  const { onChange, redraw } = drawRadios(bound);
  const reported = () => onChange.mock.calls.map(([change]) => change.value);
  await tap(text('No'));
  // Dropped: nothing was drawn in between, so No is still the last choice reported.
  await tap(text('No'));
  await tap(text('Seven'));
  await tap(radio('No'));
  await expect.poll(reported).toEqual([false, 7, false]);
  expect(onChange.mock.calls[0]).toEqual([
    { name: 'auto', value: false, capabilityId: 'c1', capabilityType: 'Auto' },
  ]);
  // An item that cannot be had is no choice, and can be chosen once it may be had.
  await tap(text('Never'));
  // The tap on Never cleared the remembered choice without a report, so No counts as new again.
  await tap(text('No'));
  await tap(text('Never'));
  await expect.poll(reported).toEqual([false, 7, false, false]);
  redraw({ ...bound, items: items.map((item) => ({ ...item, disabled: false })) });
  await tap(text('Never'));
  await expect.poll(reported).toEqual([false, 7, false, false, 'never']);
});

test('a choice can be made again once the home shows another value', async () => {
  const { onChange, redraw } = drawRadios({ dataObject: state({ pending: false }) });
  const reported = () => onChange.mock.calls.map(([change]) => change.value);
  await tap(text('No'));
  await expect.poll(reported).toEqual([false]);
  // The pending target false agrees with the choice, so the next tap on No is dropped. The redraw
  // after it shows true again, which clears the choice and lets the last tap report.
  redraw({ dataObject: state({ pending: true, targetValue: false }) });
  await tap(text('No'));
  redraw({ dataObject: state({ pending: false }) });
  await tap(text('No'));
  await expect.poll(reported).toEqual([false, false]);
});

test('a choice can be made again once its owner has not taken it, or changed the record back in place', async () => {
  const record = { name: 'auto', value: 'seven', capabilityId: 'c1' };
  const { onChange, redraw } = drawRadios({ dataObject: [record] });
  // Old and new props hold the same record object, so comparing them would show no change. What is
  // drawn has to be compared with the last report.
  const set = (value: string) => {
    record.value = value;
    redraw({ dataObject: [record] });
  };
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(1);
  // Asked whether they are sure, the user was not.
  set('seven');
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(2);
  // Drawing 'false' agrees with the last report and keeps it; drawing 'seven' differs and clears
  // it, so the third tap gets through.
  set('false');
  set('seven');
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(3);
});

test('radio buttons show the value, and while it is pending the one asked for', () => {
  const { redraw } = drawRadios({ dataObject: state({ pending: false }) });
  expect(radio('Yes').checked).toBe(true);
  expect(document.getElementById('rb_c1_auto_true_0')!.contains(radio('Yes'))).toBe(true);
  redraw({ dataObject: state({ pending: true, targetValue: false }) });
  // The row asked for is only marked by a class; its input stays unchecked until the value has
  // arrived.
  expect(document.querySelector('input:checked')).toBeNull();
  expect(document.querySelector('.state_pending')!.textContent).toBe('No');
  // With no record the shown value becomes the text 'undefined', which matches none of the items.
  redraw({ dataObject: [], tooltip: false });
  expect(document.querySelector('input:checked, .state_pending, button')).toBeNull();
});

test('radio buttons are disabled by their device’s error or their owner, as long as it lasts', async () => {
  const { redraw } = drawRadios({ deviceId: brokenDevice });
  expect(document.querySelector('.radio_buttons.disabled')).not.toBeNull();
  redraw({ deviceId: 'healthy-device', disabled: true });
  expect(radio('Yes').disabled).toBe(true);
  redraw({ deviceId: 'healthy-device', disabled: false });
  expect(radio('Yes').disabled).toBe(false);
});

test('radio buttons are moved through by arrow keys, and their tooltip opens', async () => {
  const onShowDeviceTooltip = vi.fn();
  listenTo({ onShowDeviceTooltip }, pluginActions);
  const { onChange } = drawRadios({ dataObject: [{ name: 'auto', value: true }], tooltip: { title: 'Why' } });
  radio('Yes').focus();
  // The browser turns an arrow key within a radio group into a click on the next input, so the
  // click handler sees this as well.
  await userEvent.keyboard('{ArrowDown}');
  expect(onChange.mock.calls).toEqual([[expect.objectContaining({ name: 'auto', value: false })]]);
  await tap(document.querySelector('.radio_header button')!);
  await expect.poll(() => onShowDeviceTooltip.mock.calls).toEqual([[{ title: 'Why' }]]);
});
