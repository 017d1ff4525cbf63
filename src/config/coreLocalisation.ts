import { type LanguageCode, languages } from './languages.ts';
import { addCountryNames } from './wording/countries.ts';
import { domainTexts } from './wording/domain.ts';
import { generalTexts } from './wording/general.ts';
import { inputTexts } from './wording/inputs.ts';
import { reportTexts } from './wording/reports.ts';
import { roomTexts } from './wording/rooms.ts';
import { ruleTexts } from './wording/rules.ts';
import { settingsTexts } from './wording/settings.ts';
import { setupTexts } from './wording/setup.ts';
import { storeTexts } from './wording/stores.ts';
import { shellTexts } from './wording/shell.ts';
import { termsTexts } from './wording/terms.ts';
import { timeZoneTexts } from './wording/timeZones.ts';
import { uiTexts } from './wording/ui.ts';
import type { Texts } from './wording/texts.ts';

const tables: Texts[] = [
  shellTexts,
  termsTexts,
  domainTexts,
  generalTexts,
  roomTexts,
  storeTexts,
  uiTexts,
  inputTexts,
  ruleTexts,
  reportTexts,
  settingsTexts,
  setupTexts,
  timeZoneTexts,
];

function wordingOf(language: LanguageCode, position: 0 | 1): Record<string, string> {
  const wording: Record<string, string> = { ...languages[language].entries };
  for (const table of tables) {
    for (const [tag, texts] of Object.entries(table)) wording[tag] = texts[position];
  }
  addCountryNames(wording, language);
  return wording;
}

export const coreLocalisation: Record<string, Record<string, string>> = {
  en: wordingOf('en', 0),
  de: wordingOf('de', 1),
};
