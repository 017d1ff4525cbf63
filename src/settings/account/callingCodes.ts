import { staticConfig } from '../../config/staticConfig.ts';

const { countryCodes } = staticConfig;

/** Digits without "+"; nothing for an unknown country. */
export const callingCodeOf = (country: string | undefined): string =>
  countryCodes.find(({ CountryCode }) => CountryCode === country)?.Code ?? '';

/** Several countries share a code: the one known so far stays, if it is among them. */
export const countryOfCallingCode = (code: string, known: string | undefined): string | undefined =>
  callingCodeOf(known) === code
    ? known
    : (countryCodes.find(({ Code }) => Code === code)?.CountryCode ?? known);

/** Without "+" or "00" before it the same digits are part of the number itself, as in the Italian 392…. */
export function withoutCallingCode(number: string, code: string): string {
  const prefix = code && ['+', '00'].find((sign) => number.startsWith(sign + code));
  return prefix ? number.slice(prefix.length + code.length) : number;
}
