/*
 * Checks the switch, radio and button controls together in a real browser, from the tap or key
 * press to the report the owner gets. Some of them leave their state to the owner, some keep it
 * themselves, and SliderSwitch writes it into the record it was given; the tests tell these apart
 * by looking at the control again after a tap, before or without a redraw. Example stores are
 * registered before each test, since some controls take device errors from them, and the drawing
 * is cleared after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { listenTo } from '../../data/stores/actionSet.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import type { ErrorStore } from '../../data/stores/errorStore.ts';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { brokenDevice, registerExampleStores } from '../../gallery/exampleStores.ts';
import { SliderSwitch } from '../sliders/sliderSwitch.tsx';
import { ButtonSwitch } from './buttonSwitch.tsx';
import { RadioButtons, type RadioButtonsProps } from './radioButtons.tsx';
import { SimpleSwitch } from './simpleSwitch.tsx';
import { SwitchSelectBox } from './switchSelectBox.tsx';

/**
 * Kept so that a test can end a device error while its switch is drawn; assigned anew before each
 * test.
 */
let errors: ErrorStore;
beforeEach(() => {
  errors = registerExampleStores();
});
afterEach(clearDrawing);

const control = (id: string) => document.getElementById(id) as HTMLInputElement;
/**
 * The match is exact and the element is looked up at the call, so call it again after a redraw
 * instead of keeping the element.
 */
const text = (content: string) => page.getByText(content, { exact: true }).element();

test('a tap anywhere on the row reports the opposite of what the owner shows, once', async () => {
  const onChange = vi.fn();
  const redraw = draw(<SwitchSelectBox value="lamp" label="Floor lamp" checked onChange={onChange} />);
  await tap(text('Floor lamp'));
  await expect.poll(() => onChange.mock.calls).toEqual([[{ value: 'lamp', status: false }]]);
  // The report alone changes nothing on screen: checked is still the owner's true.
  expect(control('Id_lamp').checked).toBe(true);
  redraw(<SwitchSelectBox value="lamp" label="Floor lamp" showOnlySelectBox onChange={onChange} />);
  expect(document.body.textContent).not.toContain('Floor lamp');
  // With no label text left to tap, the switch is found by its accessible name and worked with the
  // space key. The checked prop is absent now and counts as off, so the report says true.
  (page.getByRole('switch', { name: 'Floor lamp' }).element() as HTMLElement).focus();
  await userEvent.keyboard(' ');
  expect(onChange.mock.lastCall).toEqual([{ value: 'lamp', status: true }]);
});

test('a disabled switch shows off, a pending one no switch at all', () => {
  const redraw = draw(<SwitchSelectBox value="a" checked disabled />);
  // Disabled wins over checked: the prop is true, yet the input is drawn unchecked.
  expect([control('Id_a').checked, control('Id_a').disabled]).toEqual([false, true]);
  redraw(<SwitchSelectBox value="a" checked pending />);
  expect(document.querySelector('input')).toBeNull();
  // The id now belongs to the element around the animation, not to an input.
  expect(control('Id_a').querySelector('[role=progressbar]')).not.toBeNull();
});

test('the simple switch keeps its own state and reports its start only when asked', async () => {
  const onChange = vi.fn();
  const redraw = draw(<SimpleSwitch id="a" label="Quiet" checked onChange={onChange} />);
  expect(onChange).not.toHaveBeenCalled();
  redraw(<SimpleSwitch id="a" label="Quiet" checked={false} onChange={onChange} />);
  // A later checked prop does not reach the state, so the switch is still on and the next tap
  // reports false.
  expect(control('id_a').checked).toBe(true);
  await tap(text('Quiet'));
  await expect.poll(() => onChange.mock.calls).toEqual([[{ id: 'a', checked: false }]]);
  draw(<SimpleSwitch id="b" checked propagateDefaultEvent onChange={onChange} />);
  // Read without polling, as the report is made while the switch mounts.
  expect(onChange.mock.lastCall).toEqual([{ id: 'b', checked: true }]);
});

