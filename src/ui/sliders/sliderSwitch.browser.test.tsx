/*
 * Draws `SliderSwitch` in a real browser with the example stores and follows a tap from the check
 * box to the reported change. The cases cover how a property's value is read as on or off, what is
 * shown while a device has yet to answer, and when an error locks the switch. Stores are
 * registered anew before each test and the drawing is cleared after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ErrorStore } from '../../data/homeStores/errorStore.ts';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { brokenDevice, registerExampleStores } from '../../gallery/exampleStores.ts';
import { SliderSwitch } from './sliderSwitch.tsx';

let errors: ErrorStore;
beforeEach(() => {
  errors = registerExampleStores();
});
afterEach(clearDrawing);

const control = (id: string) => document.getElementById(id) as HTMLInputElement;
const text = (content: string) => page.getByText(content, { exact: true }).element();

// Columns: the kind of values, the present value, the switch's two values, whether it starts lit,
// and what a tap must report. In "turned round" the stored false means on, so a tap turns it off
// by sending true. The last row names no values: 1 counts as on because it is truthy, and the tap
// sends a plain false.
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
  // The switch writes into the very record it was given, so the new value is found here without a
  // redraw.
  expect(dataObject[0]!.value).toBe(next);
  expect(control('position_switch').checked).toBe(!isOn);
});

test('a switch shows what was ordered while the device has not answered, and may be tapped again', async () => {
  const onChange = vi.fn();
  // Builds a fresh entry at each call, so what a tap wrote into an earlier one is not carried
  // over.
  const boiler = (entry: object) => {
    const state = [{ stateEntity: { hotWater: { value: 'On' } }, ...entry }];
    const values = { true: 'On', false: 'Off' };
    return <SliderSwitch propertyName="hotWater" dataObject={[{ state }]} {...{ onChange, ...values }} />;
  };
  const isOn = () => control('hotWater_switch').checked;
  const redraw = draw(boiler({ pending: true, targetValue: 'Off' }));
  expect(isOn()).toBe(false);
  await tap(control('hotWater_switch'));
  await expect.poll(isOn).toBe(true);
  expect(onChange.mock.calls).toEqual([[{ name: 'hotWater', value: 'On' }]]);
  redraw(boiler({ pending: true, targetValue: 'Off' }));
  // No longer pending: the reported "On" counts again, although the target still says "Off".
  redraw(boiler({ pending: false, targetValue: 'Off' }));
  expect(isOn()).toBe(true);
});

test('only a device in real error disables its switch, and only while it lasts', async () => {
  const bound = { propertyName: 'on', dataObject: [{ name: 'on', value: true }] };
  const redraw = draw(<SliderSwitch {...bound} deviceId="healthy-device" />);
  expect(control('on_switch').disabled).toBe(false);
  redraw(<SliderSwitch {...bound} deviceId={brokenDevice} />);
  expect(control('on_switch').disabled).toBe(true);
  // Nothing is redrawn from outside here: the switch must hear of the emptied errors from the
  // store itself.
  errors.setState({ data: {} });
  await expect.poll(() => control('on_switch').disabled).toBe(false);
});
