import { twoDigits } from '../../text/localizedNumbers.ts';
import type { DayOfYear } from './dateSpinnerMath.ts';

interface DateFormat {
  /** Of the field's text and of the spinners. */
  order: (keyof DayOfYear)[];
  separator: string;
  /** The day is followed by "ST" or "ND". */
  hasSuffix?: boolean;
}

const english: DateFormat = { order: ['month', 'day', 'year'], separator: '-', hasSuffix: true };
const german: DateFormat = { order: ['day', 'month', 'year'], separator: '.' };

/** By the core text "DateFormat". These texts only select the kind: the French one is no pattern of any library. */
const dateFormats: Record<string, DateFormat> = {
  'MM-DD-YYYY': english,
  'DD.MM.YYYY': german,
  'DD-MM-YYYY': { ...german, separator: '-' },
  'JJ.MM.AAAA': german,
};

export const dateFormatFor = (text = ''): DateFormat => dateFormats[text] ?? english;

export const formatDay = (date: DayOfYear, { order, separator }: DateFormat): string =>
  order.map((part) => twoDigits(date[part])).join(separator);

export const daySuffix = (day: number): string =>
  ({ 1: 'ST', 21: 'ST', 31: 'ST', 2: 'ND', 22: 'ND' })[day] ?? '';

export type { DateFormat };
