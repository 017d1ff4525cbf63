import { round } from 'es-toolkit';
import { numberSeparator } from './localisationHelpers.ts';

/** With `toLocal` for showing, without it for reading what the user typed. */
export function getLocalizedValue(value: unknown, toLocal = false): string {
  const text = String(value);
  return toLocal ? text.replace('.', () => numberSeparator()) : text.replace(numberSeparator(), '.');
}

/** A reading with two decimals at most, also where it comes as text: a lamp of 255 steps tells 37.254901960784316 %. */
export function readingText(value: unknown): string {
  const isLong = typeof value === 'number' || /^-?\d+\.\d{3,}$/.test(String(value));
  return getLocalizedValue(isLong ? round(Number(value), 2) : value, true);
}

/** 7 → "07", as clocks and dates show it. */
export const twoDigits = (number: number): string => String(Math.trunc(number)).padStart(2, '0');
