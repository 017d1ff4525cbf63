/*
 * Checks the pure helpers behind the sliders: the text of a value, the class of a handle, and how
 * two equal values are parted. Each table row gives the input and the exact result, so a changed
 * rounding or order of precedence shows up by name.
 */
import { expect, test } from 'vitest';
import { languageService } from '../../text/languageService.ts';
import { handleClass, partEqualValues, sliderValueText, type SliderTextOptions } from './sliderValues.ts';

const range = { min: [0], max: [255] } as SliderTextOptions['range'];

// The long number is 95 of 255 steps in percent, and two decimals of it remain. Saturation runs to
// 255 but is shown in percent: 128 / 255 is 50.2 %, cut to 50.
test.each<[string, number, Partial<SliderTextOptions>, string]>([
  ['a number and its unit', 45, { unit: '%' }, '45 %'],
  ['a level of a lamp with 255 steps', 37.254901960784316, { unit: '%' }, '37,25 %'],
  ['beyond the range', 300, {}, '255'],
  ['half steps in the language of the user', 21, { step: '0.5', unit: '°C' }, '21,0 °C'],
  ['a duration without unit', 60, { sliderType: 'time', unit: 's' }, '1 Minute'],
  ['a tag without unit', 0, { sliderType: 'time', valueTags: { 0: 'Aus' }, unit: 's' }, 'Aus'],
  ['saturation in full', 255, { sliderType: 'with_bg saturation' }, '100'],
  ['saturation in half', 128, { sliderType: 'with_bg saturation' }, '50'],
  ['a named value', 3, { formatValue: () => ({ name: 'Rot', code: 'ff0000' }) }, 'Rot'],
  ['a value with a unit of its own', 3, { formatValue: () => ({ value: 2700, unit: 'K' }) }, '2700 K'],
  [
    'the owner’s last word',
    5,
    { unit: 'x', valueTransform: ({ current, original }) => `${current}/${original}` },
    '5/5 x',
  ],
  ['no text', 5, { sliderType: 'general', unit: '%' }, ''],
])('%s', (_, value, options, text) => {
  // The decimal commas and "1 Minute" in the table depend on German.
  languageService.setLanguage('de');
  expect(sliderValueText(value, { range, ...options })).toBe(text);
});

// 18 lies 12 of 24 degrees above 6, hence 50. Without a colour the class falls back to
// "temperature"; otherwise the second word of the slider type serves.
test('a handle’s class tells how far along the range its value lies', () => {
  expect(handleClass(18, { min: [6], max: [30] })).toBe('temperature_step_50');
  expect(handleClass(0, range, undefined, 'with_bg brightness')).toBe('brightness_step_0');
});

// Columns: the equal values, those before the move, and the result. In the first row the low value
// is unchanged, so the high one gives way by a step of 0.5.
test.each([
  ['the high handle onto the low one', [18, 18], [18, 24], [18, 18.5]],
  ['the low handle onto the high one', [24, 24], [18, 24], [23.5, 24]],
  ['both at the lower end', [6, 6], undefined, [6, 6.5]],
  ['both at the upper end', [30, 30], [30, 30.5], [29.5, 30]],
  ['different values', [18, 20], [18, 24], [18, 20]],
  ['one value', [18], undefined, [18]],
])('two handles never report the same value: %s', (_, values, last, parted) => {
  expect(partEqualValues(values, last, 0.5, [6, 30])).toEqual(parted);
});
