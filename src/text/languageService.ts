/*
 * Decides which language the app speaks and keeps the choice in `chosenLanguage`. Only a code that
 * has a table in `coreLocalisation` counts. Reading can write: `getCurrentLanguage` stores the
 * language that it had to fall back on, and `setLanguage` relies on that.
 */
import { languages as offered, type LanguageCode } from '../config/languages.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { GlobalValue } from '../phone/globalValue.ts';

/** The entity cache offers the same holder as its member `language`. */
export const chosenLanguage = new GlobalValue<string>('brivola.language');

const fallback = 'en';
const isOffered = (code: string | undefined): code is string =>
  code !== undefined && Object.hasOwn(staticConfig.coreLocalisation, code);

/**
 * A phone set to "de-AT" counts as "de". Where there is no `navigator`, or its language has no
 * table, `fallback` is taken unchecked.
 */
function firstLanguage(): string {
  const phone = globalThis.navigator?.language?.slice(0, 2).toLowerCase();
  return [chosenLanguage.get(), phone].find(isOffered) ?? fallback;
}

export const languageService = {
  get languages(): { Code: string; Name: string }[] {
    return Object.keys(staticConfig.coreLocalisation).map((Code) => ({
      Code,
      Name: offered[Code as LanguageCode]?.Name ?? Code,
    }));
  },

  getCurrentLanguage(): string {
    const current = chosenLanguage.get();
    if (isOffered(current)) return current;
    const first = firstLanguage();
    chosenLanguage.set(first);
    return first;
  },

  getCurrentCulture(): string {
    return staticConfig.generalStatic.languageCultureName[languageService.getCurrentLanguage()]!;
  },

  /** An unknown code falls back like a first start. */
  setLanguage(code: string): void {
    // With the holder emptied, the next line picks by the phone's language and stores the result.
    chosenLanguage.set(isOffered(code) ? code : undefined);
    const language = languageService.getCurrentLanguage();
    // The voice of a screen reader follows the page.
    if (globalThis.document) document.documentElement.lang = language;
  },
};
