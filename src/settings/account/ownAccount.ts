import { isEqual, isNil, omitBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { askBriefly } from '../../data/domain/askAgain.ts';
import { assure, removeRecord } from '../../data/domain/assure.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { createUser, deleteStoreAccount, getUser } from '../../data/transport/accountOperations.ts';
import type { User } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import { callingCodeOf, countryOfCallingCode, withoutCallingCode } from './callingCodes.ts';

const { languageCultureName } = staticConfig.generalStatic;

/** What the user edits of their own record. */
export interface OwnAccountValues {
  firstName: string;
  lastName: string;
  email: string;
  /** Without the calling code. */
  mobileNumber: string;
  selectedCountryCode: string;
  /** Of the user's mails. */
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
export function userWith(user: User, edits: Partial<OwnAccountValues>): User {
  const values = { ...valuesOf(user), ...edits };
  const { firstName, lastName, email, mobileNumber, selectedCountryCode, language, dataChecked } = values;
  const { culture, countryCode } = user.data ?? {};
  const hasNewNumber = 'selectedCountryCode' in edits || 'mobileNumber' in edits;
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
      culture: 'language' in edits || !culture ? languageCultureName[language] : culture,
      newsletterSubscribed: dataChecked,
    },
  };
}

/** Saves what was edited. What another phone has changed of the record meanwhile stays. */
export async function saveOwnAccount(edits: Partial<OwnAccountValues>): Promise<void> {
  const user = (await askBriefly(getUser())) ?? getStore('user').state.user;
  if (!user) throw new Error('The account is not known yet');
  const changed = userWith(user, edits);
  await assure({
    send: () => createUser(changed),
    read: getUser,
    isIn: (stored) => stored && isEqual(valuesOf(stored), valuesOf(userWith(stored, edits))),
  });
  systemActions.setUser(changed);
  // Whether a new address is confirmed only the server knows.
  if ('email' in edits) systemActions.updateUserInfos();
}

export const removeShopLink = (): Promise<void> =>
  removeRecord(deleteStoreAccount, async () => (await getUser()).data?.storeAccountName || undefined);
