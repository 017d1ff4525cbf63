import { isNil, omitBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { User } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import type { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { callingCodeOf, countryOfCallingCode, withoutCallingCode } from './callingCodes.ts';

const { languageCultureName } = staticConfig.generalStatic;

/** What the user edits of his own record. */
export interface OwnAccountValues {
  firstName: string;
  lastName: string;
  email: string;
  /** Without the calling code. */
  mobileNumber: string;
  selectedCountryCode: string;
  /** Of the mails that he gets. */
  language: string;
  dataChecked: boolean;
}

function languageOf(culture: string): string {
  const codes = Object.keys(languageCultureName);
  const code =
    codes.find((each) => languageCultureName[each] === culture) ??
    // Another country of the same language.
    codes.find((each) => culture.startsWith(`${each}-`)) ??
    'de';
  const { languages } = languageService;
  return languages.some(({ Code }) => Code === code) ? code : languages[0]!.Code.toLowerCase();
}

export function valuesOf({ data = {} }: User): OwnAccountValues {
  const selectedCountryCode = callingCodeOf(data.countryCode);
  return {
    firstName: data.firstName ?? '',
    lastName: data.lastName ?? '',
    email: data.emailAddress ?? '',
    mobileNumber: withoutCallingCode(data.mobileTelephoneNumber ?? '', selectedCountryCode),
    selectedCountryCode,
    language: languageOf(data.culture ?? 'de-DE'),
    dataChecked: data.newsletterSubscribed ?? false,
  };
}

/** The record to save. What the user has not touched stays as it is, also where the form knows it less exactly. */
export function userWith(
  user: User,
  form: Pick<ChangeTracker<OwnAccountValues>, 'currentValue' | 'isChanged'>,
): User {
  const { firstName, lastName, email, mobileNumber, selectedCountryCode, language, dataChecked } =
    form.currentValue;
  const { culture, countryCode } = user.data ?? {};
  const hasNewNumber = form.isChanged('selectedCountryCode') || form.isChanged('mobileNumber');
  return {
    ...user,
    data: {
      // The account service wants these, and the app asks for none of them.
      title: 'Mr',
      gender: 0,
      street: '',
      number: '',
      postalCode: '',
      location: '',
      telephoneNumber: '',
      ...omitBy(user.data ?? {}, isNil),
      firstName,
      lastName,
      emailAddress: email,
      mobileTelephoneNumber: mobileNumber,
      countryCode: hasNewNumber ? countryOfCallingCode(selectedCountryCode, countryCode) : countryCode,
      culture: form.isChanged('language') || !culture ? languageCultureName[language] : culture,
      newsletterSubscribed: dataChecked,
    },
  };
}
