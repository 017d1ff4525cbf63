/*
 * Fills placeholders such as `{helpUrl}` with addresses from the configuration and with the
 * current language. The map is made anew at each call, so a text follows a change of language.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { languageService } from './languageService.ts';
import { coreLocalise } from './localisationHelpers.ts';

type Replacements = Record<string, string>;

export const getBaseHelpLink = (): string =>
  `${staticConfig.paths.onlineHelp}${languageService.getCurrentLanguage()}/`;

export const getHotlineLink = (): string => coreLocalise('HotlineUrl');

export function getLinkReplacements(): Replacements {
  return {
    helpUrl: getBaseHelpLink(),
    hotlineUrl: getHotlineLink(),
    webShopUrl: staticConfig.paths.shopLink,
    language: languageService.getCurrentLanguage(),
  };
}

/** Fills `{name}` for the map's own names; other placeholders stay as they stand. */
export function replace(text: string, map: Replacements): string {
  // A function as the replacement keeps `$&` in an address literal, and `hasOwn` keeps
  // `{toString}` from finding an inherited member.
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(map, name) ? map[name]! : placeholder,
  );
}

export function replaceLinks(text: string, resourceUrl?: string): string {
  // The key is left out if there is no `resourceUrl`. Were it there with `undefined`, that word
  // would appear in the text.
  return replace(text, { ...getLinkReplacements(), ...(resourceUrl === undefined ? {} : { resourceUrl }) });
}

/**
 * Each name has to be a key of `getLinkReplacements`, which the compiler doesn't check.
 */
function replaceOnly(text: string, ...names: string[]): string {
  const all = getLinkReplacements();
  return replace(text, Object.fromEntries([...names, 'language'].map((name) => [name, all[name]!])));
}

/** @public */
export const replaceHelpLink = (text: string): string => replaceOnly(text, 'helpUrl');
/** @public */
export const replaceWebshopLink = (text: string): string => replaceOnly(text, 'webShopUrl');
/** @public */
export const replaceHotlineLink = (text: string): string => replaceOnly(text, 'hotlineUrl');

/**
 * Here a missing address empties the placeholder, while `replaceLinks` leaves it standing.
 */
export const replaceResourceLink = (text: string, resourceUrl = ''): string =>
  replace(text, { resourceUrl, language: languageService.getCurrentLanguage() });
