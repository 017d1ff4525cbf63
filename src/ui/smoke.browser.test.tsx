/*
 * Checks that the test browser's window is narrower than 400 pixels.
 */
import { test, expect } from 'vitest';
test('x', () => {
  expect(window.innerWidth).toBeLessThan(400);
});