// Each row gives the stored value, the props named true and false that say what on and off are
// stored as, whether the switch starts on, and the value after one tap. In the third row false is
// stored for on, so a stored false shows on and the tap writes true. The last row passes neither
// prop: 1 counts as on, and the tap writes a plain false.
test.each([
  ['own words', 'Open', { true: 'Open', false: 'Closed' }, true, 'Closed'],
  ['numbers', 0, { true: 1, false: 0 }, false, 1],
  ['turned round', false, { true: false, false: true }, true, true],
  ['truth values', 1, {}, true, false],
])('a switch bound to a property of %s', async (_, value, values, isOn, next) => {
  const onChange = vi.fn();
  const dataObject = [{ name: 'position', value }];
  draw(<SliderSwitch label="Window" propertyName="position" {...{ dataObject, onChange, ...values }} />);
  expect(control('position_switch').checked).toBe(isOn);
  await tap(text('Window'));
  await expect.poll(() => onChange.mock.calls).toEqual([[{ name: 'position', value: next }]]);
  // The new value is written into the owner's own record, and the switch follows without a redraw.
  expect(dataObject[0]!.value).toBe(next);
  expect(control('position_switch').checked).toBe(!isOn);
});

test('only a device in real error disables its switch, and only while it lasts', async () => {
  const bound = { propertyName: 'on', dataObject: [{ name: 'on', value: true }] };
  const redraw = draw(<SliderSwitch {...bound} deviceId="healthy-device" />);
  expect(control('on_switch').disabled).toBe(false);
  redraw(<SliderSwitch {...bound} deviceId={brokenDevice} />);
  expect(control('on_switch').disabled).toBe(true);
  // Emptying the error map has to enable the switch through the store alone; no new props are
  // passed, hence the polling.
  errors.setState({ data: {} });
  await expect.poll(() => control('on_switch').disabled).toBe(false);
});

const items = [
  { label: 'Yes', value: 'true' },
  { label: 'No', value: 'false' },
  { label: 'Never', value: 'never', disabled: true },
  { label: 'Seven', value: 'seven', selectableValue: 7 },
];

/**
 * The props of the first drawing are the base for each redraw, which overrides only what it names.
 * Leaving out dataObject, for example, brings back the first one.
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
 * Builds a record whose auto is true. With pending true and targetValue false added, the group
 * shows false as asked for, though the value is still true.
 */
const state = (entry: object) => [
  { capabilityId: 'c1', state: [{ stateEntity: { auto: { value: true } }, ...entry }] },
];

test('radio buttons report each new choice once, as the property’s own kind of value', async () => {
  const bound = { dataObject: state({ pending: false }), capabilityType: 'Auto' };
  const { onChange, redraw } = drawRadios(bound);
  // Maps the calls afresh each time, so polling sees reports that arrive late.
  const reported = () => onChange.mock.calls.map(([change]) => change.value);
  await tap(text('No'));
  await tap(text('No'));
  await tap(text('Seven'));
  // A tap on the input itself counts like one on its text, and No is new again because Seven was
  // reported in between.
  await tap(radio('No'));
  await expect.poll(reported).toEqual([false, 7, false]);
  expect(onChange.mock.calls[0]).toEqual([
    { name: 'auto', value: false, capabilityId: 'c1', capabilityType: 'Auto' },
  ]);
  // An item that cannot be had is no choice, and can be chosen once it may be had.
  await tap(text('Never'));
  await tap(text('No'));
  // Never is tapped a second time while disabled, which clears the remembered No. After the redraw
  // enables it, the same item reports its text 'never', as it has no selectableValue.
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
  redraw({ dataObject: state({ pending: true, targetValue: false }) });
  // Dropped, since the pending target is the very choice that was reported; two reports in all are
  // expected, not three.
  await tap(text('No'));
  redraw({ dataObject: state({ pending: false }) });
  await tap(text('No'));
  await expect.poll(reported).toEqual([false, false]);
});

test('a choice can be made again once its owner has not taken it, or changed the record back in place', async () => {
  const record = { name: 'auto', value: 'seven', capabilityId: 'c1' };
  const { onChange, redraw } = drawRadios({ dataObject: [record] });
  // Changes the one record in place and draws again, as an owner does that keeps its data in a
  // mutable object.
  const set = (value: string) => {
    record.value = value;
    redraw({ dataObject: [record] });
  };
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(1);
  // He was asked whether he is sure, and was not.
  set('seven');
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(2);
  // Two redraws without a tap between them: the first confirms the choice, the second takes it
  // back, and only the second makes No reportable again.
  set('false');
  set('seven');
  await tap(text('No'));
  await expect.poll(() => onChange.mock.calls.length).toBe(3);
});

