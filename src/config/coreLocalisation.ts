import { mapValues } from 'es-toolkit';
import { type LanguageCode, languages } from './languages.ts';
import { addCountryNames } from './wording/countries.ts';
import { domainTexts } from './wording/domain.ts';
import { generalTexts } from './wording/general.ts';
import { shellTexts } from './wording/shell.ts';
import { storeTexts } from './wording/stores.ts';
import { termsTexts } from './wording/terms.ts';
import type { TagOf, Texts } from './wording/texts.ts';
import { uiTexts } from './wording/ui.ts';

/** Language code → tag → text. The subsystems' texts join it later: see `laterTexts.ts`. */
export const coreLocalisation: Record<string, Record<string, string>> = mapValues(
  languages,
  ({ entries }, language) => {
    const wording = { ...entries };
    addCountryNames(wording, language);
    return wording;
  },
);

export function addTexts(tables: readonly Texts[]): void {
  const { en, de } = coreLocalisation;
  // Thousands, at every start.
  for (const table of tables) for (const tag in table) [en![tag], de![tag]] = table[tag]!;
}

// What the modules of the first screen show, at whatever time.
const firstTexts = [shellTexts, termsTexts, domainTexts, generalTexts, storeTexts, uiTexts] as const;
addTexts(firstTexts);

export type FirstTag = TagOf<typeof firstTexts> | keyof (typeof languages)[LanguageCode]['entries'];
