/*
 * Checks how a user record becomes form values with valuesOf and how userWith writes edits back.
 * Most cases go both ways, because what the form shows may differ from what is stored.
 */
import { expect, test } from 'vitest';
import type { User } from '../../records/records.ts';
import { userWith, valuesOf } from './ownAccount.ts';

/** What is left of the record after these edits. */
function edited(data: User['data'], changes: Partial<ReturnType<typeof valuesOf>> = {}) {
  // Without changes this is what saving an untouched form makes of the record.
  return userWith({ accountName: 'a', data }, changes).data!;
}

test.each([
  ['with "+"', '+49171', 'DE', '171'],
  ['with "00"', '0049171', 'DE', '171'],
  ['that begins with the same digits', '392123', 'IT', '392123'],
  ['of another country', '+41171', 'DE', '+41171'],
  ['of an unknown country', '+49171', 'XX', '+49171'],
  ['that is missing', undefined, undefined, ''],
])('a number %s', (_, mobileTelephoneNumber, countryCode, mobileNumber) => {
  // A calling code goes only with its sign: '0049171' loses '0049', but '392123' keeps its 39. The
  // shortened number is also what gets stored.
  const data = { mobileTelephoneNumber, countryCode };
  expect(valuesOf({ accountName: 'a', data }).mobileNumber).toBe(mobileNumber);
  expect(edited(data)).toMatchObject({ mobileTelephoneNumber: mobileNumber, countryCode });
});

test.each([
  ['CA', { selectedCountryCode: '1' }, 'CA'],
  ['CA', { selectedCountryCode: '44' }, 'GB'],
  ['CA', { selectedCountryCode: '999' }, 'CA'],
  // The picker has proposed the home country: it counts once there is a number.
  [undefined, { selectedCountryCode: '49', mobileNumber: '171' }, 'DE'],
])('from the country %s the choice %o leads to %s', (countryCode, changes, expected) => {
  // Code 1 is shared, so CA stays; 999 belongs to no listed country and changes nothing.
  expect(edited({ countryCode }, changes).countryCode).toBe(expected);
});

test.each([
  ['en-GB', 'en', {}, 'en-GB'],
  ['en-GB', 'en', { language: 'de' }, 'de-DE'],
  ['fr-FR', 'de', {}, 'fr-FR'],
  [undefined, 'de', {}, 'de-DE'],
])('mails in %s are shown as %s, and with %o come in %s', (culture, language, changes, expected) => {
  // A culture the form cannot show, such as 'fr-FR', survives unless a language is chosen.
  expect(valuesOf({ accountName: 'a', data: { culture } }).language).toBe(language);
  expect(edited({ culture }, changes).culture).toBe(expected);
});

test('a save keeps what the form does not show, and fills only what is missing', () => {
  const data = { street: 'Lindenweg', telephoneNumber: '030', title: 'Dr', latestTaCAccepted: true };
  expect(edited({ ...data, location: null })).toMatchObject({
    ...data,
    gender: 0,
    postalCode: '',
    location: '',
  });
  // The record passed in must stay unchanged; the filled-in fields belong to the result.
  expect(data).not.toHaveProperty('gender');
});