test('radio buttons show the value, and while it is pending the one asked for', () => {
  const { redraw } = drawRadios({ dataObject: state({ pending: false }) });
  expect(radio('Yes').checked).toBe(true);
  // The id is made of the capability, the property, the item's value and its position, here c1,
  // auto, true and 0. It stands on the row, so the input is inside it.
  expect(document.getElementById('rb_c1_auto_true_0')!.contains(radio('Yes'))).toBe(true);
  redraw({ dataObject: state({ pending: true, targetValue: false }) });
  expect(document.querySelector('input:checked')).toBeNull();
  // The marked row contains just its label, so its text names the value asked for.
  expect(document.querySelector('.state_pending')!.textContent).toBe('No');
  redraw({ dataObject: [], tooltip: false });
  expect(document.querySelector('input:checked, .state_pending, button')).toBeNull();
});

test('radio buttons are disabled by their device’s error or their owner, as long as it lasts', async () => {
  const { redraw } = drawRadios({ deviceId: brokenDevice });
  expect(document.querySelector('.radio_buttons.disabled')).not.toBeNull();
  // A healthy device with disabled set shows that the owner's flag is enough without an error; the
  // next redraw lifts it.
  redraw({ deviceId: 'healthy-device', disabled: true });
  expect(radio('Yes').disabled).toBe(true);
  redraw({ deviceId: 'healthy-device', disabled: false });
  expect(radio('Yes').disabled).toBe(false);
});

test('radio buttons are moved through by arrow keys, and their tooltip opens', async () => {
  const onShowDeviceTooltip = vi.fn();
  listenTo({ onShowDeviceTooltip }, pluginActions);
  // Here the record has the flat form, with name and value side by side, in place of the nested
  // one from state().
  const { onChange } = drawRadios({ dataObject: [{ name: 'auto', value: true }], tooltip: { title: 'Why' } });
  radio('Yes').focus();
  await userEvent.keyboard('{ArrowDown}');
  expect(onChange.mock.calls).toEqual([[expect.objectContaining({ name: 'auto', value: false })]]);
  await tap(document.querySelector('.radio_header button')!);
  // The tooltip content goes through the plug-in actions to the listener unchanged.
  await expect.poll(() => onShowDeviceTooltip.mock.calls).toEqual([[{ title: 'Why' }]]);
});

test('day buttons report each press and whether any day is left', async () => {
  const [onChange, onValidation] = [vi.fn(), vi.fn()];
  const days = ['Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa', 'Su'].map((value, index) => ({ index, value }));
  draw(<ButtonSwitch showCircleButtons items={days} deviceId="d1" {...{ onChange, onValidation }} />);
  // Validation is reported on drawing, before any tap: no day is pressed, so it is false, along
  // with the device id.
  expect(onValidation.mock.calls).toEqual([[false, 'd1']]);
  await tap(text('We'));
  // The name is the index of the item, 2 for We, and the value is 1 for pressed and 0 for
  // released.
  await expect.poll(() => onChange.mock.calls).toEqual([[{ name: 2, value: 1, type: 'button' }]]);
  await tap(text('We'));
  await expect.poll(() => onChange.mock.lastCall).toEqual([{ name: 2, value: 0, type: 'button' }]);
  // One pressed day makes the choice valid, and releasing that day makes it invalid again.
  expect(onValidation.mock.calls.map(([isValid]) => isValid)).toEqual([false, true, false]);
});

test('buttons stand two by two, or one below the other when there are two', () => {
  // Clears the former drawing first, because the query covers the whole document and would count
  // old buttons too. Button 1 starts pressed through changedValues.
  const buttons = (count: number) => {
    clearDrawing();
    const list = Array.from({ length: count }, (_, index) => ({ index, value: `Button ${index}` }));
    draw(<ButtonSwitch items={list} changedValues={{ 1: true }} />);
    return [...document.querySelectorAll('button')];
  };
  // Counts rows as the number of different top edges. The buttons must still be in the document,
  // since removed elements measure as zero; so each set is measured before the next one is drawn.
  const rows = (list: Element[]) => new Set(list.map((one) => one.getBoundingClientRect().top)).size;
  expect(buttons(3).map((one) => `${one.className} ${one.dataset.pressed}`)).toEqual([
    'state_off 0',
    'state_on 1',
    'state_off 0',
  ]);
  // Three buttons fill one row of two and start a second; two buttons stand below each other,
  // which also makes two rows.
  expect([rows(buttons(3)), rows(buttons(2))]).toEqual([2, 2]);
});
