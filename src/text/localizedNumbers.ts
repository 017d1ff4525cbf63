import { numberSeparator } from './localisationHelpers.ts';

/** With `toLocal` for showing, without it for reading what the user typed. */
export function getLocalizedValue(value: unknown, toLocal = false): string {
  const text = String(value);
  return toLocal ? text.replace('.', () => numberSeparator()) : text.replace(numberSeparator(), '.');
}

/** 7 → "07", as clocks and dates show it. */
export const twoDigits = (number: number): string => String(Math.trunc(number)).padStart(2, '0');
