import type { Texts } from './texts.ts';

/** Times, durations and names that the data helpers give. */
export const domainTexts = {
  second: ['second', 'Sekunde'],
  seconds: ['seconds', 'Sekunden'],
  minute: ['minute', 'Minute'],
  minutes: ['minutes', 'Minuten'],
  hour: ['hour', 'Stunde'],
  hours: ['hours', 'Stunden'],
  day: ['day', 'Tag'],
  days: ['days', 'Tage'],
  /** Behind "after". */
  daysAfter: ['days', 'Tagen'],
  TodayText: ['Today', 'Heute'],
  YesterdayText: ['Yesterday', 'Gestern'],
  DayBeforeYesterdayText: ['The day before yesterday', 'Vorgestern'],
  NoLocationSet: ['No room', 'Kein Raum'],
  Off: ['Off', 'Aus'],
  HiTag: ['High', 'Max'],
} satisfies Texts;
