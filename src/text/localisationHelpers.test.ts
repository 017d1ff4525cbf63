/*
 * Checks that texts, numbers and links follow the chosen language, using the core wording itself.
 * The language is shared state, so each test starts from German and may change it freely.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { log } from '../log/log.ts';
import { languageService } from './languageService.ts';
import { replaceLinks, replaceResourceLink } from './linkPlaceholders.ts';
import { coreLocalise, formatDecimal, localise, metadataLocalise } from './localisationHelpers.ts';
import { getLocalizedValue } from './localizedNumbers.ts';

beforeEach(() => languageService.setLanguage('de'));

test('a text of the core wording follows the language', () => {
  expect(coreLocalise('CancelTag')).toBe('Abbrechen');
  languageService.setLanguage('en');
  expect(coreLocalise('CancelTag')).toBe('Cancel');
});

test('a missing core text shows its tag and is warned about each time, unless silent', () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  // Declared as `string`, so that the tag composed from it below has only its beginning known to
  // the compiler.
  const end: string = 'Tag';
  // Were one table declared as `Texts` instead of satisfying it, any tag would pass.
  // @ts-expect-error -- the compiler knows the texts
  expect(coreLocalise('NoSuchTag')).toBe('NoSuchTag___de');
  // @ts-expect-error -- no text begins like this
  expect(coreLocalise(`NoSuch${end}`)).toBe('NoSuchTag___de');
  // One warning for each of the two lookups above; the silent one that follows must not add a
  // third.
  expect(warn).toHaveBeenCalledTimes(2);
  // @ts-expect-error -- one of the two is missing
  expect(coreLocalise(end ? 'NoSuchTag' : 'CancelTag', true)).toBe('NoSuchTag');
  expect(warn).toHaveBeenCalledTimes(2);
});

test('a plug-in text falls back on the core wording, an empty one stands', () => {
  const wording = { de: { Empty: '' } };
  // Only `undefined` leads on to the core wording, so an empty text of the plug-in wins.
  expect(localise(wording, 'Empty')).toBe('');
  expect(localise(wording, 'CancelTag')).toBe('Abbrechen');
  expect(localise({}, 'CancelTag')).toBe('Abbrechen');
  expect(localise(wording, 'NoSuchTag')).toBe('NoSuchTag___de');
  expect(localise(wording, 'NoSuchTag', true)).toBeUndefined();
});

// German is chosen. The first two wordings have no German table, so English is taken, or else the
// first table there is. The third has one, though empty: the tag is then missing, and English
// isn't asked.
test.each([
  [{ fr: { Name: 'Lampe à pied' }, en: { Name: 'Lamp' } }, 'Lamp'],
  [{ fr: { Name: 'Lampe à pied' } }, 'Lampe à pied'],
  [{ de: {}, en: { Name: 'Lamp' } }, 'Name___de'],
])('a plug-in without the language of the user speaks another one: %j', (wording, text) => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  expect([metadataLocalise(wording, 'Name'), localise(wording, 'Name')]).toEqual([text, text]);
});

test('numbers are shown and read with the separator of the language', () => {
  expect(formatDecimal(3.14159)).toBe('3,14');
  expect(formatDecimal(0)).toBe('0,00');
  // -0.04 rounds to "-0.0" and loses its sign; "-0.1" and "-10.0" keep theirs.
  expect([-0.04, -0.05, -10].map((value) => formatDecimal(value, 1))).toEqual(['0,0', '-0,1', '-10,0']);
  expect(formatDecimal('')).toBeUndefined();
  expect(getLocalizedValue('1,5')).toBe('1.5');
  expect(getLocalizedValue(2.25, true)).toBe('2,25');
});

test('placeholders are filled literally and unknown ones stay', () => {
  // In a plain replacement string `$&` would insert the placeholder itself.
  staticConfig.paths.onlineHelp = 'https://help.example/$&/';
  expect(replaceLinks('{helpUrl} {toString} {other}')).toBe('https://help.example/$&/de/ {toString} {other}');
  expect(replaceResourceLink('[{resourceUrl}]')).toBe('[]');
});

test('the page tells its language, so that it is read out in the right voice', () => {
  const documentElement = { lang: 'en' };
  // `setLanguage` looks for `document` at each call, so the stub is found without loading the
  // module again.
  vi.stubGlobal('document', { documentElement });
  languageService.setLanguage('de');
  expect(documentElement.lang).toBe('de');
});

test('an unknown language falls back to an offered one', () => {
  languageService.setLanguage('xx');
  expect(languageService.getCurrentLanguage()).toBe('en');
});
