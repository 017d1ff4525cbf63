import { countryCodes } from '../countryCodes.ts';
import type { Texts } from './texts.ts';

const [english, german] = ['en', 'de'].map((language) => new Intl.DisplayNames(language, { type: 'region' }));

/** The platform knows the names of the countries. */
export const countryTexts: Texts = Object.fromEntries(
  countryCodes.map(({ Name, CountryCode }) => [
    Name,
    [english!.of(CountryCode)!, german!.of(CountryCode)!] as const,
  ]),
);
