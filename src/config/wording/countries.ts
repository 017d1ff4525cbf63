import { countryCodes } from '../countryCodes.ts';

/** The platform knows the names, but takes long to find them: each is asked for when it is first read. */
export function addCountryNames(wording: Record<string, string>, language: string): void {
  let names: Intl.DisplayNames | undefined;
  for (const { Name, CountryCode } of countryCodes) {
    Object.defineProperty(wording, Name, {
      enumerable: true,
      get: () => (names ??= new Intl.DisplayNames(language, { type: 'region' })).of(CountryCode),
    });
  }
}
