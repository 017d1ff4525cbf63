/**
 * Gives for each language its name, its culture and the patterns in which dates, times and numbers
 * are written. The record over `LanguageCode` makes the compiler ask for a complete entry per
 * code, so a further language starts with its code there. Patterns are plain strings and none is
 * derived from another: whoever changes `date` must also change `time`, `timeWithoutAMPM` and the
 * two message patterns that contain it.
 */
export interface Language {
  Name: string;
  culture: string;
  /** Entries of the core wording that are read, not shown. */
  entries: { NumberSeparator: string; DateFormat: string; DisplayTimeFormat: string };
  /** Charts and sliders have a clock of 24 hours in every language, so everything has. `day_hour` is a span. */
  format: Record<
    'hour' | 'time' | 'timeWithoutAMPM' | 'date' | 'day' | 'day_hour' | 'month' | 'dateWithoutYear',
    string
  >;
  /**
   * `date` and `hour` must equal those of `format`, and `dateHour` is both joined by one blank.
   */
  formatForMessages: Record<'date' | 'hour' | 'dateHour', string>;
}

export type LanguageCode = 'en' | 'de';

export const languages: Record<LanguageCode, Language> = {
  en: {
    Name: 'English',
    culture: 'en-US',
    entries: { NumberSeparator: '.', DateFormat: 'MM-DD-YYYY', DisplayTimeFormat: 'HH:mm' },
    format: {
      hour: 'HH:mm',
      time: 'MMM D, YYYY HH:mm',
      timeWithoutAMPM: 'MMM D, YYYY HH:mm',
      date: 'MMM D, YYYY',
      day: 'dddd, MMMM D',
      day_hour: 'D [d] HH:mm:ss',
      month: 'MMMM YYYY',
      dateWithoutYear: 'MMM D',
    },
    formatForMessages: { date: 'MMM D, YYYY', hour: 'HH:mm', dateHour: 'MMM D, YYYY HH:mm' },
  },
  de: {
    Name: 'Deutsch',
    culture: 'de-DE',
    entries: { NumberSeparator: ',', DateFormat: 'DD.MM.YYYY', DisplayTimeFormat: 'HH:mm' },
    format: {
      hour: 'HH:mm',
      time: 'DD.MM.YYYY HH:mm',
      timeWithoutAMPM: 'DD.MM.YYYY HH:mm',
      date: 'DD.MM.YYYY',
      day: 'dddd, D. MMMM',
      day_hour: 'D [T] HH:mm:ss',
      month: 'MMMM YYYY',
      dateWithoutYear: 'DD.MM.',
    },
    formatForMessages: { date: 'DD.MM.YYYY', hour: 'HH:mm', dateHour: 'DD.MM.YYYY HH:mm' },
  },
};
