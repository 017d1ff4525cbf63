/*
 * Pins down which typed addresses pass as IP or MAC, and how single parts are tidied.
 */
import { expect, test } from 'vitest';
import { isMacComplete, isValidIp, isValidMac, normalizeIp, normalizeMac } from './addressFieldHelpers.ts';

test.each([
  ['10.0.0.1', true],
  ['255.255.255.255', true],
  ['0.1.2.3', false],
  ['1..2.3', false],
  ['1.2.3.256', false],
  ['1.2.3', false],
  ['1.2.3.4.5', false],
  ['1.2.3.4e1', false],
  ['1.2.3.-4', false],
  ['1.2.3. 4', false],
])('"%s" as IP address: %s', (address, isValid) => {
  expect(isValidIp(address)).toBe(isValid);
});

test.each([
  ['64:DA:a0:0:1f:2b', true],
  ['64:DA:A0:00:1f', false],
  ['64:DA:A0:00:1f:2g', false],
  ['64:DA:A0:00:1f:2b:', false],
  ['64:DA:A0:00::2b', false],
])('"%s" as MAC address: %s', (address, isValid) => {
  expect(isValidMac(address)).toBe(isValid);
});

test('typed parts are brought into form', () => {
  expect(['', 'f', 'Ab', 'g', '1g', '123'].map(normalizeMac)).toEqual(['', 'f', 'Ab', '0', '0', '0']);
  expect(normalizeIp('1234')).toBe('123');
  expect(isMacComplete(['1', '2', '3', '4', '5', ''])).toBe(false);
});
