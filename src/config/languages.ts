interface Language {
  Name: string;
  culture: string;
  /** Entries of the core wording that are read, not shown. The clock of all formats is the same; `day_hour` is a span. */
  entries: { NumberSeparator: string; DateFormat: string; DisplayTimeFormat: string };
  format: Record<
    'hour' | 'time' | 'timeWithoutAMPM' | 'date' | 'day' | 'day_hour' | 'month' | 'dateWithoutYear',
    string
  >;
  formatForMessages: Record<'date' | 'hour' | 'dateHour', string>;
}

export type LanguageCode = 'en' | 'de';

export const languages: Record<LanguageCode, Language> = {
  en: {
    Name: 'English',
    culture: 'en-US',
    entries: { NumberSeparator: '.', DateFormat: 'MM-DD-YYYY', DisplayTimeFormat: 'h:mm A' },
    format: {
      hour: 'h:mm A',
      time: 'MM/DD/YYYY h:mm A',
      timeWithoutAMPM: 'MM/DD/YYYY HH:mm',
      date: 'MM/DD/YYYY',
      day: 'dddd, MMMM D',
      day_hour: 'D [d] HH:mm:ss',
      month: 'MMMM YYYY',
      dateWithoutYear: 'MM/DD',
    },
    formatForMessages: { date: 'MMM D, YYYY', hour: 'h:mm A', dateHour: 'MMM D, YYYY, h:mm A' },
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
    formatForMessages: { date: 'D. MMM YYYY', hour: 'HH:mm', dateHour: 'D. MMM YYYY, HH:mm' },
  },
};
