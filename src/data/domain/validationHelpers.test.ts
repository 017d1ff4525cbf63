/*
 * Checks the patterns and small text helpers for input: numbers, ranges, templates, e-mail
 * addresses, serial numbers and device types. The cases sit mostly at the borders, where a small
 * change of a pattern would show.
 */
import { expect, test } from 'vitest';
import {
  format,
  getDeviceTypeFromDeviceUid,
  getRegexPatternForNumber,
  inRange,
  isNumber,
  isSerialNumber,
  validateEmail,
} from './validationHelpers.ts';

test('number patterns', () => {
  expect(getRegexPatternForNumber()).toBe('^\\d+$');
  expect(getRegexPatternForNumber({ digits: { upper: 4 } })).toBe('^\\d{0,4}$');
  expect(getRegexPatternForNumber({ digits: { lower: 1, upper: 4 }, decimals: 2, allowNegative: true })).toBe(
    '^[-+]?\\d{1,4}(\\.\\d{0,2})?$',
  );
});

// A decimal point may end the text, as it does while somebody is still typing. The empty text
// fails although the digits have no lower bound, because isNumber raises that to 1.
test.each([
  ['12', {}, true],
  ['-12', {}, false],
  ['12.5', {}, false],
  ['+5', { allowNegative: true }, true],
  ['12.', { decimals: 2 }, true],
  ['1.234', { decimals: 2 }, false],
  ['', { digits: { upper: 4 } }, false],
  ['12345', { digits: { upper: 4 } }, false],
])('"%s" with %o is a number: %s', (text, options, expected) => {
  expect(isNumber(text, options)).toBe(expected);
});

test('the inclusive range forgives rounding at its upper end', () => {
  // The upper bound becomes 10.1 and is itself excluded, so 10.05 passes and 10.1 doesn't. The
  // lower end forgives nothing.
  const inside = [0, 10, 10.05, 10.1, -0.1].filter((value) => inRange(value, 0, 10));
  expect(inside).toEqual([0, 10, 10.05]);
  expect(inRange(10, 0, 10, false)).toBe(false);
});

test('only placeholders of letters that the map holds are filled', () => {
  // `b` is missing from the map and stays, while `c` is there with null and becomes empty. The
  // underscore keeps `device_name` from being filled, although the map holds it.
  expect(format('{a} {0} {b} {c} {device_name}', { a: 1, c: null, device_name: 'x' })).toBe(
    '1 {0} {b}  {device_name}',
  );
});

test.each([
  ['anna.berg@example.org', true],
  ['"anna berg"@example.org', true],
  ['anna@[10.0.0.1]', true],
  ['anna..berg@example.org', false],
  ['anna@example', false],
  ['anna@example.o1', false],
  ['anna berg@example.org', false],
  ['anna@example.org ', false],
])('"%s" is an e-mail address: %s', (text, expected) => {
  expect(validateEmail(text)).toBe(expected);
});

test('serial numbers and device types', () => {
  // Separators and upper or lower case may be mixed, but there must be six pairs of hexadecimal
  // digits with a separator between them.
  expect(
    ['00:1A-2b:3C:4d:5E', '001A2B3C4D5E', '00:1A:2b:3C:4d', '00:1A:2b:3C:4d:5G'].map(isSerialNumber),
  ).toEqual([true, false, false, false]);
  // The type is the part before the two closing numbers, so an id without them has none.
  expect(
    ['WenraDevices.ORX.KLN.1.0', 'BLEDevices.Halvex.BT-HLL.1.0', 'WenraDevices.ORX.KLN'].map(
      getDeviceTypeFromDeviceUid,
    ),
  ).toEqual(['KLN', 'BT-HLL', undefined]);
});
