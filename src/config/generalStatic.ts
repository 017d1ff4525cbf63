/*
 * Gathers the app's vocabularies, limits, pictures and time limits in one flat object, so that
 * users of it need a single import. The tables per language are derived from the language list
 * when the module loads.
 */
import { mapValues } from 'es-toolkit';
import { deviceVocabulary } from './deviceVocabulary.ts';
import { homeVocabulary } from './homeVocabulary.ts';
import { headerIcons, systemIcons } from './icons.ts';
import { illustrations } from './illustrations.ts';
import { inclusionVocabulary } from './inclusionVocabulary.ts';
import { inputLimits } from './inputLimits.ts';
import { type Language, languages } from './languages.ts';
import { reportVocabulary } from './reportVocabulary.ts';
import { ruleVocabulary } from './ruleVocabulary.ts';
import { settingsVocabulary } from './settingsVocabulary.ts';
import { setupVocabulary } from './setupVocabulary.ts';
import { shellVocabulary } from './shellVocabulary.ts';

/**
 * Turns the list of languages round: perLanguage('culture') holds the culture of each language
 * under its code, so a language added to the list appears in all three tables below.
 */
const perLanguage = <K extends keyof Language>(key: K): Record<string, Language[K]> =>
  mapValues(languages, (language) => language[key]);

/**
 * All vocabularies share one level of keys. If two hold the same key, the later spread wins, and
 * the entries written out here win over the spreads. A category in allCategories gets tags of its
 * own from getCategoryTag, so a new one there needs its own texts.
 */
export const generalStatic = {
  ...deviceVocabulary,
  ...homeVocabulary,
  ...shellVocabulary,
  ...inclusionVocabulary,
  ...ruleVocabulary,
  ...reportVocabulary,
  ...settingsVocabulary,
  ...setupVocabulary,
  ...inputLimits,
  ...illustrations,

  SHORT_TIMEOUT: 10_000,
  MEDIUM_TIMEOUT: 30_000,
  LONG_TIMEOUT: 60_000,
  EXTRA_LONG_TIMEOUT: 120_000,
  APP_MAX_IDLE_TIME: 600_000,
  maxAccounts: 5,

  /** The home categories in their default order. */
  allCategories: [
    'LightingId',
    'ClimateId',
    'DoorsId',
    'OutsideId',
    'SecurityId',
    'HouseholdId',
    'EntertainmentId',
    'EnergyId',
    'StatesId',
  ],

  /** Codes of the in-app browser that end the page flow in it. */
  nameNotResolvedError: -2,
  internetConnectionError: -6,
  certificateError: -11,

  System: systemIcons,
  Header: headerIcons,
  SERVICE_STATUS: { ACTIVE: 'Active', INACTIVE: 'Inactive', ERROR: 'Error' },
  unknownValueSign: '–',

  languageFormat: perLanguage('format'),
  languageFormatForMessages: perLanguage('formatForMessages'),
  languageCultureName: perLanguage('culture'),
};
